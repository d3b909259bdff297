/*
 * Puts a price on rewards by breaking them down: a list into rewards, a pack into slots, a slot
 * into cards weighted by their chances, and a card into an amount of some local currency. Each
 * path ends at the shared table of rates, which InitActualPricesByLocalCurrency has to fill first.
 * The table is replaced as a whole, so calling it again takes up new store prices.
 */
#include "economy/rewards/actual_price_calculator.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/upgrades/performance_parts.h"
#include "economy/cards/card_pack.h"
#include "economy/rewards/card_rewards.h"
#include "economy/store/store_item.h"
#include "economy/store/store_variables.h"

namespace {

// Gold, by class from D to S, and by rarity.
constexpr std::array<std::array<double, 4>, 5> kPerformancePartPrices{{{32.4, 56.7, 89.1, 137.7},
                                                                       {45.34, 79.35, 124.69, 192.71},
                                                                       {63.47, 111.08, 174.55, 269.75},
                                                                       {88.89, 155.55, 244.44, 377.76},
                                                                       {23.14, 40.5, 63.64, 98.36}}};

[[clang::no_destroy]] OrderedMap<LocalCurrencyType, double> localCurrencyPrices;

// Looks up without adding an entry, and a currency that is not in the table counts as 0.
double RateOf(LocalCurrencyType type) {
    const double* rate = localCurrencyPrices.Find(type);
    return rate ? *rate : 0;
}

// The price of a single unit: an item listed at 5 that gives 100 gold makes 0.05. The category
// needs at least one item, and its first amount must not be 0.
double RateOfFirstItem(StoreCategory category) {
    const auto& item = StoreVariables_SO::Instance()->storeCategories.At(category)[0];
    return item->listedPrice / item->FirstAmount();
}

}  // namespace

void ActualPriceCalculator::InitActualPricesByLocalCurrency() {
    using enum LocalCurrencyType;
    const double gold = RateOfFirstItem(StoreCategory::GOLD);
    // Fuel and tickets follow gold: at 0.05 for a gold, a fuel is worth 0.5 and a ticket 2.
    localCurrencyPrices = {{CASH, RateOfFirstItem(StoreCategory::CASH)}, {GOLD, gold}, {FUEL, gold * 10}, {TICKET, gold * 40}};
}

double ActualPriceCalculator::CalculateRewardsActualPrice(const List<Ref<Reward_Base>>& rewards) {
    double sum = 0;
    for (const auto& reward : rewards) sum += CalculateRewardActualPrice(reward);
    return sum;
}

double ActualPriceCalculator::CalculateRewardActualPrice(const Ref<Reward_Base>& reward) {
    if (const auto pack = reward.As<CardPackReward>()) return CalculatePackRewardPrice(pack->cardPack);
    if (const auto single = reward.As<CardReward>()) return CalculateCardRewardPrice(single->card);
    return 0;
}

double ActualPriceCalculator::CalculatePackRewardPrice(const Ref<CardPack>& pack) {
    double sum = 0;
    for (const auto& slot : pack->packContents) sum += CalculatePackContentPrice(slot);
    return sum;
}

double ActualPriceCalculator::CalculatePackContentPrice(const Ref<PackContent_Base>& slot) {
    if (!slot) return 0;
    double expected = 0;
    // A card worth 8 with a share of 0.25 and one worth 4 with 0.75 give 2 + 3 = 5.
    for (const auto& [card, share] : slot->Chances()) expected += CalculateCardRewardPrice(card) * share;
    return expected;
}

double ActualPriceCalculator::CalculateCardRewardPrice(const Ref<Card>& card) {
    if (const auto car = card.As<CarCard>()) {
        const List<int>& cardCounts = car->cardObject->carModelSO->cardCounts;
        // The car's price is spread over the first of its card counts: a car worth 20 with a count
        // of 10 gives 2. An empty list or a count below 1 divides by 1.
        return CalculateCurrencyPrice(car->cardObject->currency) / (cardCounts.empty() ? 1 : std::max(cardCounts[0], 1));
    }
    if (const auto partCard = card.As<PerformancePartCard>()) {
        const PerformancePart& part = *partCard->cardObject;
        // The enum values serve as indexes, so a new class or rarity needs its place in the table;
        // at() checks the bounds.
        const double gold = kPerformancePartPrices.at(static_cast<size_t>(part.carClass)).at(static_cast<size_t>(part.rarity));
        // The table is in gold, hence the gold rate: two cards of 32.4 gold at 0.05 are worth
        // 3.24.
        return RateOf(LocalCurrencyType::GOLD) * gold * card->Count();
    }
    if (const auto money = card.As<LocalCurrencyCard>())
        return RateOf(money->localCurrencyType) * card->Count() * money->CardObject();
    return 0;
}

// Only local currencies have a rate; a price of another kind comes out as 0.
double ActualPriceCalculator::CalculateCurrencyPrice(const Ref<Currency>& price) {
    const auto local = price.As<LocalCurrencyBase>();
    return local ? RateOf(local->LocalCurrencyType()) * local->Price() : 0;
}
