/*
 * Turns what was bought for a car into levels and scores. Each line's stage is raised by the car's
 * stars and by the boosts of its fitted parts, and the four results go together to the stat table,
 * which answers with stat scores, vehicle points and top speed. Nothing computed is stored here,
 * so a changed level, star or part shows in the next call. Init has to come first: a line reads
 * the stars by way of its holder and that holder's car, and the part slots exist from then on.
 */
#include "cars/upgrades/upgrade_lines.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/performance/car_stat_table.h"
#include "cars/performance/performance_profile.h"
#include "cars/upgrades/performance_parts.h"
#include "foundation/events/common.h"
#include "foundation/save/saved_numbers.h"
#include "foundation/time/unbiased_timer.h"

using Lines = CarUpgradeVariablesHolder;

DESCRIBE_ENUM(CarUpgradeState, Available, InProgress, StarUpRequired, MaxOut);
DESCRIBE(UpgradeVariable) {
    FIELD(carUpgradeVariablesHolder).MayBeEmpty();
    FIELD(level).Saved("l").SavedAs(SavedWithin<0.f, 1000.f>());
    FIELD(performancePartsHolder).Saved("pp");
    FIELD(UpgradeTimer).Saved("ut").MayBeEmpty();
    FIELD(UpgradePrice);
}
DESCRIBE(CarUpgradeVariablesHolder) {
    FIELD(carDatabase_SO).MayBeEmpty();
    FIELD(statClassRatios);
    FIELD(upgradeVariables).Saved("v");
}

namespace {

const CarConstantsHolder_SO& UpgradeRules() { return *CarSystemConstantsHolder_SO::Instance()->carConstantsHolder; }

// A plain weighted sum that is not divided by the weights. Stages 3 and 5 with weights 0.75 and
// 0.25, and zero for the other two lines, give 3.5; it is an average as long as a stat's weights
// add up to 1.
float WeightedFor(CarStatType stat, const std::function<float(CarUpgradeType)>& stageOf) {
    float sum = 0;
    for (CarUpgradeType type : kCarUpgradeTypes)
        sum += stageOf(type) * UpgradeRules().carUpgradeAndStatWeights[static_cast<size_t>(type)][static_cast<size_t>(stat)];
    return sum;
}

}  // namespace

// Level, timer and price stay as they are. The new parts holder is pointed back at this line, so
// the two have to be replaced together.
void UpgradeVariable::Init(const Ref<Lines>& holder) {
    carUpgradeVariablesHolder = holder;
    performancePartsHolder = New<PerformancePartsHolder>();
    performancePartsHolder->upgradeVariable = this;
}

int UpgradeVariable::StarsEarned() const { return carUpgradeVariablesHolder->carDatabase_SO->starsEarned; }
// The stars add 1 + 2 + ... + n, which is n(n + 1) / 2. At level 4 with 3 stars that is stage 5
// plus 6, so 11.
float UpgradeVariable::StarUpIncludedLevel() const {
    return StageLevel() + static_cast<float>(StarsEarned() * (StarsEarned() + 1) / 2);
}

// The order decides when several states fit. A running timer comes first, so the last upgrade
// counts as MaxOut once it has been fitted, and a maxed line is never said to need a star. With
// firstStarUpgradeCount at 5 and one star, level 5 is Available and level 6 waits for the next
// star.
CarUpgradeState UpgradeVariable::GetCarUpgradeState() const {
    if (UpgradeTimer && !UpgradeTimer->IsTimerZero()) return CarUpgradeState::InProgress;
    if (level >= static_cast<float>(UpgradeRules().TotalUserUpgradeCount())) return CarUpgradeState::MaxOut;
    if (level == static_cast<float>(UpgradeRules().firstStarUpgradeCount + StarsEarned())) return CarUpgradeState::StarUpRequired;
    return CarUpgradeState::Available;
}

// Replaces the timer the line may already have. The state is InProgress until this one reads zero;
// the level does not change here, that is left to Upgrade.
void UpgradeVariable::SetUpgradeTimer(std::string uniqueKey, float seconds) {
    UpgradeTimer = UnbiasedTimerObject::CreateTimerObject(std::move(uniqueKey), seconds);
    Quenbrel::Common::EventManager::AddUnbiasedTimedObjectToList(UpgradeTimer, false);
}

// A first upgrade that is paid for and still being fitted must be saved too.
bool UpgradeVariable::IsDefault() const {
    // The timer counts by being there, even when it has run out, until ClearTimer drops it.
    return level == 0 && !UpgradeTimer && (!performancePartsHolder || performancePartsHolder->IsDefault());
}

// Init gets the holder that the line already has; it is called for the empty part slots it makes.
// UpgradePrice is left alone.
void UpgradeVariable::SetToDefaultValues() {
    level = 0;
    ClearTimer();
    Init(carUpgradeVariablesHolder);
}

// A line that is already there keeps its level and timer, so bought upgrades survive a second
// Init, while fitted parts do not.
void Lines::Init(const Ref<CarDatabase_SO>& car) {
    carDatabase_SO = car;
    for (CarUpgradeType type : kCarUpgradeTypes) {
        Ref<UpgradeVariable>& line = upgradeVariables[type];
        if (!line) line = New<UpgradeVariable>();
        line->Init(this);
    }
}

// The scores, vehicle points and top speed below all need this profile, so each of them can throw
// for a car whose model lacks one.
const Ref<CarPerformanceProfile_SO>& Lines::PerformanceProfile() const {
    const auto& model = carDatabase_SO->carModelSO;
    if (model && model->performanceProfile) return model->performanceProfile;
    throw std::logic_error("[CarUpgradeVariablesHolder] " + carDatabase_SO->name + " modelinin performans profili yok.");
}

// Level 2 with one star and two parts of 0.5 each makes 3 + 1 + 1 = 5. The sum is not capped here.
float Lines::GetFinalUpgradeLevel(CarUpgradeType type) const {
    const UpgradeVariable& line = *GetUpgradeVariableByType(type);
    float boost = 0;
    for (const auto& part : line.performancePartsHolder->GetUsingPerformanceParts()) boost += part->BoostLevel();
    return boost + line.StarUpIncludedLevel();
}

CarUpgradeLevels Lines::FinalUpgradeLevels() const {
    return CarUpgradeLevels::FromFinalUpgradeLevels([&](CarUpgradeType type) { return GetFinalUpgradeLevel(type); });
}

CarUpgradeLevels Lines::UpgradeLevelsWithoutPerformanceParts() const {
    return CarUpgradeLevels::FromFinalUpgradeLevels(
        [&](CarUpgradeType type) { return GetUpgradeVariableByType(type)->StarUpIncludedLevel(); });
}

float Lines::GetVehiclePointAtLevels(CarUpgradeLevels levels) const {
    return CarStatTable_SO::Instance()->GetVehiclePoint(PerformanceProfile(), levels);
}

float Lines::GetVehiclePointPerAverageLevel() const {
    return CarStatTable_SO::Instance()->GetVehiclePointPerAverageLevel(PerformanceProfile());
}

// Goes the other way round: the car's vehicle points, parts included, are looked up in its class
// to find the stage that matches them.
float Lines::GetAverageUpgradeLevel() const {
    return CarStatTable_SO::Instance()->GetClassAverageStageLevel(carDatabase_SO->CarClass(), GetVehiclePoint());
}

float Lines::GetTopSpeedKmh() const {
    return CarStatTable_SO::Instance()->GetEntry(PerformanceProfile()).TopSpeedKmh(FinalUpgradeLevels());
}

float Lines::GetStatValueAtLevels(CarUpgradeLevels levels, CarStatType stat) const {
    return CarStatTable_SO::Instance()->GetStatScore(PerformanceProfile(), levels, stat);
}

float Lines::GetStatValueByType(RaceType, CarStatType stat) const {
    return GetStatValueAtLevels(UpgradeLevelsWithoutPerformanceParts(), stat);
}

float Lines::GetFinalStatValueByType(RaceType, CarStatType stat) const {
    return GetStatValueAtLevels(FinalUpgradeLevels(), stat);
}

CarStatRange Lines::GetStatRange(RaceType, CarStatType stat) const {
    return {GetStatValueAtLevels(CarUpgradeLevels::Stock(), stat), GetStatValueAtLevels(CarUpgradeLevels::Max(), stat)};
}

// Only the upper end moves, by what the fitted parts add to the present score. If stock is 10, the
// maximum 50 and parts lift the car from 30 to 34, the range is 10 to 54.
CarStatRange Lines::GetStatRangeWithPerformanceParts(RaceType race, CarStatType stat) const {
    CarStatRange range = GetStatRange(race, stat);
    range.maxValue += GetFinalStatValueByType(race, stat) - GetStatValueByType(race, stat);
    return range;
}

float Lines::GetStatLevelByType(CarStatType stat) const {
    return WeightedFor(stat, [&](CarUpgradeType type) { return GetUpgradeVariableByType(type)->StarUpIncludedLevel(); });
}

float Lines::GetFinalStatLevelByType(CarStatType stat) const {
    return WeightedFor(stat, [&](CarUpgradeType type) { return GetFinalUpgradeLevel(type); });
}

// Stages start at 1, so 1 is taken off to let a stock car begin at 0 when the weights add up to 1.
// A level of 11 with a division of 20 gives 0.5. Stars and parts count too, and nothing holds the
// ratio at 1.
float Lines::GetFinalStatLevelRatioByType(CarStatType stat) const {
    return (GetFinalStatLevelByType(stat) - 1) / static_cast<float>(UpgradeRules().upgradeRangeDivision);
}

bool Lines::IsDefault() const {
    return std::ranges::all_of(kCarUpgradeTypes,
                               [&](CarUpgradeType type) { return GetUpgradeVariableByType(type)->IsDefault(); });
}

// Only the class ratios are copied. Init then makes new lines at level 0, so changing the clone
// leaves this car's upgrades alone.
Ref<Lines> Lines::Clone() const {
    const Ref<Lines> stock = New<Lines>();
    stock->statClassRatios = statClassRatios;
    stock->Init(carDatabase_SO);
    return stock;
}

// Resets the lines in place instead of replacing them, so a Ref to a line held elsewhere still
// points to the one in use.
void Lines::SetToDefaultValues() {
    for (auto& [type, line] : upgradeVariables) line->SetToDefaultValues();
}
