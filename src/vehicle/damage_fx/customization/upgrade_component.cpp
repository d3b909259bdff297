/*
 * Looks the customizer up afresh on each call, so a manager holds no pointer to it that could go
 * stale.
 */
#include "vehicle/damage_fx/customization/upgrade_component.h"

#include "engine/core/log.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/damage_fx/customization/customizer.h"

Torvex_Customizer* Torvex_UpgradeComponent::Customizer() {
    const Ref<Torvex_CarController>& car = CarController();
    if (car && car->Customizer()) return car->Customizer().Get();
    // Without a car the name comes from the topmost object above this one.
    LogError("Customizer component couldn't found on the " + (car ? car->object : transform->Root()->object)->name + "!");
    return nullptr;
}

Torvex_CustomizationLoadout* Torvex_UpgradeComponent::Loadout() {
    Torvex_Customizer* customizer = Customizer();
    return customizer ? &customizer->GetLoadout() : nullptr;
}

Torvex_CustomizationLoadout Torvex_UpgradeComponent::Chosen() {
    const Torvex_CustomizationLoadout* loadout = Loadout();
    // Returns a copy, which later changes to the loadout do not touch.
    return loadout ? *loadout : Torvex_CustomizationLoadout();
}

void Torvex_UpgradeComponent::Save() {
    if (Torvex_Customizer* customizer = Customizer()) customizer->Save();
}

void Torvex_UpgradeComponent::Load() {
    if (Torvex_Customizer* customizer = Customizer()) customizer->Load();
}

void Torvex_UpgradeComponent::Refresh(const Torvex_UpgradeComponent& component) {
    if (Torvex_CustomizationLoadout* loadout = Loadout()) loadout->UpdateLoadout(component);
}

void Torvex_UpgradeComponent::Keep() {
    Torvex_Customizer* customizer = Customizer();
    // Tested here first so that a missing customizer is logged once, not again by Refresh.
    if (!customizer) return;
    // Comes before Save, so that what is saved includes the present choice.
    Refresh(*this);
    if (customizer->autoSave) Save();
}
