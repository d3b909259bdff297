/*
 * Runs buttons that take a price. At enable the derived class supplies price and record, which go
 * to the controller; a click reaches TrySpend, and the controller calls OnSpendSuccess once the
 * price is paid. The derived classes get their price from a callback or ask for a rewarded video.
 */
#include "ui/framework/buttons/spend_currency_button.h"

#include "economy/store/store_variables.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "foundation/currency/currency.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(SpendCurrencyButton) {
    FIELD(analyticsButtonName);
    FIELD(priceText).MayBeEmpty();
}
DESCRIBE(SpendCurrencyButtonWithCallBack) {}
DESCRIBE(SpendRewardedButton) { FIELD(watchOnlyOnce); }
DESCRIBE(SpendRewardedWithBeforeAction) {}
DESCRIBE(ButtonWithPrice) { FIELD(priceText); }

void SpendCurrencyButton::FirstInit() {
    Button_Base::FirstInit();
    currencyButtonController = New<CurrencyButtonController>();
}

void SpendCurrencyButton::OnEnableInit() {
    Button_Base::OnEnableInit();
    // Comes before the two steps below: the text is read from the controller's merged list, and
    // its enable registers with these currencies and reports at once whether they suffice.
    currencyButtonController->Init(GetCurrencies(), Bind<&SpendCurrencyButton::OnCurrencyAvailableChangedAction>(this),
                                   GetSourceName());
    SetPriceText();
    currencyButtonController->OnEnableInit();
}

void SpendCurrencyButton::OnDisableInit() {
    Button_Base::OnDisableInit();
    // Empty until FirstInit has made it.
    if (currencyButtonController) currencyButtonController->OnDisableInit();
}

void SpendCurrencyButton::SetPriceText() {
    const List<Ref<Currency>>& price = currencyButtonController->Currencies();
    // Shows the first currency of the merged price; an empty price leaves the old text standing.
    if (priceText && !price.empty() && price[0]) priceText->SetText(price[0]->PriceWithCurrencyCode());
}

void SpendCurrencyButton::OnClick() {
    Button_Base::OnClick();
    TrySpend();
}

void SpendCurrencyButton::TrySpend() {
    currencyButtonController->SpendOrShowCurrencyPopUp(Bind<&SpendCurrencyButton::OnSpendSuccess>(this));
}

void SpendCurrencyButtonWithCallBack::Init(std::function<void()> paid, Price price, AnalyticItemRecord record) {
    onSpendSuccess = std::move(paid);
    onGetCurrencies = std::move(price);
    analyticItemRecord = std::move(record);
}

void SpendCurrencyButtonWithCallBack::OnSpendSuccess() {
    if (const auto paid = onSpendSuccess) paid();  // a copy: it may give the button another one
}

List<Ref<Currency>> SpendCurrencyButtonWithCallBack::GetCurrencies() {
    // Without a callback the price is an empty list.
    return onGetCurrencies ? onGetCurrencies() : List<Ref<Currency>>();
}

void SpendRewardedButton::Init(std::function<void()> watched, AnalyticItemRecord record) {
    onSuccess = std::move(watched);
    analyticItemRecord = std::move(record);
    // If the button was enabled before it got its record, LogOffer gave up then, so the offer is
    // logged now.
    if (IsObjectActive()) LogOffer();
}

void SpendRewardedButton::OnEnableInit() {
    SpendCurrencyButton::OnEnableInit();
    LogOffer();
}

void SpendRewardedButton::OnDisableInit() {
    SpendCurrencyButton::OnDisableInit();
    // The next enable counts as a new offer.
    offerLogged = false;
}

List<Ref<Currency>> SpendRewardedButton::GetCurrencies() { return {New<RewardedVideoCurrency>()}; }

void SpendRewardedButton::LogOffer() {
    const auto analytics = AnalyticsManager::Instance();
    // The flag is set only past these checks, so a try without record or analytics does not use up
    // the one log per enable.
    if (offerLogged || !analyticItemRecord || !analytics) return;
    offerLogged = true;
    const auto& item = analyticItemRecord->AnalyticItem;
    const bool skipsVideos = StoreVariables_SO::Instance()->isUltimateNoAdsBought->Value;
    // The item's id wins; if there is no item or its id is empty, analyticsButtonName takes its
    // place.
    analytics->LogAdsFlow(item && !item->ItemId.empty() ? item->ItemId : analyticsButtonName, "rewarded",
                          skipsVideos ? "offer_no_ads" : "offer");
}

void SpendRewardedButton::OnSpendSuccess() {
    // Switched off before the callback runs, so the callback may switch it on again.
    if (watchOnlyOnce && button) button->SetInteractable(false);
    if (const auto watched = onSuccess) watched();
}

// Does not call the base: no click sound, no click log and no payment start from here.
void SpendRewardedWithBeforeAction::OnClick() {
    if (const auto before = beforeAction) before();
}

void ButtonWithPrice::SetPriceText(std::string text) { priceText->SetText(std::move(text)); }
