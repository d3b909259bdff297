// How the planner thinks that things move: its own car across the road, others along and across it. Metres and seconds.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

inline constexpr float kDodgeGap = 1.5f;                // m left to an obstacle when dodging it or braking fully
inline constexpr float kDodgeReactionTime = 0.3f;       // s
inline constexpr float kStaticClearance = 0.15f;        // m kept beside what stands
inline constexpr float kStaticLeaveTime = 1.5f;         // s earlier that what stands must be gone round
inline constexpr float kLineLaneSpacing = 5;            // m: lanes farther apart have no line between them to drive on
inline constexpr float kPoliceSqueezeClosing = 19.44f;  // m/s up to which police squeeze past a car

// A move sideways that speeds up, cruises and comes to rest.
struct LateralModel {
    float acceleration = 1, stop = 1, cruise = 1;
    bool profiled = false;  // otherwise moves are timed as if all of them were made at the cruising speed

    struct Progress {
        float distance = 0, speed = 0;
        float total = 0;  // s that the whole move takes
    };
    Progress Profile(float time, float shift, float startSpeed) const;
    float MoveTime(float shift, float startSpeed) const;
};

// Something that keeps its speed, or brakes down to a floor.
struct ForwardMotion {
    float distance = 0, speed = 0;
    float deceleration = 0, floor = 0;

    float PositionAt(float time) const;
    float SpeedAt(float time) const { return deceleration > 0 ? std::max(floor, speed - deceleration * time) : speed; }
    // The highest speed from which a car that brakes so hard stays behind it, when it has got down to `speedThen`.
    float StopCap(float speedThen, float brake, float room) const;
};

// Something that moves sideways.
struct LateralMotion {
    enum class Kind : uint8_t { Stays, Slides, Settles };
    static constexpr float kGrowth = 0.4f;  // m/s by which the doubt about it grows on each side

    Kind kind = Kind::Stays;
    float centre = 0, half = 0, speed = 0;
    float parameter = 0;  // of a slide its deceleration; of settling the offset that is left to settle
    float recoverTime = std::numeric_limits<float>::infinity();  // from then on it may be back in its lane
    float laneLateral = 0, recoverHalf = 0;

    bool Moves() const { return kind != Kind::Stays; }
    float LateralAt(float time, float scale) const;
    Band Between(float from, float to, float growth = kGrowth) const;  // wide enough for a slow and a fast version of it
};

// Progress counts fully up to `start`, then less and less.
struct HorizonDiscount {
    float start = 0, horizon = 0, endWeight = 1;

    float Weight(float time) const { return start >= horizon ? 1 : Remap(time, start, horizon, 1, endWeight); }
    float Integral(float from, float to) const;
    float MeanWeight(float from, float to) const { return from >= to ? 1 : Integral(from, to) / (to - from); }
};

// What the car has been seen to do at full throttle.
struct AccelerationEstimate {
    static constexpr int kLeastSamples = 25;

    float value = 0;  // m/s²
    int samples = 0;

    void Add(float sample);                    // unless no car can have done that
    float ToPlanWith(float configured) const;  // a measurement only ever lowers it
};

}  // namespace RaceAI
