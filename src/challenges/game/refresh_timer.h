#pragma once

#include "engine/events/event.h"
#include "engine/text/date_time.h"

class UnbiasedTimerObject;

// Calls a service when its boards are due, by the trusted time. It is not saved.
class ChallengeRefreshTimer {
public:
    ChallengeRefreshTimer(const char* owner, void (*refresh)()) : owner(owner), refresh(refresh) {}

    void Set(std::string id, DateTime due);  // in place of the one before
    void Remove();

private:
    const char* owner;  // for the log
    void (*refresh)();
    Ref<UnbiasedTimerObject> timer;
};
