#pragma once

#include "engine/camera/virtual_camera.h"
#include "foundation/events/subscriptions.h"
#include "foundation/types/races.h"
#include "presentation/race_cameras/feel/jolt_feel.h"
#include "presentation/race_cameras/feel/near_miss_feel.h"
#include "presentation/race_cameras/feel/speed_feel.h"

class ActiveCarDravikVariablesHolder_SO;
class IDravikProxy;
class NoiseProfile;
class RaceCameraDirector;
class RigidBody;

// Gives the race cameras their life. Each effect is worked out once a frame from the player's car, and added to the camera of
// each mode by that mode's weights. The cameras of overrides get nothing.
class RaceCameraDynamics : public CameraExtension {
public:
    struct ModeProfile {  // 0: off, 1: in full
        RaceCameraMode Mode = RaceCameraMode::ChaseFar;
        float SpeedFov = 1, SpeedHeight = 1, FovCompensation = 1, SlopeHeight = 1, SpeedShake = 1, DeviceTilt = 1;
        float GForce = 1, Kicks = 1, CornerLook = 1, CornerLean = 1, NearMiss = 1;
    };
    List<ModeProfile> modeProfiles = {ModeProfile()};  // a mode without one gets nothing

    SpeedFeel speed;
    SlopeFeel slope;
    CornerFeel corner;
    JoltFeel jolts;
    NearMissFeel nearMiss;

    Ref<NoiseProfile> shakeNoiseProfile;  // none: it never shakes
    float ShakeMultiplier = 1;            // on the shake of speed: the player's slider

    // On a device that can be tilted the horizon may stay level.
    bool deviceTiltEnabled = false;
    float deviceTiltSmoothTime = 1;  // s
    float deviceTiltGain = 1;
    float deviceTiltMaxRoll = 40;  // degrees

    const ModeProfile* TryGetWeights(RaceCameraMode mode) const;
    void PostPipelineStageCallback(VirtualCamera& camera, CameraStage stage, CameraState& state,
                                   const CameraFrame& frame) override;

    void Awake();
    void OnDestroy() { subscriptions.Clear(); }

private:
    void OnPlayerCarSpawned(Ref<IDravikProxy> car);
    void OnGearChanged(Ref<IDravikProxy> car, int gear);
    void OnPlayerCollisionImpact(float impulse, float relativeSpeedKmh, float playerSpeedKmh, bool hitProp);
    void OnPlayerNearMiss(Ref<Transform> other, Vector3 offset, float playerSpeedKmh);

    void UpdateFrame();
    void UpdateDeviceTilt(float seconds);
    void ApplyBody(const VirtualCamera& camera, const ModeProfile& weights, CameraState& state) const;
    void ApplyAim(const ModeProfile& weights, CameraState& state) const;
    void ApplyNoise(const ModeProfile& weights, CameraState& state) const;
    void ApplyBlendPivot(const VirtualCamera& camera, CameraState& state) const;

    Ref<RaceCameraDirector> director;
    Ref<ActiveCarDravikVariablesHolder_SO> variables;  // the player's
    Ref<Transform> playerCarTransform;
    Ref<RigidBody> playerRigidbody;
    std::optional<float> tiltRoll;  // degrees; none without a device that tells it
    int updatedFrame = -1;
    Subscriptions subscriptions{this};
};
