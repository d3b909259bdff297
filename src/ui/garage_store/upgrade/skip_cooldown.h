// Shortens the wait for an upgrade: for gold, for a video, or for good. It only moves the timer's end; the cars do the rest.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/spend_currency_button.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class StoreItemUI;
class UnbiasedTimerNewUI;
class UnbiasedTimerObject;

// Opens the window.
class SkipCooldownButton : public Button_Base {
public:
    void SetTimer(const Ref<UnbiasedTimerObject>& timer) { unbiasedTimer = timer; }  // none: a click does nothing
    void OnClick() override;

private:
    Ref<UnbiasedTimerObject> unbiasedTimer;
};

// Ends the wait, for the price that held when it was enabled.
class CurrencySkipCooldown : public Button_Base {
public:
    Ref<Label> currenctyText;
    float currencyPerMinute = 1;
    Curve cooldownGoldCurve;  // by the seconds that are left: what multiplies that
    LocalCurrencyType skipCurrencyType = LocalCurrencyType::GOLD;

    int PriceFor(float seconds) const;  // in whole tens, and ten at least
    void Init(std::function<void()> skip, const Ref<UnbiasedTimerObject>& timer);
    void OnEnableInit() override;
    void OnClick() override;

private:
    std::function<void()> OnSkip;
    Ref<UnbiasedTimerObject> unbiasedTimerObject;
    int currencyNeeded = 0;
};

class RewardedVideoSkipCooldown : public SpendRewardedButton {
public:
    AnalyticItemType analyticItemType = AnalyticItemType::car_upgrade;
    Ref<Label> rewardedInfoText;  // may be empty; its LocalizedText has the place X

    void Init(std::function<void(float seconds)> skip, const Ref<UnbiasedTimerObject>& timer);
    void OnEnableInit() override;
    virtual float CalculateRewardedVideoTimeToSkip(float secondsLeft) const = 0;

private:
    std::function<void(float)> OnSkipAction;
    Ref<UnbiasedTimerObject> unbiasedTimerObject;
    float rewardedVideoSecondsToSkip = 0;
};

class ConstantRewardedVideoSkipCooldown : public RewardedVideoSkipCooldown {
public:
    float skipSeconds = 0;

    float CalculateRewardedVideoTimeToSkip(float) const override { return skipSeconds; }
};

class PercentageRewardedVideoSkipCooldown : public RewardedVideoSkipCooldown {
public:
    static constexpr float maxSecondsToReduceTime = 7200;

    float skipPercentage = 0;          // 0 to 1
    float skipAllTimeThreshold = 300;  // s: a shorter wait is skipped whole

    float CalculateRewardedVideoTimeToSkip(float secondsLeft) const override;
};

class SkipCooldwonPopUpData : public Object {
public:
    explicit SkipCooldwonPopUpData(const Ref<UnbiasedTimerObject>& timer) : unbiasedTimer(timer) {}

    Ref<UnbiasedTimerObject> unbiasedTimer;
};

// Closes by itself when the wait is over.
class SkipCooldownPopup : public PopUpOf<SkipCooldwonPopUpData>, public IUpdateInit {
public:
    Ref<UnbiasedTimerNewUI> timerUI;
    Ref<CurrencySkipCooldown> currencyButton;
    Ref<RewardedVideoSkipCooldown> rewardedButton;
    Ref<StoreItemUI> storeItemUI;
    std::string storeItem;  // the name of the item that ends all waits

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void SkipAll();
    void Skip(float seconds);

    Subscriptions subscriptions{this};
};
