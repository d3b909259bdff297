// An item of the store as a card. Each extension shows one more thing about it.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/economy.h"
#include "ui/framework/core/element_base.h"

class Button;
class Graphic;
class IStoreItem;
class Label;
class LocalCurrencyCard;
class LocalizedText;
class SpriteUIAddressedAtlas;
class StoreItemBuyButton;
class StoreItemMultipleBuyButton;
class StoreItemUI;

class StoreItemExtendedUI : public ElementBase {
public:
    virtual void Init(const Ref<IStoreItem>& item, StoreItemUI& card) = 0;
};

class StoreItemUI : public ElementBaseUpdate {
public:
    List<Ref<ElementBase>> extraElementBases;  // are enabled and disabled with it
    List<Ref<StoreItemExtendedUI>> extendedUIs;  // left empty: all that it has on it and below it
    Ref<StoreItemBuyButton> storeItemBuyButton;
    Ref<StoreItemMultipleBuyButton> storeItemMultipleBuyButton;  // may be empty
    List<Ref<ElementBaseUpdate>> uiUpdateElements;
    Ref<IStoreItem> storeItem;

    void Init(const Ref<IStoreItem>& item, int index);  // once; its place in its list, from 1
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDestroyInit() override;
    void UpdateInit(float deltaTime) override;

private:
    List<Ref<ElementBase>> Parts() const;
};

// With the picture that the item names.
class MiscStoreItemUI : public StoreItemUI {
public:
    Ref<SpriteUIAddressedAtlas> image;  // may be empty

    void OnEnableInit() override;
    void OnDisableInit() override;
};

// So much of a currency. Without a picture of its own it has the one for that amount.
class LocalCurrencyStoreItemUI : public MiscStoreItemUI {
public:
    bool useCurrencyIcon = false;
    Ref<Label> amountText;
    List<Ref<Graphic>> bodyImages;  // take the currency's colour, if it has one
    OrderedMap<LocalCurrencyType, Color> bodyColors;

    void FirstInit() override;
    void OnEnableInit() override;

private:
    Ref<LocalCurrencyCard> localCurrencyCard;
};

// Hides for an item without one.
class BadgeStoreItemUI : public StoreItemExtendedUI {
public:
    static constexpr const char *MostPopularTerm = "STORE/MOST POPULAR", *BestValueTerm = "STORE/BEST VALUE";

    Ref<LocalizedText> label;

    void Init(const Ref<IStoreItem>& item, StoreItemUI&) override;
};

class HeaderTextStoreItemUI : public StoreItemExtendedUI {
public:
    Ref<Label> headerText;

    void Init(const Ref<IStoreItem>& item, StoreItemUI&) override { shown = item; }
    void OnEnableInit() override;  // the language may have changed since

private:
    Ref<IStoreItem> shown;
};

class InfoTextStoreItemUI : public StoreItemExtendedUI {
public:
    Ref<Label> infoText;

    void Init(const Ref<IStoreItem>& item, StoreItemUI&) override { shown = item; }
    void OnEnableInit() override;  // the language may have changed since

private:
    Ref<IStoreItem> shown;
};

// The mark that takes the place of the buy button when the player has the item, or all that there was of it.
class DisableInteractableIfOneTimeItemBoughtBeforeExtendedUI : public StoreItemExtendedUI {
public:
    Ref<Button> _button;
    Ref<SceneObject> buyGO;

    void Init(const Ref<IStoreItem>& item, StoreItemUI&) override { _storeItem = item; }
    void OnEnableInit() override;
    void OnDisableInit() override;
    virtual bool HasBought() const;
    void UpdateInteractable();

private:
    Ref<IStoreItem> _storeItem;
    Subscriptions subscriptions{this};
};
