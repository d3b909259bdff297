#include "ui/framework/pop_ups/rewarded_loading_pop_up.h"

#include "engine/ui/focus.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/ads/ad_events.h"
#include "services/analytics/analytics_manager.h"

using namespace Quenbrel;

DESCRIBE(RewardedLoadingPopUp) {
    FIELD(loadingAnimation);
    FIELD(infoText);
    FIELD(closeButton);
}

void RewardedLoadingPopUp::FirstInit() {
    PopUpBase::FirstInit();
    requestedAt = Time::Real();
    subscriptions.Add(StoreSystem::EventManager::OnRewardedLoadFailed, Bind<&RewardedLoadingPopUp::OnRewardedLoadFailed>(this));
    subscriptions.Add(StoreSystem::EventManager::OnRewardedDismiss, Bind<&RewardedLoadingPopUp::OnRewardedDismiss>(this));
    if (GlobalVariablesHolder_SO::Instance()->IsRewardedVideoReady) return OnRewardedReady();
    subscriptions.Add(StoreSystem::EventManager::OnRewardedReady, Bind<&RewardedLoadingPopUp::OnRewardedReady>(this));
    StartRoutine(TimeoutRoutine());
    StoreSystem::EventManager::LoadRewardedVideoRequest();
}

void RewardedLoadingPopUp::OnRewardedReady() {
    if (std::exchange(isRewardedVideoReady, true)) return;  // the service has fetched the next one already
    if (const auto analytics = AnalyticsManager::Instance())
        analytics->LogRewardedLoaded(static_cast<float>(Time::Real() - requestedAt));
    StoreSystem::EventManager::ShowRewardedVideo(Data()->analyticItemRecord, Data()->onSuccessCallback);
}

Routine RewardedLoadingPopUp::TimeoutRoutine() {
    co_await RealSeconds(TimeoutSeconds);
    if (isRewardedVideoReady) co_return;
    ShowUnavailable("timeout");
    subscriptions.Clear();
}

void RewardedLoadingPopUp::ShowUnavailable(const std::string& reason) {
    if (const auto analytics = AnalyticsManager::Instance()) {
        const auto& item = Data()->analyticItemRecord.AnalyticItem;
        analytics->LogRewardedLoadFailed(reason);
        analytics->LogAdsFlow(item ? item->ItemId : "", "rewarded", "unavailable", reason);
    }
    infoText->SetActive(true);
    closeButton->SetActive(true);
    loadingAnimation->SetActive(false);
    uIPopup->hideOnBackButton = true;
    Focus::Renew();
}

Routine RewardedLoadingPopUp::CloseSoon() {
    co_await NextFrame();
    HideWithEvent();
}

void RewardedLoadingPopUp::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    subscriptions.Clear();
    StopAllRoutines();
}
