#pragma once

#include "engine/physics/rigid_body.h"

struct JointCore;  // the physics library's side of it

enum class JointMotion { Locked, Limited, Free };
enum class JointProjection { None, PositionAndRotation };

struct SoftJointLimit {
    float limit = 0;  // m, or degrees
    float bounciness = 0;
    float contactDistance = 0;  // begins to act this far before the limit
    bool operator==(const SoftJointLimit&) const = default;
};

// Ties a body to another one, or to the world, and says for each axis how far they may move against each other.
// All fields may be written at any time and act in the next physics step.
class ConfigurableJoint : public Component {
public:
    ConfigurableJoint();
    ~ConfigurableJoint() override;

    Ref<RigidBody> connectedBody;              // none: the world
    Vector3 anchor;                            // in this object's frame
    Vector3 axis = Vector3::Right();           // the joint's x axis
    Vector3 secondaryAxis = Vector3::Up();     // its y axis
    bool autoConfigureConnectedAnchor = true;  // the two anchors coincide as the objects stand when it begins
    Vector3 connectedAnchor;                   // in the connected body's frame
    JointMotion xMotion = JointMotion::Free, yMotion = JointMotion::Free, zMotion = JointMotion::Free;
    JointMotion angularXMotion = JointMotion::Free, angularYMotion = JointMotion::Free, angularZMotion = JointMotion::Free;
    SoftJointLimit linearLimit;
    SoftJointLimit lowAngularXLimit, highAngularXLimit, angularYLimit, angularZLimit;
    // After each step the body is put back on its locked axes when the solver has left it further off than so many m or degrees.
    JointProjection projectionMode = JointProjection::None;
    float projectionDistance = 0.1f, projectionAngle = 180;
    bool movesConnectedBody = true;  // false: that one feels nothing of this, as if it were endlessly heavy
    float breakForce = INFINITY;   // N; the joint ends when it has to hold more
    float breakTorque = INFINITY;  // N·m
    bool enableCollision = false;  // between the two bodies

    void OnEnable();
    void OnDisable();

private:
    friend struct JointCore;
    std::unique_ptr<JointCore> core;
};
