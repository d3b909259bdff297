#include "vehicle_bridge/assists/roof_scrub.h"

#include "engine/physics/collision.h"

DESCRIBE(RoofScrub) {
    FIELD(fromTilt);
    FIELD(drag);
    FIELD(deceleration);
    FIELD(holdTime);
}

void RoofScrub::OnCollisionStayProxy(const Collision& collision) {
    const auto isBelow = [](const ContactPoint& contact) { return contact.normal.y > 0.6f; };
    if (std::ranges::any_of(collision.contacts, isBelow)) scrubTimer = holdTime;
}

void RoofScrub::FixedUpdate() {
    if (scrubTimer <= 0) return;
    const float step = Time::PhysicsDelta();
    scrubTimer -= step;
    if (Angle(transform->Up(), Vector3::Up()) < fromTilt) return;
    RigidBody& body = *carComponentController->Get<RigidBody>();
    const Vector3 sliding = body.Velocity().Flat();
    const Vector3 slowed = MoveTowards(sliding * std::exp(-drag * step), Vector3::Zero(), deceleration * step);
    body.SetVelocity(body.Velocity() - sliding + slowed);
}
