#pragma once

#include "app/boot/manager_calls.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class ReferenceManager_Global;

// Hands remote values to those who hold them for others.
class GlobalRemoteConfigApplyManager : public SubManager {
public:
    void InitAwake() override;
};

// The second part of the start: loads the player's progress, then starts the managers that need it.
class GlobalManager_AfterFetch : public Component {
public:
    Ref<::ReferenceManager_Global> ReferenceManager_Global;
    bool isReady = false;  // the game has started

    Routine Start();
    void Update();
    void OnDestroy();

    static void SetSessionCount();
    static void SetPlayedVersion();

private:
    void CallAll(ManagerHook hook);
    void FollowTrustedTime();
    bool areManagersEnabled = false;
    Subscriptions subscriptions{this};
};
