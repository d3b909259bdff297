#pragma once

#include "engine/math/numbers.h"

// Four rows of tuning that stand for the difficulties 0.5, 1.5, 2.5 and 3.5, blended in between.
template <class Row>
class DifficultyTableBase {
public:
    virtual ~DifficultyTableBase() = default;

    // For those who tune the game: a fixed difficulty, as a row from 1 to 4 or else on the scale from 0 to 4.
    bool overrideDifficulty = false;
    int overridePick = 0;
    float overrideDifficulty04 = 1.5f;

    virtual Row GetRow(int index) const = 0;
    virtual Row Lerp(const Row& a, const Row& b, float t) const = 0;

    Row Evaluate(float difficulty04) const {
        float place = Clamp(difficulty04 - 0.5f, 0, 3);
        int row = std::min(ToInt(place), 2);
        return Lerp(GetRow(row), GetRow(row + 1), place - static_cast<float>(row));
    }
    static float Resolve04(float difficulty04) { return Clamp(difficulty04, 0, 4); }
    float OverrideValue04() const { return overridePick ? static_cast<float>(overridePick) - 0.5f : overrideDifficulty04; }
};
