/*
 * Multiplies the torque it has received by the final drive and divides it between the two wheels
 * of one axle according to their speeds. Each physics step compares the wheels, derives both
 * shares and hands the result to the axle, which passes it on in its own step. What one side loses
 * the other gains, so the sum stays the same.
 */
#include "vehicle/drivetrain/differential.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_Differential) {
    Order(-4);
    FIELD(differentialType);
    FIELD(limitedSlipRatio);
    FIELD(finalDriveRatio);
    FIELD(connectedAxle);
    Operation("ReceiveOutput", &Torvex_Differential::ReceiveOutput);
}

// A car may have several differentials, so it gathers them in a list instead of keeping one
// reference.
bool Torvex_Differential::JoinCar(Torvex_CarController& car) {
    car.UpdateDifferentials();
    return true;
}

void Torvex_Differential::Reload() {
    receivedTorqueAsNM = producedTorqueAsNM = leftWheelRPM = rightWheelRPM = 0;
    wheelSlipRatio = leftWheelSlipRatio = rightWheelSlipRatio = outputLeft = outputRight = 0;
    if (connectedAxle) connectedAxle->ReceiveOutput(0, 0);  // it would go on driving with the last torque
}

void Torvex_Differential::OverrideDifferential(float targetOutputLeft, float targetOutputRight) {
    overrideDifferential = true;
    outputLeft = targetOutputLeft;
    outputRight = targetOutputRight;
    Send();
}

void Torvex_Differential::FixedUpdate() {
    if (!connectedAxle) return;
    if (!overrideDifferential) Slip();
    const float torque = receivedTorqueAsNM * finalDriveRatio;
    outputLeft = torque * (0.5f - leftWheelSlipRatio);
    outputRight = torque * (0.5f - rightWheelSlipRatio);
    Send();
}

void Torvex_Differential::Slip() {
    auto rpmOf = [](const Ref<Torvex_WheelCollider>& wheel) {
        // A wheel that is missing or switched off counts as standing still.
        return wheel && wheel->IsActiveAndEnabled() && wheel->WheelCollider() ? std::abs(wheel->WheelCollider()->Rpm()) : 0;
    };
    leftWheelRPM = rpmOf(connectedAxle->leftWheelCollider);
    rightWheelRPM = rpmOf(connectedAxle->rightWheelCollider);
    const float difference = leftWheelRPM - rightWheelRPM, sum = leftWheelRPM + rightWheelRPM;
    // At 300 and 100 rpm this is 200 / 400 = 0.5. With both wheels at rest it stays 0 instead of
    // dividing by 0.
    wheelSlipRatio = sum > 0 ? Clamp01(std::abs(difference) / sum) : 0;

    // The faster wheel gets less.
    float taken = 0;
    if (differentialType == DifferentialType::Open) taken = wheelSlipRatio;
    // At 80% a ratio of 0.5 takes only 0.1: of 1000 N·m the faster wheel gets 400 and the slower
    // 600. Types other than these two take nothing and split evenly.
    if (differentialType == DifferentialType::Limited) taken = wheelSlipRatio * (1 - limitedSlipRatio / 100);
    if (Approximately(difference, 0)) taken = 0;
    leftWheelSlipRatio = difference > 0 ? taken : -taken;
    rightWheelSlipRatio = -leftWheelSlipRatio;
}

void Torvex_Differential::Send() {
    producedTorqueAsNM = outputLeft + outputRight;
    if (!connectedAxle) return;
    // The axle gives motor torque to its wheels only with this flag, so being connected makes it a
    // driven one.
    connectedAxle->isPower = true;
    connectedAxle->ReceiveOutput(outputLeft, outputRight);
}
