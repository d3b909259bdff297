// Tells the attribution service of a few milestones, and hands back what it knows of where the player came from. The tokens
// stand under "attribution" in the settings.
#pragma once

#include "engine/json/json.h"
#include "services/analytics/analytics_controller.h"

class AdjustAnalyticsController : public AnalyticsController_Base {
public:
    static inline bool sdkStarted = false;  // once a process, with the first answer on consent

    void Init() override;
    void LogSchemaEvent(const AnalyticsEvent& event) override;
    void LogRaceFinished(const RaceFinishedInfo& info) override;
    void LogTutorialCompleted() override { TrackOnce("tutorial_complete"); }
    void LogAds(const AdRevenue& revenue) override;

private:
    void OnFirstConsentState(bool isApproved, bool attAllowed, std::string consentText);
    void OnConsentStateChanged(bool isApproved, bool attAllowed, std::string consentText);
    static void Track(Text milestone, Json parameters = {});
    static void TrackOnce(Text milestone, Json parameters = {});  // dropped, and not marked, before the start
};
