/*
 * Drives the mechanical side of damage: engine heat and power, fire, bent steering, leaking tyres
 * and drag. The tests write zone health and wheel positions straight into the damage component, so
 * no collision blurs the numbers. Then they call the mechanics' FixedUpdate by hand for a given
 * time and read the engine, the wheels and the component itself. Whole frames run just where a
 * repair or a slow leak needs them.
 */
#include "vehicle/damage_fx/damage/damage_mechanics.h"
#include "vehicle/damageable_car.h"

namespace {

class DamageMechanicsTest : public DamageableCarTest {
protected:
    void SetUp() override {
        DamageableCarTest::SetUp();
        // Must be set before waking; the component is fetched from the car afterwards.
        damage->mechanicalDamage = true;
        Wake();
        mechanics = car->DamageMechanics();
        car->StartEngine();
    }
    // Its steps alone, so that the engine's speed and the wheels' torques stay as they are.
    void Steps(float seconds) {
        // Rounded, because a quotient that falls just short of a whole number would otherwise lose
        // a step.
        for (int i = RoundToInt(seconds / Time::PhysicsDelta()); i > 0; --i) mechanics->FixedUpdate();
    }
    // Changes the stored position alone; the wheel's transform stays where it is.
    void Push(int wheel, Vector3 by) { damage->damagedWheelData[wheel].wheelPosition += by; }

    Ref<Torvex_DamageMechanics> mechanics;
};

TEST_F(DamageMechanicsTest, AHurtEngineWeakensAndOverheats) {
    Torvex_Engine& engine = *car->Engine();
    engine.engineRPM = engine.maxEngineRPM;
    damage->zoneHealth[0] = 40;
    Steps(15);
    // At this health and full speed the engine needs 30 seconds to heat up fully, so 15 give a
    // half. The next 16 go past that and check that heat stops at 1.
    EXPECT_NEAR(mechanics->EngineHeat01(), 0.5f, 0.001f);
    Steps(16);
    EXPECT_NEAR(engine.damageTorqueMultiplier, 0.448f, 1e-4f);
    damage->zoneHealth[0] = 100;
    Steps(9);
    // Cooling is slower than heating: 9 seconds take off 0.2, which makes 45 for the whole way.
    EXPECT_NEAR(mechanics->EngineHeat01(), 0.8f, 0.001f);
    mechanics->SetEnabled(false);
    EXPECT_EQ(engine.damageTorqueMultiplier, 1);
}

TEST_F(DamageMechanicsTest, AFireKillsTheEngineOnceAndARepairStartsIt) {
    damage->zoneHealth[0] = 15;
    // Health written by hand doesn't count as damage, and a car that isn't marked would ignore the
    // repair at the end.
    damage->MarkDamaged();
    Steps(2.9f);
    EXPECT_FALSE(mechanics->IsOnFire());
    Steps(0.2f);
    // Too healthy to be the cause of a new fire here, but not enough to put out the one that
    // burns; the next test shows that 36 is.
    damage->zoneHealth[0] = 35;
    Steps(10);
    EXPECT_NEAR(mechanics->FireIntensity01(), 0.5f, 0.01f);
    EXPECT_TRUE(car->Engine()->engineRunning);
    // The fire is at full strength after 20 seconds, and that is what stops the engine.
    Steps(10.1f);
    EXPECT_FALSE(car->Engine()->engineRunning);
    Repair();
    EXPECT_THAT(Heard(), testing::ElementsAre("fire", "repaired"));
    EXPECT_TRUE(car->Engine()->engineRunning);
    EXPECT_EQ(mechanics->EngineHeat01() + mechanics->FireIntensity01(), 0);
}

TEST_F(DamageMechanicsTest, AFireThatGoesOutStartsNoEngineThatTheDriverHasStopped) {
    // Stopped by the driver and not by the fire, so putting out the fire must not start it.
    car->KillEngine();
    damage->zoneHealth[0] = 0;
    Steps(30);
    ASSERT_TRUE(mechanics->IsOnFire());
    damage->zoneHealth[0] = 36;
    Steps(0.02f);
    EXPECT_FALSE(mechanics->IsOnFire());
    EXPECT_FALSE(car->Engine()->engineRunning);
}

TEST_F(DamageMechanicsTest, APushedWheelSteersAsideLeaksAndDrags) {
    Push(0, {0.375f, 0, 0});
    Push(1, {0, 0, -0.3f});
    Push(2, {-0.15f, 0, 0});
    Steps(0.02f);
    // The bias is 4 per metre of sideways push, with its sign: 0.375 gives 1.5 and -0.15 gives
    // -0.6. A push along z gives none.
    EXPECT_NEAR(Wheel(0)->damageSteerBias, 1.5f, 1e-4f);
    EXPECT_EQ(Wheel(1)->damageSteerBias, 0);
    EXPECT_NEAR(Wheel(2)->damageSteerBias, -0.6f, 1e-4f);
    EXPECT_TRUE(Wheel(0)->deflated);
    // 0.3 m is not yet enough for a leak, 0.375 m is.
    EXPECT_FALSE(Wheel(1)->deflated);
    RunSeconds(5);
    EXPECT_NEAR(Wheel(0)->deflationT, 0.5f, 0.01f);
    // Drag grows with speed in either direction: 2.5 gives half of the full 25, and -80 gives no
    // more than that.
    for (const auto [speed, torque] : {std::pair{0.f, 0.f}, {2.5f, 12.5f}, {-80.f, 25.f}}) {
        car->speed = speed;
        Wheel(0)->brakeTorque = 0;
        Steps(0.02f);
        EXPECT_NEAR(Wheel(0)->brakeTorque, torque, 0.5f);
    }
    Wheel(0)->Inflate();
    Steps(1);
    EXPECT_FALSE(Wheel(0)->deflated) << "one push makes one leak";
}

TEST_F(DamageMechanicsTest, ItTellsOnceWhatKeepsItFromWorking) {
    using testing::StartsWith;
    Push(0, {0.5f, 0, 0});
    // Without a maximum there is nothing to measure the push against, so the steering stays
    // straight. The wobble doesn't depend on it and remains.
    damage->maximumDamage = 0;
    damage->trackZoneHealth = false;
    LogCapture log;
    Steps(1);
    EXPECT_EQ(Wheel(0)->damageSteerBias, 0);
    EXPECT_EQ(Wheel(0)->deflationWobble, 1.5f);
    DestroyNow(damage);
    Steps(1);
    EXPECT_EQ(Wheel(0)->deflationWobble, 0);
    // Each step meets the same obstacles, but each is reported a single time.
    EXPECT_THAT(log.messages, testing::ElementsAre(StartsWith("Torvex_DamageMechanics on 'Car' has engine damage and/or fire"),
                                                   StartsWith("Torvex_DamageMechanics on 'Car' has steering misalignment"),
                                                   StartsWith("Torvex_DamageMechanics on 'Car' needs an Torvex_Damage")));
}

}  // namespace
