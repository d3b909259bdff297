/*
 * Sets up a race from its mode and objectives, drives their controllers each frame and ends the
 * race early when it is lost. InitAwake picks the controllers, OnEnableInit lets them listen, and
 * UpdateInit passes the frame time on until OnDisableInit. An objective that fails for good
 * reports through its controller and the hub to OnObjectiveFailedTerminally, while an arrest comes
 * in through FailRaceByPolice. Both paths meet in EndRaceAsFailed, which fails what is left,
 * retires the car and ends the player's race.
 */
#include "race/modes/game_mode_manager.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/objective_base.h"
#include "career/catalogue/race.h"
#include "foundation/events/hubs.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/race_continue.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_controllers.h"
#include "race/modes/objective_controller_base.h"
#include "race/police/emergency_lane_police_controller.h"

DESCRIBE(GameModeManager) { FIELD(gameModeControllerHolders); }

void GameModeManager::InitAwake() {
    ActiveRaceVariablesHolder_SO& variables = *ActiveRaceVariablesHolder_SO::Instance();
    const GameMode mode = variables.PlayedRace->GameMode();
    // The holder outlives the race. A flag left from an earlier arrest would make EndRaceAsFailed
    // fail even the achieved objectives.
    variables.EndedByPoliceBust = false;
    RaceContinue = New<RaceContinueManager>(mode, variables.IsMultiPlayer);

    objectiveControllerBases.clear();
    for (const Ref<ObjectiveBase>& objective : variables.PlayedRace->Objectives()) {
        const Ref<ObjectiveController_Base> controller = ControllerFor(*objective);
        // This has to come before OnEnableInit, where the controller subscribes to the failure
        // event of the objective it was given.
        controller->SetObjective(objective);
        // Two objectives of one kind find the same controller. Listed twice, it would be enabled
        // and updated twice.
        if (!objectiveControllerBases.Contains(controller)) objectiveControllerBases.push_back(controller);
    }
    activeGameModeController = ControllerFor(mode);

    emergencyLanePolice = Get<EmergencyLanePoliceController>();
    // Where the police decline the mode the reference is dropped, so the later calls need only
    // test for null.
    if (emergencyLanePolice && !emergencyLanePolice->InitAwake(mode)) emergencyLanePolice = nullptr;
}

Ref<ObjectiveController_Base> GameModeManager::ControllerFor(const ObjectiveBase& objective) const {
    // The first match wins, and Judges also accepts classes derived from its kind, so the order on
    // the object matters if two controllers fit.
    for (const Ref<ObjectiveController_Base>& controller : GetAll<ObjectiveController_Base>())
        if (controller->Judges(objective)) return controller;
    throw std::out_of_range(Format("The race scene has no controller for a {0}", objective.ObjectiveType()));
}

Ref<GameModeController_Base> GameModeManager::ControllerFor(GameMode mode) const {
    for (const Ref<GameModeController_Base>& controller : gameModeControllerHolders)
        if (controller->GameMode() == mode) return controller;
    throw std::out_of_range(Format("The race scene has no controller for the game mode {0}", mode));
}

// The objectives first: the mode chooses the last camera by their final states.
void GameModeManager::OnEnableInit() {
    for (const Ref<ObjectiveController_Base>& controller : objectiveControllerBases) controller->OnEnableInit();
    activeGameModeController->OnEnableInit();
    if (emergencyLanePolice) emergencyLanePolice->OnEnableInit();
    subscriptions.Add(InGameHub::OnObjectiveFailedTerminally, Bind<&GameModeManager::OnObjectiveFailedTerminally>(this));
    // Set last, so that UpdateInit passes no frame to controllers that are not yet enabled.
    isReady = true;
}

void GameModeManager::OnDisableInit() {
    for (const Ref<ObjectiveController_Base>& controller : objectiveControllerBases) controller->OnDisableInit();
    activeGameModeController->OnDisableInit();
    if (emergencyLanePolice) emergencyLanePolice->OnDisableInit();
    RaceContinue->Dispose();
    subscriptions.Clear();
    isReady = false;
}

void GameModeManager::UpdateInit(float deltaTime) {
    if (!isReady) return;
    for (const Ref<ObjectiveController_Base>& controller : objectiveControllerBases) controller->UpdateInit(deltaTime);
    activeGameModeController->UpdateInit(deltaTime);
    if (emergencyLanePolice) emergencyLanePolice->UpdateInit(deltaTime);
}

bool GameModeManager::WouldPlayerWin() const {
    // One objective that would fail is enough for false; a race without objectives gives true.
    return std::ranges::all_of(objectiveControllerBases, [](const auto& controller) { return controller->WouldSucceed(); });
}

void GameModeManager::OnObjectiveFailedTerminally(Ref<ObjectiveBase> objective) {
    // Failures reported while EndRaceAsFailed fails the rest are ignored, as they would start it
    // again inside its own loop.
    if (!isHandlingTerminalFail && objective->EndsRaceOnFail()) EndRaceAsFailed();
}

void GameModeManager::FailRaceByPolice() {
    if (isHandlingTerminalFail || ReferenceManager_RacingSystem::Instance()->IsPlayerRaceOver()) return;
    // The flag must be up before the call, because the loop there reads it. The test above keeps
    // an arrest after the finish from marking a race that is already over.
    ActiveRaceVariablesHolder_SO::Instance()->EndedByPoliceBust = true;
    EndRaceAsFailed();
}

void GameModeManager::EndRaceAsFailed() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    if (scene.IsPlayerRaceOver()) return;
    ActiveRaceVariablesHolder_SO& variables = *scene.activeRaceVariablesHolder;

    // To be in the lead counts as achieved while the race runs, but it wins nothing for one who is arrested there.
    isHandlingTerminalFail = true;
    // If a delivery fails while the player leads, the achieved first place stays; after an arrest
    // both fail.
    for (const Ref<ObjectiveBase>& objective : variables.PlayedRace->Objectives())
        if (!objective->IsAchieved || variables.EndedByPoliceBust) objective->FailTerminally();
    isHandlingTerminalFail = false;

    variables.GameOverCameraType = GameOverCamType::LAST_CAR_POSITION;
    // The car is retired while the race still runs for the player, before the call that ends it.
    scene.carRacePositionCalculator->Retire(variables.PlayerTransform());
    scene.EndRaceForPlayer();
}
