// The way of the flying camera: the waypoints of one lane, from one piece of road to the next.
#pragma once

#include "bench/autopilot/lane_path.h"

struct WaypointPath {
    LanePath path;
    std::string message;  // what was found, for the log

    bool IsLongEnough() const { return path.Points().Count() > 1 && path.Length() > 100; }
};

// From that piece of "Lane_1" and so on which begins nearest to a point.
WaypointPath BuildLanePath(Vector3 near, int laneIndex);
