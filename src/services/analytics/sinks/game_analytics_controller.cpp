/*
 * Forwards events, properties and joined design events to DesignAnalytics with no check on consent
 * of their own; ApplyConsent sets what the service may submit, at Init and again whenever an
 * answer arrives. The account id is kept here in any case but handed over only under approval, so
 * id and approval may come in either order.
 */
#include "services/analytics/sinks/game_analytics_controller.h"

#include "engine/services/analytics.h"
#include "engine/text/words.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_event.h"

namespace {

// As the service takes it between two colons of an event's id.
std::string DesignEventPart(std::string part) {
    constexpr size_t kLongest = 64;
    // Colons go too, as they would split the part in two: "Lap: 3/5" becomes "Lap 35". If nothing
    // is left, as with "///", the part becomes "none".
    std::erase_if(
        part, [](unsigned char c) { return c >= 128 || !(std::isalnum(c) || Contains(" -_.()!?", std::string(1, char(c)))); });
    const std::string_view trimmed = Trim(part);
    return trimmed.empty() ? "none" : std::string(trimmed.substr(0, kLongest));
}

}  // namespace

void GameAnalyticsController::Init() {
    // Comes before Initialise, so that the service starts with the present answer.
    ApplyConsent(GlobalVariablesHolder_SO::Instance()->ConsentState);
    DesignAnalytics::Get().Initialise();
    Listen();
}

void GameAnalyticsController::Listen() {
    namespace Hub = Quenbrel::Common::EventManager;
    subscriptions.Add(Hub::OnOrvanEventOptIn, Bind<&GameAnalyticsController::OnOptIn>(this));
    subscriptions.Add(Hub::OnOrvanEventOptOut, Bind<&GameAnalyticsController::OnOptOut>(this));
    subscriptions.Add(Hub::OnFirstConsentState, Bind<&GameAnalyticsController::OnConsentState>(this));
    subscriptions.Add(Hub::OnConsentStateChanged, Bind<&GameAnalyticsController::OnConsentState>(this));
}

void GameAnalyticsController::OnConsentState(bool, bool, std::string) {
    // The event's own flags are ignored in favour of the holder, which also knows Unknown; it must
    // be up to date when the event is raised.
    ApplyConsent(GlobalVariablesHolder_SO::Instance()->ConsentState);
}

void GameAnalyticsController::ApplyConsent(ConsentState state) {
    // Approved gives (true, false), Unknown gives (false, true) and NotApproved gives (false,
    // false).
    DesignAnalytics::Get().SetSubmission(state == ConsentState::Approved, state == ConsentState::Unknown);
    if (state == ConsentState::Approved && !accountUserId.empty()) DesignAnalytics::Get().SetUserId(accountUserId);
}

void GameAnalyticsController::LogSchemaEvent(const AnalyticsEvent& event) {
    DesignAnalytics::Get().LogEvent(std::string(event.Name()), event.ToJson());
}

void GameAnalyticsController::SetUserProperty(Text name, Text value) {
    globalFields.Set(name, value);
    DesignAnalytics::Get().SetGlobalFields(globalFields);
}

void GameAnalyticsController::SetUserId(Text id) {
    accountUserId = id;
    if (GlobalVariablesHolder_SO::Instance()->ConsentState == ConsentState::Approved) DesignAnalytics::Get().SetUserId(id);
}

void GameAnalyticsController::LogDesignEvent(const List<std::string>& parts) {
    List<std::string> cleaned;
    // An empty part stays as "none", so the later ones keep their place: "Race", "", "Win" gives
    // "Race:none:Win".
    for (const std::string& part : parts) cleaned.push_back(DesignEventPart(part));
    DesignAnalytics::Get().LogEvent(Join(cleaned, ":"));
}
