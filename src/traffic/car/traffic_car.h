#pragma once

#include "engine/objects/scene_object.h"
#include "traffic/car/body_pitch.h"
#include "traffic/car/ground_follower.h"
#include "traffic/car/lane_progress.h"
#include "traffic/car/speed_model.h"
#include "traffic/car/wreck_tuning.h"
#include "vehicle_bridge/extras/car_light_states.h"

class PhysicsMaterial;
class RigidBody;
class TrafficController;
class TrafficEngineSoundProfile_SO;
class TrafficMergedLane;
class TrafficSensor;

// A vehicle of the traffic. It has no engine and no tyres: it slides along its lane as a kinematic body, until a hit makes
// it a wreck that the physics moves; behind the player it recovers. Its controller ticks it, and takes it back when it
// goes inactive.
class TrafficCar : public Component, public ICarLightBrakeState, public ICarLightSignalState {
public:
    TrafficSpeedModel speed;
    LaneProgress progress;
    GroundFollower ground;
    WreckTuning wreck;
    BodyPitch pitch;

    Ref<TrafficSensor> frontSensor;
    Ref<TrafficEngineSoundProfile_SO> engineSoundProfile;
    std::string playerTag = "Player";
    float startDelay = 0.5f;  // s, before a car that was put down standing drives off

    float lookAheadDistance = 12;              // m, of the point that it steers at
    float rotationSpeed = 8;                   // 1/s, at which the body follows the direction of travel
    float moveDirectionSmooth = 6;             // 1/s
    float steerDirectionSmooth = 10;           // 1/s, of the front wheels
    float pathEndDespawnDistance = 0.4f;       // m before its lane's end it goes on to the next lane, or leaves
    float laneEndContinuationMaxDistance = 6;  // m
    float sameDirectionMinDot = 0.75f;

    float despawnDistanceBehindPlayer = 180, despawnDistanceAheadPlayer = 600;  // m
    float crashedKeepBehindDistance = 60;  // m: unseen wrecks further behind get out of the rivals' way

    float vehicleWidthBodyMargin = 0.5f;    // m, beyond the track of the objects "FrontLeft" and "FrontRight"
    float vehicleLengthOverhangMargin = 1;  // m, beyond the wheelbase from there to "RearLeft"

    Ref<Transform> visualRoot;       // all that one sees of it
    bool autoFindVisualRoot = true;  // the first child
    bool useVisualInterpolation = true;
    bool logStallDiagnostics = true;

    float HalfWidth = 0.95f, HalfLength = 2.2f;  // m, measured when it wakes
    float CurrentSteerValue = 0;                 // -1 to 1
    int DiagId = 0;

    static const std::vector<TrafficCar*>& ActiveTrafficCars();  // of all controllers
    static void ClearLaneCaches() { LaneRuntimeCache::ClearAll(); }

    // For its controller
    void Init(const Ref<TrafficMergedLane>& lane, int startWaypointIndex, const Ref<Transform>& playerTransform, float startSpeed,
              float speedFactor, const Ref<TrafficController>& ownerController);
    void TickUpdate(float deltaTime);
    void TickFixed(float fixedDeltaTime);

    // Speeds in m/s
    float CurrentSpeed() const { return speed.CurrentSpeed(); }
    float EffectiveSpeed() const { return speed.EffectiveSpeed(); }  // at which it really moved in the last step
    float MaxSpeed() const { return speed.maxSpeed; }
    float CruiseSpeed() const;
    float BrakeDeceleration() const { return IsPhysicallySimulated() ? 0 : speed.BrakeDeceleration(); }  // m/s²
    float BrakeTargetSpeed() const { return speed.TargetSpeed(); }
    bool IsBraking() const override { return speed.ShowsBrakeLight() && !IsPhysicallySimulated(); }
    TurnSignal Signal() const override { return TurnSignal::Off; }  // TrafficCarIndicators works the lamps

    // Where it is
    const Ref<RigidBody>& Body() const { return body; }
    const Ref<TrafficMergedLane>& CurrentLane() const { return currentLane; }
    Bounds GetVehicleBounds() const;
    float PlayerDistanceSqr() const { return playerDistanceSqr; }  // m², seen from above; the largest number without a player
    float DistanceToDespawn() const;                               // m that it may still get further from him
    bool IsVisibleToCamera() const;
    bool StallLoggingEnabled() const;  // only in a debug build
    float BodyPitchAngle() const { return pitch.Angle(); }
    const Ref<TrafficEngineSoundProfile_SO>& EngineSoundProfile() const { return engineSoundProfile; }
    Transform* AudioAnchor() const { return visualRoot ? visualRoot.Get() : transform; }

    // Its lane, seen from above. The segment is that of the point it steers at; the nearest one lies under the car.
    bool TryGetLaneSegment(Vector3& start, Vector3& segment) const;
    bool TryGetNearestLaneSegment(Vector3& start, Vector3& segment) const;
    bool TryGetLaneOffset(Vector3& offset) const;  // from the middle of the lane to the car
    bool TryGetLaneDirection(Vector3& direction) const;
    bool TryGetLateralFromOwnLane(Vector3 worldPos, float& lateral) const;  // m to the right of the line that the car will take

    // Hits
    bool IsCrashed() const { return state == State::Crashed; }
    bool IsRecovering() const { return state == State::Recovering; }
    bool IsPhysicallySimulated() const { return state != State::Following; }
    bool IsRivalYielding() const { return yield.has_value(); }
    float CrashLateralSlip() const { return crashLateralSlip; }  // m/s
    bool IsBeingPushedByPlayer() const;
    bool IsBeingDraggedByPlayer() const { return IsPhysicallySimulated() && IsBeingPushedByPlayer(); }
    void PrepareForPlayerImpact(const Ref<RigidBody>& playerRb, Vector3 hitNormal, float hitDistance, float lookAheadTime);
    void PrepareForRearImpact(const Ref<Transform>& otherRoot);
    void ApplyPlowKnock(Vector3 velocity, float yawRate);  // throws a wreck aside; rad/s
    void BeginRivalYield();                                // for a moment it is light enough to be shoved
    void AbortRivalYield();

    void Awake();
    void OnEnable();
    void OnDisable();
    void OnCollisionEnter(const Collision& collision);
    void OnCollisionStay(const Collision& collision);

private:
    static constexpr double kNever = -999;  // s of game time

    enum class State { Following, Crashed, Recovering };
    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };
    struct Yield {
        Pose path;  // where it would be
        float originalMass = 0;
    };
    struct Recovery {
        Quaternion from, to;
        float timer = 0;  // s left
    };
    struct Solid {
        Ref<Collider> collider;
        Ref<PhysicsMaterial> authoredMaterial;
    };

    // traffic_car.cpp
    void MeasureFootprint();
    void PlaceAtWaypoint();
    void PutAt(Vector3 position);
    void SetNormalDrivePhysicsState();
    void SnapToGround();
    void ResetVisualInterpolationState();
    void UpdateVisualInterpolation();
    void WatchForStall(float deltaTime);
    void HandleDespawn();
    bool IsBehind(const Transform& other) const;
    Pose BodyPose() const;
    Vector3 FlatForward() const;
    Vector3 LaneVelocity() const { return FlatForward() * CurrentSpeed(); }

    // traffic_car_lane.cpp
    void FollowLane(float seconds);
    void HandlePathProgress(float seconds);
    void SteerTowards(float laneDistance, float seconds);
    void MoveAlong(float travel, float seconds);
    bool TryContinueOntoNextLane(Vector3 carPos);
    bool TryWrapSelfLoopingLane(Vector3 endPoint, Vector3 approachDir);
    bool HasLane() const;

    // traffic_car_hits.cpp
    bool IsPlayer(const Collision& collision) const;
    void NotePlayerContact();
    bool HasRealCollisionContact(const Collision& collision) const;
    void TriggerCrashFromZone(const RigidBody* other);
    void ApplyRearImpactRestitution(const RigidBody* other);
    bool TryCrashFromPolicePlow(const Collision& collision);
    bool TryBeginRivalYield(const Collision& collision);
    void TryChainCrashFromTraffic(const Collision& collision);
    void TickRivalYield(float seconds);
    void SteerBodyTo(const Pose& pose, float seconds);
    void ClearRivalYield();

    // traffic_car_wreck.cpp
    void BeginCrashState();
    void SetCrashColliderMaterial(bool on);
    void MakeDynamic(float linearDamping, float angularDamping);
    void HandleCrashPhysics(float seconds);
    void ApplyCrashTireForces(float seconds);
    void CapUpwardSpeed();
    bool IsBehindPlayer() const;
    void BeginRecover();
    void FindBestRecoverWaypoint(Vector3 groundNormal);
    void HandleRecover(float seconds);
    void StopBody();

    Ref<RigidBody> body;
    List<Solid> solids;
    Ref<TrafficController> controller;
    Ref<Transform> player;
    float playerDistanceSqr = FLT_MAX;

    Ref<TrafficMergedLane> currentLane;
    int waypointIndex = 0;  // the first one beyond the point that it steers at
    Vector3 currentMoveDir;
    float speedMultiplier = 1;
    std::optional<float> startDelayTimer;  // s that it still waits

    State state = State::Following;
    float crashTotalTimer = 0;  // s
    float crashLateralSlip = 0;
    Recovery recovery;
    std::optional<Yield> yield;
    double lastPlayerContactTime = kNever, playerContactStartTime = kNever;
    double recoverEndedTime = kNever, rivalYieldContactTime = kNever;

    Pose previousPhysicsPose, currentPhysicsPose;
    double lastStepTime = 0;
    float lowSpeedTimer = 0;  // s
    bool hasLoggedStall = false;
};
