#pragma once

#include "engine/core/object.h"

class CarDatabase_SO;

enum class OpponentMatchStatus {
    Ok,                           // the authored car reaches the target
    ClampedWithinTolerance,       // or comes near enough
    Substituted,                  // another car does
    ClampedLocked,                // a boss keeps his car, although it does not
    ClampedSubstitutionDisabled,  // so does everybody, by the settings
    ClampedNoCandidate            // no car does: this is the nearest
};

// What the matchmaker has chosen for one rival.
struct OpponentSlotPlan {
    Ref<CarDatabase_SO> AuthoredCar, Car;
    float Level = 0;  // of all four upgrade lines, 0 to 5
    float TargetVehiclePoint = 0, VehiclePoint = 0;
    float TargetDifficulty = 0, Difficulty = 0;  // 0 to 4, for the player's car
    OpponentMatchStatus Status = OpponentMatchStatus::Ok;

    bool NeedsWarning() const {
        return Status != OpponentMatchStatus::Ok && Status != OpponentMatchStatus::ClampedWithinTolerance;
    }
};
