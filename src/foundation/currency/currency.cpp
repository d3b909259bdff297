/*
 * Builds prices from short words or saved data, and turns them into text. Local currencies take
 * balance and unlimited state from LocalCurrencyManager_SO, so the same price object can answer
 * differently as the player's holdings change. Video prices listen to a global event instead, and
 * free ones need neither. The descriptions at the top tie each saved form to its class.
 */
#include "foundation/currency/currency.h"

#include <sstream>

#include "engine/members/describe.h"
#include "engine/text/format.h"
#include "foundation/currency/item_price_data.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/string_helper.h"

DESCRIBE(Currency) { Property("CurrencyCategory", &Currency::CurrencyCategory).Saved("l").AlwaysSaved(); }
DESCRIBE(LocalCurrencyBase) {
    Property("LocalCurrencyType", &LocalCurrencyBase::LocalCurrencyType).Saved("l2").AlwaysSaved();
    FIELD(price).Saved("pr");
}
DESCRIBE(CashCurrency) {}
DESCRIBE(GoldCurrency) {}
DESCRIBE(TicketCurrency) {}
DESCRIBE(FuelCurrency) {}
DESCRIBE(FollowerCurrency) {}
DESCRIBE(SubscriberCurrency) {}
DESCRIBE(RewardedVideoCurrency) {}
DESCRIBE(FreeCurrency) {}
// The saved numbers l and l2 together pick the class to create: {0, 1} becomes GoldCurrency, while
// {1} alone becomes RewardedVideoCurrency, which has no l2. Existing saves hold these pairs, so
// changing one would make old data load as another currency.
[[maybe_unused]] static const Kinds& kinds = Kinds::Of<Currency>()
                                                 .By({"l", "l2"})
                                                 .Add<CashCurrency>({0, 0})
                                                 .Add<GoldCurrency>({0, 1})
                                                 .Add<TicketCurrency>({0, 2})
                                                 .Add<FuelCurrency>({0, 3})
                                                 .Add<FollowerCurrency>({0, 4})
                                                 .Add<SubscriberCurrency>({0, 5})
                                                 .Add<RewardedVideoCurrency>({1});

// Describes the members once for both kinds of price data, which take them in through Base below.
// The calls need this-> because the base class depends on T.
template <class T>
struct DescriptionOf<ItemPriceDataBase<T>> : Description<ItemPriceDataBase<T>> {
    void Members() override {
        this->Field("roundToValue", &ItemPriceDataBase<T>::roundToValue).Saved("rv");
        this->Field("priceRatios", &ItemPriceDataBase<T>::priceRatios).Saved("pr").ReplaceOnRead();
        this->Field("classRatios", &ItemPriceDataBase<T>::classRatios).Saved("cr").ReplaceOnRead();
    }
};
DESCRIBE(ClassItemPriceData) { Base<ItemPriceDataBase<CarClass>>(); }
DESCRIBE(RarityItemPriceData) { Base<ItemPriceDataBase<Rarity>>(); }

Ref<Currency> Currency::FromWords(std::string_view words) {
    if (words == "free") return New<FreeCurrency>();
    if (words == "video") return New<RewardedVideoCurrency>();
    double amount = 0;
    std::string unit;
    // Reads a number, then a word: "30 gold" gives amount 30 and unit "gold". A missing number, a
    // missing unit or an unknown one falls through to the throw. Followers and subscribers have no
    // word here.
    if (std::istringstream{std::string(words)} >> amount >> unit) {
        if (unit == "cash") return New<CashCurrency>(amount);
        if (unit == "gold") return New<GoldCurrency>(amount);
        if (unit == "fuel") return New<FuelCurrency>(amount);
        if (unit == "tickets") return New<TicketCurrency>(amount);
    }
    throw std::invalid_argument(Format("\"{0}\" is no price", words));
}

std::string Currency::PriceWithCurrencyCode() const {
    return CurrencyCode() + " " + CurrencyStringConverter::ToCurrency(Price());
}
std::string Currency::ToText() const {
    return Format("[Currency]:[Category:{0}]:[Price:{1}]:[Code:{2}]", CurrencyCategory(), Price(), CurrencyCode());
}

Ref<LocalCurrencyBase> LocalCurrencyBase::Clone() const { return CloneObject(*this).As<LocalCurrencyBase>(); }
std::string LocalCurrencyBase::CurrencyCode() const {
    // The enum's number is the index into CurrencyIcons, unchecked, so a new currency type needs
    // its icon at the same position in that table.
    return CurrencyStringConverter::CurrencyIcons[static_cast<size_t>(LocalCurrencyType())];
}
bool LocalCurrencyBase::IsCurrencyAvailable() const {
    // Unlimited is asked first, so an empty balance doesn't matter then. Otherwise the balance
    // must be at least the price; an equal amount is enough.
    return IsUnlimited() || LocalCurrencyManager_SO::Instance()->IsCurrencyEnoughToSpend(LocalCurrencyType(), price);
}

std::string CountedCurrency::PriceWithCurrencyCode() const {
    // Five tickets give "x5" and the icon; an unlimited currency gives a single space. The :: is
    // needed because the member ToText would hide the free function.
    return IsUnlimited() ? " " : "x" + ::ToText(Price()) + CurrencyCode();
}
bool TicketCurrency::isUnlimitedTicketBought() { return LocalCurrencyManager_SO::Instance()->IsUnlimitedTicketBought()->Value; }
bool FuelCurrency::isUnlimitedFuelBought() { return LocalCurrencyManager_SO::Instance()->IsUnlimitedFuelBought(); }
bool FuelCurrency::isAnyTypeUnlimitedFuelActive() {
    // A finished or absent timer counts as not active. Through IsUnlimited this result makes Price
    // 0 and the fuel available, whatever the balance.
    return isUnlimitedFuelBought() || UnbiasedTimerObjectNullCheckHelper::NotNullAndNotCompleted(
                                          LocalCurrencyManager_SO::Instance()->TimeLimitedUnlimitedFuelTimer);
}

std::string RewardedVideoCurrency::CurrencyCode() const { return LocalizationHelper::GetTranslation("GAMEOVER/WATCH AD"); }
void RewardedVideoCurrency::RegisterCallback(Handler<> callback) {
    // The event is global and this object keeps no record of the handler, so whoever registers
    // must pass it to UnRegisterCallback before what it refers to goes away.
    Quenbrel::Common::EventManager::OnRewardedVideoStateChanged += std::move(callback);
}
void RewardedVideoCurrency::UnRegisterCallback(const Handler<>& callback) {
    Quenbrel::Common::EventManager::OnRewardedVideoStateChanged -= callback;
}
std::string FreeCurrency::CurrencyCode() const { return LocalizationHelper::GetTranslation("FREE"); }

std::string CurrencyStringConverter::ToCurrency(double value) { return StringHelper::Score(value); }
std::string CurrencyStringConverter::ToCurrencyWithIcon(double value, int currency) {
    // Here the number comes from the caller, so at() checks it: outside 0 to 5, negative ones
    // included, it throws std::out_of_range.
    return CurrencyIcons.at(static_cast<size_t>(currency)) + ToCurrency(value);
}
