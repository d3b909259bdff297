/*
 * Asks for the online time until one fetch succeeds. The success itself is heard through
 * OnOnlineTimeFetch and not from the loop, and it sets the global flag, logs the connection and
 * raises the event.
 */
#include "app/managers/internet_connection_manager.h"

#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/online_time.h"
#include "services/analytics/analytics_manager.h"

using namespace Quenbrel::Common;

DESCRIBE(InternetConnectionManager) {}

void InternetConnectionManager::InitAwake() { GlobalVariablesHolder_SO::Instance()->IsConnectedToInternetOnAnyTime = false; }

void InternetConnectionManager::OnEnableInit() {
    subscriptions.Add(EventManager::OnOnlineTimeFetch, Bind<&InternetConnectionManager::OnOnlineTimeFetch>(this));
    StartRoutine(FetchTimeUntilInternet());
}

void InternetConnectionManager::OnDisableInit() { subscriptions.Clear(); }

void InternetConnectionManager::OnOnlineTimeFetch() {
    GlobalVariablesHolder_SO::Instance()->IsConnectedToInternetOnAnyTime = true;
    // Makes this a handler for one time only: later fetches no longer reach it.
    subscriptions.Clear();
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogInternetConnection();
    EventManager::InternetConnection();
}

Routine InternetConnectionManager::FetchTimeUntilInternet() {
    do {
        // The wait comes before the try, so the first fetch starts ten seconds after enabling, and
        // a failed one is repeated ten seconds after its answer.
        co_await Seconds(10);
    } while (!co_await OnlineTime::Instance().AsyncFetchOnlineTime());
}

Task<> InternetConnectionManager::CheckInternetConnection() {
    if (!co_await OnlineTime::Instance().AsyncFetchOnlineTime()) throw std::runtime_error("Cant fetch online time");
}
