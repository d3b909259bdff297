#include "vehicle_bridge/assists/rolling_start.h"

#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "foundation/events/hubs.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/driving/input.h"
#include "vehicle_bridge/assists/start_speed_sync.h"

DESCRIBE(Torvex_StartRollingAssist) {
    FIELD(startSpeedKmh);
    FIELD(lockInputUntilControl);
    FIELD(projectForwardOnGroundPlane);
    FIELD(accelerationDuration);
    FIELD(useThrottleDuringAssist);
    FIELD(assistThrottleInput);
    FIELD(useVelocityAssist);
    FIELD(stopVelocityAssistAtTargetSpeed);
    FIELD(initialVelocityOnly);
    FIELD(matchWheelsAndGear);
    FIELD(holdSpeedGain);
    FIELD(holdSpeedIntegralGain);
}

// --- life ---

void Torvex_StartRollingAssist::Init(const Ref<CarComponentController>&, bool) {
    if (!carController) carController = GetInParents<Torvex_CarController>(true);
    if (!rb) rb = GetInParents<RigidBody>(true);
}

void Torvex_StartRollingAssist::OnEnableInit() {
    subscriptions.Add(CommonHub::OnSceneReadyToPlay, Bind<&Torvex_StartRollingAssist::OnSceneReadyToPlay>(this),
                      kRollingStartWhenReady);
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&Torvex_StartRollingAssist::OnRaceStarted>(this));
    if (stage == Stage::Released) return;  // no second start will come and give the car back
    ResetAssistState();
    carController->externalControl = true;
}

void Torvex_StartRollingAssist::OnDisableInit() { subscriptions.Clear(); }

void Torvex_StartRollingAssist::ResetAssistState() {
    stage = stage == Stage::Rolling ? Stage::Rolling : Stage::OnGrid;
    initialVelocityApplied = false;
    holdThrottleBias = 0;
    gridPosition = rb->transform->Position();
    startForward = GetFlatForward();
}

Vector3 Torvex_StartRollingAssist::GetFlatForward() const {
    const Vector3 forward = transform->Forward();
    return (projectForwardOnGroundPlane && forward.Flat().LengthSquared() >= 0.001f ? forward.Flat() : forward).Normalized();
}

void Torvex_StartRollingAssist::OnSceneReadyToPlay() {
    if (stage != Stage::OnGrid) return;
    stage = Stage::Rolling;
    if (lockInputUntilControl) SetInputLocked(true);
    if (!initialVelocityOnly || startSpeedKmh <= 0) return;
    SetAndHoldSpeed();
    carController->speed = startSpeedKmh;
}

void Torvex_StartRollingAssist::OnRaceStarted() {
    stage = Stage::Released;
    if (lockInputUntilControl) SetInputLocked(false);
    carController->externalControl = false;
}

// --- driving ---

void Torvex_StartRollingAssist::FixedUpdate() {
    if (stage == Stage::OnGrid) return WaitOnGrid();
    if (stage != Stage::Rolling || startSpeedKmh <= 0) return;
    if (initialVelocityOnly) SetAndHoldSpeed();
    else PushUpToSpeed();
}

// It may sink onto its springs, but not roll down a slope.
void Torvex_StartRollingAssist::WaitOnGrid() {
    const Vector3 strayed = (rb->Position() - gridPosition).Flat();
    rb->SetVelocity(Vector3::Up() * rb->Velocity().y - strayed * (0.5f / Time::PhysicsDelta()));
}

void Torvex_StartRollingAssist::PushUpToSpeed() {
    if (useThrottleDuringAssist) Drive(assistThrottleInput);
    const float speed = Dot(rb->Velocity(), startForward);
    if (!useVelocityAssist || (speed >= TargetSpeedMs() && stopVelocityAssistAtTargetSpeed)) return;
    const float most = TargetSpeedMs() * Time::PhysicsDelta() / std::max(accelerationDuration, 0.01f);
    SetForwardSpeed(MoveTowards(speed, TargetSpeedMs(), most));
}

void Torvex_StartRollingAssist::SetAndHoldSpeed() {
    if (!std::exchange(initialVelocityApplied, true)) {
        SetForwardSpeed(TargetSpeedMs());
        if (matchWheelsAndGear) Torvex_StartSpeedSync::MatchWheelsAndGear(carController, startSpeedKmh);
    }
    const float missingKmh = startSpeedKmh - Dot(rb->Velocity(), startForward) * 3.6f;
    holdThrottleBias = Clamp01(holdThrottleBias + Time::PhysicsDelta() * holdSpeedIntegralGain * missingKmh);
    Drive(Clamp01(holdThrottleBias + missingKmh * holdSpeedGain));
}

void Torvex_StartRollingAssist::SetForwardSpeed(float metresPerSecond) {
    rb->SetVelocity(ProjectOnPlane(rb->Velocity(), startForward) + startForward * metresPerSecond);
}

void Torvex_StartRollingAssist::SetInputLocked(bool locked) {
    Drive(locked && useThrottleDuringAssist ? assistThrottleInput : 0);
}

void Torvex_StartRollingAssist::Drive(float throttle) {
    const Ref<Torvex_Input>& input = carController->Inputs();
    if (!input || !input->inputs) return;
    input->inputs->throttleInput = throttle;
    input->inputs->brakeInput = input->inputs->steerInput = input->steerInput = 0;
}
