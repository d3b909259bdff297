// For whoever works on ghosts: a step of the scripted player that records the player's drive from the start of the race.
//
//     { "recordGhost": "run.ghost", "for": 15 }      into the data folder; a later { "race": .., "ghost": "run.ghost" } plays it
#include "career/active_race/active_race_variables_holder.h"
#include "engine/scripted_player/script.h"
#include "engine/storage/files.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/ghost/ghost_telemetry_save_manager.h"

namespace {

Routine RecordGhost(ScriptStep& step) {
    step.obstacle = "no race has started";
    while (!ReferenceManager_RacingSystem::Instance() || !ActiveRaceVariablesHolder_SO::Instance()->isRaceStarted->Value)
        co_await NextFrame();
    const Ref<GhostTelemetrySaveManager> recorder = ReferenceManager_RacingSystem::Instance()->ghostTelemetryManager;
    recorder->CoroutineStarter();
    co_await Seconds(step.json.Get("for", 10.0));
    if (!recorder || !recorder->IsTelemetryRecording()) throw std::runtime_error("the ghost's recording was broken off");
    recorder->StopRecordingCoroutine();
    const GeneralRaceTelemetry::Bytes run = recorder->generalRaceTelemetryManager.GetBytes();
    Files::Write(Files::Inside(Files::PersistentFolder(), step.Text()).value(), std::string(run.begin(), run.end()));
}

const ScriptStep::Kind recordGhostStep("recordGhost", RecordGhost, {"for"});

}  // namespace
