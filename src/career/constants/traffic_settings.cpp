/*
 * Describes the traffic tuning to the field system and turns a density preset into the spacing and
 * number of cars in a lane. Spacing flows one way: the authored minimum and maximum are first put
 * in order, then the mean, the drawn gap and the lane cap build on those results. Code that needs
 * spacing should therefore use these methods, not the raw fields.
 */
#include "career/constants/traffic_settings.h"

#include "engine/math/numbers.h"

DESCRIBE_ENUM(TrafficDensity, Low, Medium, High, LowMedium, MediumHigh);

DESCRIBE(TrafficSlotDistances) {
    FIELD(left);
    FIELD(middle);
    FIELD(right);
    FIELD(rightMost);
}

DESCRIBE(TrafficDensityPreset) {
    FIELD(density);
    FIELD(spacingMin);
    FIELD(spacingMax);
    FIELD(spawnInterval);
    FIELD(maxSpawnPerTick);
    FIELD(minDistanceFromPlayer);
    FIELD(maxDistanceFromPlayer);
}

DESCRIBE(TrafficSettings_SO) {
    FIELD(leftKmh);
    FIELD(middleKmh);
    FIELD(rightKmh);
    FIELD(rightMostKmh);
    FIELD(defaultDensity);
    FIELD(densityPresets);
    FIELD(oncomingDensityMultiplier);
    FIELD(laneWallAvoidance);
    FIELD(raceStartFillMinAheadMeters);
    FIELD(adaptiveSpeedEnabled);
    FIELD(adaptiveSpeedThresholdKmh);
    FIELD(adaptiveSpeedBonusKmh);
    FIELD(reducedLaneSpawnChance);
}

namespace {
// The order must match what SlotIndex returns, as must the array in GetSpeedKmh. Get and Set share
// this table, so they cannot disagree about a slot.
constexpr float TrafficSlotDistances::*kDistanceOfSlot[] = {&TrafficSlotDistances::left, &TrafficSlotDistances::middle,
                                                            &TrafficSlotDistances::right, &TrafficSlotDistances::rightMost};
}

float TrafficSlotDistances::Get(TrafficLaneSlot slot) const { return this->*kDistanceOfSlot[SlotIndex(slot)]; }
void TrafficSlotDistances::Set(TrafficLaneSlot slot, float value) { this->*kDistanceOfSlot[SlotIndex(slot)] = value; }

float TrafficDensityPreset::MinSpacing(TrafficLaneSlot slot) const { return std::max(spacingMin.Get(slot), 1.f); }
// Raised to the minimum when authored below it, so the range never runs backwards.
float TrafficDensityPreset::MaxSpacing(TrafficLaneSlot slot) const { return std::max(MinSpacing(slot), spacingMax.Get(slot)); }
float TrafficDensityPreset::MeanSpacing(TrafficLaneSlot slot) const { return (MinSpacing(slot) + MaxSpacing(slot)) / 2; }

float TrafficDensityPreset::DrawSpacing(TrafficLaneSlot slot, float chance) const {
    return Lerp(MinSpacing(slot), MaxSpacing(slot), chance);
}

int TrafficDensityPreset::LaneCap(TrafficLaneSlot slot) const {
    // For the High preset: (420 + 180) / (37.5 + 3.7) is about 14.6, so 15 cars. The clamp leaves
    // room for at least one car.
    const float cars = (maxDistanceFromPlayer + KeptBehindPlayer) / (MeanSpacing(slot) + CarPitchPadding);
    return Clamp(CeilToInt(cars), 1, MaxCarsPerLaneCeiling);
}

float TrafficSettings_SO::GetSpeedKmh(TrafficLaneSlot slot) const {
    return std::array{leftKmh, middleKmh, rightKmh, rightMostKmh}[SlotIndex(slot)];
}

bool TrafficSettings_SO::TryGetDensityPreset(TrafficDensity density, TrafficDensityPreset& preset) const {
    const auto row = std::ranges::find(densityPresets, density, &TrafficDensityPreset::density);
    // Overwrites the caller's preset even on failure. An empty one carries the density Low, so
    // only the returned bool tells whether a row was found.
    preset = row == densityPresets.end() ? TrafficDensityPreset() : *row;
    return row != densityPresets.end();
}
