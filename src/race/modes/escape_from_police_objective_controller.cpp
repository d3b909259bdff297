/*
 * Runs the police chase of an escape race and turns its outcome into the objective's state.
 * Enabling creates the chase, each spawned car with a police agent joins its session, and each
 * race frame advances it and passes on how close the capture is. A bust travels through the hub
 * and comes back here as a terminal failure. Otherwise the objective is settled when states are
 * finalized.
 */
#include "race/modes/escape_from_police_objective_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "cars/spawning/dravik_proxy.h"
#include "foundation/events/hubs.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/police/police_chase.h"
#include "race_ai/core/police_chase_agent.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(EscapeFromPoliceObjectiveController) {}

void EscapeFromPoliceObjectiveController::OnEnableInit() {
    ObjectiveController_Base::OnEnableInit();
    subscriptions.Add(InGameHub::OnPlayerBustedByPolice,
                      Bind<&EscapeFromPoliceObjectiveController::OnPlayerBustedByPolice>(this));
    subscriptions.Add(CarHub::OnAICarSpawned, Bind<&EscapeFromPoliceObjectiveController::OnAICarSpawned>(this));
    // Difficulty is handed over as a function, so the session can ask for the value of the moment.
    PoliceChaseSession session([] { return ActiveRaceVariablesHolder_SO::Instance()->Difficulty04(); }, true);
    chase = New<PoliceChase>(std::move(session), *transform, [] { InGameHub::PlayerBustedByPolice(); });
}

void EscapeFromPoliceObjectiveController::OnDisableInit() {
    ObjectiveController_Base::OnDisableInit();
    // The member is emptied before Dispose runs, so nothing finds a half-closed chase through it.
    if (chase) std::exchange(chase, nullptr)->Dispose();
    policeCarIndex = 0;
}

void EscapeFromPoliceObjectiveController::OnAICarSpawned(Ref<IDravikProxy> car) {
    const Ref<IPoliceChaseAgent> agent = car->carTransform()->GetInChildren<IPoliceChaseAgent>();
    // A car without a police agent is left out and uses up no index.
    if (!agent) return;
    chase->stinger.EnsureSource();
    // Profiles go by the order in which police cars spawn: the first takes 0, the second 1.
    chase->session.RegisterPolice(agent, car->carTransform(), objective->GetPoliceBehaviorProfile(policeCarIndex++));
}

void EscapeFromPoliceObjectiveController::UpdateOnRace(float deltaTime) {
    chase->Tick(deltaTime);
    // Read after Tick, so the objective gets this frame's capture and not the last one's.
    objective->SetCaptureNormalized(chase->session.CaptureNormalized());
}

void EscapeFromPoliceObjectiveController::OnPlayerBustedByPolice() {
    // A bust after the player's race is over must not undo the result.
    if (player->isRaceOverForThisCar->Value) return;
    registry->activeRaceVariablesHolder->EndedByPoliceBust = true;
    objective->FailTerminally();
}

bool EscapeFromPoliceObjectiveController::PredictSuccess() const {
    // A finish time above 0 counts as having finished.
    return player->raceFinishTime->Value > 0 && !registry->raceTimeManager->IsTimeEnded;
}

void EscapeFromPoliceObjectiveController::OnFinalizeObjectiveStates() {
    ObjectiveController_Base::OnFinalizeObjectiveStates();
    if (PredictSuccess()) objective->SetState(true);
    else objective->FailTerminally();
}
