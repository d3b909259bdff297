#pragma once

#include "foundation/save/saveable.h"
#include "foundation/time/unbiased_timer.h"

// How many of an item the store still has for this player.
class Stock_SO : public SaveableDataAsset {
public:
    int stockCountVariable = 0;
    int defaultStockCount = 0;

    int StockCountVariable() const { return stockCountVariable; }
    bool HasStock() const { return stockCountVariable > 0; }
    void DecreaseStock();
    void RefillStockToDefaultValue();

    bool IsDefault() const override { return SaveableDataAsset::IsDefault() && stockCountVariable == defaultStockCount; }
    void SetToDefaultValues() override;
};

class StockWithTime_SO : public Stock_SO {
public:
    Ref<UnbiasedTimerObject> unbiasedTimerObject;  // until it is refilled
    void SetToDefaultValues() override;
};
