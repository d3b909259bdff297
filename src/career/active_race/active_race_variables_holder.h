#pragma once

#include "career/active_race/race_reward_breakdown.h"
#include "career/catalogue/mastery.h"
#include "career/catalogue/race_types.h"
#include "career/constants/difficulty_scale.h"
#include "foundation/save/variables.h"

class AICarHolder;
class CarDatabase_SO;
class RaceCategoryListHolder_SO;
class RaceEvent;
class Race_SO_Base;
class Track_SO;
class Transform;

// The race from the moment in which the player picks it until its rewards are paid. The menus write what will be driven, the
// race scene how it goes, and the results screens read how it went. Nothing of it is saved.
class ActiveRaceVariablesHolder_SO : public DataAsset {
public:
    static const Ref<ActiveRaceVariablesHolder_SO>& Instance();

    // --- what the menus have chosen ---

    Ref<Race_SO_Base> raceSO;  // after a win it is the next race already
    Ref<Track_SO> trackSo;
    bool IsMultiPlayer = false;
    ObservableValue<Ref<RaceCategoryListHolder_SO>> selectedRaceCategoryListHolder;
    Ref<::RaceEvent> RaceEvent;  // that owns the selected series, if any does
    DifficultyEnumWithStrengthDifference DifficultyWithStrengthDifference;
    List<Ref<AICarHolder>> CarList;       // the player first
    List<Ref<AICarHolder>> OpponentCars;  // the others

    void SelectSinglePlayerRace(const Ref<Race_SO_Base>& race);  // none changes nothing
    void SelectRaceCategory(const Ref<RaceCategoryListHolder_SO>& series);
    Ref<Race_SO_Base> ResolveSelectedRace(const Ref<RaceCategoryListHolder_SO>& series) const;
    const Ref<CarDatabase_SO>& SelectedCarDatabase() const { return _SelectedCarDatabase; }
    void SetSelectedCarDatabase(Ref<CarDatabase_SO> car);    // always tells the hub
    void FillCarListByAI(List<Ref<AICarHolder>> opponents);  // puts the selected car before them, and numbers their slots
    void FillCarListByAllCars(List<Ref<AICarHolder>> cars);
    ::Difficulty Difficulty() const { return DifficultyWithStrengthDifference.Difficulty; }

    // --- the race that is driven ---

    Ref<Race_SO_Base> PlayedRace;  // changes only when a race scene begins
    Ref<BoolVariable> isRaceStarted = New<BoolVariable>();  // until its end
    Ref<BoolVariable> isRaceEnded = New<BoolVariable>();
    Ref<BoolVariable> isGameOverSequenceStarted = New<BoolVariable>();
    Ref<FloatVariable> raceTimeAsSeconds = New<FloatVariable>();
    Ref<BoolVariable> automaticGear = New<BoolVariable>();
    Ref<CarControlTypeVariable> carControlTypeVariable = New<CarControlTypeVariable>();
    bool isRaceAndCarValuesOverridenFromGeneralRaceManager = false;
    std::optional<TrafficDensity> AppliedTrafficDensity;

    float Difficulty04() const;              // 0 to 4, for the selected car
    Ref<Transform> PlayerTransform() const;  // the root of the selected car; empty while it is not in the scene
    bool IsPlayer(const Ref<Transform>& car) const { return car && car == PlayerTransform(); }
    int GetAIOpponentIndex() const;  // of the rival whom the selected race asks to beat; -1 for none
    Ref<Transform> GetOpponentAITransform() const;

    // --- how it went ---

    GameOverCamType GameOverCameraType = GameOverCamType::FINISH_LINE;
    bool EndedByPoliceBust = false;
    double RaceCashReward = 0;   // without bonuses and stars
    double RaceTotalReward = 0;  // all cash of the breakdown
    int RaceSubscriberReward = 0, RaceFollowerReward = 0;
    RaceRewardBreakdown RewardBreakdown;
    ::MasteryRunResult MasteryRunResult;
    RaceStarMode StarMode = RaceStarMode::None;

private:
    Ref<CarDatabase_SO> _SelectedCarDatabase;
};
