/*
 * Reduces a physics collision to one contact seen from a given body, and tells which of several
 * sliding contacts in a step is the fastest so far.
 */
#include "presentation/impacts/impact_contact.h"

#include "engine/physics/collision.h"
#include "presentation/impacts/impact_fx_system.h"

std::optional<ImpactContact> ImpactContact::Of(const Collision& collision, const RigidBody& body,
                                               const CarImpactAudioProfile_SO& surfaces) {
    const ImpactSurface surface = surfaces.GetSurface(collision.object->layer);
    if (collision.contacts.empty() || surface == ImpactSurface::None || ImpactFxSystem::IsProp(surface, *collision.object))
        return std::nullopt;
    const Vector3 point = collision.contacts[0].point, given = collision.contacts[0].normal;
    // The given normal may point either way. It is turned towards the body's centre of mass, as
    // the effects throw particles along it.
    const Vector3 normal = Dot(given, body.WorldCenterOfMass() - point) < 0 ? -given : given;
    // Both velocities are taken at the contact point, so rotation counts too. Something without a
    // body is taken to stand still.
    const Vector3 own = body.PointVelocity(point), other = collision.body ? collision.body->PointVelocity(point) : Vector3();
    return ImpactContact{
        .surface = surface,
        .point = point,
        .normal = normal,
        .carrier = ProjectOnPlane((own + other) / 2, normal),
        .normalSpeed = std::abs(Dot(normal, collision.relativeVelocity)),
        .deltaV = body.Mass() > 0 ? collision.impulse.Length() / body.Mass() : 0,
        .slideSpeed = ProjectOnPlane(own - other, normal).Length(),
        .otherPaint = surface == ImpactSurface::Car ? ImpactFxSystem::TryGetPaint(collision.body) : std::nullopt};
}

bool StrongestSlide::Offer(float slideSpeed) {
    // A new time starts a new step and forgets the old maximum. Offers of 3, 5 and 4 in one step
    // return true, true and false; an equal speed is accepted.
    if (std::exchange(stepTime, Time::Now()) != Time::Now()) fastest = 0;
    if (slideSpeed < fastest) return false;
    fastest = slideSpeed;
    return true;
}
