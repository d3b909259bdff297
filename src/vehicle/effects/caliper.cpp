/*
 * Hangs the caliper under a pivot of its own below the wheel collider, and after each frame's
 * updates sets that pivot from the wheel model's position and the collider's angles.
 */
#include "vehicle/effects/caliper.h"

#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_Caliper) { FIELD(wheelCollider); }

void Torvex_Caliper::Awake() {
    if (!wheelCollider) {
        LogError("WheelCollider is not selected for this caliper named " + object->name);
        return SetEnabled(false);
    }
    newPivot = SceneObject::Make("Pivot_" + object->name, wheelCollider->transform)->transform;
    transform->SetParent(newPivot.Get());
}

void Torvex_Caliper::LateUpdate() {
    if (!wheelCollider || !wheelCollider->wheelModel || !wheelCollider->WheelCollider()) return;
    const WheelCollider& physical = *wheelCollider->WheelCollider();
    const float side = Sign(wheelCollider->transform->LocalPosition().x);
    newPivot->SetPosition(wheelCollider->wheelModel->Position());
    // Up is the collider's own axis here; a suspension distance of 0.2 lifts the pivot by 0.1.
    newPivot->SetLocalPosition(newPivot->LocalPosition() + Vector3::Up() * (physical.suspensionDistance / 2));
    newPivot->SetLocalAngles({side * wheelCollider->caster, physical.steerAngle, side * wheelCollider->camber});
}
