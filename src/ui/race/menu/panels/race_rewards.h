// What a race gives for certain, as cards: the most valuable first.
#pragma once

#include "foundation/types/economy.h"
#include "ui/race/menu/race_category_ui_component.h"

class AllRewardCardsController;
class AnimationToggleWithButtonController;
class LocalizedText;
class PageScroller;
class PageSlider;
class PotentialReward;
class Reward_Base;
enum class CardType;

struct RewardTypeFilterAttribute {
    RewardType rewardTypeToShow = RewardType::CardReward;
    List<CardType> cardTypesToShow;

    bool Contains(const Ref<Reward_Base>& reward) const;
};

// As a piece of a screen it shows that screen's race.
class ActiveRaceVariousRewards : public RaceCategoryUIComponent {
public:
    static constexpr int kSelectedRace = -1, kNoLimit = -1;

    Ref<AllRewardCardsController> allRewardCardsController;
    Ref<LocalizedText> headerTextLocalize;  // may be empty; hidden while there are no cards
    Ref<AnimationToggleWithButtonController> animationToggleWithButtonController;  // may be empty
    bool showLastIndex = false;                                                    // always those of the series' last race
    int maximumRewardCardsToShow = kNoLimit;
    bool hideRaceCashReward = false;
    bool filterShownRewardTypes = false;
    List<RewardTypeFilterAttribute> rewardTypesToShow;

    void Init(Ref<RaceCategoryListHolder_SO> series, Ref<Race_SO_Base> shown) override;
    void Init(Ref<RaceCategoryListHolder_SO> series, int raceIndex);
    List<Ref<PotentialReward>> RewardsToShow() const;
    bool HasGuaranteedRewards() const { return hasGuaranteedRewards; }

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    int ShownRaceIndex() const;

    int _raceIndex = kSelectedRace;
    bool hasGuaranteedRewards = false;
};

// The same on pages, when they do not fit on one.
class ActiveRaceVariousRewardsWithPageSlider : public ActiveRaceVariousRewards {
public:
    Ref<PageSlider> pageSlider;
    Ref<PageScroller> pageScroller;
    int countOfCardsInContainer = 3;  // on a page

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void SetPageSlider();
};
