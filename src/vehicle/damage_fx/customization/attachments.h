// Spoilers and sirens. A car carries all that it can have, and shows the chosen one; -1 chooses none.
#pragma once

#include "vehicle/damage_fx/customization/upgrade_component.h"

class Renderer;

class Torvex_VehicleUpgrade_Spoiler : public Torvex_Component {
public:
    Ref<Renderer> bodyRenderer;
    int index = -1;  // of the material that takes the body's paint; -1: none does
    std::string id = "_BaseColor";

    void UpdatePaint(Color color);
};

class Torvex_VehicleUpgrade_SpoilerManager : public Torvex_UpgradeComponent {
public:
    List<Ref<Torvex_VehicleUpgrade_Spoiler>> spoilers;
    int spoilerIndex = -1;
    bool paintSpoilers = true;  // nobody reads it; each spoiler's index decides

    void GetAllSpoilers() { spoilers = GetAllInChildren<Torvex_VehicleUpgrade_Spoiler>(true); }
    void Upgrade(int index);  // taking it off is not kept
    void UpgradeWithoutSave(int index);
    void Paint(Color color);
    void DisableAll();
    void EnableAll();

    void Initialize() override;
    void Restore() override;
    void WriteTo(Torvex_CustomizationLoadout& loadout) const override { loadout.spoiler = spoilerIndex; }
};

class Torvex_VehicleUpgrade_Siren : public Torvex_Component {};

class Torvex_VehicleUpgrade_SirenManager : public Torvex_UpgradeComponent {
public:
    List<Ref<Torvex_VehicleUpgrade_Siren>> sirens;
    int sirenIndex = -1;

    void GetAllSirens() { sirens = GetAllInChildren<Torvex_VehicleUpgrade_Siren>(true); }
    void Upgrade(int index);
    void UpgradeWithoutSave(int index);
    void DisableAll();
    void EnableAll();

    void Initialize() override;
    void Restore() override;
    void WriteTo(Torvex_CustomizationLoadout& loadout) const override { loadout.siren = sirenIndex; }
};
