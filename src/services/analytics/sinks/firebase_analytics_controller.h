// Events, properties and crash notes for the main analytics service. The game reports long before that is ready and before the
// player has answered: crash notes wait for the service, everything else for both.
#pragma once

#include "engine/routines/routine.h"
#include "services/analytics/analytics_controller.h"
#include "services/analytics/sinks/consented_user_id.h"

class BoolVariable;

// Calls that wait, in their order. Those beyond its capacity are dropped.
class PendingAnalyticsCalls {
public:
    explicit PendingAnalyticsCalls(size_t capacity) : capacity(capacity) {}
    size_t Count() const { return calls.size(); }
    void Add(std::function<void()> call) {
        if (calls.size() < capacity) calls.push_back(std::move(call));
    }
    void Flush() {
        for (const auto& call : std::exchange(calls, {})) call();
    }
    void Clear() { calls.clear(); }

private:
    size_t capacity;
    std::vector<std::function<void()>> calls;
};

class FirebaseAnalyticsController : public AnalyticsController_Base {
public:
    static constexpr size_t MaxPendingActions = 256, MaxPendingAnalytics = 512;

    explicit FirebaseAnalyticsController(Ref<BoolVariable> isFirebaseInitialized);

    void Init() override;
    void OnDisableInit() override;
    void OnAppPause(bool paused) override;

    void LogSchemaEvent(const AnalyticsEvent& event) override;
    void SetUserProperty(Text name, Text value) override;
    void SetUserId(Text id) override { userId.SetAccountId(id); }
    void LogAds(const AdRevenue& revenue) override;
    void LogRemoteFetch(Text step, float seconds) override;

    void LogView(Text viewName) override;
    void LogPopup(Text popupName) override;
    void LogScene(Text sceneName) override;
    void LogInternetConnection() override { AddLog("InternetConnection"); }
    void AddLog(Text log) override;
    void AddException(const std::exception& exception) override;
    void AddAttribute(Text attribute, Text value) override;

private:
    Routine WaitForFirebase();
    bool IsReady() const;
    bool CanSendAnalytics() const { return IsReady() && consentKnown; }
    void RunWhenInitialized(std::function<void()> call);
    void RunWhenConsentKnown(std::function<void()> call);
    void OnConsentStateChanged(bool isApproved, bool attAllowed, std::string consentText);
    void ApplyWaitingConsent();

    Ref<BoolVariable> _isFirebaseInitialized;
    PendingAnalyticsCalls pendingActions{MaxPendingActions}, pendingAnalytics{MaxPendingAnalytics};
    ConsentedUserId userId;
    RunningRoutine wait;
    bool isWaitingForInit = true;
    bool consentKnown = false;
    std::optional<bool> waitingConsent;  // the newest answer: a full queue must not lose a withdrawal
};
