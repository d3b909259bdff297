/*
 * Runs a traffic car from Init until it is switched off, with a frame tick and a physics tick that
 * share its state. TickUpdate measures the distance to the player first, since the pitch, the
 * sensor and the despawn rules all read it. TickFixed then moves the car: along its lane while it
 * follows, by the wreck code once it is crashed or recovering. MoveAlong leaves two poses behind,
 * between which TickUpdate places the visible model. Init has to run before the ticks, and
 * OnDisable clears lane, speed and state so that the object can be used again.
 */
#include "traffic/car/traffic_car.h"

#include "engine/app/program.h"
#include "engine/physics/physics.h"
#include "engine/render/camera.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "race_ai/core/rival_ai.h"
#include "traffic/car/traffic_engine_sound_profile.h"
#include "traffic/car/traffic_sensor.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/spawning/traffic_controller.h"

// Only what is tuned by hand is listed. HalfWidth, HalfLength and CurrentSteerValue are worked out
// at run time.
DESCRIBE(TrafficCar) {
    FIELD(speed);
    FIELD(progress);
    FIELD(ground);
    FIELD(wreck);
    FIELD(pitch);
    FIELD(frontSensor).MayBeEmpty();
    FIELD(engineSoundProfile).MayBeEmpty();
    FIELD(playerTag);
    FIELD(startDelay);
    FIELD(lookAheadDistance);
    FIELD(rotationSpeed);
    FIELD(moveDirectionSmooth);
    FIELD(steerDirectionSmooth);
    FIELD(pathEndDespawnDistance);
    FIELD(laneEndContinuationMaxDistance);
    FIELD(sameDirectionMinDot);
    FIELD(despawnDistanceBehindPlayer);
    FIELD(despawnDistanceAheadPlayer);
    FIELD(crashedKeepBehindDistance);
    FIELD(vehicleWidthBodyMargin);
    FIELD(vehicleLengthOverhangMargin);
    FIELD(visualRoot).MayBeEmpty();
    FIELD(autoFindVisualRoot);
    FIELD(useVisualInterpolation);
    FIELD(logStallDiagnostics);
}

namespace {

constexpr float kNearSimulationDistanceSqr = 90 * 90;  // m²: the sensor looks more often
constexpr float kStallSpeedThreshold = 0.5f;           // m/s
constexpr float kStallLogDelay = 4;                    // s
constexpr double kFrustumCacheInterval = 0.1;          // s

// Plain pointers, valid because OnEnable adds a car and OnDisable takes it out. The list is not
// destroyed at exit, so a car that is disabled very late can still erase itself.
[[clang::no_destroy]] std::vector<TrafficCar*> enabledCars;
int lastDiagId = 0;

// One for all cars, and good enough for a moment.
const std::array<Plane, 6>& CachedFrustum(const Camera& camera) {
    static std::array<Plane, 6> planes;
    static double madeAt = -1;
    static uint64_t madeFor = 0;
    // Another camera renews the planes at once; the same camera gets planes that may be 0.1 s old.
    if (madeFor != camera.Id() || Time::Now() - madeAt > kFrustumCacheInterval) {
        planes = camera.Frustum();
        madeAt = Time::Now();
        madeFor = camera.Id();
    }
    return planes;
}

std::string DescribeObstacle(const TrafficSensor& sensor, const std::string& playerTag) {
    const Ref<Transform>& target = sensor.DetectedTarget();
    // The player is recognised by the tag of the root, as the sensor may have hit a child object.
    if (!target) return "bilinmeyen obje";
    if (target->Root()->object->tag == playerTag) return "PLAYER";
    if (const Ref<TrafficCar>& car = sensor.DetectedTrafficCar())
        return Format("trafik aracı '{0}' (o aracın isCrashed={1}, currentSpeed={2:F2})", car->object->name, car->IsCrashed(),
                      car->CurrentSpeed());
    return "bilinmeyen obje '" + target->object->name + "'";
}

void ReportStall(const TrafficSensor& sensor, const std::string& playerTag) {
    std::string line = Format("Önündeki {0} takip edilirken durdu. Mesafe={1:F1}m, ", DescribeObstacle(sensor, playerTag),
                              sensor.PlayerForwardDistance());
    line += Format("ÖndekiHız(ham)={0:F2} ÖndekiHız(yumuşatılmış)={1:F2}m/s", sensor.RawDetectedForwardSpeed(),
                   sensor.DetectedForwardSpeed());
    // An old reading means that the sensor is still holding on to a target it no longer sees, so
    // the line says how old it is.
    if (const float age = sensor.TimeSinceLastRealDetection(); age > 0.1f)
        line += Format(" [BAYAT — son gerçek tespitten {0:F2}s geçmiş, grace-period tarafından tutuluyor]", age);
    LogInfo(line);
}

}  // namespace

const std::vector<TrafficCar*>& TrafficCar::ActiveTrafficCars() { return enabledCars; }

// The colliders are gathered once, each with the material it had, before anything changes
// materials. Triggers are left out, so they don't widen GetVehicleBounds.
void TrafficCar::Awake() {
    DiagId = ++lastDiagId;
    body = Get<RigidBody>();
    for (const Ref<Collider>& collider : GetAllInChildren<Collider>(true))
        if (!collider->IsTrigger()) solids.push_back({collider, collider->material});
    MeasureFootprint();
    SetNormalDrivePhysicsState();
    if (autoFindVisualRoot && !visualRoot && transform->ChildCount() > 0) visualRoot = transform->Child(0);
    ResetVisualInterpolationState();
}

// A track of 1.5 m and a margin of 0.5 m give a half width of 1 m. If one of the three wheels is
// missing both defaults stay; a span of 0.3 m or less is taken for no measurement and keeps its
// own default.
void TrafficCar::MeasureFootprint() {
    const Transform* frontLeft = transform->FindDeep("FrontLeft");
    const Transform* frontRight = transform->FindDeep("FrontRight");
    const Transform* rearLeft = transform->FindDeep("RearLeft");
    if (!frontLeft || !frontRight || !rearLeft) return;
    const float track = std::abs(frontLeft->LocalPosition().x - frontRight->LocalPosition().x);
    const float wheelbase = std::abs(frontLeft->LocalPosition().z - rearLeft->LocalPosition().z);
    if (track > 0.3f) HalfWidth = (track + vehicleWidthBodyMargin) / 2;
    if (wheelbase > 0.3f) HalfLength = (wheelbase + vehicleLengthOverhangMargin) / 2;
}

void TrafficCar::OnEnable() { enabledCars.push_back(this); }

// The yield is cleared before the physics state is restored, because only the yield knows the mass
// that the body had before.
void TrafficCar::OnDisable() {
    std::erase(enabledCars, this);
    currentLane = nullptr;
    progress.Follow(nullptr);
    waypointIndex = 0;
    speed.Start(0, 0);
    pitch.Reset(0);
    startDelayTimer.reset();
    state = State::Following;
    crashLateralSlip = crashTotalTimer = 0;
    playerDistanceSqr = FLT_MAX;
    ClearRivalYield();
    SetNormalDrivePhysicsState();
}

// Lane and speed factor have to be stored before speed.Start, as CruiseSpeed reads both. Only the
// position is set here: the heading is the one that the transform already has, and the first
// direction of travel is taken from it.
void TrafficCar::Init(const Ref<TrafficMergedLane>& lane, int startWaypointIndex, const Ref<Transform>& playerTransform,
                      float startSpeed, float speedFactor, const Ref<TrafficController>& ownerController) {
    controller = ownerController;
    currentLane = lane;
    waypointIndex = startWaypointIndex;
    player = playerTransform;
    speedMultiplier = speedFactor;
    speed.Start(startSpeed, CruiseSpeed());
    pitch.Reset(CurrentSpeed());
    startDelayTimer = startSpeed <= 0 ? std::optional(startDelay) : std::nullopt;

    state = State::Following;
    crashLateralSlip = crashTotalTimer = lowSpeedTimer = 0;
    hasLoggedStall = false;
    // A time far in the past, so that neither a push nor the cooldown after a recovery from an
    // earlier use counts for this one.
    lastPlayerContactTime = recoverEndedTime = kNever;
    ClearRivalYield();
    SetNormalDrivePhysicsState();

    progress.Follow(lane.Get());
    if (HasLane()) PlaceAtWaypoint();
    currentMoveDir = transform->Forward();
    if (frontSensor) frontSensor->Init();
}

// Needs a lane with at least one waypoint, which HasLane has checked. The car is moved first, then
// the height of its origin above its lowest collider point is handed to the ground follower: an
// origin at 0.6 m over a lowest point at 0.1 m gives 0.5 m. The visual poses are reset last, or
// the model would sweep over from its old place.
void TrafficCar::PlaceAtWaypoint() {
    waypointIndex = Clamp(waypointIndex, 0, currentLane->waypoints.Count() - 1);
    PutAt(currentLane->waypoints[waypointIndex]);
    ground.Start(*transform, transform->Position().y - GetVehicleBounds().Low().y);
    SnapToGround();
    ResetVisualInterpolationState();
    progress.SeedFromWaypoint(waypointIndex);
}

// Both are written, so that code reading either one finds the new place at once.
void TrafficCar::PutAt(Vector3 position) {
    transform->SetPosition(position);
    if (body) body->SetPosition(position);
}

void TrafficCar::SnapToGround() {
    if (body) PutAt(ground.Snapped(body->Position()));
}

// Also undoes what a rival's shove or a wreck has changed. Gravity is switched back on although a
// kinematic body ignores it; it matters once the body becomes dynamic.
void TrafficCar::SetNormalDrivePhysicsState() {
    SetCrashColliderMaterial(false);
    if (!body) return;
    body->SetUsesGravity(true);
    body->SetKinematic(true);
    body->SetInterpolation(Interpolation::Interpolate);
    body->SetCollisionDetection(CollisionDetection::ContinuousDynamic);
    body->SetLinearDamping(0);
    body->SetAngularDamping(0.05f);
}

void TrafficCar::TickUpdate(float deltaTime) {
    UpdateVisualInterpolation();
    playerDistanceSqr = player ? FlatLengthSqr(transform->Position() - player->Position()) : FLT_MAX;
    pitch.Swing(playerDistanceSqr, deltaTime);
    // A car put down standing neither looks ahead nor despawns while it waits. The time runs down
    // here only; TickFixed just checks whether it is still there.
    if (startDelayTimer) {
        *startDelayTimer -= deltaTime;
        if (*startDelayTimer <= 0) startDelayTimer.reset();
        return;
    }
    if (IsPhysicallySimulated()) {
        lowSpeedTimer = 0;
        hasLoggedStall = false;
    } else {
        if (frontSensor) frontSensor->ManualTick(deltaTime, playerDistanceSqr <= kNearSimulationDistanceSqr);
        if (StallLoggingEnabled()) WatchForStall(deltaTime);
    }
    HandleDespawn();
}

void TrafficCar::TickFixed(float fixedDeltaTime) {
    speed.FadeBrakeLight(fixedDeltaTime);
    if (startDelayTimer) return;
    // Before FollowLane, so that a yield that has run out is already over when MoveAlong chooses
    // how to move the body.
    TickRivalYield(fixedDeltaTime);
    if (IsPhysicallySimulated()) {
        if (IsCrashed()) HandleCrashPhysics(fixedDeltaTime);
        else HandleRecover(fixedDeltaTime);
        pitch.Release(CurrentSpeed());
    } else if (HasLane()) {
        FollowLane(fixedDeltaTime);
    }
}

// A lane speed of 72 km/h is 20 m/s, and with a factor of 0.9 the car cruises at 18 m/s. A lane
// without a speed falls back to maxSpeed, under the same factor.
float TrafficCar::CruiseSpeed() const {
    const float laneKmh = currentLane ? currentLane->SpeedKmh() : 0;
    return (laneKmh > 0 ? laneKmh / 3.6f : speed.maxSpeed) * speedMultiplier;
}

void TrafficCar::ResetVisualInterpolationState() {
    previousPhysicsPose = currentPhysicsPose = BodyPose();
    if (!visualRoot) return;
    visualRoot->SetLocalPosition(Vector3::Zero());
    visualRoot->SetLocalRotation({});
}

void TrafficCar::UpdateVisualInterpolation() {
    if (!useVisualInterpolation || !visualRoot) return;
    if (IsPhysicallySimulated()) return ResetVisualInterpolationState();  // a wreck is seen where the physics has it
    // How far the time has gone from the last physics step to the next: 5 ms into a step of 20 ms
    // gives 0.25. The model is thus seen up to one step late, but moves evenly at any frame rate.
    const auto share = static_cast<float>((Time::Now() - lastStepTime) / Time::PhysicsDelta());
    visualRoot->SetPose(Lerp(previousPhysicsPose.position, currentPhysicsPose.position, share),
                        Slerp(previousPhysicsPose.rotation, currentPhysicsPose.rotation, share));
}

bool TrafficCar::StallLoggingEnabled() const { return logStallDiagnostics && kDebugBuild; }

void TrafficCar::WatchForStall(float deltaTime) {
    const bool stalls = CurrentSpeed() < kStallSpeedThreshold;
    // The timer runs back as fast as it runs up: 3 s of standing and 1 s of driving leave 2 s. A
    // short jerk forward therefore doesn't hide a jam, and the next report waits until the timer
    // is back at 0.
    lowSpeedTimer = std::max(lowSpeedTimer + (stalls ? deltaTime : -deltaTime), 0.f);
    if (lowSpeedTimer == 0) hasLoggedStall = false;
    if (!stalls || lowSpeedTimer < kStallLogDelay || hasLoggedStall) return;
    hasLoggedStall = true;
    if (frontSensor && frontSensor->PlayerDetected()) ReportStall(*frontSensor, playerTag);
}

bool TrafficCar::IsBehind(const Transform& other) const {
    return FlatDot(transform->Position() - other.Position(), other.Forward()) < 0;
}

// 150 m behind the player leaves 30 m of the 180, and a negative result means that it is too far
// away. Without a player it never gets too far.
float TrafficCar::DistanceToDespawn() const {
    if (!player) return FLT_MAX;
    const float limit = IsBehind(*player) ? despawnDistanceBehindPlayer : despawnDistanceAheadPlayer;
    return limit - FlatDistance(transform->Position(), player->Position());
}

void TrafficCar::HandleDespawn() {
    if (!player || playerDistanceSqr <= kLeastFlatLengthSqr) return;
    const bool farWreck = IsCrashed() && playerDistanceSqr > crashedKeepBehindDistance * crashedKeepBehindDistance;
    const bool hindersRivals = farWreck && IsBehind(*player) && Torvex_RivalAI::IsRaceRivalActive();
    const bool parked = CurrentSpeed() <= 0 && MaxSpeed() <= 0;
    // Beyond the distance limit it goes even if it is in view. A wreck in the rivals' way or a car
    // that can't drive goes only unseen, and the view is tested last, for those few cars.
    if (DistanceToDespawn() < 0 || ((hindersRivals || parked) && !IsVisibleToCamera())) object->SetActive(false);
}

bool TrafficCar::IsVisibleToCamera() const {
    const Ref<Camera> camera = Camera::Main();
    // Without a camera it counts as seen, so that it doesn't vanish on a guess.
    return !camera || Touches(CachedFrustum(*camera), GetVehicleBounds());
}

Bounds TrafficCar::GetVehicleBounds() const {
    std::optional<Bounds> all;
    for (const Solid& solid : solids) {
        if (!solid.collider || !solid.collider->IsEnabled()) continue;
        if (all) all->Include(solid.collider->GetBounds());
        else all = solid.collider->GetBounds();
    }
    // With no enabled collider a small box round the origin stands in, so callers get usable
    // bounds.
    return all.value_or(Bounds{transform->Position(), Vector3::One() / 2});
}

// The body comes first, since an interpolated transform may lie between two physics steps.
TrafficCar::Pose TrafficCar::BodyPose() const {
    return body ? Pose{body->Position(), body->Rotation()} : Pose{transform->Position(), transform->Rotation()};
}

// Flat and never zero, even for a car that stands on its nose: then the last direction of travel
// serves, and after that the world's forward.
Vector3 TrafficCar::FlatForward() const {
    for (const Vector3 candidate : {transform->Forward(), currentMoveDir})
        if (HasFlatDirection(candidate)) return FlatDirection(candidate);
    return Vector3::Forward();
}
