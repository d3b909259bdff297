/*
 * Gathers the cars of a race into one list of proxies and drives them from the game's update
 * calls. Hub events do the gathering: each spawn handler joins its car to the list, and once all
 * are there their updatable parts are collected too. Other events raise or lower flags in the
 * shared race variables. Each update call derives a stage from those flags and runs the hook for
 * it. AwakeInit must come first, as it fetches the references that the other methods dereference
 * unchecked.
 */
#include "race/core/race_manager_base.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_database.h"
#include "cars/performance/car_stat_table.h"
#include "cars/spawning/car_database_holder.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/gear_and_ratios_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "presentation/race_cameras/rig/cam_rig_manager.h"
#include "race/core/instantiate_all_cars_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/track_constants.h"
#include "vehicle_bridge/parts/car_component.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/player_proxy.h"

DESCRIBE(RaceManager_Base) { FIELD(gearAndRatiosHolder); }
DESCRIBE(StreetRaceManager) {}

namespace {

// Both the transform and the controller on it are dereferenced unchecked, so the proxy must have
// its car by the time it is reported as spawned.
CarComponentController& PartsOf(const DravikProxyControllerBase& proxy) {
    return *proxy.carTransform()->Get<CarComponentController>();
}

// How good a car is, as the upgrade stage at which an average car of the lowest class is as good.
float StageLevelOf(const CarDatabase_SO& car) {
    // Every car is measured against the class D averages, whatever its own class, so two results
    // share one scale and SetupAIProxy may subtract them.
    return CarStatTable_SO::Instance()->GetClassAverageStageLevel(CarClass::D, car.carUpgradeVariablesHolder->GetVehiclePoint());
}

}  // namespace

void RaceManager_Base::AwakeInit() {
    referenceManager = ReferenceManager_RacingSystem::Instance();
    raceVariablesHolder = referenceManager->activeRaceVariablesHolder;
    instantiateAllCarsManager = Get<InstantiateAllCarsManager>();

    subscriptions.Add(CarHub::OnPlayerCarSpawned, Bind<&RaceManager_Base::OnPlayerCarSpawned>(this));
    subscriptions.Add(CarHub::OnAICarSpawned, Bind<&RaceManager_Base::SetupAIProxy>(this));
    subscriptions.Add(CarHub::OnLatePoliceCarSpawned, Bind<&RaceManager_Base::OnLatePoliceCarSpawned>(this));
    subscriptions.Add(CarHub::OnMultiplayerClientCarSpawned, Bind<&RaceManager_Base::OnReplayedCarSpawned>(this));
    subscriptions.Add(CarHub::OnGhostCarSpawned, Bind<&RaceManager_Base::OnReplayedCarSpawned>(this));
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&RaceManager_Base::OnRaceStarted>(this));

    // With all three down, CurrentStage reads BeforeStart. The holder is shared, so values of an
    // earlier race could otherwise still stand in it.
    raceVariablesHolder->isRaceStarted->Value = false;
    raceVariablesHolder->isRaceEnded->Value = false;
    raceVariablesHolder->isGameOverSequenceStarted->Value = false;
    allCarsSpawned = false;
    ClearCarVariables();
}

void RaceManager_Base::ClearCarVariables() {
    referenceManager->playerActiveCarDravikValuesHolder->speed->Value = 0;
    // The shorter of the two counts is the limit: with five holders and three opponents the first
    // three are cleared, with two holders and three opponents both of them.
    const auto& rivals = referenceManager->aiActiveCarDravikValuesHolderList;
    for (int i = 0; i < std::min(rivals.Count(), raceVariablesHolder->OpponentCars.Count()); ++i) rivals[i]->speed->Value = 0;
}

void RaceManager_Base::OnEnableInit() {
    referenceManager->camRigManager->OnEnableInit();
    instantiateAllCarsManager->OnEnableInit();
    subscriptions.Add(RaceHub::OnStartGameOverUISequence, Bind<&RaceManager_Base::OnStartGameOverUISequence>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&RaceManager_Base::OnRaceEnd>(this));
    subscriptions.Add(CarHub::OnAllCarsInRaceAreSpawned, Bind<&RaceManager_Base::OnAllCarsInRaceAreSpawned>(this));
    subscriptions.Add(CarHub::OnAllCarsInRaceDestroyed, Bind<&RaceManager_Base::OnAllCarsInRaceDestroyed>(this));
    subscriptions.Add(CarHub::OnCarControlSettingsChanged, Bind<&RaceManager_Base::OnCarControlSettingsChanged>(this));
}

void RaceManager_Base::OnDisableInit() {
    // The subscriptions go first, so no hub event can add a car while the rest is shut down.
    subscriptions.Clear();
    referenceManager->camRigManager->OnDisableInit();
    instantiateAllCarsManager->OnDisableInit();
    dravikProxyControllerList.clear();
}

// The control type and the gear mode are written before the cars are made, because Join passes
// both to each car's Init. StartInitComponents lies in between, for a derived class that has to
// prepare something before the cars exist.
void RaceManager_Base::StartInit(Ref<TrackConstants> track) {
    SetRaceVariables();
    StartInitComponents();
    instantiateAllCarsManager->InstantiateAllCars(*raceVariablesHolder, *track);
}

void RaceManager_Base::SetRaceVariables() {
    const CarControlType chosen = referenceManager->settingsVariablesHolderSO->carControlSettings->SelectedCarControlType();
    raceVariablesHolder->carControlTypeVariable->SetControlType(chosen);
    raceVariablesHolder->automaticGear->Value = true;
}

// The settings passed in are ignored, as SetRaceVariables reads the chosen type from the settings
// holder itself.
void RaceManager_Base::OnCarControlSettingsChanged(Ref<CarControlSettings>) { SetRaceVariables(); }

// --- how far the race is ---

void RaceManager_Base::OnRaceStarted() { raceVariablesHolder->isRaceStarted->Value = true; }
void RaceManager_Base::OnStartGameOverUISequence() { raceVariablesHolder->isGameOverSequenceStarted->Value = true; }

void RaceManager_Base::OnRaceEnd() {
    raceVariablesHolder->isRaceEnded->Value = true;
    // CurrentStage tests this flag first, so with it still up the race would go on as Racing in
    // spite of isRaceEnded.
    raceVariablesHolder->isRaceStarted->Value = false;
}

// The order of the tests is the order of precedence. After OnRaceEnd the flags read started false
// and ended true, which gives AfterEnd; once the game over sequence starts the result is GameOver,
// though isRaceEnded is still true.
RaceManager_Base::Stage RaceManager_Base::CurrentStage() const {
    if (raceVariablesHolder->isRaceStarted->Value) return Stage::Racing;
    if (raceVariablesHolder->isGameOverSequenceStarted->Value) return Stage::GameOver;
    return raceVariablesHolder->isRaceEnded->Value ? Stage::AfterEnd : Stage::BeforeStart;
}

// Frames know no stage after the end: until the results come they run the one from before the start.
void RaceManager_Base::OnUpdateInit() {
    // Runs in every stage, game over included. The stage is worked out after it, so a flag that
    // one of these hooks changes counts in the same frame.
    ForEachProxy(&DravikProxyControllerBase::UpdateInit);
    const Stage stage = CurrentStage();
    if (stage == Stage::Racing) UpdateAfterRaceStarted();
    else if (stage != Stage::GameOver) UpdateBeforeRaceStarted();
    // The parts run whatever the stage, and after the proxies' hooks. The size is read on each
    // pass, so a part that CollectCarComponents adds meanwhile gets its turn too.
    for (size_t i = 0; i < updateInitsCarComponents.size(); ++i)
        if (IUpdateInit* part = updateInitsCarComponents[i].Get()) part->UpdateInit(Time::Delta());
}

void RaceManager_Base::OnLateUpdateInit() {
    const Stage stage = CurrentStage();
    if (stage == Stage::Racing) LateUpdateAfterRaceStarted();
    else if (stage != Stage::GameOver) LateUpdateBeforeRaceStarted();
}

void RaceManager_Base::OnFixedUpdateInit() {
    switch (CurrentStage()) {
        case Stage::BeforeStart: FixedUpdateBeforeRaceStarted(); break;
        case Stage::Racing: FixedUpdateAfterRaceStarted(); break;
        case Stage::AfterEnd: FixedUpdateAfterRaceEnd(); break;
        // The proxies get no hook here, but the parts below still take their step.
        case Stage::GameOver: break;
    }
    for (size_t i = 0; i < fixedUpdateInitsCarComponents.size(); ++i)
        if (IFixedUpdateInit* part = fixedUpdateInitsCarComponents[i].Get()) part->FixedUpdateInit(Time::PhysicsDelta());
}

void RaceManager_Base::OnLateFixedUpdateInit() {
    switch (CurrentStage()) {
        case Stage::BeforeStart: return LateFixedUpdateBeforeRaceStarted();
        case Stage::Racing: return LateFixedUpdateAfterRaceStarted();
        case Stage::AfterEnd: return LateFixedUpdateAfterRaceEnd();
        case Stage::GameOver: return;
    }
}

// By index, as a hook may bring another car in.
void RaceManager_Base::ForEachProxy(void (DravikProxyControllerBase::*hook)()) {
    // With three proxies, a hook that leads to Join makes the size four, and the new car is run in
    // the same pass. A range loop would hold iterators that push_back may invalidate.
    for (size_t i = 0; i < dravikProxyControllerList.size(); ++i)
        if (DravikProxyControllerBase* proxy = dravikProxyControllerList[i].Get()) (proxy->*hook)();
}

void RaceManager_Base::UpdateAfterRaceStarted() { ForEachProxy(&DravikProxyControllerBase::UpdateAfterRaceStarted); }
void RaceManager_Base::UpdateBeforeRaceStarted() { ForEachProxy(&DravikProxyControllerBase::UpdateBeforeRaceStarted); }
void RaceManager_Base::FixedUpdateBeforeRaceStarted() { ForEachProxy(&DravikProxyControllerBase::FixedUpdateBeforeRaceStarted); }
void RaceManager_Base::FixedUpdateAfterRaceEnd() { ForEachProxy(&DravikProxyControllerBase::FixedUpdateAfterRaceEnd); }
void RaceManager_Base::LateFixedUpdateAfterRaceEnd() { ForEachProxy(&DravikProxyControllerBase::LateFixedUpdateAfterRaceEnd); }
void RaceManager_Base::LateFixedUpdateBeforeRaceStarted() {
    ForEachProxy(&DravikProxyControllerBase::LateFixedUpdateBeforeRaceStarted);
}
void RaceManager_Base::LateFixedUpdateAfterRaceStarted() {
    ForEachProxy(&DravikProxyControllerBase::LateFixedUpdateAfterRaceStarted);
}
void RaceManager_Base::FixedUpdateAfterRaceStarted() {
    // Only the player's proxy has this step, whereas the late step above goes to the whole list.
    // The pointer is empty until OnPlayerCarSpawned has run.
    if (playerProxyDravikProxyController) playerProxyDravikProxyController->FixedUpdateAfterRaceStarted();
}

// --- cars that join ---

void RaceManager_Base::OnPlayerCarSpawned(Ref<IDravikProxy> car) {
    playerProxyDravikProxyController = car.As<PlayerDravikProxyController>();
    Join(playerProxyDravikProxyController);
    SetCarStatsFromDatabase(*playerProxyDravikProxyController, 0);
    SetReferencesOnCar(*playerProxyDravikProxyController, referenceManager->playerActiveCarDravikValuesHolder);
}

void RaceManager_Base::SetupAIProxy(Ref<IDravikProxy> car) {
    const Ref<DravikProxyControllerBase> proxy = car.As<DravikProxyControllerBase>();
    Join(proxy);
    const CarDatabase_SO& rival = *PartsOf(*proxy).GetCarComponent<CarDatabaseHolder>()->CarDatabaseSO;
    // Above 0 when the rival is the better car: a rival at level 3 against a player at level 2
    // gives 1. The player's side comes from the selected car, so it does not matter which of the
    // two spawns first.
    SetCarStatsFromDatabase(*proxy, StageLevelOf(rival) - StageLevelOf(*raceVariablesHolder->SelectedCarDatabase()));
    SetReferencesOnCar(*proxy, proxy->activeCarDravikVariablesHolderSo);
}

void RaceManager_Base::OnLatePoliceCarSpawned(Ref<IDravikProxy> car) {
    SetupAIProxy(car);
    // Before allCarsSpawned is set, OnAllCarsInRaceAreSpawned will collect this car's parts with
    // the others. Once it has run, they have to be added here or they would get no updates.
    if (allCarsSpawned) CollectCarComponents(*car.As<DravikProxyControllerBase>());
}

void RaceManager_Base::OnReplayedCarSpawned(Ref<IDravikProxy> car) {
    const Ref<DravikProxyControllerBase> proxy = car.As<DravikProxyControllerBase>();
    // No stats are set and no drift help is given, unlike for the player and the AI cars.
    Join(proxy);
    SetReferencesOnCar(*proxy, proxy->activeCarDravikVariablesHolderSo);
}

void RaceManager_Base::Join(const Ref<DravikProxyControllerBase>& proxy) {
    // From here on the stage hooks reach the car. Nothing looks for duplicates, so each car must
    // be joined once.
    dravikProxyControllerList.push_back(proxy);
    proxy->Init(gearAndRatiosHolder, raceVariablesHolder->automaticGear, raceVariablesHolder->PlayedRace->RaceType(),
                raceVariablesHolder->carControlTypeVariable);
}

// The upgrades themselves are in the car's physics already. A rival who is more levels ahead than a normal race allows is
// helped through drifts.
void RaceManager_Base::SetCarStatsFromDatabase(DravikProxyControllerBase& proxy, float levelDifference) {
    constexpr float kFullHelpAt = 1.5f, kLeastHelp = 0.025f, kMostHelp = 0.1f;
    const Race_SO_Base& race = *raceVariablesHolder->PlayedRace;
    const float normal = RaceConstants_SO::Instance()->GetDifficultyValue(race.GameMode(), race.raceCategoryListHolder->carClass,
                                                                          Difficulty::NORMAL);
    const bool isAhead = levelDifference > normal;
    // Help begins at kLeastHelp as soon as the normal difference is passed and grows to kMostHelp
    // at 1.5. With normal at 0.5, a difference of 1 lies midway and gives 0.0625.
    proxy.ExtraApplyForceOnDriftRatio = isAhead ? Remap(levelDifference, normal, kFullHelpAt, kLeastHelp, kMostHelp) : 0;
    proxy.IsAfterDriftZoneAccelerationLimiterActive = !isAhead;
    proxy.SetCarStats();
}

void RaceManager_Base::SetReferencesOnCar(DravikProxyControllerBase& proxy,
                                          const Ref<ActiveCarDravikVariablesHolder_SO>& variables) {
    for (const Ref<RaceCarComponent>& part : PartsOf(proxy).GetCarComponents<RaceCarComponent>())
        part->SetActiveCarDravikVariables(variables);
}

void RaceManager_Base::OnAllCarsInRaceAreSpawned() {
    allCarsSpawned = true;
    // Emptied first, so that a second event of this kind does not enter the same parts twice.
    updateInitsCarComponents.clear();
    fixedUpdateInitsCarComponents.clear();
    for (const Ref<DravikProxyControllerBase>& proxy : dravikProxyControllerList) CollectCarComponents(*proxy);
}

// Those of a car that has ended read as empty, and are passed over.
void RaceManager_Base::CollectCarComponents(DravikProxyControllerBase& proxy) {
    const CarComponentController& parts = PartsOf(proxy);
    std::ranges::copy(parts.GetCarComponents<IUpdateInit>(), std::back_inserter(updateInitsCarComponents));
    std::ranges::copy(parts.GetCarComponents<IFixedUpdateInit>(), std::back_inserter(fixedUpdateInitsCarComponents));
}

void RaceManager_Base::OnAllCarsInRaceDestroyed() {
    // Should this arrive inside one of the index loops, the size read there is 0 at the next pass
    // and the loop ends.
    dravikProxyControllerList.clear();
    updateInitsCarComponents.clear();
    fixedUpdateInitsCarComponents.clear();
}
