// The strip of a series' race cards, with a frame around the selected one. It is built anew each time it is shown.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class ActiveRaceVariousRewards;
class Race_SO_Base;
class RaceCard;
class RaceCategoryListHolder_SO;
class RectTransform;
class ScrollView;

class CategoryCardsControllerBase : public ElementBase {
public:
    Ref<ActiveRaceVariousRewards> activeRaceVariousReward;  // of the selected race; may be empty

    virtual void Init(const Ref<RaceCategoryListHolder_SO>& series);
    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    virtual int SelectedRaceIndexForRewards() { return -1; }

    Ref<RaceCategoryListHolder_SO> raceCategoryListHolder;
};

// The cards become its children.
class CategoryRaceCardsController : public CategoryCardsControllerBase {
public:
    Ref<RaceCard> raceCardWithoutStar, raceCardWithStar;  // templates
    Ref<ScrollView> scrollView;                           // may be empty, as may the frame
    Ref<RectTransform> selectedRaceCardStroke;
    bool slideToActiveRace = false;
    bool isSelectedRaceCardStrokeLastSibling = true;

    // The next strip of that race's series begins at its card.
    static void RequestFocus(Ref<Race_SO_Base> race) { pendingFocusRace = std::move(race); }
    const List<Ref<RaceCard>>& RaceCardList() const { return poolRaceCardList; }

    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    int SelectedRaceIndexForRewards() override { return ResolveSelectedRaceIndex(); }
    virtual void SetCards();

private:
    int ResolveSelectedRaceIndex();
    bool HasCard(int raceIndex) const;
    int PlaceOf(int raceIndex) const;  // in the strip; -1 when it has no card
    void OnRaceCardAsButtonClicked(Ref<RaceCategoryListHolder_SO> series);
    void UpdateSelectedRaceCardStroke();
    void ScrollTo(int place);

    [[clang::no_destroy]] static inline Ref<Race_SO_Base> pendingFocusRace;
    List<Ref<RaceCard>> poolRaceCardList;
    Subscriptions subscriptions{this};
};
