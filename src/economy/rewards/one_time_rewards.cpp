#include "economy/rewards/one_time_rewards.h"

#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(NoAdsReward) {}
DESCRIBE(FuelCapacityReward) {}
DESCRIBE(UnlimitedFuelReward) {}
DESCRIBE(UpgradeCooldownRemoveReward) {}
DESCRIBE(SeasonPassPremiumReward) { FIELD(isPlus).Saved("p"); }
[[maybe_unused]] static const Kinds& featureRewardKinds = Kinds::Of<Reward_Base>()
                                                              .Add<SeasonPassPremiumReward>({2})
                                                              .Add<NoAdsReward>({3})
                                                              .Add<FuelCapacityReward>({4})
                                                              .Add<UnlimitedFuelReward>({5})
                                                              .Add<UpgradeCooldownRemoveReward>({6});

// Each asks for its save before it tells anybody: a listener that fails must not cost the player what he got.

List<Ref<Object>> OneTimeReward::GiveReward(const AnalyticItemSource&) {
    Quenbrel::StoreSystem::EventManager::OneTimeRewardBought(this);
    return {};
}

bool NoAdsReward::IsClaimedBefore() const { return StoreVariables_SO::Instance()->isNoAdsBought->Value; }

List<Ref<Object>> NoAdsReward::GiveReward(const AnalyticItemSource& source) {
    StoreVariables_SO::Instance()->isNoAdsBought->Value = true;
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    OneTimeReward::GiveReward(source);
    Quenbrel::StoreSystem::EventManager::NoAdsBought(true);
    return {};
}

bool FuelCapacityReward::IsClaimedBefore() const { return LocalCurrencyManager_SO::Instance()->IsUnlimitedFuelBought(); }

List<Ref<Object>> FuelCapacityReward::GiveReward(const AnalyticItemSource& source) {
    ++LocalCurrencyManager_SO::Instance()->ExtraFuelCapacityCount;
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    Quenbrel::Common::EventManager::FuelCapacityBought(source);
    return {};
}

bool UnlimitedFuelReward::IsClaimedBefore() const { return LocalCurrencyManager_SO::Instance()->IsUnlimitedFuelBought(); }

List<Ref<Object>> UnlimitedFuelReward::GiveReward(const AnalyticItemSource& source) {
    LocalCurrencyManager_SO::Instance()->SetIsUnlimitedFuelBought(true);
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    OneTimeReward::GiveReward(source);
    Quenbrel::Common::EventManager::UnlimitedFuelBought(source);
    return {};
}

bool UpgradeCooldownRemoveReward::IsClaimedBefore() const {
    return GlobalVariablesHolder_SO::Instance()->isUpgradeCooldownRemoveBought->Value;
}

List<Ref<Object>> UpgradeCooldownRemoveReward::GiveReward(const AnalyticItemSource& source) {
    GlobalVariablesHolder_SO::Instance()->isUpgradeCooldownRemoveBought->Value = true;
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    OneTimeReward::GiveReward(source);
    Quenbrel::CarSystem::EventManager::UpgradeCooldownRemoveBought();
    return {};
}

List<Ref<Object>> SeasonPassPremiumReward::GiveReward(const AnalyticItemSource&) {
    SeasonPassLevelData& progress = *StoreVariables_SO::Instance()->SeasonPassLevelData;
    const int level = progress.currentLevel->Value;
    if (isPlus) progress.currentLevel->Value = std::min(level + PlusPassLevelCount, progress.MaxLevel());
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    progress.SetPremiumState(isPlus ? SeasonPassPremiumState::ElitePlusPass : SeasonPassPremiumState::ElitePass);
    if (isPlus) Quenbrel::StoreSystem::EventManager::SeasonPassLevelUp();
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogSeasonPassBought(progress.premiumState, level);
    return {};
}

std::string SeasonPassPremiumReward::ToText() const { return Format("{0}:[IsPlus:{1}]", Reward_Base::ToText(), isPlus); }
