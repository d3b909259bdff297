#include "../tests/support/bare_race.h"
#include "engine/app/loop.h"
#include "engine/render/screen.h"
#include "foundation/events/common.h"
#include "measure.h"
#include "race/core/race_shortcut.h"
#include "race_trial.h"
#include "scripted_driver/scripted_driver.h"
#include "traffic/spawning/traffic_controller.h"

// A street race in the densest traffic, on the lowest tier, with its HUD, each frame drawn and read: on the slowest road.
MEASURE("race-software") {
    constexpr int kFrames = 400;
    StartGameOnce();
    Quenbrel::Common::EventManager::SettingsChanged(0);
    double fewest = INFINITY;
    for (const char* name : {"ch1_career/3", "ch2_career/3", "ch3_career/3", "ch4_career/3"}) {
        const Ref<Race_SO_Base> race = RaceShortcut::FindRace(name);
        RaceShortcut::Choose(race, RaceShortcut::FindCar(*race));
        BareRace::Load(true, true);
        Scenes::FindFirst<TrafficController>()->SetDensity(TrafficDensity::High);
        ScriptedDriver::TakeWheel(true);
        BareRace::RunIntro();
        Screen::Read();  // shaders and meshes are made now
        const auto began = std::chrono::steady_clock::now();
        for (int i = 0; i < kFrames; ++i) {
            Loop::RunFrame();
            Screen::Read();
        }
        fewest = std::min(fewest, kFrames / std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count());
        ScriptedDriver::TakeWheel(false);
        BareRace::Leave();
    }
    return {fewest, "frames a second"};
}
