/*
 * Ties a camera mount's joint to the car's rigid body and sets how the mount's own body is
 * smoothed. The smoothing is changed in routines that wait for physics steps, and these start only
 * where a rigid body exists. The exterior mounts merely register themselves among the car's
 * add-ons.
 */
#include "vehicle/damage_fx/cameras/camera_mounts.h"

#include "engine/core/log.h"
#include "engine/physics/configurable_joint.h"
#include "vehicle/core/addon.h"

DESCRIBE(Torvex_HoodCamera) {}
DESCRIBE(Torvex_WheelCamera) {}
DESCRIBE(Torvex_Exterior_Cameras) {}

void Torvex_HoodCamera::CheckJoint() {
    const Ref<ConfigurableJoint> joint = Get<ConfigurableJoint>();
    if (!joint || joint->connectedBody) return;
    if (CarController()) {
        joint->connectedBody = CarController()->Rigid();
        return;
    }
    LogError("Hood camera on " + transform->Root()->object->name +
             " has a ConfigurableJoint with no connected body. Removing joint and rigidbody.");
    // Without a car the joint has nothing to hang on, so it goes first and then the body it acted
    // on.
    Destroy(joint);
    if (const Ref<RigidBody> body = Get<RigidBody>()) Destroy(body);
}

void Torvex_HoodCamera::Reset() {
    const Ref<ConfigurableJoint> joint = Get<ConfigurableJoint>();
    if (!joint || !CarController()) return;
    joint->connectedBody = CarController()->Rigid();
    joint->movesConnectedBody = false;
}

void Torvex_HoodCamera::FixShake() {
    if (Get<RigidBody>()) StartRoutine(FixShakeDelayed());
}
Routine Torvex_HoodCamera::FixShakeDelayed() {
    co_await PhysicsStep();
    if (const Ref<RigidBody> body = Get<RigidBody>()) body->SetInterpolation(Interpolation::None);
}

void Torvex_WheelCamera::FixShake() {
    if (Get<RigidBody>()) StartRoutine(FixShakeDelayed());
}
Routine Torvex_WheelCamera::FixShakeDelayed() {
    for (const Interpolation mode : {Interpolation::None, Interpolation::Interpolate}) {
        co_await PhysicsStep();
        // Off after one step, on again after the next. The body is fetched anew each time, as it
        // may be gone after the wait.
        if (const Ref<RigidBody> body = Get<RigidBody>()) body->SetInterpolation(mode);
    }
}

bool Torvex_Exterior_Cameras::JoinCar(Torvex_CarController& car) {
    return JoinAddons(car, &Torvex_OtherAddons::ExteriorCameras, this);
}
