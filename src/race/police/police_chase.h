#pragma once

#include "foundation/events/subscriptions.h"
#include "race/police/police_catch_stinger.h"
#include "race/police/police_chase_session.h"

class FloatVariable;
class RaceContinueManager;

// A chase within the race: the session, its sound, and the offer to go on after a bust. Whoever makes one disposes of it.
class PoliceChase : public Object {
public:
    // `onArrested` hears of a bust that no continue has undone.
    PoliceChase(PoliceChaseSession chaseSession, Transform& owner, Handler<> onArrested);

    PoliceChaseSession session;
    PoliceCatchStinger stinger;

    void Tick(float deltaTime);  // while the player races
    void Dispose();

private:
    static RaceContinueManager& Continues();
    void Arrest();
    void ContinueAfterBusted();
    void OnRaceIsOverForCar(Ref<Transform> car, Ref<FloatVariable>);
    void OnGamePaused(bool paused) { stinger.SetPaused(paused); }

    Handler<> onArrested;
    bool bustTriggered = false;  // it is in the hands of an offer, or final
    Subscriptions subscriptions{this};
};
