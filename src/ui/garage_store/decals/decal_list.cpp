/*
 * Shows the decals of one livery as pooled rows, keeps at most one of them selected and asks the
 * car's painter for a repaint. Rows report a click or a deletion to DecalListManager through the
 * two handlers it passes to Init. A drag only changes the sibling order and sends
 * UiHub::UpdateDecalListOrder, after which the manager rewrites the livery's decalList and
 * DecalDirtyManager marks everything dirty. SetSlot must come before the other changes to the
 * list, because the totals and the reordering read slotData.
 */
#include "ui/garage_store/decals/decal_list.h"

#include "cars/looks/customization_options.h"
#include "cars/paint/car_decal_manager.h"
#include "cars/paint/decals.h"
#include "engine/text/format.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/views/game_event.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/ui_names.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/customization/paint/color_editor.h"
#include "ui/garage_store/decals/decal_cart_state.h"
#include "ui/garage_store/decals/decal_views.h"
#include "ui/garage_store/store/price_ui.h"

DESCRIBE(DecalListItem) {
    FIELD(spriteUIAddressedAtlas);
    FIELD(selectedImage);
    Operation("OnDeleteButtonClicked", &Self::OnDeleteButtonClicked);
}
DESCRIBE(DecalListItemDragDropController) {}
DESCRIBE(DecalListManager) {
    FIELD(decalSubViewManager);
    FIELD(decalListItemToInstantiate);
    FIELD(cartItemParentTransform);
    FIELD(canvasGroup);
    FIELD(totalDecalAmountText);
    FIELD(buyButtonText);
    FIELD(priceUI);
}
DESCRIBE(DecalDirtyManager) {}

// --- a row ---

void DecalListItem::Init(const Ref<DecalData>& decal, Notice remove, Notice select) {
    decalData = decal;
    RemoveCartItem = std::move(remove);
    OnSelected = std::move(select);
    // A pooled row may still show the highlight of its last use.
    SetSelectedImage(false);
}

void DecalListItem::OnEnableInit() {
    Button_Base::OnEnableInit();
    subscriptions.Add(UiHub::OnDecalDecalSOChanged, Bind<&DecalListItem::OnDecalDecalSOChanged>(this));
    // Called by hand for the first thumbnail, so decalData must be set by Init before the row is
    // enabled.
    OnDecalDecalSOChanged(decalData);
}

void DecalListItem::OnDisableInit() {
    Button_Base::OnDisableInit();
    subscriptions.Clear();
    spriteUIAddressedAtlas->ReleaseAddressed();
}

void DecalListItem::OnDecalDecalSOChanged(Ref<DecalData> changed) {
    if (changed == decalData) spriteUIAddressedAtlas->Init(decalData->decalSo->thumbnailImage);
}

void DecalListItem::OnClick() {
    Button_Base::OnClick();
    OnSelected(this);
}

void DecalListItemDragDropController::OnDrag(PointerEvent& event) {
    auto& rows = static_cast<RectTransform&>(*transform->Parent());
    const auto isUnderPointer = [&](const Transform* row) {
        // Only the height counts, from the bottom corner 0 to the top corner 1, so the pointer may
        // stray sideways off the list.
        const auto corners = static_cast<const RectTransform*>(row)->WorldCorners();
        return event.position.y >= corners[0].y && event.position.y <= corners[1].y;
    };
    const auto over = std::ranges::find_if(rows.Children(), isUnderPointer);
    if (over == rows.Children().end() || *over == transform) return;
    transform->SetSiblingIndex((*over)->SiblingIndex());
    // Rebuilt at once, because the next drag event tests the corners of the rows in their new
    // places.
    Layout::RebuildNow(rows);
    UiHub::UpdateDecalListOrder();
}

// --- the list ---

void DecalListManager::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(UiHub::OnUpdateDecalListOrder, Bind<&DecalListManager::OnUpdateDecalListOrder>(this));
}

void DecalListManager::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    ClearList();
}

void DecalListManager::SetSlot(const Ref<DecalSlotCustomizationItemProperties>& livery) {
    slotData = livery;
    ClearList();
    // decalList runs from the bottom layer to the top and AddRow puts each row first, so of A, B,
    // C the row of C ends up on top.
    for (const auto& decal : livery->decalList) AddRow(decal);
    showRequested = true;
    OnRowsChanged();
}

void DecalListManager::AddDecalToList(const Ref<DecalData>& decal) {
    AddRow(decal);
    showRequested = true;
    OnRowsChanged();
    SelectPreviousDecal();
}

void DecalListManager::AddRow(const Ref<DecalData>& decal) {
    const auto fill = [&](DecalListItem& row) {
        row.Init(decal, Bind<&DecalListManager::RemoveDecalFromList>(this),
                 Bind<&DecalListManager::SetSelectedDecalListItem>(this));
    };
    const auto row = ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(decalListItemToInstantiate, fill,
                                                                                  cartItemParentTransform.Get(), true);
    // Sibling 0 is the top row, and the front of decalItemList is the newest. A later drag moves
    // only the sibling, so decalItemList keeps the order of adding.
    row->transform->SetAsFirstSibling();
    decalItemList.insert(decalItemList.begin(), row);
}

void DecalListManager::RemoveDecalFromList(Ref<DecalListItem> row) {
    ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(row, true);
    decalItemList.Remove(row);
    // The row is in the pool by now, but OnDisableInit leaves its decalData in place.
    decalSubViewManager->RemoveDecal(row->decalData);
    if (row == SelectedDecalListItem) EndSelection();
    OnRowsChanged();
}

// The rows serve other decals next time, so none can stay selected.
void DecalListManager::ClearList() {
    for (const auto& row : std::exchange(decalItemList, {})) ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(row, true);
    SelectedDecalListItem = nullptr;
}

void DecalListManager::OnRowsChanged() {
    Show(showRequested);
    OnDecalListSizeChanged();
    ShowTotals();
}

void DecalListManager::Show(bool wanted) {
    // The wish is kept apart from the result: an empty list stays hidden, and OnRowsChanged tries
    // the wish again once there are rows.
    showRequested = wanted;
    ShowGroup(*canvasGroup, wanted && !decalItemList.empty());
}

void DecalListManager::SetSelectedDecalListItem(Ref<DecalListItem> row) {
    if (SelectedDecalListItem) SelectedDecalListItem->SetSelectedImage(false);
    SelectedDecalListItem = row;
    if (row) {
        LastSelectedDecalListItem = row;
        row->SetSelectedImage(true);
        const Transform& car = *EditedCar::Place();
        const DecalCameraData& projector = row->decalData->decalCameraData;
        // The projector is stored relative to the car, so its pivot and rotation are turned into
        // world space for the camera.
        CarHub::ChangeDecalLookAtPosition(car.ToWorld(projector.PivotPoint()), car.Rotation() * projector.Rotation, false);
    }
    // Sent for an empty selection too, so that the painter's SelectedDecalData becomes null with
    // it.
    UiHub::SelectedDecalChanged(SelectedDecal());
}

void DecalListManager::SelectPreviousDecal() {
    if (!decalItemList.empty()) SetSelectedDecalListItem(decalItemList.front());
}

void DecalListManager::EndSelection() {
    SetSelectedDecalListItem(nullptr);
    GameEvents::Send(GameEventNameStrings::OnSelectedDecalListItemRemoved);
}

void DecalListManager::OnUpdateDecalListOrder() {
    // Turns the sibling order back into layer order: with 3 rows, sibling 0 goes to index 2 and
    // sibling 2 to index 0. This relies on the rows holding siblings 0 to Count() - 1 and on one
    // row for each decal of the livery.
    for (const auto& row : decalItemList)
        slotData->decalList[decalItemList.Count() - 1 - row->transform->SiblingIndex()] = row->decalData;
}

List<Ref<Decal_SO>> DecalListManager::GetNotPurchasedDecals() const {
    List<Ref<Decal_SO>> unbought;
    // A decal placed three times is listed, and so paid for, once.
    for (const auto& placed : slotData->decalList)
        if (!EditedLivery::Owns(*placed->decalSo) && !unbought.Contains(placed->decalSo)) unbought.push_back(placed->decalSo);
    return unbought;
}

double DecalListManager::UnboughtPrice() const {
    double sum = 0;
    for (const auto& decal : GetNotPurchasedDecals())
        if (decal->IsBuyable()) sum += decal->price->Price();
    return sum;
}

void DecalListManager::ShowTotals() {
    // At a total of 0 the price is hidden and the button reads SAVE; above it the button sells,
    // and the price turns red when the player has too little cash.
    const Ref<Currency> total = New<CashCurrency>(UnboughtPrice());
    totalDecalAmountText->SetText(Format("{0}/{1}", decalItemList.Count(), DecalSlotCustomizationItemProperties::kMostDecals));
    priceUI->SetColor(total->IsCurrencyAvailable() ? Color::White() : Color{1, 0, 0, 1});
    priceUI->Init(total);
    priceUI->object->SetActive(total->Price() > 0);
    buyButtonText->Get<LocalizedText>()->SetTerm(total->Price() > 0 ? "STORE/PURCHASE" : "SAVE");
}

// --- painting anew ---

void DecalDirtyManager::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(UiHub::OnSelectedDecalChanged, Bind<&DecalDirtyManager::OnSelectedDecalChanged>(this));
    subscriptions.Add(UiHub::OnSelectedDecalDirtied, Bind<&DecalDirtyManager::OnSelectedDecalDirtied>(this));
    subscriptions.Add(UiHub::OnUpdateDecalListOrder, Bind<&DecalDirtyManager::OnUpdateDecalListOrder>(this));
}

void DecalDirtyManager::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void DecalDirtyManager::OnUpdateDecalListOrder() {
    EditedLivery::Painter()->SetRenderState(CarDecalManager::DecalRenderState::FullDirty);
}

void DecalDirtyManager::OnSelectedDecalDirtied() {
    EditedLivery::Painter()->SetRenderState(CarDecalManager::DecalRenderState::SelectedDirty);
}

void DecalDirtyManager::OnSelectedDecalChanged(Ref<DecalData> decal) {
    // The painter must know the new selection before it is told to paint everything again.
    EditedLivery::Painter()->SelectedDecalData = decal;
    OnUpdateDecalListOrder();
}
