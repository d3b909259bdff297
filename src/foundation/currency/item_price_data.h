#pragma once

#include "engine/core/list.h"
#include "foundation/types/cars.h"
#include "foundation/types/economy.h"

// What the prices of items are made of: a share for the kind of item, and one for how dear it is meant to be.
template <class T>
struct ItemPriceDataBase {
    int roundToValue = 0;     // prices are multiples of it
    List<float> priceRatios;  // by PriceRatio
    List<float> classRatios;  // by T

    int RoundToValue() const { return roundToValue; }
    float GetRatio(T value, int priceRatio) const {
        return classRatios[static_cast<size_t>(value)] * priceRatios[static_cast<size_t>(priceRatio)];
    }
};
struct ClassItemPriceData : ItemPriceDataBase<CarClass> {};
struct RarityItemPriceData : ItemPriceDataBase<Rarity> {};
