#pragma once

#include "engine/math/random.h"
#include "presentation/impacts/impact_fx_settings.h"

// From the speeds of a contact to an intensity of 0 to 1, and from that to a number of particles.
class ImpactFxMath {
public:
    static constexpr float MsToKmh = 3.6f;
    static constexpr float FloorIntensity = 0.05f;  // of whatever passes a threshold

    static float Ramp(float value, float min, float full);
    static float ImpactIntensity(float normalSpeedMs, float deltaVMs, float minNormalKmh, float fullNormalKmh, float minDeltaVKmh,
                                 float fullDeltaVKmh);
    static float ImpactIntensity(float normalSpeedMs, float deltaVMs, const ImpactFxSettings_SO& settings);
    static float SlideIntensity(float slideSpeedMs, const ImpactFxSettings_SO& settings);
    static int Count(float intensity, CountRange range, float multiplier);  // at least 1, unless one of the factors is 0
};

inline float Within(Vector2 range, float share) { return Lerp(range.x, range.y, share); }
inline float AnyWithin(Vector2 range) { return Random::Range(range.x, range.y); }
