#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/time/unbiased_timer.h"

// Knows all countdowns of the game, and tells their owners when one has run out.
class UnbiasedTimerManager : public SubManager, public IUpdateInit {
public:
    static constexpr float timeToWaitForUpdate = 0.2f;  // s

    List<Ref<UnbiasedTimerObject>> allUnbiasedTimerObjects;         // until their owners are done with them
    List<Ref<UnbiasedTimerObject>> inProgressUnbiasedTimerObjects;  // those that still run

    void InitAwake() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;
    void UpdateTimers();
    void KeepWithinDurations();  // after the trusted time was put right
    bool IsTimerExists(const Ref<UnbiasedTimerObject>& timer) const;

private:
    void Register(Ref<UnbiasedTimerObject> timer, bool save);
    void Unregister(Ref<UnbiasedTimerObject> timer);
    Ref<UnbiasedTimerObject> Find(std::string id);
    void ClearClaimedTimers();
    void UpdateInProgressTimers();

    float timer = 0;  // s since the last look at them
    Subscriptions subscriptions{this};
};
