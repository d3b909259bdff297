/*
 * Holds the fixed lists of achievements and leaderboards, finds entries by key, and turns a raw
 * value into percent and steps. The index found here is also the slot in which GameServices keeps
 * the progress, while the key leads to the store's own id in the settings.
 */
#include "challenges/achievements/game_services_catalog.h"

#include "engine/members/describe.h"
#include "engine/text/format.h"
#include "foundation/helpers/settings.h"

DESCRIBE_ENUM(GameServicesStore, None, Apple, Google);

namespace {

constexpr AchievementDefinition Counted(std::string_view key, int steps) { return {key, AchievementKind::Incremental, steps}; }

// Goes through the list from the front, so if a key stood there twice, the later entry would never
// be found.
int IndexOfKey(const auto& definitions, std::string_view key) {
    const auto found = std::ranges::find_if(definitions, [&](const auto& definition) { return definition.Key == key; });
    return found == definitions.end() ? -1 : static_cast<int>(found - definitions.begin());
}

}  // namespace

// The size in the header has to change along with the list. With too few entries it would still
// compile, and leave achievements with an empty key at the end.
const std::array<AchievementDefinition, 21> GameServicesCatalog::Achievements = {{
    {"first_win"},
    {"boss_down"},
    {"chapter_closed"},
    Counted("street_legend", 5),
    Counted("boss_hunter", 10),  // all that the career has
    Counted("star_collector", 150),
    {"close_call"},
    Counted("thread_the_needle", 1000),
    Counted("slipstreamer", 300),
    Counted("spotless", 500),
    Counted("trading_paint", 50),
    {"redline"},
    {"on_fire"},
    Counted("cant_catch_me", 25),
    Counted("handle_with_care", 10),
    Counted("smile_for_the_camera", 10),
    Counted("jack_of_all_trades", 8),
    Counted("collector", 10),
    {"class_s"},
    {"maxed_out"},
    Counted("hard_shoulder", 10),
}};

const std::array<LeaderboardDefinition, 7> GameServicesCatalog::Leaderboards = {{
    {"career_earnings"},
    {"race_wins"},
    {"near_miss_kings"},
    {"distance_driven"},
    {"police_escapes"},
    {"risk_score_record", LeaderboardKind::BestSingleRace},
    {"near_miss_record", LeaderboardKind::BestSingleRace},
}};

int GameServicesCatalog::IndexOfAchievement(std::string_view key) { return IndexOfKey(Achievements, key); }
int GameServicesCatalog::IndexOfLeaderboard(std::string_view key) { return IndexOfKey(Leaderboards, key); }

// Without a store the key serves as the id, so the log shows every entry. For a real store a
// missing setting gives an empty id, and the flush skips that entry.
std::string GameServicesCatalog::StoreId(GameServicesStore store, std::string_view key) {
    return store == GameServicesStore::None ? std::string(key) : Setting("gameServices")[key].Get(EnumName(store), "");
}

std::string AchievementProgress::ToText() const { return Format("{0} {1:0.##}% ({2}/{3})", Id, Percent, Steps, TotalSteps); }

// A single achievement is all or nothing. A counted one grows evenly and stops at 100: 75 of 150
// is 50 percent, and so is half a step of one.
double AchievementDefinition::PercentOf(double value) const {
    if (Kind == AchievementKind::Single) return value >= 1 ? 100 : 0;
    return std::clamp(value / TotalSteps * 100, 0.0, 100.0);
}

// Fractions are cut off, so 12.9 of 300 steps is 12, though the percentage still counts the 0.9.
// Clamping before the cast keeps large values within an int.
int AchievementDefinition::StepsOf(double value) const { return static_cast<int>(std::clamp<double>(value, 0, TotalSteps)); }
