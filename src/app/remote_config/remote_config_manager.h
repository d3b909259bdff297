#pragma once

#include "engine/routines/task.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class BoolVariable;
class RemoteConfigHolder_SO;

// Brings the values that can be changed from afar, and reports once that it has, or that the game begins without. What
// arrives later holds from the next start on.
class RemoteConfigManager : public SubManager {
public:
    static constexpr float TimeoutSeconds = 4;  // of the longest of its waits

    Ref<BoolVariable> isFirebaseInitialized;  // the service can be used
    Ref<RemoteConfigHolder_SO> _remoteConfigHolderSo;

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    bool IsWaitingForFetch() const { return isWaitingForFetch; }  // nothing has been reported
    void UpdateValues();
    void TryFetchRemoteConfigInBackground();

private:
    void OnFirebaseInitialized();
    Routine Fetch();
    Routine TellWhenDone(Task<> task, void (RemoteConfigManager::*listener)(const Task<>&));
    void OnActivated(const Task<>& activation);
    void OnFetched(const Task<>& fetch);
    void OnFetch(bool fetched);
    Routine SkipFetchAfterSeconds();
    Routine FetchUntilItSucceeds();
    void LogStep(const std::string& step);

    RunningRoutine skipFetchAfterSeconds;
    bool isWaitingForFetch = false;
    double remoteConfigStartTime = 0;  // real time
    Subscriptions subscriptions{this};
};
