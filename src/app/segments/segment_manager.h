// Players are sorted into named segments by a graph, so that they can be told apart by data: who gets which offer, say.
// A player stays in a segment until a graph takes him out of it again.
#pragma once

#include "engine/scripting/graph.h"
#include "foundation/holders/remote_config.h"
#include "foundation/init/mono_init.h"

class GlobalVariablesHolder_SO;

class SegmentSettings_SO : public DataAsset {
public:
    List<std::string> Segments;
    Ref<ScriptGraph> SegmentControllerGraph;
};

class SegmentManager : public SubManager {
public:
    Ref<SegmentSettings_SO> segmentSettingsSo;

    void InitAwake() override;  // once progress is loaded and the time is known
    void EnterSegment(const std::string& segmentName);
    void ExitSegment(const std::string& segmentName);

private:
    Ref<GlobalVariablesHolder_SO> globalVariablesHolderSo;
};

// Segments and their graph as they arrive from afar. It keeps what it last received.
class RemoteConfig_SegmentData : public RemoteConfig_Base_SO {
public:
    List<std::string> segments;
    Ref<ScriptGraph> segmentController;

    const List<std::string>& Segments() const { return segments; }
    const Ref<ScriptGraph>& SegmentController() const { return segmentController; }
    void SetValue(const std::string& text) override;  // Base64 of compressed JSON
    void SetToDefaultValue() override {}
};
