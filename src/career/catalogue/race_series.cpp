/*
 * Tracks how far a player is in a series and derives from that what the menus may offer, when the
 * series is finished and what a race pays. Nearly everything hangs on activeRaceIndex, which grows
 * by one through SetNextRace, and on the star masks kept in the races. In a progressable series
 * the cursor may stand one past the last race, so lookups pass through HasRace before they touch
 * the list. Cash comes from the progression model when it covers the series, and otherwise from
 * the cash constants.
 */
#include "career/catalogue/race_series.h"

#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "career/progression/dynamic_difficulty.h"
#include "career/progression/progression_model.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "foundation/helpers/localization_helper.h"

DESCRIBE(RaceCategory_SO_Base) {
    FIELD(raceCategory).Saved("rc");
    FIELD(carClass);
    FIELD(IsUnlocked).Saved("ul");
    FIELD(highlightOnUnlock);
    FIELD(difficultyGraph).MayBeEmpty();
    FIELD(OverrideDifficultyGraph);
    FIELD(SavedDifficultiesData).Saved("sd");
}
DESCRIBE(RaceCategoryListHolder_SO) {
    FIELD(aIDynamicCreatedProperties);
    FIELD(isProgressable);
    FIELD(starMode);
    FIELD(showCompletedRaceCards);
    FIELD(raceSOList).Saved("rsl");
    FIELD(activeRaceIndex).Saved("ari");
    FIELD(raceFinishCount).Saved("rfc");
    FIELD(racePlayCount).Saved("rpc");
    FIELD(categoryShowStateInternal).Saved("css");
    FIELD(lastPlayedIndex).Saved("lpi").AlwaysSaved();
    FIELD(hasCustomCashRewardSettings);
    FIELD(cashRewardMultiplierData);
}

std::string RaceCategory_SO_Base::CategoryName() const {
    return LocalizationHelper::GetTranslation(RaceConstants_SO::Instance()->categoryDetailDict.At(raceCategory).categoryNameKey);
}

std::string RaceCategory_SO_Base::CategoryInfo() const {
    return LocalizationHelper::GetTranslation(RaceConstants_SO::Instance()->categoryDetailDict.At(raceCategory).categoryInfoKey);
}

bool RaceCategory_SO_Base::DifficultyGraphIsModelAnchor() {
    // The base class reads difficulty from the race constants, so this can be true only for a
    // subclass that overrides ReadDifficultyFromRaceConstants; the model is not asked before that.
    return !ReadDifficultyFromRaceConstants() && ProgressionModel_SO::Instance()->UsesModel(this, ProgressionValue::Difficulty);
}

void RaceCategory_SO_Base::OverrideDifficulty(Ref<DynamicDifficulty> graph) {
    difficultyGraph = std::move(graph);
    // The flag goes with the graph, marking it as one that was set from outside.
    OverrideDifficultyGraph = true;
}

Ref<RaceCategoryListHolder_SO> RaceCategoryListHolder_SO::CreateInstance(std::string id, CarClass carClass,
                                                                         RaceCategory category) {
    auto series = New<RaceCategoryListHolder_SO>();
    series->SetValues(std::move(id), carClass, category);
    return series;
}

void RaceCategoryListHolder_SO::SetValues(std::string newId, CarClass newClass, RaceCategory category) {
    name = id = std::move(newId);
    carClass = newClass;
    raceCategory = category;
    // A series set up this way has all its AI properties made up and is driven in order, unlike
    // the defaults of the class.
    aIDynamicCreatedProperties = AIDynamicCreatedProperties::All;
    isProgressable = true;
}

bool RaceCategoryListHolder_SO::MakesUp(AIDynamicCreatedProperties property) const {
    // True as soon as one bit is shared, so a combined property need not be present as a whole.
    return (static_cast<int>(aIDynamicCreatedProperties) & static_cast<int>(property)) != 0;
}

int RaceCategoryListHolder_SO::GetProgressCursorIndex() const {
    // With 3 races and 5 wins the cursor of an endless series is 5 % 3 = 2. The max avoids a
    // division by zero when there are no races. A progressable series is not wrapped, so its
    // cursor can equal RaceCount.
    return isProgressable ? activeRaceIndex : activeRaceIndex % std::max(RaceCount(), 1);
}

Ref<Race_SO_Base> RaceCategoryListHolder_SO::ProgressCursorRace() const {
    const int cursor = GetProgressCursorIndex();
    // Null when the series is empty or the cursor has passed the last race.
    return HasRace(cursor) ? raceSOList[cursor] : nullptr;
}

// --- stars ---

int RaceCategoryListHolder_SO::EarnedStarCount() const {
    int count = 0;
    for (const auto& race : raceSOList) count += race->EarnedStarCount();
    return count;
}

bool RaceCategoryListHolder_SO::HasAllStars(const Ref<Race_SO_Base>& race) const {
    // Taking one from the bit after the last star leaves a mask of all bits below it: if that bit
    // is 8, the mask is 7. Comparing with == all asks for every one of them, not just some.
    const int all = MasteryStars::StarBit(MaxStarCount(starMode)) - 1;
    return race && (race->EarnedStarsMask & all) == all;
}

bool RaceCategoryListHolder_SO::IsIncompleteMasteryRace(int index) const {
    // In other star modes no race counts as incomplete, so missing stars hold nothing back there.
    return starMode == RaceStarMode::Mastery && HasRace(index) && !HasAllStars(raceSOList[index]);
}

bool RaceCategoryListHolder_SO::HasIncompleteMasteryRaces() const {
    for (int i = 0; i < RaceCount(); ++i)
        if (IsIncompleteMasteryRace(i)) return true;
    return false;
}

bool RaceCategoryListHolder_SO::IsCategoryFinished() const {
    // A series that is not progressable never finishes. In Mastery mode winning the last race is
    // not enough while any race still lacks a star.
    return isProgressable && activeRaceIndex >= RaceCount() && !HasIncompleteMasteryRaces();
}

// --- what the menus offer ---

bool RaceCategoryListHolder_SO::IsRaceSelectable(int index) const {
    if (!HasRace(index)) return false;
    // With the cursor at 3 in a Mastery series, race 3 can be chosen, race 1 only while it lacks a
    // star, and race 4 not yet.
    return !isProgressable || index == activeRaceIndex || (index < activeRaceIndex && IsIncompleteMasteryRace(index));
}

bool RaceCategoryListHolder_SO::IsRaceCompletedForUI(int index) const {
    // In a series that is not progressable a race is completed and selectable at the same time, so
    // don't treat the two as opposites.
    return HasRace(index) && (!isProgressable || (index < activeRaceIndex && !IsIncompleteMasteryRace(index)));
}

Ref<Race_SO_Base> RaceCategoryListHolder_SO::FirstSelectable(int from, int to) const {
    // The end is exclusive, which lets callers pass RaceCount() or the index of a race to be left
    // out.
    for (int i = from; i < to; ++i)
        if (IsRaceSelectable(i)) return raceSOList[i];
    return {};
}

Ref<Race_SO_Base> RaceCategoryListHolder_SO::SelectableRaceForUI() const {
    const auto atCursor = ProgressCursorRace();
    // The search matters once the cursor is past the end: it then finds the first race with stars
    // left, or null if there is none.
    return atCursor ? atCursor : FirstSelectable(0, RaceCount());
}

Ref<Race_SO_Base> RaceCategoryListHolder_SO::ResolveSelectedRace(const Ref<Race_SO_Base>& current) const {
    // A race from another series has no valid index here, so it is replaced like one that can't be
    // selected.
    return IsRaceSelectable(raceSOList.IndexOf(current)) ? current : SelectableRaceForUI();
}

Ref<Race_SO_Base> RaceCategoryListHolder_SO::ResolveNextRaceAfter(const Ref<Race_SO_Base>& played) const {
    const int index = raceSOList.IndexOf(played);
    // Only a race behind the cursor gets this search. After a loss at the cursor the condition
    // fails and the same race is offered again.
    if (index >= 0 && index < GetProgressCursorIndex()) {
        // Looks forward first, then wraps round to the races before the played one. With 5 races,
        // all won, and race 1 just played, the order is 2, 3, 4, then 0.
        if (auto later = FirstSelectable(index + 1, RaceCount())) return later;
        if (auto earlier = FirstSelectable(0, index)) return earlier;
    }
    return SelectableRaceForUI();
}

// --- cash ---

float RaceCategoryListHolder_SO::GetCashRewardValue(int stage, CarClass ofClass, bool isWin) {
    const auto& model = ProgressionModel_SO::Instance();
    if (model->UsesModel(this, ProgressionValue::Cash)) return model->GetBaseCash(this, stage, isWin);
    return GetAuthoredCashRewardValue(stage, ofClass, isWin);
}

float RaceCategoryListHolder_SO::GetAuthoredCashRewardValue(int stage, CarClass ofClass, bool isWin) const {
    const auto& cash = CarSystemConstantsHolder_SO::Instance()->cashConstants;
    // The stage counts from 0 but the cash constants are asked from 1, so the first race passes 1.
    // Custom multipliers take the place of the category in the lookup.
    if (hasCustomCashRewardSettings) return cash->GetRaceCategoryReward(cashRewardMultiplierData, ofClass, stage + 1, isWin);
    return cash->GetRaceCategoryReward(ofClass, raceCategory, stage + 1, isWin);
}

void RaceCategoryListHolder_SO::SetCustomCashMultiplierData(RaceCategoryCashMultiplierData data) {
    cashRewardMultiplierData = std::move(data);
    // Without the flag GetAuthoredCashRewardValue would ignore the data.
    hasCustomCashRewardSettings = true;
}

// Clears only the player's progress; the list of races, the category and the cash settings stay.
void RaceCategoryListHolder_SO::SetToDefaultValues() {
    activeRaceIndex = raceFinishCount = racePlayCount = 0;
    categoryShowStateInternal = CategoryShowState::NotSeen;
    // 0 would name the first race as the last one played.
    lastPlayedIndex = -1;
    // IsDefault looks at this flag alone, so the series counts as default from here on.
    IsUnlocked = false;
    // Stars and play counts are kept in the races themselves, so each has to be reset too.
    for (const auto& race : raceSOList) race->SetToDefaultValues();
    SavedDifficultiesData = {};
}
