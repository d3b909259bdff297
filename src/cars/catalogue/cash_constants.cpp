#include "cars/catalogue/cash_constants.h"

#include "content/all_race_list_holders.h"

using Cash = CashConstants_SO;

DESCRIBE(MoneyGrinderStartEndMultipliers) {
    Field("start", &MoneyGrinderStartEndMultipliers::start).Saved("s");
    Field("end", &MoneyGrinderStartEndMultipliers::end).Saved("e");
}
DESCRIBE(RaceCategoryCashMultiplierData) {
    Field("UseMoneyGrinderCash", &RaceCategoryCashMultiplierData::UseMoneyGrinderCash).Saved("umg");
    Field("WinMultiplierCurve", &RaceCategoryCashMultiplierData::WinMultiplierCurve).Saved("wmc");
    Field("LoseMultiplier", &RaceCategoryCashMultiplierData::LoseMultiplier).Saved("lm");
}
DESCRIBE(CashConstants_SO) {
    Field("baseUpgradePrices", &Cash::baseUpgradePrices);
    Field("tierPriceMultiplier", &Cash::tierPriceMultiplier);
    Field("stageMultiplier", &Cash::stageMultiplier);
    Field("carDatabaseCashPrices", &Cash::carDatabaseCashPrices);
    Field("carDatabaseGoldPrices", &Cash::carDatabaseGoldPrices);
    Field("customizationItemCashPrices", &Cash::customizationItemCashPrices);
    Field("customizationItemGoldPrices", &Cash::customizationItemGoldPrices);
    Field("avatarAndFramesCashPrices", &Cash::avatarAndFramesCashPrices);
    Field("avatarAndFramesGoldPrices", &Cash::avatarAndFramesGoldPrices);
    Field("baseRaceCashReward", &Cash::baseRaceCashReward);
    Field("rewardedMultiplier", &Cash::rewardedMultiplier);
    Field("moneyGrinderCashMultiplierByChapters", &Cash::moneyGrinderCashMultiplierByChapters);
    Field("classCashMultiplier", &Cash::classCashMultiplier);
    Field("raceCategoryCashMultipliers", &Cash::raceCategoryCashMultipliers);
}

namespace {

constexpr int kRewardStep = 50;

float RoundedTo(int step, float amount) { return RoundHalfEven(amount / static_cast<float>(step)) * static_cast<float>(step); }

float OddJobReward(CarClass carClass, int stage) {
    return 0;  // ODDJOB
}

}  // namespace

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
