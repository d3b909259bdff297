/*
 * Carries the player's camera with his car and switches it between views. A switch merely writes
 * cameraMode; LateUpdate later notices the difference from lastCameraMode and lets ResetCamera
 * hang the rig on the right mount and set its field of view. Update takes input and eases the
 * field of view, FixedUpdate measures the car's acceleration in physics steps, and LateUpdate
 * places the rig. All of it relies on the chain that Awake builds: the rig holds the pivot, and
 * the pivot holds the camera.
 */
#include "vehicle/damage_fx/cameras/simulation_camera.h"

#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_mixer.h"
#include "engine/core/log.h"
#include "engine/input/device.h"
#include "engine/physics/collision.h"
#include "engine/render/camera.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "engine/ui/pointer_event.h"
#include "vehicle/core/bounds.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/cameras/camera_mounts.h"
#include "vehicle/damage_fx/cameras/crash_camera.h"
#include "vehicle/damage_fx/cameras/trackside_cameras.h"
#include "vehicle/driving/input_manager.h"
#include "vehicle/extras/trailer.h"

DESCRIBE_ENUM(Torvex_Camera::CameraMode, TPS, FPS, WHEEL, FIXED, CINEMATIC, TOP, TRUCKTRAILER, CRASH);
DESCRIBE_ENUM(Torvex_Camera::TPSMode, TPS1, TPS2);

DESCRIBE(Torvex_Camera) {
    Order(5);
    FIELD(pivot).MayBeEmpty();
    FIELD(isRendering);
    FIELD(calculateCenterPosition);
    FIELD(cameraMode);
    FIELD(tPSMode);
    FIELD(useTopCameraMode);
    FIELD(useHoodCameraMode);
    FIELD(useWheelCameraMode);
    FIELD(useFixedCameraMode);
    FIELD(useCinematicCameraMode);
    FIELD(useCrashCameraMode);
    FIELD(TPSLockX);
    FIELD(TPSLockY);
    FIELD(TPSLockZ);
    FIELD(TPSFreeFall);
    FIELD(TPSDynamic);
    FIELD(TPSDistance);
    FIELD(TPSHeight);
    FIELD(TPSRotationDamping);
    FIELD(TPSTiltMaximum);
    FIELD(TPSTiltMultiplier);
    FIELD(TPSYaw);
    FIELD(TPSPitch);
    FIELD(TPSAutoFocus);
    FIELD(TPSAutoReverse);
    FIELD(TPSShake);
    FIELD(TPSOffset);
    FIELD(TPSStartRotation);
    FIELD(TPSMinimumFOV);
    FIELD(TPSMaximumFOV);
    FIELD(hoodCameraFOV);
    FIELD(wheelCameraFOV);
    FIELD(useOrthoForTopCamera);
    FIELD(minimumOrtSize);
    FIELD(maximumOrtSize);
    FIELD(topCameraAngle);
    FIELD(topCameraDistance);
    FIELD(maximumZDistanceOffset);
    FIELD(useOcclusion);
    FIELD(occlusionLayerMask);
    FIELD(useAutoChangeCamera);
    FIELD(autoChangeCameraInterval);
    FIELD(useInteriorAudioMuffle);
    FIELD(interiorLowPassCutoff);
    FIELD(muffleInFPSCamera);
    FIELD(muffleInWheelCamera);
    FIELD(muffleSmoothness);
    Operation("ChangeCamera", static_cast<void (Self::*)()>(&Self::ChangeCamera));
}

namespace {

using CameraMode = Torvex_Camera::CameraMode;

// Used as the modulus of the cycle, so it works only while CRASH stays last in the enum.
constexpr int kCycledModes = 7;  // all but CRASH

// Members that a case leaves out keep the defaults of Scales; TPS, TRUCKTRAILER and CRASH take the
// defaults throughout.
CollisionSpring::Scales SpringScalesOf(CameraMode mode) {
    switch (mode) {
        case CameraMode::FPS: return {.damping = 1.2f, .stiffness = 1.4f, .rotation = 1.8f, .translation = 0.15f};
        case CameraMode::WHEEL: return {.damping = 1.5f, .stiffness = 2.5f, .rotation = 0.4f, .translation = 0.05f};
        case CameraMode::FIXED:
        case CameraMode::CINEMATIC:
        case CameraMode::TOP: return {.rotation = 0.2f, .translation = 0.1f};
        default: return {};
    }
}

void PutAtOrigin(Transform& transform) {
    transform.SetLocalPosition({});
    transform.SetLocalRotation({});
}

void WarnOfMissingMount(CameraMode mode, std::string_view mount) {
    LogWarning(
        Format("Torvex: ChangeCamera({0}) ignored - the active vehicle has no {1} Camera. Add one via Tools > "
               "Pellwick Games > Torvex > Vehicle Setup, or use TPS.",
               mode, mount));
}

}  // namespace

// --- the car ---

Ref<Torvex_HoodCamera> Torvex_Camera::CameraTarget::HoodCamera() {
    // A mount once found is kept, while a missing one is searched for at each call, so one added
    // later is still found. The car is tested first, so a mount kept from a removed car is not
    // handed out.
    if (!playerVehicle) return {};
    if (!hoodCamera) hoodCamera = playerVehicle->GetInChildren<Torvex_HoodCamera>();
    return hoodCamera;
}
Ref<Torvex_WheelCamera> Torvex_Camera::CameraTarget::WheelCamera() {
    if (!playerVehicle) return {};
    if (!wheelCamera) wheelCamera = playerVehicle->GetInChildren<Torvex_WheelCamera>();
    return wheelCamera;
}

void Torvex_Camera::SetTarget(const Ref<Torvex_CarController>& car) {
    // Replacing the whole struct also drops the mounts found on the previous car.
    cameraTarget = {.playerVehicle = car};
    // This comes before ResetCamera, which in TRUCKTRAILER mode may start a focus of its own; the
    // later one stops the earlier.
    if (TPSAutoFocus) Refocus(AutoFocus(2));
    ResetCamera();
    TPSLastRotation = GetPlayerRotation();
}

void Torvex_Camera::RemoveTarget() {
    // The rig may hang on a mount inside the car and would otherwise stay bound to it.
    transform->SetParent(nullptr);
    cameraTarget.playerVehicle = nullptr;
}

// Without a car this gives the world's origin, and GetPlayerRotation gives no rotation, so callers
// need no test of their own.
Vector3 Torvex_Camera::GetPlayerPosition() const {
    const Ref<Torvex_CarController>& car = cameraTarget.playerVehicle;
    if (!car) return {};
    return calculateCenterPosition ? car->CenterPosition() : car->transform->Position();
}
Quaternion Torvex_Camera::GetPlayerRotation() const {
    return cameraTarget.playerVehicle ? cameraTarget.playerVehicle->transform->Rotation() : Quaternion();
}

bool Torvex_Camera::IsCameraActive() const { return actualCamera && actualCamera->IsActiveAndEnabled(); }

// Null unless both the camera and the car are active; FixedUpdate and LateUpdate do their car work
// only with a result.
Torvex_CarController* Torvex_Camera::ActiveCar() const {
    const Ref<Torvex_CarController>& car = cameraTarget.playerVehicle;
    return IsCameraActive() && car && car->IsObjectActive() ? car.Get() : nullptr;
}

// --- views ---

const Ref<Torvex_FixedCamera>& Torvex_Camera::FixedCamera() { return Torvex_FixedCamera::Instance(); }
const Ref<Torvex_CinematicCamera>& Torvex_Camera::CinematicCamera() { return Torvex_CinematicCamera::Instance(); }
Ref<Torvex_FixedCamera> Torvex_Camera::ExistingFixedCamera() { return Scenes::FindFirst<Torvex_FixedCamera>(true); }

// TPS and TRUCKTRAILER fall to the default and are always available, which guarantees that the
// search in ChangeCamera ends.
bool Torvex_Camera::IsAvailable(CameraMode mode) {
    switch (mode) {
        case CameraMode::FPS: return useHoodCameraMode && cameraTarget.HoodCamera();
        case CameraMode::WHEEL: return useWheelCameraMode && cameraTarget.WheelCamera();
        case CameraMode::FIXED: return useFixedCameraMode;
        case CameraMode::CINEMATIC: return useCinematicCameraMode;
        case CameraMode::TOP: return useTopCameraMode;
        default: return true;
    }
}

void Torvex_Camera::ChangeCamera() {
    // Goes on from the last cycled view and skips those that are not available. From TPS, 0, on a
    // car with neither mount, it passes over 1 and 2 and tries FIXED, 3.
    do cameraSwitchCount = (cameraSwitchCount + 1) % kCycledModes;
    while (!IsAvailable(static_cast<CameraMode>(cameraSwitchCount)));
    cameraMode = static_cast<CameraMode>(cameraSwitchCount);
}

// A refused request leaves the current view as it is. The use... switches are not asked here, so a
// direct request can reach a view that the cycle skips.
void Torvex_Camera::ChangeCamera(CameraMode mode) {
    if (mode == CameraMode::FPS && !cameraTarget.HoodCamera()) return WarnOfMissingMount(mode, "Hood");
    if (mode == CameraMode::WHEEL && !cameraTarget.WheelCamera()) return WarnOfMissingMount(mode, "Wheel");
    if (mode == CameraMode::CRASH)
        return LogWarning(
            "Torvex: ChangeCamera(CRASH) ignored - crash mode is entered by Torvex_CrashCamera. "
            "Use Torvex.TriggerCrashCam() instead.");
    cameraMode = mode;
}

void Torvex_Camera::HandleModeChange() {
    if (cameraMode != lastCameraMode) ResetCamera();
    // Taken after the reset, because ResetCamera itself may fall back to TPS; stored earlier, that
    // fallback would count as another change in the next frame.
    lastCameraMode = cameraMode;
    autoChangeCameraTimer = useAutoChangeCamera ? autoChangeCameraTimer + Time::Delta() : 0;
    if (useAutoChangeCamera && autoChangeCameraTimer >= autoChangeCameraInterval) {
        autoChangeCameraTimer = 0;
        // The comparison above has already run, so the new view is set up in the next LateUpdate.
        ChangeCamera();
    }
}

void Torvex_Camera::ResetCamera() {
    // Tracking stops for whichever view comes next, and the FIXED case below turns it on again.
    if (const Ref<Torvex_FixedCamera> fixed = ExistingFixedCamera()) fixed->canTrackNow = false;
    TPSTiltAngle = 0;
    occluded = {};
    ResetSpring();
    // The start rotation serves one reset only. While it is zero the exchange is not reached, so a
    // rotation set later still gets its turn.
    const bool beginsTurned = TPSStartRotation != Vector3() && !std::exchange(TPSStartRotationApplied, true);
    ResetOrbit(beginsTurned ? TPSStartRotation : Vector3());
    if (!actualCamera || !pivot) return;
    PutAtOrigin(*actualCamera->transform);
    PutAtOrigin(*pivot);
    actualCamera->orthographic = false;

    // The car before this one may have had a mount that this one lacks.
    if (cameraMode == CameraMode::FPS && !cameraTarget.HoodCamera()) cameraMode = CameraMode::TPS;
    if (cameraMode == CameraMode::WHEEL && !cameraTarget.WheelCamera()) cameraMode = CameraMode::TPS;

    // The FPS and WHEEL cases use their mounts untested, because the fallback above has just ruled
    // out missing ones.
    switch (cameraMode) {
        case CameraMode::TPS: HangOn(nullptr, TPSMinimumFOV); break;
        case CameraMode::FPS:
            HangOn(cameraTarget.HoodCamera()->transform, hoodCameraFOV);
            cameraTarget.HoodCamera()->FixShake();
            break;
        case CameraMode::WHEEL:
            HangOn(cameraTarget.WheelCamera()->transform, wheelCameraFOV);
            cameraTarget.WheelCamera()->FixShake();
            break;
        case CameraMode::FIXED:
            HangOn(FixedCamera()->transform, 60);
            FixedCamera()->canTrackNow = true;
            break;
        case CameraMode::CINEMATIC: HangOn(&CinematicCamera()->Pivot(), 30); break;
        case CameraMode::TOP:
            HangOn(nullptr, minimumOrtSize);
            targetPosition = GetPlayerPosition() + GetPlayerRotation() * Vector3::Forward() * topCameraDistanceOffset;
            // The rig stands at the car and only the pivot is moved back, so turning the rig
            // swings the camera round the car at topCameraDistance.
            transform->SetPosition(GetPlayerPosition());
            pivotBaseLocalPosition = {0, 0, -topCameraDistance};
            pivot->SetLocalPosition(pivotBaseLocalPosition);
            break;
        case CameraMode::TRUCKTRAILER:
            HangOn(nullptr, TPSMinimumFOV);
            FrameTrailer();
            break;
        case CameraMode::CRASH: HangOn(Torvex_CrashCamera::Instance()->transform, Torvex_CrashCamera::Instance()->crashFOV);
    }
    // A new view gets its field of view at once; easing towards the target in Update is for
    // changes within a view.
    actualCamera->fieldOfView = targetFieldOfView;
}

void Torvex_Camera::HangOn(Transform* mount, float fieldOfView) {
    transform->SetParent(mount);
    // Without a mount the local origin would be the world's origin, so the rig is then left where
    // it is.
    if (mount) PutAtOrigin(*transform);
    targetFieldOfView = fieldOfView;
}

// --- focus ---

void Torvex_Camera::FrameTrailer() {
    const Ref<Torvex_CarController>& car = cameraTarget.playerVehicle;
    const Ref<Torvex_TrailerController> trailer = car ? car->ConnectedTrailer() : nullptr;
    // Without a trailer the car alone is framed, and only if TPSAutoFocus allows it.
    if (!trailer) {
        if (TPSAutoFocus) Refocus(AutoFocus(2));
    } else if (trailer->manualSetCameraDistanceAndHeight) {
        // A focus still running would overwrite the trailer's own distance and height in the next
        // frame.
        autoFocusCoroutine.Stop();
        TPSDistance = trailer->TPSDistance;
        TPSHeight = trailer->TPSHeight;
    } else {
        Refocus(AutoFocus(car->transform, trailer->transform, 3));
    }
}

// Transitions write the same TPSDistance and TPSHeight, so only one may run. On an inactive object
// the new one is dropped and the values stay where the old one left them.
void Torvex_Camera::Refocus(Routine transition) {
    autoFocusCoroutine.Stop();
    if (IsObjectActive()) autoFocusCoroutine = StartRoutine(std::move(transition));
}

Routine Torvex_Camera::AutoFocus(float seconds) {
    // The car is tested when the routine runs; without one, distance and height stay unchanged.
    if (cameraTarget.playerVehicle) co_await AutoFocus(cameraTarget.playerVehicle->transform, seconds);
}
Routine Torvex_Camera::AutoFocus(Ref<Transform> bounds, float seconds) {
    co_await FocusOn(Torvex_GetBounds::MaxBoundsExtent(*bounds), seconds);
}
Routine Torvex_Camera::AutoFocus(Ref<Transform> one, Ref<Transform> other, float seconds) {
    // The two extents are added to make room for both: 2 and 4 give 6, hence a distance of 16.5
    // and a height of 3.9.
    co_await FocusOn(Torvex_GetBounds::MaxBoundsExtent(*one) + Torvex_GetBounds::MaxBoundsExtent(*other), seconds);
}

Routine Torvex_Camera::FocusOn(float extent, float seconds) {
    const float distance = extent * 2.75f, height = extent * 0.65f;
    // Starting from the current values lets a focus that replaces another go on without a jump.
    const float fromDistance = TPSDistance, fromHeight = TPSHeight;
    // The loop ends before the share reaches 1, and the lines after it set the exact goal. With 0
    // seconds it is skipped, so nothing is divided by zero and the view jumps.
    for (float passed = Time::Delta(); passed < seconds; passed += Time::Delta()) {
        TPSDistance = SmoothStep(fromDistance, distance, passed / seconds);
        TPSHeight = SmoothStep(fromHeight, height, passed / seconds);
        co_await NextFrame();
    }
    TPSDistance = distance;
    TPSHeight = height;
}

// --- life ---

void Torvex_Camera::Awake() {
    actualCamera = GetInChildren<Camera>(true);
    // A pivot assigned beforehand wins, then a child of that name, and only then is a new one
    // made.
    if (!pivot) pivot = transform->Find("Pivot");
    if (!pivot) pivot = SceneObject::Make("Pivot", transform)->transform;
    pivot->SetParent(transform);
    PutAtOrigin(*pivot);
    // With the camera below the pivot, the pivot can be offset or shaken without disturbing the
    // rig that follows the car.
    if (actualCamera) actualCamera->transform->SetParent(pivot.Get());
}

void Torvex_Camera::OnEnable() {
    // Each handler added here is taken off in OnDisable; a new one needs its line in both, or a
    // disabled camera would go on reacting.
    Torvex_InputManager::OnChangedCamera += Bind<&Torvex_Camera::OnChangedCamera>(this);
    Torvex_InputManager::OnLookBackCamera += Bind<&Torvex_Camera::OnLookBackCamera>(this);
    Torvex_InputManager::OnHoldOrbitCamera += Bind<&Torvex_Camera::OnHoldOrbitCamera>(this);
    Torvex_Events::OnTorvexCollision += Bind<&Torvex_Camera::OnCollision>(this);
    TorvexSceneManager();  // it must be there to hear of the camera
    Torvex_Events::OnTorvexCameraSpawned(this);
}

void Torvex_Camera::OnDisable() {
    Torvex_InputManager::OnChangedCamera -= Bind<&Torvex_Camera::OnChangedCamera>(this);
    Torvex_InputManager::OnLookBackCamera -= Bind<&Torvex_Camera::OnLookBackCamera>(this);
    Torvex_InputManager::OnHoldOrbitCamera -= Bind<&Torvex_Camera::OnHoldOrbitCamera>(this);
    Torvex_Events::OnTorvexCollision -= Bind<&Torvex_Camera::OnCollision>(this);
    lookBackNow = false;  // the key's release would not be heard
}

void Torvex_Camera::OnDrag(const PointerEvent& event) { TakeDrag(event.delta); }

void Torvex_Camera::OnCollision(const Ref<Torvex_CarController>& car, const Collision& collision) {
    // The event tells of other cars' collisions too. The fixed and cinematic views do not ride on
    // the car, so its blows do not shake them.
    if (car != cameraTarget.playerVehicle || cameraMode == CameraMode::FIXED || cameraMode == CameraMode::CINEMATIC) return;
    // Turned into the rig's own axes, so that the push fits the direction in which the view is
    // facing.
    TakeBlow(transform->DirectionToLocal(collision.impulse));
}

void Torvex_Camera::Update() {
    // This must come before the test below, which fails for an inactive camera; otherwise setting
    // isRendering again could not bring it back.
    if (actualCamera) actualCamera->object->SetActive(isRendering);
    if (!IsCameraActive() || !cameraTarget.playerVehicle) return;
    inputs = Torvex_InputManager::Instance()->GetInputs();
    // Read before the test of the time, so pointer and wheel are taken even while the game stands.
    TakePointer(inputs->mouseInput, InputDevices::Current("Mouse")->Read<Vector2>("scroll").y);

    const float seconds = Time::Delta();
    if (seconds <= 0) return;  // a kick does not fade while time stands, and would narrow the view without end
    // Each frame closes a part of the gap: at 0.02 s it is a tenth, so 60 moves to 59 on the way
    // to 50, before the kick is subtracted. The clamp keeps the angle valid for a perspective
    // view.
    actualCamera->fieldOfView =
        Clamp(Lerp(actualCamera->fieldOfView, targetFieldOfView, 5 * seconds) - FieldOfViewKick(), 5, 179);
    acceleration_Smoothed =
        TPSDynamic ? SmoothDamp(acceleration_Smoothed, acceleration, accelerationVelocity, 0.3f, INFINITY, seconds) : Vector3();
}

void Torvex_Camera::FixedUpdate() {
    Torvex_CarController* car = ActiveCar();
    if (!car) return;
    const Vector3 velocity = car->transform->DirectionToLocal(car->Rigid()->Velocity());
    // The exchange stores this step's velocity and returns the last one. The limit of 0.1 keeps a
    // crash or a sudden reset of the car from throwing the view.
    const Vector3 change = ClampLength(velocity - std::exchange(lastVelocity, velocity), 0.1f);
    // Sideways it uses the speed itself, lengthwise the change of speed. The effect fades as the
    // car gets faster: half is left at an absoluteSpeed of 100, nothing from 200 on.
    acceleration = Vector3{velocity.x * 0.04f, 0, change.z * 1.75f} * (1 - Clamp01(car->absoluteSpeed() / 200));
}

void Torvex_Camera::LateUpdate() {
    // Runs before the test for a car, so that the sound can open up again when the car is gone.
    InteriorMuffle();
    Torvex_CarController* car = ActiveCar();
    // While time stands the rig keeps its pose, and a change of view waits until time runs again.
    if (!car || Time::Scale() <= 0) return;
    if (!useOcclusion) occluded = {};
    Follow(*car);
    if (pivot) MovePivot(*pivot, SpringScalesOf(cameraMode));
    HandleModeChange();
}

void Torvex_Camera::InteriorMuffle() {
    constexpr float kOpen = AudioMixerGroup::kFilterOpen, kNearlyOpen = 21500;
    if (!actualCamera) return;
    if (!interiorLowPassFilter) interiorLowPassFilter = actualCamera->Get<AudioLowPassFilter>();
    if (!interiorLowPassFilter) {
        // No filter is added for an option that is off, but one already there goes on to be opened
        // below.
        if (!useInteriorAudioMuffle) return;
        interiorLowPassFilter = actualCamera->object->Add<AudioLowPassFilter>();
        // Starting fully open lets the muffling fade in instead of setting in at once.
        interiorLowPassFilter->cutoffFrequency = kOpen;
    }
    const bool inside =
        (cameraMode == CameraMode::FPS && muffleInFPSCamera) || (cameraMode == CameraMode::WHEEL && muffleInWheelCamera);
    float& cutoff = interiorLowPassFilter->cutoffFrequency;
    cutoff = Lerp(cutoff, inside ? interiorLowPassCutoff : kOpen, Time::Delta() * muffleSmoothness);
    // Lerp only creeps towards its goal, so from 21500 on the filter counts as open and is
    // switched off. With the option off it opens at once, without a fade.
    const bool open = !useInteriorAudioMuffle || (!inside && cutoff >= kNearlyOpen);
    if (open) cutoff = kOpen;
    interiorLowPassFilter->SetEnabled(!open);
}
