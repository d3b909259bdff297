// What has been chosen for a simulated car. It is saved as it stands here: by these names and in this order.
#pragma once

#include "engine/math/shapes.h"

class Torvex_UpgradeComponent;

// Suspension, driving aids and colours.
struct Torvex_CustomizationData {
    bool initialized = false;                                                     // taken from the car, or chosen
    float suspensionDistanceFront = 0.2f, suspensionDistanceRear = 0.2f;          // m
    float suspensionSpringForceFront = 55000, suspensionSpringForceRear = 55000;  // N/m
    float suspensionDamperFront = 3500, suspensionDamperRear = 3500;              // N·s/m
    float suspensionTargetFront = 0.5f, suspensionTargetRear = 0.5f;              // at rest: 0 pushed out, 1 pushed in
    float cambersFront = 0, cambersRear = 0;                                      // degrees
    float gearShiftingThreshold = 0.8f;
    float clutchThreshold = 0.1f;
    bool counterSteering = true, steeringLimiter = true;
    bool ABS = false, ESP = false, TCS = false, SH = false, NOS = false, revLimiter = false, automaticTransmission = false;
    Color headlightColor, wheelSmokeColor;

    bool operator==(const Torvex_CustomizationData&) const = default;
};

// Indices count in the lists of the car's managers; -1: none, or the car's own.
struct Torvex_CustomizationLoadout {
    static constexpr Color kNoPaint = {1, 1, 1, 0};
    static bool IsPaint(Color color);  // anything but kNoPaint

    Color paint = kNoPaint;
    int spoiler = -1;
    int siren = -1;
    int wheel = -1;
    int engineLevel = 0, handlingLevel = 0, brakeLevel = 0, speedLevel = 0;
    int decalIndexFront = -1, decalIndexBack = -1, decalIndexLeft = -1, decalIndexRight = -1;
    int neonIndex = -1;
    Torvex_CustomizationData customizationData;

    void UpdateLoadout(const Torvex_UpgradeComponent& manager);  // takes over what it has chosen
    bool operator==(const Torvex_CustomizationLoadout&) const = default;
};
