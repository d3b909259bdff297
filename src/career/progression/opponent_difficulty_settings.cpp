/*
 * Converts between a difficulty from 0 to 4 and the ratio of a rival's vehicle points to the
 * player's. Both directions read the same table as straight segments, so inside its range one
 * undoes the other. That needs strictly rising ratios, one per whole difficulty, which is checked
 * on loading and only logged.
 */
#include "career/progression/opponent_difficulty_settings.h"

#include "career/catalogue/race.h"
#include "foundation/helpers/required_asset.h"

DESCRIBE(OpponentDifficultySettings_SO) {
    FIELD(vehiclePointRatios);
    FIELD(reachTolerance);
    FIELD(difficultyStepBetweenOpponents);
    FIELD(allowSubstitution);
    FIELD(debugTestRace).MayBeEmpty();
    FIELD(debugPoliceTestRace).MayBeEmpty();
    FIELD(debugSpeedTrapTestRace).MayBeEmpty();
    FIELD(debugGameModeTestRaces);
}

const Ref<OpponentDifficultySettings_SO>& OpponentDifficultySettings_SO::Instance() {
    return RequiredAsset<OpponentDifficultySettings_SO>(ResourcesName);
}

float OpponentDifficultySettings_SO::GetVehiclePointRatio(float difficulty) const {
    const float within = Clamp(difficulty, 0, MaxDifficulty);
    // The cap lets difficulty 4 be read as the end of the last segment. With the default ratios,
    // 2.5 lies halfway from 1.03 to 1.1 and gives 1.065.
    const int below = std::min(ToInt(within), vehiclePointRatios.Count() - 2);
    return Lerp(vehiclePointRatios[below], vehiclePointRatios[below + 1], within - static_cast<float>(below));
}

float OpponentDifficultySettings_SO::GetDifficulty(float vehiclePointRatio) const {
    // The first ratio not below the argument ends its segment: by default 1.0 falls between 0.95
    // and 1.03 and gives 1.625.
    for (int i = 1; i < vehiclePointRatios.Count(); ++i)
        if (vehiclePointRatio <= vehiclePointRatios[i])
            return static_cast<float>(i - 1) + InverseLerp(vehiclePointRatios[i - 1], vehiclePointRatios[i], vehiclePointRatio);
    return MaxDifficulty;
}

Difficulty OpponentDifficultySettings_SO::GetDifficultyBand(float difficulty) {
    using enum Difficulty;
    return difficulty < 1 ? EASY : difficulty < 2 ? NORMAL : difficulty < 3 ? HARD : EXTREME;
}

void OpponentDifficultySettings_SO::OnLoaded() {
    const char* kind = "OpponentDifficultySettings_SO";
    // Returns here because the loop below reads every index up to MaxDifficulty.
    if (vehiclePointRatios.Count() != MaxDifficulty + 1)
        return LogError(Format("[{0}] {1}: d = 0..{2} için {3} oran gerekli.", kind, name, MaxDifficulty, MaxDifficulty + 1));
    for (int i = 0; i < MaxDifficulty; ++i)
        if (vehiclePointRatios[i] >= vehiclePointRatios[i + 1])
            LogError(Format("[{0}] {1}: oranlar kesin artan olmalı (d={2} → d={3}).", kind, name, i, i + 1));
}
