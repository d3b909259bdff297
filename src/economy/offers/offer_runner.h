#pragma once

#include "engine/text/date_time.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class OfferSettings_SO;
class OfferTriggerBase;
class PooledOfferTrigger;
class RunningOfferBase;
class UnbiasedTimerObject;

// Turns what the triggers announce into running offers, and ends them when their time is up. An offer that runs is not started
// again, nor is one that is sold out for good.
class OfferRunner : public SubManager {
public:
    static constexpr const char* RemoteTriggersKey = "offer_triggers";  // a list that is not empty replaces the authored one

    Ref<OfferSettings_SO> offerSettings;

    void InitAwake() override;  // links the saved runs to their offers
    void OnEnableInit() override;
    void OnDisableInit() override;
    void FollowCalendar();  // after the trusted time was put right

private:
    void RunOffer(std::string offerName, std::optional<DateTime> endTime);
    void Watch(const Ref<UnbiasedTimerObject>& timer);
    void OnTimerFinished(Ref<UnbiasedTimerObject> timer);
    void RemoveEndedRuns();
    void Remove(const Ref<RunningOfferBase>& run);
    void ForgetTheFuture();
    bool CanRun(const std::string& offerName) const;
    void TendPools();
    void TendPool(const PooledOfferTrigger& pool);

    List<Ref<OfferTriggerBase>> triggers;  // the enabled ones
    List<Ref<UnbiasedTimerObject>> timers;
    DateTime enabledAt;
    Subscriptions subscriptions{this};
};
