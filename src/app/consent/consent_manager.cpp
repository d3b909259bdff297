/*
 * Finds out whether the player agrees to the use of data, keeps the answer, and tells the game
 * about it. At the start, BootConsent starts the ad service and waits for one of two things: its
 * answer, worked out by Resolve and FindConsent, or a timeout from WatchGate, which lets the start
 * go on. An answer that comes after a timeout is still applied and announced if it changes the
 * state. Each attempt has its own gate clock, and routines of an older attempt know by it that
 * they are outdated. Later choices by the player go through SetConsentApproved, WithdrawConsent or
 * the form shown again.
 */
#include "app/consent/consent_manager.h"

#include "account/skarvolt_account.h"
#include "app/boot/boot_consent_hold.h"
#include "app/save/save_manager.h"
#include "economy/store/store_variables.h"
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/network/http.h"
#include "engine/services/device.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/helpers/network_helpers.h"
#include "foundation/helpers/settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/scenes/load_timeline.h"
#include "services/ads/ads_manager.h"
#include "services/analytics/analytics_manager.h"

using namespace Quenbrel::Common;
using namespace Quenbrel::Managers;
using Quenbrel::Backend::SkarvoltAccount;

// These descriptions give the JSON that PostData sends. Where the service's key differs from the
// member's name, it is written out, as with "legal_notices" for legalNotice.
DESCRIBE(Consent::Subject) {
    FIELD(id);
    FIELD(verified);
}
DESCRIBE(Consent::LegalNotice) { Field("identifier", &Consent::LegalNotice::id); }
DESCRIBE(Consent::Preference) { Field("consent", &Consent::Preference::isApproved); }
DESCRIBE(Consent) {
    FIELD(subject);
    Field("legal_notices", &Consent::legalNotice);
    FIELD(preferences);
}
DESCRIBE(ConsentManager) {}

namespace {

GlobalVariablesHolder_SO& Player() { return *GlobalVariablesHolder_SO::Instance(); }
bool IsApproved() { return Player().ConsentState == ConsentState::Approved; }

// The service's numbers from 0 on match the enum, so a 2 becomes Required. No status at all
// becomes Unreadable, which counts as neither pending nor answered.
CmpFormStatus ReadCmpFormStatus() {
    const auto status = AdMediation::Get().ConsentFormStatus();
    return status ? static_cast<CmpFormStatus>(*status) : CmpFormStatus::Unreadable;
}

}  // namespace

void ConsentManager::Awake() {
    subscriptions.Add(EventManager::OnSaveLoaded, Bind<&ConsentManager::OnSaveLoaded>(this));
    subscriptions.Add(Loop::OnFocus, Bind<&ConsentManager::OnFocus>(this));
}
void ConsentManager::OnDestroy() {
    subscriptions.Clear();
    // This handler is added to the ad service directly, not through subscriptions, so it has to be
    // removed by hand.
    AdMediation::Get().OnInitialised -= Bind<&ConsentManager::OnAdSdkInitialized>(this);
}

// --- the start of the game ---

void ConsentManager::BeginBootConsent() {
    // Both are set before the routine runs, so IsBootConsentPending answers true from the very
    // beginning.
    bootLoadWaits = bootGatePending = true;
    BootConsent();
}

Task<> ConsentManager::BootConsent() {
    const double began = Time::Real();
    try {
        co_await WaitForThirdPartyConsent();
        // After a timeout this reports the state known so far; Resolve raises a change later if
        // the real answer differs.
        EventManager::FirstConsentState(IsApproved(), Player().IsAttAllowed, Preferences::GetText(TcfSaveKey));
        LogConsent(AnalyticsCmp, static_cast<float>(Time::Real() - began));
    } catch (const std::exception& error) {
        LogError(std::string("The consent at the start: ") + error.what());
    }
    // Stands behind the try block, so a failure also ends the wait instead of holding up the
    // start.
    bootGatePending = false;
}

bool ConsentManager::IsBootConsentPending() const {
    // The third value is true while the answer is neither worked out nor given up: an early
    // release counts as an end of the wait, though the service may still answer.
    return BootConsentHold::ConsentPending(bootLoadWaits, bootGatePending, !sdkInitFlowResolved && !gateReleasedEarly);
}
bool ConsentManager::IsConsentPromptVisible() const { return IsGameCovered() || ReadCmpFormStatus() == CmpFormStatus::Required; }

// --- the service's answer ---

Task<> ConsentManager::WaitForStandardConsent() {
    // Every call makes a new source, and SetConsentApproved completes the one that is current
    // then.
    standartConsentCompletionSource = {};
    return standartConsentCompletionSource.GetTask();
}

// The task is taken before the service is started, so an answer that comes at once still completes
// the task that is returned.
Task<> ConsentManager::WaitForThirdPartyConsent() {
    thirdPartyConsentCompletionSource = {};
    const Task<> answered = thirdPartyConsentCompletionSource.GetTask();
    ThirdPartyConsent();
    return answered;
}

void ConsentManager::ThirdPartyConsent() {
    adSdkInitialized = sdkInitFlowResolved = gateReleasedEarly = false;
    // The new clock also marks the attempt: a WatchGate or Resolve that still holds the old one
    // sees the difference and stops.
    gateClock = std::make_shared<ConsentGateClock>();
    AdMediation& ads = AdMediation::Get();
    // Removing before adding keeps a repeated attempt from having the handler called twice.
    ads.OnInitialised -= Bind<&ConsentManager::OnAdSdkInitialized>(this);
    ads.OnInitialised += Bind<&ConsentManager::OnAdSdkInitialized>(this);
    // The ad service is told of a withdrawal before it is initialised, so it does not begin with
    // consent.
    if (IsConsentWithdrawn()) ads.SetUserConsent(false);
    AdsManager::InitializeMax();
    // Not awaited: it watches alongside while the service starts.
    WatchGate(gateClock);
}

Task<> ConsentManager::WatchGate(GateClock clock) {
    float gateSeconds = 0;
    double last = Time::Real();
    // Ends by itself when the service has answered or when a newer attempt has put another clock
    // in place.
    while (!adSdkInitialized && gateClock == clock) {
        // Covered time adds nothing, and an uncovered step counts 2 seconds at most, so a frame
        // that hung for 5 seconds adds 2.
        gateSeconds = ConsentGateClock::Advance(gateSeconds, static_cast<float>(Time::Real() - last), IsGameCovered());
        last = Time::Real();
        // With nothing to see, the gate opens at 20 counted seconds. If the form was required
        // until second 30, idleSince is 30 and the gate opens at 50; a form still required at 120
        // opens it as well. The false stands for a tracking prompt, which is not waited for here.
        const ConsentGateDecision decision = clock->Tick(gateSeconds, ReadCmpFormStatus(), false, IsGameCovered());
        if (decision != ConsentGateDecision::Wait) {
            ReleaseGate(decision);
            co_return;
        }
        co_await RealSeconds(GateTickSeconds);
    }
}

void ConsentManager::ReleaseGate(ConsentGateDecision decision) {
    AnalyticsCmp = decision == ConsentGateDecision::ReleaseFormTimeout ? "timeout" : "sdk_timeout";
    // Lets those who wait go on without an answer. The service is not stopped, and the flag tells
    // Resolve that its result comes late.
    gateReleasedEarly = thirdPartyConsentCompletionSource.Complete();
}

void ConsentManager::OnAdSdkInitialized(Geography geography) {
    AdMediation::Get().OnInitialised -= Bind<&ConsentManager::OnAdSdkInitialized>(this);
    // Ends WatchGate at its next look, so the gate can no longer time out while Resolve waits for
    // the progress.
    adSdkInitialized = true;
    Resolve(geography, gateClock);
}

// Those who wait go on however it ends.
Task<> ConsentManager::Resolve(Geography geography, GateClock clock) {
    try {
        // The answer belongs to the player's progress. Before that is there, saving it would put an empty one in its place.
        co_await Until([this] { return progressLoaded; });
        // Kept for comparison: after an early release the start has already gone on with this
        // state, so only a different one needs announcing.
        const ConsentState told = Player().ConsentState;
        co_await FindConsent(geography, clock);
        if (gateReleasedEarly && Player().ConsentState != told) RaiseConsentChanged();
    } catch (const std::exception& error) {
        LogError(std::string("The consent of the player: ") + error.what());
    }
    // A newer attempt has reset the flags and the source; marking them here would end its wait
    // with an old answer.
    if (gateClock != clock) co_return;
    // Set before the waiting code is released, so that it finds the consent no longer pending.
    sdkInitFlowResolved = true;
    thirdPartyConsentCompletionSource.Complete();
}

// A withdrawal outweighs everything. Otherwise a player under Geography::Gdpr needs the service's
// consent, and one elsewhere or in an unknown place counts as agreeing.
Task<> ConsentManager::FindConsent(Geography geography, GateClock clock) {
    // The answer has come after all, so the timeout label that ReleaseGate wrote is replaced.
    if (gateReleasedEarly) AnalyticsCmp = "none";
    userGeography = geography;
    const bool isEU = geography == Geography::Gdpr, isWithdrawn = IsConsentWithdrawn();
    AnalyticsGeo = isEU ? "eu" : geography == Geography::Other ? "non_eu" : "unknown";
    Player().ConsentEUState = isEU                            ? ConsentEUState::EU
                              : geography == Geography::Other ? ConsentEUState::NonEU
                                                              : ConsentEUState::Unknown;
    const bool agrees = !isWithdrawn && (!isEU || AdMediation::Get().HasUserConsent());
    Player().ConsentState = agrees ? ConsentState::Approved : ConsentState::NotApproved;
    // A player who has withdrawn is not shown the form again at the start; the state is just
    // saved.
    if (isWithdrawn) {
        AnalyticsCmp = "withdrawn";
        SaveManager::Instance()->SaveGlobalVariables();
    } else if (isEU && clock->AnsweredCmpFormThisLaunch(ReadCmpFormStatus())) {
        // The clock saw the form required during this launch and it no longer is, so the player
        // has just answered and must not be asked a second time.
        AnalyticsCmp = "shown";
        // A refusal is kept like a withdrawal, so the next start takes the branch above and does
        // not ask again.
        if (!agrees) Preferences::SetInt(ConsentWithdrawnKey, 1);
        PersistConsent();
        Preferences::Flush();
    } else if (agrees) {
        PersistConsent();
    } else {
        // Reached when consent is needed, is not there, and no answer was seen in this launch.
        co_await ShowCmpAndApply();
    }
}

// Shows the form, waits for its end or for the timeout, and takes over the result. FindConsent
// uses it at the start, ShowFormAgain when the player asks for the form.
Task<> ConsentManager::ShowCmpAndApply() {
    const Task<> form = AdMediation::Get().ShowConsentForm();
    float uncovered = 0;
    for (double last = Time::Real(); !form.IsDone() && uncovered < CmpTimeoutSeconds; last = Time::Real()) {
        // Wakes when the form is done or after half a second, whichever is first, so that the
        // uncovered time is added up in small steps.
        co_await Until([form, at = Time::UnscaledNow() + 0.5] { return form.IsDone() || Time::UnscaledNow() >= at; });
        uncovered = UncoveredTime::Add(uncovered, static_cast<float>(Time::Real() - last), IsGameCovered());
    }
    if (!form.IsDone()) {
        // Without an answer nothing is stored, and ConsentState stays as the caller left it.
        AnalyticsCmp = "timeout";
        co_return;
    }
    AnalyticsCmp = "shown";
    try {
        // The form is already done here; awaiting it brings out its error, if there was one.
        co_await form;
    } catch (const ServiceError& error) {
        AnalyticsCmp = "error";
        LogWarning(std::string("The consent form: ") + error.what());
    }
    const bool agrees = AdMediation::Get().HasUserConsent();
    Player().ConsentState = agrees ? ConsentState::Approved : ConsentState::NotApproved;
    // Agreement lifts an earlier withdrawal. A refusal is noted only if the form was really shown;
    // after an error the mark stays as it was, so a failed form does not count as a no.
    if (agrees) Preferences::Delete(ConsentWithdrawnKey);
    else if (AnalyticsCmp == "shown") Preferences::SetInt(ConsentWithdrawnKey, 1);
    PersistConsent();
    Preferences::Flush();
}

void ConsentManager::PersistConsent() {
    const std::string choices = AdMediation::Get().ConsentText().value_or("");
    // An empty text does not overwrite the choices stored before.
    if (!choices.empty()) Preferences::SetText(TcfSaveKey, choices);
    SaveManager::Instance()->SaveGlobalVariables();
}

// --- the player's own choice ---

bool ConsentManager::IsConsentWithdrawn() const { return Preferences::GetInt(ConsentWithdrawnKey) == 1; }

// The new state is set and saved first, so whoever is released or told below already reads
// Approved. Sending it to the consent service is not awaited, so the player's choice does not
// depend on the network.
void ConsentManager::SetConsentApproved() {
    Preferences::Delete(ConsentWithdrawnKey);
    Player().ConsentState = ConsentState::Approved;
    SaveManager::Instance()->SaveGlobalVariables();
    AdMediation::Get().SetUserConsent(true);
    PostData(true);
    standartConsentCompletionSource.Complete();
    RaiseConsentChanged();
    LogConsent("given");
    EventManager::OrvanEventOptIn();
}

// Clears the stored choices before raising the change, so listeners do not get the old ones along
// with the new state. The mark in the preferences is what later starts go by, and it is flushed at
// once.
void ConsentManager::WithdrawConsent() {
    Player().ConsentState = ConsentState::NotApproved;
    Player().IsAttAllowed = Player().IsWrittenOnConsentService = false;
    Preferences::Delete(TcfSaveKey);
    Preferences::SetInt(ConsentWithdrawnKey, 1);
    Preferences::Flush();
    AdMediation::Get().SetUserConsent(false);
    RaiseConsentChanged();
    SaveManager::Instance()->SaveGlobalVariables();
    LogConsent("withdrawn");
    EventManager::OrvanEventOptOut();
}

bool ConsentManager::CanShowPrivacyOptions() const {
    // The geography is known only from the service's answer, hence the check that it has come.
    return adSdkInitialized && userGeography == Geography::Gdpr && AdMediation::Get().HasConsentForm();
}
void ConsentManager::ShowPrivacyOptions() {
    if (AdMediation::Get().HasConsentForm()) ShowFormAgain();
}
Task<> ConsentManager::ShowFormAgain() {
    co_await ShowCmpAndApply();
    // Raised even if the form timed out or changed nothing, so listeners have to cope with a
    // repeated state.
    RaiseConsentChanged();
    LogConsent(AnalyticsCmp);
}

void ConsentManager::RaiseConsentChanged() {
    EventManager::ConsentStateChanged(IsApproved(), Player().IsAttAllowed, Preferences::GetText(TcfSaveKey));
}
void ConsentManager::LogConsent(const std::string& form, float waitSeconds) {
    // There may be no analytics manager; the choice then goes unlogged.
    if (auto analytics = AnalyticsManager::Instance())
        analytics->LogConsent(AnalyticsGeo, IsApproved(), AnalyticsAtt, form, waitSeconds);
}

Task<> ConsentManager::PostData(bool isApproved) {
    const Json& service = Setting("consentService");
    // The identifier of the device stands for the player; the legal notices are left at their
    // defaults.
    _consentData = {.subject = {Device::Get().UniqueId()}, .preferences = {isApproved}};
    HttpRequest request{.address = service.Get("address", ""), .method = "POST"};
    request.headers = {{"Content-Type", "application/json"}, {"ApiKey", service.Get("apiKey", "")}};
    request.body = RecordToJson(_consentData);
    bool written = false;
    try {
        // Without a configured address nothing is sent, and the answer counts as not written.
        if (!request.address.empty()) {
            const HttpResponse response = co_await SendHttp(std::move(request)).response;
            // Any status of the 200s counts, so 204 is a success and 302 is not.
            written = response.status >= 200 && response.status < 300;
        }
    } catch (const NetworkError&) {  // the player has agreed all the same
    }
    // The state is read again after the wait: a player who withdrew while the request was under
    // way must not be marked as written.
    Player().IsWrittenOnConsentService = written && IsApproved();
}

// --- pages ---

std::string ConsentManager::TermsOfServiceURL() { return Setting("pages").Get("termsOfService", ""); }
std::string ConsentManager::PrivacyPolicyURL() { return Setting("pages").Get("privacyPolicy", ""); }
std::string ConsentManager::GamePageURL() { return Setting("pages").Get("game", ""); }

// Builds the help page's address with what is known about the player's game. Without a configured
// page the result is empty, but an unknown category throws even then.
std::string ConsentManager::GetSupportURL(SupportCategory category) {
    // In the order of SupportCategory, whose value is the index; a new category needs its word at
    // the same place.
    static constexpr const char* kCategories[] = {"bug", "payment", "account", "feedback_", "other"};
    const auto index = static_cast<size_t>(category);
    // The cast turns a negative value into a huge one, so this single test covers both ends: 4 is
    // the last that passes, 5 throws.
    if (index >= std::size(kCategories)) throw std::out_of_range("category: No help-desk category option for this value.");
    std::string address = Setting("pages").Get("support", "");
    if (address.empty()) return "";
    auto add = [&](const char* key, std::string_view value) {
        // Each parameter begins with "&", so the configured address must already contain a "?" and
        // a query.
        address += std::string("&") + key + "=" + UriHelper::EscapeData(value);
    };
    add("tf_product", Setting("pages").Get("supportProduct", ""));
    add("tf_category", kCategories[index]);
    add("tf_app_version", Device::Get().ApplicationVersion());
    add("tf_platform", DeviceFieldValue());
    // The last two are added only when they apply; a missing tf_paying therefore means that no
    // purchase is known.
    if (!SkarvoltAccount::SupportCode().empty()) add("tf_support_code", SkarvoltAccount::SupportCode());
    if (StoreVariables_SO::Instance()->isAnyInAppItemBought) add("tf_paying", "true");
    return address;
}
