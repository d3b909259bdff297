/*
 * Finds the ground with a ray cast down from above the car, and derives from it the car's height,
 * its upward direction and whether it touches. Start has to come first, because without a vehicle
 * no ground is found. Driving eases the height from step to step, while Snapped sets it outright
 * and clears the speed of that easing.
 */
#include "traffic/car/ground_follower.h"

#include "engine/physics/physics.h"
#include "traffic/car/turning.h"

DESCRIBE(GroundFollower) {
    FIELD(groundMask);
    FIELD(groundRayUpOffset);
    FIELD(groundRayDistance);
    FIELD(groundOffset);
    FIELD(groundedExtraDistance);
    FIELD(normalDriveGroundSnapSpeed);
    FIELD(normalDriveGroundFollowSmoothTime);
    FIELD(groundNormalSmooth);
}

bool FindGroundBelow(Vector3 from, float reach, uint32_t layers, const Transform& vehicle, RayHit& hit) {
    const Ray down{from, -Vector3::Up()};
    auto isOwn = [&](const RayHit& found) { return found.collider->transform->IsChildOf(&vehicle); };
    // One ray is enough as long as the first thing struck is not the vehicle itself. After a false
    // result, hit may still hold a part of the vehicle and must not be used.
    if (!Physics::Raycast(down, hit, reach, layers)) return false;
    if (!isOwn(hit)) return true;

    // Seldom: the vehicle's own layer is among those of the ground.
    std::array<RayHit, 16> hits;
    const RayHit* nearest = nullptr;
    for (const RayHit& found : std::span(hits).first(Physics::RaycastAll(down, hits, reach, layers)))
        if (!isOwn(found) && (!nearest || found.distance < nearest->distance)) nearest = &found;
    if (nearest) hit = *nearest;
    return nearest;
}

void GroundFollower::Start(const Transform& car, float pivotAboveBottom) {
    vehicle = &car;
    pivotToBottom = std::max(pivotAboveBottom, 0.01f);
    groundFollowVelocity = 0;
    smoothedGroundNormal = Vector3::Up();
}

bool GroundFollower::TryGetGroundHit(Vector3 position, RayHit& hit) const {
    return vehicle && FindGroundBelow(position + Vector3::Up() * groundRayUpOffset, groundRayDistance, groundMask, *vehicle, hit);
}

Vector3 GroundFollower::GetGroundedDrivePosition(Vector3 requested, float height, float speed, float seconds) {
    RayHit hit;
    if (!TryGetGroundHit(requested, hit)) return requested;
    // The height of the pivot, not of the underside: a road at 10, a pivot 0.5 above the bottom
    // and an offset of 0.04 give 10.54.
    const float wanted = hit.point.y + pivotToBottom + groundOffset;
    // Only the height is eased, starting from the car's present one. The cap on the climbing speed
    // grows with the car's, so that it keeps up on slopes: at 20 m/s it is 30 m/s, while at 4 m/s
    // the fixed 12 m/s holds.
    requested.y = std::abs(wanted - height) <= 0.001f
                      ? wanted
                      : SmoothDamp(height, wanted, groundFollowVelocity, std::max(normalDriveGroundFollowSmoothTime, 0.001f),
                                   std::max(normalDriveGroundSnapSpeed, 1.5f * speed), seconds);
    lastGroundNormal = hit.normal;
    smoothedGroundNormal = TurnTowards(smoothedGroundNormal, hit.normal, groundNormalSmooth * seconds);
    return requested;
}

Vector3 GroundFollower::Snapped(Vector3 position) {
    RayHit hit;
    if (!TryGetGroundHit(position, hit)) return position;
    groundFollowVelocity = 0;
    smoothedGroundNormal = lastGroundNormal = hit.normal;
    return {position.x, hit.point.y + pivotToBottom + groundOffset, position.z};
}

bool GroundFollower::IsGrounded(Vector3 position, float bottom) const {
    RayHit hit;
    // A bottom that has sunk below the surface counts as touching too.
    return TryGetGroundHit(position, hit) && bottom - hit.point.y <= groundedExtraDistance;
}

Vector3 GroundFollower::GetGroundNormal(Vector3 position) {
    // Over a hole the last normal found stays in force. The smoothed one is left alone.
    if (RayHit hit; TryGetGroundHit(position, hit)) lastGroundNormal = hit.normal;
    return lastGroundNormal;
}
