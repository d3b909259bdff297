/*
 * Gives the race's code one place to find the scene's shared objects: the variable holders, the
 * managers, and what belongs to the loaded stretch and road. Code elsewhere goes through
 * Instance() and follows a reference from there, as the ghost recorder does for its two variable
 * holders. The stretch and the road each have a holder of their own, and a fill method here takes
 * each of them. The two methods at the end deal with the player's finish.
 */
#pragma once

#include "foundation/scenes/reference_manager_base.h"

// Names are enough here, since the class only holds Refs to these types. A source file that
// follows one of the references includes that type's own header.
class ActiveCarDravikVariablesHolder_SO;
class ActiveRaceVariablesHolder_SO;
class CamRigBrainController;
class CamRigGameOverFinishLine;
class CamRigManager;
class CarRacePositionCalculator;
class CheckPoints;
class EngineSoundManager;
class GameModeManager;
class GameOverCarSnapshotManager;
class GameOverManager;
class GameOverWorldReleaser;
class GhostTelemetrySaveManager;
class HiddenInLowManager;
class HudMarkerSystem;
class InRaceBonusManager;
class MeshRenderer;
class RaceSceneWarmUpManager;
class RaceTimeManager;
class ReferenceManager_RacingSystem_Additive;
class ReferenceManager_RacingSystem_Base_Additive;
class SettingsVariablesHolder_SO;
class TrackBaseSceneConstants;
class TrackConstants;
class TrackLoadSceneManager;

class SceneCommonObjectReferences : public Component {};

// Everything of the race scene that others want to reach. Instance() is empty outside a race.
class ReferenceManager_RacingSystem : public ReferenceManagerOf<ReferenceManager_RacingSystem> {
public:
    Ref<ActiveRaceVariablesHolder_SO> activeRaceVariablesHolder;
    Ref<ActiveCarDravikVariablesHolder_SO> playerActiveCarDravikValuesHolder;
    List<Ref<ActiveCarDravikVariablesHolder_SO>> aiActiveCarDravikValuesHolderList;  // in the order of the opponents
    Ref<SettingsVariablesHolder_SO> settingsVariablesHolderSO;

    Ref<CamRigManager> camRigManager;
    Ref<TrackLoadSceneManager> trackManager;
    // The delivery objective reaches the offers to continue a race through this one.
    Ref<GameModeManager> gameModeManager;
    Ref<CarRacePositionCalculator> carRacePositionCalculator;
    Ref<HudMarkerSystem> hudMarkerSystem;
    Ref<GameOverManager> gameOverManager;
    Ref<SceneCommonObjectReferences> sceneCommonObjectReferences;
    Ref<GhostTelemetrySaveManager> ghostTelemetryManager;
    Ref<CamRigBrainController> camRigBrainController;
    Ref<HiddenInLowManager> hiddenInLowManager;
    Ref<GameOverCarSnapshotManager> gameOverCarSnapshotManager;
    // Delivery and police objectives both ask it whether time has ended before they count a finish
    // as a success.
    Ref<RaceTimeManager> raceTimeManager;
    Ref<EngineSoundManager> engineSoundManager;
    Ref<InRaceBonusManager> inRaceBonusManager;
    Ref<RaceSceneWarmUpManager> raceSceneWarmUpManager;
    // The leading :: is needed because the field bears the same name as its type.
    Ref<::GameOverWorldReleaser> GameOverWorldReleaser;

    // Of the stretch, once it is loaded
    Ref<TrackConstants> trackConstants;
    Ref<CheckPoints> standardCheckPointColliders;
    Ref<MeshRenderer> roadGuideMeshRenderer;
    Ref<Transform> nearestCheckPoint;
    Ref<CamRigGameOverFinishLine> gameOverFinishLineStateDrivenCamera;
    Ref<Transform> finishPointGO;

    // Of the road
    List<Ref<SceneObject>> hideOnLowComponents;
    Ref<TrackBaseSceneConstants> trackBaseSceneConstants;

    void AwakeInit();  // before every other manager of the scene
    // Takes the holder as const, so filling reads the stretch's references and leaves the holder
    // as it was.
    void FillFromAdditive(const ReferenceManager_RacingSystem_Additive& stretch);
    void FillFromBaseAdditive(const ReferenceManager_RacingSystem_Base_Additive& road);

    bool IsPlayerRaceOver() const;
    void EndRaceForPlayer() const;  // tells the hub, with the race's time
};
