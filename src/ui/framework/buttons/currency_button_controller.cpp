/*
 * Keeps a price, tells a listener whether it can be paid, and takes the payment. Init stores the
 * price but leaves the controller deaf, so OnEnableInit has to follow. From then on currency
 * events lead to OnEventInvoked, which checks the whole price again. A click comes in through
 * SpendOrShowCurrencyPopUp and ends in a payment or a pop-up.
 */
#include "ui/framework/buttons/currency_button_controller.h"

#include "economy/spending/currency_transaction_manager.h"
#include "foundation/currency/currency.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/buttons/double_click.h"
#include "ui/framework/pop_ups/currency_not_available.h"

void CurrencyButtonController::Init(const List<Ref<Currency>>& price, Handler<bool> availableChanged, AnalyticItemRecord record) {
    // Must come before the list is replaced: the callbacks hang on the old currencies, which could
    // not be reached through the new list.
    StopListening();
    currencies = CurrencyTransactionManager::AggregateArray(price);
    currencyAvailableChangedAction = std::move(availableChanged);
    analyticItemRecord = std::move(record);
}

void CurrencyButtonController::Init(const Ref<Currency>& price, Handler<bool> availableChanged, AnalyticItemRecord record) {
    Init(List<Ref<Currency>>{price}, std::move(availableChanged), std::move(record));
}

void CurrencyButtonController::OnEnableInit() {
    ElementClassBase::OnEnableInit();
    // Enabled twice without a disable between, it would otherwise be registered twice.
    StopListening();
    for (const Ref<Currency>& currency : currencies)
        if (const auto outside = currency.As<EventBasedCurrency>())
            outside->RegisterCallback(Bind<&CurrencyButtonController::OnEventInvoked>(this));
    subscriptions.Add(Quenbrel::Common::EventManager::OnCurrencyChange, Bind<&CurrencyButtonController::OnCurrencyChange>(this));
    // Reports once straight away, since the balance may have changed while nobody listened.
    OnEventInvoked();
}

void CurrencyButtonController::OnDisableInit() {
    ElementClassBase::OnDisableInit();
    StopListening();
}

void CurrencyButtonController::StopListening() {
    for (const Ref<Currency>& currency : currencies)
        if (const auto outside = currency.As<EventBasedCurrency>())
            outside->UnRegisterCallback(Bind<&CurrencyButtonController::OnEventInvoked>(this));
    subscriptions.Clear();
}

void CurrencyButtonController::OnEventInvoked() {
    // A default handler stands for an empty one, which is not called.
    if (currencyAvailableChangedAction != Handler<bool>()) currencyAvailableChangedAction(IsCurrencyAvailable());
}

bool CurrencyButtonController::IsCurrencyAvailable() const {
    return CurrencyTransactionManager::CheckCurrencyAvailability(currencies);
}

void CurrencyButtonController::SpendOrShowCurrencyPopUp(Handler<> paid) {
    // The order matters: IsSecondHalf notes the click, so one that is dropped because the scene is
    // being left does not count as a first half. The test also precedes the check of the price, so
    // a double click does not ask for the pop-up twice.
    if (GlobalVariablesHolder_SO::Instance()->AnotherSceneWillBeLoaded || DoubleClick::IsSecondHalf()) return;
    if (IsCurrencyAvailable()) return Spend(std::move(paid));
    const auto& item = analyticItemRecord.AnalyticItem;
    CurrencyNotAvailablePopUpHelper::ShowCurrencyNotAvailablePopUp(currencies, AnalyticsPlace(), item ? item->ItemId : "");
}

void CurrencyButtonController::Spend(Handler<> paid) {
    CurrencyTransactionManager::Spend(analyticItemRecord, currencies, std::move(paid));
}

std::string CurrencyButtonController::AnalyticsPlace() const {
    const auto& item = analyticItemRecord.AnalyticItem;
    if (!item) return {};
    // A race start is named by its own id, other items by their type; without an item the place is
    // empty.
    return item->AnalyticItemType == AnalyticItemType::race_start ? item->ItemId : EnumName(item->AnalyticItemType);
}
