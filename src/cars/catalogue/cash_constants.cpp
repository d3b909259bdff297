/*
 * Works out what races pay and what cars, customization items and avatars cost, all from the
 * authored cash constants. A reward begins with the base reward or an odd job's pay, then takes
 * the stage's multiplier and, after a loss, the losing one. Prices multiply the base reward by a
 * table's share for the ratio and a factor for class or rarity. Both end in a rounding, and a
 * change of baseRaceCashReward moves these prices too.
 */
#include "cars/catalogue/cash_constants.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"

using Cash = CashConstants_SO;

DESCRIBE(MoneyGrinderStartEndMultipliers) {
    FIELD(start).Saved("s");
    FIELD(end).Saved("e");
}
DESCRIBE(RaceCategoryCashMultiplierData) {
    FIELD(UseMoneyGrinderCash).Saved("umg");
    FIELD(WinMultiplierCurve).Saved("wmc");
    FIELD(LoseMultiplier).Saved("lm");
}
DESCRIBE(CashConstants_SO) {
    FIELD(baseUpgradePrices);
    FIELD(tierPriceMultiplier);
    FIELD(stageMultiplier);
    FIELD(carDatabaseCashPrices);
    FIELD(carDatabaseGoldPrices);
    FIELD(customizationItemCashPrices);
    FIELD(customizationItemGoldPrices);
    FIELD(avatarAndFramesCashPrices);
    FIELD(avatarAndFramesGoldPrices);
    FIELD(baseRaceCashReward);
    FIELD(rewardedMultiplier);
    FIELD(moneyGrinderCashMultiplierByChapters);
    FIELD(classCashMultiplier);
    FIELD(raceCategoryCashMultipliers);
}

namespace {

constexpr int kRewardStep = 50;

// Ties go to the even multiple: with step 50, 125 is 2.5 steps and becomes 100, while 175 becomes
// 200. The step must not be 0, since the amount is divided by it.
float RoundedTo(int step, float amount) { return RoundHalfEven(amount / static_cast<float>(step)) * static_cast<float>(step); }

// The race list is that of class D whatever carClass is; carClass only enters the lookup of the
// reward.
float OddJobReward(CarClass carClass, int stage) {
    const auto oddJobs = AllRaceListHolders_SO::Instance()->GetCategory(CarClass::D, RaceCategory::FastBuck);
    return oddJobs->GetCashRewardValue(stage, carClass, true);
}

}  // namespace

// An endStage below 1 gives 0.
float RaceCategoryCashMultiplierData::GetMultiplierCumulative(int endStage) const {
    float sum = 0;
    for (int stage = 1; stage <= endStage; ++stage) sum += GetMultiplierAtStage(stage);
    return sum;
}

float Cash::GetRaceCategoryReward(const RaceCategoryCashMultiplierData& data, CarClass carClass, int stage, bool isWin) const {
    float reward = data.UseMoneyGrinderCash ? OddJobReward(carClass, stage) : baseRaceCashReward;
    reward *= data.GetMultiplierAtStage(stage);
    if (!isWin) reward *= data.LoseMultiplier;
    return RoundedTo(kRewardStep, reward);
}

float Cash::GetRaceCategoryReward(CarClass carClass, RaceCategory category, int stage, bool isWin) const {
    return GetRaceCategoryReward(raceCategoryCashMultipliers.At(category), carClass, stage, isWin);
}

float Cash::GetClassItemPrice(const ClassItemPriceData& table, CarClass carClass, PriceRatio ratio) const {
    const float share = table.GetRatio(carClass, static_cast<int>(ratio));
    return RoundedTo(table.roundToValue, baseRaceCashReward * share * GetCarClassCashMultiplier(carClass));
}

// The factor grows by powers: at a tierPriceMultiplier of 2, a rarity of value 3 has 8 times the
// factor of one of value 0.
float Cash::GetRarityItemPrice(const RarityItemPriceData& table, Rarity rarity, PriceRatio ratio) const {
    const float share = table.GetRatio(rarity, static_cast<int>(ratio));
    return RoundedTo(table.roundToValue, baseRaceCashReward * share * std::pow(tierPriceMultiplier, static_cast<float>(rarity)));
}

float Cash::GetCarPrice(CarClass carClass, PriceRatio ratio, bool inCash) const {
    return GetClassItemPrice(inCash ? carDatabaseCashPrices : carDatabaseGoldPrices, carClass, ratio);
}

float Cash::GetCustomizationItemPrice(CarClass carClass, PriceRatio ratio, bool inCash) const {
    return GetClassItemPrice(inCash ? customizationItemCashPrices : customizationItemGoldPrices, carClass, ratio);
}

float Cash::GetAvatarPrice(Rarity rarity, PriceRatio ratio, bool inCash) const {
    return GetRarityItemPrice(inCash ? avatarAndFramesCashPrices : avatarAndFramesGoldPrices, rarity, ratio);
}
