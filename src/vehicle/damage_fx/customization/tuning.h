#pragma once

#include "vehicle/damage_fx/customization/upgrade_component.h"

// Sets up suspension and camber, and the colours of headlights and tyre smoke. Units are those of Torvex_CustomizationData.
// Every setting is kept.
class Torvex_VehicleUpgrade_CustomizationManager : public Torvex_UpgradeComponent {
public:
    Torvex_CustomizationData customizationData;
    Torvex_CustomizationData customizationDataDefault;  // as the car came

    void SetHeadlightsColor(Color color);
    void SetSmokeColor(Color color);
    void SetFrontCambers(float degrees);
    void SetRearCambers(float degrees);
    void SetFrontSuspensionsTargetPos(float target);
    void SetRearSuspensionsTargetPos(float target);
    void SetAllSuspensionsTargetPos(float target);
    void SetFrontSuspensionsDistances(float distance);
    void SetRearSuspensionsDistances(float distance);
    void SetFrontSuspensionsSpringForce(float force);
    void SetRearSuspensionsSpringForce(float force);
    void SetFrontSuspensionsSpringDamper(float damper);
    void SetRearSuspensionsSpringDamper(float damper);
    void Repair();

    void Initialize() override;  // at the end of the frame, when the car's lamps and particles are there
    void Restore() override;
    void WriteTo(Torvex_CustomizationLoadout& loadout) const override { loadout.customizationData = customizationData; }

private:
    Routine InitializeLater();
    void Capture(Torvex_CustomizationData& into);  // from the car, unless it is initialized
    void Apply(Torvex_CustomizationData data);
    void Set(float Torvex_CustomizationData::*member, float value);
};
