/*
 * Fills the cards that each stand for one race of a series. A card keeps the series and an index
 * into it; race, lock, completion and reward are worked out from these two, so Init has to run
 * before the other methods. Each derived Init calls its base first and then adds its own texts and
 * pictures. The base also hands Init, enabling and disabling on to the extensions, so they follow
 * the life of their card. Pictures loaded by address are released on disabling.
 */
#include "ui/race/menu/cards/race_card.h"

#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "career/constants/race_constants.h"
#include "economy/cards/card.h"
#include "economy/rewards/card_rewards.h"
#include "engine/ui/label.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "race/objectives/race_resolvers.h"
#include "ui/framework/animation/tween_animation_base.h"
#include "ui/framework/displays/car_class_ui.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/race/menu/panels/difficulty_ui.h"
#include "ui/race/menu/panels/race_rewards.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(RaceCardExtension) {}
// Fields marked MayBeEmpty are tested before use throughout; the other references are used without
// a test and have to be set.
DESCRIBE(RaceCardBase) {
    FIELD(extensions);
    FIELD(raceNameText).MayBeEmpty();
    FIELD(lockImage);
    FIELD(completeImage).MayBeEmpty();
}
DESCRIBE(RaceCard) {
    FIELD(gameModeText);
    FIELD(gameModeInfoText).MayBeEmpty();
    FIELD(gameModeIcon);
    FIELD(cashRewardText);
    FIELD(followerRewardText);
    FIELD(carClassUI);
    FIELD(graybg);
}
DESCRIBE(RaceCardFastBuck) {
    FIELD(raceCardBg).MayBeEmpty();
    FIELD(preserveMaterialAlpha);
    FIELD(difficulty);
}
DESCRIBE(RaceCard2) {
    FIELD(activeRaceCardImage);
    FIELD(rewardTextDummy).MayBeEmpty();
    FIELD(cashImage).MayBeEmpty();
    FIELD(activeRaceVariousRewards).MayBeEmpty();
    FIELD(lockImageAnimationController).MayBeEmpty();
    Operation("SetLockFirstFrame", &Self::SetLockFirstFrame);
    Operation("TriggerLockImage", &Self::TriggerLockImage);
}

// The index is not checked here, and the result refers into the series' own list, so it holds only
// as long as that list is unchanged.
const Ref<Race_SO_Base>& RaceCardBase::Race() const { return raceCategoryListHolder->raceSOList[indexOfThisCard]; }

bool RaceCardBase::ShouldShowProgressLock() const { return raceCategoryListHolder->isProgressable; }

// The race at the cursor is open. With the cursor at 3, cards 0 to 3 are unlocked and card 4
// onwards is locked; a series without progress locks nothing.
bool RaceCardBase::IsLocked() const {
    return ShouldShowProgressLock() && raceCategoryListHolder->GetProgressCursorIndex() < indexOfThisCard;
}

bool RaceCardBase::IsCompleted() const {
    return ShouldShowProgressLock() && raceCategoryListHolder->IsRaceCompletedForUI(indexOfThisCard);
}

// With that among its rewards: most of what a dare pays.
double RaceCardBase::CashReward() const {
    // The fraction is dropped from the base value before the cards are added: a base of 1250.7 and
    // a sure cash card of 500 with count 2 give 1250 + 1000 = 2250.
    double cash = std::trunc(raceCategoryListHolder->GetCashRewardValue(indexOfThisCard, raceCategoryListHolder->carClass, true));
    for (const Ref<PotentialReward>& each : Race()->rewards) {
        const auto reward = each->reward.As<CardReward>();
        const auto money = reward ? reward->card.As<LocalCurrencyCard>() : nullptr;
        // Rewards below 100 are a matter of chance, so they are left out of the promised sum.
        if (money && money->localCurrencyType == LocalCurrencyType::CASH && each->Probability >= 100)
            cash += money->CardObject() * money->Count();
    }
    return cash;
}

void RaceCardBase::Init(const Ref<RaceCategoryListHolder_SO>& series, int index) {
    // Both fields are set before anything else because IsLocked and IsCompleted below read them.
    raceCategoryListHolder = series;
    indexOfThisCard = index;
    for (const auto& extension : extensions) extension->Init(series, index);
    if (raceNameText) raceNameText->SetText(std::to_string(index + 1));
    lockImage->SetActive(IsLocked());
    if (completeImage) completeImage->SetActive(IsCompleted());
}

void RaceCardBase::OnEnableInit() {
    ElementBase::OnEnableInit();
    for (const auto& extension : extensions) extension->OnEnableInit();
}

void RaceCardBase::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const auto& extension : extensions) extension->OnDisableInit();
}

// --- the usual one ---

void RaceCard::Init(const Ref<RaceCategoryListHolder_SO>& series, int index) {
    RaceCardBase::Init(series, index);
    // A collected prize counts as 0 subscribers, which later makes SetRewardTextsActive hide that
    // label.
    subscriberReward = Race()->IsPrizeCollected() ? 0 : Race()->SubscriberReward();
    cashRewardText->SetText(PrizeText());
    followerRewardText->SetText(CurrencyStringConverter::ToCurrencyWithIcon(subscriberReward, LocalCurrencyType::SUBSCRIBER));
    carClassUI->SetCarClass(series->carClass);
    if (const RaceModeIdentity* mode = RaceModeIdentityResolver::Resolve(Race())) {
        gameModeIcon->Init(mode->iconRaceCardProvider);
        gameModeText->SetText(LocalizationHelper::GetTranslation(mode->nameKey));
        if (gameModeInfoText) gameModeInfoText->SetText(LocalizationHelper::GetTranslation(mode->infoKey));
    }
    // This has to follow the SetText calls, since it hides a cash label whose text is empty. The
    // call is virtual, so a derived card can hide more.
    SetRewardTextsActive(!IsCompleted());
    graybg->SetEnabled(IsLocked() || IsCompleted());
}

// Once the race is won, that of its next star.
std::string RaceCard::PrizeText() const {
    const Race_SO_Base& race = *Race();
    // A reward of zero gives an empty text rather than a "0", and so hides the label.
    if (!race.IsPrizeCollected())
        return CashReward() > 0 ? CurrencyStringConverter::ToCurrencyWithIcon(CashReward(), LocalCurrencyType::CASH) : "";
    // Tier t belongs to star t + 1. If stars 1 and 2 are held and star 3 is not, the loop stops at
    // tier 2 and shows its amount in that tier's own currency. With all of them held, the text is
    // empty.
    for (int tier = 0; tier < race.masteryTiers.Count(); ++tier)
        if (!race.HasStar(tier + 1))
            return CurrencyStringConverter::ToCurrencyWithIcon(Race()->GetMasteryRewardAmount(tier),
                                                               race.masteryTiers[tier].rewardCurrency);
    return {};
}

void RaceCard::SetRewardTextsActive(bool shown) {
    cashRewardText->object->SetActive(shown && !cashRewardText->Text().empty());
    followerRewardText->object->SetActive(shown && subscriberReward > 0);
}

void RaceCard::OnDisableInit() {
    RaceCardBase::OnDisableInit();
    gameModeIcon->ReleaseAddressed();
}

// --- of races that repeat ---

void RaceCardFastBuck::Init(const Ref<RaceCategoryListHolder_SO>& series, int index) {
    RaceCard::Init(series, index);
    if (raceCardBg) ApplyBgColor();
    // A finished category is shown as LOCKED without looking for a car; otherwise the difficulty
    // depends on the car that RaceSelection picks for this race.
    diffValue =
        series->IsCategoryFinished() ? Difficulty::LOCKED : RaceSelection::DifficultyOf(Race(), RaceSelection::CarFor(Race()));
    difficulty->Init(diffValue);
}

// A card from the pool may have shown another load before.
void RaceCardFastBuck::ApplyBgColor() {
    // The colour is remembered once, before the first SetColor. Read again later, it could be the
    // tint of an earlier delivery.
    if (!authoredColor) authoredColor = raceCardBg->GetColor();
    const RaceModeIdentity* mode = RaceModeIdentityResolver::Resolve(Race());
    Color color = *authoredColor;
    // The match is by address, so it works only while Resolve returns a pointer to the very entry
    // in this dictionary; a copy would not be recognised.
    for (const auto& [load, delivery] : RaceConstants_SO::Instance()->deliveryIdentityDict)
        if (mode == &delivery) color = delivery.raceCardBgColor;
    // With an authored alpha of 0.5 and a load colour of alpha 1, the result keeps 0.5 when the
    // flag is set and takes 1 when it is not.
    raceCardBg->SetColor(preserveMaterialAlpha ? color.WithAlpha(authoredColor->a) : color);
}

// RaceCard::Init reaches this through the virtual call; the follower label is switched off after
// the base has decided on it, so it stays hidden whatever the reward.
void RaceCardFastBuck::SetRewardTextsActive(bool shown) {
    RaceCard::SetRewardTextsActive(shown);
    followerRewardText->object->SetActive(false);
}

// --- the small one ---

void RaceCard2::Init(const Ref<RaceCategoryListHolder_SO>& series, int index) {
    RaceCardBase::Init(series, index);
    const int cursor = series->GetProgressCursorIndex();
    activeRaceCardImage->SetEnabled(cursor == index);
    if (rewardTextDummy)
        rewardTextDummy->SetText(CurrencyStringConverter::ToCurrencyWithIcon(CashReward(), LocalCurrencyType::CASH));
    // Only races beyond the cursor get a picture, and its sprite depends on the amount as well as
    // on the currency.
    if (cashImage && cursor < index)
        cashImage->Init(UIElementsConstantsHolder_SO::Instance()->GetLocalCurrencySprite(LocalCurrencyType::CASH, CashReward()));
    if (activeRaceVariousRewards) activeRaceVariousRewards->Init(series, index);
}

void RaceCard2::OnEnableInit() {
    RaceCardBase::OnEnableInit();
    if (activeRaceVariousRewards) activeRaceVariousRewards->OnEnableInit();
    if (!cashImage) return;
    // The race at the cursor hides its cash picture. For the others, it gives way to guaranteed
    // rewards; without a rewards part its state is left alone.
    if (raceCategoryListHolder->GetProgressCursorIndex() == indexOfThisCard) cashImage->object->SetActive(false);
    else if (activeRaceVariousRewards) cashImage->object->SetActive(!activeRaceVariousRewards->HasGuaranteedRewards());
}

void RaceCard2::OnDisableInit() {
    RaceCardBase::OnDisableInit();
    if (cashImage) cashImage->ReleaseAddressed();
    if (activeRaceVariousRewards) activeRaceVariousRewards->OnDisableInit();
}

void RaceCard2::SetLockFirstFrame() {
    // Shows the lock even if Init has hidden it, as it does for a race that is already open.
    lockImage->SetActive(true);
    if (lockImageAnimationController) lockImageAnimationController->FirstFrame();
}

// This starts the animation but does not switch the lock on; SetLockFirstFrame does that, so it
// belongs before this call.
void RaceCard2::TriggerLockImage() {
    if (lockImageAnimationController) lockImageAnimationController->ComeInAnimation();
}
