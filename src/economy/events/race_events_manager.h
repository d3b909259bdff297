/*
 * Declares a manager driven by callbacks: events that are registered, started, finished or bought,
 * series that open, and timers that run out each have a handler. Timers are held by shared
 * reference, with one private method to watch a timer and another to forget it. A correction of
 * the trusted time comes in from outside, through the one public method that is not an init hook.
 */
#pragma once

#include "engine/core/list.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class RaceCategoryListHolder_SO;
class RaceCategoryUnlockController;
class RaceEvent;
class RaceEventControllerBase;
class UnbiasedTimerObject;

// Keeps the timed events going: starts and ends them, opens their series and refills their tickets.
class RaceEventsManager : public SubManager {
public:
    List<Ref<RaceEventControllerBase>> eventControllerBases;
    Ref<RaceCategoryUnlockController> raceCategoryUnlockController;
    int ticketRefillSeconds = 0;  // for one

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void EndEventsOfTheFuture();  // after the trusted time was put right

private:
    using Timer = Ref<UnbiasedTimerObject>;
    void Watch(const Timer& timer);
    void Forget(const Timer& timer);
    void WatchStartOrEnd(const Ref<RaceEvent>& event);
    void ForgetTimersOf(const RaceEvent& event);
    void End(const Ref<RaceEvent>& event);
    // Taken by value, so the call holds its own reference and the timer stays alive even if its
    // other holders let go meanwhile.
    void OnTimerFinished(Timer timer);

    void OnEventRegistered(Ref<RaceEvent> event);
    void OnEventStarted(Ref<RaceEvent> event);
    void OnEventFinished(Ref<RaceEvent> event);
    void OnEventBought(Ref<RaceEvent> event);
    void OnCategoriesUnlocked(List<Ref<RaceCategoryListHolder_SO>> opened);
    Ref<RaceEventControllerBase> ControllerOf(const RaceEvent& event) const;
    void UnlockCategoriesOf(const RaceEvent& event);
    void RemoveEventsWithoutRaces();

    void CheckTickets(Ref<RaceEvent> event);
    void CatchUpTickets(const Ref<RaceEvent>& event);

    Subscriptions subscriptions{this};
};
