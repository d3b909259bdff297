#pragma once

#include "engine/math/numbers.h"

enum class SteeringHandState { Holding, Releasing, Traveling, Hovering, Landing, Shifting };
enum class CrossPath { None, Over, Under };  // how a hand passes the other one

// What one hand does at the steering wheel. Its angles are degrees in the wheel's plane.
class SteeringHand {
public:
    SteeringHandState State = SteeringHandState::Holding;
    float Home = 0;        // of its usual grip
    float UpSign = 1;      // the way along the rim that leads up from there
    float Phi = 0;         // where it is, seen from the car
    float Alpha = 0;       // the point that it holds, which turns with the wheel: Phi + the wheel's angle
    float FingerOpen = 0;  // 0 to 1
    float Roll = 0;        // about the rim
    CrossPath Path = CrossPath::None;
    float PathBump = 0;                         // 0 to 1: how far it gives way to the other hand
    float OffsetToward = 0, OffsetOutward = 0;  // m off the rim: towards the driver, and away from the hub

    bool Holding() const { return State == SteeringHandState::Holding; }
    bool OverSide() const { return overSide; }  // it has come over the other arm, and stays on top
    void SetOverSide(bool value) { overSide = value; }

    void Configure(float home, float upSign);
    void AttachAtHome(float wheelAngle);
    // Degrees up from its home: a hand goes a third of the rim down, and two thirds up and over the top.
    float TravelUp(float angle) const { return Repeat((angle - Home) * UpSign + 120, 360) - 120; }

    // The hands are crossed when their order, counted from the wheel's bottom, is not that of their homes.
    void SetupOrder(float bottomAngle, float otherHome);
    float FromBottom(float angle) const { return Repeat(angle - bottom, 360); }
    bool IsCrossed(float angle, float otherAngle) const { return OrderOf(angle, otherAngle) != homeOrder; }

private:
    float OrderOf(float angle, float otherAngle) const { return Sign(FromBottom(angle) - FromBottom(otherAngle)); }

    float bottom = 0, homeOrder = 0;
    bool overSide = false;
};

// The tuning of a driver's arms.
struct SteeringHandSettings {
    float wheelMaxSpeed = 720;       // degrees a second
    float wheelAcceleration = 6000;  // degrees a second, each second
    float wheelResponse = 12;        // speed for each degree by which the wheel lags

    // For what is out of reach
    float shoulderReach = 0.06f;  // m that the collarbone makes up
    float maxShoulderAngle = 12;  // degrees
    float maxStretch = 0.08f;     // m that the arm grows

    // Crossing, in m
    float crossOverLift = 0.1f, crossOverTowardDriver = 0.08f;
    float crossUnderTowardDriver = 0.12f, crossUnderInward = 0.05f;
    float crossElbowUp = 0.12f;   // of the arm on top
    float armClearance = 0.09f;   // between the forearms
    float crossElbowMax = 0.35f;  // that each elbow gives way for it

    float pullDownSpin = 0.5f;  // share of its travel by which a hand turns below its home
    float tubeRadius = 0.015f;  // m; half the rim's thickness
    float rollLimit = 45;       // degrees about the rim
    float rollSmoothing = 20;   // a second
    float wristLimit = 40;      // degrees between forearm and hand
};
