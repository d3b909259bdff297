// What starts offers. While a trigger is enabled it tells the store's hub when the moment for one has come. It saves nothing:
// after the next start of the game it may name the same offer again.
#pragma once

#include "engine/text/date_time.h"
#include "foundation/events/subscriptions.h"
#include "foundation/holders/remote_config.h"
#include "foundation/init/mono_init.h"

class CarDatabase_SO;
class UnbiasedTimerObject;

enum class OfferTriggerType {
    SegmentActionOfferTrigger = 1,
    PooledOfferTrigger,
    SegmentDelayedActionOfferTrigger,
    IntervalOfferTrigger,
    DateRangeTrigger,
    ChapterRaceOfferTrigger,
    EventRaceOfferTrigger
};
enum class OfferConditionType { CarNotUnlockedCondition = 1 };
enum class CardUnlockStatus { LOCKED, LOCKED_BUT_UNLOCKABLE, UNLOCKED };
enum class DelayType { Session, Seconds };

struct OfferReference {
    std::string offerName;
};

class OfferTriggerCondition : public ElementClassBase {
public:
    Event<> OnConditionMet;

    virtual ::OfferConditionType OfferConditionType() const = 0;
    virtual bool ConditionHasMet() const = 0;
    virtual std::string ToText() const = 0;
};

// Holds while the car has just this status.
class CarNotUnlockedOfferTriggerCondition : public OfferTriggerCondition {
public:
    Ref<CarDatabase_SO> CarDatabaseSo;
    ::CardUnlockStatus CardUnlockStatus = ::CardUnlockStatus::LOCKED;

    ::OfferConditionType OfferConditionType() const override { return ::OfferConditionType::CarNotUnlockedCondition; }
    bool ConditionHasMet() const override;
    std::string ToText() const override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnCarUnlocked(Ref<CarDatabase_SO> car);

    Subscriptions subscriptions{this};
};

class OfferTriggerBase : public Object {
public:
    virtual ::OfferTriggerType OfferTriggerType() const = 0;
    virtual List<OfferReference> GetOffers() const = 0;
    bool CanBeTrigger(std::string_view offerName) const;
    virtual void OnEnableInit() {}
    virtual void OnDisableInit() {}
    virtual std::string ToText() const = 0;  // for logs
};

// One that goes by the clock, and only while its conditions hold.
class TimedOfferTrigger : public OfferTriggerBase {
public:
    bool hasCondition = false;
    List<Ref<OfferTriggerCondition>> Conditions;

    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    virtual void TryRun() = 0;  // also called when a condition comes to hold
    virtual void OnTimerFinished(Ref<UnbiasedTimerObject>) { TryRun(); }
    void StartTimer(DateTime end);
    bool AreConditionsMet() const;
    std::string ConditionsText() const;

    Ref<UnbiasedTimerObject> timer;
    bool hasRun = false;  // since it was enabled

private:
    void StopTimer();
    Subscriptions subscriptions{this};
};

class DateRangeOfferTrigger : public TimedOfferTrigger {
public:
    List<OfferReference> offers;
    DateTime startDate, endDate;
    int lastDaysOfSeason = 0;  // above 0 the dates are those of so many days at the end of the current season

    ::OfferTriggerType OfferTriggerType() const override { return ::OfferTriggerType::DateRangeTrigger; }
    List<OfferReference> GetOffers() const override { return offers; }
    void OnEnableInit() override;
    std::string ToText() const override;

protected:
    void TryRun() override;
};

// Its offer runs from one moment of a schedule to the next, again and again.
class IntervalOfferTrigger : public TimedOfferTrigger {
public:
    std::string cronString;
    bool triggerIfPassed = false;
    OfferReference offer;
    float offerRunSeconds = 0;

    ::OfferTriggerType OfferTriggerType() const override { return ::OfferTriggerType::IntervalOfferTrigger; }
    List<OfferReference> GetOffers() const override { return {offer}; }
    void OnEnableInit() override;
    std::string ToText() const override;

protected:
    void TryRun() override;
    void OnTimerFinished(Ref<UnbiasedTimerObject>) override;

private:
    void RunUntilNextMoment();
};

class SegmentActionOfferTrigger : public OfferTriggerBase {
public:
    OfferReference offer;
    std::string segmentName;
    bool triggerOnEnter = false;           // otherwise on leaving
    bool triggerOnAlreadyEntered = false;  // also when it finds the player in the segment

    void Triggered() const;
    ::OfferTriggerType OfferTriggerType() const override { return ::OfferTriggerType::SegmentActionOfferTrigger; }
    List<OfferReference> GetOffers() const override { return {offer}; }
    void OnEnableInit() override;
    void OnDisableInit() override { subscriptions.Clear(); }
    std::string ToText() const override;

private:
    void OnSegment(std::string name);
    Subscriptions subscriptions{this};
};

// Looks once, when it is enabled, whether the player has been in the segment for long enough.
class SegmentDelayedActionOfferTrigger : public OfferTriggerBase {
public:
    OfferReference offer;
    std::string segmentName;
    DelayType delayType = DelayType::Session;
    int delayAmount = 0;

    ::OfferTriggerType OfferTriggerType() const override { return ::OfferTriggerType::SegmentDelayedActionOfferTrigger; }
    List<OfferReference> GetOffers() const override { return {offer}; }
    void OnEnableInit() override;
    std::string ToText() const override;
};

// Offers that take turns for the players of a segment. The runner sees to it.
class PooledOfferTrigger : public OfferTriggerBase {
public:
    List<OfferReference> offers;
    std::string segmentName;  // empty: for everybody
    float cooldown = 0;       // s from the end of one to the next

    ::OfferTriggerType OfferTriggerType() const override { return ::OfferTriggerType::PooledOfferTrigger; }
    List<OfferReference> GetOffers() const override { return offers; }
    std::string ToText() const override { return Format("[CooldownSeconds:{0}]", cooldown); }
};

class OfferTriggersData : public Object {
public:
    List<Ref<OfferTriggerBase>> offerTriggers;
};
class RemoteConfig_OfferTriggersData_SO : public RemoteConfig_Class_SO<OfferTriggersData> {};
