// The rewards that give a feature for good.
#pragma once

#include "foundation/currency/reward.h"

// A reward without cards.
class FeatureReward : public Reward_Base {
public:
    List<Ref<Object>> GetGuaranteedRewards() const override { return {}; }
    List<CardType> GetGuaranteedRewardTypes() const override { return {}; }
    bool CheckCarRewardIsExist(const Ref<CarDatabase_SO>&) const override { return false; }
    List<std::pair<Ref<Object>, bool>> GetPossibleCards() const override { return {}; }
};

// Their names are keys of texts.
class OneTimeReward : public FeatureReward {
public:
    virtual bool IsClaimedBefore() const = 0;  // the player has it: the store does not sell it again
    List<Ref<Object>> GiveReward(const AnalyticItemSource& source) override;
};

class NoAdsReward : public OneTimeReward {
public:
    bool IsClaimedBefore() const override;
    List<Ref<Object>> GiveReward(const AnalyticItemSource& source) override;
    std::string Name() const override { return "NoAdsLocalizeHere"; }
    ::RewardType RewardType() const override { return ::RewardType::NoAds; }
};

// Each one makes the tank larger.
class FuelCapacityReward : public OneTimeReward {
public:
    bool IsClaimedBefore() const override;  // with unlimited fuel it is of no use
    List<Ref<Object>> GiveReward(const AnalyticItemSource& source) override;
    std::string Name() const override { return "FuelCapacityLocalizeHere"; }
    ::RewardType RewardType() const override { return ::RewardType::FuelCapacity; }
};

class UnlimitedFuelReward : public OneTimeReward {
public:
    bool IsClaimedBefore() const override;
    List<Ref<Object>> GiveReward(const AnalyticItemSource& source) override;
    std::string Name() const override { return "UnlimitedFuelLocalizeHere"; }
    ::RewardType RewardType() const override { return ::RewardType::UnlimitedFuel; }
};

class UpgradeCooldownRemoveReward : public OneTimeReward {
public:
    bool IsClaimedBefore() const override;
    List<Ref<Object>> GiveReward(const AnalyticItemSource& source) override;
    std::string Name() const override { return "UpgradeCooldownRemoveLocalizeHere"; }
    ::RewardType RewardType() const override { return ::RewardType::UpgradeCooldownRemove; }
};

// For the current season.
class SeasonPassPremiumReward : public FeatureReward {
public:
    static constexpr int PlusPassLevelCount = 15;

    bool isPlus = false;  // so many levels come with it

    List<Ref<Object>> GiveReward(const AnalyticItemSource& source) override;
    std::string Name() const override { return "SeasonPassPremiumLocalizeHere"; }
    ::RewardType RewardType() const override { return ::RewardType::SeasonPassPremium; }
    std::string ToText() const override;
};
