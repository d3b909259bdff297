// Buys a car for its price.
#pragma once

#include "ui/framework/buttons/spend_currency_button.h"

class CarDatabase_SO;

class CarBuyButton : public SpendCurrencyButtonWithCallBack {
public:
    void SetCarDatabase(Ref<CarDatabase_SO> sold);
    void RegisterOnCarBuyCallback(std::function<void()> bought) { onCarBuyCallback = std::move(bought); }
    void OnClick() override;

private:
    void OnBuyCar();

    Ref<CarDatabase_SO> car;
    std::function<void()> onCarBuyCallback;
};
