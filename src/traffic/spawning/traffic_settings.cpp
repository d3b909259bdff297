#include "traffic/spawning/traffic_settings.h"

#include "engine/math/numbers.h"

DESCRIBE_ENUM(TrafficDensity, Low, Medium, High, LowMedium, MediumHigh);

DESCRIBE(TrafficSlotDistances) {
    Field("left", &TrafficSlotDistances::left);
    Field("middle", &TrafficSlotDistances::middle);
    Field("right", &TrafficSlotDistances::right);
    Field("rightMost", &TrafficSlotDistances::rightMost);
}

DESCRIBE(TrafficDensityPreset) {
    Field("density", &TrafficDensityPreset::density);
    Field("spacingMin", &TrafficDensityPreset::spacingMin);
    Field("spacingMax", &TrafficDensityPreset::spacingMax);
    Field("spawnInterval", &TrafficDensityPreset::spawnInterval);
    Field("maxSpawnPerTick", &TrafficDensityPreset::maxSpawnPerTick);
    Field("minDistanceFromPlayer", &TrafficDensityPreset::minDistanceFromPlayer);
    Field("maxDistanceFromPlayer", &TrafficDensityPreset::maxDistanceFromPlayer);
}

DESCRIBE(TrafficSettings_SO) {
    Field("leftKmh", &TrafficSettings_SO::leftKmh);
    Field("middleKmh", &TrafficSettings_SO::middleKmh);
    Field("rightKmh", &TrafficSettings_SO::rightKmh);
    Field("rightMostKmh", &TrafficSettings_SO::rightMostKmh);
    Field("defaultDensity", &TrafficSettings_SO::defaultDensity);
    Field("densityPresets", &TrafficSettings_SO::densityPresets);
    Field("oncomingDensityMultiplier", &TrafficSettings_SO::oncomingDensityMultiplier);
    Field("laneWallAvoidance", &TrafficSettings_SO::laneWallAvoidance);
    Field("raceStartFillMinAheadMeters", &TrafficSettings_SO::raceStartFillMinAheadMeters);
    Field("adaptiveSpeedEnabled", &TrafficSettings_SO::adaptiveSpeedEnabled);
    Field("adaptiveSpeedThresholdKmh", &TrafficSettings_SO::adaptiveSpeedThresholdKmh);
    Field("adaptiveSpeedBonusKmh", &TrafficSettings_SO::adaptiveSpeedBonusKmh);
    Field("reducedLaneSpawnChance", &TrafficSettings_SO::reducedLaneSpawnChance);
}

namespace {
constexpr float TrafficSlotDistances::*kDistanceOfSlot[] = {&TrafficSlotDistances::left, &TrafficSlotDistances::middle,
                                                            &TrafficSlotDistances::right, &TrafficSlotDistances::rightMost};
}

float TrafficSlotDistances::Get(TrafficLaneSlot slot) const { return this->*kDistanceOfSlot[SlotIndex(slot)]; }
void TrafficSlotDistances::Set(TrafficLaneSlot slot, float value) { this->*kDistanceOfSlot[SlotIndex(slot)] = value; }

float TrafficDensityPreset::MinSpacing(TrafficLaneSlot slot) const { return std::max(spacingMin.Get(slot), 1.f); }
float TrafficDensityPreset::MaxSpacing(TrafficLaneSlot slot) const { return std::max(MinSpacing(slot), spacingMax.Get(slot)); }
float TrafficDensityPreset::MeanSpacing(TrafficLaneSlot slot) const { return (MinSpacing(slot) + MaxSpacing(slot)) / 2; }

float TrafficDensityPreset::DrawSpacing(TrafficLaneSlot slot, float chance) const {
    return Lerp(MinSpacing(slot), MaxSpacing(slot), chance);
}

int TrafficDensityPreset::LaneCap(TrafficLaneSlot slot) const {
    const float cars = (maxDistanceFromPlayer + KeptBehindPlayer) / (MeanSpacing(slot) + CarPitchPadding);
    return Clamp(CeilToInt(cars), 1, MaxCarsPerLaneCeiling);
}

float TrafficSettings_SO::GetSpeedKmh(TrafficLaneSlot slot) const {
    return std::array{leftKmh, middleKmh, rightKmh, rightMostKmh}[SlotIndex(slot)];
}

bool TrafficSettings_SO::TryGetDensityPreset(TrafficDensity density, TrafficDensityPreset& preset) const {
    const auto row = std::ranges::find(densityPresets, density, &TrafficDensityPreset::density);
    preset = row == densityPresets.end() ? TrafficDensityPreset() : *row;
    return row != densityPresets.end();
}
