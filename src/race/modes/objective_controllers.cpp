/*
 * Judges places, finish times, risk scores and speed traps by comparing the player's values with
 * the objective's target. Some keep the objective's state or score current through UpdateOnRace;
 * at the end PredictedObjectiveController turns PredictSuccess into the verdict.
 */
#include "race/modes/objective_controllers.h"

#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/scoring/risk_score_controller.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(BeatOpponentObjectiveController) {}
DESCRIBE(FinishFirstObjectiveController) {}
DESCRIBE(TimeTrialObjectiveController) {}
DESCRIBE(RiskScoreObjectiveController) {}
DESCRIBE(SpeedTrapObjectiveController) {}

void BeatOpponentObjectiveController::FirstInit() {
    ObjectiveController_Base::FirstInit();
    // Needs SetObjective to have run, since the opponent comes from the objective.
    opponent = objective->OpponentActiveCarDravikVariablesHolderSO();
}

// The smaller place is the better one: 1 is ahead of 2.
bool BeatOpponentObjectiveController::IsAhead() const { return player->position->Value < opponent->position->Value; }
void BeatOpponentObjectiveController::UpdateOnRace(float) { objective->SetState(IsAhead()); }

// The clock moves from frame to frame; the places know who was first within one.
bool BeatOpponentObjectiveController::PredictSuccess() const {
    const float mine = player->raceFinishTime->Value, his = opponent->raceFinishTime->Value;
    // A time of 0 means not finished. With 92.4 against 0 the player wins, with 92.4 against 92.4
    // the places decide, and before his own finish he never does, even in the lead.
    return mine > 0 && (his <= 0 || mine < his || (mine == his && IsAhead()));
}

void FinishFirstObjectiveController::UpdateOnRace(float) { objective->SetState(PredictSuccess()); }
bool FinishFirstObjectiveController::PredictSuccess() const { return player->position->Value < 2; }

bool TimeTrialObjectiveController::PredictSuccess() const {
    const float seconds = player->raceFinishTime->Value;
    // With a target of 90 and a bonus of 5, a time of 95 still counts. The test for 0 keeps an
    // unfinished race from passing as the fastest.
    return seconds > 0 && seconds <= objective->TargetFinishSeconds() + registry->raceTimeManager->BonusSeconds;
}

void RiskScoreObjectiveController::OnOnRaceStarted() {
    // The base sets isRaceStarted; without it UpdateOnRace would never be called.
    ObjectiveController_Base::OnOnRaceStarted();
    if (const auto risk = RiskScoreController::Instance()) risk->Activate();
}

float RiskScoreObjectiveController::CurrentScore() const {
    const Ref<RiskScoreController> risk = RiskScoreController::Instance();
    // Without a risk controller the score last stored in the objective stands.
    return risk ? risk->TotalScore() : objective->currentScore;
}

void RiskScoreObjectiveController::UpdateOnRace(float) { objective->SetCurrentScore(CurrentScore()); }
bool RiskScoreObjectiveController::PredictSuccess() const { return CurrentScore() >= objective->TargetScore(); }

void RiskScoreObjectiveController::OnFinalizeObjectiveStates() {
    objective->SetCurrentScore(CurrentScore());
    // The verdict reads the score from the risk controller, so that one is deactivated only
    // afterwards.
    PredictedObjectiveController::OnFinalizeObjectiveStates();
    if (const auto risk = RiskScoreController::Instance()) risk->Deactivate();
}

bool SpeedTrapObjectiveController::PredictSuccess() const {
    // A high average over some of the traps is not enough; one missed trap fails it.
    return objective->AllTrapsPassed() && objective->CurrentAverageKmh() >= objective->TargetAverageSpeedKmh();
}
