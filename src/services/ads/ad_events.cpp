#include "services/ads/ad_events.h"

#include "services/analytics/analytics_manager.h"

namespace Quenbrel::StoreSystem::EventManager {

void TryShowRewardedVideo(const AnalyticItemRecord& record, Handler<> onSuccess) {
    LogAds(AdPlacement(record), "rewarded", "click");
    OnTryShowRewardedVideo(record, onSuccess);
}

void ShowRewardedVideo(const AnalyticItemRecord& record, Handler<> onSuccess) {
    const std::string placement = AdPlacement(record);
    LogAds(placement, "rewarded", "start");
    OnShowRewardedVideo(record, [placement, onSuccess] {
        LogAds(placement, "rewarded", "complete");
        if (onSuccess != Handler<>()) onSuccess();
    });
}

bool ShowInterstitial() {
    const bool shown = OnShowInterstitial();
    LogAds("interstitial", "interstitial", shown ? "start" : "unavailable", shown ? "" : "not_ready");
    return shown;
}

std::string AdPlacement(const AnalyticItemRecord& record) {
    return record.AnalyticItem && !record.AnalyticItem->ItemId.empty() ? record.AnalyticItem->ItemId : "unknown";
}

void LogAds(const std::string& placement, const std::string& adFormat, const std::string& state, const std::string& reason) {
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogAdsFlow(placement, adFormat, state, reason);
}

}  // namespace Quenbrel::StoreSystem::EventManager
