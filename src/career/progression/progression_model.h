/*
 * Turns the settings of a model asset into the numbers of single races: cash, mastery rewards,
 * difficulty, time and score targets. A read such as GetEntry goes through GetTable, which on
 * first use walks the chapters, solves one cash unit per chapter and fills an entry for each race
 * whose category has rules. The table is kept until Invalidate, so a setting changed later reaches
 * it after that call. Rival strength, and time targets tied to the player, are worked out anew per
 * call from the car given. Races outside the chapters have no entry and take their difficulty from
 * a curve.
 */
#pragma once

#include "career/progression/progression_records.h"
#include "engine/assets/asset.h"

class ChapterHolder_SO;
class DynamicDifficulty;
class ObjectiveBase;
class RaceCategoryListHolder_SO;
class RaceCategory_SO_Base;
class Race_SO_Base;
class TrackTimeModel_SO;
enum class DynamicDifficultyType;

// The career in numbers. From each chapter's reference car it works out how strong the player will be at every race, what the
// race pays so that the chapter pays for the car's upgrades, and what it asks in time and score. Faults of the content throw.
class ProgressionModel_SO : public DataAsset {
public:
    using Race = Ref<Race_SO_Base>;
    static constexpr const char* ResourcesName = "Progression Model";
    static constexpr int CashRounding = 50, GoldRounding = 5;
    static const Ref<ProgressionModel_SO>& Instance();

    // An entry that names just its category leaves the five values at Authored, the zero
    // enumerator, and a category that is missing here counts as authored too.
    List<ProgressionCategorySources> sources{
        {RaceCategory::Career}, {RaceCategory::ClickBait}, {RaceCategory::SkillMoves}, {RaceCategory::FastBuck}};
    // Matched to the game's chapters by position, counted from 0, so the order has to follow
    // theirs; BuildTable throws when the counts differ.
    List<ProgressionChapterPower> chapters;  // one for each
    // Races of a category without rules get no table entry, so GetEntry throws for them.
    List<ProgressionCategoryRules> categories;
    Ref<TrackTimeModel_SO> trackTime;
    std::string contentVersion;
    // Read for series outside the chapters; FastBuck inside a chapter goes by sources instead.
    List<RaceCategory> nonChapterModelCategories{RaceCategory::FastBuck, RaceCategory::DareYou};
    Curve nonChapterDifficultyByProgress = Curve::Linear({{0, 0.5f}, {1, 3}});

    // Times
    float humanAllowanceRatio = 0.1f;
    Curve timeSlackByDifficulty = Curve::Linear({{0, 0.3f}, {4, 0.05f}});
    // Indexed by mastery tier, so a race with a time objective on its third tier needs a third
    // factor here.
    List<float> masteryTimeFactors{0.92f, 0.85f};
    float timeRoundingSeconds = 0.5f;
    // Switches MainTimeTarget from the player's expected strength plus allowance and slack to a
    // rival's strength plus the ghost driver's loss.
    bool useGhostTimeTargets = false;
    Curve ghostDriverRatioByDifficulty = Curve::Linear({{0, 0.22f}, {4, 0.05f}});
    float simulatedHumanLossRatio = 0.1f, simulatedHumanSigmaRatio = 0.07f;

    // Scores and crashes
    float riskScoreTargetMultiplier = 1;
    Curve riskScorePerSecondByDifficulty = Curve::Linear({{0, 475}, {4, 951}});
    // Below 1, so the score target grows more slowly than the vehicle point: twice the points make
    // this factor about 1.62 times as large.
    float riskScoreVehiclePointExponent = 0.7f;
    List<RiskScoreTrafficFactor> riskScoreTrafficFactors{{TrafficDensity::Low, 0.4f},
                                                         {TrafficDensity::LowMedium, 0.5f},
                                                         {TrafficDensity::Medium, 0.6f},
                                                         {TrafficDensity::MediumHigh, 0.68f},
                                                         {TrafficDensity::High, 0.78f}};
    Curve crashBudgetByDifficulty = Curve::Linear({{0, 3.5f}, {4, 1.5f}});

    // --- The table, built when it is first read (progression_table.cpp) ---

    bool UsesModel(const Ref<RaceCategory_SO_Base>& category, ProgressionValue value) const;  // only in chapters
    // The reference points into the table and dangles after Invalidate.
    const RaceEntry& GetEntry(const Race& race);
    const RaceEntry* TryGetEntry(const Race& race);  // null outside the table
    float GetBaseCash(const Ref<RaceCategoryListHolder_SO>& series, int raceIndex, bool isWin);
    int GetMasteryRewardAmount(const Race& race, int tierIndex);
    float GetExpectedVehiclePoint(const Race& race) { return GetEntry(race).ExpectedVehiclePoint; }
    const List<ChapterSummary>& GetChapterSummaries() { return GetTable().Chapters; }
    // The next read builds the table again. Pointers and references taken from the old one end
    // here, while the object that Difficulty made stays.
    void Invalidate() { table.reset(); }

    // Without the table, for those who make the races.
    const ProgressionCategoryRules* FindRules(RaceCategory category) const;  // null when it has none
    float ExpectedVehiclePointAt(int chapterIndex, float progress) const;
    static float UniformVehiclePoint(const Ref<CarDatabase_SO>& car, float level);
    static float Progress(int raceIndex, int raceCount);
    static float UpgradeCost(CarClass carClass, float level);
    static float Round(float value, float step);  // halves to the even step

    // --- Rivals (progression_rivals.cpp) ---

    Ref<DynamicDifficulty> Difficulty();
    bool UsesModelDifficulty(const Ref<RaceCategoryListHolder_SO>& category) const;
    bool UsesModelDifficulty(const Race& race) const;
    float GetRaceDifficulty(const Race& race);  // 0 to 4
    DifficultyAnchor GetAnchor(const Race& race) const;
    bool IsAnchoredToPlayer(const Race& race) const;
    float AnchorVehiclePoint(const Race& race, const Ref<CarDatabase_SO>& car);
    float AnchorVehiclePoint(const Race& race, float playerVehiclePoint, CarClass playerClass);
    float TargetVehiclePoint(const Race& race, float anchorVehiclePoint, int slotOffset);
    float GetOpponentTargetVehiclePoint(const Race& race, int slotOffset, float playerVehiclePoint, CarClass playerClass);
    float PlayerDifficulty(const Race& race, const Ref<CarDatabase_SO>& car);  // as hard as it is with that car
    float PlayerDifficulty(const Race& race, float playerVehiclePoint, CarClass playerClass);
    static std::optional<float> GarageVehiclePoint(const Ref<RaceCategoryListHolder_SO>& category, CarClass carClass);
    static std::optional<DifficultyAnchor> AnchorOf(DynamicDifficultyType type);

    // --- Targets (progression_targets.cpp) ---

    TrackTimeModel_SO& TrackTime() const;
    float TrackSeconds(const Race& race, float vehiclePoint) const;
    float GetTimeTarget(const Race& race, const Ref<const ObjectiveBase>& objective, float authoredSeconds,
                        const Ref<CarDatabase_SO>& car);
    bool TimeTargetNeedsCar(const Race& race) const;
    static bool HasTimeTarget(const Race& race);
    static bool IsTimedDelivery(const Race& race);
    bool UsesTrackDeliveryTime(const Race& race) const;
    float GetDeliveryTimeLimit(const Race& race, const Ref<CarDatabase_SO>& car);
    float RoundTime(float seconds) const { return Round(seconds, timeRoundingSeconds); }
    float GetRiskScoreTarget(const Race& race, float authoredScore);
    float RiskScoreTrafficMultiplier(TrafficDensity density) const;
    float RiskScoreVehiclePointFactor(float vehiclePoint) const;
    float RiskScorePerSecond(float difficulty) const { return riskScorePerSecondByDifficulty.At(difficulty); }
    float GhostDriverRatio(float difficulty) const { return ghostDriverRatioByDifficulty.At(difficulty); }
    float CrashBudget(float difficulty) const { return crashBudgetByDifficulty.At(difficulty); }

private:
    struct Table {
        std::unordered_map<Race, RaceEntry> Races;
        List<ChapterSummary> Chapters;
    };
    const Table& GetTable();
    Table BuildTable() const;
    void AddChapter(Table& to, const ChapterHolder_SO& chapter, int chapterIndex) const;
    float SolveUnit(const ChapterHolder_SO& chapter, int chapterIndex, float target) const;
    float MainTimeTarget(const Race& race, float expectedVehiclePoint, float raceDifficulty) const;
    float TierTimeTarget(const Race& race, float main, int tier) const;

    // Empty until the first read, after Invalidate, and when a build has failed.
    std::optional<Table> table;
    // True while BuildTable runs, so that GetTable can tell a call from inside the build.
    bool building = false;
    Ref<DynamicDifficulty> difficulty;
};
