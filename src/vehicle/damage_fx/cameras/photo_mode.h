#pragma once

#include "vehicle/core/singleton.h"

class Camera;
class Torvex_Camera;

enum class PhotoCameraMode { Orbit, FreeCam, AutoOrbit };

// Stops the game and lets the player frame his simulated car with a camera of its own. The garage has another photo mode.
class Torvex_PhotoMode : public Torvex_Singleton<Torvex_PhotoMode> {
public:
    static inline bool IsActive = false;
    static void ResetStatics() { IsActive = false; }

    PhotoCameraMode cameraMode = PhotoCameraMode::Orbit;
    float fieldOfView = 60;
    float minFOV = 20, maxFOV = 90;
    int superSize = 2;  // photos have so many times the screen's width and height

    float orbitSensitivity = 0.3f;               // degrees per unit of the pointer
    float zoomSpeed = 0.3f;                      // m per notch of the wheel
    float minDistance = 2.5f, maxDistance = 20;  // m
    float autoOrbitSpeed = 20;                   // degrees a second

    float freeCamMoveSpeed = 3.6f;          // m/s
    float freeCamBoostMultiplier = 3;       // with left Shift
    float freeCamLookSensitivity = 0.036f;  // degrees per pixel
    float freeCamMaxRadius = 40;            // m from the car

    // Controls on the screen write these in every frame.
    Vector2 touchLeftStick, touchRightStick;
    float touchElevation = 0;     // 1 rises, -1 sinks
    float touchOrbitSpeed = 36;   // degrees a second
    float touchZoomSpeed = 3.6f;  // m/s
    float touchLookSpeed = 36;    // degrees a second

    void EnterPhotoMode();
    void ExitPhotoMode();
    bool InPhotoMode() const { return inPhotoMode; }
    void SetCameraMode(PhotoCameraMode mode);
    void CyclePhotoCameraMode();
    std::string_view CurrentModeName() const;
    void SetFieldOfView(float degrees);
    std::string CapturePhoto();  // the file that it will be at the end of this frame

    void Update();
    void OnDisable() { ExitPhotoMode(); }

private:
    Vector3 OrbitPivot() const { return target->Position() + Vector3::Up(); }
    void SeedOrbit();
    void SeedFreeCamera();
    void UpdateOrbit(float drift);
    void UpdateFreeCamera();
    std::string FreePhotoPath() const;
    Routine WritePhoto(std::string path);

    bool inPhotoMode = false;
    Ref<Transform> target;
    Ref<Torvex_Camera> sourceCamera;
    Ref<Camera> photoCamComponent;
    float previousTimeScale = 1;
    bool previousAudioPause = false;
    float orbitYaw = 0, orbitPitch = 0, distance = 6;
    float freeYaw = 0, freePitch = 0;
    List<std::string> comingPhotos;  // not written yet
};
