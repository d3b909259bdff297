/*
 * Chooses a template for a reward or card and makes the element from it. Each controller supplies
 * the template and a function that fills the new element, and SpawnRewardElement does the rest: it
 * instantiates, enables if asked to, and enters the result in the caller's list. The controllers
 * themselves are not changed by a spawn, so one can serve many places.
 */
#include "ui/race/rewards/reward_controllers.h"

#include "cars/looks/customization_options.h"
#include "economy/cards/card.h"
#include "economy/cards/card_pack.h"
#include "economy/rewards/one_time_rewards.h"
#include "foundation/currency/reward.h"
#include "foundation/types/cars.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/race/rewards/reward_base_ui.h"
#include "ui/race/rewards/reward_cards.h"

// The content calls this field template, which is a keyword in C++ and cannot name a member, so
// the name is given by hand.
DESCRIBE(RewardCardsController) { Field("template", &Self::cardTemplate); }
DESCRIBE(CustomizationItemsRewardCardsController) {
    FIELD(colorPrefab).MayBeEmpty();
    FIELD(decalLayerPrefab).MayBeEmpty();
    FIELD(textPrefab).MayBeEmpty();
}
DESCRIBE(OneTimeRewardController) { Field("template", &Self::cardTemplate); }
DESCRIBE(RewardSeasonPassPremiumController) {
    Field("template", &Self::cardTemplate);
    FIELD(templatePlus);
}
DESCRIBE(RewardPackController) { Field("template", &Self::cardTemplate); }

namespace {

template <class Element>
Ref<RewardBaseUI> SpawnRewardElement(const Ref<Element>& original, const ElementBaseInstantiationHelper::Init<Element>& init,
                                     Transform* parent, RewardSpawns* spawns, bool enabled) {
    // A missing template gives an empty result and adds nothing to the list, so the list gets no
    // empty entry from here.
    if (!original) return nullptr;
    const Ref<RewardBaseUI> made = ElementBaseInstantiationHelper::InstantiateElementBase(original, init, parent, enabled);
    // The list is optional; a caller that passes none has to keep the returned element itself.
    if (spawns) spawns->push_back(made);
    return made;
}

}  // namespace

Ref<RewardBaseUI> RewardCardsController::SpawnCard(const Ref<Card>& card, Transform* parent, RewardSpawns* spawns,
                                                   bool enabled) const {
    // The filling goes through the virtual Init, which throws std::bad_cast if the chosen template
    // is for another kind of card.
    return SpawnRewardElement(TemplateFor(*card), [&](RewardCardBaseUIBase& made) { made.Init(card); }, parent, spawns, enabled);
}

Ref<RewardCardBaseUIBase> CustomizationItemsRewardCardsController::TemplateFor(const Card& card) const {
    // The cast to a reference throws std::bad_cast for a card that is not a customization item, so
    // this controller must be given no others.
    const auto& option = dynamic_cast<const CustomizationItemCard&>(card).CardObject()->customizationItemProperties;
    // The tests run in order and the first match wins. An empty prefab fails its own test, so its
    // kind goes on to the next ones and ends at cardTemplate if none of them fits.
    if (decalLayerPrefab && option->customizationType == CustomizationType::Decal) return decalLayerPrefab;
    if (colorPrefab && option.As<ColorCustomizationItemProperties>()) return colorPrefab;
    if (textPrefab && option->customizationType == CustomizationType::LicensePlateText) return textPrefab;
    return cardTemplate;
}

Ref<RewardBaseUI> OneTimeRewardController::SpawnCard(const Ref<Reward_Base>& reward, Transform* parent, RewardSpawns* spawns,
                                                     bool enabled) const {
    return SpawnRewardElement(cardTemplate, [&](RewardOneTimeUI& made) { made.Init(*reward); }, parent, spawns, enabled);
}

Ref<RewardBaseUI> RewardSeasonPassPremiumController::SpawnCard(const Ref<Reward_Base>& reward, Transform* parent,
                                                               RewardSpawns* spawns, bool enabled) const {
    // This element has nothing to fill, hence the empty function. The reward must be a
    // SeasonPassPremiumReward, as the result of the cast is used at once.
    return SpawnRewardElement(reward.As<SeasonPassPremiumReward>()->isPlus ? templatePlus : cardTemplate, {}, parent, spawns,
                              enabled);
}

Ref<RewardBaseUI> RewardPackController::SpawnCard(const Ref<CardPack>& pack, Transform* parent, RewardSpawns* spawns,
                                                  bool enabled) const {
    // Only the pack's picture is set here. The number is written by SetCount, which
    // InitCumulativeRewards calls after the spawn.
    return SpawnRewardElement(cardTemplate, [&](RewardPackUI& made) { made.Init(pack); }, parent, spawns, enabled);
}
