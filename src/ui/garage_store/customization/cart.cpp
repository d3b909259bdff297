/*
 * Collects the locked options that the player tries on, adds up their prices and buys them in one
 * payment. Options arrive through UiHub::OnTryToAddCustomizationItemToCart; a change of the rows
 * leads to CalculatePriceAmounts for totals and colours and to CheckForCartVisibility for what is
 * on screen. PurchaseCartItems hands the sum to CurrencyTransactionManager, and OnPaid then
 * settles the items and empties the list. Apart from the cart, OriginalCustomizationController
 * listens for applied options and swaps those of other types that may not stand beside them. Both
 * listen only between OnEnableInit and OnDisableInit.
 */
#include "ui/garage_store/customization/cart.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/customization_group.h"
#include "economy/spending/currency_transaction_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/picture.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/currency/currency.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/sounds/audio_player_ui.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/buttons/double_click.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pop_ups/currency_not_available.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/store/price_ui.h"

DESCRIBE(CustomizationCartItemController) {
    FIELD(groupNameText).MayBeEmpty();
    FIELD(priceUI);
    FIELD(groupIconImage);
    Operation("OnDeleteButtonClicked", &Self::OnDeleteButtonClicked);
}
DESCRIBE(CustomizationCartManager) {
    FIELD(cartItemToInstantiate);
    FIELD(cartItemParentTransform);
    FIELD(cashPriceUI).MayBeEmpty();
    FIELD(goldPriceUI).MayBeEmpty();
    FIELD(cartButtonCashPriceUI).MayBeEmpty();
    FIELD(cartButtonGoldPriceUI).MayBeEmpty();
    FIELD(purchaseButton);
    FIELD(cartButton).MayBeEmpty();
    FIELD(evenRowColor);
    FIELD(oddRowColor);
    Operation("PurchaseCartItems", &Self::PurchaseCartItems);
    Operation("ToggleCartList", &Self::ToggleCartList);
    Operation("CloseCartList", &Self::CloseCartList);
    Operation("ClearCart", &Self::ClearCart);
}
DESCRIBE(OriginalCustomizationController) {}

// --- a row ---

void CustomizationCartItemController::Init(const Ref<CustomizationItem>& item,
                                           Handler<Ref<CustomizationCartItemController>> remove) {
    customizationItem = item;
    RemoveCartItem = std::move(remove);
    RefreshPrice();
    // A type that the dictionary doesn't list gives a row without an icon and with an empty term,
    // so the row still works.
    const CustomizationItemInfo* info = GlobalConstantsHolder_SO::Instance()->cartItemsDict.Find(Type());
    groupIconImage->SetSprite(info ? info->icon : nullptr);
    if (groupNameText) groupNameText->Get<LocalizedText>()->SetTerm(info ? info->localizedKey : "");
}

CustomizationType CustomizationCartItemController::Type() const {
    return customizationItem->customizationItemProperties->customizationType;
}

void CustomizationCartItemController::RefreshPrice() { priceUI->Init(customizationItem->Price()); }

// Puts the saved look back first and then asks for the row's removal. The second call is still
// needed in case the first has not led to it.
void CustomizationCartItemController::OnDeleteButtonClicked() {
    UiHub::SetCustomizationItemToSavedItemByCustomizationType(Type());
    RemoveCartItem(this);
}

// --- the list ---

void CustomizationCartManager::FirstInit() {
    ElementBase::FirstInit();
    // Has to be fetched before CloseCartList, which reads it.
    canvas = Get<Canvas>();
    CloseCartList();
}

void CustomizationCartManager::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(UiHub::OnTryToAddCustomizationItemToCart,
                      Bind<&CustomizationCartManager::OnTryToAddCustomizationItemToCart>(this));
    subscriptions.Add(OnSuppressRequested, Bind<&CustomizationCartManager::OnSuppressChanged>(this));
    // Reset before the clearing, since that ends in CheckForCartVisibility, which reads this flag.
    // A suppression from before the cart was disabled doesn't carry over.
    isSuppressed = false;
    ClearAllCartItems();
}

void CustomizationCartManager::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    ClearAllCartItems();
}

// Decides by type what a tried option does to the cart. If locked option A has a row, trying A
// again only renews its price; trying locked option B of that type swaps the rows; trying an owned
// option just removes the row.
void CustomizationCartManager::OnTryToAddCustomizationItemToCart(Ref<CustomizationItem> item) {
    const bool isLocked = item->lockStatus == LockStatus::Locked;
    if (const Ref<Row> row = FindCustomizationItemInCart(*item)) {
        if (isLocked && row->customizationItem->Equals(item)) {
            row->RefreshPrice();
            return CalculatePriceAmounts();
        }
        RemoveCartItem(row);
    }
    // Only a price in local currency can be summed and paid here, so a locked option with any
    // other kind of price gets no row.
    if (isLocked && item->Price().As<LocalCurrencyBase>()) AddCustomizationItemToCart(item);
    // Swapping the only row leaves the cart empty for a moment, which hides it; this call shows it
    // again, as adding a row does not.
    CheckForCartVisibility();
}

Ref<CustomizationCartManager::Row> CustomizationCartManager::FindCustomizationItemInCart(const CustomizationItem& item) const {
    for (const Ref<Row>& row : cartItemList)
        if (row->Type() == item.customizationItemProperties->customizationType) return row;
    return {};
}

void CustomizationCartManager::AddCustomizationItemToCart(const Ref<CustomizationItem>& item) {
    const auto fill = [&](Row& row) { row.Init(item, Bind<&CustomizationCartManager::RemoveCartItem>(this)); };
    cartItemList.push_back(ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(cartItemToInstantiate, fill,
                                                                                        cartItemParentTransform.Get(), true));
    // The totals are taken from the list, so the row has to be in it by now.
    CalculatePriceAmounts();
}

// Taking a look off the car may have removed its row already.
void CustomizationCartManager::RemoveCartItem(Ref<Row> row) {
    // Only a row that was still in the list goes to the pool, so a second call for the same row
    // can't return it twice.
    if (cartItemList.Remove(row)) ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(row, true);
    CalculatePriceAmounts();
    CheckForCartVisibility();
}

void CustomizationCartManager::ClearAllCartItems() {
    // The list is emptied before the rows are despawned, so whatever runs meanwhile already sees
    // an empty cart.
    for (const Ref<Row>& row : std::exchange(cartItemList, {}))
        ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(row, true);
    CalculatePriceAmounts();
    CheckForCartVisibility();
}

// Unlike ClearAllCartItems, this also takes the looks off the car. It walks a copy because each
// deletion removes a row from cartItemList.
void CustomizationCartManager::ClearCart() {
    for (const Ref<Row>& row : List<Ref<Row>>(cartItemList)) row->OnDeleteButtonClicked();
}

// Sums afresh from zero, so no error builds up over adding and removing. Rows of 500 cash, 300
// cash and 20 gold give 800 and 20.
void CustomizationCartManager::CalculatePriceAmounts() {
    totalCashAmount = totalGoldAmount = 0;
    for (const Ref<Row>& row : cartItemList) {
        // Used without a test, relying on OnTryToAddCustomizationItemToCart to admit only prices
        // in local currency.
        const auto price = row->customizationItem->Price().As<LocalCurrencyBase>();
        if (price->LocalCurrencyType() == LocalCurrencyType::CASH) totalCashAmount += price->Price();
        if (price->LocalCurrencyType() == LocalCurrencyType::GOLD) totalGoldAmount += price->Price();
    }
    for (const auto& label : {goldPriceUI, cartButtonGoldPriceUI}) SetCartButtonPrice(label, New<GoldCurrency>(totalGoldAmount));
    for (const auto& label : {cashPriceUI, cartButtonCashPriceUI}) SetCartButtonPrice(label, New<CashCurrency>(totalCashAmount));
    purchaseButton->SetActive(!IsCartEmpty());
    RefreshRowColors();
}

void CustomizationCartManager::SetCartButtonPrice(const Ref<PriceUI>& label, const Ref<Currency>& total) {
    if (!label) return;
    // A currency with a total of 0 is hidden, so a cart with cash prices alone shows no gold.
    label->object->SetActive(total->Price() > 0);
    label->Init(total);
}

// Colours go by position, so they are set again after every change: when row 1 of 0, 1, 2 goes,
// the last row moves to 1 and turns from even to odd.
void CustomizationCartManager::RefreshRowColors() {
    for (int i = 0; i < cartItemList.Count(); ++i)
        if (const auto ground = cartItemList[i]->Get<Graphic>()) ground->SetColor(i % 2 == 0 ? evenRowColor : oddRowColor);
}

void CustomizationCartManager::CheckForCartVisibility() {
    // Without a button the canvas simply follows the rows, and suppression has no effect.
    if (!cartButton) return canvas->SetEnabled(!IsCartEmpty());
    const bool shown = !IsCartEmpty() && !isSuppressed;
    cartButton->SetActive(shown);
    // A list left open without its button could not be closed by it. When the button returns, the
    // list stays closed until it is toggled.
    if (!shown) CloseCartList();
}

void CustomizationCartManager::OnSuppressChanged(bool suppressed) {
    isSuppressed = suppressed;
    CheckForCartVisibility();
}

void CustomizationCartManager::ToggleCartList() { canvas->SetEnabled(!canvas->IsEnabled() && !IsCartEmpty()); }

void CustomizationCartManager::CloseCartList() {
    // Callers come here whether or not the list is open; leaving early keeps the focus from being
    // renewed when nothing has closed.
    if (!canvas->IsEnabled()) return;
    canvas->SetEnabled(false);
    Focus::Renew();
}

// --- paying ---

void CustomizationCartManager::PurchaseCartItems() {
    // The second half of a double click must not start a second payment.
    if (IsCartEmpty() || DoubleClick::IsSecondHalf()) return;
    CurrencyTransactionManager::Price price;
    for (const Ref<Row>& row : cartItemList) price.push_back(row->customizationItem->Price());
    // The check needs the sum, not the single rows: with 1000 cash, rows of 600 and 500 would each
    // pass alone, but 1100 doesn't.
    price = CurrencyTransactionManager::AggregateArray(price);
    if (!CurrencyTransactionManager::CheckCurrencyAvailability(price))
        return CurrencyNotAvailablePopUpHelper::ShowCurrencyNotAvailablePopUp(price, "customization");
    const AnalyticItemRecord record{AnalyticItem{AnalyticItemType::customization, EditedCar::Data()->id}};
    // Nothing is unlocked here; that waits for OnPaid, and until then the rows stay.
    CurrencyTransactionManager::Spend(record, price, Bind<&CustomizationCartManager::OnPaid>(this));
}

void CustomizationCartManager::OnPaid() {
    // The items are copied first, because settling one goes through the hub and may change
    // cartItemList during the loop.
    List<Ref<CustomizationItem>> bought;
    for (const Ref<Row>& row : cartItemList) bought.push_back(row->customizationItem);
    for (const auto& item : bought) UnlockCustomizationItemAfterPurchase(item);
    ClearAllCartItems();
    AudioPlayerUI_SO::Instance()->PlayBuyCashOut();
}

// The item becomes the saved one of its type before the car is saved, so that the save includes
// it.
void CustomizationCartManager::UnlockCustomizationItemAfterPurchase(const Ref<CustomizationItem>& item) {
    UiHub::SetCustomizationItemToSavedItemFromPurchase(item);
    CarHub::CustomizationItemBuy(EditedCar::Data(), item);
    EditedCar::Save();
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    SendAnalyticsEvents(*item);
}

void CustomizationCartManager::SendAnalyticsEvents(const CustomizationItem& item) {
    if (const auto analytics = AnalyticsManager::Instance())
        analytics->LogCustomizePart(item.customizationItemProperties->customizationType, item.ID());
}

// --- the factory look ---

namespace {

bool IsOnlyOriginal(const Ref<CustomizationItem>& item) {
    return item && item->customizationItemProperties && item->customizationItemProperties->isOnlyOriginalCustomization;
}

// What has to take the place of a type's option beside the factory look, or beside another one; none when it can stay.
Ref<CustomizationItem> Replacement(const CustomizationApplyManager_Base& manager, bool besideOriginal) {
    const CustomizationGroup& group = *manager.customizationGroup;
    // Beside the factory look a type goes back to its default, unless that is what it has saved.
    if (besideOriginal) return group.SavedItemId() == group.DefaultItemId() ? nullptr : group.DefaultCustomizationItem();
    if (!IsOnlyOriginal(manager.LastAppliedItem)) return {};
    // The first owned option that can stand beside others wins, in list order. If there is none,
    // the type keeps what it has.
    for (const auto& item : group.itemList)
        if (item->lockStatus == LockStatus::Unlocked && !IsOnlyOriginal(item)) return item;
    return {};
}

}  // namespace

void OriginalCustomizationController::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(UiHub::OnCustomizationApplied, Bind<&OriginalCustomizationController::OnCustomizationApplied>(this));
    carDatabaseSo = EditedCar::Data();
}

void OriginalCustomizationController::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void OriginalCustomizationController::OnCustomizationApplied(Ref<CarDatabase_SO> car, Ref<CustomizationItem> item,
                                                             CustomizationType type) {
    // The car is the one that was edited when this was enabled; events for others are ignored.
    if (car != carDatabaseSo) return;
    for (const auto& manager : EditedCar::Looks()->AllCustomizationApplyManagersList()) {
        // The type just applied is the player's choice and stays; only the other types give way.
        if (manager->customizationType == type || !manager->customizationGroup) continue;
        if (const Ref<CustomizationItem> next = Replacement(*manager, IsOnlyOriginal(item))) {
            // Has to be set before the reset, which applies whatever is saved. If a factory-only
            // option goes on while another type has saved 5 with default 1, that type saves 1 and
            // shows it.
            manager->customizationGroup->savedItemId = next->ID();
            manager->ResetToSavedCustomization();
        }
    }
}
