#pragma once

#include <bitset>

#include "vehicle/core/singleton.h"
#include "vehicle/damage_fx/cameras/simulation_camera.h"
#include "vehicle/damage_fx/cameras/slow_motion.h"

// Shows a hard impact of the player's car in slow motion, from a place that sees it. The simulation camera hangs on this
// object meanwhile. All its seconds are real ones. Photo mode wins over it.
class Torvex_CrashCamera : public Torvex_Singleton<Torvex_CrashCamera> {
public:
    using Car = const Ref<Torvex_CarController>&;

    static constexpr float INPUT_CANCEL_THRESHOLD = 0.1f;
    static constexpr std::string_view MIXER_PITCH_PARAM = "Torvex_Pitch";
    static constexpr std::array<float, 2> CANDIDATE_ELEVATIONS = {8, 28};
    static constexpr float SELF_OCCLUSION_PENALTY = 10;

    static inline bool IsActive = false;     // a shot runs
    static inline bool OwnsTimeNow = false;  // until the time is back to normal
    static void ResetStatics() { IsActive = OwnsTimeNow = false; }

    bool autoTrigger = true;
    float minimumDeltaV = 12;  // m/s that the impact takes from the car
    float retriggerCooldown = 5;
    float slowMotionScale = 0.25f;
    float minimumDuration = 1, maximumDuration = 3;  // between them it ends when a soft body has no dent to show
    float recoverDuration = 0.75f;
    float shotDistance = 5;  // m; half of it where there is no room
    float orbitSpeed = 7;    // degrees a second
    LayerSet occlusionMask = {~0u};
    float crashFOV = 21;
    float crashPitch = 0.65f;    // of the cars' sounds
    bool cancelOnInput = false;  // a fresh press ends the shot

    bool EvaluateImpact(Car car, float impulse, Vector3 point, Vector3 normal);  // whether it began a shot
    bool BeginSequence(Car car, Vector3 point, Vector3 normal);                  // however light the impact
    void EndSequence();
    void EndSequenceImmediate();  // without the time's recovery
    void ForceRestoreTimeImmediate();
    bool SelectShot(Vector3 anchor, Vector3 normal, Vector3& position) const;  // false: no place sees the anchor
    bool IsSightlineBlocked(Vector3 from, Vector3 to, bool* subjectCrossesLine = nullptr) const;
    void ResetCooldownForTesting() { lastTriggerUnscaled = kLongAgo; }

    bool InSequence() const { return inSequence; }
    bool IsRecoveringTime() const { return slowMotion.IsRecovering(); }
    float CapturedTimeScale() const { return slowMotion.CapturedTimeScale(); }
    float CapturedFixedDeltaTime() const { return slowMotion.CapturedFixedDeltaTime(); }
    const std::string& LastExitReason() const { return lastExitReason; }
    float LastDeltaV() const { return lastDeltaV; }
    Vector3 AnchorPoint() const;  // of the impact; it moves with the car
    Vector3 AnchorNormal() const;

    void OnEnable();
    void LateUpdate();
    void OnDisable();

private:
    static constexpr double kLongAgo = -9999;

    void OnCollision(Car car, const Collision& collision);
    std::optional<float> Score(Vector3 candidate, Vector3 anchor, Vector3 normal) const;  // none: it is of no use
    bool HasRoomAt(Vector3 position) const;
    bool IsSubject(const Collider& collider) const;
    std::bitset<4> PressedInputs() const;
    bool SeesFreshInput();
    std::string_view ExitReason();  // empty: the shot goes on
    void UpdateShot();
    void ApplyAudioPitch();
    void ClearAudioPitch();
    float Elapsed() const;

    bool inSequence = false;
    Ref<Torvex_CarController> subject;
    Vector3 localAnchorPoint, localAnchorNormal;
    float shotAzimuth = 0, shotElevation = 0;  // degrees
    float shotStartDistance = 0;
    double sequenceStartUnscaled = 0;
    std::optional<Torvex_Camera::CameraMode> previousCameraMode;
    SlowMotion slowMotion;
    std::bitset<4> heldAtStart;  // throttle, brake, steering, handbrake: until each is let go
    bool audioApplied = false;
    double lastTriggerUnscaled = kLongAgo;
    float lastDeltaV = 0;
    std::string lastExitReason;
};
