// Driving on the line between two lanes, through between their cars. A rival may pass only so many that way; then he must go back
// into a lane and stay off the lines for a while.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

inline bool IsSplitClosingSpeed(float closing, const RivalTuning& tuning) {
    return closing * kKmhPerMps >= tuning.raceSplitMinClosingKmh && closing * kKmhPerMps <= tuning.raceSplitMaxClosingKmh;
}
// Of the allowed overlap: less of it the faster a car is passed.
inline float SplitOverlapShare(float closing, const RivalTuning& tuning) {
    return Remap(closing * kKmhPerMps, tuning.raceSplitLooseClosingKmh, tuning.raceSplitTightClosingKmh, 1, 0.7f);
}

class RaceSplit : public DriverPart {
public:
    using DriverPart::DriverPart;

    bool IsEnabled() const;
    bool IsBanned() const;
    bool IsActive() const;    // the car has been sent to its target
    float Allowance() const;  // m by which it may overlap each of the two cars

    // Without a plan. Both answer the lateral to make for, or nothing.
    std::optional<float> TryBegin();
    std::optional<float> Continue();
    float SlalomTarget(float line) const;  // a little beside it, clear of the nearest cars

    // The limit
    bool HasLines() const;
    bool IsOnLine() const;
    void CountPass() { ++passed; }
    void TickLimit(float seconds);

    void Shift(float by);
    void Clear();

private:
    struct Split {
        float line = 0, target = 0;
        float leastError = 0;  // m: the nearest that the car has come to its target
    };

    std::optional<float> FindLine() const;
    bool IsPassable(float line) const;
    bool HasCarToPass(float line) const;
    float DistanceToLane() const;

    std::optional<Split> split;
    int passed = 0;
    bool mustLeave = false;
    double bannedUntil = -1;
    float inLaneFor = 0;  // s
};

}  // namespace RaceAI
