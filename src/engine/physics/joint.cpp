#include "engine/physics/detail/joint_core.h"
#include "engine/physics/detail/world.h"

DESCRIBE_ENUM(JointMotion, Locked, Limited, Free);
DESCRIBE_ENUM(JointProjection, None, PositionAndRotation);
DESCRIBE(SoftJointLimit) {
    FIELD(limit);
    FIELD(bounciness);
    FIELD(contactDistance);
}
DESCRIBE(ConfigurableJoint) {
    FIELD(connectedBody).MayBeEmpty();
    FIELD(anchor);
    FIELD(axis);
    FIELD(secondaryAxis);
    FIELD(autoConfigureConnectedAnchor);
    FIELD(connectedAnchor);
    FIELD(xMotion);
    FIELD(yMotion);
    FIELD(zMotion);
    FIELD(angularXMotion);
    FIELD(angularYMotion);
    FIELD(angularZMotion);
    FIELD(linearLimit);
    FIELD(lowAngularXLimit);
    FIELD(highAngularXLimit);
    FIELD(angularYLimit);
    FIELD(angularZLimit);
    FIELD(projectionMode);
    FIELD(projectionDistance);
    FIELD(projectionAngle);
    FIELD(movesConnectedBody);
    FIELD(breakForce);
    FIELD(breakTorque);
    FIELD(enableCollision);
}

ConfigurableJoint::ConfigurableJoint() : core(std::make_unique<JointCore>()) {}
ConfigurableJoint::~ConfigurableJoint() = default;
void ConfigurableJoint::OnEnable() { PhysicsWorld::Get().Add(*this); }
void ConfigurableJoint::OnDisable() {
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->Remove(*this);
}

void PhysicsWorld::Add(ConfigurableJoint& joint) { joints.push_back(&joint); }
void PhysicsWorld::Remove(ConfigurableJoint& joint) {
    JointCore::Release(joint);
    std::erase(joints, &joint);
    EndIfEmpty();
}

void JointCore::Release(ConfigurableJoint& joint) {
    JointCore& core = *joint.core;
    if (core.constraint) PhysicsWorld::Get().world.removeConstraint(core.constraint.get());
    core.constraint.reset();
}

void JointCore::ReleaseAllOf(const RigidBody& body, const std::vector<ConfigurableJoint*>& joints) {
    for (ConfigurableJoint* joint : joints)
        if (joint->core->own == &body || joint->core->other == &body) Release(*joint);
}

void JointCore::Begin(ConfigurableJoint& joint, RigidBody& own, RigidBody* other) {
    JointCore& core = *joint.core;
    Vector3 x = joint.axis.Normalized(), z = Cross(x, joint.secondaryAxis).Normalized();
    if (x == Vector3::Zero()) x = Vector3::Right();
    if (z == Vector3::Zero()) z = Cross(x, std::abs(x.y) < 0.9f ? Vector3::Up() : Vector3::Forward()).Normalized();
    core.inOwn = {joint.anchor, Quaternion::LookRotation(z, Cross(z, x))};
    Pose inWorld = BodyCore::Of(own).now * core.inOwn;
    Pose otherPlace = other ? BodyCore::Of(*other).now : Pose{};
    core.inOther = otherPlace.Inverse() * inWorld;
    if (!joint.autoConfigureConnectedAnchor) core.inOther.position = joint.connectedAnchor;

    core.own = &own;
    core.other = other;
    core.ownFrame = BodyCore::Of(own).frame;
    core.otherFrame = other ? BodyCore::Of(*other).frame : Pose{};
    core.collides = joint.enableCollision;
    btTransform inOwn = ToBullet(core.ownFrame.Inverse() * core.inOwn),
                inOther = ToBullet(core.otherFrame.Inverse() * core.inOther);
    btRigidBody& b = BodyCore::Of(own).body;
    core.constraint = other ? std::make_unique<SixAxesConstraint>(BodyCore::Of(*other).body, b, inOther, inOwn, RO_XYZ)
                            : std::make_unique<SixAxesConstraint>(b, inOwn, RO_XYZ);
    if (!other) core.constraint->setFrames(ToBullet(core.inOther), inOwn);
    for (int axis = 0; axis < 6; ++axis) core.constraint->setParam(BT_CONSTRAINT_STOP_ERP, 0.6f, axis);  // pulls back firmly
    core.constraint->setJointFeedback(&core.feedback);
    core.feedback = {};
    PhysicsWorld::Get().world.addConstraint(core.constraint.get(), !core.collides);
    b.activate(true);
}

void JointCore::Prepare(ConfigurableJoint& joint) {
    JointCore& core = *joint.core;
    Ref<RigidBody> own = joint.object->Get<RigidBody>();
    bool ends = own && BodyCore::Of(*own).inWorld && joint.connectedBody.Get() != own.Get() &&
                (!joint.connectedBody.Id() || (joint.connectedBody && BodyCore::Of(*joint.connectedBody).inWorld));
    if (!ends) return Release(joint);
    RigidBody* other = joint.connectedBody.Get();
    if (core.constraint) {
        bool same = core.own == own.Get() && core.other == other && core.collides == joint.enableCollision;
        if (!same) Release(joint);
        else if (core.ownFrame != BodyCore::Of(*own).frame || (other && core.otherFrame != BodyCore::Of(*other).frame)) {
            core.ownFrame = BodyCore::Of(*own).frame;
            if (other) core.otherFrame = BodyCore::Of(*other).frame;
            core.constraint->setFrames(ToBullet(core.otherFrame.Inverse() * core.inOther),
                                       ToBullet(core.ownFrame.Inverse() * core.inOwn));
        }
    }
    if (!core.constraint) Begin(joint, *own, other);
    core.constraint->movesFirstBody = joint.movesConnectedBody;

    auto range = [&](int axis, JointMotion motion, float low, float high, float bounciness) {
        if (motion == JointMotion::Free) low = 1, high = -1;
        if (motion == JointMotion::Locked) low = high = 0;
        core.constraint->setLimit(axis, low, high);
        core.constraint->setBounce(axis, bounciness);
    };
    float reach = joint.linearLimit.limit;
    range(0, joint.xMotion, -reach, reach, joint.linearLimit.bounciness);
    range(1, joint.yMotion, -reach, reach, joint.linearLimit.bounciness);
    range(2, joint.zMotion, -reach, reach, joint.linearLimit.bounciness);
    range(3, joint.angularXMotion, joint.lowAngularXLimit.limit * kToRadians, joint.highAngularXLimit.limit * kToRadians,
          joint.highAngularXLimit.bounciness);
    range(4, joint.angularYMotion, -joint.angularYLimit.limit * kToRadians, joint.angularYLimit.limit * kToRadians,
          joint.angularYLimit.bounciness);
    range(5, joint.angularZMotion, -joint.angularZLimit.limit * kToRadians, joint.angularZLimit.limit * kToRadians,
          joint.angularZLimit.bounciness);
}

// The first body leaves the equations; how it is about to move becomes part of what they ask of the second.
void SixAxesConstraint::getInfo2(btConstraintInfo2* info) {
    btGeneric6DofSpring2Constraint::getInfo2(info);
    if (movesFirstBody) return;
    btConstraintInfo1 size;
    getInfo1(&size);
    const btRigidBody& first = getRigidBodyA();
    const btVector3 velocity = first.getLinearVelocity() + first.getTotalForce() * (first.getInvMass() / info->fps);
    const btVector3 turning = first.getAngularVelocity() + first.getTotalTorque() * first.getInvInertiaTensorWorld() / info->fps;
    for (int row = 0; row < size.m_numConstraintRows; ++row)
        for (int axis = 0; axis < 3; ++axis) {
            const int at = row * info->rowskip;
            info->m_constraintError[at] -= std::exchange(info->m_J1linearAxis[at + axis], 0) * velocity[axis] +
                                           std::exchange(info->m_J1angularAxis[at + axis], 0) * turning[axis];
        }
}

void JointCore::Project(ConfigurableJoint& joint) {
    const JointCore& core = *joint.core;
    if (!core.constraint || joint.projectionMode == JointProjection::None) return;
    BodyCore& own = BodyCore::Of(*core.own);
    if (own.kinematic || !own.body.isActive()) return;
    const btRigidBody& other = core.constraint->getRigidBodyA();
    const Pose base = FromBullet(other.getWorldTransform() * core.constraint->getFrameOffsetA());
    const Pose inBody = FromBullet(core.constraint->getFrameOffsetB());
    const Pose found = base.Inverse() * FromBullet(own.body.getWorldTransform()) * inBody;

    const auto kept = [](JointMotion motion) { return motion == JointMotion::Locked ? 0.f : 1.f; };
    const Vector3 slides{kept(joint.xMotion), kept(joint.yMotion), kept(joint.zMotion)};
    const Quaternion turn = found.rotation;
    const Quaternion allowed = Quaternion{turn.x * kept(joint.angularXMotion), turn.y * kept(joint.angularYMotion),
                                          turn.z * kept(joint.angularZMotion), turn.w}.Normalized();
    const bool hasSlid = Distance(found.position, found.position * slides) > joint.projectionDistance;
    const bool hasTurned = Angle(turn, allowed) > joint.projectionAngle;
    if (!hasSlid && !hasTurned) return;
    const Pose place = base * Pose{hasSlid ? found.position * slides : found.position, hasTurned ? allowed : turn};
    own.body.setCenterOfMassTransform(ToBullet(place * inBody.Inverse()));
    if (!hasSlid) return;

    // It would only leave again at the speed that has taken it away.
    const auto velocityAtJoint = [&](const btRigidBody& body) {
        return FromBullet(body.getVelocityInLocalPoint(ToBullet(place.position) - body.getCenterOfMassPosition()));
    };
    const Vector3 away = base.rotation.Inverse() * (velocityAtJoint(own.body) - velocityAtJoint(other));
    own.body.setLinearVelocity(own.body.getLinearVelocity() - ToBullet(base.rotation * (away - away * slides)));
}

void JointCore::EndBroken(const std::vector<ConfigurableJoint*>& joints) {
    std::vector<Ref<ConfigurableJoint>> broken;
    for (ConfigurableJoint* joint : joints) {
        const JointCore& core = *joint->core;
        if (!core.constraint || (joint->breakForce == INFINITY && joint->breakTorque == INFINITY)) continue;
        if (core.feedback.m_appliedForceBodyB.length() > joint->breakForce ||
            core.feedback.m_appliedTorqueBodyB.length() > joint->breakTorque)
            broken.emplace_back(joint);
    }
    for (const Ref<ConfigurableJoint>& joint : broken) DestroyNow(joint);
}
