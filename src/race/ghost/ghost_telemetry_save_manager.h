#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "race/ghost/general_race_telemetry.h"

class ActiveCarDravikVariablesHolder_SO;
class ActiveRaceVariablesHolder_SO;
class GhostRecordRemoteConfig;

// Records the player's drive as a ghost's run. No race is recorded by itself, as there is nowhere to send it: whoever wants
// one calls CoroutineStarter at the start.
class GhostTelemetrySaveManager : public SubManager {
public:
    static constexpr int MaxTelemetryRecordSeconds = 120, MinTelemetryRecordSeconds = 10;
    static constexpr int RecordSecondsAfterRaceEnd = 3;
    static constexpr float TelemetryInterval = 0.25f;  // s

    GeneralRaceTelemetry generalRaceTelemetryManager;  // the run

    bool IsTelemetryRecording() const { return isRecording; }
    bool IsOtherMultiplayerPlayersConnected() const { return false; }
    bool ShouldRecordTelemetry() const { return false; }
    bool ShouldSendRecordedTelemetry() const;  // it is whole, and was driven in earnest

    void CoroutineStarter();
    void StopRecordingCoroutine();
    void CancelRecording() { StopRecordingCoroutine(); }

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    Routine Record();
    void TakeSample(const Transform& car, const Transform& frontWheel, double startTime);
    Routine SaveTelemetryData();
    void OnRaceStarted();
    void OnRaceEnd() { StartRoutine(SaveTelemetryData()); }
    void OnResetCar(Ref<Transform> car);
    void OnApplicationPause(bool) { CancelRecording(); }

    Ref<ActiveRaceVariablesHolder_SO> activeRaceVariablesHolder;
    Ref<ActiveCarDravikVariablesHolder_SO> activeCarDravikVariablesHolderSo;
    Ref<GhostRecordRemoteConfig> ghostRemoteConfigData;
    RunningRoutine sampling;
    bool isRecording = false;  // also once it is full, until it is stopped
    Subscriptions subscriptions{this};
};
