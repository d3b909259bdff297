/*
 * Gives access to the shared interface constants and picks the controller that spawns the card for
 * a reward. SpawnReward sorts by reward type, and for card rewards SpawnCard sorts again by card
 * type. All paths end in SpawnBy, which hands parent, spawns and enabled on unchanged. Callers
 * have to expect an empty result, as a type without a match or without a controller spawns
 * nothing.
 */
#include "ui/framework/displays/ui_constants.h"

#include "economy/cards/card.h"
#include "economy/rewards/card_rewards.h"
#include "engine/ui/sprite.h"

DESCRIBE(RewardPrefabSettings) {
    FIELD(rewardPackController);
    FIELD(rewardSeasonPassPremiumController);
    FIELD(oneTimeRewardController);
    FIELD(carCardsController);
    FIELD(performancePartCardssController);
    FIELD(customizationItemCardsController);
    FIELD(localCurrencyCardsController);
    FIELD(avatarCardsController);
    FIELD(avatarFrameCardsController);
    FIELD(decalCardsController);
}
DESCRIBE(OneTimeRewardInfo) {
    FIELD(rewardType);
    FIELD(headerLocalizeKey);
    FIELD(spriteRef);
}
DESCRIBE(ObjectiveVisualConstants) {
    FIELD(starActive);
    FIELD(starPassive);
    FIELD(starActiveColor);
    FIELD(starPassiveColor);
    FIELD(iconDefault);
    FIELD(iconDone);
    FIELD(iconFailed);
    FIELD(iconDefaultColor);
    FIELD(iconDoneColor);
    FIELD(iconFailedColor);
    FIELD(doneBig);
    FIELD(doneBigActiveColor);
    FIELD(doneBigPassiveColor);
    FIELD(prizeFailedAlpha);
    FIELD(textNormalColor);
    FIELD(textSuccessColor);
    FIELD(textFailedColor);
    FIELD(textValueColor);
}
DESCRIBE(UIConstants_SO) {
    FIELD(rewardPrefabSettingsDictionary);
    FIELD(oneTimeRewardInfos);
    FIELD(claimedUIPRefab).MayBeEmpty();
    FIELD(objectiveVisuals);
}

namespace {
template <class Controller, class Item>
Ref<RewardBaseUI> SpawnBy(const Ref<Controller>& controller, const Item& item, Transform* parent, RewardSpawns* spawns,
                          bool enabled) {
    // One place for the check, so a controller that isn't set gives an empty result instead of a
    // call on null.
    return controller ? controller->SpawnCard(item, parent, spawns, enabled) : nullptr;
}
}  // namespace

const Ref<UIConstants_SO>& UIConstants_SO::Instance() {
    // Loaded on the first call and kept. Since it is not destroyed at exit, the returned reference
    // stays valid for code that runs during shutdown.
    [[clang::no_destroy]] static const Ref<UIConstants_SO> instance = Assets::Load<UIConstants_SO>("UIConstants_SO");
    return instance;
}

Ref<RewardBaseUI> RewardPrefabSettings::SpawnReward(const Ref<Reward_Base>& item, Transform* parent, RewardSpawns* spawns,
                                                    bool enabled) const {
    // The item must not be null. The type also decides the casts below, whose results are used
    // unchecked, so a reward that reports CardReward has to be a CardReward, and likewise for
    // packs.
    const RewardType type = item->RewardType();
    if (type == RewardType::CardReward) return SpawnCard(item.As<CardReward>()->card, parent, spawns, enabled);
    if (type == RewardType::PackReward) return SpawnPack(item.As<CardPackReward>()->cardPack, parent, spawns, enabled);
    if (type == RewardType::SeasonPassPremium) return SpawnSeasonPassPremium(item, parent, spawns, enabled);
    // The value is turned into its name and back. A number that matches no entry of the enum fails
    // this and spawns nothing, while each remaining known type is treated as a one-time reward.
    const bool isKnown = EnumValue<RewardType>(EnumName(type)).has_value();
    return isKnown ? SpawnOneTimeReward(item, parent, spawns, enabled) : nullptr;
}

Ref<RewardBaseUI> RewardPrefabSettings::SpawnCard(const Ref<Card>& item, Transform* parent, RewardSpawns* spawns,
                                                  bool enabled) const {
    // The pairs hold references to the controllers, not copies, so the table is only good within
    // this call. A new card type needs a row here, or it falls through to the empty result.
    const std::pair<CardType, const Ref<RewardCardsController>&> byType[] = {
        {CardType::CAR, carCardsController},
        {CardType::PERFORMANCE_PART, performancePartCardssController},
        {CardType::CUSTOMIZATION_ITEM, customizationItemCardsController},
        {CardType::LOCAL_CURRENCY, localCurrencyCardsController},
        {CardType::AVATAR_CARD, avatarCardsController},
        {CardType::AVATAR_FRAME_CARD, avatarFrameCardsController},
        {CardType::DECAL_CARD, decalCardsController}};
    // The first row of the card's type decides: if its controller is not set, the result is empty
    // and no other row is tried.
    for (const auto& [type, controller] : byType)
        if (type == item->CardType()) return SpawnBy(controller, item, parent, spawns, enabled);
    return {};
}

Ref<RewardBaseUI> RewardPrefabSettings::SpawnPack(const Ref<CardPack>& pack, Transform* parent, RewardSpawns* spawns,
                                                  bool enabled) const {
    return SpawnBy(rewardPackController, pack, parent, spawns, enabled);
}

Ref<RewardBaseUI> RewardPrefabSettings::SpawnSeasonPassPremium(const Ref<Reward_Base>& item, Transform* parent,
                                                               RewardSpawns* spawns, bool enabled) const {
    // The reward itself is passed on, where cards and packs are first taken out of theirs.
    return SpawnBy(rewardSeasonPassPremiumController, item, parent, spawns, enabled);
}

Ref<RewardBaseUI> RewardPrefabSettings::SpawnOneTimeReward(const Ref<Reward_Base>& item, Transform* parent, RewardSpawns* spawns,
                                                           bool enabled) const {
    // Many reward types share this one controller, so it gets the whole reward and not just a part
    // of it.
    return SpawnBy(oneTimeRewardController, item, parent, spawns, enabled);
}
