/*
 * Holds the triggers that decide when an offer is announced, with the conditions some of them wait
 * for and the short keys they are saved under. Timed triggers join a clock and conditions in
 * TryRun, whichever of the two is ready last; segment triggers look at the segments the player is
 * in, enters or leaves. What they announce goes out as a RunOffer event, and whether a run really
 * starts is for OfferRunner to say. Enabling subscribes and starts timers, and disabling has to
 * undo it before the next enabling.
 */
#include "economy/offers/offer_triggers.h"

#include "cars/catalogue/all_cars_database.h"
#include "economy/offers/cron_schedule.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/store_variables.h"
#include "engine/storage/encoding.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/save/id_converters.h"
#include "foundation/time/unbiased_timer.h"

DESCRIBE_ENUM(OfferTriggerType, SegmentActionOfferTrigger, PooledOfferTrigger, SegmentDelayedActionOfferTrigger,
              IntervalOfferTrigger, DateRangeTrigger, ChapterRaceOfferTrigger, EventRaceOfferTrigger);
DESCRIBE_ENUM(OfferConditionType, CarNotUnlockedCondition);
DESCRIBE_ENUM(CardUnlockStatus, LOCKED, LOCKED_BUT_UNLOCKABLE, UNLOCKED);
DESCRIBE_ENUM(DelayType, Session, Seconds);
// The short keys are the saved form, here and below: a changed key no longer finds the data
// already written or sent.
DESCRIBE(OfferReference) { FIELD(offerName).Saved("n"); }
DESCRIBE(OfferTriggerCondition) { Property("OfferConditionType", &Self::OfferConditionType).Saved("l"); }
DESCRIBE(CarNotUnlockedOfferTriggerCondition) {
    // The car is saved through an id converter instead of being written out as an object.
    FIELD(CarDatabaseSo).Saved("c").SavedAs(SavedById<CarDatabaseJsonConverter>());
    FIELD(CardUnlockStatus).Saved("u");
}
DESCRIBE(OfferTriggerBase) { Property("OfferTriggerType", &Self::OfferTriggerType).Saved("l"); }
DESCRIBE(TimedOfferTrigger) {
    FIELD(hasCondition).Saved("cd");
    FIELD(Conditions).Saved("otc");
}
DESCRIBE(DateRangeOfferTrigger) {
    FIELD(offers).Saved("ol");
    FIELD(startDate).Saved("sd");
    FIELD(endDate).Saved("ed");
    FIELD(lastDaysOfSeason).Saved("lds");
}
DESCRIBE(IntervalOfferTrigger) {
    FIELD(cronString).Saved("cs");
    // A key has its meaning only within its kind: "t" is triggerIfPassed here and triggerOnEnter
    // in a segment trigger.
    FIELD(triggerIfPassed).Saved("t");
    FIELD(offer).Saved("o");
    FIELD(offerRunSeconds).Saved("ors");
}
DESCRIBE(SegmentActionOfferTrigger) {
    FIELD(offer).Saved("o");
    FIELD(segmentName).Saved("sn");
    FIELD(triggerOnEnter).Saved("t");
    FIELD(triggerOnAlreadyEntered).Saved("ta");
}
DESCRIBE(SegmentDelayedActionOfferTrigger) {
    FIELD(offer).Saved("o");
    FIELD(segmentName).Saved("sn");
    FIELD(delayType).Saved("dt");
    FIELD(delayAmount).Saved("da");
}
DESCRIBE(PooledOfferTrigger) {
    FIELD(offers).Saved("ol");
    FIELD(segmentName).Saved("sn");
    FIELD(cooldown).Saved("cd");
}
DESCRIBE(OfferTriggersData) { FIELD(offerTriggers).Saved("l").ReplaceOnRead(); }
DESCRIBE(RemoteConfig_OfferTriggersData_SO) { Base<RemoteConfig_Class_SO<OfferTriggersData>>(); }
// Nothing reads the reference; it exists so that the registration runs when the program starts.
[[maybe_unused]] static const Kinds& conditionKinds =
    Kinds::Of<OfferTriggerCondition>().By({"l"}).Add<CarNotUnlockedOfferTriggerCondition>({1});
// The number under "l" picks the class to create: 4 gives an IntervalOfferTrigger. Numbers in use
// must keep their class, or saved lists would be read as other triggers.
[[maybe_unused]] static const Kinds& triggerKinds = Kinds::Of<OfferTriggerBase>()
                                                        .By({"l"})
                                                        .Add<SegmentActionOfferTrigger>({1})
                                                        .Add<PooledOfferTrigger>({2})
                                                        .Add<SegmentDelayedActionOfferTrigger>({3})
                                                        .Add<IntervalOfferTrigger>({4})
                                                        .Add<DateRangeOfferTrigger>({5});

// --- conditions ---

bool CarNotUnlockedOfferTriggerCondition::ConditionHasMet() const {
    // Two different enums are compared by number, so their values have to stay in step. Without a
    // car the condition is not met.
    return CarDatabaseSo && static_cast<int>(CarDatabaseSo->UnlockStatus()) == static_cast<int>(CardUnlockStatus);
}

void CarNotUnlockedOfferTriggerCondition::OnEnableInit() {
    OfferTriggerCondition::OnEnableInit();
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnUnlockCar,
                      Bind<&CarNotUnlockedOfferTriggerCondition::OnCarUnlocked>(this));
}

void CarNotUnlockedOfferTriggerCondition::OnDisableInit() {
    OfferTriggerCondition::OnDisableInit();
    subscriptions.Clear();
}

void CarNotUnlockedOfferTriggerCondition::OnCarUnlocked(Ref<CarDatabase_SO> car) {
    // The event tells of any car, so the condition first makes sure it is its own. The status is
    // asked again because the condition may be waiting for one other than unlocked.
    if (car == CarDatabaseSo && ConditionHasMet()) OnConditionMet();
}

std::string CarNotUnlockedOfferTriggerCondition::ToText() const {
    return Format("[OfferCondition]:[CarUnlockStatus:{0}][CarId:{1}]:[CarName:\"{2}\"-\"{3}\"]", CardUnlockStatus,
                  CarDatabaseSo->id, CarDatabaseSo->Manufacturer(), CarDatabaseSo->CarModel());
}

bool OfferTriggerBase::CanBeTrigger(std::string_view offerName) const {
    return std::ranges::any_of(GetOffers(), [&](const OfferReference& offer) { return offer.offerName == offerName; });
}

// --- by the clock ---

void TimedOfferTrigger::OnEnableInit() {
    // Each enabling allows one more run.
    hasRun = false;
    if (!hasCondition) return;
    for (const auto& condition : Conditions) {
        condition->OnEnableInit();
        // Each condition that comes true tries the trigger; TryRun asks all of them, so only the
        // last one missing gets through.
        subscriptions.Add(condition->OnConditionMet, Bind<&TimedOfferTrigger::TryRun>(this));
    }
}

void TimedOfferTrigger::OnDisableInit() {
    subscriptions.Clear();
    for (const auto& condition : Conditions) condition->OnDisableInit();
    StopTimer();
}

void TimedOfferTrigger::StartTimer(DateTime end) {
    // A trigger has at most one timer: the old one leaves the shared list before its reference is
    // replaced.
    StopTimer();
    timer = UnbiasedTimerObject::CreateTimerObject(RandomId(), end);
    timer->OnTimerFinished += Bind<&TimedOfferTrigger::OnTimerFinished>(this);
    Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(timer, false);
}

void TimedOfferTrigger::StopTimer() {
    // The member is empty before the timer is taken off the list, and a call without a timer does
    // nothing.
    if (const auto stopped = std::exchange(timer, nullptr))
        Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(stopped);
}

bool TimedOfferTrigger::AreConditionsMet() const {
    // With hasCondition off the list is not looked at. With it on and the list empty the answer is
    // still yes, as all_of holds for no elements.
    return !hasCondition || std::ranges::all_of(Conditions, [](const auto& condition) { return condition->ConditionHasMet(); });
}

std::string TimedOfferTrigger::ConditionsText() const {
    std::string conditions;
    for (const auto& condition : Conditions) conditions += "[ConditionStart]" + condition->ToText() + "[ConditionEnd]";
    return Format("[HasCondition:{0}]:[Conditions]:{1}", hasCondition, conditions.empty() ? "[NoCondition]" : conditions);
}

void DateRangeOfferTrigger::OnEnableInit() {
    TimedOfferTrigger::OnEnableInit();
    // A number of days replaces the authored dates: 3 with a season that ends on the 30th starts
    // on the 27th at the same hour. Without a current season no timer is started, and TryRun then
    // stops at its first test.
    if (lastDaysOfSeason > 0) {
        const auto season = StoreVariables_SO::Instance()->SeasonPassLevelData->seasonPassHolder->GetCurrentSeasonPassData();
        if (!season) return;
        endDate = season->EndTime();
        startDate = endDate.AddDays(-lastDaysOfSeason);
    }
    StartTimer(startDate);
}

void DateRangeOfferTrigger::TryRun() {
    // The exchange stands last, so hasRun is set only once the start has come and the conditions
    // are met. An early try does not use up the run.
    if (!timer || !timer->IsTimerZero() || !AreConditionsMet() || std::exchange(hasRun, true)) return;
    // All offers of the range end at endDate, however late the conditions were met.
    for (const OfferReference& offer : offers) Quenbrel::StoreSystem::EventManager::RunOffer(offer.offerName, endDate);
}

std::string DateRangeOfferTrigger::ToText() const {
    return Format("[StartDate:{0}][EndDate:{1}]{2}", startDate, endDate, ConditionsText());
}

void IntervalOfferTrigger::OnEnableInit() {
    TimedOfferTrigger::OnEnableInit();
    // The conditions may hold already, in which case none of them will announce it.
    TryRun();
}

void IntervalOfferTrigger::TryRun() {
    // hasRun lets the chain of timers begin only once; a condition met again later does not start
    // it anew.
    if (AreConditionsMet() && !std::exchange(hasRun, true)) RunUntilNextMoment();
}

// Goes past TryRun, which would refuse because hasRun is set by now. The conditions are therefore
// not asked again for later rounds.
void IntervalOfferTrigger::OnTimerFinished(Ref<UnbiasedTimerObject>) { RunUntilNextMoment(); }

// The offer starts now and lasts until the next moment of the schedule, when the timer begins the
// next round. With "0 18 * * *" enabled at 10:00, the first run ends at 18:00 and the second at
// 18:00 the day after.
void IntervalOfferTrigger::RunUntilNextMoment() {
    const auto schedule = CronSchedule::Parse(cronString);
    const auto next = schedule ? schedule->NextAfter(OnlineTime::Instance().Now()) : std::nullopt;
    // Reached for text that cannot be parsed and for days that never come, such as "0 0 30 2 *".
    // No timer is set, so the chain ends here until the next enabling.
    if (!next) return LogWarning(Format("The offer {0} has no schedule that can be kept: \"{1}\"", offer.offerName, cronString));
    StartTimer(*next);
    Quenbrel::StoreSystem::EventManager::RunOffer(offer.offerName, next);
}

std::string IntervalOfferTrigger::ToText() const {
    return Format("[CronString:\"{0}\"]:[TriggerIfPassed:{1}]:[OfferRunSeconds:{2}]{3}", cronString, triggerIfPassed,
                  offerRunSeconds, ConditionsText());
}

// --- by segments ---

void SegmentActionOfferTrigger::Triggered() const { Quenbrel::StoreSystem::EventManager::RunOffer(offer.offerName, {}); }

void SegmentActionOfferTrigger::OnEnableInit() {
    namespace Common = Quenbrel::Common::EventManager;
    const bool isIn = GlobalVariablesHolder_SO::Instance()->ActiveSegments.Contains(segmentName);
    // A player who is already in the segment sends no new enter event, so this case is handled on
    // the spot, if both flags ask for it.
    if (triggerOnEnter && triggerOnAlreadyEntered && isIn) Triggered();
    // Listens to entering or to leaving, not to both.
    subscriptions.Add(triggerOnEnter ? Common::OnEnterSegment : Common::OnExitSegment,
                      Bind<&SegmentActionOfferTrigger::OnSegment>(this));
}

void SegmentActionOfferTrigger::OnSegment(std::string name) {
    // The event comes for each segment, so the name has to be compared.
    if (name == segmentName) Triggered();
}

std::string SegmentActionOfferTrigger::ToText() const {
    return Format("[SegmentName:{0}][TriggerOnEnter:{1}][TriggerOnAlreadyEntered:{2}]", segmentName, triggerOnEnter,
                  triggerOnAlreadyEntered);
}

void SegmentDelayedActionOfferTrigger::OnEnableInit() {
    const auto& player = GlobalVariablesHolder_SO::Instance();
    const SegmentJoinInfo* joined = player->ActiveSegments.Find(segmentName);
    // Looked at only while enabling: a player who joins later, or whose delay runs out meanwhile,
    // is noticed the next time the trigger is enabled.
    if (!joined) return;
    // Seconds must be exceeded, so with 60 exactly a minute is not enough, while sessions need
    // only be reached: joined in session 5 with an amount of 2, it is due from session 7 on.
    const bool isDue = delayType == DelayType::Seconds
                           ? (OnlineTime::Instance().Now() - joined->DateTime).TotalSeconds() > delayAmount
                           : player->SessionCount - joined->Session >= delayAmount;
    if (isDue) Quenbrel::StoreSystem::EventManager::RunOffer(offer.offerName, {});
}

std::string SegmentDelayedActionOfferTrigger::ToText() const {
    return Format("[SegmentName:{0}][DelayType:{1}][DelayAmount:{2}]", segmentName, delayType, delayAmount);
}
