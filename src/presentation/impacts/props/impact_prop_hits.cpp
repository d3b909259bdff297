// What a hit does to a prop, and to the car.
#include "engine/math/random.h"
#include "engine/physics/collision.h"
#include "presentation/impacts/props/impact_prop.h"
#include "presentation/impacts/props/impact_prop_car_trigger.h"
#include "presentation/impacts/props/prop_impact_events.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "presentation/impacts/props/prop_impact_settings.h"

namespace {
constexpr float kPropKmhPerMs = 3.6f;

Vector3 DirectionOr(Vector3 way, Vector3 otherwise) { return way.LengthSquared() > 1e-4f ? way.Normalized() : otherwise; }
}  // namespace

void ImpactProp::OnCollisionEnter(const Collision& collision) {
    if (!profile || State == PropState::Despawned || !collision.body) return;
    const Ref<ImpactProp> otherProp = collision.body->Get<ImpactProp>();
    // Another prop sets this one off only when it is loose itself, so standing neighbours that
    // touch do not knock each other over.
    if (otherProp && otherProp->State != PropState::Hit && otherProp->State != PropState::Sinking) return;
    const Ref<ImpactPropCarTrigger> trigger = PropImpactManager::GetTrigger(*collision.body);
    const bool canTrigger = trigger && (trigger->IsPlayer || PropImpactSettings_SO::Instance().aiCarsCanTrigger);
    const float kmh = collision.relativeVelocity.Length() * kPropKmhPerMs;
    const bool launches = canTrigger && kmh >= profile->minImpactSpeedKmh;

    if (State == PropState::Hit || State == PropState::Sinking) {
        // A prop that is loose already, say as debris, can still get its one scripted hit from a
        // fast enough car. Later touches by a car only push it out of the way.
        if (State == PropState::Hit && launches && !scriptedHitDone) ApplyHit(collision, *trigger, kmh);
        else if (!otherProp) RefreshEscape(*collision.body);
        return;
    }
    if (!ArmOutOfBand()) return;
    body->SetUsesGravity(true);
    if (launches) ApplyHit(collision, *trigger, kmh);
    // A car that may trigger but was too slow leaves the prop Armed, now with gravity, so a harder
    // touch can still launch it.
    if (canTrigger) return;
    // Left for bodies that may not trigger, such as a loose prop or an AI car while the settings
    // forbid it. The prop just falls, without launch, sound, penalty or event.
    Knock();
    if (!otherProp) RefreshEscape(*collision.body);
    ReleaseChildProps();
}

void ImpactProp::OnCollisionStay(const Collision& collision) {
    if (State != PropState::Hit || !body || body->IsKinematic() || !collision.body || collision.body->Get<ImpactProp>()) return;
    // A prop whose origin is above the car's centre of mass counts as lying on it and gets at
    // least OnTopOfCarSideSpeed sideways, even if the profile asks for none.
    const bool onTop = transform->Position().y >= collision.body->WorldCenterOfMass().y;
    const float sideFloor = std::max(profile->minEscapeSideSpeed, onTop ? OnTopOfCarSideSpeed : 0);
    if (sideFloor > 0) body->SetVelocity(ApplyEscape(body->Velocity(), *collision.body, false, sideFloor));
}

// The order matters: Knock frees the body before Launch sets its velocity, and the penalty comes
// after Launch, which reads the car's speed before it is reduced.
void ImpactProp::ApplyHit(const Collision& collision, ImpactPropCarTrigger& trigger, float impactSpeedKmh) {
    RigidBody& car = *collision.body;
    // A hit at 60 km/h with a reference of 80 gives 0.75; anything above the reference counts as
    // 1.
    const float intensity = Clamp01(impactSpeedKmh / profile->referenceSpeedKmh);
    const Vector3 point = collision.contacts.empty() ? transform->Position() : collision.contacts[0].point;
    scriptedHitDone = true;
    Knock();
    SwapToDamagedVisual();
    Launch(car, intensity);
    PropImpactManager::PlayImpactSound(*profile, point, intensity);
    const float penalty = ApplyCarSpeedPenalty(car, trigger);
    PropImpactEvents::PropHit({this, profile, &car, trigger.IsPlayer, impactSpeedKmh, penalty, point});
    ReleaseChildProps();
}

// Between the way the car goes and straight away from it.
Vector3 ImpactProp::LaunchDirection(const RigidBody& car) const {
    const Vector3 velocity = car.Velocity(), offset = (transform->Position() - car.WorldCenterOfMass()).Flat();
    // If the prop stands right at the car's centre there is no way out from it, so the way against
    // the car's motion is used, or plain forward for a car at rest.
    const Vector3 away = DirectionOr(offset, DirectionOr(-velocity, Vector3::Forward()));
    if (velocity.LengthSquared() <= 0.01f) return away;
    // A lateralBias of 0 sends the prop along with the car, 1 straight away from it.
    return DirectionOr(Lerp(velocity.Normalized().Flat(), away, profile->lateralBias), away);
}

void ImpactProp::Launch(const RigidBody& car, float intensity) {
    const Vector3 direction = LaunchDirection(car), push = direction * (intensity * profile->launchSpeed);
    const bool tips = profile->anchorMode == PropAnchorMode::TipOver;
    // Turning about this axis carries the top over in the launch direction; a prop that does not
    // tip spins about a random axis.
    const Vector3 axis = tips ? DirectionOr(Cross(Vector3::Up(), direction), Vector3::Right()) : Random::OnSphere();
    const Vector3 thrown = body->Velocity() + push + Vector3::Up() * (intensity * profile->upwardSpeed);
    const Vector3 velocity =
        ApplyEscape(tips ? push / 4 : ClampLength(thrown, profile->maxLaunchSpeed), car, true, profile->minEscapeSideSpeed);
    body->SetAngularVelocity(axis * (intensity * profile->spinSpeed));
    body->SetVelocity(velocity);
    // The escape may go beyond maxLaunchSpeed. Without the higher ceiling ClampLaunchVelocity
    // would slow the prop again, back into the car's way.
    launchSpeedCeiling = std::max(profile->maxLaunchSpeed, velocity.Length());
}

// The velocity with what it takes to get ahead of the car, and out of its way.
Vector3 ImpactProp::ApplyEscape(Vector3 velocity, const RigidBody& car, bool forward, float sideFloor) const {
    const PropImpactSettings_SO& settings = PropImpactSettings_SO::Instance();
    const Vector3 travel = car.Velocity().Flat();
    if (travel.LengthSquared() < 0.01f) return velocity;
    const Vector3 ahead = travel.Normalized(), right = Cross(Vector3::Up(), ahead);
    // With the car at 20 m/s, a factor of 1.2 and the prop already doing 15 m/s ahead, the push is
    // 24 - 15 = 9 m/s. A prop that is fast enough is never slowed.
    const float push = forward ? std::max(travel.Length() * settings.EscapeSpeedFactor() - Dot(ahead, velocity), 0.f) : 0;
    velocity += ahead * push;

    // A stronger push ahead also asks for more sideways speed: 9 m/s at a fraction of 0.3 wants
    // 2.7 m/s, so a prop drifting at 1 m/s gets 1.7 more.
    const float wanted = std::max(sideFloor, push * settings.escapeLateralFraction), sideways = Dot(velocity, right);
    if (wanted <= 0.01f || std::abs(sideways) >= wanted) return velocity;
    // Keeps to the side it already drifts to; without a clear drift, it goes to the side of the
    // car on which it stands.
    const float side = Sign(std::abs(sideways) > 0.05f ? sideways : Dot(transform->Position() - car.WorldCenterOfMass(), right));
    return velocity + right * ((wanted - std::abs(sideways)) * side);
}

void ImpactProp::RefreshEscape(const RigidBody& car) {
    if (!body || body->IsKinematic()) return;
    // Pushes ahead only when the profile sets no side speed; otherwise moving aside is enough.
    const Vector3 velocity = ApplyEscape(body->Velocity(), car, profile->minEscapeSideSpeed <= 0, profile->minEscapeSideSpeed);
    body->SetVelocity(velocity);
    launchSpeedCeiling = std::max(launchSpeedCeiling, velocity.Length());
}

void ImpactProp::ClampLaunchVelocity() {
    if (!body || body->IsKinematic()) return;
    Vector3 velocity = ClampLength(body->Velocity(), std::max(profile->maxLaunchSpeed, launchSpeedCeiling));
    // Only the rise is limited here, after the total speed, so a fall keeps its pace.
    velocity.y = std::min(velocity.y, profile->maxUpwardSpeed);
    if (velocity != body->Velocity()) body->SetVelocity(velocity);
}

// The more the prop stood straight ahead, the more it costs.
float ImpactProp::ApplyCarSpeedPenalty(RigidBody& car, ImpactPropCarTrigger& trigger) const {
    const Vector3 velocity = car.Velocity(), offset = (transform->Position() - car.WorldCenterOfMass()).Flat();
    // The cosine between the car's way and the prop: 1 straight ahead, 0.5 at 60 degrees. Beside
    // or behind the car it costs nothing.
    const float ahead = std::min(Dot(DirectionOr(velocity.Flat(), {}), DirectionOr(offset, {})), 1.f);
    if (profile->speedPenaltyRatio <= 0 || velocity.Length() < 0.5f || ahead <= 0.01f) return 0;
    // At 20 m/s, or 72 km/h, a ratio of 0.1 asks for 7.2 km/h, which a maximum of 5 cuts to 5; at
    // 60 degrees 2.5 is requested. The budget may grant less, and only what it grants is taken
    // off.
    const float full = std::min(velocity.Length() * kPropKmhPerMs * profile->speedPenaltyRatio, profile->maxSpeedPenaltyKmh);
    const float granted = trigger.ConsumePenaltyBudget(ahead * full);
    if (granted <= 0.01f) return 0;
    car.SetVelocity(velocity - velocity.Normalized() * (granted / kPropKmhPerMs));
    return granted;
}
