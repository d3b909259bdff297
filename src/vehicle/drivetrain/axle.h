#pragma once

#include "vehicle/core/component.h"

class Torvex_WheelCollider;

inline constexpr float kHandbrakeFrom = 0.2f;  // less of the lever does nothing

// Two wheels side by side: it steers and brakes them, hands them their torque, and keeps the car from leaning.
class Torvex_Axle : public Torvex_Component {
public:
    Ref<Transform> leftWheelModel, rightWheelModel;
    Ref<Torvex_WheelCollider> leftWheelCollider, rightWheelCollider;

    float antirollForce = 500;
    bool isPower = false;
    bool isSteer = false;
    bool isBrake = false;
    bool isHandbrake = false;
    float powerMultiplier = 1;  // negative: the other way round
    float steerMultiplier = 1;
    float brakeMultiplier = 1;
    float handbrakeMultiplier = 1;

    float throttleInput = 0;
    float brakeInput = 0;
    float steerInput = 0;
    float handbrakeInput = 0;
    float steerAngle = 0;  // degrees
    float steerSpeed = 1;
    bool isGrounded = false;      // one of the wheels is
    float maxBrakeTorque = 5000;  // N·m, of both wheels together
    float maxSteerAngle = 40;
    float tractionHelpedSidewaysStiffness = 1;

    float producedMotorTorqueNM_Left = 0;
    float producedMotorTorqueNM_Right = 0;
    float producedBrakeTorqueNM = 0;
    float producedHandbrakeTorqueNM = 0;

    void ReceiveOutput(float left, float right);
    void Reload() override;

    void Update();
    void FixedUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    template <class Use>
    void ForEachWheel(Use use);
    void AntiRoll(Torvex_CarController& car);
    void Output(Torvex_CarController& car);
};

// All axles of a car.
class Torvex_Axles : public Torvex_Component {
public:
    List<Ref<Torvex_Axle>> axles;
    List<Ref<Torvex_Axle>>& Axles();  // those below it, when nobody has listed them

protected:
    bool JoinCar(Torvex_CarController& car) override;
};
