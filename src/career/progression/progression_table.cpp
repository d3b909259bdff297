// The progression model's table: what each race of the chapters expects and pays.
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "career/progression/progression_model.h"
#include "career/progression/track_time_model.h"
#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/performance/car_stat_table.h"
#include "cars/upgrades/car_upgrade_manager.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/helpers/required_asset.h"

DESCRIBE_ENUM(ProgressionValueSource, Authored, Model);
DESCRIBE_ENUM(DifficultyAnchor, Car, Garage, Fixed);
DESCRIBE(ProgressionCategorySources) {
    FIELD(Category);
    FIELD(Cash);
    FIELD(Mastery);
    FIELD(Difficulty);
    FIELD(Time);
    FIELD(Risk);
}
DESCRIBE(ProgressionChapterPower) {
    FIELD(ReferenceCar);
    FIELD(StartLevel);
    FIELD(EndLevel);
    FIELD(BudgetLevel);
    FIELD(Shape);
    FIELD(BudgetMultiplier);
    FIELD(GrindShare);
    FIELD(MasteryGold);
}
DESCRIBE(ProgressionCategoryRules) {
    FIELD(Category);
    FIELD(Weight);
    FIELD(ProgressCurve);
    FIELD(Participation);
    FIELD(LoseMultiplier);
    FIELD(MasteryCashRatio);
    FIELD(Difficulty);
}
DESCRIBE(RiskScoreTrafficFactor) {
    FIELD(Density);
    FIELD(Multiplier);
}
// The table, the building flag and the difficulty object are left out: they are made at run time
// from the fields below.
DESCRIBE(ProgressionModel_SO) {
    FIELD(sources);
    FIELD(chapters);
    FIELD(categories);
    FIELD(trackTime);
    FIELD(contentVersion);
    FIELD(nonChapterModelCategories);
    FIELD(nonChapterDifficultyByProgress);
    FIELD(humanAllowanceRatio);
    FIELD(timeSlackByDifficulty);
    FIELD(masteryTimeFactors);
    FIELD(timeRoundingSeconds);
    FIELD(useGhostTimeTargets);
    FIELD(ghostDriverRatioByDifficulty);
    FIELD(simulatedHumanLossRatio);
    FIELD(simulatedHumanSigmaRatio);
    FIELD(riskScoreTargetMultiplier);
    FIELD(riskScorePerSecondByDifficulty);
    FIELD(riskScoreVehiclePointExponent);
    FIELD(riskScoreTrafficFactors);
    FIELD(crashBudgetByDifficulty);
}

namespace {

// The mastery tiers of one race that pay cash: how many there are, and the sum of their authored
// amounts.
struct CashTiers {
    float count = 0, authoredSum = 0;
};
CashTiers CashTiersOf(const Race_SO_Base& race) {
    CashTiers tiers;
    // In other star modes no tier counts, which makes the star weight in SolveUnit 0.
    if (race.raceCategoryListHolder->starMode != RaceStarMode::Mastery) return tiers;
    for (const MasteryTier& tier : race.masteryTiers) {
        // Gold doesn't come out of the cash budget. Tiers of 500 cash, 700 cash and 10 gold give a
        // count of 2 and a sum of 1200.
        if (tier.rewardCurrency != LocalCurrencyType::CASH) continue;
        tiers.count += 1;
        tiers.authoredSum += static_cast<float>(tier.rewardAmount);
    }
    return tiers;
}

std::string ShortModelName(std::string name) {
    constexpr std::string_view kEnding = " Model SO";
    // Cuts the first match wherever it stands, and leaves a name without it as it is.
    if (const size_t at = name.find(kEnding); at != name.npos) name.erase(at, kEnding.size());
    return name;
}

}  // namespace

ProgressionValueSource ProgressionCategorySources::Get(ProgressionValue value) const {
    // The order has to follow the enumerators of ProgressionValue, since the value itself is the
    // index.
    const std::array byValue{Cash, Mastery, Difficulty, Time, Risk};
    // A negative value becomes a huge size_t in the cast, so this one test catches both ends.
    if (static_cast<size_t>(value) >= byValue.size())
        throw std::out_of_range("value: the progression model has none of that number");
    return byValue[static_cast<size_t>(value)];
}

const Ref<ProgressionModel_SO>& ProgressionModel_SO::Instance() { return RequiredAsset<ProgressionModel_SO>(ResourcesName); }

bool ProgressionModel_SO::UsesModel(const Ref<RaceCategory_SO_Base>& category, ProgressionValue value) const {
    // Outside the chapters the answer is no, even when sources lists the category as Model.
    if (!category.As<ChapterRaceCategoryListHolder_SO>()) return false;
    const auto entry = std::ranges::find(sources, category->raceCategory, &ProgressionCategorySources::Category);
    return entry != sources.end() && entry->Get(value) == ProgressionValueSource::Model;
}

// --- reading ---

const RaceEntry* ProgressionModel_SO::TryGetEntry(const Race& race) {
    const auto& races = GetTable().Races;
    const auto found = races.find(race);
    return found == races.end() ? nullptr : &found->second;
}

const RaceEntry& ProgressionModel_SO::GetEntry(const Race& race) {
    if (const RaceEntry* entry = TryGetEntry(race)) return *entry;
    throw std::logic_error("[ProgressionModel_SO] " + race->name + " modelin yarışlarında yok (chapter kategorisi değil).");
}

float ProgressionModel_SO::GetBaseCash(const Ref<RaceCategoryListHolder_SO>& series, int raceIndex, bool isWin) {
    const RaceEntry& entry = GetEntry(series->raceSOList[raceIndex]);
    return isWin ? entry.WinCash : entry.LoseCash;
}

int ProgressionModel_SO::GetMasteryRewardAmount(const Race& race, int tierIndex) {
    const MasteryTier& tier = race->masteryTiers[tierIndex];
    if (!UsesModel(race->raceCategoryListHolder, ProgressionValue::Mastery)) return tier.rewardAmount;
    // The amount is for one tier: a race with two cash tiers pays it twice, as SolveUnit counts on
    // when it multiplies by the number of tiers.
    if (tier.rewardCurrency == LocalCurrencyType::CASH) return GetEntry(race).MasteryCash;
    if (tier.rewardCurrency == LocalCurrencyType::GOLD) return GetEntry(race).MasteryGold;
    throw std::logic_error(Format("[{0}] {1}: tier {2} para birimi {3} modelde yok.", "ProgressionModel_SO", race->name,
                                  tierIndex, tier.rewardCurrency));
}

// --- building ---

float ProgressionModel_SO::Progress(int raceIndex, int raceCount) {
    // A series of one race counts as its own start, which also avoids a division by zero. In a
    // series of five, index 2 gives 0.5.
    return raceCount < 2 ? 0 : static_cast<float>(raceIndex) / static_cast<float>(raceCount - 1);
}

// With a step of 50, 125 becomes 100 and 175 becomes 200, since 2.5 goes to 2 and 3.5 to 4. The
// step must not be 0.
float ProgressionModel_SO::Round(float value, float step) { return step * RoundHalfEven(value / step); }

float ProgressionModel_SO::UniformVehiclePoint(const Ref<CarDatabase_SO>& car, float level) {
    return CarStatTable_SO::Instance()->GetVehiclePoint(car->carModelSO->performanceProfile, CarUpgradeLevels::Uniform(level));
}

float ProgressionModel_SO::ExpectedVehiclePointAt(int chapterIndex, float progress) const {
    const ProgressionChapterPower& power = chapters[chapterIndex];
    // The shape bends the way between the two levels: from 0 to 4 with a linear shape, progress
    // 0.5 expects level 2 on the four lines.
    return UniformVehiclePoint(power.ReferenceCar, Lerp(power.StartLevel, power.EndLevel, power.Shape.At(progress)));
}

float ProgressionModel_SO::UpgradeCost(CarClass carClass, float level) {
    float cost = 0;
    for (CarUpgradeType type : kCarUpgradeTypes)
        for (int stage = 1; stage <= CarUpgradeLevels::MaxLevel; ++stage) {
            // The share of this stage that the level covers. Level 2.5 pays stages 1 and 2 in
            // full, half of stage 3 and nothing beyond.
            const float bought = Clamp01(level - static_cast<float>(stage - 1));
            cost += bought * static_cast<float>(CarUpgradePriceCalculator::GetUpgradePrice(carClass, type, stage));
        }
    return cost;
}

const ProgressionCategoryRules* ProgressionModel_SO::FindRules(RaceCategory category) const {
    const auto rules = std::ranges::find(categories, category, &ProgressionCategoryRules::Category);
    return rules == categories.end() ? nullptr : &*rules;
}

// The cash for a win of weight 1 with which the chapter's races pay the target in all. Odd jobs come on top.
float ProgressionModel_SO::SolveUnit(const ChapterHolder_SO& chapter, int chapterIndex, float target) const {
    // The target equals the authored cash plus the unit times modelWeight, so the loop sorts what
    // a player is expected to earn into those two sums. allWeight counts both kinds as if the
    // model paid them.
    float allWeight = 0, modelWeight = 0, authoredCash = 0;
    for (const auto& series : chapter.GetAllRaceCategoryListHolders()) {
        const ProgressionCategoryRules* rules = FindRules(series->raceCategory);
        // FastBuck takes no part in solving the unit, yet AddChapter still prices its races with
        // that unit if the category has rules.
        if (!rules || series->raceCategory == RaceCategory::FastBuck) continue;
        for (int i = 0; i < series->RaceCount(); ++i) {
            const CashTiers tiers = CashTiersOf(*series->raceSOList[i]);
            const float winWeight = rules->WeightAt(Progress(i, series->RaceCount())) * rules->Participation;
            const float starWeight = winWeight * rules->MasteryCashRatio * tiers.count;
            allWeight += winWeight + starWeight;
            // Wins and stars have their own sources, so one series may pay authored wins and model
            // stars or the other way round.
            if (UsesModel(series, ProgressionValue::Cash)) modelWeight += winWeight;
            else authoredCash += rules->Participation * series->GetAuthoredCashRewardValue(i, series->carClass, true);
            if (UsesModel(series, ProgressionValue::Mastery)) modelWeight += starWeight;
            else authoredCash += rules->Participation * tiers.authoredSum;
        }
    }
    // With nothing paid by the model there is no modelWeight to divide by. The unit then spreads
    // the target over the authored races' weights too, and is 0 when there are no weights at all.
    if (modelWeight <= 0) return allWeight > 0 ? target / allWeight : 0;
    // Equality is refused as well, because the unit would come out as 0. With a target of 100000,
    // 20000 authored and a model weight of 16, the unit is 5000.
    if (authoredCash >= target)
        throw std::logic_error(
            Format("[{0}] Ch{1}: authored gelir ({2:0}) bütçe hedefini ({3:0}) aşıyor; model kaynaklı ödül 0'a iniyor.",
                   "ProgressionModel_SO", chapterIndex + 1, authoredCash, target));
    return (target - authoredCash) / modelWeight;
}

void ProgressionModel_SO::AddChapter(Table& to, const ChapterHolder_SO& chapter, int chapterIndex) const {
    const ProgressionChapterPower& power = chapters[chapterIndex];
    const auto& car = power.ReferenceCar;
    // Has to come before costUpTo and the vehicle points, which read the car.
    if (!car) throw std::logic_error(Format("[{0}] Ch{1}: referans araba atanmamış.", "ProgressionModel_SO", chapterIndex + 1));
    // Counted from the start level, since the player is expected to own those upgrades already:
    // from 1 to 4 it covers stages 2 to 4.
    const auto costUpTo = [&](float level) {
        return UpgradeCost(car->CarClass(), level) - UpgradeCost(car->CarClass(), power.StartLevel);
    };
    const float budget = costUpTo(power.BudgetLevel) * power.BudgetMultiplier;
    // The grind share is taken off first: a budget of 100000 with a share of 0.2 leaves 80000 for
    // the races in SolveUnit.
    const float unit = SolveUnit(chapter, chapterIndex, budget * (1 - power.GrindShare));
    // The values are matched to the members of ChapterSummary by position, so a change of order
    // there has to be made here too.
    to.Chapters.push_back({chapterIndex, ShortModelName(car->carModelSO->name), costUpTo(power.EndLevel),
                           costUpTo(power.BudgetLevel), budget, unit, UniformVehiclePoint(car, power.StartLevel),
                           UniformVehiclePoint(car, power.EndLevel)});

    for (const auto& series : chapter.GetAllRaceCategoryListHolders()) {
        const ProgressionCategoryRules* rules = FindRules(series->raceCategory);
        for (int i = 0; rules && i < series->RaceCount(); ++i) {
            RaceEntry entry{.Chapter = chapterIndex, .Progress = Progress(i, series->RaceCount())};
            // Participation is missing here on purpose of the sum: it lowers the weights in
            // SolveUnit, so a series driven by half pays more per race through a higher unit.
            const float cash = unit * rules->WeightAt(entry.Progress);
            const float gold =
                Lerp(static_cast<float>(power.MasteryGold[0]), static_cast<float>(power.MasteryGold[1]), entry.Progress);
            entry.ExpectedVehiclePoint = ExpectedVehiclePointAt(chapterIndex, entry.Progress);
            entry.Difficulty = Clamp(rules->Difficulty.At(entry.Progress), 0, 4);
            // Rounded after the unit is solved, so a chapter's real total can differ a little from
            // its target. The amounts below start from the unrounded cash, so their errors don't
            // add up.
            entry.WinCash = Round(cash, CashRounding);
            entry.LoseCash = Round(cash * rules->LoseMultiplier, CashRounding);
            entry.MasteryCash = ToInt(Round(cash * rules->MasteryCashRatio, CashRounding));
            entry.MasteryGold = ToInt(Round(gold, GoldRounding));
            // Worked out even when the series takes its times from the authored data. A throw in
            // here fails the whole table.
            entry.MainTimeTarget = MainTimeTarget(series->raceSOList[i], entry.ExpectedVehiclePoint, entry.Difficulty);
            // A race that stands in more than one series keeps the entry written last.
            to.Races[series->raceSOList[i]] = entry;
        }
    }
}

ProgressionModel_SO::Table ProgressionModel_SO::BuildTable() const {
    const auto& holders = AllRaceListHolders_SO::Instance()->allChaptersHolder->chapterHolderSos;
    if (chapters.Count() != holders.Count())
        throw std::logic_error(Format("[{0}] {1} chapter gücü girilmiş, oyunda {2} chapter var.", "ProgressionModel_SO",
                                      chapters.Count(), holders.Count()));
    Table built;
    // Going in order puts the summary of chapter c at index c.
    for (int c = 0; c < holders.Count(); ++c) AddChapter(built, *holders[c], c);
    return built;
}

const ProgressionModel_SO::Table& ProgressionModel_SO::GetTable() {
    if (table) return *table;
    // The exchange sets the flag and tests its old value in one step. A read of the table from
    // inside BuildTable finds it set and throws instead of recursing without end.
    if (std::exchange(building, true))
        throw std::logic_error("[ProgressionModel_SO] tablo kurulurken kendini istedi (authored ödül yolu modele dönüyor).");
    try {
        table = BuildTable();
    } catch (...) {
        // Without this reset the next read would report recursion and hide the real fault. The
        // table is still empty, so that read tries the build again.
        building = false;
        throw;
    }
    building = false;
    return *table;
}
