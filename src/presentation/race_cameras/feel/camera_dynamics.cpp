#include "presentation/race_cameras/feel/camera_dynamics.h"

#include "engine/camera/parts/camera_noise.h"
#include "engine/input/device.h"
#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(RaceCameraDynamics::ModeProfile) {
    FIELD(Mode);
    FIELD(SpeedFov);
    FIELD(SpeedHeight);
    FIELD(FovCompensation);
    FIELD(SlopeHeight);
    FIELD(SpeedShake);
    FIELD(DeviceTilt);
    FIELD(GForce);
    FIELD(Kicks);
    FIELD(CornerLook);
    FIELD(CornerLean);
    FIELD(NearMiss);
}

DESCRIBE(RaceCameraDynamics) {
    FIELD(modeProfiles);
    FIELD(speed);
    FIELD(slope);
    FIELD(corner);
    FIELD(jolts);
    FIELD(nearMiss);
    FIELD(shakeNoiseProfile).MayBeEmpty();
    FIELD(deviceTiltEnabled);
    FIELD(deviceTiltSmoothTime);
    FIELD(deviceTiltGain);
    FIELD(deviceTiltMaxRoll);
}

// --- what happens to the car ---

void RaceCameraDynamics::Awake() {
    director = GetInParents<RaceCameraDirector>();
    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&RaceCameraDynamics::OnPlayerCarSpawned>(this));
    subscriptions.Add(RaceHub::OnGearChangedTo, Bind<&RaceCameraDynamics::OnGearChanged>(this));
    subscriptions.Add(InGameHub::OnPlayerCollisionImpact, Bind<&RaceCameraDynamics::OnPlayerCollisionImpact>(this));
    subscriptions.Add(InGameHub::OnPlayerNearMiss, Bind<&RaceCameraDynamics::OnPlayerNearMiss>(this));
}

void RaceCameraDynamics::OnPlayerCarSpawned(Ref<IDravikProxy> car) {
    variables = car.As<DravikProxyControllerBase>()->activeCarDravikVariablesHolderSo;
    playerCarTransform = car->carTransform();
    playerRigidbody = playerCarTransform->Get<RigidBody>();
    slope.Begin(playerCarTransform->Forward());
    corner.lastCarYaw.reset();
    jolts.lastGear.reset();
}

void RaceCameraDynamics::OnGearChanged(Ref<IDravikProxy> car, int gear) {
    if (car && variables && car->carTransform() == playerCarTransform) jolts.OnGearChanged(gear, variables->speed->Value);
}

void RaceCameraDynamics::OnPlayerCollisionImpact(float impulse, float relativeSpeedKmh, float, bool hitProp) {
    if (!hitProp && playerRigidbody) jolts.OnImpact(impulse / playerRigidbody->Mass() * 3.6f, relativeSpeedKmh, Time::Now());
}

void RaceCameraDynamics::OnPlayerNearMiss(Ref<Transform> other, Vector3 offset, float playerSpeedKmh) {
    nearMiss.OnNearMiss(other, offset, playerSpeedKmh, playerCarTransform);
}

void RaceCameraDynamics::UpdateFrame() {
    const float seconds = Time::Delta();
    if (std::exchange(updatedFrame, Time::Frame()) == Time::Frame() || seconds <= 0) return;
    const float speedKmh = variables->speed->Value, acceleration = variables->acceleration->Value;
    speed.Step(speedKmh, acceleration, ShakeMultiplier, seconds);
    slope.Step(playerCarTransform->Forward(), playerRigidbody->Velocity(), seconds);
    jolts.Step(acceleration, seconds);
    corner.Step(playerCarTransform->Rotation().EulerAngles().y, speedKmh, seconds);
    nearMiss.Step(playerCarTransform, seconds);
    if (deviceTiltEnabled) UpdateDeviceTilt(seconds);
}

void RaceCameraDynamics::UpdateDeviceTilt(float seconds) {
    const Ref<InputDevice> accelerometer = InputDevices::Current("Accelerometer");
    if (!accelerometer) return;
    const float tilt = accelerometer->Read<Vector3>("acceleration").x * kToDegrees;
    const float wanted = Clamp(-tilt * deviceTiltGain, -deviceTiltMaxRoll, deviceTiltMaxRoll);
    tiltRoll = LerpAngle(tiltRoll.value_or(0), wanted, SmoothingShare(seconds, deviceTiltSmoothTime));
}

// --- what the cameras get of it ---

const RaceCameraDynamics::ModeProfile* RaceCameraDynamics::TryGetWeights(RaceCameraMode mode) const {
    const auto found = std::ranges::find(modeProfiles, mode, &ModeProfile::Mode);
    return found == modeProfiles.end() ? nullptr : &*found;
}

void RaceCameraDynamics::PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                                   const CameraFrame&) {
    if (!director) return;
    if (stage == CameraStage::Finalize) return ApplyBlendPivot(camera, state);
    const std::optional<RaceCameraMode> mode = director->TryGetMode(camera);
    const ModeProfile* weights = mode ? TryGetWeights(*mode) : nullptr;
    if (!weights || !variables || !playerCarTransform) return;
    UpdateFrame();
    if (stage == CameraStage::Body) ApplyBody(camera, *weights, state);
    else if (stage == CameraStage::Aim) ApplyAim(*weights, state);
    else if (shakeNoiseProfile) ApplyNoise(*weights, state);
}

void RaceCameraDynamics::ApplyBody(const VirtualCamera& camera, const ModeProfile& weights, CameraState& state) const {
    const float missed = nearMiss.nearMissSigned * weights.NearMiss;
    const float plainView = state.lens.fieldOfView;
    state.lens.fieldOfView += speed.fovAddition * weights.SpeedFov + nearMiss.nearMissFovPunch * std::abs(missed);
    state.rawPosition.y += speed.speedHeight * weights.SpeedHeight + slope.slopeHeight * weights.SlopeHeight;

    float forwards = jolts.gForceOffset * weights.GForce + jolts.kickOffset * weights.Kicks;
    if (const Ref<Transform> target = camera.FollowTarget()) {
        const auto reach = [](float view) { return std::tan(Clamp(view, 1, 179) / 2 * kToRadians); };
        const float shrunk = 1 - reach(plainView) / reach(state.lens.fieldOfView);
        forwards +=
            speed.fovCompensationStrength * weights.FovCompensation * Distance(state.rawPosition, target->Position()) * shrunk;
    }
    state.rawPosition +=
        CamRigHelper::GetYAxisOnlyQuaternion(state.rawOrientation) * Vector3{missed * nearMiss.nearMissSideOffset, 0, forwards};
}

void RaceCameraDynamics::ApplyAim(const ModeProfile& weights, CameraState& state) const {
    Quaternion& turned = state.rawOrientation;
    const float yaw =
        corner.cornerLook * weights.CornerLook + nearMiss.nearMissSideYaw * nearMiss.nearMissSigned * weights.NearMiss;
    turned = Quaternion::AngleAxis(yaw, Vector3::Up()) * turned;
    if (deviceTiltEnabled && tiltRoll && weights.DeviceTilt > 0) {
        const Vector3 angles = turned.EulerAngles();
        turned = Quaternion::Euler(angles.x, angles.y, *tiltRoll * weights.DeviceTilt);
    }
    turned = turned * Quaternion::AngleAxis(corner.cornerLean * weights.CornerLean, Vector3::Forward());
}

void RaceCameraDynamics::ApplyNoise(const ModeProfile& weights, CameraState& state) const {
    shakeNoiseProfile->Shake(state, speed.shakeTime, speed.shakeAmplitude * weights.SpeedShake);
    shakeNoiseProfile->Shake(state, jolts.impactShakeTime, jolts.impactShakeAmplitude * weights.Kicks);
    shakeNoiseProfile->Shake(state, nearMiss.nearMissShakeTime,
                             nearMiss.nearMissShake * std::abs(nearMiss.nearMissSigned) * weights.NearMiss);
}

// A blend that swings goes round the car, not round the point ahead of it at which the camera looks.
void RaceCameraDynamics::ApplyBlendPivot(const VirtualCamera& camera, CameraState& state) const {
    const Ref<Transform> car = camera.FollowTarget();
    if (director->IsBlending() && car && state.referenceLookAt && state.blendHint != BlendHint::Straight)
        state.referenceLookAt = car->Position();
}
