// How good a rival is. Each race blends one row from the four of the table, which the race constants hold.
#pragma once

#include "foundation/helpers/difficulty_table.h"

struct RivalDifficultyRow {
    static constexpr float SqueezeLineCostAtMaxBravery = -25;

    float catchUp = 1;           // strength of the rubber band and of the push from behind; 0: none
    float leadSlowdownKmh = 0;   // when far ahead of the player; 0 also switches the absolute cap off
    float brakeCapability = 11;  // m/s², tyres and assist together
    float laneChangeEagerness = 1;
    float gapSafetyOffset = 0;  // m more that a gap must have; below 0 he accepts a scrape
    float bravery = 0;          // 0 to 1
    float engineTorqueMultiplier = 1;
    float lateralAgility = 1;          // above 1 he follows the plan's path directly
    bool ghostThroughTraffic = false;  // when far behind and unseen
    int lineMaxPasses = 3;             // cars that he passes between two lanes before he must leave that line
    float squeezeLineCost = 10;        // of such a line to the planner, at no bravery

    float EffectiveSqueezeLineCost() const;
    void SetEffectiveSqueezeLineCost(float cost);  // changes nothing at full bravery
    static RivalDifficultyRow Lerp(const RivalDifficultyRow& a, const RivalDifficultyRow& b, float t);
    std::string ToText() const;
};

class RivalDifficultyTable : public DifficultyTableBase<RivalDifficultyRow> {
public:
    RivalDifficultyRow easy{0.7f, 25, 10, 1, 0.2f, 0.1f, 1, 1, false, 1, 88.333336f};
    RivalDifficultyRow normal{1, 8, 11, 1, 0.05f, 0.5f, 1, 1, false, 2, 120};
    RivalDifficultyRow hard{1.3f, 0, 13, 1.2f, -0.1f, 0.75f, 1, 1, false, 4, 120};
    RivalDifficultyRow extreme{3, 0, 22, 2, -0.2f, 1, 1, 1, false, 6, 120};

    RivalDifficultyRow GetRow(int index) const override {
        return index == 0 ? easy : index == 1 ? normal : index == 2 ? hard : extreme;
    }
    RivalDifficultyRow Lerp(const RivalDifficultyRow& a, const RivalDifficultyRow& b, float t) const override {
        return RivalDifficultyRow::Lerp(a, b, t);
    }
};
