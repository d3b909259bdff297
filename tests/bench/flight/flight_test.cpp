// The flying camera in a real race.
#include "bench/camera_motion_blur_bench.h"
#include "engine/camera/camera_brain.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/quality.h"
#include "engine/render/screen.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "graphics/quality/game_settings_manager_global.h"
#include "presentation/player_reflections/car_realtime_reflection_settings.h"
#include "support/race_test.h"

using Bench = CameraMotionBlurBench;

namespace {

struct FlightTest : RaceTest {
    void SetUp() override {
        RaceTest::SetUp();
        Start("ch1_career/1", {.traffic = false});
        Clocks::DriveByHand(0.1);
        Screen::SetInterval(1000);  // hardly a picture is drawn: that would take most of the time
        Bench::TierSettleSeconds = 0;
        segment.Tier = "Low";
        segment.Preset = "L2";
        segment.Seconds = 2;
    }
    void TearDown() override {
        Bench::Stop();
        Clocks::DriveByHand(1. / 60);
        Screen::SetInterval(1);
        RaceTest::TearDown();
    }
    void Begin(std::function<void(const std::string&)> setTier = [](const std::string&) {}) {
        Bench::Config config;
        config.Segments = {segment};
        config.BlockFrames = 4, config.SettleFrames = 1;
        Bench::Begin(
            config, setTier, [this](bool on) { traffic = on; }, {}, [this] { isDone = true; });
    }
    // All that a flight turns.
    static std::string Picture() {
        return Format("brain={0} blur={1}/{2}/{3} scale={4} surface={5}/{6} ", Camera::Main()->Get<CameraBrain>()->IsEnabled(),
                      CameraMotionBlurRuntime::Enabled.Value(), CameraMotionBlurRuntime::Level.Value(),
                      CameraMotionBlurRuntime::ProbeSuppressed, Quality::Current().renderScale,
                      GameSettingsManager_Global::SurfaceOverride.first, Screen::SurfaceShare()) +
               Format("sun={0} reflections={1} post={2}", Light::Sun()->shadows,
                      CarRealtimeReflectionSettings::DebugForceOff.Value(), Camera::Main()->postEffects);
    }

    Bench::Segment segment;
    bool traffic = true, isDone = false;
};

}  // namespace

TEST_F(FlightTest, FliesAlongTheRoadMeasuresAndGivesThePictureBack) {
    const std::string before = Picture();
    LogCapture log;
    Begin();
    RunFrames(10);
    EXPECT_FALSE(traffic);
    const Vector3 from = Camera::Main()->transform->Position();
    RunFrames(10);
    EXPECT_NEAR(Distance(Camera::Main()->transform->Position(), from), Bench::Speed, 5);
    ASSERT_TRUE(RunUntil([this] { return isDone; }));
    for (const char* line : {"DEVEDU path pieces=1 chained=1", "DEVEDU start tag=manual segments=1",
                             "DEVEDU PROOF seg=1 n=1 role=measure", "DEVEDU W seg=1", "DEVEDU SEGEND seg=1", "DEVEDU LAG seg=1",
                             "MBBENCH seg 1/1 tier=Low preset=L2 mode=Keep off=", "DEVEDU restore settings=", "DEVEDU DONE"})
        EXPECT_TRUE(log.Has(line)) << line;
    EXPECT_EQ(Picture(), before);
    EXPECT_TRUE(traffic);
    EXPECT_FALSE(Bench::Running());
}

TEST_F(FlightTest, StoppedInTheMiddleItGivesThePictureBack) {
    const std::string before = Picture();
    const float speed = Bench::Speed;
    segment.Mode = ResMode::B;
    segment.State = "s640";
    segment.Blocks = {"post+smaa+shOff+mbOff+reflOff+mbL5"};
    for (const char* role : {"measure", "traffic"}) {
        segment.Role = role;
        LogCapture log;
        Begin();
        ASSERT_TRUE(RunUntil([&] { return log.Has(Format("role={0} ", role)); }));
        EXPECT_NE(Picture(), before);
        Bench::Stop();
        EXPECT_EQ(Picture(), before) << role;
        EXPECT_EQ(Bench::Speed, speed);
        RunFrames(2);
    }
}

TEST_F(FlightTest, AnErrorEndsItToo) {
    const std::string before = Picture();
    LogCapture log;
    Begin([](const std::string& tier) { throw std::runtime_error("no tier " + tier); });
    ASSERT_TRUE(RunUntil([this] { return isDone; }));
    EXPECT_TRUE(log.Has("DEVEDU abort no tier Low"));
    EXPECT_EQ(Picture(), before);

    isDone = false;
    Bench::LaneIndex = 99;
    Begin();
    RunFrames(2);
    Bench::LaneIndex = 1;
    EXPECT_TRUE(isDone);
    EXPECT_TRUE(log.Has("DEVEDU abort no camera or lane path"));
    EXPECT_EQ(Picture(), before);
}
