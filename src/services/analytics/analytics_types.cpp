/*
 * Attaches names to six enums, so that their values can be turned into text; each list repeats the
 * enumerators of the header, so a new one has to be added in both places.
 */
#include "services/analytics/analytics_types.h"

#include "engine/members/describe.h"

DESCRIBE_ENUM(AnalyticsScreenType, main_menu, daily_reward, garage_mm, garage, blueprints, upgrade, customize, ultimate_season,
              race, race_start_screen, ads, store, cars, fuel, pilot, ticketpopup);
DESCRIBE_ENUM(AnalyticsStarUpState, star_up, star_up_ready);
DESCRIBE_ENUM(AnalyticsSoundState, on, off);
DESCRIBE_ENUM(AnalyticsRaceState, win, lose, retry, quit, start_first_time, skip);
DESCRIBE_ENUM(AnalyticsRewardedButtonState, click, watched, quitted);
DESCRIBE_ENUM(AnalyticsRaceCategoryState, unlocked, played, click, enter, close);
