#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class Card;
class CardPack;
class Currency;
class PackContent_Base;
class Reward_Base;

// What things are worth, all on one scale, so that they can be compared. A pack is worth what it gives on average. What has no
// rate is worth 0, and so is everything before the rates are known.
class ActualPriceCalculator {
public:
    static void InitActualPricesByLocalCurrency();  // from the store's first cash item and its first gold item

    static double CalculateRewardsActualPrice(const List<Ref<Reward_Base>>& rewards);
    static double CalculateRewardActualPrice(const Ref<Reward_Base>& reward);
    static double CalculatePackRewardPrice(const Ref<CardPack>& pack);
    static double CalculatePackContentPrice(const Ref<PackContent_Base>& slot);
    static double CalculateCardRewardPrice(const Ref<Card>& card);
    static double CalculateCurrencyPrice(const Ref<Currency>& price);
};
