/*
 * Shows the bosses of a story and what its races pay. The boss panel is filled by Init and loads
 * its portrait on enabling, while the final boss panel registers for the selected chapter and
 * refills itself through Show. Both of the panels that show a reward car use RaceRewardCarResolver
 * to choose its sprite, and one of them also adds up the rewards of a whole series. Loaded
 * pictures are released on disabling, so enabling and disabling have to come in pairs.
 */
#include "ui/race/menu/chapters/bosses.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/chapter.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/car_database.h"
#include "cars/catalogue/profile_avatars.h"
#include "economy/cards/card.h"
#include "economy/rewards/card_rewards.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/string_helper.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/garage_store/garage/main_menu_general_manager.h"
#include "ui/race/menu/race_selection.h"

DESCRIBE(BossPortraitUI) { FIELD(image); }
DESCRIBE(BossInfoFullUI) {
    FIELD(backgroundImage);
    FIELD(bossPortrait);
    FIELD(nameText);
    FIELD(eliminatedGo);
}
DESCRIBE(FinalBossAndRewardUI) {
    FIELD(backgroundImage);
    FIELD(bossPortrait);
    FIELD(rewardImage);
    FIELD(rewardImageGo);
    FIELD(prizeText);
}
DESCRIBE(TotalCityRewardsUI) {
    FIELD(subscriberText);
    FIELD(goldText);
    FIELD(cashText);
    FIELD(carImage);
    FIELD(carImageGo);
    FIELD(carNameText).MayBeEmpty();
}

namespace {

// Gives null both for a reward that is not a card and for a card of another kind, so one test
// covers the two.
template <class Kind>
Ref<Kind> CardIn(const PotentialReward& potential) {
    const Ref<CardReward> reward = potential.reward.As<CardReward>();
    return reward ? reward->card.As<Kind>() : nullptr;
}

// A currency other than these three leaves the totals as they are.
void AddCurrency(TotalCityRewardsUI::Totals& totals, LocalCurrencyType type, double amount) {
    if (type == LocalCurrencyType::CASH) totals.cash += amount;
    if (type == LocalCurrencyType::GOLD) totals.gold += amount;
    if (type == LocalCurrencyType::SUBSCRIBER) totals.subscribers += amount;
}

void ShowRewardCar(const Ref<CarCard>& card, SceneObject& holder, SpriteUIAddressedAtlas& image) {
    holder.SetActive(static_cast<bool>(card));
    image.Init(RaceRewardCarResolver::GetRewardCarSprite(card));
}

}  // namespace

void BossPortraitUI::Show(const Ref<Boss_Driver_SO>& boss) const {
    // Without a boss or an avatar nothing is loaded, and the image is left untouched.
    if (boss && boss->userProfileAvatar) image->Init(boss->userProfileAvatar->avatarAssetReference);
}

void BossPortraitUI::Release() const { image->ReleaseAddressed(); }

void BossInfoFullUI::Init(const Ref<ChapterBossRaceCategoryListHolder_SO>& story, Ref<Race_SO_Career> race) {
    // The parameter is empty after the move, so the lines below go through bossRace. The race, its
    // driver and the story must not be null; BossRaceCardExtension checks this before it calls.
    bossRace = std::move(race);
    nameText->SetText(bossRace->bossDriverSo->DriverName());
    backgroundImage->SetColor(story->chapterHolderSo->chapterUIDetailData.bossAvatarBgColor);
    // With the cursor at 4, the boss of race 3 is out and the boss of race 4 is still to be
    // beaten.
    eliminatedGo->SetActive(story->isProgressable && bossRace->raceIndex < story->GetProgressCursorIndex());
}

void BossInfoFullUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    // Needs the race stored by Init. Loading here rather than there matches the release in
    // OnDisableInit.
    bossPortrait.Show(bossRace->bossDriverSo);
}

void BossInfoFullUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    bossPortrait.Release();
}

void FinalBossAndRewardUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    RaceSelection::Chapter().Register(Bind<&FinalBossAndRewardUI::Show>(this), true);
}

void FinalBossAndRewardUI::Show(Ref<ChapterHolder_SO> chapter) {
    const Ref<Race_SO_Career> last = chapter ? chapter->GetTeamLeaderRace() : nullptr;
    // Without a chapter or a leader race, the panel keeps what it showed before.
    if (!last) return;
    backgroundImage->SetColor(chapter->chapterUIDetailData.bossAvatarBgColor);
    bossPortrait.Show(last->bossDriverSo);
    ShowRewardCar(RaceRewardCarResolver::GetRewardCarCard(last), *rewardImageGo, *rewardImage);
    // The chapter is compared with the last entry of the list, which therefore must not be empty.
    const bool isLastChapter = chapter == AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos.back();
    prizeText->SetTerm(isLastChapter ? "RACES/LAST_STORY_PRIZE" : "RACES/STORY_PRIZE");
}

void FinalBossAndRewardUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    // Unregistering is skipped once the main menu's manager is gone; the two releases below run
    // either way.
    if (ReferenceManager_MainMenu::Instance()) RaceSelection::Chapter().Unregister(Bind<&FinalBossAndRewardUI::Show>(this));
    bossPortrait.Release();
    rewardImage->ReleaseAddressed();
}

Ref<CarCard> RaceRewardCarResolver::GetRewardCarCard(const Ref<Race_SO_Base>& race) {
    if (!race) return {};
    for (const Ref<PotentialReward>& reward : race->rewards)
        if (const Ref<CarCard> card = CardIn<CarCard>(*reward); card && card->CardObject()) return card;
    return {};
}

std::string RaceRewardCarResolver::GetRewardCarSprite(const Ref<CarCard>& card) {
    if (!card) return {};
    // The atlas icon stands in for cars without a large image.
    return card->CarLargeImage().empty() ? card->IconAtlasedSprite() : card->CarLargeImage();
}

// Adds up all that the series offers, not what is left to earn: neither collected prizes nor stars
// already held are taken off. A race with 1000 base cash, a sure cash card of 500 with count 2 and
// a gold card at 50 adds 2000 cash and no gold.
TotalCityRewardsUI::Totals TotalCityRewardsUI::Sum(RaceCategoryListHolder_SO& series) {
    Totals totals;
    for (int i = 0; i < series.RaceCount(); ++i) {
        const Ref<Race_SO_Base>& race = series.raceSOList[i];
        if (!race) continue;
        totals.cash += series.GetCashRewardValue(i, series.carClass, true);
        totals.subscribers += race->SubscriberReward();
        for (const Ref<PotentialReward>& reward : race->rewards) {
            if (reward->Probability < 100) continue;
            if (const auto money = CardIn<LocalCurrencyCard>(*reward))
                AddCurrency(totals, money->localCurrencyType, money->CardObject() * money->Count());
            // Only the first sure car of the series is kept; later ones do not replace it.
            if (const auto car = CardIn<CarCard>(*reward); car && car->CardObject() && !totals.car) totals.car = car;
        }
        for (int tier = 0; tier < race->masteryTiers.Count(); ++tier)
            if (race->masteryTiers[tier].IsValid())
                AddCurrency(totals, race->masteryTiers[tier].rewardCurrency, race->GetMasteryRewardAmount(tier));
    }
    return totals;
}

void TotalCityRewardsUI::Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) {
    // The base has to run first, since the lines below read its members; both parameters have been
    // moved from.
    RaceCategoryUIComponent::Init(std::move(series), std::move(shown));
    object->SetActive(static_cast<bool>(RaceRewardCarResolver::GetRewardCarCard(race)));
    // The series is summed only if the panel was just switched on, that is, if the shown race has
    // a car to win.
    if (object->IsActiveSelf()) SetRewards(raceCategoryListHolderSo);
}

void TotalCityRewardsUI::SetRewards(const Ref<RaceCategoryListHolder_SO>& series) {
    const Totals totals = Sum(*series);
    const auto text = [](std::string icon, double amount) { return icon + "<br>" + StringHelper::Score(amount); };
    subscriberText->SetText(text(CurrencyStringConverter::SubscriberCurrency, totals.subscribers));
    goldText->SetText(text(CurrencyStringConverter::GoldCurrency, totals.gold));
    cashText->SetText(text(CurrencyStringConverter::CashCurrency, totals.cash));
    ShowRewardCar(totals.car, *carImageGo, *carImage);
    // The name is left as it was when the totals hold no car; ShowRewardCar has then hidden the
    // car's holder.
    if (carNameText && totals.car) carNameText->SetText(totals.car->CardObject()->CarName());
}

void TotalCityRewardsUI::OnDisableInit() {
    RaceCategoryUIComponent::OnDisableInit();
    carImage->ReleaseAddressed();
}
