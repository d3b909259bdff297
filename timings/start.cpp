#include "engine/app/loop.h"
#include "engine/objects/scene.h"
#include "engine/services/device_file.h"
#include "foundation/events/common.h"
#include "foundation/scenes/load_timeline.h"
#include "measure.h"

// From the program's first scene until the game is ready, without the waits between frames. Only the first start of a run
// reads all files, so it is measured once.
MEASURE("start") {
    AtStart::Run(StartMoment::ResetStatics);
    AtStart::Run(StartMoment::BeforeFirstScene);
    bool ready = false;
    const Handler<> listener([&] { ready = true; });
    Quenbrel::Common::EventManager::OnAllGameSystemsAreReady += listener;
    const auto began = std::chrono::steady_clock::now();
    DeviceFile::Use(Json::MakeObject({{"skipTutorial", true}}));
    Scenes::LoadNow("SplashScreen");
    for (int frame = 0; frame < 1000 && !ready; ++frame) Loop::RunFrame();
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
    Quenbrel::Common::EventManager::OnAllGameSystemsAreReady -= listener;
    Scenes::EndAll();
    return {ready ? seconds * 1000 : NAN, "ms"};
}
