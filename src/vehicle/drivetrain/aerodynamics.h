#pragma once

#include "vehicle/core/component.h"

class RigidBody;

enum class InertiaTensorMode { Multiplier, AbsoluteOverride };

// Where a car's mass sits and how it turns, what the air does to it, and what puts it back on its wheels.
class Torvex_AeroDynamics : public Torvex_Component {
public:
    Ref<Transform> com;  // the point of the centre of mass: the child "COM"

    float downForce = 10;  // coefficients
    float airResistance = 10;
    float wheelResistance = 10;
    bool ignoreRigidbodyDragOnAccelerate = false;  // the body's damping falls as the throttle opens
    bool dynamicCOM = false;                       // the centre of mass follows its point in every step

    bool overrideInertiaTensor = false;
    InertiaTensorMode inertiaTensorMode = InertiaTensorMode::Multiplier;
    Vector3 inertiaTensorScale = Vector3::One();        // of the automatic tensor, by axis
    Vector3 inertiaTensorAbsolute = {2000, 2030, 400};  // kg·m²
    Vector3 lastAutoInertiaTensor = Vector3::One();
    Vector3 lastAppliedInertiaTensor = Vector3::One();
    static constexpr float MinInertiaComponent = 0.0001f;

    bool autoReset = true;  // a car that lies on its side or roof is turned over
    float autoResetTime = 3;
    float autoResetTimer = 0;
    float defaultDrag = -1;  // the body's own damping; below 0 while it isn't known

    const Ref<Transform>& COM();  // made where it is missing
    void SetCOM(const Ref<Transform>& point) { com = point; }
    void RecalculateCOM();  // from what is seen of the car
    void SetCOMOffset(Vector3 offset);
    void RecomputeInertia();
    static Vector3 ClampInertia(Vector3 tensor);
    void CheckUpsideDown();

    void Start();
    void FixedUpdate();

protected:
    void Reload() override { autoResetTimer = 0; }
    bool JoinCar(Torvex_CarController& car) override;

private:
    void ApplyCenterOfMass(RigidBody& body);
};
