#pragma once

#include "cars/spawning/car_component_controller.h"

class RigidBody;

// Rolls and steers the wheel models of a car that is not simulated, by how it has moved since the last frame.
class OpponentWheelAnimator : public Component, public ICarComponent {
public:
    Ref<RigidBody> targetRigidbody;                                                 // found above it
    Ref<Transform> frontLeftWheel, frontRightWheel, rearLeftWheel, rearRightWheel;  // any may be missing
    float wheelRadius = 0.34f;                                                      // m
    Vector3 localSpinAxis = Vector3::Right(), localSteerAxis = Vector3::Up();
    bool invertSpin = false, invertSteer = false;
    bool steerFrontWheels = true;
    float maxSteerAngle = 24;     // degrees
    float steerSensitivity = 4;   // share of that for each metre sideways in a metre forwards
    float steerSmoothSpeed = 10;  // per second

    void ResetWheelVisuals();

    bool IsRaceSceneOnly() const override { return true; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>&, bool) override {}
    void OnEnableInit() override {}
    void OnDisableInit() override {}

    void OnEnable();
    void LateUpdate();

private:
    struct Wheel {
        Ref<Transform> model;
        bool steers;
        Quaternion baseRotation;
    };
    const Transform& Reference() const;
    void ApplyWheels() const;

    std::vector<Wheel> wheels;
    Vector3 lastPosition;
    float spin = 0, currentSteerAngle = 0;  // degrees
};
