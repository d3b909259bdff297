#pragma once

#include "engine/objects/scene_object.h"

enum class ForceMode {
    Force,           // N, over the step
    Acceleration,    // m/s², whatever the mass
    Impulse,         // N·s, at once
    VelocityChange,  // m/s, at once, whatever the mass
};

enum class Interpolation { None, Interpolate, Extrapolate };

// How fast bodies are kept from passing through things. Every mode but Discrete sweeps the body.
enum class CollisionDetection { Discrete, Continuous, ContinuousDynamic, ContinuousSpeculative };

struct BodyCore;  // the physics library's side of it

// Lets an object move by the laws of mechanics, together with all colliders on it and below it. Between the physics steps
// of a frame the transform may show a place between two steps; within a step it tells the true one.
// Whoever moves the transform moves the body.
class RigidBody : public Component {
public:
    RigidBody();
    ~RigidBody() override;

    float Mass() const;            // kg
    void SetMass(float mass);      // the automatic inertia follows
    Vector3 CenterOfMass() const;  // in the object's frame; automatic until it is set
    void SetCenterOfMass(Vector3 center);
    Vector3 WorldCenterOfMass() const;
    Vector3 InertiaTensor() const;  // kg·m² around the axes of InertiaTensorRotation
    void SetInertiaTensor(Vector3 tensor);
    Quaternion InertiaTensorRotation() const;
    void SetInertiaTensorRotation(Quaternion rotation);
    void ResetInertiaTensor();  // computed from the colliders again
    bool HasAutomaticInertia() const;

    float LinearDamping() const;  // share of the speed lost per second
    void SetLinearDamping(float damping);
    float AngularDamping() const;
    void SetAngularDamping(float damping);
    bool UsesGravity() const;
    void SetUsesGravity(bool on);
    bool IsKinematic() const;  // moves only as it is told, and pushes others
    void SetKinematic(bool on);
    void SetFrozen(bool positionX, bool positionY, bool positionZ, bool rotationX, bool rotationY, bool rotationZ);
    uint32_t Constraints() const;  // bits 1, 2, 3: frozen position x, y, z; bits 4, 5, 6: rotation
    void SetConstraints(uint32_t bits);
    Interpolation GetInterpolation() const;
    void SetInterpolation(Interpolation mode);
    CollisionDetection GetCollisionDetection() const;
    void SetCollisionDetection(CollisionDetection mode);
    bool DetectsCollisions() const;
    void SetDetectsCollisions(bool on);
    float MaximumAngularSpeed() const;  // rad/s
    void SetMaximumAngularSpeed(float speed);
    float MaximumDepenetrationSpeed() const;  // m/s at which overlapping things are pushed apart
    void SetMaximumDepenetrationSpeed(float speed);
    uint32_t excludedLayers = 0;  // for all its colliders

    // Read and written at once. Writing to a kinematic body does nothing.
    Vector3 Velocity() const;  // m/s, of the centre of mass
    void SetVelocity(Vector3 velocity);
    Vector3 AngularVelocity() const;  // rad/s
    void SetAngularVelocity(Vector3 velocity);
    Vector3 PointVelocity(Vector3 worldPoint) const;

    void AddForce(Vector3 force, ForceMode mode = ForceMode::Force);
    void AddRelativeForce(Vector3 force, ForceMode mode = ForceMode::Force);  // along the object's axes
    void AddForceAtPosition(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode::Force);
    void AddTorque(Vector3 torque, ForceMode mode = ForceMode::Force);
    void AddRelativeTorque(Vector3 torque, ForceMode mode = ForceMode::Force);

    // The place in the physics; the transform follows, at the latest after the step.
    Vector3 Position() const;
    Quaternion Rotation() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    // A kinematic body gets there within the next step, and pushes what is in the way; others are put there.
    void MovePosition(Vector3 position);
    void MoveRotation(Quaternion rotation);

    bool IsSleeping() const;
    void Sleep();
    void WakeUp();

    // As content tells them: nothing for automatic ones.
    std::optional<Vector3> AuthoredCenter() const;
    void SetAuthoredCenter(std::optional<Vector3> center);
    std::optional<Vector3> AuthoredInertia() const;
    void SetAuthoredInertia(std::optional<Vector3> tensor);

    void OnEnable();
    void OnDisable();

private:
    friend class PhysicsWorld;
    friend struct BodyCore;
    BodyCore& Formed() const;
    void PutAt(const struct Pose& pose);

    std::unique_ptr<BodyCore> core;
};
