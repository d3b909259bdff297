/*
 * Countdowns held as an end date on the online time, so the time left is worked out at each call
 * and nothing has to tick. UnbiasedTimerObject holds the date and raises the events;
 * UnbiasedTimerController subscribes to one such timer while enabled and lets its owner decide
 * whether the timer is over or goes on.
 */
#include "foundation/time/unbiased_timer.h"

#include "engine/math/numbers.h"
#include "foundation/events/common.h"
#include "foundation/time/segment_join_info.h"
#include "foundation/time/serializable_date_time.h"

DESCRIBE(UnbiasedTimerObject) {
    Contract();
    FIELD(status).Saved("st");
    FIELD(id).Saved();
    Property("EndDateTime", &UnbiasedTimerObject::EndDateTime, &UnbiasedTimerObject::SetEndDateTime).Saved("edt");
    FIELD(duration).Saved("len");
}
DESCRIBE(SegmentJoinInfo) {
    FIELD(DateTime).Saved("d");
    FIELD(Session).Saved("s");
}
DESCRIBE(SerializableDateTime) { FIELD(t).Saved(); }

Ref<UnbiasedTimerObject> UnbiasedTimerObject::CreateTimerObject(std::string id) {
    return New<UnbiasedTimerObject>(std::move(id));
}

Ref<UnbiasedTimerObject> UnbiasedTimerObject::CreateTimerObject(std::string id, DateTime end) {
    Ref<UnbiasedTimerObject> timer = CreateTimerObject(std::move(id));
    timer->SetEndDateTime(end);
    return timer;
}

Ref<UnbiasedTimerObject> UnbiasedTimerObject::CreateTimerObject(std::string id, float seconds) {
    Ref<UnbiasedTimerObject> timer = CreateTimerObject(std::move(id));
    timer->SetSeconds(seconds);
    return timer;
}

void UnbiasedTimerObject::SetStatus(UnbiasedTimerStatus next) {
    status = next;
    if (status == UnbiasedTimerStatus::USER_HAS_SEEN) OnUserHasSeen();
}

void UnbiasedTimerObject::SetEndDateTime(DateTime end) {
    endDateTime = end;
    OnRemainingTimeChanged(this);
}

void UnbiasedTimerObject::SetSeconds(float seconds) {
    // Set before the end date, so listeners of OnRemainingTimeChanged see both new values.
    duration = seconds;
    SetEndDateTime(OnlineTime::Instance().Now().AddSeconds(seconds));
}

bool UnbiasedTimerObject::KeepWithinDuration() {
    constexpr float kTolerance = 1;  // s, for what rounding and a better answer of the time servers change
    // With a duration of 600, 4200 s left start again at 600, while 600.5 s are left alone. Timers
    // made with an end date have duration 0 and are never cut.
    if (duration <= 0 || RemainingTimeFloat() <= duration + kTolerance) return false;
    SetSeconds(duration);
    return true;
}

void UnbiasedTimerController::SetTimer(const Ref<UnbiasedTimerObject>& next, bool save) {
    if (!next) return;
    // Has to come before the exchange, as it unsubscribes from whatever timer holds at that
    // moment.
    StopListening();
    timer = next;
    if (!timer->IsTimerOnList) Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(timer, save);
    TryStartListening();
}

void UnbiasedTimerController::ResetTimer(float seconds) { timer->SetSeconds(seconds); }

void UnbiasedTimerController::ReleaseTimer() {
    StopListening();
    // The member is emptied first, so a listener of OnUserHasSeen finds the controller without a
    // timer.
    if (Ref<UnbiasedTimerObject> released = std::exchange(timer, nullptr))
        released->SetStatus(UnbiasedTimerStatus::USER_HAS_SEEN);
}

void UnbiasedTimerController::TryStartListening() {
    // Unsubscribing first keeps repeated calls from subscribing twice.
    StopListening();
    if (Enabled && timer) timer->OnTimerFinished += Bind<&UnbiasedTimerController::OnTimerFinished>(this);
}

void UnbiasedTimerController::StopListening() {
    if (timer) timer->OnTimerFinished -= Bind<&UnbiasedTimerController::OnTimerFinished>(this);
}

void UnbiasedTimerController::OnEnableInit() {
    ElementClassBase::OnEnableInit();
    TryStartListening();
    // Catches a timer that ran out while nobody listened.
    if (timer && timer->IsTimerZero()) OnTimerFinished(timer);
}

void UnbiasedTimerController::OnDisableInit() {
    ElementClassBase::OnDisableInit();
    StopListening();
}

void UnbiasedTimerController::OnTimerFinished(Ref<UnbiasedTimerObject> finished) {
    // Without an owner's handler the timer counts as over.
    const bool over = !onTimerFinished.HasListeners() || onTimerFinished(finished);
    finished->SetStatus(over ? UnbiasedTimerStatus::USER_HAS_SEEN : UnbiasedTimerStatus::IN_PROG);
}

int UnbiasedTimerObjectNullCheckHelper::HowManyIntervalPassed(const Ref<UnbiasedTimerObject>& timer, int intervalInSeconds) {
    if (!timer->IsTimerZero()) return 0;
    // With an interval of 60, a timer that ended 130 s ago gives 2 + 1 = 3. The timer must not be
    // null and the interval must not be 0.
    return ToInt(-timer->RemainingTimeSpan().TotalSeconds() / intervalInSeconds) + 1;
}
