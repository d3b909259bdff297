#include "vehicle/core/records.h"

#include "vehicle/core/asset_instance.h"
#include "vehicle/extras/recorded_clip.h"

DESCRIBE(Torvex_Records) { FIELD(records); }

const Ref<Torvex_Records>& Torvex_Records::Instance() {
    const Ref<Torvex_Records>& instance = AssetInstance<Torvex_Records>("Torvex_Records");
    if (instance && !std::exchange(diskRecordsMerged, true)) instance->MergeDiskRecords();
    return instance;
}

void Torvex_Records::MergeDiskRecords() {
    std::set<std::string> names;
    for (const Ref<RecordedClip>& clip : records)
        if (clip) names.insert(clip->recordName);
    for (const Ref<RecordedClip>& clip : Torvex_RecordIO::LoadAll())
        if (clip->recordName.empty() || names.insert(clip->recordName).second) records.push_back(clip);
}
