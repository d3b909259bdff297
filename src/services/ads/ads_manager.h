// The game's side of the adverts that cover the screen: videos that pay for something, and interstitials between races. It
// answers the store's hub and never talks to a screen. Retries come at once, and the counters bound them.
#pragma once

#include "engine/routines/task.h"
#include "engine/text/date_time.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/events/subscriptions.h"
#include "services/startup/third_party_manager.h"

struct AdError;
struct AdInfo;
class GlobalVariablesHolder_SO;

class AdsManager : public ThirdPartyManager {
public:
    // Requests to load between two resets: when one is ready, when one closes, and with each scene.
    static constexpr int RewardedVideoRequestCountLimit = 2, InterstitialVideoRequestCountLimit = 2;

    static std::string InterstitialId();
    static std::string RewardedVideoId();
    static std::string AdmostApplicationId();
    static bool HasAdUnitIds() { return !InterstitialId().empty() && !RewardedVideoId().empty(); }

    // Begins the service that shows them, once it is settled which units it shows: AdMediation::OnInitialised follows.
    static void InitializeMax();
    static bool IsNetworkRewardedReady();
    static bool IsNetworkInterstitialReady();
    bool IsRaceCountPassedForLoad() const;
    bool IsRaceCountPassedForShow() const;

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void SubscribeMediationCallbacks();
    void OnRemoteConfigFetch(bool success);
    void OnSceneReadyToPlay();
    Routine PreloadSoon();
    void OnConsent(bool, bool, std::string) { AutoTryLoadRewardedVideo(); }
    void OnFirstConsentStateForAdmost(bool, bool, std::string) { InitializeAdmost(); }  // a later answer does not reach it
    Task<> InitializeAdmost();
    void OnAdmostInitialized();
    static void Pause();
    static void UnPause();

    // rewarded_videos.cpp
    void OnShowRewardedVideoRequest(const AnalyticItemRecord& record, Handler<> onSuccess);
    void OnLoadRewardedVideoRequest();
    void AutoTryLoadRewardedVideo();
    void LoadRewardedVideo();
    void UpdateRewardedReadyState();
    void ShowRewardedVideo(const AnalyticItemRecord& record);
    Routine ShowNetworkRewardedVideo(std::string placement);
    void OnRewardedVideoReady(AdInfo ad);
    void OnRewardedVideoFail(AdInfo ad, AdError error);
    void OnRewardedVideoShow(AdInfo ad);
    void OnRewardedVideoFailToShow(AdInfo ad, AdError error);
    void OnRewardedAdReceivedReward(AdInfo ad);
    void OnRewardedVideoDismiss(AdInfo ad);

    // interstitials.cpp
    void TryLoadInterstitialVideo();
    bool ShowInterstitialVideo();
    Routine ShowNetworkInterstitialVideo();
    void OnInterstitialReady(AdInfo ad);
    void OnInterstitialFail(AdInfo ad, AdError error);
    void OnInterstitialShow(AdInfo ad);
    void OnInterstitialFailToShow(AdInfo ad, AdError error);
    void OnInterstitialDismiss(AdInfo ad);
    void HoldInterstitialsBack(int seconds);

    Ref<GlobalVariablesHolder_SO> globalVariablesHolder;
    Subscriptions subscriptions{this};

    // Of the last request for a video
    std::optional<Handler<>> rewardedSuccessCallback;
    std::optional<AnalyticItemRecord> rewardedButtonNameForAnalytics;
    bool isRewardedVideoWatchingComplete = false;  // the reward is given when it closes

    int rewardedVideoRequestCount = 0, interstitialVideoRequestCount = 0;
    DateTime nextInterstitialShowTime;
    std::string lastInterstitialLoadFailCondition = "NotRequested";

    // From afar
    int minRacePlayCountForInterstitial = 0;
    int secondsAfterRewarded = 0, secondsAfterInterstitial = 0;  // without an interstitial
    bool autoLoadRewardeds = false;
};
