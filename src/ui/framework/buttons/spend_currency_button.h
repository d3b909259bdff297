// Buttons with a price. They stay clickable when it is too high: the click then tells the player what he lacks.
#pragma once

#include "ui/framework/buttons/button_base.h"
#include "ui/framework/buttons/currency_button_controller.h"

class Label;

// It reads its price at each enable; whoever changes the price enables it once more.
class SpendCurrencyButton : public Button_Base {
public:
    std::string analyticsButtonName;  // the placement of a video whose record names none
    Ref<Label> priceText;             // may be empty
    Ref<CurrencyButtonController> currencyButtonController;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnClick() override;
    void TrySpend();
    void SetPriceText();

    virtual void OnSpendSuccess() = 0;
    virtual List<Ref<Currency>> GetCurrencies() = 0;
    virtual AnalyticItemRecord GetSourceName() = 0;
    virtual void OnCurrencyAvailableChangedAction(bool /*available*/) {}
};

class SpendCurrencyButtonWithCallBack : public SpendCurrencyButton {
public:
    using Price = std::function<List<Ref<Currency>>()>;
    void Init(std::function<void()> paid, Price price, AnalyticItemRecord record);  // before it is enabled

    void OnSpendSuccess() override;
    List<Ref<Currency>> GetCurrencies() override;
    AnalyticItemRecord GetSourceName() override { return analyticItemRecord; }

protected:
    std::function<void()> onSpendSuccess;
    Price onGetCurrencies;
    AnalyticItemRecord analyticItemRecord;
};

// Paid by watching a video.
class SpendRewardedButton : public SpendCurrencyButton {
public:
    bool watchOnlyOnce = true;  // afterwards it answers no more

    void Init(std::function<void()> watched, AnalyticItemRecord record);
    void OnEnableInit() override;
    void OnDisableInit() override;

    void OnSpendSuccess() override;
    List<Ref<Currency>> GetCurrencies() override;
    AnalyticItemRecord GetSourceName() override { return analyticItemRecord.value_or(AnalyticItemRecord()); }

private:
    void LogOffer();

    std::function<void()> onSuccess;
    std::optional<AnalyticItemRecord> analyticItemRecord;
    bool offerLogged = false;  // since it was enabled
};

// Its click only tells its owner, who calls TrySpend when he is ready.
class SpendRewardedWithBeforeAction : public SpendRewardedButton {
public:
    void SetBeforeAction(std::function<void()> action) { beforeAction = std::move(action); }
    void OnClick() override;

private:
    std::function<void()> beforeAction;
};

class ButtonWithPrice : public ElementBase {
public:
    Ref<Label> priceText;

    void SetPriceText(std::string text);
};
