/*
 * Brings up the cloud app and announces it through a shared flag and an event. InitAwake starts a
 * coroutine without waiting for it: dependencies are checked, remote configuration is prepared,
 * the flag is set and the event is raised last. The notification manager copes with either order,
 * hooking up at once if the flag is already set and otherwise waiting for the event.
 */
#include "services/startup/firebase_manager.h"

#include "engine/core/log.h"
#include "engine/services/cloud_app.h"
#include "engine/services/remote_configuration.h"
#include "engine/text/format.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_manager.h"

namespace ServicesHub = Quenbrel::ThirdParty::EventManager;

DESCRIBE(FirebaseManager) { FIELD(IsFirebaseInitialized); }
DESCRIBE(FirebaseNotificationManager) { FIELD(isFirebaseInitialized); }

void FirebaseManager::InitAwake() {
    // Lowered before the start, so that a value left from earlier can't pass for a finished one.
    ClearState();
    InitFirebase();
}

Task<> FirebaseManager::InitFirebase() {
    DependencyStatus status;
    std::string failure;
    try {
        status = co_await CloudApp::Get().CheckAndFixDependencies();
        if (status == DependencyStatus::Available) co_await RemoteConfiguration::Get().Prepare();
    } catch (const ServiceError& error) {
        // An error from either call becomes a status, so that it leaves by the same path as a
        // failed check, with its text added to the log.
        status = DependencyStatus::UnavailableOther;
        failure = error.what();
    }
    // Set before the event is raised, so a manager that is switched on after the event still finds
    // the flag and doesn't wait for it in vain.
    IsFirebaseInitialized->Value = status == DependencyStatus::Available;
    if (!IsFirebaseInitialized->Value) {
        LogError(Format("[Firebase] Init Firebase Failed: {0} {1}", EnumName(status), failure));
        co_return;
    }
    CloudApp::Get().SetLogLevel(AnalyticsManager::BuildType() != "release" ? "Verbose" : "Assert");
    // Not awaited: a slow answer doesn't hold back the event below.
    FetchInstanceId();
    LogInfo("[Firebase] Init Firebase Success");
    ServicesHub::FirebaseInitialized();
}

Task<> FirebaseManager::FetchInstanceId() {
    // Nobody awaits this task, so the error has to be caught here.
    try {
        std::string id = co_await CloudApp::Get().InstanceId();
        GlobalVariablesHolder_SO::Instance()->FirebaseInstanceId = std::move(id);
    } catch (const ServiceError&) {  // the game does without
    }
}

void FirebaseNotificationManager::OnEnableInit() {
    if (isFirebaseInitialized->Value) OnFirebaseInitialized();
    else subscriptions.Add(ServicesHub::OnFirebaseInitialized, Bind<&FirebaseNotificationManager::OnFirebaseInitialized>(this));
}

void FirebaseNotificationManager::OnFirebaseInitialized() {
    subscriptions.Clear();
    // Keeps the two handlers from being added twice; OnDisableInit resets the flag, so a later
    // switch-on can hook up again.
    if (std::exchange(isListening, true)) return;
    CloudApp::Get().OnTokenReceived += Bind<&FirebaseNotificationManager::OnTokenReceived>(this);
    CloudApp::Get().OnMessageReceived += Bind<&FirebaseNotificationManager::OnMessageReceived>(this);
}

void FirebaseNotificationManager::OnDisableInit() {
    subscriptions.Clear();
    if (!std::exchange(isListening, false)) return;
    CloudApp::Get().OnTokenReceived -= Bind<&FirebaseNotificationManager::OnTokenReceived>(this);
    CloudApp::Get().OnMessageReceived -= Bind<&FirebaseNotificationManager::OnMessageReceived>(this);
}

std::string FirebaseNotificationManager::TokenTail(const std::string& token) {
    constexpr size_t kShown = 6;
    // A token of six characters or fewer gives "?", because its tail would be the whole token.
    return token.size() > kShown ? token.substr(token.size() - kShown) : "?";
}

void FirebaseNotificationManager::OnTokenReceived(const std::string& token) {
    Token = token;
    LogInfo("[Firebase] Push token: ..." + TokenTail(token));
}

void FirebaseNotificationManager::OnMessageReceived(const PushMessage& message) {
    LogInfo("[Firebase] Push message from " + message.from + ", id " + message.id);
}
