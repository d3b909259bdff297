// The layers of the livery that is edited, the topmost first.
#pragma once

#include "engine/ui/pointer_event.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/button_base.h"

class CanvasGroup;
class DecalData;
class DecalSlotCustomizationItemProperties;
class Decal_SO;
class Label;
class ManageDecalSubViewManager;
class PriceUI;
class SpriteUIAddressedAtlas;

class DecalListItem : public Button_Base {
public:
    using Notice = Handler<Ref<DecalListItem>>;

    Ref<SpriteUIAddressedAtlas> spriteUIAddressedAtlas;
    Ref<SceneObject> selectedImage;

    Ref<DecalData> decalData;

    void Init(const Ref<DecalData>& decal, Notice remove, Notice select);
    void SetSelectedImage(bool on) { selectedImage->SetActive(on); }
    void OnDeleteButtonClicked() { RemoveCartItem(this); }
    void OnClick() override;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnDecalDecalSOChanged(Ref<DecalData> changed);

    Notice RemoveCartItem, OnSelected;
    Subscriptions subscriptions{this};
};

// On a row: dragged over another one, it takes that one's place.
class DecalListItemDragDropController : public Component, public DragHandler {
public:
    void OnDrag(PointerEvent& event) override;
};

class DecalListManager : public ElementBase {
public:
    Ref<ManageDecalSubViewManager> decalSubViewManager;
    Ref<DecalListItem> decalListItemToInstantiate;
    Ref<Transform> cartItemParentTransform;
    Ref<CanvasGroup> canvasGroup;
    Ref<Label> totalDecalAmountText, buyButtonText;
    Ref<PriceUI> priceUI;

    Ref<DecalListItem> SelectedDecalListItem;
    Ref<DecalListItem> LastSelectedDecalListItem;  // it stays when none is selected
    Event<> OnDecalListSizeChanged;

    void SetSlot(const Ref<DecalSlotCustomizationItemProperties>& livery);
    void AddDecalToList(const Ref<DecalData>& decal);  // that the livery has just got
    void RemoveDecalFromList(Ref<DecalListItem> row);
    void SetSelectedDecalListItem(Ref<DecalListItem> row);  // the camera goes to its decal; empty: none
    void SelectPreviousDecal();                             // the one that was added last
    void EndSelection();                                    // of a decal that is gone: the flow hears of it
    Ref<DecalData> SelectedDecal() const { return SelectedDecalListItem ? SelectedDecalListItem->decalData : nullptr; }

    List<Ref<Decal_SO>> GetNotPurchasedDecals() const;  // each once
    double UnboughtPrice() const;                       // cash
    void ShowTotals();
    void Show(bool wanted);  // without rows it stays hidden

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void AddRow(const Ref<DecalData>& decal);
    void ClearList();
    void OnRowsChanged();
    void OnUpdateDecalListOrder();

    List<Ref<DecalListItem>> decalItemList;  // the newest first
    Ref<DecalSlotCustomizationItemProperties> slotData;
    bool showRequested = true;
    Subscriptions subscriptions{this};
};

// Tells the car how much of its livery must be painted anew after what the editor did.
class DecalDirtyManager : public ElementBase {
public:
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnUpdateDecalListOrder();
    void OnSelectedDecalDirtied();
    void OnSelectedDecalChanged(Ref<DecalData> decal);

    Subscriptions subscriptions{this};
};
