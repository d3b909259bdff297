#include "challenges/game/reward_granters.h"

#include "challenges/definitions/vocabulary.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/store_variables.h"
#include "engine/text/format.h"
#include "foundation/currency/local_currency_manager.h"

namespace {

LocalCurrencyType CurrencyNamed(const std::string& assetId) {
    if (assetId == "CASH" || assetId == "0") return LocalCurrencyType::CASH;
    if (assetId == "GOLD" || assetId == "1") return LocalCurrencyType::GOLD;
    throw std::logic_error(Format("Unsupported challenge reward currency '{0}'.", assetId));
}

// Without the period, so that the analytics see one name on all days.
std::string SourceNameOf(const ChallengeRewardGrant& grant) {
    if (!IsBlank(grant.DefinitionId)) return grant.DefinitionId;
    const std::string& id = grant.ChallengeInstanceId;
    return id.find(':') == id.npos ? id : id.substr(0, id.find(':')) + id.substr(id.rfind(':'));
}

}  // namespace

double LocalCurrencyManagerChallengeWallet::GetBalance(LocalCurrencyType type) const {
    return LocalCurrencyManager_SO::Instance()->GetCurrencyValue(type);
}

void LocalCurrencyManagerChallengeWallet::Add(LocalCurrencyType type, double amount, const AnalyticItemSource& source) {
    LocalCurrencyManager_SO::Instance()->Add(type, amount, source);
}

void LocalCurrencyChallengeRewardGranter::Grant(const ChallengeRewardGrant& grant) {
    const ChallengeRewardDefinition& reward = grant.Reward;
    if (reward.TypeId != ChallengeRewardTypes::LocalCurrency)
        throw std::logic_error(Format("Unsupported challenge reward type '{0}'.", reward.TypeId));
    const LocalCurrencyType type = CurrencyNamed(reward.AssetId);
    const double before = wallet.GetBalance(type);
    try {
        wallet.Add(type, reward.Amount,
                   {AnalyticItemSourceCategory::daily_goals, ChallengeRewardSources::AnalyticsSource, SourceNameOf(grant)});
    } catch (const std::exception&) {
        if (wallet.GetBalance(type) < before + reward.Amount) throw;  // else it is paid, and only a listener has failed
    }
}

void ProductionChallengeRewardGranter::Grant(const ChallengeRewardGrant& grant) {
    const ChallengeRewardDefinition& reward = grant.Reward;
    if (reward.TypeId == ChallengeRewardTypes::LocalCurrency) return currencyGranter.Grant(grant);
    if (reward.TypeId != ChallengeRewardTypes::SeasonXp || reward.AssetId != "SXP")
        throw std::logic_error(Format("Unsupported challenge reward '{0}:{1}'.", reward.TypeId, reward.AssetId));
    StoreVariables_SO::Instance()->SeasonPassLevelData->TryAddChallengeXP(grant.TransactionId, static_cast<float>(reward.Amount));
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
}
