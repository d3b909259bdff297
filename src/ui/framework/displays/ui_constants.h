// What several screens share: the cards for each kind of reward, and the look of objectives and stars.
#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/economy.h"
#include "ui/race/rewards/all_reward_cards_controller.h"
#include "ui/race/rewards/reward_controllers.h"

class Sprite;

// The cards of one place. Each Spawn makes one under the parent and adds it to the list; none for a kind without a card.
struct RewardPrefabSettings {
    Ref<RewardPackController> rewardPackController;
    Ref<RewardSeasonPassPremiumController> rewardSeasonPassPremiumController;
    Ref<OneTimeRewardController> oneTimeRewardController;
    Ref<RewardCardsController> carCardsController, performancePartCardssController, customizationItemCardsController;
    Ref<RewardCardsController> localCurrencyCardsController, avatarCardsController, avatarFrameCardsController;
    Ref<RewardCardsController> decalCardsController;

    Ref<RewardBaseUI> SpawnReward(const Ref<Reward_Base>& item, Transform* parent, RewardSpawns* spawns, bool enabled) const;
    Ref<RewardBaseUI> SpawnCard(const Ref<Card>& item, Transform* parent, RewardSpawns* spawns, bool enabled) const;
    Ref<RewardBaseUI> SpawnPack(const Ref<CardPack>& pack, Transform* parent, RewardSpawns* spawns, bool enabled) const;
    Ref<RewardBaseUI> SpawnSeasonPassPremium(const Ref<Reward_Base>& item, Transform* parent, RewardSpawns* spawns,
                                             bool enabled) const;
    Ref<RewardBaseUI> SpawnOneTimeReward(const Ref<Reward_Base>& item, Transform* parent, RewardSpawns* spawns,
                                         bool enabled) const;
};

struct OneTimeRewardInfo {
    RewardType rewardType = RewardType::NoAds;
    std::string headerLocalizeKey;
    std::string spriteRef;  // address
};

struct ObjectiveVisualConstants {
    Ref<Sprite> starActive, starPassive;
    Color starActiveColor, starPassiveColor{0.5f, 0.5f, 0.5f, 1};
    Ref<Sprite> iconDefault, iconDone, iconFailed;
    Color iconDefaultColor, iconDoneColor, iconFailedColor;
    Ref<Sprite> doneBig;
    Color doneBigActiveColor, doneBigPassiveColor{0.5f, 0.5f, 0.5f, 1};
    float prizeFailedAlpha = 0.25f;
    Color textNormalColor, textSuccessColor, textFailedColor;
    Color textValueColor{1, 225 / 255.f, 0, 1};  // of the number within an objective's text
};

class UIConstants_SO : public DataAsset {
public:
    static const Ref<UIConstants_SO>& Instance();

    OrderedMap<RewardPrefabType, RewardPrefabSettings> rewardPrefabSettingsDictionary;
    List<OneTimeRewardInfo> oneTimeRewardInfos;
    Ref<SceneObject> claimedUIPRefab;  // the badge on a card that was claimed
    ObjectiveVisualConstants objectiveVisuals;
};
