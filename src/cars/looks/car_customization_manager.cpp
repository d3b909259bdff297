/*
 * Puts a car's apply managers to work and tells at most once per reset that the looks are on.
 * Awake gathers the slots that are filled, and OnEnable starts a reset, in which each manager with
 * a group in the car's definition is initialised and told to show its saved option. Managers
 * answer through ReportLoaded, at once or frames later. The last answer or the timeout, whichever
 * comes first, sends CustomizationApplied.
 */
#include "cars/looks/car_customization_manager.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/lettering_managers.h"
#include "cars/spawning/car_database_holder.h"
#include "engine/objects/scene_object.h"
#include "foundation/events/car_system.h"

using Customizer = CarCustomizationManager;

namespace {

// Ties a slot to its described name and its type, so that DESCRIBE and Awake work from the same
// table.
struct ManagerOfType {
    const char* name;
    Customizer::Manager Customizer::*field;
    CustomizationType type;
};
// In the order in which they are applied.
constexpr ManagerOfType kManagers[] = {
    {"bodyColor", &Customizer::bodyColor, CustomizationType::BodyColor},
    {"caliperColor", &Customizer::caliperColor, CustomizationType::Caliper},
    {"camberManager", &Customizer::camberManager, CustomizationType::Camber},
    {"rimManager", &Customizer::rimManager, CustomizationType::Rim},
    {"windowColor", &Customizer::windowColor, CustomizationType::Window},
    {"spoiler", &Customizer::spoiler, CustomizationType::Spoiler},
    {"decalManager", &Customizer::decalManager, CustomizationType::Decal},
    {"rimColor", &Customizer::rimColor, CustomizationType::RimColor},
    {"smokeColor", &Customizer::smokeColor, CustomizationType::SmokeColor},
    {"licensePlateBackground", &Customizer::licensePlateBackground, CustomizationType::LicensePlateBackground},
    {"licensePlateText", &Customizer::licensePlateText, CustomizationType::LicensePlateText},
    {"licensePlateTextColor", &Customizer::licensePlateTextColor, CustomizationType::LicensePlateTextColor}};

}  // namespace

DESCRIBE(CarCustomizationManager) {
    Order(460);
    for (const ManagerOfType& manager : kManagers) Field(manager.name, manager.field).MayBeEmpty();
}

void Customizer::Awake() {
    for (const auto& [name, field, type] : kManagers) {
        const Manager& manager = this->*field;
        if (!manager) continue;
        manager->customizationType = type;
        manager->carCustomizationManager = this;
        allCustomizationApplyManagersList.push_back(manager);
    }
}

void Customizer::OnEnable() {
    // Comes first because it initialises the managers on the first enabling; those without a group
    // stay uninitialised and are skipped below.
    ResetToSavedCustomizations();
    for (const Manager& manager : allCustomizationApplyManagersList)
        if (manager->isInited) manager->OnEnableInit();
}

void Customizer::OnDisable() {
    applyWatchdog.Stop();
    for (const Manager& manager : allCustomizationApplyManagersList)
        if (manager->isInited) manager->OnDisableInit();
}

Customizer::Manager Customizer::GetCustomizationApplyManager(CustomizationType type) const {
    for (const Manager& manager : allCustomizationApplyManagersList)
        if (manager->customizationType == type) return manager;
    return {};
}

List<Ref<MeshRenderer>> Customizer::OnGetDecalMeshRenderer() const {
    return decalManager.As<SetDecalToMaterialCustomizationApplyManager>()->meshRenderers;
}

void Customizer::ResetToSavedCustomizations() {
    const auto& groups = Get<CarDatabaseHolder>()->CarDatabaseSO->customizationGroupDict;
    const List<Manager>& managers = allCustomizationApplyManagersList;
    // Those without a group have nothing to do.
    const auto isIdle = [&](const Manager& manager) { return !groups.Contains(manager->customizationType); };
    // Managers without a group count as loaded from the start, since this reset does not start
    // them. With twelve managers, two of them without a group, the count starts at 2 and the tenth
    // distinct report completes it.
    customizationLoadedCount = static_cast<int>(std::ranges::count_if(managers, isIdle));
    loadedSinceReset.clear();
    appliedSinceReset = false;
    applyWatchdog.Stop();
    if (customizationLoadedCount == managers.Count()) return ReportApplied();

    // Started before the managers, because some report within the loop below; the last report can
    // then stop it.
    if (IsActiveAndEnabled()) applyWatchdog = StartRoutine(Watchdog());
    for (const Manager& manager : managers) {
        if (isIdle(manager)) continue;
        // Only the first call binds the group. Later resets read the saved id from that same group
        // object.
        manager->DealWithFirstInit(transform, groups.At(manager->customizationType));
        // An option given to a companion earlier in the table stands, while a later companion is
        // reset to its own saved option when the loop reaches it.
        manager->ResetToSavedCustomization();
    }
}

void Customizer::ReportLoaded(const Manager& manager) {
    // A manager reports after every change, also when its dependency has changed; only its first
    // report since the reset may count.
    if (loadedSinceReset.Contains(manager)) return;
    loadedSinceReset.push_back(manager);
    if (++customizationLoadedCount < allCustomizationApplyManagersList.Count()) return;
    applyWatchdog.Stop();
    ReportApplied();
}

Routine Customizer::Watchdog() {
    // Running out of time cancels no manager; a late one still finishes its change.
    co_await RealSeconds(ApplyTimeoutSeconds);
    ReportApplied();
}

void Customizer::ReportApplied() {
    // If the watchdog fires with 11 of 12 loaded, the twelfth report completes the count but sends
    // no second event.
    if (!std::exchange(appliedSinceReset, true)) Quenbrel::CarSystem::EventManager::CustomizationApplied(transform);
}
