// What the game and the service that shows adverts tell each other, on the store's hub.
#pragma once

#include "foundation/currency/analytic_item.h"
#include "foundation/events/hub.h"

namespace Quenbrel::StoreSystem::EventManager {

// Rewarded videos. The handler is called when the reward is earned, and never otherwise.
HUB Event<const AnalyticItemRecord&, Handler<>> OnTryShowRewardedVideo, OnShowRewardedVideo;
void TryShowRewardedVideo(const AnalyticItemRecord& record, Handler<> onSuccess);  // the player wants one: the screens wait for it
void ShowRewardedVideo(const AnalyticItemRecord& record, Handler<> onSuccess);     // it is there: the service shows it
EVENT(LoadRewardedVideoRequest);
EVENT(RewardedReady);
EVENT(RewardedLoadFailed, std::string);  // why
EVENT(RewardedDismiss);

// Adverts between scenes
HUB Query<bool> OnShowInterstitial;
bool ShowInterstitial();  // whether one is being shown
EVENT(InterstitialLoadFailed, std::string);
EVENT(InterstitialDismiss);

std::string AdPlacement(const AnalyticItemRecord& record);
void LogAds(const std::string& placement, const std::string& adFormat, const std::string& state, const std::string& reason = {});

}  // namespace Quenbrel::StoreSystem::EventManager
