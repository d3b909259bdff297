// Whether the player agrees to personal adverts and to reports of what he does, and who is told.
//
// At the start the service of the adverts asks him where the law wants it; later he can change his mind in the settings. What he
// has withdrawn stays withdrawn, whatever that service says at the next start.
#pragma once

#include "app/consent/consent_gate_clock.h"
#include "engine/objects/component.h"
#include "engine/routines/task.h"
#include "engine/services/ad_mediation.h"
#include "foundation/events/subscriptions.h"

class GlobalVariablesHolder_SO;

namespace Quenbrel::Managers {

// What is sent when the player has agreed in the game's own windows.
struct Consent {
    struct Subject {
        std::string id;
        bool verified = false;
    };
    struct LegalNotice {
        std::string id;
    };
    struct Preference {
        bool isApproved = false;
    };
    Subject subject;
    std::array<LegalNotice, 3> legalNotice{{{"privacy_policy"}, {"consent"}, {"term"}}};
    Preference preferences;
};

class ConsentManager : public Component {
public:
    enum class SupportCategory { Bug, Payment, Account, Feedback, Other };

    static constexpr float CmpTimeoutSeconds = 60;
    static constexpr float GateTickSeconds = 0.5f;
    static constexpr const char* TcfSaveKey = "TCF";  // the player's choices, in the form that advertisers share
    static constexpr const char* ConsentWithdrawnKey = "quenbrel.consent_withdrawn";

    // The start of the game. Its loading screen waits while the answer is pending, and says when it no longer does.
    void BeginBootConsent();
    void EndBootLoadHold() { bootLoadWaits = false; }
    bool IsBootConsentPending() const;
    bool IsGameCovered() const { return covered; }  // by something of the system's
    bool IsConsentPromptVisible() const;

    bool IsConsentWithdrawn() const;
    void SetConsentApproved();
    void WithdrawConsent();
    bool CanShowPrivacyOptions() const;
    void ShowPrivacyOptions();  // the form once more

    Task<> WaitForStandardConsent();    // until the player agrees in the game's own windows
    Task<> WaitForThirdPartyConsent();  // asks the service; done with its answer, or when that takes too long

    // Pages for the player's browser.
    // Each is empty when there is no such page.
    static std::string GetSupportURL(SupportCategory category);
    static std::string TermsOfServiceURL();
    static std::string PrivacyPolicyURL();
    static std::string GamePageURL();
    static std::string DeviceFieldValue() { return "android"; }
    static std::string DeviceFieldValueOPT() { return "android_opt"; }

    // How reports describe it.
    std::string AnalyticsGeo = "unknown", AnalyticsAtt = "na", AnalyticsCmp = "none";

    void Awake();
    void OnDestroy();

private:
    using Geography = AdMediation::Geography;
    using GateClock = std::shared_ptr<ConsentGateClock>;

    Task<> BootConsent();
    void ThirdPartyConsent();
    Task<> WatchGate(GateClock clock);
    void ReleaseGate(ConsentGateDecision decision);
    void OnAdSdkInitialized(Geography geography);
    Task<> Resolve(Geography geography, GateClock clock);
    Task<> FindConsent(Geography geography, GateClock clock);
    Task<> ShowCmpAndApply();
    Task<> ShowFormAgain();
    Task<> PostData(bool isApproved);
    void PersistConsent();
    void RaiseConsentChanged();
    void LogConsent(const std::string& form, float waitSeconds = 0);

    void OnSaveLoaded() { progressLoaded = true; }
    void OnFocus(bool focused) { covered = !focused; }

    bool adSdkInitialized = false;
    bool sdkInitFlowResolved = false;  // what followed from the service's answer is done
    Geography userGeography = Geography::Unknown;
    GateClock gateClock = std::make_shared<ConsentGateClock>();  // of the newest run
    bool gateReleasedEarly = false;                              // nobody waits for the service any more
    bool bootLoadWaits = false, bootGatePending = false;
    bool covered = false;
    bool progressLoaded = false;
    Consent _consentData;  // that was sent last
    Completion<> standartConsentCompletionSource, thirdPartyConsentCompletionSource;
    Subscriptions subscriptions{this};
};

}  // namespace Quenbrel::Managers
