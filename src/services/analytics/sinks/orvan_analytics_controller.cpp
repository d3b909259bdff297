/*
 * Records a few milestones with PlatformAnalytics and passes the player's id there on to
 * SkarvoltAccount. Init takes over a consent already given, starts the platform's services without
 * waiting for them, and then listens for later answers. Start-up and consent can finish in either
 * order; whichever comes last has the id reported. Recording raises flushRequired but does not
 * flush; that happens after start-up or when OnNewSaveWillLoaded is raised, provided consent
 * stands.
 */
#include "services/analytics/sinks/orvan_analytics_controller.h"

#include "account/skarvolt_account.h"
#include "engine/services/analytics.h"
#include "engine/text/utf8.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"

OrvanAnalyticsController::OrvanAnalyticsController(Ref<BoolVariable> consentDone)
    : orvanAnalyticsConsentDone(std::move(consentDone)) {
    // Starts at false whatever the variable held; otherwise the first opt-in would look like a
    // repeat and SetConsent would be skipped.
    orvanAnalyticsConsentDone->Value = false;
}

void OrvanAnalyticsController::Init() {
    if (GlobalVariablesHolder_SO::Instance()->ConsentState == ConsentState::Approved) OnOrvanEventOptIn();
    TryInitializeOrvanServices();
    Listen();
}

Task<> OrvanAnalyticsController::TryInitializeOrvanServices() {
    // Keeps the object alive across the co_await: Init does not hold on to the task, and the lines
    // after it use members.
    const Ref<OrvanAnalyticsController> keep = this;
    if (!PlatformAnalytics::Get().IsInitialised()) co_await PlatformAnalytics::Get().Initialise();
    servicesReady = true;
    ReportAnalyticsUserId();
    flushRequired = true;
    TryFlush();
}

void OrvanAnalyticsController::Listen() {
    namespace Hub = Quenbrel::Common::EventManager;
    subscriptions.Add(Hub::OnOrvanEventOptIn, Bind<&OrvanAnalyticsController::OnOrvanEventOptIn>(this));
    subscriptions.Add(Hub::OnOrvanEventOptOut, Bind<&OrvanAnalyticsController::OnOrvanEventOptOut>(this));
    subscriptions.Add(Hub::OnFirstConsentState, Bind<&OrvanAnalyticsController::OnConsentState>(this));
    subscriptions.Add(Hub::OnConsentStateChanged, Bind<&OrvanAnalyticsController::OnConsentState>(this));
    subscriptions.Add(Hub::OnNewSaveWillLoaded, Bind<&OrvanAnalyticsController::TryFlush>(this));
}

void OrvanAnalyticsController::OnOrvanEventOptIn() {
    // One answer can arrive both as an opt-in and as a consent event; the exchange lets just the
    // first through.
    if (std::exchange(orvanAnalyticsConsentDone->Value, true)) return;
    PlatformAnalytics::Get().SetConsent(true);
    flushRequired = true;
    ReportAnalyticsUserId();
}

void OrvanAnalyticsController::OnOrvanEventOptOut() {
    if (!std::exchange(orvanAnalyticsConsentDone->Value, false)) return;
    PlatformAnalytics::Get().SetConsent(false);
    flushRequired = true;
    Quenbrel::Backend::SkarvoltAccount::SetOrvanAnalyticsUserId({});
}

void OrvanAnalyticsController::OnConsentState(bool, bool, std::string) {
    const ConsentState state = GlobalVariablesHolder_SO::Instance()->ConsentState;
    if (state == ConsentState::Approved) OnOrvanEventOptIn();
    if (state == ConsentState::NotApproved) OnOrvanEventOptOut();
}

void OrvanAnalyticsController::ReportAnalyticsUserId() const {
    // Called from start-up and from the opt-in. The one that comes too early does nothing, and the
    // other makes up for it.
    if (servicesReady && orvanAnalyticsConsentDone->Value)
        Quenbrel::Backend::SkarvoltAccount::SetOrvanAnalyticsUserId(PlatformAnalytics::Get().UserId());
}

void OrvanAnalyticsController::Record(Text name, Json parameters) {
    PlatformAnalytics::Get().Record(name, std::move(parameters));
    flushRequired = true;
}

void OrvanAnalyticsController::RecordStep(Text name, Text groupId, Text stepId) {
    Record(name, Json::MakeObject({{"groupId", groupId}, {"tutorialStepId", stepId}}));
}

void OrvanAnalyticsController::LogRaceStartFirstTime(Text raceCategoryId, int trackNumber) {
    Record("start_first_time", Json::MakeObject({{"raceCategoryId", raceCategoryId}, {"trackNumber", trackNumber}}));
}

void OrvanAnalyticsController::LogCareerRaceUnlocked(CarClass carClass) {
    Record("career_unlock", Json::MakeObject({{"carClass", ToLower(EnumName(carClass))}}));
}

void OrvanAnalyticsController::TryFlush() {
    // Consent is tested first: without it, && stops before the exchange, so the flag survives and
    // a later call can still flush.
    if (orvanAnalyticsConsentDone->Value && std::exchange(flushRequired, false)) PlatformAnalytics::Get().Flush();
}
