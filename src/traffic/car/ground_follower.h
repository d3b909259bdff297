#pragma once

#include "engine/assets/layer_set.h"
#include "engine/objects/transform.h"

struct RayHit;

// The nearest thing straight below a point that is no part of the vehicle.
bool FindGroundBelow(Vector3 from, float reach, uint32_t layers, const Transform& vehicle, RayHit& hit);

// Keeps a traffic car on the road's surface.
class GroundFollower {
public:
    LayerSet groundMask;
    float groundRayUpOffset = 3, groundRayDistance = 10;  // m
    float groundOffset = 0.04f;                           // m between the collider and the road
    float groundedExtraDistance = 0.35f;                  // m up to which a wreck's tyres touch
    float normalDriveGroundSnapSpeed = 12;                // m/s
    float normalDriveGroundFollowSmoothTime = 0.06f;      // s
    float groundNormalSmooth = 14;                        // 1/s

    void Start(const Transform& car, float pivotAboveBottom);
    // A place on the way, at the height that the car gets to in this step; as it was where there is no ground.
    Vector3 GetGroundedDrivePosition(Vector3 requested, float height, float speed, float seconds);
    Vector3 Snapped(Vector3 position);  // the same at once
    bool IsGrounded(Vector3 position, float bottom) const;
    Vector3 GetGroundNormal(Vector3 position);
    Vector3 Up() const { return smoothedGroundNormal; }

private:
    bool TryGetGroundHit(Vector3 position, RayHit& hit) const;

    const Transform* vehicle = nullptr;
    float pivotToBottom = 0.01f;
    float groundFollowVelocity = 0;
    Vector3 smoothedGroundNormal = Vector3::Up(), lastGroundNormal = Vector3::Up();
};
