/*
 * Carries the car to the other of two places, brings it to rest and then resets the traffic. If
 * the car or a place is missing, nothing changes, nor does the place remembered.
 */
#include "traffic/authoring/traffic_direction_toggle.h"

#include "engine/physics/rigid_body.h"
#include "traffic/spawning/traffic_controller.h"

DESCRIBE(TrafficDirectionToggle) {
    FIELD(playerCar);
    FIELD(pointA);
    FIELD(pointB);
    FIELD(trafficController).MayBeEmpty();
    Operation("ToggleDirection", &Self::ToggleDirection);
}

void TrafficDirectionToggle::ToggleDirection() {
    if (!playerCar || !pointA || !pointB) return;
    const Transform& target = isAtPointA ? *pointB : *pointA;
    isAtPointA = !isAtPointA;
    // The body may belong to a parent, which then has to move so that the whole vehicle comes
    // along.
    const Ref<RigidBody> body = playerCar->GetInParents<RigidBody>();
    (body ? *body->transform : *playerCar).SetPose(target.Position(), target.Rotation());
    if (body) {
        body->SetVelocity(Vector3::Zero());
        body->SetAngularVelocity(Vector3::Zero());
    }
    if (trafficController) trafficController->ResetTraffic();
}
