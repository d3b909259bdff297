/*
 * Builds a row of race cards for one series and keeps a frame and the scroll position in line with
 * the selected race. Init stores the series; enabling then subscribes to card clicks and takes the
 * cards from a pool, and disabling undoes both. The selection itself is held in the shared
 * ActiveRaceVariablesHolder_SO, and looking it up here can also change it. Race indices and places
 * in the row are different numbers, because passed races may have no card.
 */
#include "ui/race/menu/cards/race_cards_controller.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_series.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/core/ui_events.h"
#include "ui/race/menu/cards/race_card.h"
#include "ui/race/menu/panels/race_rewards.h"

DESCRIBE(CategoryCardsControllerBase) { FIELD(activeRaceVariousReward).MayBeEmpty(); }
DESCRIBE(CategoryRaceCardsController) {
    FIELD(raceCardWithoutStar);
    FIELD(raceCardWithStar).MayBeEmpty();
    FIELD(scrollView).MayBeEmpty();
    FIELD(selectedRaceCardStroke).MayBeEmpty();
    FIELD(slideToActiveRace);
    FIELD(isSelectedRaceCardStrokeLastSibling);
}

void CategoryCardsControllerBase::Init(const Ref<RaceCategoryListHolder_SO>& series) {
    // The series is stored first because the index lookup on the next line reads it in the derived
    // class.
    raceCategoryListHolder = series;
    if (activeRaceVariousReward) activeRaceVariousReward->Init(series, SelectedRaceIndexForRewards());
}

void CategoryCardsControllerBase::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (activeRaceVariousReward) activeRaceVariousReward->OnEnableInit();
}

void CategoryCardsControllerBase::OnDisableInit() {
    ElementBase::OnDisableInit();
    if (activeRaceVariousReward) activeRaceVariousReward->OnDisableInit();
}

void CategoryRaceCardsController::OnEnableInit() {
    CategoryCardsControllerBase::OnEnableInit();
    subscriptions.Add(Quenbrel::UI::EventManager::OnRaceCardAsButtonClicked,
                      Bind<&CategoryRaceCardsController::OnRaceCardAsButtonClicked>(this));
    SetCards();
}

void CategoryRaceCardsController::OnDisableInit() {
    // Clicks are cut off before the cards go, so no handler runs on a half-emptied list. The list
    // must end up empty, since SetCards only appends.
    subscriptions.Clear();
    CategoryCardsControllerBase::OnDisableInit();
    for (; !poolRaceCardList.empty(); poolRaceCardList.pop_back())
        ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(poolRaceCardList.back(), true);
    if (selectedRaceCardStroke) selectedRaceCardStroke->object->SetActive(false);
}

// A selection from another series becomes one of this.
int CategoryRaceCardsController::ResolveSelectedRaceIndex() {
    ActiveRaceVariablesHolder_SO& active = *ActiveRaceVariablesHolder_SO::Instance();
    const Ref<Race_SO_Base> race = raceCategoryListHolder->ResolveSelectedRace(active.raceSO);
    // Selecting is skipped when nothing changes. The index returned below is later compared with
    // the cards' indexOfThisCard, so a race's raceIndex has to match its position in the series.
    if (race && race != active.raceSO) active.SelectSinglePlayerRace(race);
    return race ? race->raceIndex : -1;
}

bool CategoryRaceCardsController::HasCard(int raceIndex) const {
    const RaceCategoryListHolder_SO& series = *raceCategoryListHolder;
    // With the cursor at 3, races 0 to 2 are passed. They keep a card only if the series shows
    // completed ones or their mastery is unfinished.
    const bool isPassed = series.isProgressable && raceIndex < series.GetProgressCursorIndex();
    return !isPassed || series.showCompletedRaceCards || series.IsIncompleteMasteryRace(raceIndex);
}

// If races 0 and 1 have no card, race 2 stands at place 0.
int CategoryRaceCardsController::PlaceOf(int raceIndex) const {
    for (int place = 0; place < poolRaceCardList.Count(); ++place)
        if (poolRaceCardList[place]->indexOfThisCard == raceIndex) return place;
    return -1;
}

void CategoryRaceCardsController::SetCards() {
    const Ref<RaceCategoryListHolder_SO> series = raceCategoryListHolder;
    // A request for another series is left waiting for that series' strip; one for this series is
    // taken out, so it works only once.
    const bool isAsked = pendingFocusRace && pendingFocusRace->raceCategoryListHolder == series;
    const int focusIndex = isAsked ? std::exchange(pendingFocusRace, nullptr)->raceIndex : -1;
    const Ref<RaceCard> original =
        series->starMode != RaceStarMode::None && raceCardWithStar ? raceCardWithStar : raceCardWithoutStar;
    if (!original) return;

    for (int i = 0; i < series->RaceCount(); ++i) {
        // The lambda refers to i itself, not to a copy, so it must not be kept beyond its own pass
        // of the loop.
        const auto fill = [&](RaceCard& card) { card.Init(series, i); };
        if (HasCard(i))
            poolRaceCardList.push_back(
                ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(original, fill, transform, true));
    }
    // The frame and the scrolling below read card positions and sizes, so the layout has to be up
    // to date first.
    if (scrollView) Layout::RebuildNow(*scrollView->content);
    UpdateSelectedRaceCardStroke();
    const int focus = PlaceOf(focusIndex);
    // A requested race goes first, then the selected one if sliding is on, then the start. A
    // requested race without a card falls through to the next choice.
    if (scrollView) ScrollTo(focus >= 0 ? focus : slideToActiveRace ? PlaceOf(ResolveSelectedRaceIndex()) : 0);
}

// So far that the card is the second from the left.
void CategoryRaceCardsController::ScrollTo(int place) {
    RectTransform& content = *scrollView->content;
    scrollView->Stop();
    // Place 0 and the -1 for a missing card both go to the start; neither has a card before it.
    if (place < 1) return content.SetAnchoredPosition({});
    const RectTransform& before = *poolRaceCardList[place - 1]->Get<RectTransform>();
    const Ref<RowOrColumn> row = content.Get<RowOrColumn>();
    const float leftEdge = content.ToLocal(before.ToWorld({before.GetRect().x, 0, 0})).x - content.GetRect().x;
    const float hidden = std::max(0.f, content.Size().x - scrollView->Viewport().Size().x);
    // With cards 200 wide and a spacing of 20, place 3 takes card 2, whose left edge is at 440,
    // and moves the content to -420. If only 400 is hidden, it stops at -400, so no gap opens at
    // the end.
    content.SetAnchoredPosition({-Clamp(leftEdge - (row ? row->spacing : 0), 0, hidden), content.AnchoredPosition().y});
}

void CategoryRaceCardsController::OnRaceCardAsButtonClicked(Ref<RaceCategoryListHolder_SO> series) {
    if (series == raceCategoryListHolder) UpdateSelectedRaceCardStroke();
}

void CategoryRaceCardsController::UpdateSelectedRaceCardStroke() {
    constexpr Vector2 kRim{6, 6};
    // Looked up before the test for a frame, because this call also moves a foreign selection into
    // this series.
    const int place = PlaceOf(ResolveSelectedRaceIndex());
    if (!selectedRaceCardStroke) return;
    RectTransform& frame = *selectedRaceCardStroke;
    frame.object->SetActive(place >= 0);
    if (place < 0) return;
    const RectTransform& card = *poolRaceCardList[place]->Get<RectTransform>();
    // Anchors and pivot are copied before size and position, which depend on them. The local
    // position fits only if the frame has the same parent as the cards.
    frame.SetAnchors(card.AnchorMin(), card.AnchorMax());
    frame.SetPivot(card.Pivot());
    // A card of 200 by 300 gets a frame of 206 by 306, which is 3 on each side when the pivot is
    // central.
    frame.SetSize(card.Size() + kRim);
    frame.SetLocalPosition(card.LocalPosition());
    if (isSelectedRaceCardStrokeLastSibling) frame.SetAsLastSibling();
}
