/*
 * Decides whether a delivery succeeds, from the damage to the load and the player's finish.
 * Crashes and scrapes arrive as events and cooling is drained each frame, and all three lead to
 * OnConditionFailed when the objective reports that its condition gave out. That asks the continue
 * manager for an offer, which ends in a terminal failure or in a restored load with a short grace.
 * A valid finish sets isDelivered, and from then on damage no longer counts.
 */
#include "race/modes/delivery_objective_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/constants/race_constants.h"
#include "foundation/events/hubs.h"
#include "race/core/race_continue.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_manager.h"

DESCRIBE(DeliveryObjectiveController) {}

void DeliveryObjectiveController::OnEnableInit() {
    ObjectiveController_Base::OnEnableInit();
    subscriptions.Add(RaceHub::OnRaceIsOverForCar, Bind<&DeliveryObjectiveController::OnRaceIsOverForCar>(this));
    subscriptions.Add(InGameHub::OnPlayerCrash, Bind<&DeliveryObjectiveController::OnPlayerCrash>(this));
    subscriptions.Add(InGameHub::OnPlayerScrape, Bind<&DeliveryObjectiveController::OnPlayerScrape>(this));
}

void DeliveryObjectiveController::OnDisableInit() {
    ObjectiveController_Base::OnDisableInit();
    // Cleared on disabling, so that a later race starts undelivered and without leftover grace.
    isDelivered = false;
    damageGraceUntil = 0;
}

RaceContinueManager& DeliveryObjectiveController::Continues() const { return *registry->gameModeManager->RaceContinue; }

// Covers crashes and scrapes after delivery, during the grace and while an offer is open. Cooling
// has its own test and goes on during the grace.
bool DeliveryObjectiveController::IgnoresDamage() const {
    return isDelivered || Time::Now() < damageGraceUntil || Continues().IsOfferActive();
}

void DeliveryObjectiveController::OnPlayerCrash(CrashInfo crash) {
    // The test for ignored damage comes first, because ApplyCrash already changes the objective.
    if (!IgnoresDamage() && objective->ApplyCrash(crash, RaceConstants_SO::Instance()->crash)) OnConditionFailed();
}

void DeliveryObjectiveController::OnPlayerScrape(float seconds, CrashInfo window) {
    if (!IgnoresDamage() && objective->ApplyScrape(seconds, window, RaceConstants_SO::Instance()->crash)) OnConditionFailed();
}

void DeliveryObjectiveController::UpdateOnRace(float deltaTime) {
    if (isDelivered || Continues().IsOfferActive()) return;  // a failure behind another offer would never be heard of
    // The rate is per second, so a rate of 2 over a frame of 0.02 s drains 0.04.
    if (objective->DrainCondition(objective->coolingPerSec * deltaTime, DeliveryDamageCause::Cooling)) OnConditionFailed();
    objective->TickRecovery(deltaTime);
}

// Hands over both outcomes: the first is run when the race is not continued, the second when it
// is.
void DeliveryObjectiveController::OnConditionFailed() {
    Continues().OfferOrFail(RaceContinueReason::ConditionFailed, Bind<&ObjectiveBase::FailTerminally>(objective),
                            Bind<&DeliveryObjectiveController::ContinueAfterConditionFailed>(this));
}

void DeliveryObjectiveController::ContinueAfterConditionFailed() {
    const RaceContinueRequest& request = *Continues().ActiveRequest;
    objective->RestoreAfterContinue(request.Offer->restoreCrashes);
    RaceHub::ResetPlayerCar(registry->activeRaceVariablesHolder->PlayerTransform());
    // Counted in game time from the moment of continuing, so crashes and scrapes straight after
    // the reset do no harm.
    damageGraceUntil = Time::Now() + request.Settings->conditionGraceAfterContinue;
}

void DeliveryObjectiveController::OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable>) {
    if (!registry->activeRaceVariablesHolder->IsPlayer(car)) return;
    // A finish after time has ended, or with a load that can no longer take damage, is no
    // delivery. It leaves isDelivered false, and the final check then fails the objective.
    if (isDelivered || registry->raceTimeManager->IsTimeEnded || !objective->CanTakeDamage()) return;
    isDelivered = true;
    objective->SetState(true);
}

void DeliveryObjectiveController::OnFinalizeObjectiveStates() {
    ObjectiveController_Base::OnFinalizeObjectiveStates();
    // Also catches a race that ended without the player reaching the finish.
    if (!isDelivered) objective->FailTerminally();
}
