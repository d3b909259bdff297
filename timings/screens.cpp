// What the menu makes a player wait for, without its picture. Each figure is the worst of many, and prints a line for each.
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/scripted_player/eyes.h"
#include "engine/services/device_file.h"
#include "engine/ui/views/flow_graph.h"
#include "engine/ui/views/view.h"
#include "foundation/events/hubs.h"
#include "measure.h"
#include "race/core/race_shortcut.h"
#include "ui/framework/navigation/scene_state_controller.h"
#include "ui/garage_store/garage/garage_pads.h"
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

void StartInTheMenu() {
    constexpr int kMostFramesToStart = 3600;
    AtStart::Run(StartMoment::ResetStatics);
    AtStart::Run(StartMoment::BeforeFirstScene);
    DeviceFile::Use(Json::MakeObject({{"skipTutorial", true}}));
    Scenes::LoadNow("SplashScreen");
    AtStart::Run(StartMoment::AfterFirstScene);
    for (int frame = 0; !Eyes::SeesView("Main Menu/Home") || Eyes::SeesAnyOf("LoadingPopUpForFirstScene"); ++frame) {
        if (frame == kMostFramesToStart) throw std::runtime_error("The menu does not come: " + Eyes::Describe());
        Loop::RunFrame();
    }
}

}  // namespace

// The longest frame from the moment in which a screen is first asked for until it has come to rest. Its line also has the
// longest of the frames after that: there a photo or a car's card is drawn.
MEASURE("screen-open") {
    constexpr int kLeastFramesToOpen = 3, kFramesToWatch = 40;
    StartInTheMenu();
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

// From choosing a car in the garage until it stands there dressed: the first time, when its meshes are made, and again.
MEASURE("car-change") {
    constexpr int kMostFrames = 600;
    StartInTheMenu();
    const Ref<InstantiatePosID> pad = Scenes::FindFirst<InstantiatePosID>();
    const auto show = [&](const Ref<CarDatabase_SO>& car) {
        CarHub::PreviewCarChanged(car);
        for (int frame = 0; !pad->carTransform || pad->loadingCirclesController->IsShowing(); ++frame) {
            if (frame == kMostFrames) throw std::runtime_error(car->name + " does not come");
            Loop::RunFrame();
        }
    };
    show(AllCarsDatabase_SO::Instance()->ActiveCarDatabase());
    double slowest = 0;
    for (const char* visit : {"first", "again"})
        for (const Ref<CarDatabase_SO>& car : AllCarsDatabase_SO::Instance()->InGameItems()) {
            const double ms = ProcessorMsOf([&] { show(car); });
            LogInfo(Format("{0,6:0.0} ms  {1}, {2}", ms, car->name, visit));
            slowest = std::max(slowest, ms);
        }
    return {slowest, "ms"};
}
