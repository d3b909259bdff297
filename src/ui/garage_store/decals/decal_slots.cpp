/*
 * Lists the liveries of the edited car, followed by places for own ones that can still be
 * unlocked, and lets the player choose, unlock or open one for editing. DecalSlotUIManager builds
 * the rows when enabled, and each row hands its choice back through onSlotSelected. OnSlotSelected
 * then stores an unlocked livery as the saved one, previews it and marks the row, but asks first
 * when unpaid decals wait for another livery. A row whose DecalSlot is null is a place to unlock,
 * and it must get a livery before it is selected.
 */
#include "ui/garage_store/decals/decal_slots.h"

#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/looks/customization_options.h"
#include "economy/cards/card.h"
#include "economy/spending/currency_transaction_manager.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "foundation/currency/analytic_item.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/framework/buttons/double_click.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/pop_ups/currency_not_available.h"
#include "ui/framework/where_to_get/where_to_get_pop_up.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/decals/decal_cart_state.h"
#include "ui/garage_store/decals/decal_views.h"
#include "ui/garage_store/store/price_ui.h"

DESCRIBE(DecalSlotUI) {
    FIELD(slotText);
    FIELD(priceUI);
    FIELD(toggle);
    FIELD(carImage);
    FIELD(stockIconGO);
    FIELD(lockSprite);
    FIELD(selectButton);
}
DESCRIBE(DecalSlotUIManager) {
    FIELD(decalSlotUIPrefab);
    FIELD(liveryContainer);
    FIELD(slotsContainer);
    FIELD(decalSlotToggleGroup);
    FIELD(decalEditButton);
    FIELD(lockButtonGO);
    Operation("OnLockButtonClicked", &Self::OnLockButtonClicked);
}

namespace {

Ref<DecalSlotCustomizationItemProperties> LiveryOf(const Ref<CustomizationItem>& item) {
    return item ? item->PropertiesAs<DecalSlotCustomizationItemProperties>() : nullptr;
}

bool IsUnlockFree() { return GlobalVariablesHolder_SO::Instance()->IsUnlockAllDecalSlotsActive(); }

Ref<Currency> UnlockPrice() {
    if (IsUnlockFree()) return New<FreeCurrency>();
    return New<GoldCurrency>(DecalSlotUI::kUnlockGold);
}

void TellOfLostDecals(DecalSlotCustomizationItemProperties& livery) {
    // Cleared as it is read, so the loss is told once.
    if (!std::exchange(livery.hasLostDecals, false)) return;
    EditedCar::Save();
    UiHub::OpenInfoPopUpSmall(LocalizationHelper::GetTranslation("DECAL_EDITOR/LOST"),
                              LocalizationHelper::GetTranslation("DECAL_EDITOR/LOST_DESC"));
}

}  // namespace

// --- one of them ---

DecalSlotUI::Kind DecalSlotUI::GetDecalSlotType(const Ref<CustomizationItem>& item) {
    const auto livery = LiveryOf(item);
    // Id 1 is tested first, so the stock livery is never taken for a fixed one. A null item, which
    // is a place to unlock, ends as Custom, as does a livery that is only static or only
    // read-only.
    if (livery && livery->id == "1") return Kind::Stock;
    return livery && livery->isStatic && livery->isReadOnly ? Kind::Fixed : Kind::Custom;
}

void DecalSlotUI::Init(const Ref<CustomizationItem>& livery, Handler<Ref<DecalSlotUI>> selected, const Ref<ToggleGroup>& group) {
    DecalSlot = livery;
    onSlotSelected = std::move(selected);
    toggle->SetGroup(group);
    SetTexts();
}

void DecalSlotUI::SetSlotName(std::string name) { slotText->SetText(std::move(name)); }

void DecalSlotUI::SetTexts() {
    const Kind kind = GetDecalSlotType(DecalSlot);
    stockIconGO->SetActive(kind == Kind::Stock);
    slotText->object->SetActive(kind == Kind::Custom);
    carImage->object->SetActive(kind == Kind::Fixed);
    if (kind == Kind::Fixed) carImage->Init(LiveryOf(DecalSlot)->carThumbnailImage);
    // A place to unlock shows a lock, as does a locked fixed livery; an existing livery of another
    // kind shows none.
    lockSprite->SetActive(!DecalSlot || (kind == Kind::Fixed && DecalSlot->lockStatus == LockStatus::Locked));
    priceUI->Init(DecalSlot ? nullptr : UnlockPrice());
    selectButton->object->SetActive(!DecalSlot);
    // Without a livery only selectButton works, because OnSlotSelected reads the livery of the row
    // without a test.
    toggle->SetInteractable(static_cast<bool>(DecalSlot));
}

void DecalSlotUI::FirstInit() {
    ElementBase::FirstInit();
    toggle->OnChanged += Bind<&DecalSlotUI::OnValueChanged>(this);
    selectButton->OnClick += Bind<&DecalSlotUI::OnSelectButtonClick>(this);
}

void DecalSlotUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(CarHub::OnCustomizationItemCardEarned, Bind<&DecalSlotUI::OnCustomizationItemCardEarned>(this));
}

void DecalSlotUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    carImage->ReleaseAddressed();
    subscriptions.Clear();
}

void DecalSlotUI::SetSelected() {
    // Set silently, so that onSlotSelected runs once, by the next line, even if the toggle was on
    // already, and no click is heard.
    toggle->SetOnSilently(true);
    onSlotSelected(this);
}

void DecalSlotUI::OnValueChanged(bool on) {
    if (!on) return;
    onSlotSelected(this);
    AudioPlayerUI_SO::Instance()->PlayButtonClick01();
}

void DecalSlotUI::OnSelectButtonClick() {
    if (IsUnlockFree()) return UnlockSlot();
    const auto pay = [self = Ref<DecalSlotUI>(this)] {
        // The answer may come after the row was destroyed.
        if (self) self->OnUnlockSlotButtonClicked();
    };
    const std::string price = UnlockPrice()->PriceWithCurrencyCode();
    UiHub::ShowYesNoPopUpWithLocalize(pay,
                                      LocalizationHelper::GetTranslation("DECAL_EDITOR/UNLOCK_SLOT_DESC", {{"PRICE", price}}),
                                      LocalizationHelper::GetTranslation("DECAL_EDITOR/UNLOCK_SLOT"));
}

bool DecalSlotUI::OnUnlockSlotButtonClicked() {
    // By the time of the answer the place may have been unlocked, and the second half of a double
    // click must not pay again.
    if (DecalSlot || DoubleClick::IsSecondHalf()) return false;
    const Ref<Currency> price = New<GoldCurrency>(kUnlockGold);
    if (!price->IsCurrencyAvailable()) {
        CurrencyNotAvailablePopUpHelper::ShowCurrencyNotAvailablePopUp(price, "decal");
        return false;
    }
    const AnalyticItemRecord record{AnalyticItem{AnalyticItemType::customization, "SLOT_" + EditedCar::Data()->id}};
    // UnlockSlot is handed over and not called here, which ties the new livery to the payment.
    return CurrencyTransactionManager::Spend(record, price, Bind<&DecalSlotUI::UnlockSlot>(this));
}

void DecalSlotUI::UnlockSlot() {
    // Set first, as both SetTexts and the selection read it.
    DecalSlot = DecalSlotCustomizationItemProperties::CreateEmptySlotOnCar(*EditedCar::Data());
    SetTexts();
    SetSelected();
    // Needed beside the save in OnSlotSelected, which is skipped when that one stops to ask about
    // unpaid decals.
    EditedCar::Save();
}

void DecalSlotUI::OnCustomizationItemCardEarned(Ref<CarDatabase_SO>, Ref<CustomizationItem> item) {
    if (item != DecalSlot) return;
    SetTexts();
    // A locked livery could be previewed but not saved. Choosing it again, now unlocked, takes the
    // other branch of OnSlotSelected and saves it.
    if (toggle->IsOn()) onSlotSelected(this);
}

// --- the list ---

bool DecalSlotUIManager::IsEditable(const Ref<CustomizationItem>& item) {
    const auto livery = LiveryOf(item);
    return livery && item->lockStatus == LockStatus::Unlocked && !livery->isReadOnly;
}

void DecalSlotUIManager::OnEnableInit() {
    ElementBase::OnEnableInit();
    lockButtonGO->SetActive(false);
    decalEditButton->SetActive(false);
    const auto manager = EditedCar::ManagerOf(CustomizationType::Decal);
    if (!manager) return;
    // Held by reference, so that the count and the loop below see the list as it stands after
    // CreateEmptySlotOnCar.
    const List<Ref<CustomizationItem>>& liveries = manager->customizationGroup->itemList;
    const auto isOwn = [](const auto& item) { return item->IsDynamic() && item->lockStatus == LockStatus::Unlocked; };
    if (std::ranges::none_of(liveries, isOwn)) DecalSlotCustomizationItemProperties::CreateEmptySlotOnCar(*EditedCar::Data());
    // With 2 own liveries, kOwnLiveries - 2 places are offered; with more than kOwnLiveries the
    // result would be negative and is raised to 0.
    const int emptyPlaces = std::max(kOwnLiveries - static_cast<int>(std::ranges::count_if(liveries, isOwn)), 0);
    // The edited livery is remembered from an earlier visit only while unpaid decals wait for it.
    if (!DecalCartState::HasPending()) DecalCartState::EditedItem = nullptr;
    Ref<DecalSlotUI> saved, edited;
    int number = 0;
    for (int i = 0; i < liveries.Count() + emptyPlaces; ++i) {
        // Past the end of the list the livery is null, which counts as Custom, so places carry on
        // the numbers: after own liveries 1 and 2 comes place 3.
        const Ref<CustomizationItem> livery = i < liveries.Count() ? liveries[i] : nullptr;
        const bool isCustom = DecalSlotUI::GetDecalSlotType(livery) == DecalSlotUI::Kind::Custom;
        const auto fill = [&](DecalSlotUI& row) {
            row.Init(livery, Bind<&DecalSlotUIManager::OnSlotSelected>(this), decalSlotToggleGroup);
            if (isCustom) row.SetSlotName(std::to_string(++number));
        };
        decalSlotUIs.push_back(ElementBaseInstantiationHelper::InstantiateElementBase(
            decalSlotUIPrefab, fill, (isCustom ? slotsContainer : liveryContainer).Get(), true));
        if (livery == EditedLivery::SavedItem()) saved = decalSlotUIs.back();
        if (livery == EditedLivery::Item()) edited = decalSlotUIs.back();
    }
    if (edited == saved) {
        if (saved) saved->SetSelected();
    } else if (edited) {
        // Only marked: SetSelected would clear EditedItem and store this livery as the saved one
        // while its decals are unpaid.
        edited->toggle->SetOnSilently(true);
        Mark(edited);
    }
}

void DecalSlotUIManager::OnDisableInit() {
    ElementBase::OnDisableInit();
    for (const auto& row : std::exchange(decalSlotUIs, {})) ElementBaseInstantiationHelper::DestroyElementBase(row, true);
    selectedSlot = nullptr;
}

void DecalSlotUIManager::OnSlotSelected(Ref<DecalSlotUI> row) {
    const Ref<CustomizationItem> livery = row->DecalSlot;
    const auto manager = EditedCar::ManagerOf(CustomizationType::Decal);
    if (livery->lockStatus == LockStatus::Unlocked) {
        // What waits in the cart belongs to one livery, and must not be bought into another.
        if (DecalCartState::HasPending() && livery != EditedLivery::Item()) return AskBeforeDropping(row);
        DecalCartState::EditedItem = nullptr;
        if (livery != EditedLivery::SavedItem()) {
            manager->customizationGroup->savedItemId = livery->ID();
            EditedCar::Save();
        }
    }
    // A locked livery gets here too: it is previewed but not saved.
    Mark(row);
    EditedCar::Preview(*manager, livery);
    if (livery == EditedLivery::Item()) SlotDecalSubViewManager::ShowPendingLivery();
    TellOfLostDecals(*LiveryOf(livery));
}

void DecalSlotUIManager::AskBeforeDropping(const Ref<DecalSlotUI>& next) {
    // The click has already moved the toggle, so it goes back to the old row until the player
    // agrees.
    if (selectedSlot) selectedSlot->toggle->SetOnSilently(true);
    const auto drop = [next] {
        // Dropped before the selection, or OnSlotSelected would find the decals pending and ask
        // again.
        DecalCartState::DropFromCart();
        if (next) next->SetSelected();
    };
    UiHub::ShowYesNoPopUpWithLocalizeKey(drop, "DECAL_EDITOR/UNPAID");
}

void DecalSlotUIManager::Mark(const Ref<DecalSlotUI>& row) {
    selectedSlot = row;
    // An unlocked read-only livery shows neither button.
    lockButtonGO->SetActive(row->DecalSlot->lockStatus != LockStatus::Unlocked);
    decalEditButton->SetActive(IsEditable(row->DecalSlot));
}

// It becomes the saved one when the player leaves the editor with a change.
bool DecalSlotUIManager::SelectFirstEditableSlot() {
    if (selectedSlot && IsEditable(selectedSlot->DecalSlot)) return true;
    const auto first = std::ranges::find_if(decalSlotUIs, [](const auto& row) { return IsEditable(row->DecalSlot); });
    if (first == decalSlotUIs.end()) return false;
    (*first)->toggle->SetOnSilently(true);
    Mark(*first);
    DecalCartState::EditedItem = (*first)->DecalSlot;
    return true;
}

void DecalSlotUIManager::OnLockButtonClicked() {
    // The button is shown only by Mark, which sets selectedSlot, so there is a row to read.
    const Ref<Card> card = New<CustomizationItemCard>(EditedCar::Data(), selectedSlot->DecalSlot);
    UiHub::AddPopUpToQueue(PopUpNameStrings::WhereToGetPopUp, New<WhereToGetPopUpData>(card));
}
