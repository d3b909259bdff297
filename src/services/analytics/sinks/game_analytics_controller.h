// Events for the designers. Those of a player who has not answered are kept for later; those of one who refuses are not.
#pragma once

#include "engine/json/json.h"
#include "foundation/types/app.h"
#include "services/analytics/analytics_controller.h"

class GameAnalyticsController : public AnalyticsController_Base {
public:
    void Init() override;
    void LogSchemaEvent(const AnalyticsEvent& event) override;
    void SetUserProperty(Text name, Text value) override;
    void SetUserId(Text id) override;
    void LogDesignEvent(const List<std::string>& parts) override;

private:
    void Listen();
    void ApplyConsent(ConsentState state);
    void OnOptIn() { ApplyConsent(ConsentState::Approved); }
    void OnOptOut() { ApplyConsent(ConsentState::NotApproved); }
    void OnConsentState(bool isApproved, bool attAllowed, std::string consentText);

    Json globalFields = Json::Object();
    std::string accountUserId;
};
