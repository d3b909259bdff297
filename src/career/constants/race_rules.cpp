/*
 * Describes the fields of the race rule settings and holds the small sums and lookups that read
 * them. The calculations are const, work on the settings alone and remember nothing between calls,
 * so they can be asked in any order. Numbers outside the tuned range are clamped or carried on
 * past the end of a list, and a bonus without an entry gets a fallback. Only an unknown reason to
 * continue throws.
 */
#include "career/constants/race_rules.h"

#include "career/catalogue/objective_base.h"
#include "cars/catalogue/car_database.h"

DESCRIBE(CrashSettings) {
    FIELD(tapDeltaVKmh);
    FIELD(heavyDeltaVKmh);
    FIELD(seriousCrashDeltaVKmh);
    FIELD(crashMergeWindowSeconds);
    FIELD(scrapeMaxDeltaVKmh);
    FIELD(scrapeCrashFractionPerSecond);
    FIELD(massFactorByKg);
    FIELD(propDamageFactor);
    FIELD(trafficLayers);
    FIELD(vehicleLayers);
}
DESCRIBE(EmergencyLanePoliceModeToggle) {
    FIELD(gameMode);
    FIELD(policeChaseInEmergencyLane);
}
DESCRIBE(EmergencyLanePoliceSettings) {
    FIELD(secondsToTrigger);
    FIELD(heatRateByDifficulty);
    FIELD(drainPerSecond);
    FIELD(policeDifficulty04);
    FIELD(policeCount);
    FIELD(spawnDistances);
    // The car and the template may both be left empty in content, so whoever reads them has to
    // cope with an empty reference.
    FIELD(policeCar).MayBeEmpty();
    FIELD(policeTemplate).MayBeEmpty();
    FIELD(laneEdgeOffset);
    FIELD(maxEdgeOffset);
    FIELD(detectionInterval);
}
DESCRIBE(RiskScoreComboSource) {
    FIELD(bonusType);
    FIELD(drivesCombo);
}
DESCRIBE(InRaceBonusSettings) {
    FIELD(cashPerPoint);
    FIELD(priority);
    FIELD(skarvoltPoints);
    FIELD(skarvoltSameRivalCooldown);
    FIELD(tradingPaintPoints);
    FIELD(tradingPaintLayers);
    FIELD(tradingPaintMinRelativeSpeed);
    FIELD(tradingPaintSameCarCooldown);
    FIELD(tradingPaintMinSpeedKmh);
    FIELD(nearMissPoints);
    FIELD(nearMissMinSpeedKmh);
    FIELD(draftPointsPerSecond);
    FIELD(draftMinSpeedKmh);
    FIELD(draftStartSeconds);
    FIELD(vehicleContactLayers);
    FIELD(draftContactBlockSeconds);
    FIELD(speedPoints);
    FIELD(speedMaxSpeedRatio);
    FIELD(speedSeconds);
    FIELD(cleanRacePoints);
    FIELD(cleanRaceSeconds);
    FIELD(cleanRaceMinSpeedKmh);
    FIELD(difficultyBasePoints);
    FIELD(difficultyNormalMultiplier);
    FIELD(difficultyHardMultiplier);
    FIELD(difficultyExtremeMultiplier);
    FIELD(riskScoreSources);
}
DESCRIBE(SpeedTrapSettings) {
    FIELD(trapCount);
    FIELD(startMarginMeters);
    FIELD(trapTargetFactorMin);
    FIELD(trapTargetFactorMax);
    FIELD(curvatureWindowMeters);
    FIELD(maxHeadingDeltaDeg);
    FIELD(trapTargetRoundingKmh);
}
DESCRIBE(RaceContinueSettings) {
    FIELD(maxContinuesPerRace);
    FIELD(autoGameOverDelay);
    FIELD(cancelShowDelay);
    FIELD(cancelFadeDuration);
    FIELD(policeRespawnBehindDistance);
    FIELD(policeGraceAfterContinue);
    FIELD(conditionGraceAfterContinue);
    FIELD(countdownStepSeconds);
    FIELD(fadeBlinkPeriod);
    FIELD(fadeAlphaMinMax);
    FIELD(fadeSwapPeriod);
}
// Reason is not listed: it belongs to the request being served and is not tuned.
DESCRIBE(RaceContinueOffer) {
    FIELD(enabled);
    FIELD(titleTerm);
    FIELD(icon);
    FIELD(showRewarded);
    FIELD(showCancel);
    FIELD(showBonusText);
    FIELD(bonusSeconds);
    FIELD(bustReduceRatio);
    FIELD(restoreCrashes);
    FIELD(fadeColorLeft);
    FIELD(fadeColorRight);
    FIELD(fadeMidAlpha);
    FIELD(fadeSwapSides);
    FIELD(fadeRandomColors);
}
DESCRIBE(RaceContinueModeSettings) {
    FIELD(gameMode);
    FIELD(timeUp);
    FIELD(busted);
    FIELD(conditionFailed);
}
DESCRIBE(DriftSettings) {
    FIELD(NotDriftingTimePercentage);
    FIELD(DriftScoreClassTargetMultipliers);
}

float CrashSettings::Severity(float deltaVKmh) const {
    // Rises in a straight line between the two speeds: with 5 and 40, a change of 22.5 km/h gives
    // 17.5 / 35 = 0.5. The floor of 0.1 keeps the divisor positive when the heavy speed is not
    // above the tap speed.
    return Clamp01((deltaVKmh - tapDeltaVKmh) / std::max(heavyDeltaVKmh - tapDeltaVKmh, 0.1f));
}

// Those for whom the list has no place stand behind the last one, further from the player.
float EmergencyLanePoliceSettings::GetSpawnDistance(int policeIndex) const {
    // An empty list also gives 0 here, so car 0 stands at the fallback of 180 and car 1 at 195.
    // policeIndex counts from 0 and must not be negative.
    const int last = std::max(spawnDistances.Count() - 1, 0);
    const float listed = spawnDistances.empty() ? 180 : spawnDistances[std::min(policeIndex, last)];
    // The sign keeps extra cars on the side of the last entry. With {180, -30}, car 2 stands at
    // -30 - 15 = -45 and car 3 at -60.
    return listed + Sign(listed) * ExtraSpawnSpacing * static_cast<float>(std::max(policeIndex - last, 0));
}

float EmergencyLanePoliceSettings::GetHeatRate(float raceDifficulty04) const {
    if (heatRateByDifficulty.empty()) return 1;
    const int last = heatRateByDifficulty.Count() - 1;
    // Entry i belongs to difficulty i + 0.5, hence the shift. With the default list, difficulty 2
    // gives place 1.5, halfway between 1 and 1.25, so 1.125. Below 0.5 the first entry holds, and
    // past the end the last one.
    const float place = Clamp(raceDifficulty04 - 0.5f, 0, static_cast<float>(last));
    const int below = ToInt(place), above = std::min(below + 1, last);
    return std::max(Lerp(heatRateByDifficulty[below], heatRateByDifficulty[above], place - static_cast<float>(below)), 0.f);
}

bool EmergencyLanePoliceSettings::IsEscapeObjective(const Ref<ObjectiveBase>& objective) {
    return !objective || objective->ObjectiveType() == ObjectiveType::EscapeFromPoliceObjective;
}

float InRaceBonusSettings::GetDifficultyMultiplier(::Difficulty difficulty) const {
    switch (difficulty) {
        case ::Difficulty::NORMAL: return difficultyNormalMultiplier;
        case ::Difficulty::HARD: return difficultyHardMultiplier;
        case ::Difficulty::EXTREME: return difficultyExtremeMultiplier;
        // Any other label earns nothing.
        default: return 0;
    }
}

int InRaceBonusSettings::GetPriority(InGameBonusType bonusType) const {
    const int place = priority.IndexOf(bonusType);
    // A bonus that is not listed sorts behind all listed ones.
    return place < 0 ? std::numeric_limits<int>::max() : place;
}

const RiskScoreComboSource* InRaceBonusSettings::TryGetRiskScoreSource(InGameBonusType bonusType) const {
    const auto source = std::ranges::find(riskScoreSources, bonusType, &RiskScoreComboSource::bonusType);
    // Points into the list itself, so it must not be kept across a change of riskScoreSources. If
    // a type has two rows, the first one counts.
    return source == riskScoreSources.end() ? nullptr : &*source;
}

const Ref<RaceContinueOffer>& RaceContinueModeSettings::Get(RaceContinueReason reason) const {
    switch (reason) {
        case RaceContinueReason::TimeUp: return timeUp;
        case RaceContinueReason::Busted: return busted;
        case RaceContinueReason::ConditionFailed: return conditionFailed;
    }
    // Reached only by a value outside the three cases. Without a default label, a compiler can
    // warn when a new reason is not handled above.
    throw std::out_of_range(Format("reason: {0} is no reason to continue", reason));
}
