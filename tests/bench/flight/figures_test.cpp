#include "bench/flight/ab_probe.h"
#include "bench/flight/arm_stats.h"
#include "bench/flight/shots.h"
#include "graphics/quality/camera_motion_blur_runtime.h"
#include "support/engine_test.h"

using MotionBlurProbe = EngineTest;

namespace {

Image Grey(std::initializer_list<int> pixels) {
    Image image(static_cast<int>(pixels.size()), 1);
    uint8_t* at = image.pixels.data();
    for (const int grey : pixels) at = std::fill_n(at, 3, static_cast<uint8_t>(grey)), *at++ = 255;
    return image;
}

}  // namespace

TEST(FlightFigures, MeansAndSharesOfBothSides) {
    ArmStats stats;
    EXPECT_EQ(stats.ToText(),
              "nOff=0 nOn=0 dtOff=0.000 dtOn=0.000 gpuOff=nan gpuOn=nan mainOff=nan mainOn=nan rendOff=nan rendOn=nan "
              "capOff=0.000 capOn=0.000 interOff=na interOn=na");
    stats.Add(false, 0.008, FrameBudget(120));
    stats.Add(false, 0.010, FrameBudget(120));
    stats.AddTiming(true, 4, 6, 0);
    stats.AddInter(true, true);
    EXPECT_EQ(stats.ToText(),
              "nOff=2 nOn=0 dtOff=9.000 dtOn=0.000 gpuOff=nan gpuOn=4.000 mainOff=nan mainOn=6.000 rendOff=nan rendOn=0.000 "
              "capOff=0.500 capOn=0.000 interOff=na interOn=1.00");
}

TEST(FlightFigures, DifferenceOfTwoPictures) {
    const Image before = Grey({10, 10, 10, 10}), after = Grey({10, 12, 13, 60});
    EXPECT_EQ(Shots::Diff(before, before), "0.000");
    EXPECT_EQ(Shots::Diff(before, after), "50.000");  // steps of two do not count
    EXPECT_EQ(Shots::Diff(before, after, {3, 0}, 1), "100.000");
    EXPECT_EQ(Shots::Diff(before, after, {90, 0}, 1), "na");
    EXPECT_EQ(Shots::Diff(before, Grey({10})), "na");
    EXPECT_EQ(Shots::Diff({}, {}), "na");
}

TEST(FlightFigures, OnlyWhatGoesToAndFroFlickers) {
    FlickerMap map;
    for (const auto& [still, noisy, rising, flickering] :
         {std::array{50, 50, 50, 50}, {50, 66, 90, 70}, {50, 50, 130, 50}, {50, 66, 170, 70}})
        map.Add(Grey({still, noisy, rising, flickering}));
    map.Add(Grey({0}));
    EXPECT_EQ(map.Frames(), 4);
    EXPECT_EQ(map.In(0, 1).changed, 2);
    EXPECT_EQ(map.In(0, 1).flipping, 1);
    EXPECT_EQ(map.Picture().ColorAt(3, 0), (Color{1, 0, 0, 1}));
}

TEST_F(MotionBlurProbe, TellsWhatBlurCostsWhileOnePlays) {
    LogCapture log;
    CameraMotionBlurABProbe::SetRunning(true);
    RunFrames(60 * 7);
    EXPECT_TRUE(log.Has("MBAB start"));
    EXPECT_TRUE(log.Has("win off=16.67 on=16.67 d=0.00 | total off=16.67 on=16.67 d=0.00 n="));
    CameraMotionBlurABProbe::SetRunning(false);
    RunFrames(1);
    EXPECT_TRUE(log.Has("MBAB stop"));
    EXPECT_FALSE(CameraMotionBlurRuntime::ProbeSuppressed);
}
