#include "ui/race/results/reward_details.h"

#include "career/active_race/race_reward_breakdown.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/picture.h"
#include "engine/ui/rect_transform.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "foundation/types/races.h"
#include "ui/framework/animation/multi_tween_animation_controller.h"
#include "ui/framework/animation/tween_animation_base.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(RaceRewardLineUI) {
    FIELD(headerText);
    FIELD(valueText);
}
DESCRIBE(GameOverAllPopUp) {
    FIELD(linePrefab);
    FIELD(lineParent);
    FIELD(linesContainer);
    FIELD(followersValueText);
    FIELD(subscribersValueText);
    FIELD(raceRewardValueText);
    FIELD(rewardIconSetters);
}
DESCRIBE(GameOverBonusDetailUI) {
    FIELD(tweenAnimationBase);
    FIELD(iconImage).MayBeEmpty();
    FIELD(bonusNameText).MayBeEmpty();
    FIELD(bonusValueText);
}
DESCRIBE(BonusDetailPanel) {
    FIELD(gameOverBonusDetailUIPrefab);
    FIELD(totalBonusPrefab);
    FIELD(detailsInstantiateTransform);
    FIELD(instantiateTransform);
    FIELD(multiTweenAnimationController);
}

const InGameBonusUIElements& RaceRewardVisualResolver::Resolve(const RaceRewardEntry& entry) {
    const UIElementsConstantsHolder_SO& looks = *UIElementsConstantsHolder_SO::Instance();
    if (entry.Source == RaceRewardSource::MasteryStar) return looks.masteryStarRewardUIElements;
    return looks.inGameBonusTypeDict.At(entry.Source == RaceRewardSource::BaseCash ? InGameBonusType::BasePriceBonus
                                                                                   : entry.BonusType);
}

void RaceRewardLineUI::Apply(const RaceRewardEntry& entry) {
    object->SetActive(true);
    headerText->SetText(RaceRewardVisualResolver::Resolve(entry).HeaderLocalizationKey());
    valueText->SetText(CurrencyStringConverter::ToCurrencyWithIcon(ToInt(entry.Amount), entry.Currency));
}

void GameOverAllPopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    for (const auto& icon : rewardIconSetters) icon->OnEnableInit();
    ApplyRewards();
    ApplyLines();
}

void GameOverAllPopUp::OnDisableInit() {
    PopUpBase::OnDisableInit();
    for (const auto& icon : rewardIconSetters) icon->OnDisableInit();
}

void GameOverAllPopUp::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    for (const Ref<RaceRewardLineUI>& line : std::exchange(lines, {}))
        ElementBaseInstantiationHelper::DestroyElementBase(line, true);
}

void GameOverAllPopUp::ApplyRewards() {
    const std::string up = "<sprite name=\"ic_up\">";
    followersValueText->SetText(up + StringHelper::Score(ActiveRace().RaceFollowerReward));
    subscribersValueText->SetText(up + StringHelper::Score(ActiveRace().RaceSubscriberReward));
    raceRewardValueText->SetText(StringHelper::Score(static_cast<double>(ActiveRace().RewardBreakdown.ObjectiveCash)));
}

void GameOverAllPopUp::ApplyLines() {
    for (const Ref<RaceRewardLineUI>& line : lines) line->Hide();
    int filled = 0;
    for (const RaceRewardEntry& entry : ActiveRace().RewardBreakdown.Entries()) {
        if (entry.Source != RaceRewardSource::InRaceBonus || entry.Amount <= 0 || !RaceRewardVisualResolver::IsCash(entry))
            continue;
        if (filled == lines.Count())
            lines.push_back(ElementBaseInstantiationHelper::InstantiateElementBase(linePrefab, {}, lineParent.Get(), true));
        lines[filled++]->Apply(entry);
    }
    linesContainer->SetActive(filled > 0);
}

void GameOverBonusDetailUI::Init(float total) { bonusValueText->SetText(StringHelper::Score(ToInt(total))); }
void GameOverBonusDetailUI::Init(const RaceRewardEntry& entry) { Init(RaceRewardVisualResolver::Resolve(entry), entry.Amount); }

void GameOverBonusDetailUI::Init(const InGameBonusUIElements& visuals, float value) {
    iconImage->SetSprite(visuals.icon);
    bonusNameText->SetText(visuals.HeaderLocalizationKey());
    Init(value);
}

void BonusDetailPanel::FirstInit() {
    ElementBase::FirstInit();
    const auto addRow = [&](const Ref<GameOverBonusDetailUI>& original, const Ref<Transform>& parent, const auto& shown) {
        const auto fill = [&](GameOverBonusDetailUI& row) { row.Init(shown); };
        instantiatedElements.push_back(
            ElementBaseInstantiationHelper::InstantiateElementBase(original, fill, parent.Get(), true));
    };
    const RaceRewardBreakdown& breakdown = ActiveRace().RewardBreakdown;
    for (const RaceRewardEntry& entry : breakdown.Entries())
        if (RaceRewardVisualResolver::IsCash(entry)) addRow(gameOverBonusDetailUIPrefab, detailsInstantiateTransform, entry);
    addRow(totalBonusPrefab, instantiateTransform, breakdown.TotalCash);
    instantiatedElements.back()->transform->SetAsFirstSibling();  // where a long list is not scrolled yet

    for (const Ref<Transform>& parent : {detailsInstantiateTransform, instantiateTransform})
        if (const auto rect = parent.As<RectTransform>()) Layout::RebuildNow(*rect);
    for (int i = 0; i < instantiatedElements.Count(); ++i)
        multiTweenAnimationController->AddInfo(
            {instantiatedElements[i]->tweenAnimationBase, AnimationIncludeType::Insert, kRowStagger * static_cast<float>(i)});
}

void BonusDetailPanel::OnDestroyInit() {
    ElementBase::OnDestroyInit();
    for (const auto& row : std::exchange(instantiatedElements, {})) ElementBaseInstantiationHelper::DestroyElementBase(row, true);
}
