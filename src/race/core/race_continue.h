// The offer to go on with a race that is about to be lost.
//
//     if (!continues.TryOffer(RaceContinueReason::TimeUp, fail, goOn)) fail();
#pragma once

#include "career/catalogue/race_types.h"
#include "engine/events/event.h"

class RaceContinueManager;
class RaceContinueOffer;
struct RaceContinueSettings;

// One offer, as the screen gets it. The player's answer is ApplyReward and then Resume, or Decline.
class RaceContinueRequest : public Object {
public:
    RaceContinueReason Reason = RaceContinueReason::TimeUp;
    Ref<RaceContinueOffer> Offer;
    const RaceContinueSettings* Settings = nullptr;  // of the race constants
    bool CanContinue = false;         // otherwise the race is lost already, and the offer is only shown
    float BustCaptureNormalized = 0;  // 0 to 1
    bool IsResolved = false;

    void ApplyReward();  // undoes the failure; the game stays paused
    void Resume();
    void Decline();
    void Close();  // whichever of the two fits

private:
    friend class RaceContinueManager;
    void Resolve();

    Ref<RaceContinueManager> owner;
    Handler<> commitFail, applyContinue;
    bool rewardApplied = false;
};

// Decides whether an offer is made, and holds the pause while it stands. One for each race.
class RaceContinueManager : public Object {
public:
    RaceContinueManager(GameMode gameMode, bool isMultiplayer) : gameMode(gameMode), isMultiplayer(isMultiplayer) {}

    Ref<RaceContinueRequest> ActiveRequest;
    bool IsOfferActive() const { return static_cast<bool>(ActiveRequest); }
    int ContinuesUsed() const { return continuesUsed; }

    // True: the failure is in the hands of an offer, this one or one that stands already. False: the caller fails the race.
    bool TryOffer(RaceContinueReason reason, Handler<> commitFail, Handler<> applyContinue, float bustCaptureNormalized = 0);
    void OfferOrFail(RaceContinueReason reason, Handler<> commitFail, Handler<> applyContinue, float bustCaptureNormalized = 0);
    void Dispose();

private:
    friend class RaceContinueRequest;
    void OnResolved(const RaceContinueRequest& request);
    void SetPaused(bool pause);

    GameMode gameMode;
    bool isMultiplayer;
    int continuesUsed = 0;  // for whatever reason
    bool isPaused = false;
};
