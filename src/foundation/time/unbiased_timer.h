// Countdowns that go by the trusted time and survive the end of the program.
#pragma once

#include "engine/events/event.h"
#include "foundation/init/mono_init.h"
#include "foundation/time/online_time.h"
#include "foundation/types/app.h"

class UnbiasedTimerObject : public Object {
public:
    UnbiasedTimerObject() = default;
    explicit UnbiasedTimerObject(std::string id) : id(std::move(id)) {}
    static Ref<UnbiasedTimerObject> CreateTimerObject(std::string id);  // has run out already
    static Ref<UnbiasedTimerObject> CreateTimerObject(std::string id, DateTime end);
    static Ref<UnbiasedTimerObject> CreateTimerObject(std::string id, float seconds);  // which it never lasts longer than

    UnbiasedTimerStatus status = UnbiasedTimerStatus::NOT_STARTED;  // changed by SetStatus, which tells the listeners
    std::string id;                                                 // two timers with the same one are equal
    bool IsTimerOnList = false;                                     // of the running timers
    float duration = 0;                                             // s, of the whole; 0: it ends at a certain date

    UnbiasedTimerStatus Status() const { return status; }
    void SetStatus(UnbiasedTimerStatus next);
    DateTime EndDateTime() const { return endDateTime; }
    void SetEndDateTime(DateTime end);
    void SetSeconds(float seconds);  // from now on
    // After the trusted time has gone back: what would last longer than it was made for, begins anew. Tells whether it did.
    bool KeepWithinDuration();
    TimeSpan RemainingTimeSpan() const { return endDateTime - OnlineTime::Instance().Now(); }  // negative once it has run out
    float RemainingTimeFloat() const { return static_cast<float>(RemainingTimeSpan().TotalSeconds()); }
    bool IsTimerZero() const { return RemainingTimeSpan() <= TimeSpan(); }

    void InvokeOnTimerFinished() { OnTimerFinished(this); }
    Event<Ref<UnbiasedTimerObject>> OnRemainingTimeChanged, OnTimerFinished;
    Event<> OnUserHasSeen;

    bool operator==(const UnbiasedTimerObject& other) const { return id == other.id; }

private:
    DateTime endDateTime;
};

// Watches one timer for its owner while it is enabled. A timer that ran out before that is dealt with at once then.
class UnbiasedTimerController : public ElementClassBase {
public:
    // What the owner says when the timer has run out. True: it is over. False: it has been set anew.
    using Finished = Handler<bool&, Ref<UnbiasedTimerObject>>;
    UnbiasedTimerController() = default;
    explicit UnbiasedTimerController(Finished finished) { onTimerFinished += std::move(finished); }

    void SetTimer(const Ref<UnbiasedTimerObject>& timer, bool save);  // an empty one changes nothing
    bool HasTimer() const { return static_cast<bool>(timer); }
    void ResetTimer(float seconds);
    void ReleaseTimer();  // it is over

    void TryStartListening();
    void StopListening();
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnTimerFinished(Ref<UnbiasedTimerObject> finished);

private:
    Ref<UnbiasedTimerObject> timer;
    Query<bool, Ref<UnbiasedTimerObject>> onTimerFinished;
};

class UnbiasedTimerObjectNullCheckHelper {
public:
    static bool NotNullAndNotCompleted(const Ref<UnbiasedTimerObject>& timer) { return timer && !timer->IsTimerZero(); }
    static bool NullOrCompleted(const Ref<UnbiasedTimerObject>& timer) { return !NotNullAndNotCompleted(timer); }
    // 0 while it runs, 1 from its end on, and one more after each interval.
    static int HowManyIntervalPassed(const Ref<UnbiasedTimerObject>& timer, int intervalInSeconds);
};
