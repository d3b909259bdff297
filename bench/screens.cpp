// The longest frame from the moment in which a screen of the menu is first asked for until it has come to rest, without its
// picture. It prints one line for each, with the longest of the frames after that: there a photo or a car's card is drawn.
#include "content/catalogue/race.h"
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/scripted_player/eyes.h"
#include "engine/services/device_file.h"
#include "engine/ui/views/flow_graph.h"
#include "engine/ui/views/view.h"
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

bool IsAnyViewMoving() {
    const auto isMoving = [](const Ref<View>& view) { return view->GetVisibility() != Visibility::Visible; };
    return std::ranges::any_of(View::Shown(), isMoving);
}

}  // namespace

MEASURE("screen-open") {
    constexpr int kLeastFramesToOpen = 3, kFramesToWatch = 40, kMostFramesToStart = 3600;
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
        double afterwards = 0;
        for (int frame = 0; frame < kFramesToWatch; ++frame) {
            double& figure = frame < kLeastFramesToOpen || IsAnyViewMoving() ? longest : afterwards;
            figure = std::max(figure, MillisecondsOfOne(Loop::RunFrame));
        }
        LogInfo(Format("{0,6:0.0} ms, afterwards {1,6:0.0} ms  {2}", longest, afterwards, node->name));
        slowest = std::max(slowest, longest);
    }
    return {slowest, "ms"};
}
