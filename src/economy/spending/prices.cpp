/*
 * Describes the fields of the price types, makes the ticket price known as a kind of Currency and
 * writes a price out as text.
 */
#include "economy/spending/prices.h"

DESCRIBE(PriceWithCount) {
    FIELD(currency).MayBeEmpty();
    FIELD(count);
}
DESCRIBE(RaceCategoryTicketCurrency) {
    FIELD(price).Saved("Price");
    FIELD(currencyCode).Saved("CurrencyCode");
    FIELD(isCurrencyAvailable).Saved("IsCurrencyAvailable");
    FIELD(canProcessInstant).Saved("CanProcessInstant");
}
DESCRIBE(RaceEventCurrency) { FIELD(isRaceEventUnlockedVariable); }
// Nothing reads the variable; its initializer is there to register the kind at program start.
[[maybe_unused]] static const Kinds& ticketPriceKind = Kinds::Of<Currency>().Add<RaceCategoryTicketCurrency>({4});

std::string CurrencyHelper::GetString(const List<Ref<Currency>>& price) {
    std::string lines;
    for (const auto& entry : price) lines += entry->PriceWithCurrencyCode() + "\n";
    return lines;
}
