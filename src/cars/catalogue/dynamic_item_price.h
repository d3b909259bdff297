// Prices that follow the cash constants, by an item's class or rarity.
#pragma once

#include "engine/core/object.h"
#include "foundation/types/cars.h"
#include "foundation/types/economy.h"

class Currency;

enum class DynamicPriceType { Cash, Gold, Custom };

struct DynamicItemPrice {
    DynamicPriceType dynamicPriceType = DynamicPriceType::Cash;
    PriceRatio priceRatio = PriceRatio::Normal;
    Ref<Currency> customPrice;  // of the type Custom; none: it is not for sale

    void SetDefault() { dynamicPriceType = DynamicPriceType::Cash, priceRatio = PriceRatio::Normal; }
};

struct CarDynamicItemPrice : DynamicItemPrice {
    Ref<Currency> GetCurrency(CarClass carClass) const;
};
struct CustomizationItemDynamicItemPrice : DynamicItemPrice {
    Ref<Currency> GetCurrency(CarClass carClass) const;
};
struct AvatarDynamicItemPrice : DynamicItemPrice {
    Ref<Currency> GetCurrency(Rarity rarity) const;
};
