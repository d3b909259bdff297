// The player's level, and the experience that leads to the next one.
#pragma once

#include "engine/math/curve.h"
#include "foundation/save/saveable.h"
#include "foundation/save/variables.h"

// Saved with the global variables.
class PlayerLevelData : public ISetToDefaultValues {
public:
    Ref<IntVariable> currentLevel = New<IntVariable>();
    Ref<FloatVariable> xpGainedInThisLevel = New<FloatVariable>();
    Ref<FloatVariable> xpRequiredForNextLevel = New<FloatVariable>();  // follows from the level; not saved
    float LastXpGained = 0;

    float LevelPercantage() const { return std::min(xpGainedInThisLevel->Value / xpRequiredForNextLevel->Value, 1.f); }
    void SetToDefaultValues() override;
};

class PlayerLevelConstants_SO : public DataAsset {
public:
    Curve curve;  // the experience that a level takes
    float GetRequiredXPAtLevel(int level) const { return curve.At(static_cast<float>(level)); }
};
