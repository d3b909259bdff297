/*
 * Passes events, user properties and crash notes on to Analytics and CrashReports, holding them
 * back until they may go out. Init empties the state and starts a wait for _isFirebaseInitialized;
 * until that ends, calls gather in pendingActions. Events and properties go through
 * RunWhenConsentKnown and need an answer on consent as well, be it yes or no. ApplyWaitingConsent
 * takes the newest answer, tells Analytics and userId of it and then flushes pendingAnalytics.
 */
#include "services/analytics/sinks/firebase_analytics_controller.h"

#include "engine/core/log.h"
#include "engine/services/analytics.h"
#include "foundation/events/common.h"
#include "foundation/save/variables.h"
#include "services/analytics/analytics_event.h"

namespace {

void ApplyUserId(const std::string& id) {
    Analytics::Get().SetUserId(id);
    CrashReports::Get().SetUserId(id);
}

}  // namespace

FirebaseAnalyticsController::FirebaseAnalyticsController(Ref<BoolVariable> isFirebaseInitialized)
    : _isFirebaseInitialized(std::move(isFirebaseInitialized)), userId(ApplyUserId) {}

void FirebaseAnalyticsController::Init() {
    namespace Hub = Quenbrel::Common::EventManager;
    // Calls left from an earlier enabling are dropped, and the flags go back before the routine
    // starts, since WaitForFirebase clears isWaitingForInit itself.
    pendingActions.Clear();
    pendingAnalytics.Clear();
    userId.Reset();
    isWaitingForInit = true;
    consentKnown = false;
    waitingConsent.reset();
    wait = StartRoutine(WaitForFirebase(), this);
    subscriptions.Add(Hub::OnConsentStateChanged, Bind<&FirebaseAnalyticsController::OnConsentStateChanged>(this));
    subscriptions.Add(Hub::OnFirstConsentState, Bind<&FirebaseAnalyticsController::OnConsentStateChanged>(this));
}

void FirebaseAnalyticsController::OnDisableInit() {
    wait.Stop();
    AnalyticsController_Base::OnDisableInit();
}

Routine FirebaseAnalyticsController::WaitForFirebase() {
    while (!_isFirebaseInitialized->Value) co_await NextFrame();
    // Lowered before the flush, so that a call made by one of the flushed ones runs at once
    // instead of landing in the emptied queue, which is not flushed again.
    isWaitingForInit = false;
    pendingActions.Flush();
    // If pendingActions was full with its 256 calls, the one meant to apply the answer was
    // dropped; the answer itself still stands in waitingConsent and is taken here.
    ApplyWaitingConsent();
}

// The variable can turn true before the routine has seen it. Calls made in between still queue, so
// they can't overtake older ones.
bool FirebaseAnalyticsController::IsReady() const { return !isWaitingForInit && _isFirebaseInitialized->Value; }

void FirebaseAnalyticsController::RunWhenInitialized(std::function<void()> call) {
    if (IsReady()) call();
    else pendingActions.Add(std::move(call));
}

void FirebaseAnalyticsController::RunWhenConsentKnown(std::function<void()> call) {
    if (CanSendAnalytics()) call();
    else pendingAnalytics.Add(std::move(call));
}

void FirebaseAnalyticsController::OnConsentStateChanged(bool isApproved, bool, std::string) {
    waitingConsent = isApproved;
    RunWhenInitialized([this] { ApplyWaitingConsent(); });  // in its turn among the crash notes
}

void FirebaseAnalyticsController::ApplyWaitingConsent() {
    // Each answer is applied once: after a yes and then a no before the start, the first queued
    // call applies the no and the second finds nothing.
    if (!waitingConsent) return;
    const bool granted = *std::exchange(waitingConsent, std::nullopt);
    Analytics::Get().SetConsent(
        {{"ad_personalization", granted}, {"ad_storage", granted}, {"analytics_storage", granted}, {"ad_user_data", granted}});
    Analytics::Get().SetCollectionEnabled(true);  // the consent decides what it may keep
    LogInfo(Format("[Firebase] Analytics collection enabled, consent granted: {0}", granted));
    // Must come before the flush, because the waiting events ask userId which parameters they may
    // keep.
    userId.SetConsent(granted);
    consentKnown = true;
    if (CanSendAnalytics()) pendingAnalytics.Flush();
}

void FirebaseAnalyticsController::LogSchemaEvent(const AnalyticsEvent& event) {
    RunWhenConsentKnown([this, event] {
        Json parameters = event.ToJson();
        // Filtered when sent, not when logged, so an event that waited follows the consent of that
        // later moment. Without a grant, "attribution" loses its "adid" and keeps the rest.
        std::erase_if(parameters.Members(), [&](const Json::Member& one) { return !userId.KeepsParam(event.Name(), one.name); });
        Analytics::Get().LogEvent(std::string(event.Name()), std::move(parameters));
    });
}

void FirebaseAnalyticsController::SetUserProperty(Text name, Text value) {
    RunWhenConsentKnown([name, value] { Analytics::Get().SetUserProperty(name, value); });
}

void FirebaseAnalyticsController::LogAds(const AdRevenue& revenue) {
    RunWhenConsentKnown([revenue] {
        Analytics::Get().LogEvent("ad_impression",
                                  Json::MakeObject({{"ad_platform", "AppLovin"},
                                                    {"ad_source", revenue.network},
                                                    {"ad_format", revenue.format},
                                                    {"ad_unit_name", revenue.unit},
                                                    {"value", revenue.amount},
                                                    {"currency", revenue.currency.empty() ? "USD" : revenue.currency},
                                                    {"placement", revenue.placement}}));
    });
}

void FirebaseAnalyticsController::LogRemoteFetch(Text step, float seconds) {
    RunWhenConsentKnown([step, seconds] {
        Analytics::Get().LogEvent("remote_fetch", Json::MakeObject({{"step", step}, {"seconds", seconds}}));
    });
}

void FirebaseAnalyticsController::LogView(Text viewName) {
    // Crash keys wait for the service but not for consent. An empty name leaves the former key as
    // it was.
    if (!viewName.empty()) AddAttribute("view", viewName);
}

void FirebaseAnalyticsController::LogPopup(Text popupName) {
    if (!popupName.empty()) AddAttribute("popup", popupName);
}

void FirebaseAnalyticsController::LogScene(Text sceneName) {
    RunWhenInitialized([sceneName] {
        CrashReports::Get().Log("SceneLoad: " + sceneName);
        CrashReports::Get().SetKey("scene", sceneName);
    });
}

void FirebaseAnalyticsController::OnAppPause(bool paused) { AddLog(Format("Application Pause Status: {0}", paused)); }

void FirebaseAnalyticsController::AddLog(Text log) {
    RunWhenInitialized([log] { CrashReports::Get().Log(log); });
}

void FirebaseAnalyticsController::AddException(const std::exception& exception) {
    // The text is copied now, as the exception may be gone by the time the call runs.
    RunWhenInitialized([message = std::string(exception.what())] { CrashReports::Get().LogException(message); });
}

void FirebaseAnalyticsController::AddAttribute(Text attribute, Text value) {
    RunWhenInitialized([attribute, value] { CrashReports::Get().SetKey(attribute, value); });
}
