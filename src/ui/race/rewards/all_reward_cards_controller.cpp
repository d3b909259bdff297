/*
 * Spawns the reward cards for one place on a screen and clears them away when that place is
 * disabled. Both spawn methods look up the place's templates, let them make the element with
 * spawns as the list to fill, and then scale it; the Init overloads just loop over them. Cards
 * spawned beforehand are enabled from OnEnableInit, later ones through the Enabled argument. Since
 * disabling empties spawns, the cards have to be given again before the next showing.
 */
#include "ui/race/rewards/all_reward_cards_controller.h"

#include "economy/cards/card.h"
#include "economy/cards/card_pack.h"
#include "economy/rewards/card_rewards.h"
#include "foundation/currency/reward.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/displays/ui_constants.h"
#include "ui/race/rewards/reward_base_ui.h"

DESCRIBE_ENUM(RewardPrefabType, Standard, SeasonPass, DropRate, DailyRewards, Career, Category, WhereToGet, AdsRelay,
              BigRewardPrefab);
DESCRIBE(AllRewardCardsController) {
    FIELD(rewardPrefabType);
    FIELD(spawnTransform).MayBeEmpty();
}

namespace {

// A place without templates of its own has the standard ones.
const RewardPrefabSettings& RewardTemplatesOf(RewardPrefabType place) {
    const auto& all = UIConstants_SO::Instance()->rewardPrefabSettingsDictionary;
    return all.At(all.Contains(place) ? place : RewardPrefabType::Standard);
}

Ref<RewardBaseUI> ApplySpawnScale(Ref<RewardBaseUI> spawned, float scale) {
    // Any negative scale, such as kOwnScale, leaves the template's size alone, while 0 is applied.
    // The element is empty for a kind without a card.
    if (spawned && scale >= 0) spawned->transform->SetLocalScale(Vector3::One() * scale);
    return spawned;
}

}  // namespace

Ref<RewardBaseUI> AllRewardCardsController::SpawnReward(const Ref<Reward_Base>& reward, Transform* parent, float scale) {
    const auto& templates = RewardTemplatesOf(rewardPrefabType);
    return ApplySpawnScale(templates.SpawnReward(reward, parent ? parent : spawnTransform.Get(), &spawns, Enabled), scale);
}

Ref<RewardBaseUI> AllRewardCardsController::SpawnCard(const Ref<Card>& card, Transform* parent, float scale) {
    const auto& templates = RewardTemplatesOf(rewardPrefabType);
    return ApplySpawnScale(templates.SpawnCard(card, parent ? parent : spawnTransform.Get(), &spawns, Enabled), scale);
}

void AllRewardCardsController::Init(const List<Ref<Reward_Base>>& rewards, float scale) {
    for (const Ref<Reward_Base>& reward : rewards) SpawnReward(reward, nullptr, scale);
}

void AllRewardCardsController::Init(const List<Ref<Card>>& cards, float scale) {
    for (const Ref<Card>& card : cards) SpawnCard(card, nullptr, scale);
}

void AllRewardCardsController::InitCumulativeRewards(const List<Ref<Reward_Base>>& rewards, float scale) {
    OrderedMap<Ref<CardPack>, List<Ref<Reward_Base>>> packs;
    List<Ref<Reward_Base>> rest;
    for (const Ref<Reward_Base>& reward : rewards) {
        // Packs are grouped by the pack they hold, so rewards for packs A, B, A give one card for
        // A with x2 and one for B with x1. Other rewards are not counted: one that is already in
        // rest is passed over.
        if (const auto pack = reward.As<CardPackReward>()) packs[pack->cardPack].push_back(reward);
        else if (!rest.Contains(reward)) rest.push_back(reward);
    }
    for (const auto& [pack, equal] : packs)
        if (const auto spawned = SpawnReward(equal[0], nullptr, scale).As<RewardPackUI>()) spawned->SetCount(equal.Count());
    Init(rest, scale);
}

void AllRewardCardsController::DeSpawnCard(const Ref<RewardBaseUI>& spawned) {
    const Ref<RewardBaseUI> card = spawned;  // it may be the list's own entry
    // Only a card that was still listed is destroyed, so a second call with it does nothing. The
    // removal comes before the test for an empty entry, which lets DeSpawnAllCards get past such
    // an entry and end.
    if (spawns.Remove(card) && card) ElementBaseInstantiationHelper::DestroyElementBase(card, true);
}

void AllRewardCardsController::DeSpawnAllCards() {
    while (!spawns.empty()) DeSpawnCard(spawns.front());
}

void AllRewardCardsController::OnEnableInit() {
    ElementClassBase::OnEnableInit();
    for (const Ref<RewardBaseUI>& spawned : spawns) spawned->OnEnableInit();
}

void AllRewardCardsController::OnDisableInit() {
    ElementClassBase::OnDisableInit();
    DeSpawnAllCards();
}
