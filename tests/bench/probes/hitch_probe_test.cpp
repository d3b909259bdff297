/*
 * Feeds the hitch probe frames of chosen length and counts the lines it logs. The clock is driven
 * by hand, so lengths and medians are exact. The log keeps growing through a test, so counts
 * include earlier lines until it is cleared.
 */
#include "bench/camera_motion_blur_bench.h"
#include "bench/probes/graphics_bench_hitch_probe.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

namespace {

struct HitchProbe : EngineTest {
    void TearDown() override {
        // The clock is shared with the tests that follow, so it goes back to sixty frames a
        // second.
        Clocks::DriveByHand(1.0 / 60);
        EngineTest::TearDown();
    }
    static void RunFrame(float ms) {
        Clocks::DriveByHand(ms / 1000);
        RunFrames();
    }
    static void RunUsualFrames(int count, float ms = 16) {
        for (int i = 0; i < count; ++i) RunFrame(ms);
    }
    int Count(std::string_view part) const {
        return static_cast<int>(
            std::ranges::count_if(log.messages, [&](const std::string& line) { return line.find(part) != line.npos; }));
    }
    LogCapture log;
};

TEST_F(HitchProbe, TellsOfFramesThatAreMuchLongerThanUsual) {
    GraphicsBenchHitchProbe::Install(40);
    // A second Install changes nothing: the threshold stays at 40.
    GraphicsBenchHitchProbe::Install(10);
    RunUsualFrames(20);
    EXPECT_TRUE(log.Has("hitch armed hitchMs=40.0 factor=1.8 delay=8 gcAlloc=False gfx=True"));
    RunFrame(200);  // too early to know what is usual
    RunUsualFrames(60);
    RunFrame(39);
    EXPECT_EQ(Count("HITCH f="), 0);
    // The name goes with the next hitch only; the later one shows probe=-.
    GraphicsBenchHitchProbe::MarkProbe("coneShot");
    // Long enough on both counts, over 40 ms and over 1.8 times the usual 16, which is 28.8. Its
    // line is held back for eight frames, so seven more do not bring it out yet.
    RunFrame(45);
    RunUsualFrames(7);
    EXPECT_EQ(Count("HITCH f="), 0);
    RunUsualFrames(1);
    EXPECT_EQ(Count(" dt=45.0 med=16.0 seg=0 r=0 role=- d=-1 pos=0,0 "), 1);
    EXPECT_EQ(Count(" spawn=0 probe=coneShot ftMain="), 1);

    // Where frames usually take 30 ms, 45 is nothing special.
    RunUsualFrames(150, 30);
    // The bar is now 1.8 * 30 = 54 ms, so this frame passes unreported and the next one does not.
    RunFrame(45);
    RunFrame(60);
    // The last hitch has not waited its eight frames, so the summary writes it out with its
    // timings still at zero. The early 200 ms frame counts in n50, n100 and max, though not among
    // the hitches.
    GraphicsBenchHitchProbe::LogSummary();
    EXPECT_EQ(Count("HITCH f="), 2);
    EXPECT_EQ(Count("probe=- ftMain=0.00 ftRend=0.00 ftGpu=0.00 ph0=na ph1=-"), 1);
    EXPECT_TRUE(log.Has(" hitches=2 n50=2 n100=1 max=200.0 pso=0 var=0 droppedLines=0 psoTotal=-1 varTotal=-1 probeHitches=1"));
    log.Clear();
    GraphicsBenchHitchProbe::LogSummary();
    EXPECT_TRUE(log.messages.empty());
}

TEST_F(HitchProbe, CountsFramesByPlaceAndByWhatIsCompared) {
    struct Flight {
        Flight() { Bench::CurrentArm = "mip1#2", Bench::CurrentRole = "measure", Bench::CurrentRound = 3; }
        // The destructor puts the shared statics back however the test ends.
        ~Flight() { Bench::CurrentArm = "", Bench::CurrentRole = "-", Bench::CurrentRound = 0; }
        using Bench = CameraMotionBlurBench;
    } flight;
    GraphicsBenchHitchProbe::Install(40);
    RunUsualFrames(130, 16);
    EXPECT_EQ(Count("HW seg=0 r=3 role=measure"), 1);
    EXPECT_EQ(Count("PER r=3 role=measure arm=mip1#2 d=-1 dt=16.00/16.00/"), 1);
    GraphicsBenchHitchProbe::LogSummary();
    EXPECT_EQ(Count("DTH"), 0);  // nobody knows where that was
}

}  // namespace
