#include "app/segments/segment_units.h"

#include "app/boot/reference_manager_global.h"
#include "app/segments/segment_manager.h"
#include "engine/scripting/machine.h"
#include "foundation/holders/global_variables_holder.h"

DESCRIBE(SegmentControllerUnit) { FIELD(segmentNameValue); }
DESCRIBE(MultiSegmentControllerUnit) {
    Property("inputCount", &MultiSegmentControllerUnit::InputCount, &MultiSegmentControllerUnit::SetInputCount);
    FIELD(segmentNameValue);
}
DESCRIBE(GetSegmentationVariable) { FIELD(specifyFallback); }
DESCRIBE(SetSegmentationVariable) {}

namespace {

SegmentManager& Manager() { return *ReferenceManager_Global::Instance()->segmentManager; }
OrderedMap<std::string, Json>& Variables() { return GlobalVariablesHolder_SO::Instance()->SegmentVariables; }

}  // namespace

void SegmentControllerUnit::Define(Ports& ports) {
    ports.ControlInput("enterSegment", [this](GraphRun&) { return Manager().EnterSegment(segmentNameValue), ""; });
    ports.ControlInput("exitSegment", [this](GraphRun&) { return Manager().ExitSegment(segmentNameValue), ""; });
}

void MultiSegmentControllerUnit::SetInputCount(int count) {
    inputCount = std::clamp(count, 2, 10);
    segmentNameValue.resize(static_cast<size_t>(inputCount));
}

void MultiSegmentControllerUnit::Define(Ports& ports) {
    for (const std::string& segment : segmentNameValue) {
        ports.ControlInput("Enter Segment " + segment, [this, segment](GraphRun&) {
            for (const std::string& other : segmentNameValue)
                if (other != segment) Manager().ExitSegment(other);
            Manager().EnterSegment(segment);
            return "";
        });
        ports.ControlInput("Exit Segment " + segment, [segment](GraphRun&) { return Manager().ExitSegment(segment), ""; });
    }
}

bool GetSegmentationVariable::IsDefined(GraphRun& run) const {
    const std::string name = run.Value(*this, "name").AsText();
    return !name.empty() && Variables().Contains(name);
}

void GetSegmentationVariable::Define(Ports& ports) {
    ports.ValueInput("name", "");
    ports.ValueInput("defaultValue");
    if (specifyFallback) ports.ValueInput("fallback");
    ports.ValueOutput("value", [this](GraphRun& run) {
        return IsDefined(run) ? Variables().At(run.Value(*this, "name").AsText()) : run.Value(*this, "defaultValue");
    });
}

void SetSegmentationVariable::Define(Ports& ports) {
    ports.ValueInput("name", "");
    ports.ValueInput("input");
    ports.ValueOutput("output");
    ports.ControlOutput("assigned");
    ports.ControlInput("assign", [this](GraphRun& run) {
        const Json value = run.Value(*this, "input");
        Variables()[run.Value(*this, "name").AsText()] = value;
        GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
        run.SetOutput(*this, "output", value);
        return "assigned";
    });
}
