// A traffic car as a wreck: it slides on tyres of its own, waits until the player is gone, and turns back to its lane.
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "traffic/car/traffic_car.h"
#include "traffic/car/turning.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/spawning/traffic_merged_lane.h"

namespace {

// Without friction of its own the box slides, and the tyres alone decide its grip.
const Ref<PhysicsMaterial>& CrashMaterial() {
    [[clang::no_destroy]] static const Ref<PhysicsMaterial> shared = [] {
        const Ref<PhysicsMaterial> material = New<PhysicsMaterial>();
        material->name = "TrafficCrash";
        material->friction = 0;
        material->frictionCombine = material->bounceCombine = PhysicsMaterial::Combine::Minimum;
        return material;
    }();
    return shared;
}

}  // namespace

void TrafficCar::BeginCrashState() {
    if (!body) return;
    ClearRivalYield();
    state = State::Crashed;
    crashLateralSlip = crashTotalTimer = CurrentSteerValue = 0;
    MakeDynamic(wreck.crashLinearDamping, wreck.crashAngularDamping);
    body->SetVelocity(LaneVelocity());
    body->SetAngularVelocity(Vector3::Zero());
    speed.SetCurrentSpeed(0);
    SetCrashColliderMaterial(true);
}

void TrafficCar::SetCrashColliderMaterial(bool on) {
    const Ref<PhysicsMaterial>& slippery = CrashMaterial();
    for (const Solid& solid : solids)
        if (solid.collider) solid.collider->material = on ? slippery : solid.authoredMaterial;
}

void TrafficCar::MakeDynamic(float linearDamping, float angularDamping) {
    body->SetUsesGravity(true);
    body->SetKinematic(false);
    body->SetLinearDamping(linearDamping);
    body->SetAngularDamping(angularDamping);
}

void TrafficCar::StopBody() {
    body->SetVelocity(Vector3::Zero());
    body->SetAngularVelocity(Vector3::Zero());
}

void TrafficCar::HandleCrashPhysics(float seconds) {
    crashTotalTimer += seconds;
    const bool grounded = ground.IsGrounded(body->Position(), GetVehicleBounds().Low().y);
    crashLateralSlip = 0;
    if (grounded) ApplyCrashTireForces(seconds);
    CapUpwardSpeed();

    constexpr float kRestSpeed = 1;  // m/s; a faster one would freeze on the spot
    const bool settled = crashTotalTimer >= wreck.crashPhysicsDuration && body->Velocity().Length() < kRestSpeed &&
                         (grounded || crashTotalTimer >= wreck.maxCrashWaitDuration);
    const bool leftAlone = Time::Now() - lastPlayerContactTime >= wreck.postReleaseSettleDuration;
    if (settled && leftAlone && IsBehindPlayer()) BeginRecover();
}

void TrafficCar::ApplyCrashTireForces(float seconds) {
    if (!HasFlatDirection(transform->Forward())) return;
    const Vector3 forward = FlatForward(), right = RightOf(forward);
    const float rolling = Dot(body->Velocity(), forward), sliding = Dot(body->Velocity(), right);
    crashLateralSlip = std::abs(sliding);
    const bool brakes = crashTotalTimer >= wreck.crashDriverReactionTime;
    const float deceleration = brakes ? wreck.crashBrakeDeceleration : wreck.crashRollingDeceleration;
    body->AddForce(forward * (MoveTowards(rolling, 0, deceleration * seconds) - rolling) +
                       right * (MoveTowards(sliding, 0, wreck.crashLateralGrip * seconds) - sliding),
                   ForceMode::VelocityChange);
}

void TrafficCar::CapUpwardSpeed() {
    const Vector3 velocity = body->Velocity();
    if (velocity.y > wreck.maxCrashUpwardSpeed) body->SetVelocity({velocity.x, wreck.maxCrashUpwardSpeed, velocity.z});
}

bool TrafficCar::IsBehindPlayer() const {
    return !player ||
           (IsBehind(*player) && FlatDistance(transform->Position(), player->Position()) >= wreck.minPassDistanceForRecover);
}

void TrafficCar::BeginRecover() {
    SnapToGround();
    state = State::Recovering;
    StopBody();
    MakeDynamic(wreck.recoverLinearDamping, wreck.recoverAngularDamping);

    const Vector3 normal = ground.GetGroundNormal(body->Position()), forward = transform->Forward();
    Vector3 direction = currentMoveDir;
    if (HasLane()) {
        FindBestRecoverWaypoint(normal);
        direction = currentLane->waypoints[waypointIndex] - body->Position();
    }
    direction = AlongGround(direction, normal, AlongGround(forward, normal, forward));
    recovery = {body->Rotation(), Quaternion::LookRotation(direction, normal), wreck.recoverDuration};
}

// A near one, and rather one that it faces already.
void TrafficCar::FindBestRecoverWaypoint(Vector3 groundNormal) {
    const List<Vector3>& points = currentLane->waypoints;
    const Vector3 position = transform->Position(), heading = FlatForward();
    float bestScore = FLT_MAX;
    for (int i = 0; i < points.Count(); ++i) {
        const float distance = FlatDistance(points[i], position);
        if (distance > wreck.recoverSearchDistance || distance <= 0.1f) continue;
        const float alignment = Dot(FlatDirection(points[i] - position), heading), score = distance - 8 * alignment;
        if (alignment < -0.15f || score >= bestScore) continue;
        bestScore = score;
        waypointIndex = i;
    }
    waypointIndex = Clamp(waypointIndex, 0, points.Count() - 1);
    const Vector3 way = points[waypointIndex] - position;
    if (way.LengthSquared() > 0.001f) currentMoveDir = AlongGround(way.Normalized(), groundNormal, way);
}

void TrafficCar::HandleRecover(float seconds) {
    SnapToGround();
    CapUpwardSpeed();
    const bool pushed = IsBeingPushedByPlayer();
    crashLateralSlip = pushed ? std::abs(Dot(body->Velocity(), transform->Right())) : 0;
    if (!pushed) StopBody();

    recovery.timer -= seconds;
    const float done = 1 - Clamp01(recovery.timer / std::max(wreck.recoverDuration, 0.01f));
    body->MoveRotation(Slerp(recovery.from, recovery.to, SmoothStep(0, 1, done)).Normalized());
    if (pushed || recovery.timer > 0) return;

    SetNormalDrivePhysicsState();
    state = State::Following;
    speed.SetCurrentSpeed(MaxSpeed() * wreck.recoverStartSpeedPercent);
    recoverEndedTime = Time::Now();
    ResetVisualInterpolationState();
}
