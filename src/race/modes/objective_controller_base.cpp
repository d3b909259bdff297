/*
 * Takes one objective through the race: reset when it is assigned, updated while the player
 * drives, finalized at the end. Init must come before OnEnableInit, which listens to the objective
 * only if there is one. Two flags, set by the start and finalize events, open and close the frame
 * updates that derived judges receive.
 */
#include "race/modes/objective_controller_base.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/objective_base.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

void ObjectiveController_Base::Init(const Ref<ObjectiveBase>& objective) {
    const ActiveRaceVariablesHolder_SO& race = *ActiveRaceVariablesHolder_SO::Instance();
    judged = objective;
    // The objective belongs to the race and may still carry the result of an earlier drive.
    judged->SetState(false);
    judged->InitBeforeRace(race.selectedRaceCategoryListHolder, race.PlayedRace, race.SelectedCarDatabase(), race.trackSo);
}

void ObjectiveController_Base::FirstInit() {
    registry = ReferenceManager_RacingSystem::Instance();
    player = registry->playerActiveCarDravikValuesHolder;
}

void ObjectiveController_Base::OnEnableInit() {
    MonoInit_Base::OnEnableInit();
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&ObjectiveController_Base::OnOnRaceStarted>(this));
    subscriptions.Add(InGameHub::OnFinalizeObjectiveStates, Bind<&ObjectiveController_Base::OnFinalizeObjectiveStates>(this));
    if (judged)
        subscriptions.Add(judged->OnObjectiveTerminallyFailed,
                          Bind<&ObjectiveController_Base::OnObjectiveTerminallyFailed>(this));
}

void ObjectiveController_Base::OnDisableInit() {
    MonoInit_Base::OnDisableInit();
    subscriptions.Clear();
}

void ObjectiveController_Base::OnObjectiveTerminallyFailed(Ref<ObjectiveBase> objective) {
    // Passes the objective's own event on to the hub, where GameModeManager decides whether the
    // race ends.
    InGameHub::ObjectiveFailedTerminally(objective);
}

void ObjectiveController_Base::UpdateInit(float deltaTime) {
    // The player's own finish stops the updates even before the objectives are finalized, so a
    // live state no longer changes after it.
    if (isRaceStarted && !isRaceEnd && !player->isRaceOverForThisCar->Value) UpdateOnRace(deltaTime);
}

bool ObjectiveController_Base::PredictSuccess() const { return judged->IsAchieved; }
// A final failure outweighs the prediction, even if the player now meets the goal again.
bool ObjectiveController_Base::WouldSucceed() const { return !judged->IsTerminallyFailed && PredictSuccess(); }
