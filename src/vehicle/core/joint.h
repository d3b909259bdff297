#pragma once

#include "engine/physics/configurable_joint.h"

// Everything about a joint that is needed to put it back, with its object, after it has come loose.
struct Torvex_Joint {
    Ref<RigidBody> connectedBody;
    Vector3 anchor, axis;
    JointMotion jointMotionAngularX = JointMotion::Locked, jointMotionAngularY = JointMotion::Locked,
                jointMotionAngularZ = JointMotion::Locked;
    JointMotion jointMotionX = JointMotion::Locked, jointMotionY = JointMotion::Locked, jointMotionZ = JointMotion::Locked;
    SoftJointLimit linearLimit, lowAngularXLimit, highAngularXLimit, angularYLimit, angularZLimit;
    Vector3 orgLocalPosition;
    Quaternion orgLocalRotation;
    Ref<Transform> orgParent;

    void GetProperties(const ConfigurableJoint& joint);
    void SetProperties(ConfigurableJoint& joint) const;
    static void LockPart(ConfigurableJoint& joint);
    static void LoosePart(ConfigurableJoint& joint);
};
