#include "economy/events/race_events_manager.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/category_unlocks.h"
#include "economy/events/race_event_controller.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/unbiased_timer.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(RaceEventsManager) { FIELD(eventControllerBases); }

namespace {

// A copy: who hears of an event may change the list.
List<Ref<RaceEvent>> RunningEvents() { return AllRaceListHolders_SO::Instance()->EventRaceCategoryLists; }

}  // namespace

void RaceEventsManager::InitAwake() {
    const auto minutes = GlobalVariablesHolder_SO::Instance()->GetRemoteVariable<RemoteConfig_SO<int>>("event_ticketrefill");
    ticketRefillSeconds = minutes ? std::max(ToInt(minutes->GetValue() * 60.0), 0) : 0;
    raceCategoryUnlockController = New<RaceCategoryUnlockController>();
}

void RaceEventsManager::OnEnableInit() {
    namespace Cars = Quenbrel::CarSystem::EventManager;
    raceCategoryUnlockController->OnEnableInit();
    for (const auto& event : RunningEvents()) WatchStartOrEnd(event);
    subscriptions.Add(Cars::OnRaceCategoriesUnlocked, Bind<&RaceEventsManager::OnCategoriesUnlocked>(this));
    subscriptions.Add(Cars::OnTicketUpdated, Bind<&RaceEventsManager::CheckTickets>(this));
    subscriptions.Add(Cars::OnEventStarted, Bind<&RaceEventsManager::OnEventStarted>(this));
    subscriptions.Add(Cars::OnEventRegistered, Bind<&RaceEventsManager::OnEventRegistered>(this));
    subscriptions.Add(Cars::OnEventFinished, Bind<&RaceEventsManager::OnEventFinished>(this));
    subscriptions.Add(Cars::OnEventBought, Bind<&RaceEventsManager::OnEventBought>(this));
    for (const auto& controller : eventControllerBases) controller->OnEnableInit();
    EndEventsOfTheFuture();
    RemoveEventsWithoutRaces();
    for (const auto& event : RunningEvents()) CatchUpTickets(event);
}

void RaceEventsManager::OnDisableInit() {
    raceCategoryUnlockController->OnDisableInit();
    subscriptions.Clear();
    for (const auto& controller : eventControllerBases) controller->OnDisableInit();
    for (const auto& event : RunningEvents()) ForgetTimersOf(*event);
}

// They have begun while the clock was ahead, and would stay closed until then.
void RaceEventsManager::EndEventsOfTheFuture() {
    for (const auto& event : RunningEvents())
        if (!event->StartTime->IsTimerZero()) End(event);
}

void RaceEventsManager::End(const Ref<RaceEvent>& event) {
    ForgetTimersOf(*event);
    AllRaceListHolders_SO::Instance()->UnRegisterEventCategory(event);
}

void RaceEventsManager::RemoveEventsWithoutRaces() {
    for (const auto& event : RunningEvents()) {
        if (event->IsDataReady) continue;
        ForgetTimersOf(*event);
        AllRaceListHolders_SO::Instance()->EventRaceCategoryLists.Remove(event);
    }
}

// --- timers ---

void RaceEventsManager::Watch(const Timer& timer) {
    Forget(timer);
    timer->OnTimerFinished += Bind<&RaceEventsManager::OnTimerFinished>(this);
    Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(timer, false);
}

void RaceEventsManager::Forget(const Timer& timer) {
    if (!timer) return;
    timer->OnTimerFinished -= Bind<&RaceEventsManager::OnTimerFinished>(this);
    Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(timer);
}

void RaceEventsManager::WatchStartOrEnd(const Ref<RaceEvent>& event) {
    Watch(event->StartTime->status == UnbiasedTimerStatus::USER_HAS_SEEN ? event->EndTime : event->StartTime);
}

void RaceEventsManager::ForgetTimersOf(const RaceEvent& event) {
    for (const Timer& timer : {event.StartTime, event.EndTime, event.TicketUnbiasedTimer}) Forget(timer);
}

void RaceEventsManager::OnTimerFinished(Timer timer) {
    const auto& catalogue = AllRaceListHolders_SO::Instance();
    timer->SetStatus(UnbiasedTimerStatus::USER_HAS_SEEN);
    Forget(timer);
    catalogue->SaveAtEndOfTheFrame();
    for (const auto& event : RunningEvents()) {
        if (timer == event->StartTime) {
            CheckTickets(event);
            Quenbrel::CarSystem::EventManager::EventStarted(event);
        } else if (timer == event->EndTime) {
            End(event);
        } else if (timer == event->TicketUnbiasedTimer) {
            event->SetTicketAmount(event->TicketAmount() + 1);  // which starts the wait for the next
        }
    }
}

// --- what the hub tells ---

Ref<RaceEventControllerBase> RaceEventsManager::ControllerOf(const RaceEvent& event) const {
    for (const auto& controller : eventControllerBases)
        if (controller->RaceEventType() == event.RaceEventType) return controller;
    return {};
}

void RaceEventsManager::OnEventRegistered(Ref<RaceEvent> event) {
    WatchStartOrEnd(event);
    UnlockCategoriesOf(*event);
}

void RaceEventsManager::OnEventStarted(Ref<RaceEvent> event) {
    if (const auto controller = ControllerOf(*event)) controller->OnEventStarted(event);
    Watch(event->EndTime);
}

void RaceEventsManager::OnEventFinished(Ref<RaceEvent> event) {
    if (const auto controller = ControllerOf(*event)) controller->OnEventFinished(event);
}

void RaceEventsManager::OnEventBought(Ref<RaceEvent> event) {
    if (const auto controller = ControllerOf(*event)) controller->OnEventBought(event);
}

void RaceEventsManager::OnCategoriesUnlocked(List<Ref<RaceCategoryListHolder_SO>> opened) {
    for (const auto& controller : eventControllerBases) controller->CategoriesUnlocked(opened);
}

void RaceEventsManager::UnlockCategoriesOf(const RaceEvent& event) {
    const auto analytics = AnalyticsManager::Instance();
    for (const auto& series : event.GetCategories()) {
        if (series->IsUnlocked || !raceCategoryUnlockController->IsCategoryUnlocked(series)) continue;
        series->IsUnlocked = true;
        if (analytics && analytics->TryMarkOnce("schema:event_category_unlocked:" + series->id))
            analytics->LogProgress("category_unlocked", series->id, ChapterNumberOf(series));
    }
}

// --- tickets ---

// The timer runs just while tickets are missing.
void RaceEventsManager::CheckTickets(Ref<RaceEvent> event) {
    Timer& timer = event->TicketUnbiasedTimer;
    const bool isRunning = UnbiasedTimerObjectNullCheckHelper::NotNullAndNotCompleted(timer);
    const bool isFull = event->TicketAmount() >= event->MaxTicket();
    if (!isFull && !isRunning) {
        Forget(timer);
        timer = UnbiasedTimerObject::CreateTimerObject("ticket_" + event->id, static_cast<float>(ticketRefillSeconds));
        Watch(timer);
    } else if (isFull && isRunning) {
        Forget(timer);
        timer->SetEndDateTime(DateTime::Earliest());
    }
}

// For the time in which the game was closed.
void RaceEventsManager::CatchUpTickets(const Ref<RaceEvent>& event) {
    if (!event->IsStarted() || event->TicketAmount() >= event->MaxTicket()) return;
    const Timer timer = event->TicketUnbiasedTimer;
    if (!timer) return CheckTickets(event);
    if (!timer->IsTimerZero()) return Watch(timer);
    const double more = ticketRefillSeconds > 0 ? std::floor(-timer->RemainingTimeSpan().TotalSeconds() / ticketRefillSeconds) : 0;
    event->SetTicketAmount(ToInt(event->TicketAmount() + 1 + more));
}
