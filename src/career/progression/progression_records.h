// What the progression model is told, and what it works out.
#pragma once

#include "career/catalogue/race_types.h"
#include "engine/core/object.h"
#include "engine/math/curve.h"

class CarDatabase_SO;

enum class ProgressionValueSource { Authored, Model };
enum class ProgressionValue { Cash, Mastery, Difficulty, TimeTarget, RiskScoreTarget };
// What rivals are measured against: the player's car, his garage as the series last saw it, or what the model expects of him.
enum class DifficultyAnchor { Car, Garage, Fixed };

struct ProgressionCategorySources {
    RaceCategory Category = RaceCategory::FastBuck;
    ProgressionValueSource Cash{}, Mastery{}, Difficulty{}, Time{}, Risk{};

    ProgressionValueSource Get(ProgressionValue value) const;
};

// Levels are those of all four upgrade lines, 0 to 5.
struct ProgressionChapterPower {
    Ref<CarDatabase_SO> ReferenceCar;
    float StartLevel = 0, EndLevel = 4;  // expected at the first and the last race of a series
    float BudgetLevel = 5;               // that the chapter's cash pays for
    Curve Shape = Curve::Linear({{0, 0}, {1, 1}});
    float BudgetMultiplier = 1;
    float GrindShare = 0;                    // of the budget, left to races that repeat
    std::array<int, 2> MasteryGold{15, 25};  // at the first and the last race
};

// The curves go over a series, from 0 to 1.
struct ProgressionCategoryRules {
    RaceCategory Category = RaceCategory::FastBuck;
    float Weight = 1;  // of its cash
    Curve ProgressCurve = Curve::Linear({{0, 0.8f}, {1, 1.2f}});
    float Participation = 1;  // how much of it a player is expected to drive
    float LoseMultiplier = 0.2f;
    float MasteryCashRatio = 1;
    Curve Difficulty = Curve::Constant(1);

    float WeightAt(float progress) const { return Weight * ProgressCurve.At(progress); }
};

struct RiskScoreTrafficFactor {
    TrafficDensity Density = TrafficDensity::Low;
    float Multiplier = 1;
};

struct RaceEntry {
    int Chapter = 0;
    float Progress = 0;  // in its series, 0 to 1
    float ExpectedVehiclePoint = 0;
    float Difficulty = 0;  // 0 to 4
    float WinCash = 0, LoseCash = 0;
    int MasteryCash = 0, MasteryGold = 0;
    float MainTimeTarget = 0;  // s; not a number when it has none
};

struct ChapterSummary {
    int Chapter = 0;
    std::string ReferenceCar;
    float UpgradeCost = 0, BudgetUpgradeCost = 0;  // from the start level to the end level, and to the budget level
    float Budget = 0;
    float Unit = 0;  // cash for a win of weight 1
    float StartVehiclePoint = 0, EndVehiclePoint = 0;
};
