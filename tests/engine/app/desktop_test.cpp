// Nothing is lost silently, however the game is started and ended.
#include "engine/platform/window.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"
#include "support/game_process.h"

namespace {

using testing::HasSubstr;

// Except for the last test, which calls a plain function, these run the game as a process of its
// own through a shell and judge it by exit status and log.
class DesktopTest : public testing::Test {
protected:
    void TearDown() override { Files::Delete(data); }
    std::string Game(const std::string& options) const { return GameCommand("--scene Empty --data " + data + " " + options); }
    // Leaves it running, as $!.
    std::string Started() const { return Game("--for 60") + " & until [ -e " + data + "/preferences.sqlite ]; do sleep 0.05; done; "; }

    const std::string data = Files::TemporaryFolder() + "/data";
};

TEST_F(DesktopTest, ASecondGameOnTheSameDataIsRefused) {
    // The second status is saved at once because kill and wait overwrite it. The wait also lets
    // the first game end before the folder is used again.
    const GameRun run = RunInShell(Started() + Game("--for 1") + "; second=$?; kill $!; wait; exit $second");
    EXPECT_EQ(run.status, 1);
    EXPECT_THAT(run.log, HasSubstr("the game is already running"));
    EXPECT_EQ(RunInShell(Game("--fast --for 1")).status, 0);
}

TEST_F(DesktopTest, ItLeavesInOrderWhenItsTerminalIsClosed) {
    // A process that died of the signal would give 129 here.
    EXPECT_EQ(RunInShell(Started() + "kill -HUP $!; wait $!").status, 0);
}

TEST_F(DesktopTest, ItLeavesInOrderWhenNobodyReadsItsLog) {
    Files::Write(data + "/play.json", R"({ "script": [{ "wait": 1 }, { "tell": "Now" }, { "wait": 59 }] })");
    // The reader, true, ends at once and leaves a pipe nobody reads. Timeout would answer 124
    // after 30 seconds, so 0 means the game left by itself well before its 60.
    const GameRun run = RunInShell("timeout 30 " + Game("--for 60 --device " + data + "/play.json") + " 2>&1 | true; exit ${PIPESTATUS[0]}");
    EXPECT_EQ(run.status, 0);
}

TEST_F(DesktopTest, AStoreThatCannotBeWrittenIsRefusedAtTheStart) {
    ASSERT_EQ(RunInShell(Game("--fast --for 1")).status, 0);
    // The first run has made the store; now files may hardly grow. The parentheses keep the limit
    // to this one run.
    const GameRun run = RunInShell("(ulimit -f 1; " + Game("--fast --for 1") + ")");
    EXPECT_EQ(run.status, 1);
    EXPECT_THAT(run.log, HasSubstr("preferences.sqlite cannot be used"));
}

TEST_F(DesktopTest, SoundThatCannotBeWrittenIsNoSuccess) {
    // Writing to this device fails as if the disk were full.
    EXPECT_EQ(RunInShell(Game("--fast --for 1 --sound /dev/full")).status, 1);
}

TEST(Window, WaitsForTheScreenAsNearToTheTargetRateAsItCan) {
    // On a 144 Hz screen a target of 61 takes every second picture, 72 a second. At 90 Hz a target
    // of 60 stays at 90 and does not fall to 45.
    const struct {
        int screen, target, pictures;
    } cases[] = {{60, 61, 1}, {60, 30, 2}, {60, 120, 1}, {60, -1, 1}, {120, 61, 2}, {144, 61, 2}, {120, 40, 3}, {90, 60, 1}};
    for (const auto& one : cases) EXPECT_EQ(Window::PicturesPerFrame(one.screen, one.target), one.pictures) << one.screen << ' ' << one.target;
}

}  // namespace
