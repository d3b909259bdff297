/*
 * Keeps a list of routines and runs them in the order of registration, under one shared time
 * limit. Register leaves out a handler that is already listed. RunAll waits for each routine frame
 * by frame and gives up on the rest once the limit is passed.
 */
#include "foundation/scenes/race_load_steps.h"

#include "engine/core/log.h"
#include "engine/text/format.h"
#include "engine/text/words.h"
#include "engine/time/clock.h"

std::string RaceLoadSteps::Step::Name() const {
    constexpr std::string_view kBefore = "operation = &";
    // From "operation = &Game::PoliceController::Prewarm, T = ..." this cuts
    // "Game::PoliceController::Prewarm"; the last two parts then become
    // "PoliceController.Prewarm".
    std::string_view name = signature.substr(signature.find(kBefore) + kBefore.size());
    name = name.substr(0, name.find_first_of(",]"));
    const size_t method = name.rfind("::"), type = name.substr(0, method).rfind("::");
    return Replace(type == name.npos ? name : name.substr(type + 2), "::", ".");
}

void RaceLoadSteps::Register(Step step) {
    if (std::none_of(steps.begin(), steps.end(), [&](const Step& other) { return other.begin == step.begin; }))
        steps.push_back(std::move(step));
}

Routine RaceLoadSteps::RunAll() {
    // A copy, so steps may register or unregister while the routines run.
    const std::vector<Step> all = steps;
    const double end = Time::Real() + MaxSeconds;
    for (const Step& step : all) {
        Routine routine;
        try {
            step.begin(routine);
        } catch (const std::exception& error) {
            LogError(step.Name() + " failed: " + error.what());
        }
        RunningRoutine running = StartRoutine(std::move(routine));
        // The check comes before the wait, so a step that is already over costs no frame.
        for (; running.IsRunning(); co_await NextFrame()) {
            if (Time::Real() <= end) continue;
            LogError(Format("[RaceLoadSteps] {0} {1} sn'de bitmedi; kesildi.", step.Name(), MaxSeconds));
            running.Stop();
            co_return;
        }
    }
}
