// Between the scale of difficulties, 0 to 4, and how many upgrade levels the rivals are ahead of the player.
#pragma once

#include "engine/core/object.h"
#include "engine/core/ordered_map.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"

struct DifficultyEnumWithStrengthDifference {
    ::Difficulty Difficulty = ::Difficulty::EASY;
    float StrengthDifference = 0;  // average upgrade levels: the target's less the player's
};

// A line for each car class, from D to S, of differences in strength.
struct ClassDifficulty {
    std::array<std::array<float, 3>, 5> DifficultyTable{};        // where NORMAL, HARD and EXTREME begin
    std::array<std::array<float, 2>, 5> DifficultyTableMinMax{};  // what counts as 0 and as 4

    std::array<float, 5> Marks(CarClass carClass) const;  // the differences at 0, 1, 2, 3 and 4
};

class GameModeDifficultyData : public Object {
public:
    OrderedMap<GameMode, ClassDifficulty> GameModeDifficulties;

    // Both throw for a game mode without a table.
    float GetValue04FromOffset(float difference, GameMode gameMode, CarClass carClass) const;
    float GetDiffOffsetFrom04(float value, GameMode gameMode, CarClass carClass) const;
    static float SafeRatio(float numerator, float denominator) { return denominator > 0.000001f ? numerator / denominator : 0; }
    std::string FindFault() const;  // empty when every game mode has a table whose lines rise
};
