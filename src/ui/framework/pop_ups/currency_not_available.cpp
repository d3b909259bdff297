/*
 * Tells the player what he lacks when a price cannot be paid. The helper picks one part of the
 * price, logs it and asks the hub for a pop-up. That pop-up compares the price in its data with
 * the current balance, has the lister offer packs for the difference, and closes when one of them
 * is bought. The fuel pop-up runs the same code first and then adds its tank and timer.
 */
#include "ui/framework/pop_ups/currency_not_available.h"

#include "economy/store/store_item.h"
#include "engine/ui/label.h"
#include "foundation/currency/currency.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/displays/currency_displays.h"
#include "ui/framework/widgets/unbiased_timer_ui.h"
#include "ui/garage_store/store/store_item_lister.h"

using namespace Quenbrel;

DESCRIBE(LocalCurrencyNotAvailablePopup) {
    FIELD(betterLocalCurrencyStoreItemLister);
    FIELD(headerText);
    // The two optional fields are tested before use in OnEnableInit; the header and the lister are
    // not, so a template must fill them.
    FIELD(missingText).MayBeEmpty();
    FIELD(noPackText).MayBeEmpty();
}
DESCRIBE(FuelCurrencyNotAvailablePopup) {
    FIELD(unbiasedTimerUI);
    FIELD(fuelText);
}
DESCRIBE(CurrencyNotAvailablePopup) { FIELD(infoText); }

namespace {
double Balance(LocalCurrencyType type) { return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type); }
}  // namespace

void CurrencyNotAvailablePopUpHelper::ShowCurrencyNotAvailablePopUp(const List<Ref<Currency>>& price, const std::string& place,
                                                                    const std::string& itemId) {
    // Takes the first part that cannot be paid: if gold is covered and fuel is not, the player
    // hears of the fuel. If nothing is lacking, price[0] stands in, and an empty price does
    // nothing.
    const auto lacking = std::ranges::find_if(price, [](const Ref<Currency>& part) { return !part->IsCurrencyAvailable(); });
    if (!price.empty()) ShowCurrencyNotAvailablePopUp(lacking == price.end() ? price[0] : *lacking, place, itemId);
}

void CurrencyNotAvailablePopUpHelper::ShowCurrencyNotAvailablePopUp(const Ref<Currency>& price, const std::string& place,
                                                                    const std::string& itemId) {
    LogNotAvailable(price, place, itemId);
    const Ref<LocalCurrencyBase> local = price.As<LocalCurrencyBase>();
    // Tickets end here with only the log entry above. A currency that is not local gets neither
    // entry nor pop-up.
    if (!local || local->LocalCurrencyType() == LocalCurrencyType::TICKET) return;
    if (local->LocalCurrencyType() == LocalCurrencyType::FUEL) UI::EventManager::ShowFuelCurrencyNotAvailablePopup(*local);
    else UI::EventManager::ShowLocalCurrencyNotAvailablePopup(*local);
}

void CurrencyNotAvailablePopUpHelper::LogNotAvailable(const Ref<Currency>& price, const std::string& place,
                                                      const std::string& itemId) {
    const Ref<LocalCurrencyBase> local = price.As<LocalCurrencyBase>();
    const auto analytics = AnalyticsManager::Instance();
    if (!local || !analytics) return;
    const std::string where = place.empty() ? "other" : place;
    if (local->LocalCurrencyType() == LocalCurrencyType::FUEL) analytics->LogFuelEmpty(where, local->Price());
    else analytics->LogInsufficientFunds(where, itemId, local->LocalCurrencyType(), local->Price());
}

// --- cash and gold ---

double LocalCurrencyNotAvailablePopup::Missing() const { return Data()->price - Balance(Data()->localCurrencyType); }

void LocalCurrencyNotAvailablePopup::FirstInit() {
    PopUpBase::FirstInit();
    // The packs are chosen once, for the shortfall of this moment: price 500 and balance 120 give
    // 380. With price 0 and balance 50 the lister gets -50 as it is.
    betterLocalCurrencyStoreItemLister->Init(Data()->localCurrencyType, Missing(), kMostOffers);
    subscriptions.Add(StoreSystem::EventManager::OnStoreItemBought,
                      Bind<&LocalCurrencyNotAvailablePopup::EventManagerOnStoreItemBought>(this));
}

void LocalCurrencyNotAvailablePopup::OnEnableInit() {
    PopUpBase::OnEnableInit();
    betterLocalCurrencyStoreItemLister->OnEnableInit();
    const LocalCurrencyType type = Data()->localCurrencyType;
    const std::string name = LocalizationHelper::GetTranslation(type == LocalCurrencyType::GOLD ? "GOLD" : "CASH");
    headerText->SetText(LocalizationHelper::GetTranslation("INSUFFICIENT_X", {{"X", name}}));
    if (noPackText) noPackText->SetActive(betterLocalCurrencyStoreItemLister->storeItems.empty());
    if (!missingText) return;
    // The balance is read again, so the text can differ from the amount the packs were chosen for.
    // A lack of 12.3 is rounded up to 13, since 12 would not cover it; a surplus becomes 0.
    const std::string amount = CurrencyStringConverter::ToCurrencyWithIcon(std::ceil(std::max(Missing(), 0.0)), type);
    missingText->SetText(LocalizationHelper::GetTranslation("INSUFFICIENT_AMOUNT", {{"X", amount}}));
}

void LocalCurrencyNotAvailablePopup::EventManagerOnStoreItemBought(Ref<IStoreItem> item) {
    if (betterLocalCurrencyStoreItemLister->storeItems.Contains(item)) HideWithEvent();
}

void LocalCurrencyNotAvailablePopup::OnDisableInit() {
    PopUpBase::OnDisableInit();
    betterLocalCurrencyStoreItemLister->OnDisableInit();
}

void LocalCurrencyNotAvailablePopup::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    subscriptions.Clear();
}

// --- fuel ---

void FuelCurrencyNotAvailablePopup::OnEnableInit() {
    // Goes first because it also writes the header, with CASH for whatever is not GOLD; ShowTank
    // then replaces that text.
    LocalCurrencyNotAvailablePopup::OnEnableInit();
    fuelText->OnEnableInit();
    ShowTank();
    unbiasedTimerUI->OnEnableInit();
    subscriptions.Add(Common::EventManager::OnCurrencyChange, Bind<&FuelCurrencyNotAvailablePopup::OnCurrencyChange>(this));
}

void FuelCurrencyNotAvailablePopup::ShowTank() {
    headerText->SetText(LocalizationHelper::GetTranslation(Balance(LocalCurrencyType::FUEL) > 0 ? "FUEL" : "STORE/OUT OF FUEL"));
    unbiasedTimerUI->SetUnbiasedTimerObject(LocalCurrencyManager_SO::Instance()->FuelUnbiasedTimerObject);
}

void FuelCurrencyNotAvailablePopup::UpdateInit(float deltaTime) {
    // The manager keeps calling until the hide has finished, but OnDisableInit already runs when
    // it starts. The test skips the frames between.
    if (Enabled) unbiasedTimerUI->UpdateInit(deltaTime);
}

void FuelCurrencyNotAvailablePopup::OnDisableInit() {
    LocalCurrencyNotAvailablePopup::OnDisableInit();
    // This is the class's own list, not the private one of the base, so the store subscription
    // lasts until OnDestroyInit. Without the clearing, a second showing would subscribe twice.
    subscriptions.Clear();
    fuelText->OnDisableInit();
    unbiasedTimerUI->OnDisableInit();
    UI::EventManager::HideFuelCurrencyNotEnoughPopup();
}

// --- in words ---

std::string CurrencyNotAvailablePopup::LineFor(const Currency& price) {
    const std::string start = price.PriceWithCurrencyCode() + " - ";
    if (price.IsCurrencyAvailable()) return start + "OK";
    if (const auto* local = dynamic_cast<const LocalCurrencyBase*>(&price)) {
        const LocalCurrencyType type = local->LocalCurrencyType();
        // Reached only when the price is not covered: price 500 and balance 120 put 380 into the
        // line, without the rounding of the other pop-up.
        return start + Format("You need {0} {1}", local->Price() - Balance(type), EnumName(type));
    }
    if (price.CurrencyCategory() == CurrencyCategory::AdCurrency) return start + "Rewarded Not Available";
    return start + (price.CurrencyCategory() == CurrencyCategory::SelfControlled ? "Not OK" : "");
}

void CurrencyNotAvailablePopup::FirstInit() {
    PopUpBase::FirstInit();
    std::string text;
    // Built once, so a later change of balance does not alter the text.
    for (const Ref<Currency>& price : Data()->currencies) text += LineFor(*price) + "\n";
    infoText->SetText(std::move(text));
}
