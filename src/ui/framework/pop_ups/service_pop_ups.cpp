#include "ui/framework/pop_ups/service_pop_ups.h"

#include "app/boot/reference_manager_global.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/events/managers.h"
#include "foundation/events/subscriptions.h"
#include "foundation/helpers/localization_helper.h"
#include "services/ads/ad_events.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/loading/additive_scene_loading_pop_up.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/framework/pop_ups/rewarded_loading_pop_up.h"
#include "ui/race/rewards/ui_reward_handler_helper.h"

using namespace Quenbrel;

namespace {

[[clang::no_destroy]] Subscriptions services{nullptr};

void OnTryShowRewardedVideo(const AnalyticItemRecord& record, Handler<> watched) {
    UI::EventManager::OpenPopUp(PopUpNameStrings::RewardedLoadingPopUp,
                                New<RewardedLoadingPopUpData>(record, std::move(watched)));
}

void OnShowAndGiveRewards(const List<Ref<Reward_Base>>& rewards, const AnalyticItemSource& source, const RewardDisplay& display) {
    Ref<PopUpReference> popUp;
    UIRewardHandlerHelper::GiveAndShowReward(rewards, source, popUp,
                                             {.packSprite = display, .automatic = true, .header = display.header});
}

void OnShowRemoteOperationProgress(Ref<AssetLoad> download) {
    UI::EventManager::OpenPopUp(PopUpNameStrings::LoadingPopUpRemoteOP, New<LoadingPopupRemoteOPDATA>(std::move(download)));
}

void OnExceptionOccurred(std::string message) {
    UI::EventManager::ShowInfoPopUp(LocalizationHelper::GetTranslation("ATTENTION"), std::move(message), false,
                                    [] { ReferenceManager_Global::Instance()->ReloadGame(); });
}

}  // namespace

void ServicePopUps::Listen() {
    services.Add(StoreSystem::EventManager::OnTryShowRewardedVideo, OnTryShowRewardedVideo);
    services.Add(StoreSystem::EventManager::OnShowAndGiveRewards, OnShowAndGiveRewards);
    services.Add(Managers::EventManager::OnShowRemoteOperationProgress, OnShowRemoteOperationProgress);
    services.Add(Common::EventManager::OnExceptionOccurred, OnExceptionOccurred);
}

void ServicePopUps::StopListening() { services.Clear(); }
