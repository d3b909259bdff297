#pragma once

#include <BulletDynamics/ConstraintSolver/btGeneric6DofSpring2Constraint.h>

#include "engine/physics/configurable_joint.h"
#include "engine/physics/detail/bullet.h"

// The library's joint, which may pull at its second body alone.
struct SixAxesConstraint final : btGeneric6DofSpring2Constraint {
    using btGeneric6DofSpring2Constraint::btGeneric6DofSpring2Constraint;
    void getInfo2(btConstraintInfo2* info) override;

    bool movesFirstBody = true;
};

// A joint's part of the physics library's world. It exists while both ends do.
struct JointCore {
    std::unique_ptr<SixAxesConstraint> constraint;
    btJointFeedback feedback;
    Pose inOwn, inOther;        // where the joint sits in the two objects
    Pose ownFrame, otherFrame;  // of the library's bodies when the constraint was made
    RigidBody* own = nullptr;
    RigidBody* other = nullptr;
    bool collides = false;

    // Makes the constraint, or makes it anew, when its ends ask for it, and hands over the present limits.
    static void Prepare(ConfigurableJoint& joint);
    static void Project(ConfigurableJoint& joint);  // after the solver
    static void Release(ConfigurableJoint& joint);
    static void ReleaseAllOf(const RigidBody& body, const std::vector<ConfigurableJoint*>& joints);
    static void EndBroken(const std::vector<ConfigurableJoint*>& joints);

private:
    static void Begin(ConfigurableJoint& joint, RigidBody& own, RigidBody* other);
};
