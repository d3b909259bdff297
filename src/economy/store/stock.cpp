/*
 * Changes how many of a limited item are left: taking one or refilling goes through Changed, which
 * announces it and asks for a save, while SetToDefaultValues resets the fields silently.
 */
#include "economy/store/stock.h"

#include "economy/store/store_variables.h"
#include "foundation/events/common.h"

DESCRIBE(Stock_SO) {
    FIELD(stockCountVariable).Saved("c").AlwaysSaved();
    FIELD(defaultStockCount);
}
DESCRIBE(StockWithTime_SO) { FIELD(unbiasedTimerObject).Saved("ut").MayBeEmpty(); }

namespace {

void Changed(Stock_SO& stock) {
    Quenbrel::Common::EventManager::StockHasChanged(&stock);
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();  // which holds all stocks
}

}  // namespace

void Stock_SO::DecreaseStock() {
    --stockCountVariable;
    Changed(*this);
}

void Stock_SO::RefillStockToDefaultValue() {
    stockCountVariable = defaultStockCount;
    Changed(*this);
}

void Stock_SO::SetToDefaultValues() {
    SaveableDataAsset::SetToDefaultValues();
    stockCountVariable = defaultStockCount;
}

void StockWithTime_SO::SetToDefaultValues() {
    Stock_SO::SetToDefaultValues();
    // A stock back at its default has no refill to wait for.
    unbiasedTimerObject = nullptr;
}
