/*
 * Freezes the game for photos and frames the player's car with a copy of the camera that was in
 * use. EnterPhotoMode stores the time scale and the audio pause before it overrides them, and
 * ExitPhotoMode gives both back and wakes the old rig, so the two belong in pairs. In between,
 * Update moves the copy by orbit or free flight from pointer, keys and touch values, on unscaled
 * time because the scaled clock stands still. Photos are named at once but rendered and written by
 * a routine at the end of the frame.
 */
#include "vehicle/damage_fx/cameras/photo_mode.h"

#include <filesystem>

#include "engine/app/loop.h"
#include "engine/audio/audio_listener.h"
#include "engine/core/log.h"
#include "engine/input/device.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/text/date_time.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/damage_fx/cameras/crash_camera.h"
#include "vehicle/driving/input_manager.h"

DESCRIBE_ENUM(PhotoCameraMode, Orbit, FreeCam, AutoOrbit);

DESCRIBE(Torvex_PhotoMode) {
    FIELD(cameraMode);
    FIELD(fieldOfView);
    FIELD(minFOV);
    FIELD(maxFOV);
    FIELD(superSize);
    FIELD(orbitSensitivity);
    FIELD(zoomSpeed);
    FIELD(minDistance);
    FIELD(maxDistance);
    FIELD(autoOrbitSpeed);
    FIELD(freeCamMoveSpeed);
    FIELD(freeCamBoostMultiplier);
    FIELD(freeCamLookSensitivity);
    FIELD(freeCamMaxRadius);
    FIELD(touchOrbitSpeed);
    FIELD(touchZoomSpeed);
    FIELD(touchLookSpeed);
    Operation("EnterPhotoMode", &Self::EnterPhotoMode);
    Operation("ExitPhotoMode", &Self::ExitPhotoMode);
    Operation("CyclePhotoCameraMode", &Self::CyclePhotoCameraMode);
    Operation("SetFieldOfView", &Self::SetFieldOfView);
    Operation("CapturePhoto", &Self::CapturePhoto);
}

namespace {

const AtStart resetPhotoMode(StartMoment::ResetStatics, Torvex_PhotoMode::ResetStatics);

// Both upper limits stay short of 90, where the view would be parallel to the up axis and its yaw
// undefined.
constexpr float kLowestOrbit = -10, kHighestOrbit = 80, kSteepestLook = 89;  // degrees

// The camera's described fields are copied through its table; the pose belongs to the transform
// and is set apart. The copy gets its own listener, as the rig's object is switched off meanwhile.
Ref<Camera> CameraLike(const Camera& source) {
    const Ref<SceneObject> object = SceneObject::Make("Torvex_PhotoCamera");
    object->transform->SetPose(source.transform->Position(), source.transform->Rotation());
    const Ref<Camera> camera = object->Add<Camera>();
    Copies shared;
    camera->Table().Copy(camera.Get(), &source, shared);
    object->Add<AudioListener>();
    return camera;
}

// Opposite keys cancel out, so "d" with "a" gives 0. Two axes together are longer than 1, which
// the caller has to limit.
Vector3 DirectionOfKeys(const InputDevice& keyboard) {
    const auto axis = [&](std::string_view more, std::string_view less) {
        return keyboard.Read<float>(more) - keyboard.Read<float>(less);
    };
    return {axis("d", "a"), axis("e", "q"), axis("w", "s")};
}

}  // namespace

// --- in and out ---

void Torvex_PhotoMode::EnterPhotoMode() {
    // A second entry would store the frozen scale of 0 as the one to return to.
    if (inPhotoMode) return;
    const Torvex_SceneManager& manager = *TorvexSceneManager();
    if (!manager.activePlayerVehicle) return LogWarning("Torvex_PhotoMode.EnterPhotoMode skipped: no active player vehicle.");
    const Ref<Torvex_Camera>& rig = manager.activePlayerCamera;
    const Ref<Camera> seen = rig && rig->actualCamera ? rig->actualCamera : Camera::Main();
    if (!seen) return LogWarning("Torvex_PhotoMode.EnterPhotoMode skipped: no camera found.");
    target = manager.activePlayerVehicle->transform;
    sourceCamera = rig;

    // The crash camera must let go of the time before the scale is stored; otherwise its slowed
    // scale, 0.25 by default, would come back on exit.
    if (Torvex_CrashCamera::OwnsTimeNow) Torvex_CrashCamera::Instance()->EndSequenceImmediate();
    previousTimeScale = Time::Scale();
    previousAudioPause = AudioListener::IsPaused();
    Time::SetScale(0);
    AudioListener::SetPaused(true);

    // The copy is made while the rig is still active, and the seeding below reads its pose.
    photoCamComponent = CameraLike(*seen);
    // The limits of photo mode apply here too: a view of 95 degrees starts at 90 by default.
    SetFieldOfView(seen->fieldOfView);
    if (sourceCamera) sourceCamera->object->SetActive(false);
    SeedOrbit();
    SeedFreeCamera();
    // Values left on the sticks by an earlier session would move the camera at once.
    touchLeftStick = touchRightStick = {};
    touchElevation = 0;
    inPhotoMode = IsActive = true;
}

void Torvex_PhotoMode::ExitPhotoMode() {
    // OnDisable calls this whether or not the mode runs, and an old stored time scale must not be
    // applied then.
    if (!inPhotoMode) return;
    Time::SetScale(previousTimeScale);
    AudioListener::SetPaused(previousAudioPause);
    // The member is emptied before the object goes, so a photo still waiting for the frame's end
    // turns to Camera::Main.
    if (const Ref<Camera> camera = std::exchange(photoCamComponent, nullptr)) Destroy(camera->object);
    if (sourceCamera) sourceCamera->object->SetActive(true);
    inPhotoMode = IsActive = false;
}

// --- the camera ---

void Torvex_PhotoMode::SetCameraMode(PhotoCameraMode mode) {
    // The new mode takes its angles from where the camera stands now, not from where that mode
    // last left it. Outside photo mode there is no camera to read, and just the choice is kept.
    if (photoCamComponent && target) {
        if (mode == PhotoCameraMode::FreeCam) SeedFreeCamera();
        else SeedOrbit();
    }
    cameraMode = mode;
}

void Torvex_PhotoMode::CyclePhotoCameraMode() {
    // The 3 is the number of modes and must grow with the enum; AutoOrbit, 2, wraps round to
    // Orbit, 0.
    SetCameraMode(static_cast<PhotoCameraMode>((static_cast<int>(cameraMode) + 1) % 3));
}

std::string_view Torvex_PhotoMode::CurrentModeName() const {
    switch (cameraMode) {
        case PhotoCameraMode::FreeCam: return "Free Cam";
        case PhotoCameraMode::AutoOrbit: return "Auto-Orbit";
        default: return "Orbit";
    }
}

void Torvex_PhotoMode::SetFieldOfView(float degrees) {
    fieldOfView = Clamp(degrees, minFOV, maxFOV);
    if (photoCamComponent) photoCamComponent->fieldOfView = fieldOfView;
}

void Torvex_PhotoMode::Update() {
    if (!inPhotoMode) return;
    // If the car or the camera is destroyed meanwhile, leaving the mode gives the time back
    // instead of keeping the game frozen.
    if (!photoCamComponent || !target) return ExitPhotoMode();
    // Applied anew in each update, so that direct changes to the field or its limits reach the
    // camera.
    SetFieldOfView(fieldOfView);
    if (cameraMode == PhotoCameraMode::FreeCam) UpdateFreeCamera();
    else UpdateOrbit(cameraMode == PhotoCameraMode::AutoOrbit ? autoOrbitSpeed : 0);
}

// Inverts the placement in UpdateOrbit. A camera 3 m above and 4 m behind the pivot along z gives
// distance 5, yaw 0 and pitch about 37.
void Torvex_PhotoMode::SeedOrbit() {
    const Vector3 away = photoCamComponent->transform->Position() - OrbitPivot();
    distance = Clamp(away.Length(), minDistance, maxDistance);
    orbitYaw = std::atan2(-away.x, -away.z) * kToDegrees;
    // The 0.01 prevents a division by zero at the pivot itself, and the clamp keeps rounding from
    // pushing asin out of its range.
    orbitPitch = std::asin(Clamp(away.y / std::max(away.Length(), 0.01f), -1, 1)) * kToDegrees;
}

void Torvex_PhotoMode::UpdateOrbit(float drift) {
    const float seconds = Time::UnscaledDelta();
    const Vector2 pointer = Torvex_InputManager::Instance()->GetInputs()->mouseInput;
    // The pointer reports a movement, which needs no time factor; the stick is held at a rate and
    // does.
    const Vector2 turn = pointer * orbitSensitivity + touchLeftStick * (touchOrbitSpeed * seconds);
    orbitYaw += turn.x + drift * seconds;
    orbitPitch = Clamp(orbitPitch - turn.y, kLowestOrbit, kHighestOrbit);

    const float scrolled = InputDevices::Current("Mouse")->Read<Vector2>("scroll").y;
    // Just the wheel's direction counts: scrolls of 1 and of 120 both bring the camera 0.3 m
    // nearer by default.
    const float nearer = (scrolled == 0 ? 0 : Sign(scrolled) * zoomSpeed) + touchRightStick.y * touchZoomSpeed * seconds;
    distance = Clamp(distance - nearer, minDistance, maxDistance);

    Transform& camera = *photoCamComponent->transform;
    camera.SetPosition(OrbitPivot() + Quaternion::Euler(orbitPitch, orbitYaw, 0) * Vector3{0, 0, -distance});
    camera.LookAt(OrbitPivot());
}

void Torvex_PhotoMode::SeedFreeCamera() {
    const Vector3 angles = photoCamComponent->transform->Rotation().EulerAngles();
    freeYaw = angles.y;
    // An angle of 350 means 10 degrees upwards and becomes -10; clamped as it is, it would turn
    // into 89, almost straight down.
    freePitch = Clamp(DeltaAngle(0, angles.x), -kSteepestLook, kSteepestLook);
}

void Torvex_PhotoMode::UpdateFreeCamera() {
    const float seconds = Time::UnscaledDelta();
    const InputDevice &mouse = *InputDevices::Current("Mouse"), &keyboard = *InputDevices::Current("Keyboard");
    Vector2 look = touchRightStick * (touchLookSpeed * seconds);
    if (mouse.Read<bool>("rightButton")) look += mouse.Read<Vector2>("delta") * freeCamLookSensitivity;
    freeYaw += look.x;
    freePitch = Clamp(freePitch - look.y, -kSteepestLook, kSteepestLook);
    const Quaternion rotation = Quaternion::Euler(freePitch, freeYaw, 0);

    // "w" and "d" together have length 1.41 and are cut to 1, while a stick pushed halfway keeps
    // its lower speed.
    const Vector3 direction = ClampLength(DirectionOfKeys(keyboard) + Vector3{touchLeftStick.x, 0, touchLeftStick.y}, 1);
    const float speed = freeCamMoveSpeed * (keyboard.Read<bool>("leftShift") ? freeCamBoostMultiplier : 1);
    Transform& camera = *photoCamComponent->transform;
    // Keys and stick move along the camera's own axes, but touchElevation along the world's up,
    // however the camera is tilted.
    const Vector3 moved = camera.Position() + (rotation * direction + Vector3::Up() * touchElevation) * (speed * seconds);
    // A step beyond freeCamMaxRadius is pulled back onto the sphere around the car.
    camera.SetPose(target->Position() + ClampLength(moved - target->Position(), freeCamMaxRadius), rotation);
}

// --- photos ---

std::string Torvex_PhotoMode::CapturePhoto() {
    const std::string path = FreePhotoPath();
    // The name is reserved until the file is written, so that a second photo in this frame gets
    // another.
    comingPhotos.push_back(path);
    StartRoutine(WritePhoto(path));
    LogInfo("Torvex_PhotoMode: capturing screenshot to " + path);
    return path;
}

// Further photos of one second are numbered.
std::string Torvex_PhotoMode::FreePhotoPath() const {
    const std::string stem = Files::PersistentFolder() + "/Photos/Torvex_Photo_" + ToText(DateTime::Now(), "yyyy-MM-dd_HH-mm-ss");
    std::string path = stem + ".png";
    std::error_code unknown;
    // Names are checked against waiting photos as well as the disk. With the error code, exists
    // does not throw but answers false on failure, which ends the search.
    for (int number = 2; comingPhotos.Contains(path) || std::filesystem::exists(path, unknown); ++number)
        path = Format("{0}_{1}.png", stem, number);
    return path;
}

// The path is taken by value because the routine outlives the call that started it.
Routine Torvex_PhotoMode::WritePhoto(std::string path) {
    co_await EndOfFrame();
    // Released before the early return below, so a photo that fails does not keep its name
    // reserved.
    comingPhotos.Remove(path);
    const Ref<Camera> camera = photoCamComponent ? photoCamComponent : Camera::Main();
    if (!camera) co_return LogWarning("Torvex_PhotoMode: no camera for the screenshot " + path);
    // A superSize of 0 or less counts as 1; with 2, a window of 1920 by 1080 gives 3840 by 2160.
    const int times = std::max(superSize, 1);
    const Ref<RenderTarget> photo = New<RenderTarget>(Window::Width() * times, Window::Height() * times);
    camera->Render(*photo);
    const std::vector<uint8_t> png = photo->Read().ToPng();
    try {
        Files::Write(path, std::string(png.begin(), png.end()));
    } catch (const FileError& error) {
        LogWarning(std::string("Torvex_PhotoMode: ") + error.what());
    }
}
