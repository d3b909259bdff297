/*
 * Drives the managers of a race from waking to shutdown. Awake takes over the chosen race, wakes
 * the managers, begins to load the player's driver and picks the race manager; OnEnable then
 * enables most of them. StartRace follows once the additive scenes are loaded and the driver is
 * there. The guarded steps depend on managersAreEnabled, set in OnEnable and cleared in
 * CustomOnDisable, so they already run while the track is still loading. The late steps come
 * through a second component that calls back into the first.
 */
#include "race/core/general_race_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/driver_characters.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_control_settings.h"
#include "foundation/holders/settings_variables_holder.h"
#include "presentation/car_sound/engines/engine_sound_manager.h"
#include "presentation/driver/ai_driver.h"
#include "presentation/driver/driver_character_loader.h"
#include "presentation/race_cameras/rig/cam_rig_manager.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/race_manager_base.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/ghost/ghost_telemetry_save_manager.h"
#include "race/modes/game_mode_manager.h"
#include "race/results/game_over_car_snapshot_manager.h"
#include "race/results/game_over_manager.h"
#include "race/results/game_over_world_releaser.h"
#include "race/scoring/in_race_bonus_manager.h"
#include "race/track/hidden_in_low_manager.h"
#include "race/track/track_load_scene_manager.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(GeneralRaceManager) {
    FIELD(activeRaceVariablesHolderSO);
    FIELD(referenceManagerRacingSystem);
}
DESCRIBE(GeneralRaceManager_LateUpdate) {
    Order(32002);
    FIELD(generalRaceManager);
}
DESCRIBE(RaceSceneWarmUpManager) {}

void GeneralRaceManager::Awake() {
    // Throwing here leaves activeRaceManager empty, which is the state that OnEnable checks for.
    if (!activeRaceVariablesHolderSO->raceSO) throw std::logic_error("The race scene was opened before a race was chosen");
    activeRaceVariablesHolderSO->PlayedRace = activeRaceVariablesHolderSO->raceSO;

    ReferenceManager_RacingSystem& scene = *referenceManagerRacingSystem;
    // The registry wakes first because the managers below are reached through its fields.
    scene.AwakeInit();
    scene.trackManager->InitAwake();
    scene.gameOverManager->InitAwake();
    scene.raceTimeManager->InitAwake();
    scene.engineSoundManager->InitAwake();
    scene.gameModeManager->InitAwake();
    scene.inRaceBonusManager->InitAwake();
    scene.ghostTelemetryManager->InitAwake();
    // The load begins here and is awaited only in StartWhenDriverIsLoaded, so it can overlap with
    // the loading of the additive scenes.
    PreloadPlayerDriver();
    SelectRaceManager();

    if (const auto analytics = AnalyticsManager::Instance())
        analytics->LogSelectedControlType(scene.settingsVariablesHolderSO->carControlSettings->controlSettingType);
    // CustomOnDisable can thus be reached in two ways, by this registration and by OnDisable;
    // whichever comes first does the work.
    CommonHub::RegisterOrvanEventFunction(OrvanEventFunction::Disable, this, Bind<&GeneralRaceManager::CustomOnDisable>(this));
}

void GeneralRaceManager::PreloadPlayerDriver() {
    Ref<DriverCharacter_SO> character = DriverCharacterLoader::PlayerSelected();
    // If there is a catalogue, its Resolve has the last word on the character; otherwise the
    // player's selection is used as it is. When the result has no prefab, driverPreload stays
    // empty and the race does not wait for a driver.
    if (const Ref<DriverCharacterCatalog_SO> catalog = AIDriver::Catalog()) character = catalog->Resolve(character);
    if (DriverCharacterLoader::HasPrefab(character)) driverPreload = DriverCharacterLoader::Load(character);
}

void GeneralRaceManager::SelectRaceManager() {
    selectedRaceType = activeRaceVariablesHolderSO->PlayedRace->RaceType();
    // Only STREET has a manager. Another type throws before activeRaceManager is set, so OnEnable
    // reports the failure instead of enabling anything.
    if (selectedRaceType != RaceType::STREET)
        throw std::out_of_range(Format("There is no race manager for {0}", selectedRaceType));
    activeRaceManager = Get<StreetRaceManager>();
    activeRaceManager->AwakeInit();
    // Of the race managers found here just the chosen one stays enabled.
    for (const Ref<RaceManager_Base>& manager : GetAll<RaceManager_Base>()) manager->SetEnabled(manager == activeRaceManager);
}

// The order counts: the places must be final before the objectives are judged, and both hear of the end by the same event.
void GeneralRaceManager::OnEnable() {
    // Without a race manager the flag stays false, so Update and the other guarded steps do
    // nothing and CustomOnDisable returns at once.
    if (!activeRaceManager) return CommonHub::AdditiveScenesFailed(object->GetScene()->name);
    managersAreEnabled = true;
    ReferenceManager_RacingSystem& scene = *referenceManagerRacingSystem;
    scene.carRacePositionCalculator->OnEnableInit();
    activeRaceManager->OnEnableInit();
    scene.trackManager->OnEnableInit();
    scene.gameOverManager->OnEnableInit();
    // The game mode and ghost managers are not enabled in this method; StartRace does that when
    // the track is there.
    subscriptions.Add(CommonHub::OnAdditiveScenesLoaded, Bind<&GeneralRaceManager::OnAdditiveScenesLoaded>(this));
    scene.hiddenInLowManager->OnEnableInit();
    scene.gameOverCarSnapshotManager->OnEnableInit();
    scene.GameOverWorldReleaser->OnEnableInit();
    scene.raceTimeManager->OnEnableInit();
    scene.engineSoundManager->OnEnableInit();
    scene.inRaceBonusManager->OnEnableInit();
}

void GeneralRaceManager::OnAdditiveScenesLoaded() {
    // Makes the start happen once: a second announcement of loaded scenes finds no listener here.
    subscriptions.Clear();
    StartRoutine(StartWhenDriverIsLoaded());
}

Routine GeneralRaceManager::StartWhenDriverIsLoaded() {
    if (driverPreload) co_await *driverPreload;
    try {
        StartRace();
    } catch (const std::exception& error) {  // or the loading screen would wait for cars that never come
        LogError(Format("The race {0} cannot begin: {1}", activeRaceVariablesHolderSO->PlayedRace->name, error.what()));
        CommonHub::AdditiveScenesFailed(activeRaceVariablesHolderSO->PlayedRace->name);
    }
}

void GeneralRaceManager::StartRace() {
    ReferenceManager_RacingSystem& scene = *referenceManagerRacingSystem;
    // The track constants are handed to the registry by a component of the additive scene in its
    // Awake, so this cannot run before that scene is loaded.
    activeRaceManager->StartInit(scene.trackConstants);
    // For this manager InitAwake follows OnEnableInit, the reverse of the others, so its
    // OnEnableInit must not count on it.
    scene.hiddenInLowManager->InitAwake();
    scene.ghostTelemetryManager->OnEnableInit();
    // Update has been stepping the game mode manager since OnEnable, so its UpdateInit has to cope
    // with calls that come before this one.
    scene.gameModeManager->OnEnableInit();
}

void GeneralRaceManager::Update() {
    if (!managersAreEnabled) return;
    ReferenceManager_RacingSystem& scene = *referenceManagerRacingSystem;
    // Read once, so that the managers below step by the same amount. The race time goes first,
    // then the race manager, the mode and the bonuses.
    const float deltaTime = Time::Delta();
    scene.raceTimeManager->UpdateInit(deltaTime);
    activeRaceManager->OnUpdateInit();
    scene.gameModeManager->UpdateInit(deltaTime);
    scene.inRaceBonusManager->UpdateInit(deltaTime);
}

void GeneralRaceManager::FixedUpdate() {
    if (managersAreEnabled) activeRaceManager->OnFixedUpdateInit();
}

void GeneralRaceManager::LateFixedUpdate() {
    if (managersAreEnabled) activeRaceManager->OnLateFixedUpdateInit();
}

void GeneralRaceManager::LateUpdate() {
    if (managersAreEnabled) activeRaceManager->OnLateUpdateInit();
}

void GeneralRaceManager::LateUpdateInit() {
    referenceManagerRacingSystem->camRigBrainController->LateUpdateInit();
    referenceManagerRacingSystem->engineSoundManager->LateUpdateInit(Time::Delta());
}

void GeneralRaceManager::CustomOnDisable() {
    // The exchange lets the shutdown run once for each successful OnEnable, and skips it when
    // OnEnable gave up.
    if (!std::exchange(managersAreEnabled, false)) return;
    ReferenceManager_RacingSystem& scene = *referenceManagerRacingSystem;
    scene.carRacePositionCalculator->OnDisableInit();
    scene.gameModeManager->OnDisableInit();
    activeRaceManager->OnDisableInit();
    scene.trackManager->OnDisableInit();
    scene.gameOverManager->OnDisableInit();
    // Ends the wait for the additive scenes in case the race is left before they are loaded.
    subscriptions.Clear();
    scene.hiddenInLowManager->OnDisableInit();
    scene.gameOverCarSnapshotManager->OnDisableInit();
    scene.GameOverWorldReleaser->OnDisableInit();
    scene.ghostTelemetryManager->OnDisableInit();
    scene.raceTimeManager->OnDisableInit();
    scene.engineSoundManager->OnDisableInit();
    scene.inRaceBonusManager->OnDisableInit();
}

// A scene can also end without notice, and what is no component would go on listening.
void GeneralRaceManager::OnDisable() { CustomOnDisable(); }

void GeneralRaceManager::OnDestroy() {
    driverPreload = nullptr;
    DriverCharacterLoader::ReleaseAll();
}

// LateFixedUpdate gets its turn through this component's FixedUpdate, so it runs once per physics
// step, behind the FixedUpdate of the race loop itself.
void GeneralRaceManager_LateUpdate::FixedUpdate() { generalRaceManager->LateFixedUpdate(); }
void GeneralRaceManager_LateUpdate::LateUpdate() { generalRaceManager->LateUpdateInit(); }
