/*
 * Samples the player's car at a steady interval into one run: time, pose, nitro, drift scores and
 * steering. CoroutineStarter empties the run and starts the sampling routine, and stopping ends
 * the routine but keeps what was gathered, so the run can be read afterwards. A reset of the
 * player's car, a pause event or disabling the manager breaks the recording off. After the end of
 * a race sampling goes on for a moment before the run is closed and given its track's name.
 */
#include "race/ghost/ghost_telemetry_save_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "career/track.h"
#include "engine/app/loop.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "presentation/car_references.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/ghost/ghost_record_remote_config.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(GhostTelemetrySaveManager) {}

namespace {

// At 0.25 s a sample, 10 s are 40 samples and 120 s are 480.
constexpr int SamplesIn(int seconds) {
    return static_cast<int>(static_cast<float>(seconds) / GhostTelemetrySaveManager::TelemetryInterval);
}

}  // namespace

// The racing system's Instance() must exist and hold both variable holders by now, since they are
// copied here once.
void GhostTelemetrySaveManager::InitAwake() {
    ghostRemoteConfigData = GlobalVariablesHolder_SO::Instance()->GetRemoteValue<GhostRecordRemoteConfig>("ghost_record_config");
    activeRaceVariablesHolder = ReferenceManager_RacingSystem::Instance()->activeRaceVariablesHolder;
    activeCarDravikVariablesHolderSo = ReferenceManager_RacingSystem::Instance()->playerActiveCarDravikValuesHolder;
}

void GhostTelemetrySaveManager::OnEnableInit() {
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&GhostTelemetrySaveManager::OnRaceStarted>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&GhostTelemetrySaveManager::OnRaceEnd>(this));
    subscriptions.Add(RaceHub::OnResetPlayerCar, Bind<&GhostTelemetrySaveManager::OnResetCar>(this));
    subscriptions.Add(Loop::OnPause, Bind<&GhostTelemetrySaveManager::OnApplicationPause>(this));
}

void GhostTelemetrySaveManager::OnDisableInit() {
    subscriptions.Clear();
    CancelRecording();
}

void GhostTelemetrySaveManager::OnRaceStarted() {
    if (ShouldRecordTelemetry()) CoroutineStarter();
}

// A ghost that jumps would be no use.
void GhostTelemetrySaveManager::OnResetCar(Ref<Transform> car) {
    if (activeRaceVariablesHolder->IsPlayer(car)) CancelRecording();
}

void GhostTelemetrySaveManager::CoroutineStarter() {
    // Stops an earlier routine first, or two of them would write into the same run.
    StopRecordingCoroutine();
    generalRaceTelemetryManager = {};
    isRecording = true;
    sampling = StartRoutine(Record());
}

void GhostTelemetrySaveManager::StopRecordingCoroutine() {
    sampling.Stop();
    isRecording = false;
}

Routine GhostTelemetrySaveManager::Record() {
    const double startTime = Time::Now();
    const Ref<Transform> car = activeRaceVariablesHolder->PlayerTransform();
    const Ref<Transform> frontWheel = car->Get<CarReferenceHolderOnCarPrefab>()->FrontWheelPivots[0];
    generalRaceTelemetryManager.spawnIndex = static_cast<uint8_t>(car->GetInChildren<DravikProxyControllerBase>()->SpawnIndex);
    // The car is tested again after each wait, as it may be gone by then. A count of 480 still
    // passes, so a full run ends with 481 samples, the last at about 120 s.
    while (car && generalRaceTelemetryManager.sampleTimes.Count() <= SamplesIn(MaxTelemetryRecordSeconds)) {
        TakeSample(*car, *frontWheel, startTime);
        co_await Seconds(TelemetryInterval);
    }
}

void GhostTelemetrySaveManager::TakeSample(const Transform& car, const Transform& frontWheel, double startTime) {
    const ActiveCarDravikVariablesHolder_SO& variables = *activeCarDravikVariablesHolderSo;
    GeneralRaceTelemetry& run = generalRaceTelemetryManager;
    // The measured time, not a multiple of the interval, because a wait ends with a frame and may
    // run over.
    run.sampleTimes.push_back(static_cast<float>(Time::Now() - startTime));
    run.telemetries.push_back({car.Position(), car.Rotation().EulerAngles()});
    // Reduced to 1 or 0, which playback compares with 1.
    run.boostInputs.push_back(variables.nitroValue->Value > 0 ? 1 : 0);
    run.driftScores.emplace_back(variables.currentExactEarnedDriftScoreVariable->Value, variables.finalDriftScore->Value);
    // By where its axle points: the pivot may roll with the wheel.
    const Vector3 axle = car.DirectionToLocal(frontWheel.Right());
    // In the car's space an axle of (1, 0, 0) gives 0 degrees, and one of (0.87, 0, -0.5) gives
    // about 30 to the right.
    run.wheelRotations.push_back(std::atan2(-axle.z, axle.x) * kToDegrees);
}

Routine GhostTelemetrySaveManager::SaveTelemetryData() {
    co_await Seconds(RecordSecondsAfterRaceEnd);
    // A reset or a pause during the wait may have cancelled the recording, and then the run gets
    // no name.
    if (!isRecording) co_return;
    StopRecordingCoroutine();
    generalRaceTelemetryManager.trackName = activeRaceVariablesHolder->PlayedRace->Track()->name;
}

bool GhostTelemetrySaveManager::ShouldSendRecordedTelemetry() const {
    constexpr float kLeastSuccess = 0.6f;
    const int samples = generalRaceTelemetryManager.telemetries.Count();
    // Lets 40 to 479 samples through. A run that reached the limit is turned down, as it may have
    // been cut before the finish.
    if (samples < SamplesIn(MinTelemetryRecordSeconds) || samples >= SamplesIn(MaxTelemetryRecordSeconds)) return false;
    const List<Ref<ObjectiveBase>>& objectives = activeRaceVariablesHolder->PlayedRace->Objectives();
    // The empty test must stay in front, since the first objective is read right after it.
    return !objectives.empty() && objectives[0]->GetSuccessRatio() >= kLeastSuccess && objectives[0]->HasPerformedProperly();
}
