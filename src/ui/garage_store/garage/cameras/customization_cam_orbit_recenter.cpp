/*
 * Blends a close-up camera into the framing of a whole-car camera, and holds the nearest wheel at
 * a chosen point of the screen. A drag sends the target weight to 1, and choosing the screen again
 * sends it to 0; Update moves the weight there and writes the mixed framing to the camera. The
 * authored framing is read only while both weights are 0, because at other times the camera holds
 * mixed values. The wheel framing acts in the Aim stage and fades as that weight grows.
 */
#include "ui/garage_store/garage/cameras/customization_cam_orbit_recenter.h"

#include "engine/camera/parts/rotation_composer.h"
#include "engine/platform/window.h"
#include "foundation/events/hubs.h"
#include "ui/garage_store/garage/camera_frame_blocker.h"
#include "ui/garage_store/garage/cameras/camera_drag_controller.h"
#include "ui/garage_store/garage/cameras/customization_cam_value_setter.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(CustomizationCamOrbitRecenter) {
    FIELD(orbitLike).MayBeEmpty();
    FIELD(blendTime);
    FIELD(matchOrbitAndLens);
}

DESCRIBE(CustomizationCamWheelFraming) { FIELD(pointInFreeArea); }

// --- from the close-up to the whole car ---

CustomizationCamOrbitRecenter::Framing CustomizationCamOrbitRecenter::Framing::Of(const VirtualCamera& camera) {
    const OrbitalFollow& orbit = *camera.Get<OrbitalFollow>();
    const RotationComposer& aim = *camera.Get<RotationComposer>();
    return {orbit.targetOffset, aim.targetOffset, aim.screenPosition, orbit.orbits, camera.lens.fieldOfView};
}

void CustomizationCamOrbitRecenter::Awake() {
    if (orbitLike) targetTiltRange = orbitLike->Get<OrbitalFollow>()->verticalAxis.range;
    authored = Framing::Of(*Get<VirtualCamera>());
}

void CustomizationCamOrbitRecenter::OnEnable() {
    subscriptions.Add(CarHub::OnSetSelectedCustomizationFromMenuForCamera,
                      Bind<&CustomizationCamOrbitRecenter::OnScreenSelected>(this));
}

void CustomizationCamOrbitRecenter::OnDisable() {
    subscriptions.Clear();
    Restore();
}

void CustomizationCamOrbitRecenter::OnScreenSelected(CustomizationCamState state) {
    if (state == Get<CustomizationCamValueSetter>()->customizationCamState) targetWeight = 0;
}

void CustomizationCamOrbitRecenter::Update() {
    const Ref<StateDrivenCameraDragController> drag = GetInParents<StateDrivenCameraDragController>();
    if (!orbitLike || !drag) return;
    // A camera that is not live drops the blend at once, so it has its close-up framing again when
    // it next goes live.
    if (!Get<VirtualCamera>()->IsLive()) return Restore();
    // The target stays at 1 after the drag ends; only OnScreenSelected or Restore takes it back to
    // 0.
    if (drag->IsDragging()) targetWeight = 1;
    if (weight <= 0 && targetWeight <= 0) {
        // At rest the close-up is read anew, so values that other components have written become
        // the ones to return to.
        authored = Framing::Of(*Get<VirtualCamera>());
        return;
    }
    Advance(Time::Delta());
    Apply();
}

void CustomizationCamOrbitRecenter::Advance(float seconds) {
    // A new target starts from the weight reached so far, so turning back halfway does not jump.
    if (targetWeight != blendTo) {
        blendFrom = weight;
        blendTo = targetWeight;
        blendProgress = 0;
    }
    // The time shrinks with the distance: with a blendTime of 0.6, going from 0.5 back to 0 takes
    // 0.3 s. The floor of 0.01 prevents a division by zero.
    blendProgress = std::min(blendProgress + seconds / std::max(blendTime * std::abs(blendTo - blendFrom), 0.01f), 1.f);
    weight = Lerp(blendFrom, blendTo, CustomizationCamEase::Evaluate(CustomizationCamEase::CurveOf(*this), blendProgress));
}

void CustomizationCamOrbitRecenter::Apply() {
    // At weight 0 orbitLike is not read, so Restore can write the close-up back without it.
    const Framing whole = weight > 0 ? Framing::Of(*orbitLike) : authored;
    Get<OrbitalFollow>()->targetOffset = Lerp(authored.followOffset, whole.followOffset, weight);
    Get<RotationComposer>()->targetOffset = Lerp(authored.aimOffset, whole.aimOffset, weight);
    Get<RotationComposer>()->screenPosition = Lerp(authored.screenPosition, whole.screenPosition, weight);
    if (!matchOrbitAndLens) return;
    Get<OrbitalFollow>()->orbits = weight > 0 ? Lerp(authored.orbits, TargetOrbits(), weight) : authored.orbits;
    Get<VirtualCamera>()->lens.fieldOfView = Lerp(authored.fieldOfView, whole.fieldOfView, weight);
}

void CustomizationCamOrbitRecenter::Restore() {
    targetWeight = blendFrom = blendTo = 0;
    blendProgress = 1;
    // The weight is already 0 when Apply runs, so the pure close-up is written. If it was 0
    // before, the camera is left untouched.
    if (std::exchange(weight, 0) > 0) Apply();
}

CameraOrbits CustomizationCamOrbitRecenter::TargetOrbits() const {
    const OrbitalFollow& whole = *orbitLike->Get<OrbitalFollow>();
    if (whole.style == OrbitalFollow::Style::ThreeRing) return whole.orbits;
    float highest = targetTiltRange.y;
    if (const Ref<Transform> car = Get<VirtualCamera>()->FollowTarget(); car && whole.radius > 0.01f) {
        const float ceiling = GetInParents<StateDrivenCameraDragController>()->CeilingWorldY();
        // The tilt at which the sphere meets the ceiling, with this camera's radial factor taken
        // out first. With 3 m up to the ceiling, a factor of 1.2 and a radius of 5, headroom is
        // 2.5 and asin(0.5) limits the tilt to 30 degrees.
        const float headroom = (ceiling - car->Position().y) / std::max(Get<OrbitalFollow>()->radialAxis.value, 0.01f);
        highest = std::min(highest, std::asin(Clamp(headroom / whole.radius, -1, 1)) * kToDegrees);
    }
    return RingsOfSphere(whole.radius, targetTiltRange.x, std::max(highest, targetTiltRange.x));
}

CameraOrbits CustomizationCamOrbitRecenter::RingsOfSphere(float radius, float lowestTilt, float highestTilt) {
    // A radius of 6 at 60 degrees gives a ring 3 wide and about 5.2 high.
    const auto ring = [radius](float tilt) {
        return CameraOrbits::Ring{radius * std::cos(tilt * kToRadians), radius * std::sin(tilt * kToRadians)};
    };
    return {ring(highestTilt), ring((lowestTilt + highestTilt) / 2), ring(lowestTilt), 0};
}

// --- the wheel ---

void CustomizationCamWheelFraming::PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                                             const CameraFrame& frame) {
    if (stage != CameraStage::Aim) return;
    if (frame.fresh || !wheel) Pick(camera.FollowTarget(), state.Position());
    const Ref<CustomizationCamOrbitRecenter> recenter = Get<CustomizationCamOrbitRecenter>();
    // At a recentre weight of 0.75 only a quarter of the turn towards the wheel is left.
    const float strength = recenter ? 1 - recenter->BlendWeight() : 1;
    if (!wheel || strength <= 0) return;
    const Quaternion aimed = state.AimAt(wheel->Position() - state.Position(), viewportTarget * 2 - Vector2{1, 1});
    state.orientationCorrection = state.orientationCorrection * Slerp({}, state.Orientation().Inverse() * aimed, strength);
}

void CustomizationCamWheelFraming::Pick(const Ref<Transform>& car, Vector3 eye) {
    wheel = nullptr;
    const std::optional<Rect> free = car ? CameraFrameBlocker::TryGetFreeArea(false) : std::nullopt;
    if (!free) return;
    for (const Ref<Torvex_WheelCollider>& candidate : car->GetAllInChildren<Torvex_WheelCollider>()) {
        const Ref<Transform>& model = candidate->wheelModel;
        if (model && (!wheel || Distance(model->Position(), eye) < Distance(wheel->Position(), eye))) wheel = model;
    }
    // A free area from 600, 800 wide, in a window of 1600 gives 0.625 for its middle; the callback
    // turns that into 0.25 on its -1 to 1 scale.
    viewportTarget = {(free->x + free->width * pointInFreeArea.x) / static_cast<float>(Window::Width()),
                      (free->y + free->height * pointInFreeArea.y) / static_cast<float>(Window::Height())};
}
