/*
 * Turns hits into a falling strength and lets that strength decide whether a panel is locked,
 * loose or broken off. Awake moves the object to its joint, stores the joint's own settings and
 * then locks it, and those stored settings are what loosening and repair work from. OnCollision
 * lowers the strength and CheckJoint acts on it; RestoreState reaches the same decision from saved
 * values. A ParentConstraint, present only when the car has a body tilt, is loosened, switched off
 * and restored along with the joint.
 */
#include "vehicle/damage_fx/damage/detachable_part.h"

#include "engine/assets/content.h"
#include "engine/physics/collider.h"
#include "engine/physics/parent_constraint.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/core/settings.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/extras/body_tilt.h"

DESCRIBE_ENUM(Torvex_DetachablePart::DetachablePartType, Hood, Trunk, Door, Bumper_F, Bumper_R, Other);
DESCRIBE(Torvex_DetachablePart) {
    FIELD(COM).MayBeEmpty();
    FIELD(partType);
    FIELD(lockAtStart);
    FIELD(strength);
    FIELD(isDetachable);
    FIELD(loosePoint);
    FIELD(detachPoint);
    FIELD(deactiveAfterSeconds);
    FIELD(addTorqueAfterLoose);
    FIELD(useDamageWeighting);
    FIELD(onDamaged);
}

const Ref<ConfigurableJoint>& Torvex_DetachablePart::Joint() {
    // Looked up again whenever the stored reference is empty, so OnRepair can tell that the joint
    // is gone and add another.
    if (!joint) joint = Get<ConfigurableJoint>();
    return joint;
}

const Ref<RigidBody>& Torvex_DetachablePart::Rigid() {
    if (!rigid) rigid = Get<RigidBody>();
    return rigid;
}

// --- the beginning ---

void Torvex_DetachablePart::Reset() {
    if (!COM) COM = SceneObject::Make("COM", transform)->transform;
    joint = object->GetOrAdd<ConfigurableJoint>();
    // The search begins at the parent, so the part can't be joined to its own body.
    if (transform->Parent()) joint->connectedBody = transform->Parent()->GetInParents<RigidBody>(true);
    joint->movesConnectedBody = false;
    rigid = object->GetOrAdd<RigidBody>();
    rigid->SetMass(10);
    rigid->SetLinearDamping(0);
    rigid->SetAngularDamping(0.05f);
    rigid->SetInterpolation(Interpolation::None);
    rigid->SetCollisionDetection(CollisionDetection::Discrete);
    if (partColliders.empty()) partColliders = GetAllInChildren<Collider>(true);
}

// The order matters: CreatePivot moves the object and changes the anchors, so the centre of mass
// and the joint's settings are taken after it. Without a joint the component turns itself off, and
// OnCollision and RestoreState then do nothing.
void Torvex_DetachablePart::Awake() {
    Torvex_Component::Awake();
    if (!Joint()) {
        LogWarning("Configurable Joint not found for " + object->name + "!");
        return SetEnabled(false);
    }
    rigid = object->GetOrAdd<RigidBody>();
    CreatePivot();
    orgStrength = strength;
    partColliders = GetAllInChildren<Collider>(true);
    for (const Ref<Collider>& collider : partColliders) collider->excludedLayers |= LayerMask({TorvexSettings()->TorvexLayer});
    if (COM) rigid->SetCenterOfMass(transform->ToLocal(COM->Position()));
    // Has to come before LockPart, since Loosen gives the joint back the motions stored here.
    GetJointProperties();
    jointProperties.SetProperties(*joint);  // as after a repair: with projection, without which a long panel sags
    if (lockAtStart) Torvex_Joint::LockPart(*joint);
    const int layer = LayerNamed(TorvexSettings()->TorvexDetachablePartLayer);
    for (const Ref<Transform>& piece : GetAllInChildren<Transform>(true)) piece->object->layer = layer;
}

// Makes the anchor the object's origin. With an anchor of (0, 0, 1) and no scaling, the object
// moves 1 along its z axis and a child at z = 0.5 goes to -0.5, so it stays where it was in the
// world.
void Torvex_DetachablePart::CreatePivot() {
    const Vector3 anchor = std::exchange(Joint()->anchor, {});
    const Vector3 pivot = transform->ToWorld(anchor);
    transform->SetPosition(pivot);
    for (Transform* child : transform->Children()) child->SetLocalPosition(child->LocalPosition() - anchor);
    // An anchor that was configured automatically is fixed once at the pivot, relative to the
    // connected body, or in world space when there is none. One that was set by hand is left
    // alone.
    if (std::exchange(joint->autoConfigureConnectedAnchor, false)) {
        const Ref<RigidBody>& holder = joint->connectedBody;
        joint->connectedAnchor = holder ? holder->transform->DirectionToLocal(pivot - holder->transform->Position()) : pivot;
    }
    FollowBodyTilt();
}

void Torvex_DetachablePart::FollowBodyTilt() {
    const Ref<Torvex_CarController>& car = CarController();
    if (!car || !car->OtherAddonsManager() || !car->OtherAddonsManager()->BodyTilt()) return;
    ParentConstraint& constraint = *object->GetOrAdd<ParentConstraint>();
    constraint.source = car->OtherAddonsManager()->BodyTilt()->tiltRoot();
    // The offsets describe the present pose as seen from the tilt root, which is why CreatePivot
    // calls this only after it has moved the object.
    constraint.translationOffset = constraint.source->ToLocal(transform->Position());
    constraint.rotationOffset = constraint.source->Rotation().Inverse() * transform->Rotation();
}

void Torvex_DetachablePart::GetJointProperties() {
    jointProperties.GetProperties(*Joint());
    // Kept apart from jointProperties for OnRepair, which needs them when it has to add a new
    // joint.
    connectedAnchor = joint->connectedAnchor;
    movesCar = joint->movesConnectedBody;
}

// --- damage ---

void Torvex_DetachablePart::OnCollision(float impulse) {
    constexpr float kStrengthPerImpulse = 5;
    if (!IsEnabled() || broken) return;
    // A front bumper hit with an impulse of 2 loses 2 * 5 * 1.5 = 15, so 100 becomes 85.
    const float damage =
        impulse * kStrengthPerImpulse * (useDamageWeighting ? damageMultipliers[static_cast<size_t>(partType)] : 1);
    strength = std::max(0.f, strength - damage);
    // Listeners get the full damage, even where the strength had less left to lose, and they are
    // called before the joint is loosened or broken.
    onDamaged(damage);
    CheckJoint();
}

void Torvex_DetachablePart::CheckJoint() {
    if (broken) return;
    // Tested first, because a strength low enough to detach is usually below loosePoint too. A
    // part that is not detachable just stays loose, even at 0.
    if (isDetachable && strength <= static_cast<float>(detachPoint)) BreakOff();
    else if (IsLoose()) Loosen();
}

void Torvex_DetachablePart::Loosen() {
    if (Joint()) {
        joint->angularXMotion = jointProperties.jointMotionAngularX;
        joint->angularYMotion = jointProperties.jointMotionAngularY;
        joint->angularZMotion = jointProperties.jointMotionAngularZ;
        joint->xMotion = jointProperties.jointMotionX;
        joint->yMotion = jointProperties.jointMotionY;
        joint->zMotion = jointProperties.jointMotionZ;
    }
    // From here on the joint governs the swing, so the constraint gives up rotation and keeps only
    // the vertical movement of the tilt root.
    if (const Ref<ParentConstraint> constraint = Get<ParentConstraint>()) {
        constraint->translationAxes = Vector3::Up();
        constraint->followsRotation = false;
        constraint->SetEnabled(true);
    }
}

void Torvex_DetachablePart::BreakOff() {
    // Set first, so that a CheckJoint or OnCollision called from the event below returns at once.
    broken = true;
    if (Joint()) Torvex_Joint::LoosePart(*joint);
    transform->SetParent(nullptr);
    // The routine is kept so that a repair can stop it.
    if (IsObjectActive()) hiding = StartRoutine(DisablePart(deactiveAfterSeconds));
    Torvex_Events::OnTorvexPartDetached(CarController(), this);
    if (const Ref<ParentConstraint> constraint = Get<ParentConstraint>()) constraint->SetEnabled(false);
}

Routine Torvex_DetachablePart::DisablePart(float afterSeconds) {
    co_await Seconds(afterSeconds);
    if (broken) object->SetActive(false);
}

void Torvex_DetachablePart::FixedUpdate() {
    // A torque vector shorter than 0.00001 counts as none.
    if (broken || !IsLoose() || addTorqueAfterLoose.LengthSquared() < 1e-10f) return;
    // Grows with the speed along the part's own z axis: (10, 0, 0) at 3 m/s gives 30 about x, and
    // moving backwards turns the sign.
    Rigid()->AddRelativeTorque(addTorqueAfterLoose * transform->DirectionToLocal(Rigid()->Velocity()).z);
}

// --- repair ---

void Torvex_DetachablePart::OnRepair() {
    if (!jointProperties.orgParent) return;  // it never hung on anything
    broken = false;
    strength = orgStrength;
    // Otherwise a part that breaks again soon after the repair would be hidden by the old
    // countdown, too early.
    hiding.Stop();
    if (!Joint()) {
        joint = object->Add<ConfigurableJoint>();
        joint->autoConfigureConnectedAnchor = false;
        joint->connectedAnchor = connectedAnchor;
        joint->movesConnectedBody = movesCar;
    }
    jointProperties.SetProperties(*joint);
    // Comes after SetProperties, so the lock is what remains. A repaired part is locked even if
    // lockAtStart is false.
    Torvex_Joint::LockPart(*joint);
    object->SetActive(true);
    if (const Ref<RigidBody>& holder = joint->connectedBody) {
        // The part takes on the motion of the body it hangs on, including what rotation adds at
        // its centre of mass, so it doesn't start at rest on a moving car.
        Rigid()->SetVelocity(holder->PointVelocity(Rigid()->WorldCenterOfMass()));
        Rigid()->SetAngularVelocity(holder->AngularVelocity());
    }
    if (const Ref<ParentConstraint> constraint = Get<ParentConstraint>()) {
        // Undoes what Loosen changed and what BreakOff switched off.
        constraint->translationAxes = Vector3::One();
        constraint->followsRotation = true;
        constraint->SetEnabled(true);
    }
    if (IsObjectActive()) StartRoutine(FixInterpolation());
}

// The body forgets where it has been shown.
Routine Torvex_DetachablePart::FixInterpolation() {
    co_await PhysicsStep();
    Rigid()->SetInterpolation(Interpolation::Interpolate);
    co_await PhysicsStep();
    Rigid()->SetInterpolation(Interpolation::None);
}

void Torvex_DetachablePart::RestoreState(float savedStrength, bool savedBroken) {
    if (!IsEnabled()) return;
    const float restored = savedBroken ? 0 : Clamp(savedStrength, 0, orgStrength);
    // Only a repair can lock a loose part again. With a loosePoint of 50, going from 30 to a saved
    // 80 needs one; going from 30 to 40 doesn't.
    const bool isLockedAgain = IsLoose() && restored > static_cast<float>(loosePoint);
    if (!savedBroken && (broken || isLockedAgain)) OnRepair();
    // Set after OnRepair, which puts the strength back to orgStrength. CheckJoint then loosens or
    // breaks the part as the restored value demands.
    strength = restored;
    CheckJoint();
}
