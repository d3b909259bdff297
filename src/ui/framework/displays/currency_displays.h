// What the player has: one balance, and his fuel.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/economy.h"
#include "ui/framework/buttons/button_base.h"

class Graphic;
class Label;
class TextNumberAnimator;
class UnbiasedTimerNewUI;

class CurrencyDisplayUI : public ElementBase {
public:
    LocalCurrencyType currencyType = LocalCurrencyType::CASH;
    Ref<Label> valueText;
    Ref<TextNumberAnimator> textAnimator;  // empty: the one beside the label, if there is one

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnCurrencyChange(LocalCurrencyType type, double);
    void Refresh();

    Subscriptions subscriptions{this};
};

// A click offers more.
class FuelUI : public Button_Base, public IUpdateInit {
public:
    Ref<Label> fuelValueText;
    Ref<Graphic> unlimitedFuelImage;
    Ref<UnbiasedTimerNewUI> unbiasedTimerNewUi;  // for how long it is unlimited

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;
    void OnClick() override;

private:
    void SetText();

    Subscriptions subscriptions{this};
    bool showsUnlimited = false;
};
