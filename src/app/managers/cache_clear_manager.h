#pragma once

#include "engine/routines/routine.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

// Looks after memory for the whole run, and begins anew with each scene.
class CacheClearManager : public SubManager {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnGameEvent(const std::string& name);
    Routine WatchMemory();

    RunningRoutine watch;
    Subscriptions subscriptions{this};
};
