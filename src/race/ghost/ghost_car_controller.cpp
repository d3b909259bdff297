/*
 * Plays a recorded run back on a ghost's car. Init unpacks the run and puts the car at its first
 * pose, and the start of the race sets the clock from which each frame finds its place. A frame
 * picks the pair of samples around the present time, and pose, steering and drift scores are
 * blended with the same share of the way between them. Past the last sample the car gets a
 * velocity and its physics back.
 */
#include "race/ghost/ghost_car_controller.h"

#include "engine/particles/particle_system.h"
#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "presentation/car_references.h"
#include "race/ghost/ghost_telemetry_save_manager.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/ghost_proxy.h"

DESCRIBE(GhostCarController) {}

void GhostCarController::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    references = controller->Get<CarReferenceHolderOnCarPrefab>();
    // The pivot takes the steering angle and its first child the rolling, so neither turn disturbs
    // the other.
    for (const auto* pivots : {&references->FrontWheelPivots, &references->RearWheelPivots})
        for (const Ref<Transform>& pivot : *pivots) wheelXRotations.push_back(pivot->Child(0));

    ghostDravikProxyController = controller->GetCarComponent<GhostDravikProxyController>();
    // The exchange takes the bytes out of the proxy, so they are unpacked once. If they can't be
    // read the run is empty, and the car is neither placed nor played.
    GeneralRaceTelemetry::FromBytes(std::exchange(ghostDravikProxyController->GhostData, {}), generalRaceTelemetry);
    SetToInitial();
}

void GhostCarController::OnEnableInit() {
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&GhostCarController::OnRaceStarted>(this));
}
void GhostCarController::OnDisableInit() { subscriptions.Clear(); }

void GhostCarController::SetToInitial() {
    if (generalRaceTelemetry.telemetries.empty()) return;
    const GeneralRaceTelemetry::PositionTelemetry& first = generalRaceTelemetry.telemetries.front();
    carComponentController->transform->SetPose(first.carPosition, Quaternion::Euler(first.carRotation));
}

void GhostCarController::OnRaceStarted() {
    // With fewer than two samples there is no pair to move between, and the ghost stays where it
    // is.
    isPlayingData = generalRaceTelemetry.PlayableSamples() >= 2;
    raceStartTime = Time::Now();
}

void GhostCarController::UpdateInit(float deltaTime) {
    if (!isPlayingData) return;
    const GeneralRaceTelemetry& run = generalRaceTelemetry;
    const auto now = static_cast<float>(Time::Now() - raceStartTime);
    // A reference, so that Move, Steer and CountDrifts see the advanced index. The loop may pass
    // several samples after a long frame, and stops at the last pair: with 5 playable samples i
    // goes no further than 3, so i + 1 is still valid.
    int& i = lastFrameIndex;
    while (i < run.PlayableSamples() - 2 && run.sampleTimes[i + 1] < now) ++i;

    // Samples at 1.00 s and 1.25 s with now at 1.10 s give 0.4.
    const float share = InverseLerp(run.sampleTimes[i], run.sampleTimes[i + 1], now);
    Move(share, deltaTime);
    Steer(share);
    CountDrifts(share);
    SetNitro(i < run.boostInputs.Count() && run.boostInputs[i] >= 1);
    // The loop above leaves now beyond the next sample only at the last pair, so this is the end
    // of the run.
    if (now > run.sampleTimes[i + 1]) StopPlaying();
}

void GhostCarController::Move(float share, float deltaTime) {
    constexpr float kSpinPerMetre = 100;  // degrees a second, for each metre between two samples
    const auto& from = generalRaceTelemetry.telemetries[lastFrameIndex];
    const auto& to = generalRaceTelemetry.telemetries[lastFrameIndex + 1];
    // Rotations are blended as quaternions. Blending the degrees would take a turn from 350 to 10
    // the long way round.
    carComponentController->transform->SetPose(
        Lerp(from.carPosition, to.carPosition, share),
        Slerp(Quaternion::Euler(from.carRotation), Quaternion::Euler(to.carRotation), share));
    // With 5 metres between the samples the wheels turn 500 degrees a second, which is 10 degrees
    // in a frame of 0.02 s.
    const float spin = Distance(from.carPosition, to.carPosition) * kSpinPerMetre * deltaTime;
    for (const Ref<Transform>& wheel : wheelXRotations) wheel->Rotate({spin, 0, 0});
}

void GhostCarController::Steer(float share) {
    const List<float>& angles = generalRaceTelemetry.wheelRotations;
    // This list may be shorter than the poses. Where it has ended the wheels keep their last
    // angle.
    if (lastFrameIndex + 1 >= angles.Count()) return;
    for (const Ref<Transform>& pivot : references->FrontWheelPivots)
        pivot->SetLocalAngles({0, Lerp(angles[lastFrameIndex], angles[lastFrameIndex + 1], share), 0});
}

void GhostCarController::CountDrifts(float share) {
    const auto& scores = generalRaceTelemetry.driftScores;
    if (lastFrameIndex + 1 >= scores.Count()) return;
    const auto &from = scores[lastFrameIndex], &to = scores[lastFrameIndex + 1];
    activeCarDravikVariablesHolder->currentExactEarnedDriftScoreVariable->Value = Lerp(from.first, to.first, share);
    activeCarDravikVariablesHolder->finalDriftScore->Value = Lerp(from.second, to.second, share);
}

void GhostCarController::SetNitro(bool on) {
    // The flames are touched only when the state changes, though this is called each frame of
    // playback.
    if (std::exchange(isNitroOn, on) == on) return;
    for (const Ref<ParticleSystem>& flame : references->nitroParticles) flame->emits = on;
}

void GhostCarController::StopPlaying() {
    // Takes effect once for a playback, so a repeated call can't set the velocity again. While
    // playing there are at least two samples, which makes the index + 1 below valid.
    if (!std::exchange(isPlayingData, false)) return;
    SetNitro(false);
    const auto& poses = generalRaceTelemetry.telemetries;
    const Vector3 lastStep = poses[lastFrameIndex + 1].carPosition - poses[lastFrameIndex].carPosition;
    // The last step over the sample interval: 5 metres in 0.25 s give 20 metres a second.
    carComponentController->Get<RigidBody>()->SetVelocity(lastStep / GhostTelemetrySaveManager::TelemetryInterval);
    ghostDravikProxyController->EnablePhysicsAgainWithResetLayer();
}
