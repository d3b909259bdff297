#include "app/remote_config/remote_config_manager.h"

#include "engine/core/log.h"
#include "engine/services/remote_configuration.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/online_time.h"
#include "services/analytics/analytics_manager.h"
#include "services/startup/third_party_manager.h"

namespace Common = Quenbrel::Common::EventManager;
namespace ThirdParty = Quenbrel::ThirdParty::EventManager;
using Manager = RemoteConfigManager;

DESCRIBE(RemoteConfigManager) {
    FIELD(isFirebaseInitialized);
    FIELD(_remoteConfigHolderSo);
}

namespace {

#ifdef ENABLE_QDEBUG
constexpr int64_t kShortestFetchInterval = 0;
#else
constexpr int64_t kShortestFetchInterval = 3'600'000;  // ms
#endif

std::string StatusOf(const Task<>& task) { return task.HasFailed() ? "Faulted" : "RanToCompletion"; }
std::string ErrorOf(const Task<>& task) {
    try {
        task.Result();
    } catch (const std::exception& error) {
        return error.what();
    }
    return {};
}

}  // namespace

void Manager::InitAwake() { _remoteConfigHolderSo->Init(); }

void Manager::OnEnableInit() {
    remoteConfigStartTime = Time::Real();
    isWaitingForFetch = true;
    skipFetchAfterSeconds = StartRoutine(SkipFetchAfterSeconds());
    if (isFirebaseInitialized->Value) {
        LogStep("fb_already_ready");
        StartRoutine(Fetch());
    } else {
        LogStep("fb_wait_init");
        subscriptions.Add(ThirdParty::OnFirebaseInitialized, Bind<&Manager::OnFirebaseInitialized>(this));
    }
}

void Manager::OnDisableInit() { subscriptions.Clear(); }

void Manager::OnFirebaseInitialized() {
    subscriptions.Clear();
    LogStep("fb_initialized");
    StartRoutine(Fetch());
}

// What an earlier run has fetched is taken up while the new values are on their way.
Routine Manager::Fetch() {
    RemoteConfiguration& service = RemoteConfiguration::Get();
    RemoteConfiguration::Settings settings = service.GetSettings();
    settings.shortestFetchInterval = kShortestFetchInterval;
    const Task<> configured = service.SetSettings(settings);
    co_await Until([configured] { return configured.IsDone(); });
    LogStep("fb_cfg_" + StatusOf(configured));
    StartRoutine(TellWhenDone(service.Activate(), &Manager::OnActivated));
    StartRoutine(TellWhenDone(service.FetchAndActivate(), &Manager::OnFetched));
}

Routine Manager::TellWhenDone(Task<> task, void (Manager::*listener)(const Task<>&)) {
    co_await Until([task] { return task.IsDone(); });
    (this->*listener)(task);
}

void Manager::OnActivated(const Task<>& activation) {
    LogStep("fb_act_" + StatusOf(activation));
    if (!IsWaitingForFetch() || activation.HasFailed()) return;
    UpdateValues();
    LogStep("update_values_a");
}

void Manager::OnFetched(const Task<>& fetch) {
    LogStep("fb_ftch_" + StatusOf(fetch));
    if (fetch.HasFailed()) {
        LogWarning("[Firebase] Remote config fetch failed: " + ErrorOf(fetch));
        if (IsWaitingForFetch()) OnFetch(false);
        return TryFetchRemoteConfigInBackground();
    }
    LogStep(std::string("success_fa_") + (IsWaitingForFetch() ? "True" : "False"));
    if (!IsWaitingForFetch()) return;
    UpdateValues();
    LogStep("update_values_fa");
    LogInfo("[Firebase] Remote config fetched and applied");
    OnFetch(true);
}

void Manager::UpdateValues() {
    for (const auto& [key, value] : RemoteConfiguration::Get().Values()) {
        if (value.source != RemoteConfiguration::Source::Remote) continue;
        const Ref<RemoteConfig_Base_SO> variable = _remoteConfigHolderSo->TryGetByKey(key);
        if (!variable) continue;
        try {
            variable->SetValue(value.text);
        } catch (const std::exception& error) {
            LogError("The remote value \"" + key + "\" cannot be read and stays as it was: " + error.what());
        }
    }
}

void Manager::OnFetch(bool fetched) {
    skipFetchAfterSeconds.Stop();
    isWaitingForFetch = false;
    Common::RemoteConfigFetch(fetched);
}

Routine Manager::SkipFetchAfterSeconds() {
    co_await NextFrame();
    co_await RealSeconds(0.5);
    co_await NextFrame();
    co_await RealSeconds(TimeoutSeconds);
    co_await NextFrame();
    co_await RealSeconds(0.5);
    co_await NextFrame();
    OnFetch(false);
    LogStep("timeout");
    LogStep(OnlineTime::Instance().SecondsSinceLastFetch() > 1000 ? "timeout_NoTimeFetch" : "timeout_TimeFetched");
}

void Manager::TryFetchRemoteConfigInBackground() { StartRoutine(FetchUntilItSucceeds()); }

// The values reach the game at its next start.
Routine Manager::FetchUntilItSucceeds() {
    co_await Seconds(90);
    co_await Until([] { return GlobalVariablesHolder_SO::Instance()->IsConnectedToInternetOnAnyTime; });
    for (int attempt = 0; attempt < 2; ++attempt) {
        const Task<> fetch = RemoteConfiguration::Get().FetchAndActivate();
        co_await Until([fetch] { return fetch.IsDone(); });
        if (!fetch.HasFailed()) co_return;
        co_await Seconds(900);
    }
}

void Manager::LogStep(const std::string& step) {
    if (auto analytics = AnalyticsManager::Instance())
        analytics->LogRemoteFetch(step, static_cast<float>(Time::Real() - remoteConfigStartTime));
}
