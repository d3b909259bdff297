#pragma once

#include "engine/routines/task.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

// Says once in a run that the device has reached the network. The time servers tell.
class InternetConnectionManager : public SubManager {
public:
    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

    Task<> CheckInternetConnection();  // fails without a connection

private:
    void OnOnlineTimeFetch();
    Routine FetchTimeUntilInternet();

    Subscriptions subscriptions{this};
};
