// What all parts of a driver have in common.
//
// They measure in the frame of the car's lane: a lateral is metres to the right of the lane's middle, a forward distance metres
// along the lane from the car. Speeds are m/s unless their names say km/h.
#pragma once

#include "race_ai/core/rival_tuning.h"
#include "traffic/lanes/flat_geometry.h"

namespace RaceAI {

class RivalDriver;

inline constexpr float kNoLimit = std::numeric_limits<float>::max();
inline constexpr float kKmhPerMps = 3.6f;

class DriverPart {
public:
    explicit DriverPart(RivalDriver& driver);
    DriverPart(const DriverPart&) = delete;

protected:
    RivalDriver& driver;
    const RivalTuning& tuning;
};

// A stretch across the road.
struct Band {
    float min = 0, max = 0;

    static Band Around(float middle, float half) { return {middle - half, middle + half}; }
    static Band Between(float a, float b) { return {std::min(a, b), std::max(a, b)}; }
    float Middle() const { return (min + max) / 2; }
    float Width() const { return max - min; }
    Band Widened(float by) const { return {min - by, max + by}; }
    Band With(float lateral) const { return {std::min(min, lateral), std::max(max, lateral)}; }
    Band Shifted(float by) const { return {min + by, max + by}; }
    bool Overlaps(Band other) const { return max > other.min && min < other.max; }  // touching is not enough
    bool Contains(Band other) const { return other.min >= min && other.max <= max; }
    float Nearest(float lateral) const { return Clamp(lateral, min, max); }
    float DistanceTo(float lateral) const { return std::abs(lateral - Nearest(lateral)); }
};

// What a value lies beyond a threshold on either side of 0, with its sign.
inline float Excess(float value, float threshold) { return Sign(value) * std::max(0.f, std::abs(value) - threshold); }
// Degrees as seen from above; positive when `to` points to the right of `from`.
inline float FlatAngle(Vector3 from, Vector3 to) {
    return std::atan2(FlatDot(RightOf(from), to), FlatDot(from, to)) * kToDegrees;
}

inline void CountDown(float& timer, float seconds) {
    if (timer > 0) timer -= seconds;
}
// Counts while something holds, and begins anew when it does not.
inline void CountWhile(bool holds, float& timer, float seconds) { timer = holds ? timer + seconds : 0; }
inline void Shift(std::optional<float>& lateral, float by) {
    if (lateral) *lateral += by;
}

}  // namespace RaceAI
