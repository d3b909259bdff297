// What keeps the code apart: no include circles, and folders that know only those below them.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

namespace {

namespace fs = std::filesystem;

fs::path Sources() {
    for (fs::path at = fs::read_symlink("/proc/self/exe"); at != at.root_path(); at = at.parent_path())
        if (fs::exists(at / "src/engine/standard.h")) return at / "src";
    throw std::runtime_error("the sources are missing above the tests");
}

using Includes = std::map<std::string, std::vector<std::string>>;

Includes Read() {
    Includes includes;
    const fs::path root = Sources();
    for (const auto& entry : fs::recursive_directory_iterator(root)) {
        if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp") continue;
        auto& own = includes[fs::relative(entry.path(), root).generic_string()];
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);)
            if (line.starts_with("#include \"")) own.push_back(line.substr(10, line.rfind('"') - 10));
    }
    return includes;
}

TEST(Includes, HaveNoCircles) {
    const Includes includes = Read();
    ASSERT_GT(includes.size(), 10u);
    std::map<std::string, int> state;  // 1: on the way down, 2: done
    std::vector<std::string> way;
    std::function<void(const std::string&)> walk = [&](const std::string& file) {
        auto found = includes.find(file);
        if (found == includes.end() || state[file] == 2) return;
        way.push_back(file);
        if (state[file] == 1) {
            ADD_FAILURE() << testing::PrintToString(way);
        } else {
            state[file] = 1;
            for (const std::string& next : found->second) walk(next);
            state[file] = 2;
        }
        way.pop_back();
    };
    for (const auto& [file, own] : includes) walk(file);
}

// What still runs against the order of the folders, and why. It may only get shorter.
const std::set<std::string> kUpwards = {
    // The start calls every manager, and the save holds every database.
    "app/boot/global_manager_after_fetch.cpp ui/tutorial/tutorial_manager.h",
    "app/boot/reference_manager_global.cpp ui/tutorial/tutorial_manager.h",
    "app/save/save_manager.cpp ui/tutorial/tutorial_save_database.h",
    // Two of those databases ask the save whether and where they are kept.
    "challenges/achievements/game_services_hooks.cpp app/save/save_manager.h",
    "services/analytics/analytics_variables.cpp app/save/save_manager.h",
    // The constants of cars lead on to those of races, and prices follow from what a race pays.
    "cars/catalogue/car_system_constants_holder.cpp career/catalogue/category_unlocks.h",
    "cars/catalogue/car_system_constants_holder.cpp career/constants/race_constants.h",
    "cars/catalogue/car_system_constants_holder.cpp career/progression/driver_constants.h",
    "cars/catalogue/cash_constants.cpp career/catalogue/all_race_list_holders.h",
    "cars/catalogue/cash_constants.cpp career/catalogue/race.h",
    // An objective says what a race asks, and also judges it.
    "career/plan/race_maker.cpp race/objectives/delivery_objective.h",
    // A season begins its challenges, and what is done of them is part of the player's state.
    "economy/seasons/season_pass_manager.cpp challenges/game/season_challenge_service.h",
    "foundation/holders/global_variables_holder.cpp challenges/session/save_data.h",
    // No pause stops a race against other people.
    "foundation/time/time_manager.cpp career/active_race/active_race_variables_holder.h",
    // Cameras and engines find the race's other managers in its registry.
    "presentation/car_sound/engines/engine_sound_manager.cpp race/core/car_race_position_calculator.h",
    "presentation/car_sound/engines/engine_sound_manager.cpp race/core/reference_manager_racing_system.h",
    "presentation/race_cameras/finish/game_over_camera.cpp race/core/reference_manager_racing_system.h",
    "presentation/race_cameras/finish/game_over_camera.cpp race/track/car_check_point_controller.h",
    "presentation/race_cameras/rig/cam_rig_manager.cpp race/core/reference_manager_racing_system.h",
    // Traffic makes way for rivals and throws sparks; both of them in turn look out for traffic.
    "traffic/car/traffic_car.cpp race_ai/core/rival_ai.h",
    "traffic/car/traffic_car_hits.cpp presentation/impacts/impact_fx_system.h",
    "traffic/car/traffic_car_hits.cpp race_ai/core/rival_ai.h",
    "traffic/recording/traffic_recorder.cpp race_ai/core/rival_ai.h",
    "traffic/spawning/impact_forecast.cpp race_ai/core/rival_ai.h",
    "traffic/spawning/spawn_points.cpp race_ai/core/rival_ai.h",
};

// The folders that a table in docs/ lists, from the bottom up. Its head says where they are: "in `src/`".
std::map<std::string, int> ReadFloors(const std::string& pageName, const std::string& within) {
    std::map<std::string, int> floors;
    std::ifstream page(Sources().parent_path() / "docs" / pageName);
    std::string line;
    while (std::getline(page, line) && !line.starts_with("| in `" + within + "` |")) {
    }
    while (std::getline(page, line) && line.starts_with('|')) {
        const std::string folders = line.substr(0, line.find('|', 1));
        const std::regex folder("`(\\w+)/`");
        for (std::sregex_iterator at(folders.begin(), folders.end(), folder), end; at != end; ++at)
            floors.emplace((*at)[1], static_cast<int>(floors.size()));
    }
    return floors;
}

TEST(Includes, GoDownTheFloors) {
    const std::map<std::string, int> floors = ReadFloors("architecture.md", "src/");
    const auto floorOf = [&](const std::string& file) {
        const auto found = floors.find(file.substr(0, file.find('/')));
        return found == floors.end() ? -1 : found->second;
    };
    std::set<std::string> upwards;
    for (const auto& [file, own] : Read()) {
        if (file.find('/') == file.npos) continue;  // main.cpp
        EXPECT_GE(floorOf(file), 0) << file << ": its folder is missing in the table of docs/architecture.md";
        for (const std::string& next : own)
            if (floorOf(next) > floorOf(file)) upwards.insert(file + " " + next);
    }
    for (const std::string& include : upwards)
        EXPECT_TRUE(kUpwards.contains(include)) << include << ": the second stands above the first in docs/architecture.md";
    for (const std::string& include : kUpwards) EXPECT_TRUE(upwards.contains(include)) << include << ": strike it off the list";
}

TEST(Includes, GoOneWayWithinTheBenchmark) {
    const std::string root = "bench/";
    const std::map<std::string, int> floors = ReadFloors("bench-more.md", "src/" + root);
    const auto floorOf = [&](const std::string& file) {
        const size_t end = file.find('/', root.size());
        if (end == file.npos) return -1;  // what stands in no folder is below them all
        const auto found = floors.find(file.substr(root.size(), end - root.size()));
        EXPECT_NE(found, floors.end()) << file << ": its folder is missing in the table of docs/bench-more.md";
        return found == floors.end() ? -1 : found->second;
    };
    for (const auto& [file, own] : Read())
        for (const std::string& next : own)
            if (file.starts_with(root) && next.starts_with(root))
                EXPECT_LE(floorOf(next), floorOf(file))
                    << file << " includes " << next << ", which stands above it in docs/bench-more.md";
}

TEST(Includes, DetailsStayInTheirFolder) {
    for (const auto& [file, own] : Read())
        for (const std::string& next : own) {
            size_t detail = next.find("/detail/");
            if (detail != next.npos) EXPECT_TRUE(file.starts_with(next.substr(0, detail + 1))) << file << " includes " << next;
        }
}

TEST(Hubs, GraphsKnowEveryEventByItsName) {
    auto read = [](const fs::path& path) { return (std::stringstream() << std::ifstream(path).rdbuf()).str(); };
    const std::string named = read(Sources() / "app/segments/hub_events.cpp");
    int events = 0;
    for (const auto& entry : fs::directory_iterator(Sources() / "foundation/events")) {
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);) {
            if (!line.starts_with("EVENT(") && !line.starts_with("EVENT_AS(")) continue;
            const size_t begin = line.find('(') + 1;
            const std::string name = (line[5] == '(' ? "On" : "") + line.substr(begin, line.find_first_of(",)") - begin);
            EXPECT_TRUE(named.find(name + ",") != named.npos || named.find(name + ")") != named.npos)
                << name << " is missing in app/segments/hub_events.cpp";
            ++events;
        }
    }
    EXPECT_GT(events, 100);
}

}  // namespace
