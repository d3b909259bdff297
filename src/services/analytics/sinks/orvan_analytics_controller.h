// A few first times for the platform's own analytics, and their id of the player for his account.
#pragma once

#include "engine/json/json.h"
#include "engine/routines/task.h"
#include "services/analytics/analytics_controller.h"

class BoolVariable;

// Consent gates the flush and the id given to the account, not the Log methods: these hand their
// record to PlatformAnalytics at once.
class OrvanAnalyticsController : public AnalyticsController_Base {
public:
    explicit OrvanAnalyticsController(Ref<BoolVariable> consentDone);

    void Init() override;
    void LogCategoryUnlocked(Text eventName) override { Record(eventName); }
    void LogRaceStartFirstTime(Text raceCategoryId, int trackNumber) override;
    void LogCareerRaceUnlocked(CarClass carClass) override;
    void LogTutorialStart(Text groupId, Text stepId) override { RecordStep("tutorial_start", groupId, stepId); }
    void LogTutorialComplete(Text groupId, Text stepId) override { RecordStep("tutorial_complete", groupId, stepId); }

private:
    Task<> TryInitializeOrvanServices();
    void Listen();
    void OnOrvanEventOptIn();
    void OnOrvanEventOptOut();
    void OnConsentState(bool isApproved, bool attAllowed, std::string consentText);
    void ReportAnalyticsUserId() const;
    void Record(Text name, Json parameters = {});
    void RecordStep(Text name, Text groupId, Text stepId);
    void TryFlush();

    // Doubles as the memory of whether an opt-in has been passed on, which is how repeated answers
    // are recognised.
    Ref<BoolVariable> orvanAnalyticsConsentDone;
    // flushRequired means that something has changed since the last flush. servicesReady is raised
    // once start-up has finished and is never lowered.
    bool flushRequired = false, servicesReady = false;
};
