// A sink: what stands between the game's reports and one outside service. It overrides the hooks that its service cares about,
// and lets no error escape, which would keep the report from the sinks behind it.
#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "foundation/events/subscriptions.h"
#include "services/analytics/analytics_notices.h"

class AnalyticsEvent;

struct AdRevenue {
    std::string platform, network, unit, format, currency;
    double amount = 0;
    AdType type = AdType::Rewarded;
    std::string placement;
};

class AnalyticsController_Base : public Object {
public:
    using Text = const std::string&;

    virtual void Init() = 0;
    virtual void OnDisableInit() { subscriptions.Clear(); }
    virtual void OnAppPause(bool /*paused*/) {}

    virtual void LogSchemaEvent(const AnalyticsEvent&) {}
    virtual void SetUserProperty(Text /*name*/, Text /*value*/) {}
    virtual void SetUserId(Text /*userId*/) {}

    virtual void LogCategoryUnlocked(Text /*eventName*/) {}
    virtual void LogRaceStartFirstTime(Text /*raceCategoryId*/, int /*trackNumber*/) {}
    virtual void LogRaceFinished(const RaceFinishedInfo&) {}
    virtual void LogCareerRaceUnlocked(CarClass) {}
    virtual void LogTutorialStart(Text /*groupId*/, Text /*stepId*/) {}
    virtual void LogTutorialComplete(Text /*groupId*/, Text /*stepId*/) {}
    virtual void LogTutorialCompleted() {}
    virtual void LogDesignEvent(const List<std::string>& /*parts*/) {}
    virtual void LogAds(const AdRevenue&) {}
    virtual void LogRemoteFetch(Text /*step*/, float /*seconds*/) {}

    // For crash reports
    virtual void LogView(Text /*viewName*/) {}
    virtual void LogPopup(Text /*popupName*/) {}
    virtual void LogScene(Text /*sceneName*/) {}
    virtual void LogInternetConnection() {}
    virtual void AddLog(Text /*log*/) {}
    virtual void AddException(const std::exception&) {}
    virtual void AddAttribute(Text /*attribute*/, Text /*value*/) {}

    // All other reports, by their names: no service asks for them at present. The arguments end with the call.
    virtual void OnNotice(std::string_view /*notice*/, AnalyticsNotices::Arguments) {}

protected:
    Subscriptions subscriptions{this};
};
