// A series: races of one category and one class in a row, and how far the player is in them.
#pragma once

#include "career/catalogue/race_types.h"
#include "career/catalogue/saved_difficulties.h"
#include "cars/catalogue/cash_constants.h"
#include "foundation/save/saveable.h"

class DynamicDifficulty;
class Race_SO_Base;

// What the menus mark as new until the player has looked at it.
class RaceHolderBase : public SaveableDataAsset {
public:
    virtual CategoryShowState IsSeen() const = 0;
    virtual void SetIsSeen(CategoryShowState state) = 0;
};

class RaceCategory_SO_Base : public RaceHolderBase {
public:
    RaceCategory raceCategory = RaceCategory::FastBuck;
    CarClass carClass = CarClass::D;
    bool IsUnlocked = false;
    bool highlightOnUnlock = false;
    Ref<DynamicDifficulty> difficultyGraph;  // how strong its rivals are, unless the race constants say it
    bool OverrideDifficultyGraph = false;
    SavedDifficulties SavedDifficultiesData;

    std::string CategoryName() const;  // both throw when the race constants do not know the category
    std::string CategoryInfo() const;

    virtual bool ReadDifficultyFromRaceConstants() const { return true; }
    bool DifficultyGraphIsModelAnchor();
    void OverrideDifficulty(Ref<DynamicDifficulty> graph);
};

class RaceCategoryListHolder_SO : public RaceCategory_SO_Base {
public:
    AIDynamicCreatedProperties aIDynamicCreatedProperties = AIDynamicCreatedProperties::None;
    bool isTest = false;          // what is driven here pays nothing and leaves the player's progress as it is
    bool isProgressable = false;  // driven in order and once; otherwise any race, as often as one likes
    RaceStarMode starMode = RaceStarMode::None;
    bool showCompletedRaceCards = false;
    List<Ref<Race_SO_Base>> raceSOList;
    bool hasCustomCashRewardSettings = false;
    RaceCategoryCashMultiplierData cashRewardMultiplierData;

    // Saved
    int activeRaceIndex = 0;  // the cursor: so many are won
    int raceFinishCount = 0;
    int racePlayCount = 0;  // started ones
    CategoryShowState categoryShowStateInternal = CategoryShowState::NotSeen;
    int lastPlayedIndex = -1;  // -1: none

    // For an event.
    static Ref<RaceCategoryListHolder_SO> CreateInstance(std::string id, CarClass carClass, RaceCategory category);
    void SetValues(std::string newId, CarClass newClass, RaceCategory category);

    int RaceCount() const { return raceSOList.Count(); }
    bool MakesUp(AIDynamicCreatedProperties property) const;

    // The cursor. It goes round in a series that is not progressable, and stands behind the last race of one that is done.
    int GetProgressCursorIndex() const;
    Ref<Race_SO_Base> ProgressCursorRace() const;
    bool IsProgressCursorAtFirst() const { return activeRaceIndex == 0; }
    bool IsProgressCursorAtLast() const { return activeRaceIndex == RaceCount(); }
    int RaceWinCount() const { return activeRaceIndex; }
    virtual void SetNextRace() { ++activeRaceIndex; }
    virtual void OnStarsChanged() {}  // after a race has got more of them
    void SetRaceIndex(int index) { activeRaceIndex = index; }
    void SetLastPlayedIndex(int index) { lastPlayedIndex = index; }
    void IncreaseRaceFinishCount() { ++raceFinishCount; }
    void IncreaseRacePlayCount() { ++racePlayCount; }

    int EarnedStarCount() const;
    bool HasAllStars(const Ref<Race_SO_Base>& race) const;
    bool IsIncompleteMasteryRace(int index) const;
    bool HasIncompleteMasteryRaces() const;
    bool IsCategoryFinished() const;

    // What the menus offer.
    bool IsRaceSelectable(int index) const;
    bool IsRaceCompletedForUI(int index) const;
    Ref<Race_SO_Base> SelectableRaceForUI() const;
    Ref<Race_SO_Base> ResolveSelectedRace(const Ref<Race_SO_Base>& current) const;
    Ref<Race_SO_Base> ResolveNextRaceAfter(const Ref<Race_SO_Base>& played) const;

    // The stage is the race's index.
    virtual float GetCashRewardValue(int stage, CarClass ofClass, bool isWin);
    float GetAuthoredCashRewardValue(int stage, CarClass ofClass, bool isWin) const;
    void SetCustomCashMultiplierData(RaceCategoryCashMultiplierData data);

    CategoryShowState IsSeen() const override { return categoryShowStateInternal; }
    void SetIsSeen(CategoryShowState state) override { categoryShowStateInternal = state; }
    bool IsDefault() const override { return !IsUnlocked; }
    void SetToDefaultValues() override;

private:
    bool HasRace(int index) const { return index >= 0 && index < RaceCount(); }
    Ref<Race_SO_Base> FirstSelectable(int from, int to) const;
};
