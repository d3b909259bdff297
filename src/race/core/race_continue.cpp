/*
 * Offers the player a way to go on when the race is about to fail, and runs the matching handler
 * for the answer. TryOffer builds a request and pauses the game if continuing is possible. The
 * request then takes ApplyReward and Resume, or Decline, and Resolve hands it back to the manager,
 * which lifts the pause.
 */
#include "race/core/race_continue.h"

#include "career/constants/race_constants.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"

// True means the failure is dealt with here; false leaves it to the caller, as OfferOrFail shows.
// While an offer is active, the new handlers are dropped.
bool RaceContinueManager::TryOffer(RaceContinueReason reason, Handler<> commitFail, Handler<> applyContinue,
                                   float bustCaptureNormalized) {
    if (IsOfferActive()) return true;
    if (isMultiplayer || ReferenceManager_RacingSystem::Instance()->IsPlayerRaceOver()) return false;
    const RaceConstants_SO& constants = *RaceConstants_SO::Instance();
    const Ref<RaceContinueOffer> offer = constants.GetRaceContinueOffer(gameMode, reason);
    if (!offer || !InGameHub::HasRaceContinueListener()) return false;

    const Ref<RaceContinueRequest> request = ActiveRequest = New<RaceContinueRequest>();
    request->Reason = reason;
    request->Offer = offer;
    request->Settings = &constants.raceContinue;
    request->CanContinue = offer->showRewarded && continuesUsed < constants.raceContinue.maxContinuesPerRace;
    request->BustCaptureNormalized = bustCaptureNormalized;
    request->owner = this;
    request->commitFail = commitFail;
    request->applyContinue = applyContinue;

    // If continuing is impossible, the race fails at once and the offer is still announced,
    // without a pause.
    if (request->CanContinue) SetPaused(true);
    else commitFail();
    InGameHub::RaceContinueOffered(request);
    return true;
}

void RaceContinueManager::OfferOrFail(RaceContinueReason reason, Handler<> commitFail, Handler<> applyContinue,
                                      float bustCaptureNormalized) {
    if (!TryOffer(reason, commitFail, applyContinue, bustCaptureNormalized)) commitFail();
}

void RaceContinueManager::OnResolved(const RaceContinueRequest& request) {
    if (ActiveRequest == &request) ActiveRequest = nullptr;
    SetPaused(false);
}

void RaceContinueManager::Dispose() {
    SetPaused(false);
    if (ActiveRequest) ActiveRequest->IsResolved = true;  // a late answer finds no race any more
    ActiveRequest = nullptr;
}

void RaceContinueManager::SetPaused(bool pause) {
    // The event is sent only on a change, so resolving an offer that never paused sends none.
    if (std::exchange(isPaused, pause) != pause) CommonHub::PauseGame(pause);
}

void RaceContinueRequest::ApplyReward() {
    if (IsResolved || rewardApplied || !CanContinue) return;
    // Set before the handler runs, so a second call neither counts nor applies again.
    rewardApplied = true;
    ++owner->continuesUsed;
    applyContinue();
}

void RaceContinueRequest::Resume() {
    if (!IsResolved && rewardApplied) Resolve();
}

void RaceContinueRequest::Decline() {
    if (IsResolved || rewardApplied) return;
    const Ref<RaceContinueRequest> keep = this;  // the manager lets go of it
    Resolve();
    // Without CanContinue the fail handler has already run in TryOffer.
    if (CanContinue) commitFail();
}

void RaceContinueRequest::Close() { rewardApplied ? Resume() : Decline(); }

void RaceContinueRequest::Resolve() {
    IsResolved = true;
    std::exchange(owner, nullptr)->OnResolved(*this);
}
