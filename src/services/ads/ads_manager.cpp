#include "services/ads/ads_manager.h"

#include "engine/audio/audio_listener.h"
#include "foundation/events/common.h"
#include "foundation/helpers/settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/ads/ad_events.h"
#include "services/ads/ad_reports.h"
#include "services/ads/ad_test_data.h"

using namespace Quenbrel;

DESCRIBE(AdsManager) {}

std::string AdsManager::InterstitialId() { return Setting("adUnits").Get("interstitial", ""); }
std::string AdsManager::RewardedVideoId() { return Setting("adUnits").Get("rewarded", ""); }
std::string AdsManager::AdmostApplicationId() { return Setting("adExperiments").Get("applicationId", ""); }

void AdsManager::InitializeMax() {
    if (!HasAdUnitIds()) return;
    AdMediation::Get().SetExtraParameter("disable_all_logs", "true");
    AdMediation::Get().Initialise({InterstitialId(), RewardedVideoId()});
}

void AdsManager::InitAwake() {
    globalVariablesHolder = GlobalVariablesHolder_SO::Instance();
    globalVariablesHolder->IsRewardedVideoReady = IsNetworkRewardedReady();
}

void AdsManager::OnEnableInit() {
    namespace Store = StoreSystem::EventManager;
    namespace App = Common::EventManager;
    SubscribeMediationCallbacks();
    subscriptions.Add(Store::OnShowRewardedVideo, Bind<&AdsManager::OnShowRewardedVideoRequest>(this));
    subscriptions.Add(Store::OnShowInterstitial, Bind<&AdsManager::ShowInterstitialVideo>(this));
    subscriptions.Add(Store::OnLoadRewardedVideoRequest, Bind<&AdsManager::OnLoadRewardedVideoRequest>(this));
    subscriptions.Add(App::OnRemoteConfigFetch, Bind<&AdsManager::OnRemoteConfigFetch>(this));
    subscriptions.Add(App::OnSceneReadyToPlay, Bind<&AdsManager::OnSceneReadyToPlay>(this), kWhenReady);
    subscriptions.Add(App::OnFirstConsentState, Bind<&AdsManager::OnConsent>(this));
    subscriptions.Add(App::OnConsentStateChanged, Bind<&AdsManager::OnConsent>(this));
    subscriptions.Add(App::OnFirstConsentState, Bind<&AdsManager::OnFirstConsentStateForAdmost>(this));
    // A quick fetch is over before the services are switched on; without its values nothing would pace the interstitials.
    if (globalVariablesHolder->GetRemoteVariable<RemoteConfig_Base_SO>("preloadrewardeds")) OnRemoteConfigFetch(true);
}

void AdsManager::OnDisableInit() { subscriptions.Clear(); }

void AdsManager::SubscribeMediationCallbacks() {
    AdMediation& service = AdMediation::Get();
    subscriptions.Add(service.OnInitialised, [this](AdMediation::Geography) { AutoTryLoadRewardedVideo(); });

    FullScreenAds& videos = service.Rewarded();
    subscriptions.Add(videos.OnLoaded, Bind<&AdsManager::OnRewardedVideoReady>(this));
    subscriptions.Add(videos.OnLoadFailed, Bind<&AdsManager::OnRewardedVideoFail>(this));
    subscriptions.Add(videos.OnDisplayed, Bind<&AdsManager::OnRewardedVideoShow>(this));
    subscriptions.Add(videos.OnDisplayFailed, Bind<&AdsManager::OnRewardedVideoFailToShow>(this));
    subscriptions.Add(videos.OnHidden, Bind<&AdsManager::OnRewardedVideoDismiss>(this));
    subscriptions.Add(videos.OnRewarded, Bind<&AdsManager::OnRewardedAdReceivedReward>(this));
    subscriptions.Add(videos.OnRevenuePaid, [](AdInfo ad) { AdReports::Revenue(AdType::Rewarded, ad); });

    FullScreenAds& breaks = service.Interstitials();
    subscriptions.Add(breaks.OnLoaded, Bind<&AdsManager::OnInterstitialReady>(this));
    subscriptions.Add(breaks.OnLoadFailed, Bind<&AdsManager::OnInterstitialFail>(this));
    subscriptions.Add(breaks.OnDisplayed, Bind<&AdsManager::OnInterstitialShow>(this));
    subscriptions.Add(breaks.OnDisplayFailed, Bind<&AdsManager::OnInterstitialFailToShow>(this));
    subscriptions.Add(breaks.OnHidden, Bind<&AdsManager::OnInterstitialDismiss>(this));
    subscriptions.Add(breaks.OnRevenuePaid, [](AdInfo ad) { AdReports::Revenue(AdType::Interstitial, ad); });
}

void AdsManager::OnRemoteConfigFetch(bool) {
    minRacePlayCountForInterstitial = globalVariablesHolder->GetRemoteValue<int>("interstitial_min_race_count");
    secondsAfterRewarded = globalVariablesHolder->GetRemoteValue<int>("interstitial_seconds_after_rewarded");
    secondsAfterInterstitial = globalVariablesHolder->GetRemoteValue<int>("interstitial_seconds_after_interstitial");
    autoLoadRewardeds = globalVariablesHolder->GetRemoteValue<bool>("preloadrewardeds");
}

void AdsManager::OnSceneReadyToPlay() {
    AdReports::Memory("SceneReady");
    rewardedVideoRequestCount = interstitialVideoRequestCount = 0;
    StartRoutine(PreloadSoon());
}

Routine AdsManager::PreloadSoon() {
    co_await Seconds(0.5);
    AutoTryLoadRewardedVideo();
    TryLoadInterstitialVideo();
}

void AdsManager::Pause() {
    AudioListener::SetPaused(true);
    Common::EventManager::PauseGame(true);
}

void AdsManager::UnPause() {
    AudioListener::SetPaused(false);
    Common::EventManager::PauseGame(false);
}

Task<> AdsManager::InitializeAdmost() {
    if (AdmostApplicationId().empty() || AdExperiments::Get().IsInitialised()) co_return;
    AdExperiments::Configuration configuration{AdmostApplicationId()};
    configuration.userConsent = globalVariablesHolder->ConsentState == ConsentState::Approved ? "1" : "0";
    if (const ConsentEUState place = globalVariablesHolder->ConsentEUState; place != ConsentEUState::Unknown)
        configuration.subjectToGdpr = place == ConsentEUState::EU ? "1" : "0";
    try {
        co_await AdExperiments::Get().Start(configuration);
    } catch (const ServiceError&) {  // then this device takes part in no test
        co_return;
    }
    OnAdmostInitialized();
}

void AdsManager::OnAdmostInitialized() {
    const auto variable = globalVariablesHolder->GetRemoteVariable<RemoteConfig_AMRABTestData_SO>("amrabtest");
    const Ref<AMRABTestData> test = variable ? variable->GetValue() : nullptr;
    if (test && !test->TestId.empty()) AdExperiments::Get().SetAssignment(test->TestId, test->GroupId);
}
