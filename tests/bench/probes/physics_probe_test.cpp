/*
 * Runs the physics probe over a scene with one falling body, changing the arm label between
 * stretches of two seconds, and checks the lines logged for each block and for each arm. The probe
 * reads the label from a static, so TearDown clears it and sums up while the engine is still
 * there. The second test works out the figures from fixed numbers, without a scene.
 */
#include "bench/camera_motion_blur_bench.h"
#include "bench/probes/graphics_bench_physics_probe.h"
#include "engine/physics/physics.h"
#include "support/engine_test.h"

namespace {

struct PhysicsProbe : EngineTest {
    void SetUp() override {
        EngineTest::SetUp();
        SceneObject::Make("Ball")->Add<SphereCollider>()->object->Add<RigidBody>();
    }
    void TearDown() override {
        CameraMotionBlurBench::CurrentArm = "";
        GraphicsBenchPhysicsProbe::LogSummary();
        EngineTest::TearDown();
    }
    LogCapture log;
};

TEST_F(PhysicsProbe, FilesFramesUnderWhatIsCompared) {
    BenchConfig config;
    config.PhysHitchMs = 20;
    config.PhysHitchEvery = 1;
    GraphicsBenchPhysicsProbe::Install(config, nullptr);
    // An empty label is filed as base#0, so base ends up with two blocks, base#0 and base#2.
    // Hitches are made on purpose in base#0 but not while settling.
    for (const char* arm : {"", "settle#1", "mip1#1", "base#2"}) {
        CameraMotionBlurBench::CurrentArm = arm;
        RunSeconds(2);
    }
    // Needed before the checks, as it brings out the totals by arm.
    GraphicsBenchPhysicsProbe::LogSummary();

    for (const char* line :
         {"PHYS armed phys=1 sim=1 fixScr=1 interp=0", "PHYS arm=base#0 maxDt=0.", "PHYS arm=settle#1 ", "PHYS arm=mip1#1 ",
          "PHYSARM arm=base blocks=2 ", "PHYSARM arm=mip1 blocks=1 ", "PHYSHITCH arm=base#0 spinMs=20 "})
        EXPECT_TRUE(log.Has(line)) << line;
    EXPECT_TRUE(log.Has(" dyn=1 overlaps=0 hitches="));
    EXPECT_FALSE(log.Has("PHYSHITCH arm=settle"));
}

TEST(PhysicsFigures, AreSharesOfTheBlock) {
    using Probe = GraphicsBenchPhysicsProbe;
    EXPECT_EQ(Probe::Percentile({}, 0.5), 0);
    EXPECT_EQ(Probe::Percentile({5, 1, 4, 2}, 0.5), 4);  // half a place rounds to the even one
    EXPECT_EQ(Probe::Percentile({5, 1, 4}, 0.99), 5);

    Probe::Acc block;
    // Added twice below, this gives 4 s, 240 steps and 72 ms of physics: 60 steps and 18 ms a
    // second, 0.3 ms a step. Speed is distance over time times 3.6, so 50 / 2 gives 90 km/h in
    // real time and 50 / 1 gives 180 in game time.
    block.Frames = 100, block.Steps = 120, block.Real = 2, block.Game = 1, block.Dist = 50;
    block.Ms = {.sim = 30, .phys = 36, .fixScr = 12};
    Probe::Acc all;
    all.Add(block);
    all.Add(block);
    EXPECT_EQ(all.Blocks, 2);
    const std::string text = all.ToText();
    for (const char* part : {"frames=200 stalls=0 secs=4.0 stepsPS=60.0 physMsPS=18.00 simMsPS=15.00 fixScrMsPS=6.00",
                             "physPerStep=0.300", "gameOverReal=0.5000 kmhReal=90.00 kmhGame=180.00 kmhRealAll=0.00"})
        EXPECT_NE(text.find(part), text.npos) << text;
    EXPECT_TRUE(text.ends_with("overlaps=0"));  // no frame was held up
}

}  // namespace
