/*
 * Reports to the install attribution service: the consent, a few milestones and the revenue of
 * adverts. Init subscribes to the two consent events, and the first consent state starts the
 * service, once. What the service knows of the install comes back through ReportAttribution and
 * goes to AnalyticsManager as an event. Finished races and schema events are narrowed down to
 * milestones; those for TrackOnce need the started service and are remembered by the manager.
 */
#include "services/analytics/sinks/adjust_analytics_controller.h"

#include "engine/services/analytics.h"
#include "engine/text/words.h"
#include "foundation/events/common.h"
#include "foundation/helpers/settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_manager.h"

namespace {

// Takes the source by value, because a coroutine may resume after its caller's data is gone. The
// manager is looked up after the wait for the device's id and not before, and without one nothing
// is reported.
Task<> ReportAttribution(std::optional<InstallAttribution::Source> source) {
    if (!source) co_return;
    const std::string id = co_await InstallAttribution::Get().DeviceId();
    if (auto analytics = AnalyticsManager::Instance())
        analytics->LogAttribution(source->network, source->campaign, source->adgroup, source->creative, source->tracker, id);
}

Task<> AskForAttribution() { co_await ReportAttribution(co_await InstallAttribution::Get().Current()); }

}  // namespace

void AdjustAnalyticsController::Init() {
    namespace Hub = Quenbrel::Common::EventManager;
    subscriptions.Add(Hub::OnFirstConsentState, Bind<&AdjustAnalyticsController::OnFirstConsentState>(this));
    subscriptions.Add(Hub::OnConsentStateChanged, Bind<&AdjustAnalyticsController::OnConsentStateChanged>(this));
}

void AdjustAnalyticsController::OnFirstConsentState(bool isApproved, bool attAllowed, std::string consentText) {
    // The sharing options are set before Start, so the service begins with the player's answer
    // already given.
    OnConsentStateChanged(isApproved, attAllowed, std::move(consentText));
    // exchange returns the former value: false on the first call, which goes on, and true on later
    // ones, which stop here.
    if (std::exchange(sdkStarted, true)) return;
    InstallAttribution::Get().Start(Setting("attribution").Get("appToken", ""), ReportAttribution);
    AskForAttribution();
}

void AdjustAnalyticsController::OnConsentStateChanged(bool isApproved, bool, std::string) {
    const bool inEurope = GlobalVariablesHolder_SO::Instance()->ConsentEUState == ConsentEUState::EU;
    const char* approved = isApproved ? "1" : "0";
    InstallAttribution::Get().SetSharing(
        "google_dma",
        Json::MakeObject({{"eea", inEurope ? "1" : "0"}, {"ad_personalization", approved}, {"ad_user_data", approved}}));
}

void AdjustAnalyticsController::Track(Text milestone, Json parameters) {
    InstallAttribution::Get().Track(Setting("attribution")["events"].Get(milestone, ""), std::move(parameters));
}

void AdjustAnalyticsController::TrackOnce(Text milestone, Json parameters) {
    // The order of the tests matters: TryMarkOnce uses the milestone up, so before the start it
    // would be marked without being sent. The prefix keeps these marks apart from others in the
    // same list.
    if (sdkStarted && AnalyticsManager::Instance()->TryMarkOnce("adjust:" + milestone)) Track(milestone, std::move(parameters));
}

void AdjustAnalyticsController::LogRaceFinished(const RaceFinishedInfo& info) {
    Track("race_complete",
          Json::MakeObject({{"category", info.Category}, {"mode", EnumName(info.Mode)}, {"result", info.Won ? "win" : "lose"}}));
    if (info.PlayedRaceCount == 10) TrackOnce("races_10");
    if (info.IsStoryRace) TrackOnce("first_race_complete");
    if (info.IsMiniBossWin) TrackOnce("first_mini_boss_win");
}

// Compares definitions by address, so it recognises events built on the schema's own static
// objects, but not on a copy.
void AdjustAnalyticsController::LogSchemaEvent(const AnalyticsEvent& event) {
    const AnalyticsEventDef* kind = &event.Definition();
    if (kind == &AnalyticsSchema::Upgrade) {
        TrackOnce("first_upgrade", Json::MakeObject({{"upgrade_type", event.TextOf("part")}}));
    } else if (kind == &AnalyticsSchema::Progress && event.TextOf("kind") == "boss") {
        // get_if gives null when the value is absent or not an int64_t, and the chapter is then 0.
        // Chapter 3 becomes "ch_03".
        const int64_t* chapter = std::get_if<int64_t>(event.TryGet("value"));
        Track("big_boss_defeated", Json::MakeObject({{"chapter", Format("ch_{0:00}", chapter ? *chapter : 0)}}));
    } else if (kind == &AnalyticsSchema::EarnCurrency && event.TextOf("sub_source") == "challenge") {
        const std::string_view item = event.TextOf("item_id");
        // Both parts must occur in the id, so the reward for a single daily goal does not count as
        // the completion of all.
        if (Contains(item, "daily-goals") && Contains(item, "completion")) Track("daily_objectives_complete");
    } else if (kind == &AnalyticsSchema::AdsFlow && event.TextOf("state") == "complete" &&
               event.TextOf("ad_format") == "rewarded") {
        Track("rewarded_ad_complete", Json::MakeObject({{"placement", event.TextOf("placement")}}));
    }
}

void AdjustAnalyticsController::LogAds(const AdRevenue& revenue) {
    InstallAttribution::Get().TrackAdRevenue(Json::MakeObject({{"source", "applovin_max_sdk"},
                                                               {"revenue", revenue.amount},
                                                               {"currency", revenue.currency},
                                                               {"network", revenue.network},
                                                               {"unit", revenue.format},
                                                               {"placement", revenue.placement}}));
}
