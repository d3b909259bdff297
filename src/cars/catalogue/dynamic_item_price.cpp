/*
 * Turns a price rule into a currency object, with one helper for cars, customization items and
 * avatars. Each GetCurrency hands it the CashConstants_SO method for its kind of item, and the
 * class or rarity as the key.
 */
#include "cars/catalogue/dynamic_item_price.h"

#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/catalogue/cash_constants.h"
#include "foundation/currency/currency.h"

DESCRIBE_ENUM(DynamicPriceType, Cash, Gold, Custom);
DESCRIBE(DynamicItemPrice) {
    FIELD(dynamicPriceType);
    FIELD(priceRatio);
    FIELD(customPrice).MayBeEmpty();
}

namespace {

template <class Key>
Ref<Currency> PriceBy(float (CashConstants_SO::*amount)(Key, PriceRatio, bool) const, const DynamicItemPrice& rule, Key key) {
    // Called only in the Cash and Gold cases, so a custom price does not need the constants
    // holder.
    const auto amountIn = [&](bool cash) {
        return std::invoke(amount, *CarSystemConstantsHolder_SO::Instance()->cashConstants, key, rule.priceRatio, cash);
    };
    switch (rule.dynamicPriceType) {
        case DynamicPriceType::Cash: return New<CashCurrency>(amountIn(true));
        case DynamicPriceType::Gold: return New<GoldCurrency>(amountIn(false));
        case DynamicPriceType::Custom: return rule.customPrice;
    }
    // Reached when the stored type is none of the three enumerators.
    throw std::out_of_range("dynamicPriceType");
}

}  // namespace

Ref<Currency> CarDynamicItemPrice::GetCurrency(CarClass carClass) const {
    return PriceBy(&CashConstants_SO::GetCarPrice, *this, carClass);
}

Ref<Currency> CustomizationItemDynamicItemPrice::GetCurrency(CarClass carClass) const {
    return PriceBy(&CashConstants_SO::GetCustomizationItemPrice, *this, carClass);
}

Ref<Currency> AvatarDynamicItemPrice::GetCurrency(Rarity rarity) const {
    return PriceBy(&CashConstants_SO::GetAvatarPrice, *this, rarity);
}
