// What cars, their upgrades and looks cost, and what races pay.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/curve.h"
#include "foundation/currency/item_price_data.h"

enum class RaceCategory;

struct MoneyGrinderStartEndMultipliers {
    float start = 0, end = 0;
};

struct RaceCategoryCashMultiplierData {
    bool UseMoneyGrinderCash = false;  // it begins from what the first odd jobs pay, not from the base reward
    Curve WinMultiplierCurve;          // over the stage, from 1
    float LoseMultiplier = 0;

    float GetMultiplierAtStage(int stage) const { return WinMultiplierCurve.At(static_cast<float>(stage)); }
    float GetMultiplierCumulative(int endStage) const;  // of the stages 1 to endStage
};

class CashConstants_SO : public DataAsset {
public:
    List<float> baseUpgradePrices = List<float>(6);  // by CarUpgradeType
    float tierPriceMultiplier = 0;                   // for each class of an upgrade, each rarity of an avatar
    List<float> stageMultiplier;                     // of an upgrade's price, from stage 1
    ClassItemPriceData carDatabaseCashPrices, carDatabaseGoldPrices;
    ClassItemPriceData customizationItemCashPrices, customizationItemGoldPrices;
    RarityItemPriceData avatarAndFramesCashPrices, avatarAndFramesGoldPrices;
    float baseRaceCashReward = 0;  // also the base of all dynamic prices
    float rewardedMultiplier = 0;  // of a reward, after a video
    List<MoneyGrinderStartEndMultipliers> moneyGrinderCashMultiplierByChapters;
    List<float> classCashMultiplier;  // by CarClass
    OrderedMap<RaceCategory, RaceCategoryCashMultiplierData> raceCategoryCashMultipliers;

    void SetCustomizationItemCashPricesFromRemote(ClassItemPriceData prices) { customizationItemCashPrices = std::move(prices); }
    float GetCarClassCashMultiplier(CarClass carClass) const { return classCashMultiplier[static_cast<size_t>(carClass)]; }
    float GetRewardedPrice(float reward) const { return (rewardedMultiplier - 1) * reward; }  // what a video adds

    // Multiples of 50; stages count from 1.
    float GetRaceCategoryReward(const RaceCategoryCashMultiplierData& data, CarClass carClass, int stage, bool isWin) const;
    float GetRaceCategoryReward(CarClass carClass, RaceCategory category, int stage, bool isWin) const;

    float GetClassItemPrice(const ClassItemPriceData& table, CarClass carClass, PriceRatio ratio) const;
    float GetRarityItemPrice(const RarityItemPriceData& table, Rarity rarity, PriceRatio ratio) const;
    float GetCarPrice(CarClass carClass, PriceRatio ratio, bool inCash) const;
    float GetCustomizationItemPrice(CarClass carClass, PriceRatio ratio, bool inCash) const;
    float GetAvatarPrice(Rarity rarity, PriceRatio ratio, bool inCash) const;
};
