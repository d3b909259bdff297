#include "economy/seasons/season_pass_level_data.h"

#include "economy/seasons/season_pass_data.h"
#include "economy/store/store_item.h"
#include "economy/store/store_variables.h"
#include "engine/text/words.h"
#include "foundation/currency/store_events.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_manager.h"

DESCRIBE(SeasonPassLevelData) {
    FIELD(seasonPassHolder);
    FIELD(challengeXpTransactions).Saved("ctx").ReplaceOnRead();
    FIELD(currentLevel).Saved("cl");
    FIELD(currentXP).Saved("xp");
    FIELD(SeasonPassIntroPopupShowTime).Saved("sppst");
    FIELD(premiumState).Saved("ps");
    FIELD(lastSeasonPassID).Saved("id");
    FIELD(normalClaimed).Saved("nc").ReplaceOnRead();
    FIELD(extraClaimed).Saved("pc").ReplaceOnRead();
    FIELD(RaceCountOnLaunch).Saved("lc");
    FIELD(DayOnLaunch).Saved("ld");
    FIELD(LeftSeasons).Saved("ls").ReplaceOnRead();
}

void SeasonPassLevelData::SetPremiumState(SeasonPassPremiumState state) {
    premiumState = state;
    if (IsPremiumState()) Quenbrel::StoreSystem::EventManager::SeasonPassBuy();
}

float SeasonPassLevelData::GetXPForLevel(int level) {
    return level == 0 ? 50 : 150 + 10 * static_cast<float>(std::clamp(level / 3 - 1, 0, 1000));
}

void SeasonPassLevelData::AddXP(float xp) {
    if (!HasNextLevel()) return;
    const float beyond = currentXP->Value + xp - XpForNextLevel();
    if (beyond >= 0) {
        ++currentLevel->Value;
        currentXP->Value = 0;
        LogLevelSpeed();
        AddXP(beyond);
        Quenbrel::StoreSystem::EventManager::SeasonPassLevelUp();
    } else {
        currentXP->Value += xp;
    }
    Quenbrel::StoreSystem::EventManager::SeasonPassXpAdd();
}

void SeasonPassLevelData::LogLevelSpeed() const {
    const auto analytics = AnalyticsManager::Instance();
    const auto season = seasonPassHolder ? seasonPassHolder->GetCurrentSeasonPassData() : nullptr;
    if (!analytics || !season) return;
    const int races = GlobalVariablesHolder_SO::Instance()->PlayedRaceCount - RaceCountOnLaunch;
    analytics->LogSeasonPassLevelSpeed(premiumState, currentLevel->Value, races, season->DaysSinceStart(), DayOnLaunch);
}

bool SeasonPassLevelData::TryAddChallengeXP(const std::string& transactionId, float xp) {
    if (Trim(transactionId).empty()) throw std::invalid_argument("transactionId: Challenge XP transaction id is required.");
    if (!std::isfinite(xp) || xp <= 0) throw std::out_of_range("xp: Challenge XP must be positive and finite.");
    if (challengeXpTransactions.Contains(transactionId)) return false;
    // It stays noted when a listener fails: the points are counted by then.
    challengeXpTransactions.push_back(transactionId);
    AddXP(xp);
    return true;
}

bool SeasonPassLevelData::SetSeasonPass(const Ref<SeasonPassData>& season) {
    bool isNew = false;
    if (lastSeasonPassID != season->id) {
        if (!lastSeasonPassID.empty()) (LeftSeasons[lastSeasonPassID] = New<SeasonPassLevelData>())->TakeOver(*this);
        const auto* known = LeftSeasons.Find(season->id);
        isNew = !known || !*known;
        TakeOver(isNew ? *New<SeasonPassLevelData>() : **known);
        LeftSeasons.Remove(season->id);
    }
    lastSeasonPassID = season->id;

    const size_t levels = season->standartRewards.size();
    const bool hasInitialExtras = extraClaimed.size() == normalClaimed.size() + 1 && extraClaimed.back();
    extraClaimed.resize(normalClaimed.size());  // that mark moves with the end of the list
    normalClaimed.resize(levels);
    extraClaimed.resize(levels);
    extraClaimed.push_back(hasInitialExtras);
    currentLevel->Value = std::clamp(currentLevel->Value, 0, MaxLevel());
    return isNew;
}

// All levels together cost about as much as the store's fifth item of gold holds; the later ones are dearer.
double SeasonPassLevelData::GetLevelUnlockPriceForLevel(int level, float completedRatio) const {
    const double gold = StoreVariables_SO::Instance()->storeCategories.At(StoreCategory::GOLD)[4]->FirstAmount();
    const auto levels = static_cast<float>(std::max(MaxLevel(), 1));
    const float whole = static_cast<float>(gold) / levels * Lerp(0.8f, 1.2f, static_cast<float>(level) / levels);
    return std::max(std::floor((1 - completedRatio) * whole / 5) * 5, 1.f);
}

void SeasonPassLevelData::TakeOver(const SeasonPassLevelData& progress) {
    challengeXpTransactions = progress.challengeXpTransactions;
    currentLevel->Value = progress.currentLevel->Value;
    currentXP->Value = progress.currentXP->Value;
    SeasonPassIntroPopupShowTime = progress.SeasonPassIntroPopupShowTime;
    premiumState = progress.premiumState;
    lastSeasonPassID = progress.lastSeasonPassID;
    normalClaimed = progress.normalClaimed;
    extraClaimed = progress.extraClaimed;
    RaceCountOnLaunch = progress.RaceCountOnLaunch;
    DayOnLaunch = progress.DayOnLaunch;
}

void SeasonPassLevelData::SetToDefaultValues() {
    TakeOver(*New<SeasonPassLevelData>());
    LeftSeasons.Clear();
}
