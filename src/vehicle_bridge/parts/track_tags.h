#pragma once

#include "engine/standard.h"

// The tags by which cars and the triggers of a track know each other.
struct TrackTags {
    static constexpr std::string_view CheckPoint = "CheckPoint", DriftCheckPoint = "CheckPointsForDrift";
    static constexpr std::string_view Finish = "Finish", BrakeZone = "BrakeZone";
    static constexpr std::string_view Player = "Player", AICar = "AICar";
};
