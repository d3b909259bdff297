// What the planner has decided for the next seconds: a path across the road, and a speed for each step. Times count from when it
// was made.
#pragma once

#include "race_ai/planning/race_planner_math.h"

namespace RaceAI {

struct RacePlan {
    struct Segment {
        enum class Kind { Stop, Drift, Move };  // ends a lateral motion; a small correction; a change of lanes
        Kind kind = Kind::Drift;
        float start = 0;  // s
        float from = 0, to = 0;
        float startSpeed = 0;  // of a stop with its sign
        float duration = 0;    // s, of a drift
    };
    struct Sample {
        float lateral = 0, speed = 0;
    };

    float target = 0;  // the lateral to make for now
    bool targetIsLine = false;
    float scrapeAllowance = 0;  // m by which it lets the bodies overlap
    float stepTime = 0;
    float acceleration = 0;  // that it has counted on
    LateralModel model;
    std::vector<Segment> segments;
    std::vector<float> path, speeds;     // at each step, from the start to the horizon
    std::optional<float> escapeLateral;  // of its first move
    float escapeStart = 0;               // s

    int Steps() const { return static_cast<int>(path.size()) - 1; }
    const Segment& SegmentAt(float time) const;
    Sample LateralAt(float time) const;
    float SpeedAt(float time) const;
    void Shift(float by);
};

}  // namespace RaceAI
