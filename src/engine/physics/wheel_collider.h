// One wheel of a vehicle: a suspension along the object's down axis, and a tyre. It belongs to the nearest RigidBody above
// it. All fields may be written at any time and act in the next physics step.
//
// Signs: the forward slip is positive when the wheel turns faster than the road passes (driving), negative when it turns
// slower (braking). The sideways slip is positive when the wheel slides to its own right. Both are ratios: forward from -1
// (locked) to 1 (spinning on the spot), sideways about the slip angle in radians.
#pragma once

#include "engine/physics/collider.h"

// Grip over slip: it rises to the extremum, falls to the asymptote, and stays there. The values are shares of the load.
struct FrictionCurve {
    float extremumSlip = 0.4f;
    float extremumValue = 1;
    float asymptoteSlip = 0.8f;
    float asymptoteValue = 0.5f;
    float stiffness = 1;  // factor on both values; 0 for no grip at all

    float At(float slip) const;  // of a slip of 0 or more, stiffness included
    bool operator==(const FrictionCurve&) const = default;
};

struct SuspensionSpring {
    float spring = 35000;         // N/m
    float damper = 4500;          // N·s/m
    float targetPosition = 0.5f;  // where it comes to rest under its share of the car: 0 pushed in, 1 pushed out
    bool operator==(const SuspensionSpring&) const = default;
};

struct WheelHit {
    Ref<Collider> collider;
    Vector3 point, normal;
    Vector3 forwardDirection, sidewaysDirection;  // along the ground; sideways: to the wheel's right
    float force = 0;                              // N, the load
    float forwardSlip = 0, sidewaysSlip = 0;
};

class WheelCollider : public Component {
public:
    Vector3 center;                   // of the wheel with the suspension pushed in, in the object's frame
    float radius = 0.5f;              // m
    float mass = 20;                  // kg, of the turning wheel
    float suspensionDistance = 0.3f;  // m, travel from pushed in to pushed out
    float forceAppPointDistance = 0;  // m above the ground at which the tyre's forces act on the body
    float wheelDampingRate = 0.25f;   // N·m·s, what slows the turning wheel
    SuspensionSpring suspensionSpring;
    FrictionCurve forwardFriction;
    FrictionCurve sidewaysFriction = {0.2f, 1, 0.5f, 0.75f, 1};
    float motorTorque = 0;  // N·m, positive drives forward
    float brakeTorque = 0;  // N·m, 0 or more
    float steerAngle = 0;   // degrees, positive to the right

    float Rpm() const;
    float RotationSpeed() const { return spin * kToDegrees; }  // degrees per second
    void SetRotationSpeed(float degreesPerSecond) { spin = degreesPerSecond * kToRadians; }
    bool IsGrounded() const { return grounded; }
    bool GetGroundHit(WheelHit& hit) const;          // false in the air; hit stays as it was then
    float SprungMass() const { return sprungMass; }  // kg, its share of the body
    // Where the wheel's middle is and how it is turned: steering and spin included.
    void GetWorldPose(Vector3& position, Quaternion& rotation) const;
    RigidBody* AttachedBody() const;
    Bounds GetBounds() const;

    // For all wheels of this one's vehicle: how many parts each physics step is cut into, below and from the speed (m/s).
    void ConfigureVehicleSubsteps(float speedThreshold, int stepsBelow, int stepsAbove);

    void OnEnable();
    void OnDisable();

private:
    friend class Vehicle;
    friend class PhysicsWorld;
    WheelHit hit;
    float spin = 0;         // rad/s, positive rolls forward
    float turned = 0;       // rad, since it began
    float compression = 0;  // m, from pushed out
    float sprungMass = 0;
    Vector2 bend;  // of the tyre: the slips that its grip follows, forward and to the right
    float lastMotor = 0, lastBrake = 0, lastSteer = 0;
    bool grounded = false;
    RigidBody* body = nullptr;
};
