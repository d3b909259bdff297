#pragma once

#include "vehicle/damage_fx/customization/upgrade_component.h"

class Torvex_WheelCollider;

// Fits one of the wheels of Torvex_ChangableWheels in place of the car's own. Their templates are left wheels.
class Torvex_VehicleUpgrade_WheelManager : public Torvex_UpgradeComponent {
public:
    int wheelIndex = -1;  // -1: the car's own
    int defaultWheelIndex = -1;
    List<Ref<SceneObject>> instantiatedWheels;

    Ref<SceneObject> DefaultWheelObj();  // a hidden copy of the car's own wheel
    void UpdateWheel(int index);         // going back to its own is not kept
    void UpdateWheelWithoutSave(int index) { Choose(index); }
    void ChangeWheels(const Ref<SceneObject>& wheel, bool applyRadius);
    void CleanupInstantiatedWheels();

    void Initialize() override;
    void Restore() override;
    void WriteTo(Torvex_CustomizationLoadout& loadout) const override { loadout.wheel = wheelIndex; }

    void OnDestroy() { CleanupInstantiatedWheels(); }

private:
    bool Choose(int index);  // whether a set was fitted
    void Fit(Torvex_WheelCollider& wheel, const Ref<SceneObject>& original, bool applyRadius);

    Ref<SceneObject> defaultWheelObj;
    std::unordered_map<Ref<Torvex_WheelCollider>, float> ownRadii;
};
