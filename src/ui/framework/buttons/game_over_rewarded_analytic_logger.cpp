/*
 * Logs when a video button is shown and pressed, and what becomes of the video if none was ready
 * at the press. FirstInit decides whether the logging runs; a press without a ready video makes
 * FollowLateVideo listen to the store until the element is disabled.
 */
#include "ui/framework/buttons/game_over_rewarded_analytic_logger.h"

#include "economy/store/store_variables.h"
#include "engine/ui/button.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/ads/ad_events.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(GameOverRewardedAnalyticLogger) {}

namespace {
bool IsVideoReady() { return GlobalVariablesHolder_SO::Instance()->IsRewardedVideoReady; }

void LogVideoButton(const char* event, bool ready, const std::string& reason = {}) {
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogGameOverRewardedButton(event, ready, reason);
}
}  // namespace

void GameOverRewardedAnalyticLogger::FirstInit() {
    ElementBase::FirstInit();
    // Read once: showing and clicking both rest on this answer, and later enables do not ask
    // again.
    isSystemEnabled = IsObjectActive() && !StoreVariables_SO::Instance()->isUltimateNoAdsBought->Value;
    // Added here and not at enable, so that showing the button repeatedly does not add the handler
    // again.
    if (isSystemEnabled) Get<Button>()->OnClick += Bind<&GameOverRewardedAnalyticLogger::OnButtonClick>(this);
}

void GameOverRewardedAnalyticLogger::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (isSystemEnabled) LogVideoButton("button_show", IsVideoReady());
}

void GameOverRewardedAnalyticLogger::OnDisableInit() {
    ElementBase::OnDisableInit();
    // Store events after this no longer belong to the press that was being followed.
    lateVideo.Clear();
}

void GameOverRewardedAnalyticLogger::OnButtonClick() {
    LogVideoButton("button_click", IsVideoReady());
    if (!IsVideoReady()) FollowLateVideo();
}

void GameOverRewardedAnalyticLogger::FollowLateVideo() {
    namespace Store = Quenbrel::StoreSystem::EventManager;
    // A second press starts afresh; without this each event would be logged twice.
    lateVideo.Clear();
    lateVideo.Add(Store::OnShowRewardedVideo, [](auto&&...) { LogVideoButton("rewarded_show_request", true); });
    lateVideo.Add(Store::OnRewardedReady, [] { LogVideoButton("rewarded_ready", true); });
    lateVideo.Add(Store::OnRewardedDismiss, [] { LogVideoButton("rewarded_dismiss", true); });
    // Only a failure asks whether a video is ready at that moment, and passes the reason on; the
    // other three report true outright.
    lateVideo.Add(Store::OnRewardedLoadFailed,
                  {this, [](const std::string& reason) { LogVideoButton("rewarded_load_fail", IsVideoReady(), reason); }});
}
