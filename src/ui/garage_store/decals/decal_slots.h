// The liveries of the active car: the stock look, those that come with it, the player's own, and room for more.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Button;
class CarDatabase_SO;
class CustomizationItem;
class Label;
class PriceUI;
class SpriteUIAddressedAtlas;
class Toggle;
class ToggleGroup;

class DecalSlotUI : public ElementBase {
public:
    enum class Kind { Stock, Custom, Fixed };

    static constexpr double kUnlockGold = 80;

    Ref<Label> slotText;
    Ref<PriceUI> priceUI;
    Ref<Toggle> toggle;
    Ref<SpriteUIAddressedAtlas> carImage;
    Ref<SceneObject> stockIconGO, lockSprite;
    Ref<Button> selectButton;  // lies over the toggle of an empty place

    Ref<CustomizationItem> DecalSlot;  // empty: a place that is not unlocked yet

    static Kind GetDecalSlotType(const Ref<CustomizationItem>& livery);

    void Init(const Ref<CustomizationItem>& livery, Handler<Ref<DecalSlotUI>> selected, const Ref<ToggleGroup>& group);
    void SetSlotName(std::string name);
    void SetSelected();  // without a sound
    bool OnUnlockSlotButtonClicked();  // pays; false: he cannot

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void SetTexts();
    void OnValueChanged(bool on);
    void OnSelectButtonClick();
    void UnlockSlot();
    void OnCustomizationItemCardEarned(Ref<CarDatabase_SO>, Ref<CustomizationItem> item);

    Handler<Ref<DecalSlotUI>> onSlotSelected;
    Subscriptions subscriptions{this};
};

// Choosing a livery that is owned makes it the saved one. While another one is edited and not paid for, the player is asked.
class DecalSlotUIManager : public ElementBase {
public:
    static constexpr int kOwnLiveries = 4;

    Ref<DecalSlotUI> decalSlotUIPrefab;
    Ref<Transform> liveryContainer, slotsContainer;  // of stock and fixed ones; of the player's own
    Ref<ToggleGroup> decalSlotToggleGroup;
    Ref<SceneObject> decalEditButton, lockButtonGO;

    static bool IsEditable(const Ref<CustomizationItem>& livery);
    bool SelectFirstEditableSlot();  // unless the chosen one is; false: there is none
    void OnLockButtonClicked();

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnSlotSelected(Ref<DecalSlotUI> row);
    void AskBeforeDropping(const Ref<DecalSlotUI>& next);
    void Mark(const Ref<DecalSlotUI>& row);

    List<Ref<DecalSlotUI>> decalSlotUIs;
    Ref<DecalSlotUI> selectedSlot;
};
