#include "app/segments/segment_manager.h"

#include "app/segments/serialization_data_graph.h"
#include "engine/objects/scene_object.h"
#include "engine/scripting/machine.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/online_time.h"
#include "services/analytics/analytics_manager.h"

using namespace Quenbrel::Common;

DESCRIBE(SegmentSettings_SO) {
    FIELD(Segments);
    FIELD(SegmentControllerGraph);
}
DESCRIBE(SegmentManager) { FIELD(segmentSettingsSo); }
DESCRIBE(RemoteConfig_SegmentData) {
    FIELD(segments);
    FIELD(segmentController);
}

void SegmentManager::InitAwake() {
    globalVariablesHolderSo = GlobalVariablesHolder_SO::Instance();
    object->Add<ScriptMachine>()->SetGraph(segmentSettingsSo->SegmentControllerGraph);
}

void SegmentManager::EnterSegment(const std::string& segmentName) {
    auto& active = globalVariablesHolderSo->ActiveSegments;
    if (active.Contains(segmentName)) return;
    active[segmentName] = {OnlineTime::Instance().Now(), globalVariablesHolderSo->SessionCount};
    EventManager::EnterSegment(segmentName);
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogSegmentEnter(segmentName);
    globalVariablesHolderSo->SaveAtEndOfTheFrame();
}

void SegmentManager::ExitSegment(const std::string& segmentName) {
    if (!globalVariablesHolderSo->ActiveSegments.Remove(segmentName)) return;
    EventManager::ExitSegment(segmentName);
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogSegmentExit(segmentName);
    globalVariablesHolderSo->SaveAtEndOfTheFrame();
}

void RemoteConfig_SegmentData::SetValue(const std::string& text) {
    const Ref<RemoteConfig_SegmentData> received =
        New<RemoteConfig_SegmentData>();  // nothing changes unless all of it can be read
    SerializationDataGraph::Deserialize(CompressionHelper::DeCompress(text)).DeserializeInto(*received);
    segments = received->segments;
    segmentController = received->segmentController;
}
