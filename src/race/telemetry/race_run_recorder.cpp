/*
 * Opens a run when a race starts and sees that it is closed and reported. A result, a quit, the
 * end of the race's scene or of the program, or the next start closes it. Closing moves the run
 * from the open place to the pending one, keeps its distance and publishes its row. A finished run
 * then waits for the game-over sequence, so that its report can hold the pay, while others are
 * sent at once. An exception in one of these steps is logged and costs the run, not the race.
 */
#include "race/telemetry/race_run_recorder.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/track.h"
#include "engine/app/loop.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/telemetry/race_run.h"
#include "race/telemetry/race_run_reports.h"
#include "services/analytics/analytics_manager.h"

namespace {

class Recording {
public:
    void Begin();
    // Reading sets it back to 0, so the same distance can't be counted twice.
    float TakeDrivenKm() { return std::exchange(lastDrivenKm, 0); }

private:
    template <void (Recording::*step)()>
    void Guarded();
    void OnRaceStarted();
    void OnRaceResultSet() { Close(PlaytestRaceRow::Finished); }
    void OnQuitRace() { Close(PlaytestRaceRow::Quit); }
    void OnGameOverSequenceFinished() { SendPending(true); }
    void OnRaceSceneEnds();
    void ReportRouteError(const std::string& error);
    void Close(std::string_view event);
    void SendPending(bool raceEndDone);

    Ref<RaceRun> openRun;
    Ref<RaceRun> pendingResult;  // finished, and waiting for its pay
    // Lets the unloading of other scenes pass without closing the run.
    Ref<Scene> raceScene;
    float lastDrivenKm = 0;
    // Begin does not clear it, so a track is logged once in the life of the program.
    std::set<std::string> reportedRouteErrors;  // by track
    double sceneReadyRealtime = -1;
    int sessionRaceCount = 0;
    Subscriptions subscriptions{nullptr};
};

// Not destroyed at exit, so that listeners which point to it stay valid while the program shuts
// down.
[[clang::no_destroy]] Recording recording;

// Before others who hear of a race's end and ask for its distance.
const AtStart recorderBootstrap(StartMoment::BeforeFirstScene, &RaceRunRecorder::Bootstrap, -1);

// Starts afresh: a run still held is dropped without a report, and old subscriptions go first so
// that no event is heard twice.
void Recording::Begin() {
    if (openRun) openRun->StopListening();
    openRun = pendingResult = nullptr;
    lastDrivenKm = 0;
    sessionRaceCount = 0;
    sceneReadyRealtime = -1;

    subscriptions.Clear();
    subscriptions.Add(RaceHub::OnRaceStarted, [this] { Guarded<&Recording::OnRaceStarted>(); });
    subscriptions.Add(RaceHub::OnRaceResultSet, [this] { Guarded<&Recording::OnRaceResultSet>(); });
    subscriptions.Add(RaceHub::OnQuitRace, [this] { Guarded<&Recording::OnQuitRace>(); });
    subscriptions.Add(RaceHub::OnGameOverSequenceFinished, [this] { Guarded<&Recording::OnGameOverSequenceFinished>(); });
    subscriptions.Add(Scenes::OnUnloaded, [this](const Ref<Scene>& scene) {
        if (scene == raceScene) Guarded<&Recording::OnRaceSceneEnds>();
    });
    // Its scene ends with the program, but only after those who count the distance.
    subscriptions.Add(Loop::OnQuit, [this] { Guarded<&Recording::OnRaceSceneEnds>(); });
    subscriptions.Add(
        CommonHub::OnSceneReadyToPlay, [this] { sceneReadyRealtime = Time::Real(); }, kWhenReady);
}

// A report is not worth a race.
template <void (Recording::*step)()>
void Recording::Guarded() {
    try {
        (this->*step)();
    } catch (const std::exception& error) {
        // The step may have stopped halfway, so both runs are dropped; the next start opens a new
        // one.
        if (openRun) openRun->StopListening();
        openRun = pendingResult = nullptr;
        LogError(Format("[RaceRunRecorder] {0}", error.what()));
    }
}

void Recording::OnRaceStarted() {
    // Must come before Close, which would put the open run in place of the one that waits. A
    // finished run whose sequence never ended is sent here without its pay.
    SendPending(false);
    Close(PlaytestRaceRow::Abandoned);
    if (!ReferenceManager_RacingSystem::Instance() || !ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform()) return;

    ++sessionRaceCount;
    raceScene = ReferenceManager_RacingSystem::Instance()->object->GetScene();
    openRun = New<RaceRun>();
    openRun->ChapterBefore = RaceRunReports::ActiveChapterNumber();
    openRun->BossFinishedBefore = RaceRunReports::IsBossSeriesFinished();
    ReportRouteError(openRun->Telemetry.RouteError);
    if (const auto analytics = AnalyticsManager::Instance())
        RaceRunReports(*analytics, *openRun).SendStart(sessionRaceCount, sceneReadyRealtime);
}

void Recording::ReportRouteError(const std::string& error) {
    const std::string& track = ActiveRaceVariablesHolder_SO::Instance()->trackSo->name;
    // The insertion does the test: it fails for a track that is already in the set.
    if (error.empty() || !reportedRouteErrors.insert(track).second) return;
    LogError("[RaceRunRecorder] " + track + ": race_segments gönderilmeyecek, " + error +
             ". Quenbrel > Race > Pist Rota Verisini Yenile.");
}

void Recording::OnRaceSceneEnds() {
    Close(PlaytestRaceRow::Abandoned);
    SendPending(false);
    if (const auto analytics = AnalyticsManager::Instance()) analytics->ActiveRaceId.clear();
}

void Recording::Close(std::string_view event) {
    if (!openRun) return;
    // Emptied before the run is closed, so the first end of a race counts: a finished run is not
    // made abandoned when its scene unloads.
    pendingResult = std::exchange(openRun, nullptr);
    pendingResult->Close(event);
    // Set before the row is published, so that its listeners can already take the distance.
    lastDrivenKm = pendingResult->Telemetry.DrivenKm();
    // Caught here and not in Guarded, which would drop the run: a listener that fails does not
    // cost the result.
    try {
        RaceRunRecorder::RowReady(pendingResult->Row);
    } catch (const std::exception& error) {
        LogError(Format("[RaceRunRecorder] {0}", error.what()));
    }
    if (event != PlaytestRaceRow::Finished) SendPending(false);
}

void Recording::SendPending(bool raceEndDone) {
    // Taken out first, so a run is sent once at most, even if sending throws. Without analytics it
    // is simply dropped.
    const Ref<RaceRun> run = std::exchange(pendingResult, nullptr);
    if (const auto analytics = AnalyticsManager::Instance(); analytics && run)
        RaceRunReports(*analytics, *run).SendResult(raceEndDone);
}

}  // namespace

void RaceRunRecorder::Bootstrap() { recording.Begin(); }
float RaceRunRecorder::TakeLastClosedRunDrivenKm() { return recording.TakeDrivenKm(); }
