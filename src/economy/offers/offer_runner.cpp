/*
 * Keeps the saved list of running offers in step with the clock. Triggers announce an offer
 * through the OnRunOffer event, RunOffer checks it, saves the run and watches its timer, and when
 * a timer ends the finished runs are removed and the pools may start their next offer. Counts and
 * dates are kept per offer name and outlast the runs. InitAwake must come before OnEnableInit,
 * which relies on each saved run having a timer.
 */
#include "economy/offers/offer_runner.h"

#include "economy/offers/offer_triggers.h"
#include "economy/offers/running_offer.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/unbiased_timer.h"

DESCRIBE(OfferRunner) { FIELD(offerSettings); }

namespace {

// Among an offer's variables, in seconds: when its last run ends (of all time), and when the present one began (of the run).
constexpr std::string_view kLastEndKey = "end", kStartKey = "start";

// Asking is enough to create the entry, so a name that is new gets one even from a const method.
// The variables of all time are made an object here, so callers can look up and set keys without a
// check.
OfferSaveVariables& CountsOf(const std::string& offerName) {
    auto& counts = StoreVariables_SO::Instance()->OfferSaveVariables[offerName];
    if (!counts) counts = New<OfferSaveVariables>();
    if (!counts->AllTimeVariables.IsObject()) counts->AllTimeVariables = Json::Object();
    return *counts;
}

DateTime DateIn(const Json& seconds) {
    // A date that was never saved reads as the earliest one: an offer that has not run yet counts
    // as having waited longest, and a run without a start does not lie in the future.
    return seconds.IsNumber() ? DateTime::FromUnixSeconds(ToInt64(seconds.AsNumber())) : DateTime::Earliest();
}

DateTime LastEndOf(const std::string& offerName) { return DateIn(CountsOf(offerName).AllTimeVariables[kLastEndKey]); }

}  // namespace

void OfferRunner::InitAwake() {
    auto& runs = StoreVariables_SO::Instance()->RunningOffers;
    // Runs without a timer or without an offer of that name are dropped, since the code below uses
    // run->EndTime unchecked.
    std::erase_if(runs,
                  [this](const auto& run) { return !run || !run->EndTime || !run->Link(offerSettings->Find(run->OfferName)); });
    for (const auto& run : runs) CountsOf(run->OfferName);
}

void OfferRunner::OnEnableInit() {
    // Subscribed before the triggers are enabled, because some of them announce their offer from
    // within their own OnEnableInit.
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnRunOffer, Bind<&OfferRunner::RunOffer>(this));
    subscriptions.Add(Quenbrel::Common::EventManager::OnEnterSegment, [this](std::string) { TendPools(); });
    enabledAt = OnlineTime::Instance().Now();
    // Both clean-ups come before the loop that watches, so no timer is put on a run that is about
    // to go.
    ForgetTheFuture();
    RemoveEndedRuns();
    for (const auto& run : StoreVariables_SO::Instance()->RunningOffers) Watch(run->EndTime);

    const auto remote =
        GlobalVariablesHolder_SO::Instance()->GetRemoteVariable<RemoteConfig_OfferTriggersData_SO>(RemoteTriggersKey);
    triggers =
        remote && !remote->GetValue()->offerTriggers.empty() ? remote->GetValue()->offerTriggers : offerSettings->OfferTriggers;
    // The loops over the triggers dereference each entry.
    std::erase(triggers, nullptr);
    for (const auto& trigger : triggers) trigger->OnEnableInit();
    TendPools();
}

void OfferRunner::OnDisableInit() {
    subscriptions.Clear();
    // The lists are emptied before the loops run, so anything called from within finds them empty.
    for (const auto& trigger : std::exchange(triggers, {})) trigger->OnDisableInit();
    for (const auto& timer : std::exchange(timers, {})) {
        // The timers of saved runs live on after this, so a handler left on them would be bound a
        // second time at the next enabling.
        timer->OnTimerFinished -= Bind<&OfferRunner::OnTimerFinished>(this);
        Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(timer);
    }
}

// The triggers wait for moments that were right by the old time.
void OfferRunner::FollowCalendar() {
    // Only a clock that now stands before the moment of enabling calls for a restart; enabling
    // again clears dates that lie ahead and sets the timers anew.
    if (OnlineTime::Instance().Now() >= enabledAt) return;
    OnDisableInit();
    OnEnableInit();
}

// Runs that began while the clock was ahead would last until they end by that clock.
void OfferRunner::ForgetTheFuture() {
    const auto& store = StoreVariables_SO::Instance();
    const DateTime now = OnlineTime::Instance().Now();
    // Walks over a copy, because Remove takes the run out of the list itself.
    for (const auto& run : List(store->RunningOffers))
        if (DateIn(CountsOf(run->OfferName).CurrentRunVariables[kStartKey]) > now) Remove(run);
    for (auto& [name, counts] : store->OfferSaveVariables) {
        const auto isIt = [&](const auto& run) { return run->OfferName == name; };
        // A last end that lies ahead would hold up a pool: saved as one day from now with a
        // cooldown of an hour, the next offer would wait 25 hours. Set to now, it waits one hour.
        // Offers still running keep their end, and runs removed just above are already gone from
        // the list.
        if (LastEndOf(name) > now && std::ranges::none_of(store->RunningOffers, isIt))
            counts->AllTimeVariables.Set(kLastEndKey, now.UnixSeconds());
    }
}

bool OfferRunner::CanRun(const std::string& offerName) const {
    const auto offer = offerSettings->Find(offerName);
    const auto isIt = [&](const auto& run) { return run->OfferName == offerName; };
    // The offer is checked first, so an unknown name gets no entry of counts. With a limit of 3
    // the third purchase is the last, and a limit of 0 keeps the offer from running at all.
    return offer && std::ranges::none_of(StoreVariables_SO::Instance()->RunningOffers, isIt) &&
           CountsOf(offerName).BuyCountTotal < offer->buyLimit;
}

void OfferRunner::RunOffer(std::string offerName, std::optional<DateTime> endTime) {
    const auto offer = offerSettings->Find(offerName);
    if (!offer) return LogWarning("There is no offer called " + offerName);
    RemoveEndedRuns();  // the next run may be announced in the very moment in which the last one ends
    // An end sent with the announcement goes before the offer's own settings.
    const DateTime end = endTime.value_or(offer->offerDurationSettings.EndTime());
    if (end <= OnlineTime::Instance().Now() || !CanRun(offerName)) return;

    CountsOf(offerName).OnNewRun();
    CountsOf(offerName).AllTimeVariables.Set(kLastEndKey, end.UnixSeconds());
    // Written after OnNewRun, so nothing that call does to the variables of the run can lose it.
    // ForgetTheFuture reads it later.
    CountsOf(offerName).CurrentRunVariables.Set(kStartKey, OnlineTime::Instance().Now().UnixSeconds());
    const auto run = RunningOfferBase::Create(offer, end);
    StoreVariables_SO::Instance()->RunningOffers.push_back(run);
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    Watch(run->EndTime);
    // Announced last, so listeners find the run already in the list and its timer watched.
    Quenbrel::StoreSystem::EventManager::NewOfferAdded(run);
}

void OfferRunner::Watch(const Ref<UnbiasedTimerObject>& timer) {
    timers.push_back(timer);
    timer->OnTimerFinished += Bind<&OfferRunner::OnTimerFinished>(this);
    Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(timer, false);
}

// Serves the ends of runs and the cooldowns of pools alike. Ended runs go first, since CanRun
// refuses an offer whose run is still listed.
void OfferRunner::OnTimerFinished(Ref<UnbiasedTimerObject> timer) {
    timers.Remove(timer);
    Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(timer);
    RemoveEndedRuns();
    TendPools();
}

void OfferRunner::RemoveEndedRuns() {
    for (const auto& run : List(StoreVariables_SO::Instance()->RunningOffers))
        if (run->EndTime->IsTimerZero()) Remove(run);
}

void OfferRunner::Remove(const Ref<RunningOfferBase>& run) {
    // The timer may not be watched, either because enabling has not reached that point or because
    // OnTimerFinished has already let it go; then only the run is removed.
    if (timers.Remove(run->EndTime)) Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(run->EndTime);
    StoreVariables_SO::Instance()->RunningOffers.Remove(run);
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    Quenbrel::StoreSystem::EventManager::OfferRemoved(run);
}

void OfferRunner::TendPools() {
    for (const auto& trigger : triggers)
        if (const auto pool = trigger.As<PooledOfferTrigger>()) TendPool(*pool);
}

// One offer of a pool runs at a time; after the cooldown comes the one that has waited longest.
void OfferRunner::TendPool(const PooledOfferTrigger& pool) {
    // A pool without a segment is open to all players.
    if (!pool.segmentName.empty() && !GlobalVariablesHolder_SO::Instance()->ActiveSegments.Contains(pool.segmentName)) return;
    DateTime lastEnd;
    const OfferReference* next = nullptr;
    for (const OfferReference& offer : pool.offers) {
        // Offers that cannot run count here too. The end is saved when a run starts, so while one
        // runs lastEnd lies ahead and holds back the others: an end at 12:00 with a cooldown of
        // 3600 makes the next due at 13:00. On a tie the offer listed first is taken.
        lastEnd = std::max(lastEnd, LastEndOf(offer.offerName));
        if (CanRun(offer.offerName) && (!next || LastEndOf(offer.offerName) < LastEndOf(next->offerName))) next = &offer;
    }
    if (!next) return;
    const DateTime due = lastEnd.AddSeconds(pool.cooldown);
    // TendPools runs whenever a segment is entered or a timer ends, so without this test timers
    // for the same moment would pile up. Pools due together can share one, as its end tends them
    // all.
    const auto endsThen = [&](const auto& timer) { return timer->EndDateTime() == due; };
    if (due <= OnlineTime::Instance().Now()) RunOffer(next->offerName, {});
    else if (std::ranges::none_of(timers, endsThen))
        Watch(UnbiasedTimerObject::CreateTimerObject(Format("OPT_{0}", due.Ticks()), due));
}
