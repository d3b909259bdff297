// What can be said of impacts, exhausts and vibration without a scene.
#include "engine/input/vibrator.h"
#include "presentation/impacts/exhaust/exhaust_pipes.h"
#include "presentation/impacts/exhaust/exhaust_trigger.h"
#include "presentation/impacts/haptics/impact_haptics.h"
#include "presentation/impacts/impact_fx_math.h"
#include "support/engine_test.h"

namespace {

TEST(ImpactMath, WhatPassesAThresholdHasAtLeastTheFloor) {
    // A value of exactly the threshold, 6, gets the floor of 0.05, while 5.9 gets nothing and 200
    // is held at 1. In the last two rows threshold and full value are both 20, so their difference
    // cannot be a divisor and the ramp is a plain step.
    const float cases[][4] = {{6, 6, 70, 0.05f}, {5.9f, 6, 70, 0}, {200, 6, 70, 1}, {10, 20, 20, 0}, {20, 20, 20, 1}};
    for (const auto& [value, min, full, ramp] : cases) EXPECT_FLOAT_EQ(ImpactFxMath::Ramp(value, min, full), ramp) << value;
    EXPECT_NEAR(ImpactFxMath::ImpactIntensity(1, 1, *New<ImpactFxSettings_SO>()), 0.068f, 0.001f);
}

TEST(ImpactMath, CountsRoundToEvenAndAreAtLeastOne) {
    EXPECT_EQ(ImpactFxMath::Count(0.5f, {6, 40}, 1), 23);
    EXPECT_EQ(ImpactFxMath::Count(1, {0, 0}, 1), 1);
    EXPECT_EQ(ImpactFxMath::Count(0.2f, {3, 18}, 0), 0);
    // Halfway from 2 to 3 is 2.5 and from 3 to 4 is 3.5. Ties go to the even number, which gives 2
    // and 4.
    EXPECT_EQ(ImpactFxMath::Count(0.5f, {2, 3}, 1), 2);
    EXPECT_EQ(ImpactFxMath::Count(0.5f, {3, 4}, 1), 4);
}

TEST(ImpactMath, AnUnknownTierGetsTheNearestBudget) {
    const auto settings = New<ImpactFxSettings_SO>();
    EXPECT_EQ(settings->GetBudget(-1).emitsPerFrame, 64);
    EXPECT_EQ(settings->GetBudget(9).emitsPerFrame, 128);
    settings->tiers.clear();
    EXPECT_EQ(settings->GetBudget(2).maxBursts, 0);
}

TEST(ExhaustRules, PopsOnUpshiftsAndLiftOffs) {
    using enum ExhaustPopKind;
    // One trigger sees these frames in order, so a row depends on those above it for the last
    // gear, the time since the last pop and whether it is armed. A roll of 0.5 pops and 0.6 does
    // not. The frame with 0.8 arms it and a fall to 0.1 then pops, but once the third value has
    // dropped to 0.6 even a fall to 0 does nothing.
    const struct {
        double now;
        ExhaustTrigger::Driving driving;
        float roll;
        ExhaustPopKind kind;
        const char* why;
    } frames[] = {{0, {2, 0.5f, 0.5f, 100}, 0, None, "the first frame"},
                  {1, {3, 0.5f, 0.5f, 100}, 0.5f, Upshift, "up"},
                  {1.5, {4, 0.5f, 0.5f, 100}, 0, None, "too soon"},
                  {3, {3, 0.5f, 0.5f, 100}, 0, None, "down"},
                  {4, {4, 0.5f, 0.5f, 30}, 0, None, "too slow"},
                  {5, {5, 0.5f, 0.5f, 100}, 0.6f, None, "bad luck"},
                  {6, {5, 0.8f, 0.8f, 100}, 0, None, "armed"},
                  {7, {5, 0.3f, 0.68f, 100}, 0, None, "half lifted"},
                  {8, {5, 0.1f, 0.68f, 100}, 0.5f, Lift, "lifted"},
                  {10, {5, 0.8f, 0.8f, 100}, 0, None, "armed again"},
                  {11, {5, 0.3f, 0.6f, 100}, 0, None, "the engine has slowed"},
                  {12, {5, 0, 0.6f, 100}, 0, None, "so it is not armed"}};
    const auto settings = New<ImpactFxSettings_SO>();
    ExhaustTrigger trigger;
    for (const auto& frame : frames)
        EXPECT_EQ(trigger.Step(*settings, frame.now, frame.driving, frame.roll, 0), frame.kind) << frame.why;
}

TEST(ExhaustRules, PipesFollowFromTheShapeOfTheTips) {
    const List<Vector4> wide = ExhaustPipes::FromBounds({}, {{0, 0.3f, -2}, {0.45f, 0.05f, 0.1f}});
    ASSERT_EQ(wide.Count(), 2);
    // The second vector holds half sizes. A box far wider than high is taken as two tips, each
    // centred half a height in from its end: 0.45 - 0.05 = 0.4.
    EXPECT_NEAR(wide[1].x, 0.4f, 1e-5f);
    EXPECT_NEAR(wide[1].z, -2.1f, 1e-5f);
    List<Vector4> zones;
    for (int i = 0; i < 3; ++i) ExhaustPipes::AddZone(zones, {}, 0.5f, 0.1f, 0);
    EXPECT_EQ(zones.Count(), ExhaustPipes::MaxPipes);
    EXPECT_EQ(zones[3], (Vector4{0.1875f, 0, 0, 0.1f}));
    EXPECT_TRUE(ExhaustPipes::IsExhaust("rear_EXHAUST_LOD0"));
    EXPECT_FALSE(ExhaustPipes::IsExhaust("Exhaust LOD1"));
}

struct HapticsTest : testing::Test {
    HapticsTest() { haptics.SetSetting(true); }
    ImpactHapticsSettings settings;
    std::shared_ptr<CountingHapticsBackend> backend = std::make_shared<CountingHapticsBackend>();
    // Members are built in order of declaration, so this one must stay below the settings and
    // backend it is made from.
    ImpactHaptics haptics{settings, backend};
};

TEST_F(HapticsTest, AStrongerKindGoesBeforeAWeakerOne) {
    EXPECT_TRUE(haptics.Prop(1, 1));
    EXPECT_TRUE(haptics.Impact(0.1f, 1.03));
    EXPECT_EQ(backend->last.durationMs, 40);
    EXPECT_EQ(backend->last.echoDurationMs, 0);
    EXPECT_FALSE(haptics.Impact(1, 1.13)) << "its own cool-down";
    EXPECT_TRUE(haptics.Impact(1, 2));
    EXPECT_EQ(backend->last.echoDurationMs, 38);
    EXPECT_EQ(backend->last.iosTaps, 4);
    EXPECT_FALSE(haptics.Prop(1, 2.03));
    EXPECT_FALSE(haptics.Exhaust(1, 3));
    // The second before 2.01 begins at 1.01, which leaves out the prop at 1 and takes in the
    // impacts at 1.03 and 2. The refused impact at 1.13 does not count, or this would be 3.
    EXPECT_EQ(haptics.CallsInLastSecond(2.01), 2);
}

TEST_F(HapticsTest, AScrapeIsATrainThatEndsWithItsReportsOrTheSetting) {
    // The scrape is reported during the first of two seconds. About 40 pulses in all show that the
    // train dies out with the reports; running on, it would come to about 80.
    for (int tick = 0; tick < 200; ++tick) {
        if (tick < 100) haptics.Scrape(0.5f, tick / 100.0);
        haptics.Tick(tick / 100.0);
    }
    EXPECT_NEAR(backend->pulses, 40, 1);
    const int pulses = backend->pulses;
    haptics.Scrape(1, 3);
    haptics.SetSetting(false);
    haptics.SetSetting(true);
    haptics.Tick(3);
    EXPECT_EQ(backend->pulses, pulses);
    EXPECT_EQ(backend->stops, 1);
}

struct OnOffMotor : Vibrator {
    bool Exists() const override { return true; }
    bool HasAmplitudeControl() const override { return false; }
    bool Vibrate(const Pattern& pattern) override { return played = pattern, works; }
    bool Cancel() override { return works; }
    Pattern played;
    bool works = true;
};

TEST(HapticsBackend, ShortensWeakPulsesOnAnOnOffMotorAndGivesUpWhenItFails) {
    OnOffMotor motor;
    VibratorHapticsBackend backend(motor, 0.5f);
    backend.Pulse({.durationMs = 100, .amplitude = 0});
    EXPECT_EQ(motor.played, (Vibrator::Pattern{{{50, Vibrator::kUsualAmplitude}}}));
    backend.Pulse({.durationMs = 100, .amplitude = 1, .echoDurationMs = 20, .echoGapMs = 10, .echoAmplitude = 0.4f});
    // The echo at 0.4 keeps 0.5 + 0.5 * 0.4 = 0.7 of its 20 ms, which is 14, and its amplitude is
    // 0.4 * 255 = 102. The full pulse and the gap keep their length.
    EXPECT_EQ(motor.played, (Vibrator::Pattern{{{100, 255}, {10, 0}, {14, 102}}}));
    LogCapture log;
    motor.works = false;
    backend.Stop();
    backend.Stop();
    EXPECT_FALSE(backend.Available());
    EXPECT_EQ(log.messages.size(), 1u);
}

}  // namespace
