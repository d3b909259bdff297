/*
 * Registers a loadout's fields under their names, tells a real colour from the mark for no paint,
 * and lets a manager enter its choice. UpdateLoadout leaves the writing to the manager's own
 * WriteTo, so nothing here depends on the kind of manager.
 */
#include "vehicle/damage_fx/customization/loadout.h"

#include "vehicle/damage_fx/customization/upgrade_component.h"

DESCRIBE(Torvex_CustomizationData) {
    FIELD(initialized);
    FIELD(suspensionDistanceFront);
    FIELD(suspensionDistanceRear);
    FIELD(suspensionSpringForceFront);
    FIELD(suspensionSpringForceRear);
    FIELD(suspensionDamperFront);
    FIELD(suspensionDamperRear);
    FIELD(suspensionTargetFront);
    FIELD(suspensionTargetRear);
    FIELD(cambersFront);
    FIELD(cambersRear);
    FIELD(gearShiftingThreshold);
    FIELD(clutchThreshold);
    FIELD(counterSteering);
    FIELD(steeringLimiter);
    FIELD(ABS);
    FIELD(ESP);
    FIELD(TCS);
    FIELD(SH);
    FIELD(NOS);
    FIELD(revLimiter);
    FIELD(automaticTransmission);
    FIELD(headlightColor);
    FIELD(wheelSmokeColor);
}

DESCRIBE(Torvex_CustomizationLoadout) {
    FIELD(paint);
    FIELD(spoiler);
    FIELD(siren);
    FIELD(wheel);
    FIELD(engineLevel);
    FIELD(handlingLevel);
    FIELD(brakeLevel);
    FIELD(speedLevel);
    FIELD(decalIndexFront);
    FIELD(decalIndexBack);
    FIELD(decalIndexLeft);
    FIELD(decalIndexRight);
    FIELD(neonIndex);
    FIELD(customizationData);
}

bool Torvex_CustomizationLoadout::IsPaint(Color color) {
    // The squared distance over all four channels decides, so a rounding error below about 1e-5
    // still counts as no paint. Opaque white, {1, 1, 1, 1}, is 1 away in alpha and therefore a
    // paint.
    const Color away = color + kNoPaint * -1;
    return away.r * away.r + away.g * away.g + away.b * away.b + away.a * away.a >= 1e-10f;
}

void Torvex_CustomizationLoadout::UpdateLoadout(const Torvex_UpgradeComponent& manager) { manager.WriteTo(*this); }
