// What is earned, spent and offered. The numbers stand in saves and content; the names of analytics items are sent as text.
#pragma once

#include "engine/standard.h"

enum class LocalCurrencyType { CASH, GOLD, TICKET, FUEL, FOLLOWER, SUBSCRIBER };
// The number 2 is not in use.
enum class CurrencyCategory { LocalCurrency = 0, AdCurrency = 1, SelfControlled = 3, RaceCategoryTicket = 4 };
// The numbers do not rise with the price: Normal is 0, below VeryCheap with 1, so values cannot be
// compared by size to find the dearer one.
enum class PriceRatio { Undefined = -1, Normal = 0, VeryCheap = 1, Cheap = 2, Expensive = 3, VeryExpensive = 4 };

// Numbers are written out because 9 is left free; counting on from UnlimitedTicket would shift
// TimeLimitedUnlimitedFuel and all after it.
enum class RewardType {
    CardReward = 0,
    PackReward = 1,
    SeasonPassPremium = 2,
    NoAds = 3,
    FuelCapacity = 4,
    UnlimitedFuel = 5,
    UpgradeCooldownRemove = 6,
    UltimateRemoveAds = 7,
    UnlimitedTicket = 8,
    TimeLimitedUnlimitedFuel = 10,
    VipUser = 11,
    ChangeUsername = 12,
    ChangePlateText = 13,
    ExtraCashBonus = 14,
    CustomBodyColor = 15,
    UnlockAllDecalSlots = 16
};
enum class SeasonPassPremiumState : uint8_t { None, ElitePass, ElitePlusPass };
enum class AdType { Rewarded, Interstitial, Banner };
enum class RewardedType { CHANGE_THIS };

enum class AnalyticItemType {
    car_upgrade,
    customization,
    race_start,
    race_end,
    car_buy,
    season_pass,
    ticket,
    store_item,
    offer,
    avatar_part,
    other
};
// Numbers differ from those of AnalyticItemType even where names agree: race_start is 7 here and 2
// there.
enum class AnalyticItemSourceCategory {
    timer,
    editor,
    tutorial,
    race_end,
    daily_rewards,
    season_pass,
    car_store,
    race_start,
    store_item,
    offer,
    ads,
    daily_goals,
    direct_buy,
    social_link,
    remote_earned_item,
    other
};
