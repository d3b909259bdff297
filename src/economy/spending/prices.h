#pragma once

#include "engine/core/list.h"
#include "foundation/currency/currency.h"
#include "foundation/save/variables.h"

// For several units of a store item at once.
struct PriceWithCount {
    Ref<Currency> currency;  // empty: there is no such price
    int count = 0;
};

// A price that comes as data, and is whatever the data say. Nothing is taken for it.
class RaceCategoryTicketCurrency : public Currency {
public:
    double price = 0;
    std::string currencyCode;
    bool isCurrencyAvailable = false, canProcessInstant = false;

    ::CurrencyCategory CurrencyCategory() const override { return ::CurrencyCategory::RaceCategoryTicket; }
    double Price() const override { return price; }
    std::string CurrencyCode() const override { return currencyCode; }
    bool IsCurrencyAvailable() const override { return isCurrencyAvailable; }
    bool CanProcessInstant() const override { return canProcessInstant; }
};

// Paid by having unlocked an event.
class RaceEventCurrency : public SelfControlledCurrency {
public:
    Ref<BoolVariable> isRaceEventUnlockedVariable;

    double Price() const override { return 0; }
    std::string CurrencyCode() const override { return "Event"; }
    std::string PriceWithCurrencyCode() const override { return CurrencyCode(); }
    bool IsCurrencyAvailable() const override { return isRaceEventUnlockedVariable->Value; }
    bool CanProcessInstant() const override { return true; }
    void OnBuyAction() override {}
};

class CurrencyHelper {
public:
    static std::string GetString(const List<Ref<Currency>>& price);  // a line for each entry
};
