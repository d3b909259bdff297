// The game's achievements and leaderboards. What a store calls each stands in the settings:
//
//     "gameServices": { "first_win": { "Apple": "...", "Google": "..." } }
#pragma once

#include "engine/standard.h"

enum class GameServicesStore { None, Apple, Google };
enum class AchievementKind { Single, Incremental };
enum class LeaderboardKind { Cumulative, BestSingleRace };

// One achievement as a platform is told of it.
struct AchievementProgress {
    std::string Id;
    double Percent = 0;
    int Steps = 0, TotalSteps = 0;

    std::string ToText() const;
};

struct AchievementDefinition {
    std::string_view Key;
    AchievementKind Kind = AchievementKind::Single;
    int TotalSteps = 1;

    double PercentOf(double value) const;
    int StepsOf(double value) const;
    AchievementProgress ToProgress(std::string storeId, double value) const {
        return {std::move(storeId), PercentOf(value), StepsOf(value), TotalSteps};
    }
};

struct LeaderboardDefinition {
    std::string_view Key;
    LeaderboardKind Kind = LeaderboardKind::Cumulative;
};

class GameServicesCatalog {
public:
    static const std::array<AchievementDefinition, 21> Achievements;
    static const std::array<LeaderboardDefinition, 7> Leaderboards;

    static int IndexOfAchievement(std::string_view key);  // -1 for none
    static int IndexOfLeaderboard(std::string_view key);
    static std::string StoreId(GameServicesStore store, std::string_view key);  // empty: that store never hears of it
};
