// The manager's life: its sinks, what it hears from the hubs, and its reports on the start.
#include "services/analytics/analytics_manager.h"

#include "account/skarvolt_account.h"
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/objects/scene.h"
#include "engine/services/device.h"
#include "engine/storage/preferences.h"
#include "engine/text/utf8.h"
#include "engine/time/clock.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_constants_holder.h"
#include "services/analytics/analytics_fan_out.h"
#include "services/analytics/analytics_variables.h"
#include "services/analytics/sinks/adjust_analytics_controller.h"
#include "services/analytics/sinks/admost_analytics_controller.h"
#include "services/analytics/sinks/firebase_analytics_controller.h"
#include "services/analytics/sinks/game_analytics_controller.h"
#include "services/analytics/sinks/orvan_analytics_controller.h"

DESCRIBE(AnalyticsManager) {
    FIELD(analyticsVariables);
    FIELD(isFirebaseInitialized);
    FIELD(orvanAnalyticsConsentDone);
}

namespace {

// The two signatures hold what was last logged, so that a new start does not repeat an unchanged
// consent or attribution.
constexpr const char* kConsentSignatureKey = "Analytics.ConsentSignature";
constexpr const char* kAttributionSignatureKey = "Analytics.AttributionSignature";
constexpr const char* kLogToConsoleKey = "Analytics.LogToConsole";

// Null until the first Init and replaced by the next one. OnDisable leaves it, so Instance still
// gives a manager that has been disabled.
[[clang::no_destroy]] Ref<AnalyticsManager> runningManager;
bool appReadyLogged = false;  // of the process: reloading the game makes a new manager

// A failing report must not keep the hub's other listeners from counting and saving the player's money.
void Contained(const std::function<void()>& report) {
    // Covers the whole report: when a sink throws inside Tell, the sinks after it miss this
    // report, but the hub goes on to its next listener.
    try {
        report();
    } catch (const std::exception& error) {
        LogError(error.what());
    }
}

const std::string& NameOfScene(SceneNames scene) { return GlobalConstantsHolder_SO::Instance()->sceneNames.At(scene).SceneName; }

}  // namespace

Event<const AnalyticsEvent&> AnalyticsManager::SchemaEventLogged;

Ref<AnalyticsManager> AnalyticsManager::Instance() { return runningManager; }

bool AnalyticsManager::LogToConsole() { return Preferences::GetInt(kLogToConsoleKey) == 1; }
void AnalyticsManager::SetLogToConsole(bool on) {
    Preferences::SetInt(kLogToConsoleKey, on ? 1 : 0);
    Preferences::Flush();
}

std::string AnalyticsManager::BuildType() {
#ifdef ENABLE_QDEBUG
    return "dev";
#else
    return "release";
#endif
}

float AnalyticsManager::SecondsSinceBoot() { return static_cast<float>(Time::Real()); }
bool AnalyticsManager::IsFirstSceneActive() { return Scenes::Active()->name == NameOfScene(SceneNames::FirstScene); }
std::string AnalyticsManager::CurrencyName(LocalCurrencyType type) { return ToLower(EnumName(type)); }
// Cuts in UTF-16 units, the same measure by which AnalyticsEvent::Set checks the length, so a text
// clipped to MaxTextLength passes there.
std::string AnalyticsManager::Clip(std::string_view value, int maxLength) { return std::string(Utf16Prefix(value, maxLength)); }

// The order matters. The manager is published first, so that Instance already finds it while the
// sinks start. The sinks are started before the user properties are sent to them, and the hubs
// come after both, so that no event of theirs reaches a sink that is not set up.
void AnalyticsManager::Init() {
    runningManager = this;
    _analyticsControllers = {New<OrvanAnalyticsController>(orvanAnalyticsConsentDone),
                             New<FirebaseAnalyticsController>(isFirebaseInitialized), New<GameAnalyticsController>(),
                             New<AdjustAnalyticsController>(), New<AdmostAnalyticsController>()};
    Tell(&AnalyticsController_Base::Init);

    constexpr int kMemoryStep = 512;  // MB
    SetUserProperty("schema_version", AnalyticsSchema::Version);
    SetUserProperty("build_type", BuildType());
    // Rounded to the nearest 512 MB, so that devices of nearly the same size share a value: 3800
    // MB is 7.42 steps, which becomes 7 and is sent as 3584. The cast keeps the fraction that the
    // rounding needs.
    SetUserProperty("ram_mb", RoundToInt(static_cast<double>(Device::Get().Memory().total >> 20) / kMemoryStep) * kMemoryStep);
    ListenToHubs();
    // Catches up on a sign-in from before the subscription above; later ones arrive through the
    // event.
    if (auto account = Quenbrel::Backend::SkarvoltAccount::AccountId()) OnSignedIn(*account);
}

void AnalyticsManager::OnDisable() {
    // Without sinks there was no Init, and so nothing to undo.
    if (_analyticsControllers.empty()) return;
    // Cleared before the sinks are shut down, so that no hub event reaches a sink that has already
    // closed.
    subscriptions.Clear();
    Tell(&AnalyticsController_Base::OnDisableInit);
}

// Call it after Init, which assigns the list anew and would drop the sink. The user properties and
// the account id that went out before are not repeated for it.
void AnalyticsManager::AddSink(Ref<AnalyticsController_Base> sink) {
    _analyticsControllers.push_back(sink);
    sink->Init();
}

void AnalyticsManager::ListenToHubs() {
    namespace Hub = Quenbrel::Common::EventManager;
    subscriptions.Add(Hub::OnPlayerLevelUp, Bind<&AnalyticsManager::OnPlayerLevelUp>(this));
    subscriptions.Add(Hub::OnCurrencySpend, Bind<&AnalyticsManager::OnCurrencySpend>(this));
    subscriptions.Add(Hub::OnCurrencyEarn, Bind<&AnalyticsManager::OnCurrencyEarn>(this));
    subscriptions.Add(Hub::OnPlayerEarnedXp, Bind<&AnalyticsManager::OnPlayerEarnedXp>(this));
    subscriptions.Add(Hub::OnCurrencyChange, Bind<&AnalyticsManager::OnCurrencyChange>(this));
    subscriptions.Add(Hub::OnRemoteConfigFetch, Bind<&AnalyticsManager::OnRemoteConfigFetch>(this));
    subscriptions.Add(Quenbrel::Backend::SkarvoltAccount::SignedIn, Bind<&AnalyticsManager::OnSignedIn>(this));
    subscriptions.Add(Loop::OnPause, Bind<&AnalyticsManager::OnPause>(this));
    subscriptions.Add(Loop::OnQuit, Bind<&AnalyticsManager::OnQuit>(this));
    subscriptions.Add(Hub::OnSceneReadyToPlay, Bind<&AnalyticsManager::OnSceneReadyToPlay>(this), kWhenReady);
}

void AnalyticsManager::Pass(std::string_view notice, Arguments arguments) {
    Tell(&AnalyticsController_Base::OnNotice, notice, arguments);
}

// The sinks come first, then the listeners of SchemaEventLogged, then the console. An error from a
// sink leaves this method and skips the rest, which is why the hub handlers wrap their reports in
// Contained.
void AnalyticsManager::Log(const AnalyticsEvent& event) {
    Tell(&AnalyticsController_Base::LogSchemaEvent, event);
    SchemaEventLogged(event);
    if (LogToConsole()) LogInfo("[Analytics] " + event.ToLogLine());
}

// True only for the first call with a key. The key is marked before the caller sends its report,
// so a report that then fails is not tried again.
bool AnalyticsManager::TryMarkOnce(Text key) {
    if (analyticsVariables->IsEventSent(key)) return false;
    analyticsVariables->AddEvent(key);
    return true;
}

void AnalyticsManager::OnSignedIn(int64_t accountId) {
    const std::string id = ToText(accountId);
    Contained([&] { Tell(&AnalyticsController_Base::SetUserId, id); });
    if (LogToConsole()) LogInfo("[Analytics] user_id=" + id);
}
void AnalyticsManager::OnCurrencyEarn(LocalCurrencyType type, double value, AnalyticItemSource source) {
    // The address is that of this call's own parameter, valid only until the handler returns.
    Contained([&] { LogCurrencyEarn(type, value, &source); });
}
void AnalyticsManager::OnCurrencySpend(LocalCurrencyType type, double value, AnalyticItemRecord record) {
    Contained([&] { LogCurrencySpend(type, value, record); });
}
void AnalyticsManager::OnCurrencyChange(LocalCurrencyType type, double) {
    Contained([&] { SetCurrencyUserProperty(type); });
}
void AnalyticsManager::OnPlayerLevelUp(int level) {
    Contained([&] { LogPlayerLevel(level); });
}
void AnalyticsManager::OnPlayerEarnedXp(float xp) {
    Contained([&] { LogPlayerXP(xp); });
}
// The result of the fetch is ignored: the properties are refreshed after a failed one too.
void AnalyticsManager::OnRemoteConfigFetch(bool) {
    Contained([&] { RefreshRemoteConfigUserProperties(); });
}
void AnalyticsManager::OnPause(bool paused) {
    Contained([&] { Tell(&AnalyticsController_Base::OnAppPause, paused); });
}

void AnalyticsManager::OnQuit() {
    const auto& variables = GlobalVariablesHolder_SO::Instance();
    // A reference into the shared variables, so the save below already contains the new average.
    double& average = variables->AverageSessionTime;
    // An average below 10 is taken as none yet and replaced by this session. Otherwise the two are
    // halved: 300 with a session of 100 gives 200, so the latest session weighs as much as all
    // earlier ones together.
    average = average < 10 ? Time::Real() : (average + Time::Real()) / 2;
    if (variables->InitCompleted) variables->SaveInstant();  // before that it would replace progress that is not loaded yet
    Contained([&] { Pass("LogAverageSessionTime", {average}); });
}

void AnalyticsManager::OnSceneReadyToPlay() {
    // The first scene is passed over without setting the flag, so the report goes out with the
    // first other scene that is ready, once in the process.
    if (appReadyLogged || IsFirstSceneActive()) return;
    // Set before the report, so a failure does not bring it back with the next scene. From here on
    // RememberConsentHold and RememberRemoteFetch change nothing.
    appReadyLogged = true;
    const bool toMenu = GlobalVariablesHolder_SO::Instance()->SecondSceneName == NameOfScene(SceneNames::Main_Menu);
    AnalyticsEvent event(AnalyticsSchema::AppReady);
    event.Set("to", toMenu ? "menu" : "tutorial_race")
        .Set("boot_s", RoundHalfEven(SecondsSinceBoot(), 2))
        .Set("consent_s", RoundHalfEven(boot.consentWait, 2))
        .Set("consent_hold_s", RoundHalfEven(boot.consentHold, 2))
        .Set("rc", Clip(boot.remoteFetchStep.value_or("none"), AnalyticsSchema::MaxTextLength));
    // Left out when no step was remembered, so that "none" is not mistaken for a fetch that took 0
    // seconds.
    if (boot.remoteFetchStep) event.Set("rc_s", RoundHalfEven(boot.remoteFetch, 2));
    Contained([&] { Log(event); });
}

void AnalyticsManager::RememberConsentHold(float seconds) {
    if (!appReadyLogged) boot.consentHold = seconds;
}

// Of several calls before the report on the start, the last one counts.
void AnalyticsManager::RememberRemoteFetch(Text step, float seconds) {
    if (appReadyLogged) return;
    boot.remoteFetchStep = step;
    boot.remoteFetch = seconds;
}

void AnalyticsManager::LogRemoteFetch(Text step, float seconds) {
    // Kept before the sinks are told, so that an error from one of them cannot lose it for the
    // report on the start.
    RememberRemoteFetch(step, seconds);
    Tell(&AnalyticsController_Base::LogRemoteFetch, step, seconds);
}

void AnalyticsManager::LogConsent(Text geo, bool granted, Text att, Text cmp, float waitSeconds) {
    // Stored ahead of the early return below, because the report on the start needs the wait even
    // when the consent itself is not logged again.
    boot.consentWait = waitSeconds;
    // A granted consent with geo "x" and att "y" gives "x|1|y". Neither cmp nor the wait is part
    // of it, so a change in those alone does not count as a new state.
    const std::string signature = Format("{0}|{1}|{2}", geo, granted ? 1 : 0, att);
    // Only a cmp of "none" can be skipped as a repeat; with any other value the event is logged
    // even if the signature is the same.
    if (cmp == "none" && Preferences::GetText(kConsentSignatureKey) == signature) return;
    // Written before Log, so an error from a sink does not make the next start log the same state
    // again.
    Preferences::SetText(kConsentSignatureKey, signature);
    Log(AnalyticsEvent(AnalyticsSchema::Consent)
            .Set("geo", geo)
            .Set("granted", granted)
            .Set("att", att)
            .Set("cmp", cmp)
            .Set("wait_s", RoundHalfEven(waitSeconds, 2)));
}

void AnalyticsManager::LogAttribution(Text network, Text campaign, Text adgroup, Text creative, Text tracker, Text adid) {
    // Sent on every call, ahead of the check for a repeat, so the sinks have the property in each
    // session even when the event is skipped.
    SetUserProperty("ua_network", Clip(network, AnalyticsSchema::MaxUserPropertyValueLength));
    // Built from the full texts, not the clipped ones, so a difference beyond the clipping length
    // still counts as a change. The adid is not part of it, and a new adid alone logs nothing.
    const std::string signature = Format("{0}|{1}|{2}|{3}|{4}", network, campaign, adgroup, creative, tracker);
    if (Preferences::GetText(kAttributionSignatureKey) == signature) return;
    Preferences::SetText(kAttributionSignatureKey, signature);
    constexpr int kMost = AnalyticsSchema::MaxTextLength;
    Log(AnalyticsEvent(AnalyticsSchema::Attribution)
            .Set("network", Clip(network, kMost))
            .Set("campaign", Clip(campaign, kMost))
            .Set("adgroup", Clip(adgroup, kMost))
            .Set("creative", Clip(creative, kMost))
            .Set("tracker", Clip(tracker, kMost))
            .Set("adid", adid));
}
