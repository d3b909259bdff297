// The packs of the store that would cover what the player lacks.
#pragma once

#include "foundation/types/economy.h"
#include "ui/framework/buttons/spend_currency_button.h"

class IStoreItem;
class SpriteUIAddressedAtlas;

// One pack; a click buys it.
class CurrencyPackButton : public SpendCurrencyButton {
public:
    Ref<Label> amountText;
    Ref<SpriteUIAddressedAtlas> picture;
    OrderedMap<LocalCurrencyType, Color> currencyColors;  // of the picture

    void Init(Ref<IStoreItem> sold);
    void OnSpendSuccess() override;
    List<Ref<Currency>> GetCurrencies() override;
    AnalyticItemRecord GetSourceName() override;

private:
    Ref<IStoreItem> item;
};

class BetterLocalCurrencyStoreItemLister : public ElementBase {
public:
    Ref<Transform> spawnTransform;
    Ref<CurrencyPackButton> cardTemplate;
    List<Ref<IStoreItem>> storeItems;  // the smallest first

    void Init(LocalCurrencyType type, double amount, int limit);  // before it is first enabled
    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    List<Ref<CurrencyPackButton>> storeItemUIs;
};
