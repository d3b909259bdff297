/*
 * Fills the decal picker with a tab for each category and a grid of tiles for the chosen one. A
 * tab only sends UiHub::DecalTypeChange; the picker hears it, marks the tabs and builds the grid
 * anew, and it opens the first tab by the same event. A tile sends its decal through the hub, or
 * opens the where-to-get pop-up if it cannot be picked. The cart is suppressed from the enabling
 * of the picker to its disabling.
 */
#include "ui/garage_store/decals/decal_picker.h"

#include "cars/paint/decals.h"
#include "economy/cards/card.h"
#include "engine/text/utf8.h"
#include "engine/ui/button.h"
#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/views/game_event.h"
#include "foundation/currency/currency.h"
#include "foundation/helpers/ui_names.h"
#include "ui/framework/core/element_instantiation.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/where_to_get/where_to_get_pop_up.h"
#include "ui/garage_store/customization/cart.h"
#include "ui/garage_store/customization/edited_car.h"
#include "ui/garage_store/decals/decal_cart_state.h"
#include "ui/garage_store/store/price_ui.h"

DESCRIBE(DecalToggleCategory) {
    FIELD(button);
    FIELD(categoryNameText);
    FIELD(unselectedStroke);
    FIELD(normalTextColor);
    FIELD(selectedTextColor);
}
DESCRIBE(DecalSelectButton) {
    FIELD(spriteUIAddressedAtlas);
    FIELD(lockImage);
    FIELD(priceUI).MayBeEmpty();
    FIELD(ownedLabel).MayBeEmpty();
}
DESCRIBE(SelectDecalSubViewManager) {
    FIELD(decalSelectButtonPrefab);
    FIELD(decalCategoryButtonPrefab);
    FIELD(decalSelectButtonHolder);
    FIELD(decalCategoryHolder);
    FIELD(scrollRect);
    FIELD(scrollRectBottom).MayBeEmpty();
}

// --- a tab ---

void DecalToggleCategory::FirstInit() {
    ElementBase::FirstInit();
    // Hooked here and not in Init, which runs again at each reuse from the pool and would add the
    // handler another time.
    button->OnClick += Bind<&DecalToggleCategory::OnClick>(this);
}

void DecalToggleCategory::Init(DecalType type) {
    decalType = type;
    // A type whose name is Flames would need the term DECAL_EDITOR/FLAMES.
    categoryNameText->Get<LocalizedText>()->SetTerm("DECAL_EDITOR/" + ToUpper(EnumName(type)));
}

void DecalToggleCategory::SetSelected(bool selected) {
    // The open tab takes no clicks, so its grid is not built again for nothing.
    button->SetInteractable(!selected);
    unselectedStroke->SetActive(!selected);
    categoryNameText->SetColor(selected ? selectedTextColor : normalTextColor);
}

void DecalToggleCategory::OnClick() { UiHub::DecalTypeChange(decalType); }

// --- a tile ---

void DecalSelectButton::Init(const Ref<Decal_SO>& decal) {
    decalSo = decal;
    object->name = decal->id;
    const bool isOwned = EditedLivery::Owns(*decal);
    // CanBePicked reads decalSo, so this comes after it is set. An owned decal shows no lock even
    // if it is not accessible.
    lockImage->SetActive(!CanBePicked());
    if (ownedLabel) ownedLabel->SetActive(isOwned);
    if (!priceUI) return;
    priceUI->object->SetActive(!isOwned);
    priceUI->Init(decal->price);
}

bool DecalSelectButton::CanBePicked() const { return decalSo->IsAccessible() || EditedLivery::Owns(*decalSo); }

void DecalSelectButton::OnEnableInit() {
    Button_Base::OnEnableInit();
    // OnClick switched the tile off when it was last picked, and a pooled tile comes back in that
    // state.
    SetInteractable(true);
    spriteUIAddressedAtlas->Init(decalSo->thumbnailImage);
}

void DecalSelectButton::OnDisableInit() {
    Button_Base::OnDisableInit();
    spriteUIAddressedAtlas->ReleaseAddressed();
}

void DecalSelectButton::OnClick() {
    Button_Base::OnClick();
    if (!CanBePicked()) {
        UiHub::AddPopUpToQueue(PopUpNameStrings::WhereToGetPopUp, New<WhereToGetPopUpData>(New<DecalCard>(decalSo)));
        return;
    }
    // Off before the notice goes out, so a second click cannot pick the decal again; a locked tile
    // returned earlier and stays clickable.
    SetInteractable(false);
    UiHub::DecalSelected(decalSo);
    GameEvents::Send(GameEventNameStrings::DecalSelected);
}

// --- the picker ---

void SelectDecalSubViewManager::OnEnableInit() {
    DecalSubViewManager::OnEnableInit();
    // Subscribed before the tabs are made, because InstantiateCategoryButtons sends the event that
    // fills the first grid.
    subscriptions.Add(UiHub::OnDecalTypeChange, Bind<&SelectDecalSubViewManager::OnDecalTypeChange>(this));
    InstantiateCategoryButtons();
    CustomizationCartManager::SetSuppressed(true);
}

void SelectDecalSubViewManager::OnDisableInit() {
    DecalSubViewManager::OnDisableInit();
    subscriptions.Clear();
    for (const auto& tab : std::exchange(decalToggleCategories, {}))
        ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(tab, true);
    DestroyToggleButtons();
    UiHub::SelectedDecalViewClosed();
    CustomizationCartManager::SetSuppressed(false);
}

void SelectDecalSubViewManager::InstantiateCategoryButtons() {
    for (const DecalTypeSpirePair& category : All_Decals_SO::Instance()->decalCategorySprites) {
        const auto fill = [&](DecalToggleCategory& tab) { tab.Init(category.decalType); };
        decalToggleCategories.push_back(ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(
            decalCategoryButtonPrefab, fill, decalCategoryHolder.Get(), true));
    }
    // Sent after the loop, since the handler marks the tabs that exist by then.
    if (!decalToggleCategories.empty()) UiHub::DecalTypeChange(decalToggleCategories.front()->decalType);
    Layout::RebuildNow(*decalCategoryHolder);
    if (scrollRectBottom) scrollRectBottom->SetPosition(Axis::Horizontal, 0);
}

void SelectDecalSubViewManager::OnDecalTypeChange(DecalType type) {
    for (const auto& tab : decalToggleCategories) tab->SetSelected(tab->decalType == type);
    DestroyToggleButtons();
    for (const Ref<Decal_SO>& decal : All_Decals_SO::Instance()->decalTypeDict[type]) {
        const auto fill = [&](DecalSelectButton& tile) { tile.Init(decal); };
        decalButtonList.push_back(ElementBaseInstantiationHelper::InstantiateElementBaseOnPool(
            decalSelectButtonPrefab, fill, decalSelectButtonHolder.Get(), true));
    }
    // The layout comes before the scroll position, which has to refer to the size of the new grid.
    Layout::RebuildNow(*decalSelectButtonHolder);
    scrollRect->SetPosition(Axis::Vertical, 1);
    // The tile that had the focus may just have gone back to the pool.
    Focus::Renew();
}

void SelectDecalSubViewManager::DestroyToggleButtons() {
    for (const auto& tile : std::exchange(decalButtonList, {}))
        ElementBaseInstantiationHelper::DeSpawnElementBaseOnPool(tile, true);
}
