#include "ui/race/rewards/show_pack_rewards_popup.h"

#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "foundation/currency/reward.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/race/rewards/reward_animation_controller.h"
#include "ui/race/rewards/reward_base_ui.h"

DESCRIBE(ShowPackRewardsPopup) {
    FIELD(rewardsContent);
    FIELD(allRewardCardsController);
    FIELD(rewardAnimationController);
    FIELD(packImage).MayBeEmpty();
    FIELD(defaultPackSprite);
    Operation("SpawnRewardsAgain", &Self::SpawnRewardsAgain);
}

void ShowPackRewardsPopup::OnEnableInit() {
    PopUpBase::OnEnableInit();
    SpawnCards();
    allRewardCardsController->OnEnableInit();
    rewardAnimationController->Init(this, false, Data()->rewardPopupSettings);
    rewardAnimationController->OnEnableInit();
}

void ShowPackRewardsPopup::OnDisableInit() {
    PopUpBase::OnDisableInit();
    allRewardCardsController->OnDisableInit();
    rewardAnimationController->OnDisableInit();
    if (packImage) packImage->ReleaseAddressed();
    StopAllRoutines();
}

void ShowPackRewardsPopup::OnDisableInitAfterHide() {
    PopUpBase::OnDisableInitAfterHide();
    Quenbrel::UI::EventManager::HidePackRewardsPopup();
}

void ShowPackRewardsPopup::SpawnCards() {
    rewardBaseUis.clear();
    for (const Ref<Reward_Base>& reward : Data()->loot)
        if (const auto card = allRewardCardsController->SpawnReward(reward, rewardsContent.Get())) rewardBaseUis.push_back(card);
}

void ShowPackRewardsPopup::SpawnRewardsAgain() {
    const int before = rewardBaseUis.Count();
    for (const Ref<Reward_Base>& reward : Data()->loot) {
        const Ref<RewardBaseUI> card = allRewardCardsController->SpawnReward(reward, rewardsContent.Get());
        if (!card) continue;
        card->transform->SetAsFirstSibling();
        rewardBaseUis.insert(rewardBaseUis.begin() + before, card);
    }
    RebuildRewardsLayout();
}

void ShowPackRewardsPopup::RebuildRewardsLayout() { Layout::RebuildNow(*rewardsContent); }
