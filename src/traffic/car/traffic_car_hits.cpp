// Who touches a traffic car, and what comes of it: the player and the police wreck it, rivals shove it.
#include "engine/physics/collision.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "presentation/impacts/impact_fx_system.h"
#include "race_ai/core/rival_ai.h"
#include "traffic/car/traffic_car.h"
#include "traffic/car/turning.h"
#include "traffic/lanes/flat_geometry.h"

namespace {

// With a least crash speed of 4 m/s, a side hit needs more than 1.8 m/s and an end hit more than
// 2.6 m/s.
constexpr float kSideHitShare = 0.45f, kEndHitShare = 0.65f;  // of the least crash speed
constexpr float kSideBeyond = 0.55f, kEndBeyond = 0.9f;       // m from the car's middle
// Otherwise a car that has just recovered next to another wreck would be wrecked again at once.
constexpr double kChainCrashRecoverCooldown = 1.5;            // s

}  // namespace

void TrafficCar::OnCollisionEnter(const Collision& collision) {
    ImpactFxSystem::TrafficContact(body, collision, false);
    if (!IsPlayer(collision)) {
        // The first that claims the hit ends the chain. A police plow claims it even if it was too
        // gentle to wreck the car, so that it doesn't count as a rival too.
        if (!TryCrashFromPolicePlow(collision) && !TryBeginRivalYield(collision)) TryChainCrashFromTraffic(collision);
        return;
    }
    // The yield ends first, so that the body has its own mass again before a crash begins.
    AbortRivalYield();
    NotePlayerContact();
    if (!IsCrashed() && HasRealCollisionContact(collision)) TriggerCrashFromZone(collision.body);
    // Not an else: it pushes a car that the line above has just wrecked as well as one that was a
    // wreck before.
    if (IsCrashed()) ApplyRearImpactRestitution(collision.body);
}

void TrafficCar::OnCollisionStay(const Collision& collision) {
    ImpactFxSystem::TrafficContact(body, collision, true);
    if (!IsPlayer(collision)) {
        if (!TryBeginRivalYield(collision)) TryChainCrashFromTraffic(collision);
        return;
    }
    AbortRivalYield();
    NotePlayerContact();
    if (IsPhysicallySimulated()) return;
    // Less is needed than on the first touch, where TriggerCrashFromZone also asks for the full
    // crash speed. A push too gentle for either wrecks the car once it has lasted long enough.
    if (HasRealCollisionContact(collision) || Time::Now() - playerContactStartTime >= wreck.sustainedPushDuration)
        BeginCrashState();
}

bool TrafficCar::IsPlayer(const Collision& collision) const {
    return collision.collider->transform->Root()->object->tag == playerTag;
}

void TrafficCar::NotePlayerContact() {
    // Has to be asked before the last contact is overwritten. With a grace of 0.2 s, touches at
    // 10.0 s and 10.1 s are one push that began at 10.0 s.
    if (!IsBeingPushedByPlayer()) playerContactStartTime = Time::Now();
    lastPlayerContactTime = Time::Now();
}

bool TrafficCar::IsBeingPushedByPlayer() const { return Time::Now() - lastPlayerContactTime <= wreck.pushContactGraceTime; }

// One that would carry the car along, not two that slide side by side at the same speed.
bool TrafficCar::HasRealCollisionContact(const Collision& collision) const {
    if (!collision.body) return false;
    // In the car's own axes, x across and z along. The car's speed comes from its lane speed, not
    // from its kinematic body.
    const Vector3 closing = transform->DirectionToLocal((collision.body->Velocity() - LaneVelocity()).Flat());
    if (closing.LengthSquared() < 0.01f) return false;
    const float across = std::abs(closing.x), along = std::abs(closing.z);
    // With a least crash speed of 4 m/s, 2 m/s across and 2.5 m/s along make a side hit: 2 is more
    // than 1.8 and more than 0.65 of 2.5. They make no end hit, as 2.5 falls short of 2.6.
    const bool hitsSide = across > kSideHitShare * wreck.minCrashImpactSpeed && across > 0.65f * along;
    const bool hitsEnd = along > kEndHitShare * wreck.minCrashImpactSpeed && along > 0.85f * across;
    return std::ranges::any_of(collision.contacts, [&](const ContactPoint& contact) {
        const Vector3 point = transform->ToLocal(contact.point);
        // The side is asked first, so a corner at 0.8 m across and 2.1 m along counts as side
        // only. A point near the middle both ways counts as neither.
        return std::abs(point.x) > kSideBeyond ? hitsSide : std::abs(point.z) > kEndBeyond && hitsEnd;
    });
}

void TrafficCar::TriggerCrashFromZone(const RigidBody* other) {
    if (IsPhysicallySimulated() || !other) return;
    if (FlatDistance(other->Velocity(), LaneVelocity()) >= wreck.minCrashImpactSpeed) BeginCrashState();
}

// Makes the car a wreck just before the touch, so that the player doesn't run into an immovable
// body. The normal has to point from the car to the player, or the closing speed gets the wrong
// sign. At 10 m/s and a look-ahead of 0.1 s, a hit up to 1.05 m away is due. A normal more than
// about 45 degrees off the car's axis takes the lower share for sides.
void TrafficCar::PrepareForPlayerImpact(const Ref<RigidBody>& playerRb, Vector3 hitNormal, float hitDistance,
                                        float lookAheadTime) {
    AbortRivalYield();
    if (IsPhysicallySimulated() || !playerRb || !HasFlatDirection(hitNormal)) return;
    const Vector3 normal = FlatDirection(hitNormal);
    const float closing = -Dot(playerRb->Velocity() - LaneVelocity(), normal);
    const float share = std::abs(Dot(normal, FlatForward())) < 0.7f ? kSideHitShare : kEndHitShare;
    const bool due = closing * lookAheadTime + 0.05f >= hitDistance;
    if (due && closing >= wreck.minCrashImpactSpeed * share) BeginCrashState();
}

void TrafficCar::PrepareForRearImpact(const Ref<Transform>& otherRoot) {
    const Ref<RigidBody> other = otherRoot ? otherRoot->GetInParents<RigidBody>() : nullptr;
    if (IsPhysicallySimulated() || !other || Physics::AreLayersIgnored(other->object->layer, object->layer)) return;
    if (Dot(other->Velocity() - LaneVelocity(), FlatForward()) >= wreck.minCrashImpactSpeed) BeginCrashState();
}

void TrafficCar::ApplyRearImpactRestitution(const RigidBody* other) {
    if (wreck.rearImpactRestitution <= 0 || !other) return;
    const Vector3 forward = FlatForward();
    const float closing = Dot(forward, other->Velocity() - body->Velocity());
    // Only for one that is behind and faster. Closing at 6 m/s with a restitution of 0.3 adds 1.8
    // m/s forwards, whatever the car weighs.
    if (closing > 0 && Dot(forward, other->Position() - body->Position()) < 0)
        body->AddForce(forward * (closing * wreck.rearImpactRestitution), ForceMode::VelocityChange);
}

// True means that the hit has been dealt with, not that the car is a wreck.
bool TrafficCar::TryCrashFromPolicePlow(const Collision& collision) {
    if (!collision.body || !Torvex_RivalAI::IsPolicePlowBody(collision.body)) return false;
    if (IsPhysicallySimulated() || !HasRealCollisionContact(collision)) return true;
    TriggerCrashFromZone(collision.body);
    if (IsCrashed()) {
        ApplyRearImpactRestitution(collision.body);
        Torvex_RivalAI::NotePolicePlowed(collision.body, this);
    }
    return true;
}

void TrafficCar::ApplyPlowKnock(Vector3 velocity, float yawRate) {
    if (!IsCrashed()) return;
    // The vertical speed stays, so that a knock aside doesn't interrupt a fall.
    body->SetVelocity({velocity.x, body->Velocity().y, velocity.z});
    body->SetAngularVelocity(Vector3::Up() * yawRate);
}

void TrafficCar::TryChainCrashFromTraffic(const Collision& collision) {
    if (IsPhysicallySimulated() || !collision.body || Time::Now() - recoverEndedTime < kChainCrashRecoverCooldown) return;
    const Ref<TrafficCar> other = collision.body->Get<TrafficCar>();
    // A car that only yields to a rival is still following its lane, so it doesn't pass on a
    // crash.
    if (other && other->IsPhysicallySimulated()) BeginCrashState();
}

bool TrafficCar::TryBeginRivalYield(const Collision& collision) {
    if (!collision.body || !Torvex_RivalAI::IsRaceRival(collision.body)) return false;
    BeginRivalYield();
    return true;
}

// A kinematic car would stop a rival dead.
void TrafficCar::BeginRivalYield() {
    // Renewed on each call, before the early return, so that a lasting touch keeps the yield
    // going.
    rivalYieldContactTime = Time::Now();
    if (yield || IsPhysicallySimulated() || !body) return;
    // Pose and mass have to be saved before the body is changed; ClearRivalYield puts this mass
    // back.
    yield = Yield{BodyPose(), body->Mass()};
    MakeDynamic(0, 0);
    body->SetUsesGravity(false);
    body->SetMass(wreck.rivalYieldMass);
    body->SetVelocity(LaneVelocity());
    body->SetAngularVelocity(Vector3::Zero());
}

void TrafficCar::TickRivalYield(float seconds) {
    if (!yield) return;
    if (Time::Now() - rivalYieldContactTime <= wreck.rivalYieldHold) SteerBodyTo(yield->path, seconds);
    else AbortRivalYield();
}

void TrafficCar::SteerBodyTo(const Pose& pose, float seconds) {
    // The speed that closes the gap within one step: 0.1 m in 0.02 s is 5 m/s. Because it is a
    // speed and not a new position, a rival can still push the body off during the step.
    body->SetVelocity((pose.position - body->Position()) / seconds);
    body->SetAngularVelocity(AngularVelocityTo(body->Rotation(), pose.rotation, seconds));
}

// The car isn't put back on its path. MoveAlong starts from the body's pose, so it drives on from
// where it was shoved to.
void TrafficCar::AbortRivalYield() {
    if (!yield) return;
    ClearRivalYield();
    StopBody();
    SetNormalDrivePhysicsState();
}

void TrafficCar::ClearRivalYield() {
    if (yield && body) body->SetMass(yield->originalMass);
    yield.reset();
}
