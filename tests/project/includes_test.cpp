// What keeps the code apart: no include circles, and an engine that does not know the game.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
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

TEST(Includes, TheEngineDoesNotKnowTheGame) {
    for (const auto& [file, own] : Read())
        if (file.starts_with("engine/"))
            for (const std::string& next : own) EXPECT_TRUE(next.starts_with("engine/")) << file << " includes " << next;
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
