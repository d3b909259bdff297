// The longest frame in which a screen of the menu opens for the first time, without its picture. It prints one line for each.
#include "content/catalogue/race.h"
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/scripted_player/eyes.h"
#include "engine/services/device_file.h"
#include "engine/ui/views/flow_graph.h"
#include "measure.h"
#include "race/core/race_shortcut.h"
#include "ui/framework/navigation/scene_state_controller.h"
#include "ui/race/menu/race_selection.h"

namespace {

double MillisecondsOfOne(const std::function<void()>& call) {
    const auto began = std::chrono::steady_clock::now();
    call();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - began).count();
}

}  // namespace

MEASURE("screen-open") {
    constexpr int kFramesToOpen = 40, kMostFramesToStart = 3600;
    AtStart::Run(StartMoment::ResetStatics);
    AtStart::Run(StartMoment::BeforeFirstScene);
    DeviceFile::Use(Json::MakeObject({{"skipTutorial", true}}));
    Scenes::LoadNow("SplashScreen");
    AtStart::Run(StartMoment::AfterFirstScene);
    for (int frame = 0; !Eyes::SeesView("Main Menu/Home") || Eyes::SeesAnyOf("LoadingPopUpForFirstScene"); ++frame) {
        if (frame == kMostFramesToStart) throw std::runtime_error("The menu does not come: " + Eyes::Describe());
        Loop::RunFrame();
    }
    RaceSelection::Select(RaceShortcut::FindRace("ch1_career/1")->raceCategoryListHolder);

    const Ref<FlowGraph> flow = Scenes::FindFirst<SceneStateController>()->activeGraph();
    double slowest = 0;
    for (const Ref<FlowNode>& node : flow->nodes) {
        if (node->views.empty()) continue;
        double longest = MillisecondsOfOne([&] { flow->Activate(node); });
        for (int frame = 0; frame < kFramesToOpen; ++frame) longest = std::max(longest, MillisecondsOfOne(Loop::RunFrame));
        LogInfo(Format("{0,6:0.0} ms  {1}", longest, node->name));
        slowest = std::max(slowest, longest);
    }
    return {slowest, "ms"};
}
