/*
 * Checks impacts in a real race: sparks and vibration at the barrier, tyre smoke, and props that
 * fly off and cost speed. Each test places the player's car with a rotation and a speed in km/h,
 * lets the race run and compares the counters of the running effects system, the particles of the
 * tyres or the reported hits. Counters add up over the race, so where a single event matters the
 * value before it is kept. Quality and customization are global state that the tests write to
 * directly.
 */
#include "career/active_race/active_race_variables_holder.h"
#include "cars/catalogue/car_database.h"
#include "cars/looks/customization_options.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/physics.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "presentation/impacts/car_impact_fx_sensor.h"
#include "presentation/impacts/props/prop_impact_events.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "support/race_test.h"
#include "vehicle/effects/skidmarks.h"
#include "vehicle/effects/wheel_slip_particles.h"

namespace {

class RaceImpactsTest : public RaceTest {
protected:
    void SetUp() override {
        RaceTest::SetUp();
        // The counting pad is put in before Start, so the effects system of this race takes it
        // from the beginning. Vibration is switched on afterwards, when the race can hear the
        // event.
        ImpactHaptics::BackendOverride = pad;
        Start("SpeedTrap", {.traffic = false});
        Quenbrel::Common::EventManager::VibrationChanged(true);
    }
    void TearDown() override {
        RaceTest::TearDown();
        ImpactHaptics::BackendOverride = {};
    }
    static ImpactFxSystem::Stats Counts() { return ImpactFxSystem::Instance->CurrentStats(); }
    static void PutAhead(const char* prop, float metres) {
        RayHit road;
        // Looks for the road from 5 m above the point ahead, so the prop stands on it on a slope
        // too. A failed ASSERT leaves only this helper, not the test that called it.
        ASSERT_TRUE(Physics::Raycast({Player()->ToWorld({0, 5, metres}), -Vector3::Up()}, road, 20));
        Clone(Assets::Load<SceneObject>(prop), road.point, Player()->Rotation());
    }
    std::shared_ptr<CountingHapticsBackend> pad = std::make_shared<CountingHapticsBackend>();
};

TEST_F(RaceImpactsTest, TheBarrierThrowsSparksAndShakesThePad) {
    const Ref<CarImpactFxSensor> sensor = Player()->GetInChildren<CarImpactFxSensor>();
    // The placeholder would mean that the sensor hasn't found the car's real paint for its flakes.
    EXPECT_NE(sensor->PaintColor(), sensor->settings->placeholderPaint);
    ASSERT_TRUE(ImpactFxSystem::PlayerBody);
    EXPECT_NEAR(ImpactFxSystem::PlayerBody->Size().x, 1.8f, 0.3f) << "without its triggers";
    EXPECT_TRUE(sensor->Backfire(ExhaustPopKind::Lift));
    // Turned 30 degrees out of its line at 150 km/h, the car runs into the barrier, first with a
    // blow and then scraping along it.
    Place(Player(), Player()->Position(), Player()->Rotation() * Quaternion::Euler(0, 30, 0), 150);
    EXPECT_TRUE(RunUntil([] { return Counts().bursts > 0 && Counts().scrapesStarted > 0; }, 3));
    EXPECT_GT(pad->pulses, 0);
    EXPECT_GE(Counts().exhaustPops, 2);
}

TEST_F(RaceImpactsTest, TyresSmokeMoreAtAHigherQuality) {
    const auto smokeOfASlide = [](QualitySettings level) {
        GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->qualitySettings = level;
        // Turned across its former heading, the car slides. The second call turns it from wherever
        // the first slide left it.
        Place(Player(), Player()->Position(), Player()->Rotation() * Quaternion::Euler(0, 90, 0), 80);
        RunSeconds(1);
        int particles = 0;
        for (const auto& smoke : Player()->GetAllInChildren<Torvex_WheelSlipParticles>())
            particles += static_cast<int>(smoke->WheelParticles()->Particles().size());
        return particles;
    };
    const int least = smokeOfASlide(QualitySettings::VERY_LOW);
    // Checked before the next slide, because that one raises the quality and the skidmarks come
    // back.
    EXPECT_FALSE(Torvex_SkidmarksManager::Instance()->IsEnabled());
    EXPECT_GT(smokeOfASlide(QualitySettings::ULTRA), 2 * least);
    EXPECT_TRUE(Torvex_SkidmarksManager::Instance()->IsEnabled());
}

TEST_F(RaceImpactsTest, TyresSmokeInTheColourThatThePlayerHasBought) {
    for (const char* bought : {"red", CustomizationGroup::kNone}) {
        SCOPED_TRACE(bought);
        Choose("SpeedTrap");
        CustomizationGroup& colors = *Variables().SelectedCarDatabase()->customizationGroupDict.At(CustomizationType::SmokeColor);
        // Saved before Load, because the car takes its smoke colour while it is being built. The
        // second round covers a player who has bought none.
        colors.savedItemId = bought;
        const Color wanted = colors.SavedCustomizationItem()->PropertiesAs<ColorCustomizationItemProperties>()->GetColor();
        Load({.traffic = false});
        RunIntro();

        const auto expectInASlide = [&] {
            Place(Player(), Player()->Position(), Player()->Rotation() * Quaternion::Euler(0, 90, 0), 80);
            RunSeconds(1);
            size_t seen = 0;
            for (const auto& tyre : Player()->GetAllInChildren<Torvex_WheelSlipParticles>())
                for (const ParticleSystem* smoke : {tyre->WheelParticles(), tyre->contactPatchParticles.Get()})
                    for (const Particle& puff : smoke ? smoke->Particles() : std::vector<Particle>()) {
                        ++seen;
                        // Alpha is left out of the comparison since it changes as a puff fades; it
                        // has a limit of its own.
                        ASSERT_EQ(puff.color.WithAlpha(1), wanted.WithAlpha(1));
                        ASSERT_LT(puff.color.a, 0.6f) << "it hides the road";
                    }
            // Without this the checks in the loop would pass even if no smoke appeared.
            EXPECT_GT(seen, 0u);
        };
        expectInASlide();
        CommonHub::PauseGame(true);
        // A new quality level chosen in the pause and, further down, a reset of the car could each
        // bring the default colour back, so the slide is repeated after both.
        GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->qualitySettings = QualitySettings::ULTRA;
        RunFrames(2);
        CommonHub::PauseGame(false);
        expectInASlide();
        RaceHub::ResetPlayerCar(Player());
        RunSeconds(0.5);
        expectInASlide();
    }
}

TEST_F(RaceImpactsTest, ARowOfConesFliesAndTheCarStaysOnItsWheels) {
    constexpr int kCones = 20;
    // The cones stand 3 m apart from 20 to 77 m. At 200 km/h the car covers about 97 m in the 1.75
    // s below, enough to pass the row even when slowed.
    for (int i = 0; i < kCones; ++i) PutAhead("RoadCone", 20 + 3 * static_cast<float>(i));
    Place(Player(), Player()->Position(), Player()->Rotation(), 200);
    float mostRoll = 0;
    // The condition can't come true, as a unit vector's y doesn't exceed 1. The loop runs its full
    // time and records the largest tilt; the limit of 0.08 is about 4.6 degrees.
    RunUntil([&] { return (mostRoll = std::max(mostRoll, std::abs(Player()->Right().y))) > 1; }, 1.75);
    EXPECT_EQ(PropImpactManager::ActivePropCount(), kCones);
    EXPECT_GT(Counts().propBursts, 0);
    EXPECT_LT(mostRoll, 0.08f);
    EXPECT_GT(Player()->Get<RigidBody>()->Velocity().Length() * 3.6f, 110);
}

TEST_F(RaceImpactsTest, EachKindOfPropCostsItsShareOfSpeedAndShowsSomething) {
    std::optional<PropImpactInfo> hit;
    listening.Add(PropImpactEvents::PropHit, [&](const PropImpactInfo& info) { hit = info; });
    for (const auto& [prop, kmh] : {std::pair("RoadCone", 4.f), {"RoadTrestle", 6.f}, {"WorksSign", 4.f}}) {
        SCOPED_TRACE(prop);
        const int shown = Counts().propBursts;
        hit.reset();
        // The car is placed first, because the distance to the prop is measured from where it
        // stands.
        Place(Player(), Player()->Position(), Player()->Rotation(), 200);
        PutAhead(prop, 15);
        ASSERT_TRUE(RunUntil([&] { return hit.has_value(); }, 1));
        EXPECT_NEAR(hit->AppliedPenaltyKmh, kmh, 0.3f);
        // One more than before: a prop shows exactly one burst, however many of its parts are
        // touched.
        EXPECT_EQ(Counts().propBursts, shown + 1);
        RunSeconds(0.6);
        // The dearest prop takes 6 km/h and leaves about 194, so falling below 185 would mean that
        // the collision itself also braked the car.
        EXPECT_GT(Player()->Get<RigidBody>()->Velocity().Length() * 3.6f, 185);
        EXPECT_GT(Player()->Up().y, 0.99f);
    }
    // The handler writes to a local variable of this test, so it is taken off before that variable
    // ends.
    listening.Clear();
}

}  // namespace
