// The season: its levels with a free and a premium reward each, and the challenges that earn them.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_manager_base.h"
#include "ui/framework/pop_ups/pop_up_base.h"
#include "ui/race/daily_goals/challenge_rows.h"

class AllRewardCardsController;
class Button;
class CounterTimeTextSetter;
class LocalizedText;
class Reward_Base;
class ScrollView;
class SeasonPassData;
class SpendCurrencyButtonWithCallBack;
class StoreItemLister;
struct ChallengeBoardRefreshResult;

// One reward of one level.
class SeasonRewardSlotUI : public Component {
public:
    enum class State { Ahead, NeedsPass, Due, Claimed };

    Ref<Transform> cardParent;
    Ref<SceneObject> dueMark, lockMark, claimedMark;

    void Show(State state);
};

class SeasonLevelUI : public Component {
public:
    Ref<Label> levelText;
    Ref<Picture> progressFill;  // the way from the level before
    Ref<SceneObject> reachedMark;
    Ref<SeasonRewardSlotUI> freeSlot, premiumSlot;

    void Init(const SeasonPassData& season, int index, AllRewardCardsController& cards);
    void Refresh();
    bool HasDueReward() const;

private:
    int level = 0;  // from 0
};

// With the points that it pays.
class SeasonChallengeRow : public ChallengeProgressRowBase {
public:
    Ref<Label> rewardText;

    void OnEnableInit() override;
};

class SeasonPassViewManager : public ViewManagerIuPdate {
public:
    Ref<SceneObject> runningSeason, betweenSeasons;  // one of the two is seen
    Ref<CounterTimeTextSetter> timeLeft, timeToNext;

    Ref<Label> seasonNameText, currentLevelText, pointsText;
    Ref<Picture> pointsFill;
    Ref<ScrollView> levelStrip;
    Ref<SeasonLevelUI> levelTemplate;
    Ref<AllRewardCardsController> rewardCards;

    Ref<Transform> dailyChallenges, weeklyChallenges;
    Ref<SceneObject> dailyClosed, weeklyClosed;  // say why there are none
    Ref<SeasonChallengeRow> challengeTemplate;
    Color challengeColor;

    Ref<Button> claimButton, premiumButton;
    Ref<SpendCurrencyButtonWithCallBack> unlockLevelButton;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void ShowAnew() override;

private:
    void OnSeasonChanged(Ref<SeasonPassData>, Ref<SeasonPassData>) { ShowAnew(); }
    void ShowWait();
    void ShowLevels(const SeasonPassData& season);
    void RevealLevel();
    void ShowChallenges();
    void ShowBoard(const ChallengeBoardRefreshResult* board, Transform& parent, SceneObject& closed);
    void Refresh();
    void Claim();

    List<Ref<SeasonLevelUI>> levels;
    List<Ref<SeasonChallengeRow>> challenges;
    Subscriptions subscriptions{this};
};

// What the premium pass gives, beside the passes that the store sells. It closes when one is bought.
class SeasonElitePassBenefitsPopUp : public PopUpBase {
public:
    Ref<Label> subHeaderText, benefitsText;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    Subscriptions subscriptions{this};
};

// A badge that is seen while rewards wait to be claimed.
class SeasonPassNotificationUI : public ElementBase {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnSeasonChanged(Ref<SeasonPassData> left, Ref<SeasonPassData> now);

    Subscriptions subscriptions{this};
};
