#pragma once

#include "engine/assets/asset.h"

class RecordedClip;

// Drives that were recorded: the asset "Torvex_Records", and from its first use on the clips of the device too.
class Torvex_Records : public DataAsset {
public:
    static const Ref<Torvex_Records>& Instance();
    static inline bool diskRecordsMerged = false;
    List<Ref<RecordedClip>> records;

private:
    void MergeDiskRecords();
};
