#pragma once

#include "engine/assets/asset.h"

class RecordedClip;

// Drives that were recorded: the asset "Torvex_Records".
class Torvex_Records : public DataAsset {
public:
    static const Ref<Torvex_Records>& Instance();
    List<Ref<RecordedClip>> records;
};
