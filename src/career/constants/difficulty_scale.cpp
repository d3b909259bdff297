/*
 * Converts between differences in strength and the scale from 0 to 4 by straight lines between
 * five marks, chosen by game mode and class. GetValue04FromOffset goes one way and
 * GetDiffOffsetFrom04 the other; FindFault checks beforehand that the tables suit both.
 */
#include "career/constants/difficulty_scale.h"

DESCRIBE(ClassDifficulty) {
    FIELD(DifficultyTable);
    FIELD(DifficultyTableMinMax);
}
DESCRIBE(GameModeDifficultyData) { FIELD(GameModeDifficulties).Saved("d"); }

std::array<float, 5> ClassDifficulty::Marks(CarClass carClass) const {
    const auto& labels = DifficultyTable.at(static_cast<size_t>(carClass));
    const auto& ends = DifficultyTableMinMax.at(static_cast<size_t>(carClass));
    return {ends[0], labels[0], labels[1], labels[2], ends[1]};
}

float GameModeDifficultyData::GetValue04FromOffset(float difference, GameMode gameMode, CarClass carClass) const {
    const auto marks = GameModeDifficulties.At(gameMode).Marks(carClass);
    const float within = std::max(difference <= marks[4] ? difference : marks[4], marks[0]);  // not a number: the hardest
    // With marks -2, 0, 1, 3 and 5, a difference of 2 lies in band 2, halfway from 1 to 3, and
    // gives 2.5. Where two marks are equal, SafeRatio adds 0 instead of dividing by zero.
    size_t band = 0;
    while (band < 3 && within > marks[band + 1]) ++band;
    return static_cast<float>(band) + SafeRatio(within - marks[band], marks[band + 1] - marks[band]);
}

float GameModeDifficultyData::GetDiffOffsetFrom04(float value, GameMode gameMode, CarClass carClass) const {
    if (GameModeDifficulties.Empty()) {
        LogError("GameModeDifficultiesData.GameModeDifficulties is null. "
                 "Orvan açıldıktan sonra en az bir kez Play yapılması gerekiyor.");
        return 0;
    }
    const auto marks = GameModeDifficulties.At(gameMode).Marks(carClass);
    // Only the band is limited, not the value: with the same marks, 5 uses band 3 and runs on past
    // the last mark to 3 + 2 * 2 = 7.
    const auto band = static_cast<size_t>(std::clamp(ToInt(value), 0, 3));
    return LerpUnclamped(marks[band], marks[band + 1], value - static_cast<float>(band));
}

std::string GameModeDifficultyData::FindFault() const {
    for (GameMode gameMode : EnumValues<GameMode>()) {
        const ClassDifficulty* table = GameModeDifficulties.Find(gameMode);
        if (!table) return Format("{0} has no table", gameMode);
        for (CarClass carClass : EnumValues<CarClass>()) {
            const auto marks = table->Marks(carClass);
            const bool finite = std::ranges::all_of(marks, [](float mark) { return std::isfinite(mark); });
            // Neighbouring marks may be equal, so 0, 0, 1, 2, 2 passes; only a line that falls
            // somewhere or is flat throughout is refused. Finiteness is tested too because a NaN
            // would upset the sort check.
            if (!finite || !std::ranges::is_sorted(marks) || marks[0] == marks[4])
                return Format("the line of class {0} in {1} does not rise", carClass, gameMode);
        }
    }
    return {};
}
