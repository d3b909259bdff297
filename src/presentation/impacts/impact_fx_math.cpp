/*
 * Maps contact speeds in m/s onto intensities through thresholds in km/h, and intensities onto
 * particle counts.
 */
#include "presentation/impacts/impact_fx_math.h"

// Reaching the minimum gives 0.05 at once, so it can be told from 0, which means nothing to show.
// Between 10 and 60 km/h, 35 gives 0.525.
float ImpactFxMath::Ramp(float value, float min, float full) {
    if (value < min) return 0;
    return min >= full ? 1 : Remap(value, min, full, FloorIntensity, 1);
}

float ImpactFxMath::ImpactIntensity(float normalSpeedMs, float deltaVMs, float minNormalKmh, float fullNormalKmh,
                                    float minDeltaVKmh, float fullDeltaVKmh) {
    // The stronger of the two measures counts, so either one can trigger an effect alone.
    return std::max(Ramp(normalSpeedMs * MsToKmh, minNormalKmh, fullNormalKmh),
                    Ramp(deltaVMs * MsToKmh, minDeltaVKmh, fullDeltaVKmh));
}

float ImpactFxMath::ImpactIntensity(float normalSpeedMs, float deltaVMs, const ImpactFxSettings_SO& settings) {
    return ImpactIntensity(normalSpeedMs, deltaVMs, settings.minNormalSpeedKmh, settings.fullNormalSpeedKmh,
                           settings.minDeltaVKmh, settings.fullDeltaVKmh);
}

float ImpactFxMath::SlideIntensity(float slideSpeedMs, const ImpactFxSettings_SO& settings) {
    return Ramp(slideSpeedMs * MsToKmh, settings.minSlideSpeedKmh, settings.fullSlideSpeedKmh);
}

int ImpactFxMath::Count(float intensity, CountRange range, float multiplier) {
    if (intensity <= 0 || multiplier <= 0) return 0;
    // A range of 4 to 20 at intensity 0.5 and multiplier 0.5 gives 12 * 0.5 = 6. Small products
    // are raised to 1.
    return std::max(RoundToInt(Lerp(static_cast<float>(range[0]), static_cast<float>(range[1]), intensity) * multiplier), 1);
}
