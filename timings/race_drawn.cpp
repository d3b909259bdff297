/*
 * Runs a street race with a scripted driver and gives the processor time of an average frame, with
 * the draw calls and the share of frames that allocate. The race is chosen, loaded and taken
 * through its intro first, and some frames pass uncounted. Time and draws are then differences
 * between readings before and after the counted frames.
 */
#include "../tests/support/bare_race.h"
#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "foundation/events/common.h"
#include "measure.h"
#include "race/core/race_shortcut.h"
#include "race_trial.h"
#include "scripted_driver/scripted_driver.h"
#include "silent_gl.h"
#include "traffic/spawning/traffic_controller.h"

// What a frame of a street race in the densest traffic costs the processor when a graphics card draws it, on the tier High.
MEASURE("race-drawn") {
    constexpr int kFrames = 1500, kFirstFrames = 60;  // the first ones make what the others draw
    const SilentGl silent;
    StartGameOnce();
    Quenbrel::Common::EventManager::SettingsChanged(3);
    const Ref<Race_SO_Base> race = RaceShortcut::FindRace("ch2_career/3");
    RaceShortcut::Choose(race, RaceShortcut::FindCar(*race));
    Screen::SetWatched(true);
    BareRace::Load(true, true);
    Scenes::FindFirst<TrafficController>()->SetDensity(TrafficDensity::High);
    ScriptedDriver::TakeWheel(true);
    BareRace::RunIntro();
    for (int i = 0; i < kFirstFrames; ++i) Loop::RunFrame();
    const int64_t drawsBefore = DrawCounts::draws;
    const Spent before = Spent::ByGame();
    int framesThatAllocate = 0;
    for (int i = 0; i < kFrames; ++i) {
        // Read again before each frame, as the total only shows that something was allocated, not
        // in how many frames.
        const uint64_t allocations = Spent::ByGame().allocations;
        Loop::RunFrame();
        // Adds 1 for a frame with any allocation, however many it makes.
        framesThatAllocate += Spent::ByGame().allocations > allocations;
    }
    const double seconds = (Spent::ByGame() - before).seconds;
    // A whole number, rounded down.
    const int64_t draws = (DrawCounts::draws - drawsBefore) / kFrames;
    ScriptedDriver::TakeWheel(false);
    BareRace::Leave();
    Screen::SetWatched(false);
    // If 30 of the 1,500 frames allocate, the share is 2%.
    return {seconds * 1000 / kFrames,
            Format("ms a frame, for {0} draws; {1:P0} of the frames allocate", draws, double(framesThatAllocate) / kFrames)};
}
