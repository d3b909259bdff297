/*
 * Turns the driver's inputs and the torque from the differential into steering, braking and drive
 * at two wheels. Update copies the inputs from the car; FixedUpdate then moves the steering, works
 * out the brake torques, levels the car and hands everything to the wheels, in that order. Motor
 * torque comes from outside through ReceiveOutput and waits in the two produced fields until the
 * next physics step. The list of all axles fills itself from the children when it is empty, and an
 * axle that joins the car adds itself if it isn't there yet.
 */
#include "vehicle/drivetrain/axle.h"

#include "engine/physics/rigid_body.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_Axle) {
    Order(-2);
    FIELD(leftWheelModel).MayBeEmpty();
    FIELD(rightWheelModel).MayBeEmpty();
    FIELD(leftWheelCollider);
    FIELD(rightWheelCollider);
    FIELD(antirollForce);
    FIELD(isPower);
    FIELD(isSteer);
    FIELD(isBrake);
    FIELD(isHandbrake);
    FIELD(powerMultiplier);
    FIELD(steerMultiplier);
    FIELD(brakeMultiplier);
    FIELD(handbrakeMultiplier);
    FIELD(steerSpeed);
    FIELD(maxBrakeTorque);
    FIELD(maxSteerAngle);
}
DESCRIBE(Torvex_Axles) {
    Order(-5);
    FIELD(axles);
}

// --- all axles ---

bool Torvex_Axles::JoinCar(Torvex_CarController& car) {
    car.AxleManager() = this;
    return true;
}

List<Ref<Torvex_Axle>>& Torvex_Axles::Axles() {
    if (axles.empty()) axles = GetAllInChildren<Torvex_Axle>(true);
    return axles;
}

// --- one axle ---

namespace {
// Guards each access to the physical collider, which may be absent or switched off.
bool IsAttached(const Ref<Torvex_WheelCollider>& wheel) {
    return wheel && wheel->WheelCollider() && wheel->WheelCollider()->IsEnabled();
}
}  // namespace

// Skips a missing wheel and passes each side's motor torque as it stands at the call, so scaling
// must come first.
template <class Use>
void Torvex_Axle::ForEachWheel(Use use) {
    if (leftWheelCollider) use(*leftWheelCollider, producedMotorTorqueNM_Left);
    if (rightWheelCollider) use(*rightWheelCollider, producedMotorTorqueNM_Right);
}

bool Torvex_Axle::JoinCar(Torvex_CarController& car) {
    // Without the list of axles there is nothing to join yet, hence false.
    if (!car.AxleManager()) return false;
    List<Ref<Torvex_Axle>>& axles = car.AxleManager()->Axles();
    // Axles() may just have found this axle among the children; a second entry would make it count
    // twice.
    if (!axles.Contains(this)) axles.push_back(this);
    return true;
}

void Torvex_Axle::ReceiveOutput(float left, float right) {
    producedMotorTorqueNM_Left = left;
    producedMotorTorqueNM_Right = right;
}

void Torvex_Axle::Reload() {
    throttleInput = brakeInput = steerInput = handbrakeInput = steerAngle = 0;
    producedMotorTorqueNM_Left = producedMotorTorqueNM_Right = producedBrakeTorqueNM = producedHandbrakeTorqueNM = 0;
    tractionHelpedSidewaysStiffness = 1;
}

void Torvex_Axle::Update() {
    if (!CarController()) return;
    const Torvex_CarController& car = *CarController();
    throttleInput = car.throttleInput_P;
    brakeInput = car.brakeInput_P;
    steerInput = car.steerInput_P;
    handbrakeInput = car.handbrakeInput_P;
    if (leftWheelCollider && rightWheelCollider) {
        auto touches = [](const Ref<Torvex_WheelCollider>& wheel) {
            return IsAttached(wheel) && wheel->WheelCollider()->IsGrounded();
        };
        isGrounded = touches(leftWheelCollider) || touches(rightWheelCollider);
    }
}

void Torvex_Axle::FixedUpdate() {
    if (!CarController()) return;
    Torvex_CarController& car = *CarController();
    // Keeps the wheel's link to its axle right even if the wheels are exchanged while driving.
    ForEachWheel([&](Torvex_WheelCollider& wheel, float) {
        if (wheel.connectedAxle.Get() != this) wheel.connectedAxle = this;
    });
    // At steerSpeed 1 the wheels turn by 150 degrees per second, so going from straight ahead to
    // the full 40 takes about 0.27 s.
    steerAngle = MoveTowards(steerAngle, steerInput * maxSteerAngle, Time::Delta() * steerSpeed * 150);
    producedBrakeTorqueNM = brakeInput * maxBrakeTorque;
    producedHandbrakeTorqueNM = handbrakeInput * maxBrakeTorque;
    AntiRoll(car);
    Output(car);
}

// Acts like a bar between both wheels: the side that hangs out further is pulled down, the side
// pressed in further is lifted by the same amount. Both wheels need a contact and a suspension
// length above 0, which the travel is divided by.
void Torvex_Axle::AntiRoll(Torvex_CarController& car) {
    auto isReady = [](const Ref<Torvex_WheelCollider>& wheel) {
        return IsAttached(wheel) && wheel->wheelHit.collider && wheel->wheelHit.point.LengthSquared() >= 1e-10f &&
               wheel->WheelCollider()->suspensionDistance > 0;
    };
    if (!isReady(leftWheelCollider) || !isReady(rightWheelCollider) || !car.Rigid()) return;
    // How far a wheel hangs out: 0 pushed in, 1 in the air.
    auto travel = [](Torvex_WheelCollider& wheel) {
        const WheelCollider& physical = *wheel.WheelCollider();
        if (!wheel.isGrounded) return 1.f;
        // Depth of the contact below the wheel's origin, less the radius, as a share of the
        // suspension. A contact 0.45 below with radius 0.35 and distance 0.2 gives 0.5.
        return (-wheel.transform->ToLocal(wheel.wheelHit.point).y - physical.radius) / physical.suspensionDistance;
    };
    // With travel 0.7 on the left and 0.3 on the right, 0.4 * 500 = 200 N: down on the left, up on
    // the right.
    const float force = (travel(*leftWheelCollider) - travel(*rightWheelCollider)) * antirollForce;
    // A single NaN or infinite force would spoil the body's position and speed for good.
    if (!std::isfinite(force)) return;
    auto push = [&](Torvex_WheelCollider& wheel, float strength) {
        if (wheel.isGrounded) car.Rigid()->AddForceAtPosition(wheel.transform->Up() * strength, wheel.transform->Position());
    };
    push(*leftWheelCollider, -force);
    push(*rightWheelCollider, force);
}

void Torvex_Axle::Output(Torvex_CarController& car) {
    producedBrakeTorqueNM *= brakeMultiplier;
    producedHandbrakeTorqueNM *= handbrakeMultiplier;
    producedMotorTorqueNM_Left *= powerMultiplier;
    producedMotorTorqueNM_Right *= powerMultiplier;
    const bool parked = car.Gearbox() && car.Gearbox()->IsParked(), pulled = isHandbrake && handbrakeInput >= kHandbrakeFrom;
    // Set after the multipliers, so a parked car gets the full brake torque whatever the pedal or
    // brakeMultiplier say. The handbrake follows only when it is also pulled.
    if (parked && isBrake) producedBrakeTorqueNM = maxBrakeTorque;
    if (parked && pulled) producedHandbrakeTorqueNM = maxBrakeTorque;
    ForEachWheel([&](Torvex_WheelCollider& wheel, float motorTorque) {
        if (isPower) wheel.AddMotorTorque(motorTorque);
        if (isSteer) wheel.ApplySteering(steerMultiplier * steerAngle);
        // The torque is meant for both wheels, so each gets half: 2500 of the default 5000 N·m at
        // full braking.
        if (isBrake) wheel.AddBrakeTorque(producedBrakeTorqueNM / 2);
        if (pulled) wheel.AddHandbrakeTorque(producedHandbrakeTorqueNM / 2);
    });
}
