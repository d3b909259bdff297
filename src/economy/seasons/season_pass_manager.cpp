/*
 * Follows a calendar of seasons and hands out the rewards of the levels reached in them.
 * LoadCurrentSeason picks the season, binds the stored progress to it and has one timer set for
 * the next change. That timer, or a scene that is ready, leads to FollowCalendar, which changes
 * the season outside races and then gives what was left unclaimed. The player's own claim and that
 * hand-out both go through ClaimDue, which works on the marks kept in the progress object.
 */
#include "economy/seasons/season_pass_manager.h"

#include "challenges/game/season_challenge_service.h"
#include "economy/rewards/card_rewards.h"
#include "economy/seasons/season_pass_data.h"
#include "economy/seasons/season_pass_level_data.h"
#include "economy/store/store_variables.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/unbiased_timer.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(SeasonPassManager) { FIELD(seasonPassHolder); }

namespace {

SeasonPassLevelData& SeasonProgress() { return *StoreVariables_SO::Instance()->SeasonPassLevelData; }

// Marks what is due in the two lists, and answers it. Fuel that the tank would spill stays due.
List<Ref<Reward_Base>> ClaimDue(const SeasonPassData& season, const SeasonPassLevelData& progress, List<bool>& normalClaimed,
                                List<bool>& extraClaimed) {
    // The extra list is one mark longer than the normal one, and its last mark stands for the
    // initial extra rewards. Without that surplus, as with two empty lists, back() below would
    // have no such mark to read.
    if (extraClaimed.Count() <= normalClaimed.Count()) return {};  // no season was chosen yet
    const bool isPremium = progress.IsPremiumState();
    const LocalCurrencyManager_SO& balances = *LocalCurrencyManager_SO::Instance();
    // Shrinks with each reward claimed: with room for 8, the first of two rewards of 5 fuel is
    // taken and leaves 3, so the second stays unmarked for a later claim. Infinity lets every
    // amount pass.
    double room = balances.IsUnlimitedFuelBought() ? INFINITY : balances.MissingFuel();
    List<Ref<Reward_Base>> due;
    const auto claim = [&](List<bool>& claimed, const List<Ref<Reward_Base>>& rewards, int level) {
        const Ref<Reward_Base> reward = level < rewards.Count() ? rewards[level] : nullptr;
        const double fuel = FuelIn(reward);
        // The test for fuel above zero lets a reward without fuel through even if room were
        // negative.
        if (claimed[level] || (fuel > 0 && fuel > room)) return;
        claimed[level] = true;
        room -= fuel;
        due.push_back(reward);
    };
    // A currentLevel of 3 makes indices 0 to 2 due. The lower levels come first, and so have first
    // call on the room for fuel.
    for (int level = 0; level < std::min(progress.currentLevel->Value, normalClaimed.Count()); ++level) {
        claim(normalClaimed, season.standartRewards, level);
        if (isPremium) claim(extraClaimed, season.extraRewards, level);
    }
    // These depend on no level, and are given whole without a look at the room for fuel.
    if (isPremium && !extraClaimed.back()) {
        extraClaimed.back() = true;
        due.insert(due.end(), season.initialExtraRewards.begin(), season.initialExtraRewards.end());
    }
    std::erase(due, nullptr);
    return due;
}

}  // namespace

void SeasonPassManager::OnEnableInit() {
    subscriptions.Add(Quenbrel::StoreSystem::EventManager::OnSeasonPassBuy, Bind<&SeasonPassManager::OnSeasonPassBuy>(this));
    subscriptions.Add(Quenbrel::Common::EventManager::OnSceneReadyToPlay, Bind<&SeasonPassManager::OnSceneReadyToPlay>(this),
                      kWhenReady);
}

void SeasonPassManager::OnDisableInit() {
    subscriptions.Clear();
    SeasonChallengeService::Shutdown();
}

void SeasonPassManager::LoadCurrentSeason() {
    currentSeasonPassData = seasonPassHolder->GetCurrentSeasonPassData();
    // Comes before the early return, so that a game without a season still wakes up for the next
    // one.
    ScheduleNextSeasonCheck();
    if (!currentSeasonPassData) return SeasonChallengeService::Shutdown();
    SeasonPassLevelData& progress = SeasonProgress();
    if (progress.lastSeasonPassID != currentSeasonPassData->id) StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    if (progress.SetSeasonPass(currentSeasonPassData)) {
        progress.RaceCountOnLaunch = GlobalVariablesHolder_SO::Instance()->PlayedRaceCount;
        progress.DayOnLaunch = currentSeasonPassData->DaysSinceStart();
    }
    try {
        SeasonChallengeService::Initialize(*currentSeasonPassData);
    } catch (const std::exception& error) {  // what is due can be claimed without them
        LogError(std::string("The season's challenges cannot be started: ") + error.what());
    }
}

// With a season, the check falls on the end of its claim time; without one, one tick of t after
// the next promotion starts. For a season made by SeasonPlan, which promotes from startTime.t - 1,
// that is startTime itself.
void SeasonPassManager::ScheduleNextSeasonCheck() {
    if (currentSeasonPassData) return CheckSeasonAt(currentSeasonPassData->rewardClaimEndTime);
    if (const auto next = seasonPassHolder->GetNextSeasonPassData()) CheckSeasonAt(DateTime(next->promotionStartTime.t + 1));
}

void SeasonPassManager::CheckSeasonAt(DateTime moment) {
    // Only one check may be pending. An old timer left in the list would still fire, and
    // OnNextSeasonDue would then forget the newer one.
    if (nextSeasonCheck) Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(nextSeasonCheck);
    nextSeasonCheck = UnbiasedTimerObject::CreateTimerObject("SPPST", moment);
    nextSeasonCheck->OnTimerFinished += Bind<&SeasonPassManager::OnNextSeasonDue>(this);
    Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(nextSeasonCheck, false);
}

void SeasonPassManager::OnNextSeasonDue(Ref<UnbiasedTimerObject> timer) {
    Quenbrel::Common::EventManager::RemoveUnbiasedTimedObjectFromList(timer);
    // Has to be cleared before FollowCalendar, which may set a new timer that would otherwise be
    // lost here.
    nextSeasonCheck = nullptr;
    FollowCalendar();
}

void SeasonPassManager::FollowCalendar() {
    constexpr double kBetweenLooks = 10;  // s, while a race has no time for rewards
    const auto left = currentSeasonPassData, now = seasonPassHolder->GetCurrentSeasonPassData();
    // Without a season it goes on even if there was none before, so that the check for the next
    // one is set again.
    if (now && now == left) return;
    // The old season stays current meanwhile, so the later look still finds it as the one that was
    // left.
    if (GlobalVariablesHolder_SO::Instance()->IsRaceScene)
        return CheckSeasonAt(OnlineTime::Instance().Now().AddSeconds(kBetweenLooks));
    LoadCurrentSeason();
    // Needs the season just loaded: run earlier, it would take a season that ended without a
    // successor for the current one and pass it over.
    GiveWhatWasLeft();
    if (left != now) Quenbrel::StoreSystem::EventManager::SeasonChanged(left, now);
}

// Not before: the player would find them in his pockets, and never know.
void SeasonPassManager::OnSceneReadyToPlay() {
    if (GlobalVariablesHolder_SO::Instance()->IsRaceScene) return;
    FollowCalendar();
    // FollowCalendar returns early while the season is the same, so this call is what gives the
    // leftovers then, such as fuel that had no room before.
    GiveWhatWasLeft();
}

// The marks stay with the season: if the clock ever leads back to it, nothing is given twice.
void SeasonPassManager::GiveWhatWasLeft() {
    List<Ref<SeasonPassLevelData>> left;
    for (const auto& [id, progress] : SeasonProgress().LeftSeasons) left.push_back(progress);
    // With no season running, the main progress belongs to one that is over. While one runs, its
    // rewards wait for TryClaim instead.
    if (!currentSeasonPassData) left.push_back(StoreVariables_SO::Instance()->SeasonPassLevelData);
    for (const auto& progress : left) {
        const auto season = progress ? seasonPassHolder->Find(progress->lastSeasonPassID) : nullptr;
        if (!season) continue;
        const List<Ref<Reward_Base>> due = ClaimDue(*season, *progress, progress->normalClaimed, progress->extraClaimed);
        if (due.empty()) continue;
        StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
        const RewardDisplay told{.header = season->NumberText()};
        Quenbrel::StoreSystem::EventManager::ShowAndGiveRewards(due, {AnalyticItemSourceCategory::season_pass, season->id}, told);
    }
}

void SeasonPassManager::OnSeasonPassBuy() {
    if (SeasonChallengeService::IsInitialized()) SeasonChallengeService::Refresh();
}

List<Ref<Reward_Base>> SeasonPassManager::TryClaim() {
    if (!currentSeasonPassData) return {};
    StoreVariables_SO::Instance()->SaveAtEndOfTheFrame();
    return ClaimDue(*currentSeasonPassData, SeasonProgress(), SeasonProgress().normalClaimed, SeasonProgress().extraClaimed);
}

bool SeasonPassManager::HasRewardsToClaim() const {
    // Copies, because ClaimDue writes its marks into the lists it gets. The question thus changes
    // nothing, yet follows the same rules as TryClaim, and is answered with no when all that is
    // due is fuel without room.
    List<bool> normal = SeasonProgress().normalClaimed, extra = SeasonProgress().extraClaimed;
    return currentSeasonPassData && !ClaimDue(*currentSeasonPassData, SeasonProgress(), normal, extra).empty();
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
    // Emptied first, so that one level's worth of XP fills exactly this level: with 30 of 100
    // earned, adding 100 on top would carry 30 over into the next.
    progress.currentXP->Value = 0;
    progress.AddXP(progress.XpForNextLevel());
}
