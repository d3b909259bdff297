// Scripts against the engine's show, each in a process of its own.
#include "engine/storage/files.h"
#include "support/engine_test.h"
#include "support/game_process.h"

namespace {

GameRun Play(const std::string& steps) {
    const std::string folder = Files::TemporaryFolder();
    Files::Write(folder + "/play.json", "{ \"script\": [\n" + steps + "] }");
    return RunInShell(GameCommand("--fast --scene Show --device " + folder + "/play.json --data " + folder));
}

TEST(Script, PressesControlsByMouseKeysAndPad) {
    for (const char* way : {"mouse", "keys", "pad"}) {
        const auto [status, log] = Play(std::string(R"({ "by": ")") + way + R"(" }, { "click": "Race" }, { "wait": 1 }, { "tell": "Then" })");
        EXPECT_EQ(status, 0) << log;
        EXPECT_THAT(log, testing::Not(testing::HasSubstr("Burnout"))) << way << ": the pop-up covers the other controls";
    }
}

TEST(Script, EndsWithOneLineThatNamesTheStep) {
    const struct {
        const char *steps, *line;
    } cases[] = {
        {R"({ "fly": 1 })", "play.json:2: there is no step \"fly\""},
        {"{ \"wait\": 1 },\n{ \"view\": \"A/B\", \"for\": 1 }", "play.json:3: the step \"view\" takes no such \"for\""},
        {R"({ "view": "No/Such", "within": 1 })", "it did not come about; the scene Show shows"},
        {R"({ "click": "Race" }, { "wait": 1 }, { "click": "Burnout", "within": 1 })", "the control is covered"},
        {R"({ "click": "Nothing", "within": 1 })", "there is no such control"},
        {R"({ "press": "<Keyboard>/nothing" })", "an error was logged"},
    };
    for (const auto& one : cases) {
        const auto [status, log] = Play(one.steps);
        EXPECT_EQ(status, 1) << one.steps;
        EXPECT_THAT(log, testing::HasSubstr(one.line));
    }
}

TEST(Script, PassesOverAnOptionalStepAndSurvivesAMonkey) {
    const auto [status, log] = Play(R"({ "popUp": "None", "within": 1, "optional": true }, { "monkey": 300 })");
    EXPECT_EQ(status, 0) << log;
}

}  // namespace
