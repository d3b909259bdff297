#pragma once

#include "vehicle/core/component.h"
#include "vehicle/core/drivetrain_types.h"
#include "vehicle/core/torque.h"

class Torvex_Axle;

// Splits its share of the gearbox's torque between the two wheels of its axle.
class Torvex_Differential : public Torvex_Component {
public:
    bool overrideDifferential = false;
    DifferentialType differentialType = DifferentialType::Limited;
    float limitedSlipRatio = 80;  // 0 as open, 100 as locked
    float finalDriveRatio = 3.73f;
    float receivedTorqueAsNM = 0;
    float producedTorqueAsNM = 0;
    float leftWheelRPM = 0;  // without their sign
    float rightWheelRPM = 0;
    float wheelSlipRatio = 0;      // how different they are, 0 to 1
    float leftWheelSlipRatio = 0;  // the share that is taken from this side
    float rightWheelSlipRatio = 0;
    float outputLeft = 0;
    float outputRight = 0;
    Ref<Torvex_Axle> connectedAxle;

    void ReceiveOutput(const Torvex_Output& message) { receivedTorqueAsNM = message.NM; }
    void OverrideDifferential(float targetOutputLeft, float targetOutputRight);
    void DisableOverride() { overrideDifferential = false; }
    void Reload() override;

    void FixedUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    void Slip();
    void Send();
};
