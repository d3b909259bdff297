/*
 * Holds a car's loadout, loads and saves it as JSON in Preferences, and has the managers in its
 * children apply it. Awake takes the save key, loads if asked to, and Initialize then runs at the
 * moment that initializeMethod names; loading comes first because the managers apply what has been
 * chosen. A map shared by all customizers records who took each key last.
 */
#include "vehicle/damage_fx/customization/customizer.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/storage/encoding.h"
#include "engine/storage/preferences.h"
#include "engine/text/format.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/damage_fx/customization/attachments.h"
#include "vehicle/damage_fx/customization/paint.h"
#include "vehicle/damage_fx/customization/performance.h"
#include "vehicle/damage_fx/customization/projections.h"
#include "vehicle/damage_fx/customization/tuning.h"
#include "vehicle/damage_fx/customization/wheel_sets.h"

DESCRIBE_ENUM(Torvex_Customizer::InitializeMethod, Awake, OnEnable, Start, DelayedWithFixedUpdate);

DESCRIBE(Torvex_Customizer) {
    Order(10);
    FIELD(saveFileName);
    FIELD(autoInitialize);
    FIELD(autoLoadLoadout);
    FIELD(autoSave);
    FIELD(initializeMethod);
    FIELD(loadout);
    Operation("Delete", &Self::Delete);
}

namespace {

// Made on first use and never destroyed, so it can be used during static initialization and while
// the program exits.
auto& ActiveSaveKeys() {
    static auto& keys = *new std::map<std::string, Ref<Torvex_Customizer>>;
    return keys;
}
const AtStart resetSaveKeys(StartMoment::ResetStatics, Torvex_Customizer::ResetActiveSaveKeys);

// The physics cannot work with anything else.
bool IsDrivable(const Torvex_CustomizationData& data) {
    // The test for finiteness is needed because infinity would pass the comparison. Zero is
    // allowed.
    const auto isAmount = [](float value) { return std::isfinite(value) && value >= 0; };
    // Suspension targets and cambers may be negative. Checking their sum is enough, since one
    // infinity or NaN among them leaves it infinite or NaN.
    return std::ranges::all_of(
               std::array{data.suspensionDistanceFront, data.suspensionDistanceRear, data.suspensionSpringForceFront,
                          data.suspensionSpringForceRear, data.suspensionDamperFront, data.suspensionDamperRear},
               isAmount) &&
           std::isfinite(data.suspensionTargetFront + data.suspensionTargetRear + data.cambersFront + data.cambersRear);
}

}  // namespace

// --- managers ---

template <class T>
const Ref<T>& Torvex_Customizer::Manager(Ref<T>& manager) {
    // A manager that was not found is looked for again at the next call, so one added later is
    // still picked up.
    if (!manager) manager = GetInChildren<T>(true);
    return manager;
}
const Ref<Torvex_VehicleUpgrade_PaintManager>& Torvex_Customizer::PaintManager() { return Manager(paintManager); }
const Ref<Torvex_VehicleUpgrade_WheelManager>& Torvex_Customizer::WheelManager() { return Manager(wheelManager); }
const Ref<Torvex_VehicleUpgrade_UpgradeManager>& Torvex_Customizer::UpgradeManager() { return Manager(upgradeManager); }
const Ref<Torvex_VehicleUpgrade_SpoilerManager>& Torvex_Customizer::SpoilerManager() { return Manager(spoilerManager); }
const Ref<Torvex_VehicleUpgrade_SirenManager>& Torvex_Customizer::SirenManager() { return Manager(sirenManager); }
const Ref<Torvex_VehicleUpgrade_DecalManager>& Torvex_Customizer::DecalManager() { return Manager(decalManager); }
const Ref<Torvex_VehicleUpgrade_NeonManager>& Torvex_Customizer::NeonManager() { return Manager(neonManager); }
const Ref<Torvex_VehicleUpgrade_CustomizationManager>& Torvex_Customizer::CustomizationManager() {
    return Manager(customizationManager);
}

// Looks up those not yet found and leaves out the missing ones, so callers need no null test. The
// pointers own nothing; the members hold the references.
List<Torvex_UpgradeComponent*> Torvex_Customizer::Managers() {
    List<Torvex_UpgradeComponent*> all = {PaintManager().Get(),   WheelManager().Get(), UpgradeManager().Get(),
                                          SpoilerManager().Get(), SirenManager().Get(), CustomizationManager().Get(),
                                          DecalManager().Get(),   NeonManager().Get()};
    std::erase(all, nullptr);
    return all;
}

void Torvex_Customizer::Initialize() {
    for (Torvex_UpgradeComponent* manager : Managers()) manager->Initialize();
}

void Torvex_Customizer::HideAll() {
    // The accessor fills the member that the rest of the line uses. Testing the member alone would
    // miss a manager not yet looked up.
    if (SpoilerManager()) spoilerManager->DisableAll();
    if (SirenManager()) sirenManager->DisableAll();
    if (DecalManager()) decalManager->DisableAll();
    if (NeonManager()) neonManager->DisableAll();
}

// For spoilers and sirens this shows every one the car carries, not just the chosen one;
// Initialize goes back to the choice.
void Torvex_Customizer::ShowAll() {
    if (SpoilerManager()) spoilerManager->EnableAll();
    if (SirenManager()) sirenManager->EnableAll();
    if (DecalManager()) decalManager->EnableAll();
    if (NeonManager()) neonManager->EnableAll();
}

// --- the saved loadout ---

void Torvex_Customizer::Save() { Preferences::SetText(saveFileName, RecordToJson(loadout)); }

void Torvex_Customizer::Load() {
    // With nothing saved, the loadout set on the component stays in force.
    if (!Preferences::Has(saveFileName)) return;
    loadout = {};
    try {
        RecordFromJson(loadout, Preferences::GetText(saveFileName));
        // Thrown so that a record that can be read but not driven ends in the same handler as
        // broken text.
        if (!IsDrivable(loadout.customizationData)) throw JsonError("no car can have such a suspension", 0);
    } catch (const JsonError& error) {
        LogWarning(Format("Torvex_Customizer on '{0}' cannot read the loadout saved as '{1}', and starts with a fresh one: {2}",
                          object->name, saveFileName, error.what()));
        // Reading may have filled part of the loadout before it failed. The saved text itself is
        // left as it is.
        loadout = {};
    }
}

void Torvex_Customizer::Delete() {
    Preferences::Delete(saveFileName);
    // Emptied before the managers restore the car. Restoring spoilers and sirens goes through
    // UpgradeWithoutSave, so they do not keep a new choice.
    loadout = {};
    for (Torvex_UpgradeComponent* manager : Managers()) manager->Restore();
}

void Torvex_Customizer::Reset() {
    // The key is the name of the car's object, so cars with the same name share one record.
    if (CarController()) saveFileName = CarController()->object->name;
}

void Torvex_Customizer::TakeSaveKey() {
    if (saveFileName.empty()) {
        saveFileName = RandomId();
        LogWarning(
            Format("Torvex_Customizer on '{0}' had an empty saveFileName - assigned a unique runtime key '{1}'. "
                   "Set a stable saveFileName in the inspector for persistent per-vehicle loadouts.",
                   object->name, saveFileName));
    }
    // A later customizer with the same key replaces the earlier one here.
    ActiveSaveKeys()[saveFileName] = this;
}

Ref<Torvex_Customizer> Torvex_Customizer::UserOfSaveKey(const std::string& key) {
    const auto user = ActiveSaveKeys().find(key);
    return user == ActiveSaveKeys().end() ? nullptr : user->second;
}
void Torvex_Customizer::ResetActiveSaveKeys() { ActiveSaveKeys().clear(); }
void Torvex_Customizer::ReleaseSaveKey() {
    // Another customizer may have taken the key since. If A and then B took "coupe", A's release
    // has to leave B's entry alone.
    if (UserOfSaveKey(saveFileName) == this) ActiveSaveKeys().erase(saveFileName);
}

// --- life ---

bool Torvex_Customizer::JoinCar(Torvex_CarController& car) {
    // The customization buttons reach the managers through this reference.
    car.Customizer() = this;
    return true;
}

void Torvex_Customizer::Awake() {
    Torvex_Component::Awake();
    // Comes before Load, which reads under saveFileName and would otherwise look for an empty key.
    TakeSaveKey();
    if (autoLoadLoadout) Load();
    if (initializeMethod == InitializeMethod::Awake && CarController()) Initialize();
}

void Torvex_Customizer::OnEnable() {
    Torvex_Component::OnEnable();
    // Runs at each enabling and applies the loadout in memory again; it is not loaded anew.
    if (initializeMethod == InitializeMethod::OnEnable) Initialize();
}

Routine Torvex_Customizer::Start() {
    const bool delayed = initializeMethod == InitializeMethod::DelayedWithFixedUpdate;
    // Lets one physics step pass before the managers change the car.
    if (delayed) co_await PhysicsStep();
    if (delayed || initializeMethod == InitializeMethod::Start) Initialize();
}
