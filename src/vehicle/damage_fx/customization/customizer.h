// The simulation's own customization. The game's cars have none of it: theirs is in cars/looks and cars/upgrades.
#pragma once

#include "vehicle/core/component.h"
#include "vehicle/damage_fx/customization/loadout.h"

class Torvex_VehicleUpgrade_CustomizationManager;
class Torvex_VehicleUpgrade_DecalManager;
class Torvex_VehicleUpgrade_NeonManager;
class Torvex_VehicleUpgrade_PaintManager;
class Torvex_VehicleUpgrade_SirenManager;
class Torvex_VehicleUpgrade_SpoilerManager;
class Torvex_VehicleUpgrade_UpgradeManager;
class Torvex_VehicleUpgrade_WheelManager;

// Holds a car's loadout, keeps it in the preferences, and has the managers on its children put it on the car.
class Torvex_Customizer : public Torvex_Component {
public:
    enum class InitializeMethod { Awake, OnEnable, Start, DelayedWithFixedUpdate };

    std::string saveFileName;    // the key in the preferences
    bool autoInitialize = true;  // nobody reads it; initializeMethod decides
    bool autoLoadLoadout = true;
    bool autoSave = true;  // after each choice
    InitializeMethod initializeMethod = InitializeMethod::Start;
    Torvex_CustomizationLoadout loadout;

    // Each may be missing.
    const Ref<Torvex_VehicleUpgrade_PaintManager>& PaintManager();
    const Ref<Torvex_VehicleUpgrade_WheelManager>& WheelManager();
    const Ref<Torvex_VehicleUpgrade_UpgradeManager>& UpgradeManager();
    const Ref<Torvex_VehicleUpgrade_SpoilerManager>& SpoilerManager();
    const Ref<Torvex_VehicleUpgrade_SirenManager>& SirenManager();
    const Ref<Torvex_VehicleUpgrade_CustomizationManager>& CustomizationManager();
    const Ref<Torvex_VehicleUpgrade_DecalManager>& DecalManager();
    const Ref<Torvex_VehicleUpgrade_NeonManager>& NeonManager();

    using Torvex_Component::Initialize;
    void Initialize();  // puts the loadout on the car
    Torvex_CustomizationLoadout& GetLoadout() { return loadout; }
    void Save();
    void Load();
    void Delete();   // the saved loadout, and all choices on the car
    void Reset();    // while a car is put together: it saves under the car's name
    void HideAll();  // spoilers, sirens, decals and neon
    void ShowAll();

    // Who saves under a key; of several the latest.
    static Ref<Torvex_Customizer> UserOfSaveKey(const std::string& key);
    static void ResetActiveSaveKeys();
    void ReleaseSaveKey();

    void Awake() override;
    void OnEnable() override;
    Routine Start();
    void OnDestroy() { ReleaseSaveKey(); }

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    template <class T>
    const Ref<T>& Manager(Ref<T>& manager);
    List<Torvex_UpgradeComponent*> Managers();
    void TakeSaveKey();

    Ref<Torvex_VehicleUpgrade_PaintManager> paintManager;
    Ref<Torvex_VehicleUpgrade_WheelManager> wheelManager;
    Ref<Torvex_VehicleUpgrade_UpgradeManager> upgradeManager;
    Ref<Torvex_VehicleUpgrade_SpoilerManager> spoilerManager;
    Ref<Torvex_VehicleUpgrade_SirenManager> sirenManager;
    Ref<Torvex_VehicleUpgrade_CustomizationManager> customizationManager;
    Ref<Torvex_VehicleUpgrade_DecalManager> decalManager;
    Ref<Torvex_VehicleUpgrade_NeonManager> neonManager;
};
