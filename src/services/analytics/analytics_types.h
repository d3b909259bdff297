// What reports are told apart by. Sinks send the names; content holds the numbers.
#pragma once

#include "engine/standard.h"
#include "foundation/types/races.h"

enum class AnalyticsScreenType {
    main_menu,
    daily_reward,
    garage_mm,
    garage,
    blueprints,
    upgrade,
    customize,
    ultimate_season,
    race,
    race_start_screen,
    ads,
    store,
    cars,
    fuel,
    pilot,
    ticketpopup
};
enum class AnalyticsStarUpState { star_up, star_up_ready };
enum class AnalyticsSoundState { on, off };
enum class AnalyticsRaceState { win, lose, retry, quit, start_first_time, skip };
enum class AnalyticsRewardedButtonState { click, watched, quitted };
enum class AnalyticsRaceCategoryState { unlocked, played, click, enter, close };

struct RaceFinishedInfo {
    std::string Category;  // its label
    GameMode Mode = GameMode::StandardStreetRace;
    bool Won = false;
    std::string Result;
    bool IsMiniBossWin = false;  // a won race of a chapter's boss list, but not against the team's leader
    int PlayedRaceCount = 0;
    bool IsStoryRace = false;  // of the career
};
