// The simulation's own camera: it follows the player's car where a scene has one. Races have presentation/race_cameras.
//
// A small rig: this component on the root, which follows the car or hangs on a mount; below it "Pivot", which blows throw
// about; below that the Camera. The template SimulationCamera is one.
#pragma once

#include "engine/assets/layer_set.h"
#include "vehicle/core/generic_component.h"
#include "vehicle/damage_fx/cameras/camera_orbit.h"
#include "vehicle/damage_fx/cameras/collision_spring.h"

class AudioLowPassFilter;
class Camera;
class Torvex_CarController;
class Torvex_CinematicCamera;
class Torvex_FixedCamera;
class Torvex_HoodCamera;
class Torvex_Inputs;
class Torvex_WheelCamera;
struct PointerEvent;

class Torvex_Camera : public Torvex_GenericComponent, public CameraOrbit, public CollisionSpring {
public:
    enum class CameraMode { TPS, FPS, WHEEL, FIXED, CINEMATIC, TOP, TRUCKTRAILER, CRASH };  // TPS: chase; FPS: hood
    enum class TPSMode { TPS1, TPS2 };  // follows the car's angles; follows where it goes

    struct CameraTarget {
        Ref<Torvex_CarController> playerVehicle;
        Ref<Torvex_HoodCamera> hoodCamera;
        Ref<Torvex_WheelCamera> wheelCamera;

        Ref<Torvex_HoodCamera> HoodCamera();  // the car's first, or none
        Ref<Torvex_WheelCamera> WheelCamera();
    };

    CameraTarget cameraTarget;
    Ref<Camera> actualCamera;
    Ref<Transform> pivot;
    Ref<Torvex_Inputs> inputs;

    bool isRendering = true;
    bool calculateCenterPosition = true;  // it looks at the car's middle, and not at its origin
    CameraMode cameraMode = CameraMode::TPS;
    CameraMode lastCameraMode = CameraMode::TPS;
    TPSMode tPSMode = TPSMode::TPS2;
    int cameraSwitchCount = 0;
    bool lookBackNow = false;

    bool useTopCameraMode = false;
    bool useHoodCameraMode = true;
    bool useWheelCameraMode = true;
    bool useFixedCameraMode = true;
    bool useCinematicCameraMode = true;
    bool useCrashCameraMode = true;

    // The chase view.
    bool TPSLockX = true, TPSLockY = true, TPSLockZ = false;  // it takes the car's pitch, yaw, roll
    bool TPSFreeFall = true;                                  // it lets go of a car in the air
    bool TPSDynamic = false;                                  // it sways as the car speeds up and slides
    float TPSDistance = 6.5f, TPSHeight = 1.5f;               // m
    float TPSRotationDamping = 0.5f;                          // greater: it turns faster
    float TPSTiltMaximum = 15, TPSTiltMultiplier = 1;         // of its roll in a slide
    float TPSYaw = 0, TPSPitch = 7.5f;                        // degrees added to its roll and pitch
    bool TPSAutoFocus = true;                                 // distance and height follow from the car's size
    bool TPSAutoReverse = true;                               // it turns round in reverse gear
    bool TPSShake = true;                                     // at speed
    Vector3 TPSOffset = {0, 0, 0.2f};                         // in the car's axes
    Vector3 TPSStartRotation;                                 // the orbit with which it first begins
    bool TPSStartRotationApplied = false;
    Quaternion TPSLastRotation;  // without pitch, tilt and shake
    float TPSTiltAngle = 0;
    int direction = 1;  // -1 while it has turned round

    float targetFieldOfView = 60;
    float TPSMinimumFOV = 40, TPSMaximumFOV = 60;  // standing, and at 260 km/h
    float hoodCameraFOV = 60, wheelCameraFOV = 60;

    // The view from above.
    bool useOrthoForTopCamera = false;
    float minimumOrtSize = 10, maximumOrtSize = 20;  // standing, and at 100 km/h; degrees while it is not orthographic
    Vector3 topCameraAngle = {45, 45, 0};
    float topCameraDistance = 100;      // m
    float maximumZDistanceOffset = 10;  // m that it looks ahead of the car at 100 km/h
    float topCameraDistanceOffset = 0;
    Vector3 targetPosition;

    bool useOcclusion = true;
    LayerSet occlusionLayerMask = {~0u};  // cars, props and loose parts never count
    Vector3 occluded;                     // where something made it stop; zero: nothing did

    bool useAutoChangeCamera = false;
    float autoChangeCameraInterval = 10;  // s
    float autoChangeCameraTimer = 0;

    bool useInteriorAudioMuffle = false;
    float interiorLowPassCutoff = 2200;  // Hz
    bool muffleInFPSCamera = true, muffleInWheelCamera = true;
    float muffleSmoothness = 8;  // 1/s
    Ref<AudioLowPassFilter> interiorLowPassFilter;

    void SetTarget(const Ref<Torvex_CarController>& car);
    void RemoveTarget();
    void ChangeCamera();  // to the next view that there is
    void ChangeCamera(CameraMode mode);
    void ResetCamera();  // hangs the rig where its view belongs
    void ToggleCamera(bool on) { isRendering = on; }
    void OnDrag(const PointerEvent& event);

    // Bring distance and height to what shows the car, one thing, or two.
    Routine AutoFocus(float seconds);
    Routine AutoFocus(Ref<Transform> bounds, float seconds);
    Routine AutoFocus(Ref<Transform> one, Ref<Transform> other, float seconds);

    Vector3 GetPlayerPosition() const;
    Quaternion GetPlayerRotation() const;
    bool IsCameraActive() const;
    static const Ref<Torvex_FixedCamera>& FixedCamera();  // made when the scene has none
    static const Ref<Torvex_CinematicCamera>& CinematicCamera();
    static Ref<Torvex_FixedCamera> ExistingFixedCamera();

    void Awake();
    void OnEnable();
    void Update();
    void FixedUpdate();
    void LateUpdate();
    void OnDisable();

private:
    Torvex_CarController* ActiveCar() const;  // null while there is nothing to follow
    bool IsAvailable(CameraMode mode);
    void HangOn(Transform* mount, float fieldOfView);
    void FrameTrailer();
    void Refocus(Routine transition);
    Routine FocusOn(float extent, float seconds);
    void InteriorMuffle();
    void HandleModeChange();

    void OnChangedCamera() { ChangeCamera(); }
    void OnLookBackCamera(bool held) { lookBackNow = held; }
    void OnHoldOrbitCamera(bool held) { orbitHolding = held; }
    void OnCollision(const Ref<Torvex_CarController>& car, const Collision& collision);

    // camera_views.cpp
    void Follow(Torvex_CarController& car);
    void FollowAngles(Torvex_CarController& car);
    void FollowCourse(Torvex_CarController& car, Vector3 heading, Vector3 followed);
    Vector3 Heading(Torvex_CarController& car, bool alongVelocity);
    void PlaceBehind(Torvex_CarController& car, Vector3 followed, float swayPitch);
    void FollowTrailer(Torvex_CarController& car);
    void FollowHood(Torvex_CarController& car);
    void FollowFixed();
    void FollowCinematic();
    void FollowTop(Torvex_CarController& car);
    bool IsOccluded();
    Vector3 OccludeRay(Vector3 from);

    Vector3 _TPSOffset;     // smoothed
    Vector3 angleVelocity;  // of TPS1, degrees a second
    float yawLag = 0;       // degrees that the view is away from straight behind
    Vector3 lastVelocity;   // in the car's axes
    Vector3 acceleration, acceleration_Smoothed, accelerationVelocity;
    std::optional<uint32_t> passedLayers;
    RunningRoutine autoFocusCoroutine;
};
