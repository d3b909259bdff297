// Shows what the player has got, card by card. It grants nothing.
#pragma once

#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "ui/framework/pop_ups/pop_up_base.h"
#include "ui/race/rewards/all_reward_cards_controller.h"

class RectTransform;
class RewardAnimationController;
class RewardBaseUI;
class Reward_Base;
class SpriteUIAddressedAtlas;

struct RewardPopupSettings {
    std::string CustomHeader = LocalizationHelper::GetTranslation("REWARDS");
};

class ShowPackRewardsPopupData : public Object {
public:
    List<Ref<Reward_Base>> loot;
    RewardDisplay packSprite;
    bool showDoubleRewards = false;
    RewardPopupSettings rewardPopupSettings;
};

class ShowPackRewardsPopup : public PopUpOf<ShowPackRewardsPopupData> {
public:
    Ref<RectTransform> rewardsContent;
    Ref<AllRewardCardsController> allRewardCardsController = New<AllRewardCardsController>();
    Ref<RewardAnimationController> rewardAnimationController;
    Ref<SpriteUIAddressedAtlas> packImage;
    std::string defaultPackSprite;  // address

    const List<Ref<RewardBaseUI>>& RewardBaseUis() const { return rewardBaseUis; }
    void RebuildRewardsLayout();
    void SpawnRewardsAgain();  // each once more, before the others

    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDisableInitAfterHide() override;

private:
    void SpawnCards();
    List<Ref<RewardBaseUI>> rewardBaseUis;
};
