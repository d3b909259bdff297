/*
 * Measures where a car's axles, ground and centre of mass lie in the car's own space, and moves
 * the centre to a wanted front share and height. Placement needs an inactive car and leaves a
 * component behind that remembers the old centre. On Start, and again through RefreshInertia, that
 * component has the inertia worked out about the old centre and writes it back beside the new one.
 */
#include "vehicle_bridge/physics/center_of_mass.h"

#include "engine/physics/rigid_body.h"
#include "engine/text/format.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle_bridge/physics/drivetrain.h"

DESCRIBE(CarCenterOfMass) {
    FIELD(inertiaCenterOfMass);
    FIELD(movesInertia);
}

namespace {

// Where a wheel at rest touches the ground, in the car's space.
Vector3 MeasureWheel(const Transform& car, const WheelCollider& wheel) {
    // How far the spring's rest position lies below the wheel's centre: a distance of 0.2 and a
    // target of 0.5 give 0.1.
    const float drop = wheel.suspensionDistance * wheel.suspensionSpring.targetPosition;
    return car.ToLocal(wheel.transform->ToWorld(wheel.center) - wheel.transform->Up() * drop) - Vector3::Up() * wheel.radius;
}

Vector3 MeasureAxle(const Transform& car, const Torvex_Axle& axle) {
    const Vector3 left = MeasureWheel(car, *axle.leftWheelCollider->WheelCollider());
    return (left + MeasureWheel(car, *axle.rightWheelCollider->WheelCollider())) / 2;
}

}  // namespace

CarCenterOfMass::Geometry CarCenterOfMass::Measure(const SceneObject& car) {
    const TorvexDrivetrain& drivetrain = *car.GetInChildren<TorvexDrivetrain>(true);
    const Vector3 front = MeasureAxle(*car.transform, *drivetrain.FrontAxle());
    const Vector3 rear = MeasureAxle(*car.transform, *drivetrain.RearAxle());
    return {.FrontAxleZ = front.z,
            .RearAxleZ = rear.z,
            .GroundY = (front.y + rear.y) / 2,
            .TrackCenterX = (front.x + rear.x) / 2,
            .CenterOfMass = car.transform->ToLocal(car.GetInChildren<Torvex_AeroDynamics>(true)->COM()->Position())};
}

void CarCenterOfMass::PlaceBeforeActivation(SceneObject& car, float frontShare, float heightM, bool movesInertia) {
    if (car.IsActive()) throw std::logic_error("[CarCenterOfMass] " + car.name + " aktif; COM Torvex Start'tan önce yazılmalı.");
    if (frontShare < 0 || frontShare >= 1 || heightM < 0)
        throw std::out_of_range(
            Format("[CarCenterOfMass] {0}: geçersiz COM (ön pay {1}, yükseklik {2}).", car.name, frontShare, heightM));

    // Measured before anything moves, since the old centre fills in for a share or height of 0 and
    // is what the keeper stores.
    const Geometry before = Measure(car);
    // The share counts forward from the rear axle: with the rear at -1.3, a wheelbase of 2.6 and a
    // share of 0.55, z becomes 0.13.
    const Vector3 center{before.TrackCenterX, heightM > 0 ? before.GroundY + heightM : before.CenterOfMass.y,
                         frontShare > 0 ? before.RearAxleZ + before.Wheelbase() * frontShare : before.CenterOfMass.z};
    car.GetInChildren<Torvex_AeroDynamics>(true)->COM()->SetPosition(car.transform->ToWorld(center));

    const Ref<CarCenterOfMass> keeper = car.Add<CarCenterOfMass>();
    keeper->inertiaCenterOfMass = before.CenterOfMass;
    keeper->movesInertia = movesInertia;
}

void CarCenterOfMass::RefreshInertia(const SceneObject& car) {
    car.GetInChildren<Torvex_AeroDynamics>(true)->RecomputeInertia();
    if (const Ref<CarCenterOfMass> keeper = car.Get<CarCenterOfMass>()) keeper->FreezeInertia();
}

void CarCenterOfMass::FreezeInertia() {
    if (movesInertia) return;
    RigidBody& body = *Get<RigidBody>();
    // The old centre is only lent to the body while the inertia is recomputed. Tensor and rotation
    // are read before the present centre returns and written after it, so putting it back cannot
    // alter the result.
    const Vector3 center = body.CenterOfMass();
    body.SetCenterOfMass(inertiaCenterOfMass);
    GetInChildren<Torvex_AeroDynamics>(true)->RecomputeInertia();
    const Vector3 tensor = body.InertiaTensor();
    const Quaternion axes = body.InertiaTensorRotation();
    body.SetCenterOfMass(center);
    body.SetInertiaTensor(tensor);
    body.SetInertiaTensorRotation(axes);
}
