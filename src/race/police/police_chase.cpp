/*
 * Joins the capture, its sound and the offer to continue into one chase. Tick advances the session
 * and passes the result to the stinger until the player is busted, then hands the bust to the
 * continue manager. From there either Arrest ends it through the owner's handler, or
 * ContinueAfterBusted sets the chase going again.
 */
#include "race/police/police_chase.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/constants/race_rules.h"
#include "foundation/events/hubs.h"
#include "presentation/lights/siren/car_siren_ground_light.h"
#include "race/core/race_continue.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/modes/game_mode_manager.h"

PoliceChase::PoliceChase(PoliceChaseSession chaseSession, Transform& owner, Handler<> onArrested)
    : session(std::move(chaseSession)), stinger(owner), onArrested(std::move(onArrested)) {
    subscriptions.Add(RaceHub::OnRaceIsOverForCar, Bind<&PoliceChase::OnRaceIsOverForCar>(this));
    subscriptions.Add(CommonHub::OnGamePaused, Bind<&PoliceChase::OnGamePaused>(this));
}

void PoliceChase::Dispose() {
    // The events go first, so that none reaches the stinger after it has been disposed of.
    subscriptions.Clear();
    stinger.Dispose();
    session.Dispose();
}

RaceContinueManager& PoliceChase::Continues() {
    return *ReferenceManager_RacingSystem::Instance()->gameModeManager->RaceContinue;
}

void PoliceChase::Tick(float deltaTime) {
    const Ref<Transform> player = ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform();
    if (bustTriggered || !player || session.PoliceCount() == 0) return;
    if (!session.IsBusted()) {
        const PoliceChaseSession::Step step = session.Tick(deltaTime, player->Position());
        stinger.Update(step.perimeterBreached, session.ScaledBustedDuration(), session.CaptureTime());
    }
    // Behind another offer the bust waits for its turn: that one's continue would not undo it.
    if (!session.IsBusted() || Continues().IsOfferActive()) return;
    // Set before the offer is made: if a callback ran at once and cleared the flag, setting it
    // afterwards would block Tick for good.
    bustTriggered = true;
    Continues().OfferOrFail(RaceContinueReason::Busted, Bind<&PoliceChase::Arrest>(this),
                            Bind<&PoliceChase::ContinueAfterBusted>(this), session.CaptureNormalized());
}

void PoliceChase::Arrest() {
    CarSirenGroundLight::ClearPlayerPosition();
    onArrested();
}

void PoliceChase::ContinueAfterBusted() {
    const RaceContinueRequest& request = *Continues().ActiveRequest;
    session.ReduceCapture(request.Offer->bustReduceRatio);
    stinger.Stop();
    // The player is reset before the police, because they are placed relative to the player's car.
    // Grace comes after that, and clearing the flag last lets Tick run again.
    RaceHub::ResetPlayerCar(ActiveRaceVariablesHolder_SO::Instance()->PlayerTransform());
    session.RespawnAllBehindPlayer(request.Settings->policeRespawnBehindDistance);
    session.BeginGrace(request.Settings->policeGraceAfterContinue);
    bustTriggered = false;
}

void PoliceChase::OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable>) {
    // After a bust the sound is left to play on; the end of another car's race does not concern
    // it.
    if (!bustTriggered && ActiveRaceVariablesHolder_SO::Instance()->IsPlayer(car)) stinger.FadeOut();
}
