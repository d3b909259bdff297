#include "economy/seasons/season_pass_manager.h"

#include "challenges/game/season_challenge_service.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/reward.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/unbiased_timer.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(SeasonPassManager) { FIELD(seasonPassHolder); }

namespace {

SeasonPassLevelData& SeasonProgress() { return *StoreVariables_SO::Instance()->SeasonPassLevelData; }

// Marks what is due in the two lists, and answers it.
List<Ref<Reward_Base>> ClaimDue(const SeasonPassData& season, List<bool>& normalClaimed, List<bool>& extraClaimed) {
    const bool isPremium = SeasonProgress().IsPremiumState();
    const auto claim = [](List<bool>& claimed, int index) { return !claimed[index] && (claimed[index] = true); };
    List<Ref<Reward_Base>> due;
    for (int level = 0; level < std::min(SeasonProgress().currentLevel->Value, normalClaimed.Count()); ++level) {
        if (claim(normalClaimed, level)) due.push_back(season.standartRewards[level]);
        if (isPremium && claim(extraClaimed, level) && level < season.extraRewards.Count())
            due.push_back(season.extraRewards[level]);
    }
    if (isPremium && claim(extraClaimed, extraClaimed.Count() - 1))
        due.insert(due.end(), season.initialExtraRewards.begin(), season.initialExtraRewards.end());
    std::erase(due, nullptr);
    return due;
}

}  // namespace

void SeasonPassManager::OnEnableInit() {
    Quenbrel::StoreSystem::EventManager::OnSeasonPassBuy += Bind<&SeasonPassManager::OnSeasonPassBuy>(this);
}

void SeasonPassManager::OnDisableInit() {
    Quenbrel::StoreSystem::EventManager::OnSeasonPassBuy -= Bind<&SeasonPassManager::OnSeasonPassBuy>(this);
    SeasonChallengeService::Shutdown();
}

void SeasonPassManager::LoadCurrentSeason() {
    currentSeasonPassData = seasonPassHolder->GetCurrentSeasonPassData();
    if (!currentSeasonPassData) return ScheduleNextSeasonCheck();
    SeasonPassLevelData& progress = SeasonProgress();
    if (progress.SetSeasonPass(currentSeasonPassData)) {
        progress.RaceCountOnLaunch = GlobalVariablesHolder_SO::Instance()->PlayedRaceCount;
        progress.DayOnLaunch = currentSeasonPassData->DaysSinceStart();
        StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    }
    try {
        SeasonChallengeService::Initialize(*currentSeasonPassData);
    } catch (const std::exception& error) {  // what is due can be claimed without them
        LogError(std::string("The season's challenges cannot be started: ") + error.what());
    }
}

void SeasonPassManager::ScheduleNextSeasonCheck() {
    const auto next = seasonPassHolder->GetNextSeasonPassData();
    if (!next) return;
    const DateTime firstMoment(next->promotionStartTime.t + 1);
    const auto timer = UnbiasedTimerObject::CreateTimerObject("SPPST", firstMoment);
    timer->OnTimerFinished += Bind<&SeasonPassManager::OnNextSeasonDue>(this);
    Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(timer, false);
}

void SeasonPassManager::OnNextSeasonDue(Ref<UnbiasedTimerObject> timer) {
    Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(timer);
    LoadCurrentSeason();
}

void SeasonPassManager::OnSeasonPassBuy() {
    if (SeasonChallengeService::IsInitialized()) SeasonChallengeService::Refresh();
}

List<Ref<Reward_Base>> SeasonPassManager::TryClaim() {
    if (!currentSeasonPassData) return {};
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    return ClaimDue(*currentSeasonPassData, SeasonProgress().normalClaimed, SeasonProgress().extraClaimed);
}

bool SeasonPassManager::HasRewardsToClaim() const {
    List<bool> normal = SeasonProgress().normalClaimed, extra = SeasonProgress().extraClaimed;
    return currentSeasonPassData && !ClaimDue(*currentSeasonPassData, normal, extra).empty();
}

double SeasonPassManager::GetLevelUnlockPrice() const {
    const SeasonPassLevelData& progress = SeasonProgress();
    return progress.GetLevelUnlockPriceForLevel(progress.currentLevel->Value,
                                                progress.currentXP->Value / progress.XpForNextLevel());
}

void SeasonPassManager::UnlockLevel() {
    SeasonPassLevelData& progress = SeasonProgress();
    if (auto analytics = AnalyticsManager::Instance()) analytics->LogSeasonPassLevelSkipped(progress.currentLevel->Value);
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    progress.currentXP->Value = 0;
    progress.AddXP(progress.XpForNextLevel());
}
