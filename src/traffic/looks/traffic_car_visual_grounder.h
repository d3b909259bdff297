#pragma once

#include "engine/assets/layer_set.h"
#include "engine/objects/scene_object.h"

class TrafficCar;

// Stands a traffic car's wheels on the road, and its body on the wheels. It does nothing unless it knows all its parts.
class TrafficCarVisualGrounder : public Component {
public:
    struct Corner {
        Ref<Transform> probe;    // above the wheel
        Ref<Transform> wheel;    // is moved up and down
        Ref<Transform> contact;  // the bottom of the tyre, below the wheel
    };

    Ref<Transform> bodyRoot;
    Corner frontLeft, frontRight, rearLeft, rearRight;
    LayerSet groundMask;
    float rayUpOffset = 2, rayDistance = 8;                  // m
    float wheelPenetration = 0.015f;                         // m that a tyre sinks in
    float bodyHeightOffset = 0.55f;                          // m above the contacts
    float bodyPositionSmooth = 20, bodyRotationSmooth = 12;  // 1/s
    float maxPitchAngle = 18, maxRollAngle = 14;             // degrees
    float wheelPositionSmooth = 35;                          // 1/s
    float maxWheelVerticalSpeed = 4;                         // m/s
    float missingGroundGraceTime = 0.08f;                    // s for which a gap in the road does not count
    bool skipWhenInvisible = true;
    float fullRateDistance = 60;  // m from the player; further off it fits only
    int farUpdateInterval = 3;    // in one of so many frames

    bool HasAllReferences() const;

    void Awake();
    void LateUpdate();

private:
    std::array<const Corner*, 4> Corners() const { return {&frontLeft, &frontRight, &rearLeft, &rearRight}; }
    bool ShouldUpdateThisFrame() const;
    bool FindGround(std::array<Vector3, 4>& points) const;
    void SetWheelByContactPoint(int corner, Vector3 ground);
    void UpdateBodyFromContacts();
    void UpdateBodyRotation(Vector3 normal);
    void TiltTowards(Quaternion rotation);
    void ResetVisuals();
    float GetDampedT(float rate) const;

    Ref<TrafficCar> ownerCar;
    Vector3 defaultBodyPosition;
    Quaternion defaultBodyRotation, groundLocalRotation;
    std::array<Vector3, 4> defaultWheelPositions;
    double lastAllGroundedTime = -INFINITY;
    float pendingDeltaTime = 0, tickDeltaTime = 0;  // s
    int frameOffset = 0;                            // so that far cars take turns
};
