// How hard the police press. Each chase blends one row from the four of the table, which the race constants hold.
#pragma once

#include "foundation/helpers/difficulty_table.h"

struct PoliceDifficultyRow {
    // Factors on the profile and on the common settings
    float speedBonus = 1, catchUp = 1, ramImpactSpeed = 1, rearRamForce = 1, sidePushForce = 1, ramEngageDistance = 1;
    float frontBrakeCheck = 1, bustedDuration = 1, bustedDrain = 1;
    // What the scaled profile gets as it is
    float pitPressStrength = 1, laneMerge = 1, lateralApproachSpeed = 1, contactHoldTime = 1;
    float bravery = 0, brakeCapability = 0, rearPressure = 0, engineTorqueMultiplier = 1;

    static PoliceDifficultyRow Lerp(const PoliceDifficultyRow& a, const PoliceDifficultyRow& b, float t);
};

class PoliceDifficultyTable : public DifficultyTableBase<PoliceDifficultyRow> {
public:
    PoliceDifficultyRow easy{0.75f, 0.7f, 0.3f, 0, 0, 0.7f, 0.6f, 1.6f, 1, 0, 0, 0.5f, 0};
    PoliceDifficultyRow normal{1, 1, 0.7f, 0.5f, 0.1f, 1, 1, 1, 1, 0.25f, 0.6f, 0.5f, 0.4f};
    PoliceDifficultyRow hard{1.15f, 1.2f, 1.45f, 1.4f, 0.5f, 1.3f, 1.6f, 0.85f, 1, 0.6f, 0.85f, 0.8f, 2.5f};
    PoliceDifficultyRow extreme{1.5f, 1.6f, 1.8f, 1.75f, 1.6f, 1.7f, 2, 0.5f, 0.5f, 0.95f, 0.75f, 1, 10};

    // The difficulty, from 0 to 4, from which each behaviour is allowed at all
    float rearRammingUnlock04 = 0, ramPushForceUnlock04 = 0, pitSpinUnlock04 = 1, sidePushUnlock04 = 0;
    float sideCrowdingUnlock04 = 0, frontCutInUnlock04 = 0, frontBrakeCheckUnlock04 = 0;

    PoliceDifficultyRow GetRow(int index) const override {
        return index == 0 ? easy : index == 1 ? normal : index == 2 ? hard : extreme;
    }
    PoliceDifficultyRow Lerp(const PoliceDifficultyRow& a, const PoliceDifficultyRow& b, float t) const override {
        return PoliceDifficultyRow::Lerp(a, b, t);
    }
};
