#pragma once

#include "career/catalogue/race_types.h"
#include "engine/standard.h"

class AnalyticsEvent;

// Reports the player's progress in short with each session, so that lost events and wiped saves can be told, and keeps the user
// properties of his garage up to date. It never fails.
class AnalyticsGameState {
public:
    static constexpr int GarageSize = 5;  // cars that the report names

    static void OnSession();
    static AnalyticsEvent BuildSnapshot();
    static std::string CategoryCode(RaceCategory category);
    static void RefreshGarageUserProperties();
    static void RefreshNoAds();
};
