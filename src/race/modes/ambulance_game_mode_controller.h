#pragma once

#include "race/modes/game_mode_controllers.h"

class AmbulanceHeartbeatAudio;
class DeliveryObjective;
class ObjectiveBase;

// A delivery whose patient's heart is heard: lub, dub, and faster the worse he is.
class AmbulanceGameModeController : public DeliveryGameModeController {
public:
    static constexpr float kNever = std::numeric_limits<float>::max();

    Ref<AmbulanceHeartbeatAudio> heartbeatAudio;  // may be empty
    float dubDelayAtRest = 0.3f;                  // s after the lub
    float dubDelayPeriodFraction = 0.35f;         // of a beat, where that is sooner

    bool IsBeating = false;
    float TimeSinceLub = kNever, TimeSinceDub = kNever;  // s
    float HeartbeatIntensity() const;                    // 0 at rest, 1 at the worst
    void ResetHeartbeat();
    void StopHeartbeat();

    ::GameMode GameMode() const override { return GameMode::Ambulance; }
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    void OnRaceEnd() override;

private:
    bool HasPatient() const;
    float BeatPeriod() const;  // s
    void OnObjectiveFailedTerminally(Ref<ObjectiveBase> objective);

    Ref<DeliveryObjective> _def;
    float beatClock = 0;  // s since the lub
    bool dubPending = false;
};
