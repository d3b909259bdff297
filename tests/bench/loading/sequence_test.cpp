/*
 * Checks the parts that the game-over and memory benchmarks are built from: a record of frames and
 * named marks, the choice of a race by car, the switches an arm sets, and the taking of ballast
 * and memory samples. Arms and ballast act on static state that outlasts a call, so in those tests
 * the order of the calls matters. A memory sample has to be begun, given some frames and then
 * ended.
 */
#include "bench/loading/graphics_bench_memory.h"
#include "bench/run/graphics_bench_game_over.h"
#include "career/active_race/active_race_variables_holder.h"
#include "race/results/game_over_car_snapshot_manager.h"
#include "race/results/game_over_world_releaser.h"
#include "support/progress_test.h"

namespace {

TEST(SequenceRecord, SumsUpItsFrames) {
    SequenceRecord record;
    // A record without frames measures as zero instead of failing.
    EXPECT_EQ(record.Measure(5).p50, 0);
    // Initialisers in braces run from left to right, so number reads i before memoryMB raises it.
    // That gives frames 7 to 10 with 100, 101, 102 and 100 MB.
    for (int i = 0; const float ms : {10.f, 40.f, 33.4f, 25.f})
        record.AddFrame({.number = 7 + i, .at = 0, .ms = ms, .memoryMB = 100 + i++ % 3});
    const SequenceRecord::Figures figures = record.Measure(101);
    // Of four sorted values, 10, 25, 33.4 and 40, the median is the upper middle one, not a mean
    // of two.
    EXPECT_EQ(figures.p50, 33.4f);
    EXPECT_EQ(figures.p95, 40);
    // Exactly 25 ms counts as well.
    EXPECT_EQ(figures.n25, 3);
    EXPECT_EQ(figures.n33, 2);
    // The sum of what lies above 33.3 ms: 6.7 from the 40 ms frame and 0.1 from the 33.4 ms one.
    EXPECT_NEAR(figures.over33Ms, 6.8, 0.01);
    EXPECT_EQ(figures.maxFrame, 8);
    EXPECT_EQ(figures.memMax, 102);
    EXPECT_EQ(figures.memMaxFrame, 3);
    EXPECT_EQ(figures.memPost, 100);
}

TEST(SequenceRecord, KnowsWhatHappenedInAFrame) {
    SequenceRecord record;
    // Marks made before Begin are dropped, so Since finds nothing under this name later.
    record.Mark("too early");
    record.Begin();
    for (const char* name : {"end", "covered", "covered"}) record.Mark(name);
    // A mark repeated within a frame is kept twice, in the order of the calls.
    EXPECT_EQ(record.Tags(Time::Frame()), "end|covered|covered");
    EXPECT_EQ(record.Tags(Time::Frame() + 1), "-");
    EXPECT_NE(record.Since("covered"), "-");
    EXPECT_EQ(record.Since("too early"), "-");
}

class GameOverRaces : public ProgressTest {
protected:
    static std::string Choose(const std::string& car) {
        const auto races = New<GraphicsBenchGameOver>(BenchConfig{.Car = car}, nullptr);
        std::string text;
        // SelectRace returns a problem, empty if there is none, and fills the text otherwise.
        // Passing on whichever applies lets one comparison cover both.
        const std::string problem = races->SelectRace(text);
        return problem.empty() ? text : problem;
    }
};

TEST_F(GameOverRaces, AreDrivenInTheCarOfThatName) {
    EXPECT_EQ(Choose(""), "race=ch1_tests_R1 track=GullwashShort0 car=Wick cars=5");
    // Part of a name is enough, and case does not matter.
    EXPECT_EQ(Choose("ZIB"), "race=ch1_tests_R1 track=GullwashShort0 car=Zibi cars=5");
    EXPECT_EQ(Choose("rocket"), "car 'rocket' not found");
    EXPECT_EQ(ActiveRaceVariablesHolder_SO::Instance()->Difficulty(), Difficulty::NORMAL);
}

TEST(GameOverArms, SetTheSequence) {
    using Snapshots = GameOverCarSnapshotManager;
    GraphicsBenchGameOver::ApplyArm("c0+u1");
    EXPECT_FALSE(Snapshots::IsOpponentCardEnabled);
    EXPECT_TRUE(GameOverWorldReleaser::UnloadUnusedAssetsOnRelease);
    GraphicsBenchGameOver::ApplyArm("c4");
    EXPECT_EQ(Snapshots::Supersample, 4);
    // An arm sets its switches anew instead of adding to the last one: c2 brings back the opponent
    // card that c0 took away, and without u1 the unloading is off again.
    GraphicsBenchGameOver::ApplyArm("c2");
    EXPECT_TRUE(Snapshots::IsOpponentCardEnabled);
    EXPECT_EQ(Snapshots::Supersample, 2);
    EXPECT_FALSE(GameOverWorldReleaser::UnloadUnusedAssetsOnRelease);
}

TEST(BenchMemory, GivesBallastOnlyWhileThereIsRoom) {
    using Memory = GraphicsBenchMemory;
    const LogCapture log;
    EXPECT_EQ(Memory::AllocBallast(0, "menu"), 0);
    EXPECT_TRUE(log.messages.empty());
    EXPECT_EQ(Memory::AllocBallast(3, "menu"), 3);
    EXPECT_TRUE(log.Has("BALLAST at=menu reqMB=3 gotMB=3 totalMB=3 "));
    // Far more than there is room for. The request is refused as a whole, and the total stays at
    // the 3 MB given before.
    EXPECT_EQ(Memory::AllocBallast(1 << 30, "drive"), 0);
    EXPECT_TRUE(log.Has("BALLAST at=drive reqMB=1073741824 gotMB=0 totalMB=3 "));
}

class BenchMemoryStatus : public EngineTest {};

TEST_F(BenchMemoryStatus, IsTakenInTheBackground) {
    std::string fields, regions;
    EXPECT_FALSE(GraphicsBenchMemory::TryEndStatusSample(fields, regions));
    GraphicsBenchMemory::BeginStatusSample();
    RunFrames(2);
    ASSERT_TRUE(GraphicsBenchMemory::TryEndStatusSample(fields, regions));
    EXPECT_TRUE(fields.starts_with("footMB=") && fields.ends_with(" footSrc=rss")) << fields;
    // A sample is handed out once; asking again fails and empties the text left from the first
    // time.
    EXPECT_FALSE(GraphicsBenchMemory::TryEndStatusSample(fields, regions));
    EXPECT_EQ(fields, "");
}

}  // namespace
