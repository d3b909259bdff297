#include "../tests/support/bare_race.h"
#include "engine/math/random.h"
#include "engine/ui/canvas.h"
#include "engine/ui/views/view.h"
#include "measure.h"
#include "race/core/race_shortcut.h"
#include "race_trial.h"
#include "scripted_driver/scripted_driver.h"
#include "silent_gl.h"

namespace {

// Half a minute of a race on an empty road, with its screens drawn: the processor's seconds for a frame.
double SecondsOfRaceFrame(const char* mode, bool withScreens) {
    constexpr int kFrames = 1800;
    const Ref<Race_SO_Base> race = RaceShortcut::FindRace(mode);
    RaceShortcut::Choose(race, RaceShortcut::FindCar(*race, "wick", 3));
    Random::Seed(1);
    BareRace::Load(false, withScreens);
    ScriptedDriver::TakeWheel(true);
    BareRace::RunIntro();
    static int draws;
    draws = 0;
    gl.DrawElementsInstanced = [](GLenum, GLsizei, GLenum, const void*, GLsizei) { ++draws; };
    gl.DrawArraysInstanced = [](GLenum, GLint, GLsizei, GLsizei) { ++draws; };
    const double began = ProcessorSeconds();
    for (int i = 0; i < kFrames; ++i) {
        Loop::RunFrame();
        Canvas::DrawAll({1280, 720});
    }
    const double took = ProcessorSeconds() - began;
    if (withScreens && (draws < kFrames || !View::Find({"Race", "HUD"})[0]->IsShown()))
        throw std::runtime_error("The HUD is not drawn");
    ScriptedDriver::TakeWheel(false);
    BareRace::Leave();
    return took / kFrames;
}

// What a frame costs more with the HUD than without, in the mode in which that is most.
MEASURE("hud") {
    const SilentGl silent;
    StartGameOnce();
    double most = 0;
    for (const char* mode : {"StandardStreetRace", "HeadToHead", "RiskScore"}) {
        double with = 1, without = 1;
        for (int run = 0; run < 3; ++run) {
            with = std::min(with, SecondsOfRaceFrame(mode, true));
            without = std::min(without, SecondsOfRaceFrame(mode, false));
        }
        std::printf("%s: %.3f ms with, %.3f ms without\n", mode, with * 1000, without * 1000);
        most = std::max(most, with - without);
    }
    return {most * 1000, "ms"};
}

}  // namespace
