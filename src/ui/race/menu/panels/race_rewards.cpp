/*
 * Picks the certain rewards of one race, spawns them as cards and, in the derived class, deals the
 * cards out to pages. Init only stores the series and a race index; the race is looked up and its
 * list built when the component is enabled. RewardsToShow filters, sorts and cuts that list
 * without touching any widget. The paged version relies on the base class having spawned the cards
 * first, because it moves those same cards into its pages.
 */
#include "ui/race/menu/panels/race_rewards.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "economy/cards/card.h"
#include "economy/rewards/actual_price_calculator.h"
#include "economy/rewards/card_rewards.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/localized_text.h"
#include "ui/framework/animation/animation_switches.h"
#include "ui/framework/widgets/page_scroller.h"
#include "ui/framework/widgets/page_slider.h"
#include "ui/race/rewards/all_reward_cards_controller.h"
#include "ui/race/rewards/reward_base_ui.h"

DESCRIBE(RewardTypeFilterAttribute) {
    FIELD(rewardTypeToShow);
    FIELD(cardTypesToShow);
}
DESCRIBE(ActiveRaceVariousRewards) {
    FIELD(allRewardCardsController);
    FIELD(headerTextLocalize).MayBeEmpty();
    FIELD(animationToggleWithButtonController).MayBeEmpty();
    FIELD(showLastIndex);
    FIELD(maximumRewardCardsToShow);
    FIELD(hideRaceCashReward);
    FIELD(filterShownRewardTypes);
    FIELD(rewardTypesToShow);
}
DESCRIBE(ActiveRaceVariousRewardsWithPageSlider) {
    FIELD(pageSlider);
    FIELD(pageScroller);
    FIELD(countOfCardsInContainer);
}

bool RewardTypeFilterAttribute::Contains(const Ref<Reward_Base>& reward) const {
    // A card is judged by its card type alone and rewardTypeToShow is not looked at, so a filter
    // with an empty cardTypesToShow lets no card through.
    if (const Ref<CardReward> ofCard = reward.As<CardReward>()) return cardTypesToShow.Contains(ofCard->card->CardType());
    return reward->RewardType() == rewardTypeToShow;
}

void ActiveRaceVariousRewards::Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) {
    // No race means kSelectedRace, so the selected one is looked up anew each time the rewards are
    // listed.
    Init(std::move(series), shown ? shown->raceIndex : kSelectedRace);
}

void ActiveRaceVariousRewards::Init(Ref<RaceCategoryListHolder_SO> series, int raceIndex) {
    raceCategoryListHolderSo = std::move(series);
    _raceIndex = raceIndex;
}

int ActiveRaceVariousRewards::ShownRaceIndex() const {
    // Wins over an index given to Init. An empty series gives -1, which RewardsToShow turns into
    // an empty list. The series must be set here; the caller checks it.
    if (showLastIndex) return raceCategoryListHolderSo->RaceCount() - 1;
    if (_raceIndex != kSelectedRace) return _raceIndex;
    const Ref<Race_SO_Base> selected = ActiveRaceVariablesHolder_SO::Instance()->ResolveSelectedRace(raceCategoryListHolderSo);
    return selected ? selected->raceIndex : -1;
}

List<Ref<PotentialReward>> ActiveRaceVariousRewards::RewardsToShow() const {
    constexpr float kCertain = 100;  // percent
    const Ref<RaceCategoryListHolder_SO>& series = raceCategoryListHolderSo;
    const int index = series ? ShownRaceIndex() : -1;
    if (index < 0 || index >= series->RaceCount()) return {};

    const Race_SO_Base& race = *series->raceSOList[index];
    // Works on a copy, as the steps below remove, add and reorder entries that belong to the race.
    List<Ref<PotentialReward>> shown = race.rewards;
    std::erase_if(shown, [](const auto& each) { return each->Probability < kCertain; });
    // The cash is not among the race's own rewards. It is added before the filter, the sort and
    // the limit, so all three apply to it like to any other card, and it is left out once the
    // prize has been collected.
    const bool tellsCash = !hideRaceCashReward && !race.IsPrizeCollected();
    if (const float cash = tellsCash ? series->GetCashRewardValue(index, series->carClass, true) : 0; cash > 0)
        shown.push_back(
            New<PotentialReward>(New<CardReward>(New<LocalCurrencyCard>(cash, LocalCurrencyType::CASH)), kCertain, false));
    if (filterShownRewardTypes)
        std::erase_if(shown, [&](const auto& each) {
            return std::ranges::none_of(rewardTypesToShow, [&](const auto& filter) { return filter.Contains(each->reward); });
        });
    // Must come before the cut, so that the limit drops the cheapest: prices 50, 200 and 100 with
    // a limit of 2 leave 200 and 100. Being stable, the sort keeps rewards of equal price in their
    // listed order, with the cash after them.
    std::ranges::stable_sort(shown, std::greater(),
                             [](const auto& each) { return ActualPriceCalculator::CalculateRewardActualPrice(each->reward); });
    // The min keeps resize from growing a short list with empty entries.
    if (maximumRewardCardsToShow != kNoLimit) shown.resize(std::min(shown.Count(), maximumRewardCardsToShow));
    return shown;
}

void ActiveRaceVariousRewards::FirstInit() {
    RaceCategoryUIComponent::FirstInit();
    if (headerTextLocalize) headerTextLocalize->SetTerm(showLastIndex ? "FINAL_REWARD" : "REWARDS");
}

void ActiveRaceVariousRewards::OnEnableInit() {
    RaceCategoryUIComponent::OnEnableInit();
    const List<Ref<PotentialReward>> shown = RewardsToShow();
    for (const Ref<PotentialReward>& each : shown) {
        const Ref<RewardBaseUI> card = allRewardCardsController->SpawnReward(each->reward);
        // SpawnReward may give no card for a reward.
        if (card && each->IsClaimedBefore) card->EnableClaimedUI();
    }
    // Tells whether there are rewards to show, not whether each got a card. It holds only while
    // the component is enabled, as OnDisableInit resets it.
    hasGuaranteedRewards = !shown.empty();
    if (headerTextLocalize) headerTextLocalize->object->SetActive(hasGuaranteedRewards);
    if (animationToggleWithButtonController) animationToggleWithButtonController->OnEnableInit();
    allRewardCardsController->OnEnableInit();
}

void ActiveRaceVariousRewards::OnDisableInit() {
    RaceCategoryUIComponent::OnDisableInit();
    if (animationToggleWithButtonController) animationToggleWithButtonController->OnDisableInit();
    allRewardCardsController->OnDisableInit();
    hasGuaranteedRewards = false;
}

void ActiveRaceVariousRewardsWithPageSlider::OnEnableInit() {
    ActiveRaceVariousRewards::OnEnableInit();
    SetPageSlider();
    pageSlider->OnEnableInit();
    pageScroller->OnEnableInit();
}

void ActiveRaceVariousRewardsWithPageSlider::SetPageSlider() {
    const List<Ref<RewardBaseUI>>& cards = allRewardCardsController->spawns;
    // Zero puts all cards on one page. A negative count is used by its size, but it never passes
    // the test below, so it makes pages even for a few cards.
    const int perPage = countOfCardsInContainer == 0 ? cards.Count() : std::abs(countOfCardsInContainer);
    // Cards that fit on one page stay where they were spawned and no page is made. This also
    // catches a count of zero with no cards, which would otherwise leave perPage at 0 for the
    // modulo below.
    if (countOfCardsInContainer >= cards.Count()) return pageSlider->DotsIndicator()->SetVisible(false);

    Ref<RectTransform> page;
    for (int i = 0; i < cards.Count(); ++i) {
        // Seven cards at three a page open a new page at cards 0, 3 and 6, and the last page holds
        // one card.
        if (i % perPage == 0) {
            page = RectTransform::Make("Container", nullptr);
            // Each page is as large as the scroller's own area, so one fills the view.
            page->SetSize({pageScroller->Rect().width, pageScroller->Rect().height});
            page->object->Add<PageView>();
            const Ref<HorizontalLayoutGroup> row = page->object->Add<HorizontalLayoutGroup>();
            row->controlWidth = row->controlHeight = false;
            row->expandWidth = true;
            row->childAlignment = Alignment::MiddleCenter;
            pageSlider->AddPage(page);
        }
        cards[i]->transform->SetParent(page.Get(), false);
    }
    pageScroller->ScrollToPage(0);
}

void ActiveRaceVariousRewardsWithPageSlider::OnDisableInit() {
    ActiveRaceVariousRewards::OnDisableInit();
    pageSlider->Clear();
    pageScroller->Clear();
    pageSlider->OnDisableInit();
    pageScroller->OnDisableInit();
}

void ActiveRaceVariousRewardsWithPageSlider::UpdateInit(float deltaTime) { pageScroller->UpdateInit(deltaTime); }
