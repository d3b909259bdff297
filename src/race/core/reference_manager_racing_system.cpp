/*
 * Holds the references through which the parts of a race scene find each other. The described
 * fields belong to this object's own scene data, while the two Fill methods copy in what a stretch
 * and its road supply, so those fields are of use only after the matching call. AwakeInit makes
 * the object the instance that others fetch. The last two methods read the player's race state and
 * announce its end through the hub.
 */
#include "race/core/reference_manager_racing_system.h"

#include "career/active_race/active_race_variables_holder.h"
#include "engine/render/renderer.h"
#include "engine/ui/hud_marker_system.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/settings_variables_holder.h"
#include "presentation/car_sound/engines/engine_sound_manager.h"
#include "presentation/race_cameras/rig/cam_rig_manager.h"
#include "race/core/additive_references.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/general_race_manager.h"
#include "race/core/race_time_manager.h"
#include "race/ghost/ghost_telemetry_save_manager.h"
#include "race/modes/game_mode_manager.h"
#include "race/results/game_over_car_snapshot_manager.h"
#include "race/results/game_over_manager.h"
#include "race/results/game_over_world_releaser.h"
#include "race/scoring/in_race_bonus_manager.h"
#include "race/track/hidden_in_low_manager.h"
#include "race/track/track_load_scene_manager.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(SceneCommonObjectReferences) {}
DESCRIBE(ReferenceManager_RacingSystem) {
    FIELD(activeRaceVariablesHolder);
    FIELD(playerActiveCarDravikValuesHolder);
    FIELD(aiActiveCarDravikValuesHolderList);
    FIELD(settingsVariablesHolderSO);
    FIELD(camRigManager);
    FIELD(trackManager);
    FIELD(gameModeManager);
    FIELD(carRacePositionCalculator);
    // The one entry marked as optional, so code that uses it has to test it.
    FIELD(hudMarkerSystem).MayBeEmpty();
    FIELD(gameOverManager);
    FIELD(sceneCommonObjectReferences);
    FIELD(ghostTelemetryManager);
    FIELD(camRigBrainController);
    FIELD(hiddenInLowManager);
    FIELD(gameOverCarSnapshotManager);
    FIELD(raceTimeManager);
    FIELD(engineSoundManager);
    FIELD(inRaceBonusManager);
    FIELD(raceSceneWarmUpManager);
}

void ReferenceManager_RacingSystem::AwakeInit() {
    // The leading :: names the class, which the member of the same name hides here.
    GameOverWorldReleaser = New<::GameOverWorldReleaser>(this);
    // Comes last, so whoever gets the instance finds the releaser in place.
    BecomeInstance();
}

void ReferenceManager_RacingSystem::FillFromAdditive(const ReferenceManager_RacingSystem_Additive& stretch) {
    // Each call overwrites the references of the stretch before it.
    trackConstants = stretch.trackConstants;
    standardCheckPointColliders = stretch.checkPoints;
    roadGuideMeshRenderer = stretch.roadGuideMeshRenderer;
    gameOverFinishLineStateDrivenCamera = stretch.gameOverFinishLineStateDrivenCamera;
    nearestCheckPoint = stretch.nearestCheckPoint;
    finishPointGO = stretch.finishPointGO;
}

void ReferenceManager_RacingSystem::FillFromBaseAdditive(const ReferenceManager_RacingSystem_Base_Additive& road) {
    hideOnLowComponents = road.hideOnLowGOs;
    trackBaseSceneConstants = road.trackBaseSceneConstants;
}

bool ReferenceManager_RacingSystem::IsPlayerRaceOver() const {
    return playerActiveCarDravikValuesHolder->isRaceOverForThisCar->Value;
}

void ReferenceManager_RacingSystem::EndRaceForPlayer() const {
    // Does not test whether the race is over for the player already; that is left to the caller,
    // as EndRaceOnTimeEnd does with IsPlayerRaceOver.
    RaceHub::RaceIsOverForCar(activeRaceVariablesHolder->PlayerTransform(), activeRaceVariablesHolder->raceTimeAsSeconds);
}
