#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Button;
struct ButtonMessage;
class GameOverRewardedAnalyticLogger;
class GameOverRewardedRemoteData;
class Label;
class RewardedSpinWheelController;
class SpendRewardedWithBeforeAction;
class TextNumberAnimator;
class TweenAnimationBase;

// Offers more cash for a video after a won race: a fixed amount, or what the needle of a wheel shows. The player answers once.
class RewardedGameOverController : public ElementBaseUpdate {
public:
    Ref<SpendRewardedWithBeforeAction> rewardedButton;
    Ref<Label> rewardedVideoRewardAmountText;  // all cash, after the video
    Ref<Button> missOutButton;
    Ref<TextNumberAnimator> originalRaceCashTextNumberAnimator;
    Ref<TweenAnimationBase> tweenAnimation, missOutTweenAnimation;
    Ref<GameOverRewardedAnalyticLogger> gameOverRewardedAnalyticLogger;
    Ref<RewardedSpinWheelController> rewardedSpinWheelController;
    bool countDownAnimationFinished = false;  // Back declines it

    static Ref<GameOverRewardedRemoteData> SpinRemoteData();  // may be empty

    void Init(bool show, int rewardedCash, int originalCash);
    void RewardedOrMissOutButtonClicked();  // it leaves the screen

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    Routine WaitForEntry();
    void OnTweenComplete();
    void OnMissOut();
    void OnButtonMessage(const ButtonMessage& message);
    void OnWatch();
    void OnWorldReleased();
    void OnWatched();
    static void AddCashReward(int amount);

    int rewardedCashReward = 0;  // that the video adds
    int originalCashReward = 0;
    bool isOffered = false;
    Subscriptions subscriptions{this};
};
