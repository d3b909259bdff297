#include "ui/garage_store/upgrade/skip_cooldown.h"

#include "economy/store/store_item.h"
#include "economy/store/store_variables.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/store_events.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/time/unbiased_timer.h"
#include "ui/framework/buttons/double_click.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/currency_not_available.h"
#include "ui/framework/widgets/unbiased_timer_ui.h"
#include "ui/garage_store/store/store_item_ui.h"

DESCRIBE(SkipCooldownButton) {}
DESCRIBE(CurrencySkipCooldown) {
    FIELD(currenctyText);
    FIELD(currencyPerMinute);
    FIELD(cooldownGoldCurve);
    FIELD(skipCurrencyType);
}
DESCRIBE(RewardedVideoSkipCooldown) {
    FIELD(analyticItemType);
    FIELD(rewardedInfoText).MayBeEmpty();
}
DESCRIBE(ConstantRewardedVideoSkipCooldown) { FIELD(skipSeconds); }
DESCRIBE(PercentageRewardedVideoSkipCooldown) {
    FIELD(skipPercentage);
    FIELD(skipAllTimeThreshold);
}
DESCRIBE(SkipCooldownPopup) {
    FIELD(timerUI);
    FIELD(currencyButton);
    FIELD(rewardedButton);
    FIELD(storeItemUI);
    FIELD(storeItem);
}

void SkipCooldownButton::OnClick() {
    Button_Base::OnClick();
    if (!unbiasedTimer) return;
    Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::SkipCooldownPopup, New<SkipCooldwonPopUpData>(unbiasedTimer));
}

// --- for gold ---

int CurrencySkipCooldown::PriceFor(float seconds) const {
    return std::max(10, 10 * ToInt(currencyPerMinute * cooldownGoldCurve.At(seconds) / 10));
}

void CurrencySkipCooldown::Init(std::function<void()> skip, const Ref<UnbiasedTimerObject>& timer) {
    OnSkip = std::move(skip);
    unbiasedTimerObject = timer;
}

void CurrencySkipCooldown::OnEnableInit() {
    Button_Base::OnEnableInit();
    currencyNeeded = PriceFor(unbiasedTimerObject->RemainingTimeFloat());
    currenctyText->SetText(CurrencyStringConverter::ToCurrencyWithIcon(currencyNeeded, skipCurrencyType));
}

// A wait that has ended meanwhile costs nothing.
void CurrencySkipCooldown::OnClick() {
    if (DoubleClick::IsSecondHalf()) return;
    Button_Base::OnClick();
    const AnalyticItemRecord record{AnalyticItem{AnalyticItemType::car_upgrade, object->name}, {}};
    LocalCurrencyManager_SO& balances = *LocalCurrencyManager_SO::Instance();
    if (unbiasedTimerObject->IsTimerZero() || balances.CheckCurrencyEnoughAndSpend(skipCurrencyType, currencyNeeded, record))
        return OnSkip();
    const Ref<Currency> skipCost = New<GoldCurrency>(currencyNeeded);
    CurrencyNotAvailablePopUpHelper::ShowCurrencyNotAvailablePopUp(skipCost, "skip_cooldown");
}

// --- for a video ---

void RewardedVideoSkipCooldown::Init(std::function<void(float)> skip, const Ref<UnbiasedTimerObject>& timer) {
    OnSkipAction = std::move(skip);
    unbiasedTimerObject = timer;
}

void RewardedVideoSkipCooldown::OnEnableInit() {
    SpendRewardedButton::Init([this] { OnSkipAction(rewardedVideoSecondsToSkip); },
                              {AnalyticItem{analyticItemType, analyticsButtonName}, {}});
    SpendRewardedButton::OnEnableInit();
    rewardedVideoSecondsToSkip = CalculateRewardedVideoTimeToSkip(unbiasedTimerObject->RemainingTimeFloat());
    if (!rewardedInfoText) return;
    const TimeSpan skipped = TimeSpan::FromSeconds(rewardedVideoSecondsToSkip);
    rewardedInfoText->Get<LocalizedText>()->SetValue("X", StringHelper::ToLocalizedTimeText(skipped));
}

float PercentageRewardedVideoSkipCooldown::CalculateRewardedVideoTimeToSkip(float secondsLeft) const {
    return secondsLeft < skipAllTimeThreshold ? secondsLeft : std::min(secondsLeft * skipPercentage, maxSecondsToReduceTime);
}

// --- the window ---

void SkipCooldownPopup::FirstInit() {
    PopUpBase::FirstInit();
    storeItemUI->Init(StoreVariables_SO::Instance()->ItemNamed(storeItem), 1);
}

void SkipCooldownPopup::OnEnableInit() {
    PopUpBase::OnEnableInit();
    const Ref<UnbiasedTimerObject>& timer = Data()->unbiasedTimer;
    currencyButton->Init([this] { SkipAll(); }, timer);
    rewardedButton->Init([this](float seconds) { Skip(seconds); }, timer);
    CallEach({currencyButton, rewardedButton, timerUI, storeItemUI}, &ElementBase::OnEnableInit);
    timerUI->SetUnbiasedTimerObject(timer);
    const auto bought = [this](const Ref<IStoreItem>& item) {
        if (item->Name() == storeItem) HideWithEvent();
    };
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnStoreItemBought, {this, bought});
}

void SkipCooldownPopup::OnDisableInit() {
    PopUpBase::OnDisableInit();
    CallEach({currencyButton, rewardedButton, timerUI, storeItemUI}, &ElementBase::OnDisableInit);
    subscriptions.Clear();
}

void SkipCooldownPopup::UpdateInit(float deltaTime) {
    timerUI->UpdateInit(deltaTime);
    if (Enabled && Data()->unbiasedTimer->IsTimerZero()) HideWithEvent();
}

void SkipCooldownPopup::SkipAll() {
    Data()->unbiasedTimer->SetEndDateTime(DateTime());
    HideWithEvent();
}

void SkipCooldownPopup::Skip(float seconds) {
    UnbiasedTimerObject& timer = *Data()->unbiasedTimer;
    if (!timer.IsTimerZero()) timer.SetEndDateTime(timer.EndDateTime() - TimeSpan::FromSeconds(seconds));
    HideWithEvent();
}
