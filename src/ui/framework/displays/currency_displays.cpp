/*
 * Keeps a currency balance and the fuel gauge in step with the wallet. Both read the current value
 * when enabled and again on currency events, and drop their subscriptions when disabled.
 * CurrencyDisplayUI hands its number to an animator if it has one, and otherwise writes the label
 * itself. FuelUI switches between an amount and an unlimited sign with a timer, and watches in
 * each frame for the end of the unlimited time.
 */
#include "ui/framework/displays/currency_displays.h"

#include "engine/ui/label.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/common.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pop_ups/currency_not_available.h"
#include "ui/framework/widgets/text_number_animator.h"
#include "ui/framework/widgets/unbiased_timer_ui.h"

using namespace Quenbrel;

DESCRIBE(CurrencyDisplayUI) {
    FIELD(currencyType);
    FIELD(valueText);
    FIELD(textAnimator).MayBeEmpty();
}
DESCRIBE(FuelUI) {
    FIELD(fuelValueText);
    FIELD(unlimitedFuelImage);
    FIELD(unbiasedTimerNewUi);
}

void CurrencyDisplayUI::FirstInit() {
    ElementBase::FirstInit();
    // Looked up once, after which an empty textAnimator tells Refresh to write plain text.
    if (!textAnimator) textAnimator = valueText->Get<TextNumberAnimator>();
}

void CurrencyDisplayUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(Common::EventManager::OnCurrencyChange, Bind<&CurrencyDisplayUI::OnCurrencyChange>(this));
    Refresh();
}

void CurrencyDisplayUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void CurrencyDisplayUI::OnCurrencyChange(LocalCurrencyType type, double) {
    if (type == currencyType) Refresh();
}

void CurrencyDisplayUI::Refresh() {
    // Fractions are cut off, not rounded: 99.9 shows as 99, so the player never sees more than he
    // can spend.
    const double balance = std::trunc(LocalCurrencyManager_SO::Instance()->GetCurrencyValue(currencyType));
    if (!textAnimator) return valueText->SetText(CurrencyStringConverter::ToCurrencyWithIcon(balance, currencyType));
    // Converting a double beyond the range of int is undefined, so it is clamped first:
    // 3,000,000,000 plays as 2,147,483,647.
    textAnimator->Play(static_cast<int>(std::clamp<double>(balance, INT_MIN, INT_MAX)));
}

void FuelUI::OnEnableInit() {
    Button_Base::OnEnableInit();
    SetText();
    // Taking any arguments lets one lambda serve four events, whatever each of them passes.
    const auto refresh = [this](auto&&...) { SetText(); };
    subscriptions.Add(Common::EventManager::OnCurrencyChange, {this, refresh});
    subscriptions.Add(Common::EventManager::OnFuelCapacityBought, {this, refresh});
    subscriptions.Add(Common::EventManager::OnUnlimitedFuelBought, {this, refresh});
    subscriptions.Add(Common::EventManager::OnTimeLimitedUnlimitedFuelBought, {this, refresh});
    unbiasedTimerNewUi->OnEnableInit();
}

void FuelUI::OnDisableInit() {
    Button_Base::OnDisableInit();
    subscriptions.Clear();
    unbiasedTimerNewUi->OnDisableInit();
}

void FuelUI::UpdateInit(float deltaTime) {
    unbiasedTimerNewUi->UpdateInit(deltaTime);
    // The flag kept from the last SetText limits this to one refresh when the unlimited time ends,
    // instead of one in each frame.
    if (showsUnlimited && !FuelCurrency::isAnyTypeUnlimitedFuelActive()) SetText();  // its time is over
}

void FuelUI::SetText() {
    const LocalCurrencyManager_SO& wallet = *LocalCurrencyManager_SO::Instance();
    showsUnlimited = FuelCurrency::isAnyTypeUnlimitedFuelActive();
    fuelValueText->object->SetActive(!showsUnlimited);
    unlimitedFuelImage->object->SetActive(showsUnlimited);
    // With unlimited fuel there is nothing to offer, so the button can't be clicked.
    SetInteractable(!showsUnlimited);
    if (showsUnlimited) return unbiasedTimerNewUi->SetUnbiasedTimerObject(wallet.TimeLimitedUnlimitedFuelTimer);
    // With 5 units of 10 the text is 5<size=12>/10</size>, the maximum in smaller type.
    fuelValueText->SetText(Format("{0}<size=12>/{1}</size>", wallet.GetCurrencyValue(LocalCurrencyType::FUEL),
                                  wallet.MaxFuelAmountWithExtraCapacityVariable()));
}

void FuelUI::OnClick() {
    Button_Base::OnClick();
    UI::EventManager::AddPopUpToQueue(PopUpNameStrings::FuelCurrencyNotAvailable,
                                      New<LocalCurrencyNotAvailablePopupData>(LocalCurrencyType::FUEL, 0));
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogButtonClick(AnalyticsScreenType::main_menu, "fuel");
}
