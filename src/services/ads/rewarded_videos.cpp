/*
 * Loads and shows the videos that pay a reward, and runs the buyer's action once one has been
 * watched. A request stores the action and its item, and the show follows a frame later. The
 * service then reports the reward and the closing separately, and only the closing settles the
 * request. Each change of readiness is copied to the shared variables, where the rest of the game
 * reads it.
 */
#include "engine/objects/life.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/ads/ad_events.h"
#include "services/ads/ad_reports.h"
#include "services/ads/ads_manager.h"

using namespace Quenbrel;

namespace {
// A record without an item gives an empty id, for the placement as for the report.
std::string ItemIdOf(const AnalyticItemRecord& record) { return record.AnalyticItem ? record.AnalyticItem->ItemId : ""; }
}  // namespace

bool AdsManager::IsNetworkRewardedReady() { return HasAdUnitIds() && AdMediation::Get().Rewarded().IsReady(RewardedVideoId()); }

// The value is written before the event, so that a listener that reads it finds the new state.
void AdsManager::UpdateRewardedReadyState() {
    globalVariablesHolder->IsRewardedVideoReady = IsNetworkRewardedReady();
    Common::EventManager::RewardedVideoStateChanged();
}

// --- loading ---

void AdsManager::OnLoadRewardedVideoRequest() {
    if (!IsNetworkRewardedReady()) LoadRewardedVideo();
}

// Only this automatic path obeys the switch and waits for the main tutorial;
// OnLoadRewardedVideoRequest called directly does neither.
void AdsManager::AutoTryLoadRewardedVideo() {
    if (autoLoadRewardeds && !globalVariablesHolder->IsMainTutorialGroupActive) OnLoadRewardedVideoRequest();
}

void AdsManager::LoadRewardedVideo() {
    if (!HasAdUnitIds()) return;
    // With a limit of 2, a load and one retry go out. The third attempt ends here and tells the
    // listeners, so they are not left waiting for a load that was not made.
    if (rewardedVideoRequestCount >= RewardedVideoRequestCountLimit)
        return StoreSystem::EventManager::RewardedLoadFailed("request_limit");
    ++rewardedVideoRequestCount;
    AdReports::Memory("LoadRewardedVideo");
    AdMediation::Get().Rewarded().Load(RewardedVideoId());
    UpdateRewardedReadyState();
}

void AdsManager::OnRewardedVideoReady(AdInfo ad) {
    StoreSystem::EventManager::RewardedReady();
    rewardedVideoRequestCount = 0;
    AdReports::Memory("OnRewardedVideoReady");
    AdReports::Note("Rewarded Ready - [" + ad.network + "]");
    UpdateRewardedReadyState();
}

void AdsManager::OnRewardedVideoFail(AdInfo, AdError error) {
    StoreSystem::EventManager::RewardedLoadFailed("loadfail_" + error.code);
    isRewardedVideoWatchingComplete = false;
    AdReports::Note("Rewarded Video Fail - [" + error.ToText() + "]");
    AdReports::Failure("LoadFail", AdType::Rewarded, error);
    UpdateRewardedReadyState();
    AutoTryLoadRewardedVideo();
}

// --- showing ---

void AdsManager::OnShowRewardedVideoRequest(const AnalyticItemRecord& record, Handler<> onSuccess) {
    // Both are kept until the video closes, and a new request replaces those of the one before.
    rewardedButtonNameForAnalytics = record;
    rewardedSuccessCallback = std::move(onSuccess);
    ShowRewardedVideo(record);
}

void AdsManager::ShowRewardedVideo(const AnalyticItemRecord& record) {
    // Nothing is queued: OnRewardedVideoReady shows no video, so the player has to ask again once
    // one is loaded.
    if (!IsNetworkRewardedReady()) return AutoTryLoadRewardedVideo();
    AdReports::Memory("ShowRewardedVideo");
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogAdWillStart("rewarded");
    StartRoutine(ShowNetworkRewardedVideo(ItemIdOf(record)));
}

// The placement is taken by value because the routine goes on after its caller has returned.
Routine AdsManager::ShowNetworkRewardedVideo(std::string placement) {
    co_await NextFrame();
    AdMediation::Get().Rewarded().Show(RewardedVideoId(), placement);
}

void AdsManager::OnRewardedVideoShow(AdInfo) {
    AdReports::Memory("OnRewardedVideoShow");
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogAdStartRequest("rewarded");
    Pause();
}

void AdsManager::OnRewardedVideoFailToShow(AdInfo ad, AdError error) {
    StoreSystem::EventManager::RewardedLoadFailed("showfail_" + error.code);
    // The action is dropped, so that closing a later video cannot run it for this failed one.
    rewardedSuccessCallback.reset();
    isRewardedVideoWatchingComplete = false;
    AdReports::Note("Rewarded Video Fail - OnVideoFailToShow");
    AdReports::Failure("ShowFail", AdType::Rewarded, error, ad);
    UpdateRewardedReadyState();  // or the next request would wait for ever for a video that is gone
    AutoTryLoadRewardedVideo();
}

// Has to come before OnRewardedVideoDismiss, which takes the mark, clears it and decides by it.
void AdsManager::OnRewardedAdReceivedReward(AdInfo) { isRewardedVideoWatchingComplete = true; }

void AdsManager::OnRewardedVideoDismiss(AdInfo) {
    // Taken out first: the buyer's action may ask for the next video.
    const auto onSuccess = std::exchange(rewardedSuccessCallback, std::nullopt);
    const auto record = std::exchange(rewardedButtonNameForAnalytics, std::nullopt);
    const bool watched = std::exchange(isRewardedVideoWatchingComplete, false);
    // Written without the event, so that the listeners and the buyer's action below already read
    // the right state. UpdateRewardedReadyState announces it at the end.
    globalVariablesHolder->IsRewardedVideoReady = IsNetworkRewardedReady();

    StoreSystem::EventManager::RewardedDismiss();
    if (watched) HoldInterstitialsBack(secondsAfterRewarded);
    if (watched && onSuccess) Guarded(*this, *onSuccess);  // whatever it does, the game must not stay frozen
    // A video that was left early is reported too, as quitted.
    if (const auto analytics = AnalyticsManager::Instance(); analytics && record)
        analytics->LogRewardedButtonState(
            ItemIdOf(*record), watched ? AnalyticsRewardedButtonState::watched : AnalyticsRewardedButtonState::quitted);
    rewardedVideoRequestCount = 0;
    AutoTryLoadRewardedVideo();
    UpdateRewardedReadyState();
    UnPause();
}
