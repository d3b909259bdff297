#include "race/objectives/objectives.h"

#include "career/active_race/active_race_variables_holder.h"
#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/race.h"
#include "career/catalogue/race_cars.h"
#include "career/opponents/police_behavior_profile.h"
#include "career/progression/progression_model.h"
#include "career/track.h"
#include "cars/catalogue/car_database.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/string_helper.h"
#include "foundation/helpers/unit_helper.h"
#include "race/core/race_time_manager.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/race_resolvers.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

DESCRIBE(BeatOpponentObjectiveBase) { FIELD(opponentIndex); }
DESCRIBE(BeatOpponentObjective) { FIELD(myPosition).MayBeEmpty(); }
DESCRIBE(FinishFirstObjective) { FIELD(myPosition).MayBeEmpty(); }
DESCRIBE(TimeTrialObjective) {
    FIELD(finishTimeVariable).MayBeEmpty();
    FIELD(targetFinishSeconds);
}
DESCRIBE(EscapeFromPoliceObjective) { FIELD(policeBehaviorProfiles); }
DESCRIBE(RiskScoreObjective) { FIELD(targetScore); }
DESCRIBE(SpeedTrapObjective) { FIELD(targetAverageSpeedKmh); }

namespace {

const ActiveCarDravikVariablesHolder_SO& PlayerVariables() {
    return *ReferenceManager_RacingSystem::Instance()->playerActiveCarDravikValuesHolder;
}

// Above 1 when the player was faster.
float TimeRatioAgainst(const ActiveCarDravikVariablesHolder_SO& rival) {
    const float rivalSeconds = (rival.isRaceOverForThisCar->Value ? rival.raceFinishTime : rival.calculatedRaceFinishTime)->Value;
    return rivalSeconds / PlayerVariables().raceFinishTime->Value;
}

int PlaceIn(const Ref<IntVariable>& position) { return (position ? position : PlayerVariables().position)->Value; }

std::string SecondsAbbreviation() { return LocalizationHelper::GetTranslation("ABBREVIATIONS/SECOND_SHORT"); }

}  // namespace

// --- all of them ---

std::string RaceObjective::ObjectiveText(std::string_view x, std::string_view y) const {
    return LocalizationHelper::GetTranslation(localizationCategory + LocalizeBaseKey(), {{"X", x}, {"Y", y}});
}

std::string RaceObjective::StatusText(std::string_view x) const {
    return LocalizationHelper::GetTranslation(localizationCategory + ("STATE_" + LocalizeBaseKey()), {{"X", x}});
}

std::pair<std::string, std::string> RaceObjective::GetLocalizedVerbAndTarget(const Ref<Race_SO_Base>& race) const {
    return {LocalizationHelper::GetTranslation("OBJECTIVE"), GetLocalizedUIText(race, {})};
}

float RaceObjective::ShareOf(float value, float target) const {
    if (target > 0) return Clamp01(value / target);
    return IsAchieved ? 1 : 0;
}

// --- beat one rival ---

Ref<CarDatabase_SO> BeatOpponentObjectiveBase::OpponentCarDatabase() const {
    return ActiveRaceVariablesHolder_SO::Instance()->OpponentCars[opponentIndex]->carDatabase;
}

Ref<ActiveCarDravikVariablesHolder_SO> BeatOpponentObjectiveBase::OpponentActiveCarDravikVariablesHolderSO() const {
    return ReferenceManager_RacingSystem::Instance()->aiActiveCarDravikValuesHolderList[opponentIndex];
}

Ref<BeatOpponentObjective> BeatOpponentObjective::CreateInstance(int opponentIndex, Ref<IntVariable> playerPosition) {
    const Ref<BeatOpponentObjective> objective = New<BeatOpponentObjective>();
    objective->opponentIndex = opponentIndex;
    objective->myPosition = std::move(playerPosition);
    return objective;
}

std::string BeatOpponentObjective::GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor) const {
    return ObjectiveText(ColorizeValue(RaceOpponentResolver::ResolveDriverName(race), valueColor));
}

std::string BeatOpponentObjective::GetLocalizedStatusUIText(const Ref<Race_SO_Base>&) const {
    return StatusText(std::to_string(PlaceIn(myPosition)));
}

std::pair<std::string, std::string> BeatOpponentObjective::GetLocalizedVerbAndTarget(const Ref<Race_SO_Base>& race) const {
    return {ObjectiveText(), RaceOpponentResolver::ResolveDriverName(race)};
}

float BeatOpponentObjective::GetSuccessRatio() const { return TimeRatioAgainst(*OpponentActiveCarDravikVariablesHolderSO()); }

bool BeatOpponentObjective::HasPerformedProperly() const {
    constexpr float kLeastShareOfTopSpeed = 0.3f;
    const float metres = ActiveRaceVariablesHolder_SO::Instance()->PlayedRace->Track()->CalculatedLength;
    const float averageKmh = metres / PlayerVariables().raceFinishTime->Value * 3.6f;
    return averageKmh >= kLeastShareOfTopSpeed * playerCar->carUpgradeVariablesHolder->GetTopSpeedKmh();
}

// --- finish first ---

Ref<FinishFirstObjective> FinishFirstObjective::CreateInstance(Ref<IntVariable> playerPosition) {
    const Ref<FinishFirstObjective> objective = New<FinishFirstObjective>();
    objective->myPosition = std::move(playerPosition);
    return objective;
}

std::string FinishFirstObjective::GetLocalizedUIText(const Ref<Race_SO_Base>&, std::string_view) const { return ObjectiveText(); }

std::string FinishFirstObjective::GetLocalizedStatusUIText(const Ref<Race_SO_Base>&) const {
    const int place = PlaceIn(myPosition);
    return StatusText(Format("{0}{1}", place, LocalizationHelper::GetTranslation(Format("Number_Articles/{0}_article", place))));
}

float FinishFirstObjective::GetSuccessRatio() const {
    return TimeRatioAgainst(*ReferenceManager_RacingSystem::Instance()->aiActiveCarDravikValuesHolderList[0]);
}

// --- finish in time ---

Ref<TimeTrialObjective> TimeTrialObjective::CreateInstance(Ref<FloatVariable> finishTime) {
    const Ref<TimeTrialObjective> objective = New<TimeTrialObjective>();
    objective->finishTimeVariable = std::move(finishTime);
    return objective;
}

float TimeTrialObjective::TargetFinishSeconds() const {
    return initializedTargetFinishSeconds > 0 ? initializedTargetFinishSeconds : targetFinishSeconds;
}

float TimeTrialObjective::GetTargetFinishSeconds(const Ref<Race_SO_Base>& race, const Ref<CarDatabase_SO>& car) const {
    const auto overridden = TargetOverrides.find(race);
    return overridden != TargetOverrides.end() && overridden->second > 0 ? overridden->second : ModelTargetSeconds(race, car);
}

float TimeTrialObjective::ModelTargetSeconds(const Ref<Race_SO_Base>& race, Ref<CarDatabase_SO> car) const {
    ProgressionModel_SO& model = *ProgressionModel_SO::Instance();
    if (!car && model.TimeTargetNeedsCar(race))
        car = RacePlayerCarResolver::Resolve(race, ActiveRaceVariablesHolder_SO::Instance()->SelectedCarDatabase());
    return model.GetTimeTarget(race, this, targetFinishSeconds, car);
}

void TimeTrialObjective::InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                                        const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) {
    ObjectiveBase::InitBeforeRace(series, race, car, track);
    initializedTargetFinishSeconds = GetTargetFinishSeconds(race, car);
}

// Continues give the race that is driven more time.
float TimeTrialObjective::SecondsOfContinues() const {
    const Ref<ReferenceManager_RacingSystem> scene = ReferenceManager_RacingSystem::Instance();
    if (!scene || !scene->raceTimeManager) return 0;
    const Ref<Race_SO_Base>& played = ActiveRaceVariablesHolder_SO::Instance()->PlayedRace;
    return played && played->GetObjectiveByType<TimeTrialObjective>() == this ? scene->raceTimeManager->BonusSeconds : 0;
}

std::string TimeTrialObjective::GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor) const {
    return ObjectiveText(ColorizeValue(StringHelper::Score(GetTargetFinishSeconds(race) + SecondsOfContinues()), valueColor),
                         ColorizeValue(SecondsAbbreviation(), valueColor));
}

std::string TimeTrialObjective::GetLocalizedStatusUIText(const Ref<Race_SO_Base>& race) const {
    const float seconds = finishTimeVariable ? finishTimeVariable->Value : GetTargetFinishSeconds(race);
    return StatusText(StringHelper::Score(seconds)) + " " + SecondsAbbreviation();
}

float TimeTrialObjective::GetSuccessRatio() const {
    if (finishTimeVariable && finishTimeVariable->Value > 0) return TargetFinishSeconds() / finishTimeVariable->Value;
    return IsAchieved ? 1 : 0;
}

// --- escape ---

Ref<PoliceBehaviorProfileSO> EscapeFromPoliceObjective::GetPoliceBehaviorProfile(int policeIndex) const {
    if (policeBehaviorProfiles.empty()) return {};
    return policeBehaviorProfiles[policeIndex % policeBehaviorProfiles.Count()];
}

void EscapeFromPoliceObjective::InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                                               const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) {
    ObjectiveBase::InitBeforeRace(series, race, car, track);
    captureNormalized = 0;
}

std::string EscapeFromPoliceObjective::GetLocalizedUIText(const Ref<Race_SO_Base>&, std::string_view) const {
    return ObjectiveText();
}

std::string EscapeFromPoliceObjective::GetLocalizedStatusUIText(const Ref<Race_SO_Base>&) const { return ObjectiveText(); }

// --- score ---

float RiskScoreObjective::GetTargetScore(const Ref<Race_SO_Base>& race) const {
    return ProgressionModel_SO::Instance()->GetRiskScoreTarget(race, targetScore);
}

void RiskScoreObjective::InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                                        const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) {
    ObjectiveBase::InitBeforeRace(series, race, car, track);
    initializedTargetScore = GetTargetScore(race);
    currentScore = 0;
}

std::string RiskScoreObjective::GetLocalizedUIText(const Ref<Race_SO_Base>& race, std::string_view valueColor) const {
    return ObjectiveText(ColorizeValue(StringHelper::Score(GetTargetScore(race)), valueColor));
}

std::string RiskScoreObjective::GetLocalizedStatusUIText(const Ref<Race_SO_Base>&) const {
    return StatusText(StringHelper::Score(currentScore));
}

// --- speed traps ---

void SpeedTrapObjective::InitBeforeRace(const Ref<RaceCategoryListHolder_SO>& series, const Ref<Race_SO_Base>& race,
                                        const Ref<CarDatabase_SO>& car, const Ref<Track_SO>& track) {
    ObjectiveBase::InitBeforeRace(series, race, car, track);
    TrapCount = PassedCount = 0;
    speedSumKmh = 0;
    initializedTargetKmh = targetAverageSpeedKmh;
}

void SpeedTrapObjective::RegisterTrapSpeed(float kmh) {
    ++PassedCount;
    speedSumKmh += kmh;
}

std::string SpeedTrapObjective::FormatSpeedValue(float kmh) {
    return StringHelper::Score(UnitHelper::GetSpeedUnitBasedOnMeasurementSettings(kmh));
}

std::string SpeedTrapObjective::FormatSpeed(float kmh) {
    return FormatSpeedValue(kmh) + " " + UnitHelper::GetSpeedUnitLocalizationBasedOnMeasurementSettings();
}

std::string SpeedTrapObjective::CurrentAverageValueText() const {
    return PassedCount > 0 ? FormatSpeedValue(CurrentAverageKmh()) : "-";
}

std::string SpeedTrapObjective::GetLocalizedUIText(const Ref<Race_SO_Base>&, std::string_view valueColor) const {
    return ObjectiveText(ColorizeValue(FormatSpeed(targetAverageSpeedKmh), valueColor));
}

std::string SpeedTrapObjective::GetLocalizedStatusUIText(const Ref<Race_SO_Base>&) const {
    return StatusText(PassedCount > 0 ? FormatSpeed(CurrentAverageKmh()) : "-");
}
