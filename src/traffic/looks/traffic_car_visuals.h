#pragma once

#include "engine/objects/scene_object.h"

class TrafficCar;

// Steers a traffic car's front wheels and spins all four.
class TrafficCarVisuals : public Component {
public:
    Ref<TrafficCar> trafficCar;  // none: that of its object
    Ref<Transform> frontLeftPivot, frontRightPivot;
    Ref<Transform> frontLeftWheel, frontRightWheel, rearLeftWheel, rearRightWheel;
    float wheelRadius = 0.35f;  // m
    float maxSteerAngle = 30;   // degrees

    void Awake();
    void Update();

private:
    void UpdateSteering();
    void UpdateWheelSpin();

    float wheelSpinAngle = 0;  // degrees
};
