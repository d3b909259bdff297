#include "vehicle/core/joint.h"

#include "engine/members/describe.h"

DESCRIBE(Torvex_Joint) {
    FIELD(connectedBody);
    FIELD(anchor);
    FIELD(axis);
    FIELD(jointMotionAngularX);
    FIELD(jointMotionAngularY);
    FIELD(jointMotionAngularZ);
    FIELD(jointMotionX);
    FIELD(jointMotionY);
    FIELD(jointMotionZ);
    FIELD(linearLimit);
    FIELD(lowAngularXLimit);
    FIELD(highAngularXLimit);
    FIELD(angularYLimit);
    FIELD(angularZLimit);
    FIELD(orgLocalPosition);
    FIELD(orgLocalRotation);
    FIELD(orgParent);
}

namespace {

void SetMotions(ConfigurableJoint& joint, JointMotion motion) {
    joint.xMotion = joint.yMotion = joint.zMotion = motion;
    joint.angularXMotion = joint.angularYMotion = joint.angularZMotion = motion;
}

}  // namespace

void Torvex_Joint::GetProperties(const ConfigurableJoint& joint) {
    connectedBody = joint.connectedBody;
    anchor = joint.anchor;
    axis = joint.axis;
    jointMotionAngularX = joint.angularXMotion;
    jointMotionAngularY = joint.angularYMotion;
    jointMotionAngularZ = joint.angularZMotion;
    jointMotionX = joint.xMotion;
    jointMotionY = joint.yMotion;
    jointMotionZ = joint.zMotion;
    linearLimit = joint.linearLimit;
    lowAngularXLimit = joint.lowAngularXLimit;
    highAngularXLimit = joint.highAngularXLimit;
    angularYLimit = joint.angularYLimit;
    angularZLimit = joint.angularZLimit;
    orgLocalPosition = joint.transform->LocalPosition();
    orgLocalRotation = joint.transform->LocalRotation();
    orgParent = joint.transform->Parent();
}

void Torvex_Joint::SetProperties(ConfigurableJoint& joint) const {
    joint.transform->SetParent(orgParent.Get(), false);
    joint.transform->SetLocalPosition(orgLocalPosition);
    joint.transform->SetLocalRotation(orgLocalRotation);
    joint.connectedBody = connectedBody;
    joint.anchor = anchor;
    joint.axis = axis;
    joint.angularXMotion = jointMotionAngularX;
    joint.angularYMotion = jointMotionAngularY;
    joint.angularZMotion = jointMotionAngularZ;
    joint.xMotion = jointMotionX;
    joint.yMotion = jointMotionY;
    joint.zMotion = jointMotionZ;
    joint.linearLimit = linearLimit;
    joint.lowAngularXLimit = lowAngularXLimit;
    joint.highAngularXLimit = highAngularXLimit;
    joint.angularYLimit = angularYLimit;
    joint.angularZLimit = angularZLimit;
    joint.projectionMode = JointProjection::PositionAndRotation;
    joint.projectionAngle = 0;
    joint.projectionDistance = 0;
}

void Torvex_Joint::LockPart(ConfigurableJoint& joint) { SetMotions(joint, JointMotion::Locked); }
void Torvex_Joint::LoosePart(ConfigurableJoint& joint) { SetMotions(joint, JointMotion::Free); }
