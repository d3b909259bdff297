#pragma once

#include "foundation/init/mono_init.h"

class Card;
class RewardBaseUI;
class Reward_Base;

// Where cards are shown: each place has templates of its own. The numbers stand in content.
enum class RewardPrefabType {
    Standard,
    SeasonPass,
    DropRate,
    DailyRewards,
    Career,
    Category,
    WhereToGet,
    AdsRelay,
    BigRewardPrefab
};

// The reward cards of one place on a screen. They end when it is disabled.
class AllRewardCardsController : public ElementClassBase {
public:
    static constexpr float kOwnScale = -1;  // the template's

    RewardPrefabType rewardPrefabType = RewardPrefabType::Standard;
    Ref<Transform> spawnTransform;
    List<Ref<RewardBaseUI>> spawns;

    // Under spawnTransform unless another parent is given. Empty for a kind that has no card.
    Ref<RewardBaseUI> SpawnReward(const Ref<Reward_Base>& reward, Transform* parent = nullptr, float scale = kOwnScale);
    Ref<RewardBaseUI> SpawnCard(const Ref<Card>& card, Transform* parent = nullptr, float scale = kOwnScale);
    void Init(const List<Ref<Reward_Base>>& rewards, float scale = kOwnScale);
    void Init(const List<Ref<Card>>& cards, float scale = kOwnScale);
    void InitCumulativeRewards(const List<Ref<Reward_Base>>& rewards, float scale = kOwnScale);  // equal packs as one, and first

    void DeSpawnCard(const Ref<RewardBaseUI>& spawned);
    void DeSpawnAllCards();

    void OnEnableInit() override;
    void OnDisableInit() override;
};
