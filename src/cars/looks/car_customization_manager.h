#pragma once

#include "engine/objects/component.h"
#include "foundation/types/cars.h"

class CustomizationApplyManager_Base;
class MeshRenderer;

// Dresses a car object in the saved looks of its definition whenever it is enabled, and then tells the hub's
// CustomizationApplied.
class CarCustomizationManager : public Component {
public:
    using Manager = Ref<CustomizationApplyManager_Base>;
    static constexpr float ApplyTimeoutSeconds = 15;  // of real time; then it tells whatever is still missing

    // A car may lack any of them.
    Manager bodyColor, caliperColor, windowColor, decalManager, camberManager, rimManager, spoiler, rimColor, smokeColor;
    Manager licensePlateBackground, licensePlateText, licensePlateTextColor;

    const List<Manager>& AllCustomizationApplyManagersList() const { return allCustomizationApplyManagersList; }
    Manager GetCustomizationApplyManager(CustomizationType type) const;
    List<Ref<MeshRenderer>> OnGetDecalMeshRenderer() const;

    void ResetToSavedCustomizations();
    void ReportLoaded(const Manager& manager);
    int CustomizationLoadedCount() const { return customizationLoadedCount; }
    bool IsCustomizationApplied() const { return appliedSinceReset; }

    void Awake();
    void OnEnable();
    void OnDisable();

private:
    Routine Watchdog();
    void ReportApplied();

    List<Manager> allCustomizationApplyManagersList;
    List<Manager> loadedSinceReset;
    int customizationLoadedCount = 0;
    bool appliedSinceReset = false;
    RunningRoutine applyWatchdog;
};
