// Each part on its own: the test puts the car into a state, and runs one part's step.
#include "engine/render/camera.h"
#include "vehicle/core/events.h"
#include "vehicle/core/ground_materials.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/clutch.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/fuel_tank.h"
#include "vehicle/drivetrain/limiter.h"
#include "vehicle/drivetrain/lod.h"
#include "vehicle/drivetrain/nos.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/drivetrain/speed_limiter.h"
#include "vehicle/driving/stability.h"
#include "vehicle/test_car.h"

namespace {

using testing::ElementsAre;

struct DrivetrainTest : DriveTest {
    void SetUp() override {
        DriveTest::SetUp();
        Spawn("TrackCoupe");
        // Lets the car settle on its springs, so that a test starts from rest and not from the
        // drop.
        RunSeconds(0.5);
        // The tests write pedal values straight into the car, and the inputs component shall not
        // write its own over them.
        car->Inputs()->SetEnabled(false);
        // The length of one step, for tests that expect a change per second or count time
        // themselves.
        step = Time::Delta();
    }
    Torvex_WheelCollider& Wheel(int i) { return *car->AllWheelColliders()[static_cast<size_t>(i)]; }
    ::WheelCollider& Physical(int i) { return *Wheel(i).WheelCollider(); }
    // The collider takes degrees per second: one turn a minute is 360 / 60 = 6 of them, so 100 rpm
    // become 600.
    void Spin(int i, float rpm) { Physical(i).SetRotationSpeed(rpm * 6); }
    float step = 0;
};

// --- engine ---

TEST_F(DrivetrainTest, TurboWarmthValvesAndKnockChangeTheTorque) {
    Torvex_Engine& engine = *car->Engine();
    engine.OverrideRPM(3000);
    const struct {
        const char* what;
        std::function<void()> change;
        float factor;
    } cases[] = {
        {"valve timing", [&] { engine.enableVVT = true; }, 1.1f},
        {"outside its range", [&] { engine.enableVVT = true, engine.vvtOptimalRange = {4000, 6000}; }, 1},
        {"cold", [&] { engine.simulateEngineTemperature = true, engine.engineTemperature = 20; }, 0.85f},
        {"overheated", [&] { engine.simulateEngineTemperature = true, engine.engineTemperature = 150; }, 0.7f},
        {"knocking", [&] { engine.knockFactor = 0.5f; }, 0.85f},
        {"full boost", [&] { engine.turboCharged = true, engine.turboChargePsi = 12; }, 1.25f},
    };
    for (const auto& one : cases) {
        // Switches everything off before each case, so that the factors don't multiply. The range,
        // temperature and boost of earlier cases stay behind, but without their switch they don't
        // count.
        engine.enableVVT = engine.simulateEngineTemperature = engine.turboCharged = false;
        engine.knockFactor = 0;
        engine.fuelInput = 1;
        one.change();
        engine.FixedUpdate();
        // 370 Nm is what the curve gives at 3000 rpm, so the quotient is the factor alone: a cold
        // engine makes about 314.5 Nm.
        EXPECT_NEAR(engine.producedTorqueAsNM / 370, one.factor, 0.015f) << one.what;
    }
}

TEST_F(DrivetrainTest, TheTurboSpoolsUpAndBlowsOffWhenTheFootLifts) {
    Torvex_Engine& engine = *car->Engine();
    engine.turboCharged = true;
    engine.OverrideRPM(0.9f * engine.maxEngineRPM);
    engine.fuelInput = 1;
    for (int i = 0; i < 60; ++i) engine.FixedUpdate();
    // Exactly equal, not just near: the pressure stops at its maximum, however long the foot stays
    // down.
    EXPECT_EQ(engine.turboChargePsi, engine.maxTurboChargePsi);
    engine.fuelInput = 0;
    // The blow-off is a pulse. It is set in the first step after the fuel goes and cleared in the
    // next, so whoever wants to hear it has to look in each step.
    for (const bool blows : {true, false}) {
        engine.FixedUpdate();
        EXPECT_EQ(engine.turboBlowOut, blows);
    }
}

TEST_F(DrivetrainTest, LaunchControlHoldsTheRevsAndLowRevsUnderLoadKnock) {
    Torvex_Engine& engine = *car->Engine();
    // With the pedal down the engine revs without the car, so the revs below are those of the
    // engine and its launch control alone.
    car->Clutch()->forceToPressClutch = true;
    car->throttleInput_P = 1;
    engine.launchControlEnabled = engine.enableKnockDetection = true;
    engine.FixedUpdate();
    // One step is enough, as the engine still turns slowly when the full throttle comes.
    EXPECT_GT(engine.knockFactor, 0.7f);
    for (int i = 0; i < 300; ++i) engine.FixedUpdate();
    EXPECT_TRUE(engine.launchControlActive);
    EXPECT_NEAR(engine.engineRPM, engine.launchControlRPM, 600);
    engine.launchControlEnabled = false;
    for (int i = 0; i < 300; ++i) engine.FixedUpdate();
    // The same throttle now takes the revs well past the launch speed, and up there the knocking
    // fades to exactly nothing.
    EXPECT_GT(engine.engineRPM, engine.launchControlRPM + 1200);
    EXPECT_EQ(engine.knockFactor, 0);
}

TEST_F(DrivetrainTest, TheEngineMakesTorqueByItsCurve) {
    Torvex_Engine& engine = *car->Engine();
    engine.OverrideRPM(3000);
    engine.fuelInput = 1;
    engine.FixedUpdate();
    EXPECT_NEAR(engine.producedTorqueAsNM, 370, 0.1);
    EXPECT_EQ(engine.output.NM, engine.producedTorqueAsNM);
    // The engine hands its torque on within its own step, so the clutch has the new value before
    // it runs.
    EXPECT_EQ(car->Clutch()->receivedTorqueAsNM, engine.producedTorqueAsNM);
    engine.SetTorqueMultiplier(0.5f);
    engine.FixedUpdate();
    EXPECT_NEAR(engine.producedTorqueAsNM, 185, 0.1);
    // The multiplier is capped at 1.8: asked for 100 times as much, the engine gives 666 Nm.
    engine.Multiply(100);
    engine.FixedUpdate();
    EXPECT_NEAR(engine.producedTorqueAsNM, 1.8 * 370, 0.1);
    engine.FixedUpdate();  // a multiplier holds for one step
    EXPECT_NEAR(engine.producedTorqueAsNM, 370, 0.1);
    engine.damageTorqueMultiplier = 0.25f;
    engine.FixedUpdate();
    EXPECT_NEAR(engine.producedTorqueAsNM, 92.5, 0.1);
    engine.engineRunning = false;
    engine.FixedUpdate();
    EXPECT_EQ(engine.producedTorqueAsNM, 0);
}

TEST_F(DrivetrainTest, AStoppedEngineRunsDownAndStartsAfterASecond) {
    Torvex_Engine& engine = *car->Engine();
    engine.StopEngine();
    // Both values are set, since the engine speed follows the wanted one. From 3000 rpm the wanted
    // speed is still above 100 after half a second and has reached exactly 0 by 0.7 s.
    engine.engineRPM = engine.wantedEngineRPMRaw = 3000;
    RunSeconds(0.5);
    EXPECT_GT(engine.wantedEngineRPMRaw, 100);
    RunSeconds(0.2);
    EXPECT_EQ(engine.wantedEngineRPMRaw, 0);
    engine.StartEngine();
    // A second call while the engine is starting must not begin the second anew: the engine has to
    // run between 0.9 s and 1.1 s after the first.
    engine.StartEngine();
    EXPECT_TRUE(engine.engineStarting);
    RunSeconds(0.9);
    EXPECT_FALSE(engine.engineRunning);
    RunSeconds(0.2);
    EXPECT_TRUE(engine.engineRunning);
}

TEST_F(DrivetrainTest, AtTheLimiterTheFuelIsCutInCycles) {
    Torvex_Engine& engine = *car->Engine();
    car->Clutch()->forceToPressClutch = true;
    engine.revLimiterCutFrequency = 7.3f;
    int cuts = 0;
    for (int i = 0; i < 600; ++i) {
        car->throttleInput_P = 1;
        // The cut lets the revs drop, so they are put back before each step. That keeps the engine
        // at the limiter for all 600 steps, and what is counted is the rhythm of the cuts: between
        // 144 and 216 steps without fuel.
        engine.engineRPM = engine.wantedEngineRPMRaw = 6950;
        engine.FixedUpdate();
        cuts += engine.cutFuel;
    }
    EXPECT_NEAR(cuts / 600.0, 0.3, 0.06);
}

TEST_F(DrivetrainTest, TheEngineBrakesTheDrivenWheels) {
    Torvex_Engine& engine = *car->Engine();
    // An override of 0 is a released pedal. The engine can hold back the wheels only through a
    // closed clutch and an engaged gear.
    car->Clutch()->OverrideInput(0);
    car->Gearbox()->OverrideGear(2, 1, GearState::InForwardGear);
    engine.OverrideRPM(7000);
    auto brake = [&](float throttle) {
        car->throttleInput_P = throttle;
        // Cleared before the step, so that each reading belongs to its own throttle and not to the
        // one before.
        Wheel(2).engineBrakeTorqueNm = 0;
        engine.FixedUpdate();
        return Wheel(2).engineBrakeTorqueNm;
    };
    const float whole = brake(0);
    // This is 164.28 Nm for one of the two driven wheels. The throttle takes it away quickly: half
    // is left at 0.025 and nothing at 0.05.
    EXPECT_NEAR(whole, 1.6 * 0.15 * 370 / 2 * 3.7, 0.1);
    EXPECT_NEAR(brake(0.025f), whole / 2, 0.1);
    EXPECT_EQ(brake(0.05f), 0);
    EXPECT_EQ(Wheel(0).engineBrakeTorqueNm, 0);
}

TEST_F(DrivetrainTest, TheFinalDriveFollowsTheTopSpeed) {
    Torvex_Engine& engine = *car->Engine();
    const Ref<Torvex_Differential>& rear = car->Differentials()[1];
    engine.maximumSpeed = 280;
    engine.UpdateMaximumSpeed();
    // The wheel's circumference times 7000 rpm is a distance per minute, and 0.06 turns metres per
    // minute into km/h. For 280 km/h the ratio comes out at about 3.895.
    EXPECT_NEAR(rear->finalDriveRatio, 2 * kPi * 0.3306 * 7000 / 0.8 * 0.06 / 280, 1e-3);
    engine.maximumSpeed = 0;
    // The same formula the other way round: the speed was cleared, so the 280 can come only from
    // the ratio set above.
    engine.RetrieveMaximumSpeed();
    EXPECT_NEAR(engine.maximumSpeed, 280, 0.01);
    rear->object->SetActive(false);
    // An inactive differential is passed over and keeps its odd value of 9.
    rear->finalDriveRatio = 9;
    engine.UpdateMaximumSpeed();
    EXPECT_EQ(rear->finalDriveRatio, 9);
}

// --- clutch ---

TEST_F(DrivetrainTest, ThePedalFollowsSpeedAndThrottle) {
    Torvex_Clutch& clutch = *car->Clutch();
    clutch.clutchInertia = 0.35f;
    struct Case {
        float speed, throttle, rpm, target;
    };
    // The pedal is fully down at 1. It stays down at a standstill, comes up with speed or
    // throttle, and sits in between while the car creeps or the revs are low.
    for (const Case& one :
         {Case{0, 0, 900, 1}, {10, 0.05f, 3000, 0.25f}, {10, 0.5f, 1150, 0.125f}, {20, 0, 3000, 0}, {0, 1, 3000, 0}}) {
        SCOPED_TRACE(one.target);
        car->speed = one.speed;
        car->throttleInput_P = one.throttle;
        car->engineRPM = one.rpm;
        clutch.clutchInputRaw = 0.5f;
        clutch.FixedUpdate();
        // Every target is at least 0.25 away from 0.5, so the first step shows the pure rate of
        // 1.3 per second. At 60 steps a second that is about 0.022.
        EXPECT_NEAR(clutch.clutchInputRaw, MoveTowards(0.5f, one.target, 1.3f * step), 1e-5);
        for (int i = 0; i < 100; ++i) clutch.FixedUpdate();
        EXPECT_NEAR(clutch.clutchInput, one.target, 1e-5);
    }
    clutch.receivedTorqueAsNM = 200;
    // A quarter of the pedal takes a quarter of the torque: 200 * (1 - 0.25) = 150 Nm go on to the
    // gearbox.
    clutch.OverrideInput(0.25f);
    clutch.FixedUpdate();
    EXPECT_EQ(car->Gearbox()->receivedTorqueAsNM, 150);
    clutch.DisableOverride();
    // While shifting, the pedal goes from 0.25 to 1 in a single step, without the rate that holds
    // otherwise.
    car->shiftingNow = clutch.pressClutchWhileShiftingGears = true;
    clutch.FixedUpdate();
    EXPECT_EQ(clutch.clutchInput, 1);
    EXPECT_EQ(clutch.producedTorqueAsNM, 0);
}

// --- gearbox ---

TEST_F(DrivetrainTest, GearsAreChangedInTheirTime) {
    Torvex_Gearbox& gearbox = *car->Gearbox();
    std::vector<int> told;
    gearbox.OnGearChanged += [&](int gear) { told.push_back(gear); };
    gearbox.transmissionType = TransmissionType::Manual;
    gearbox.shiftingTime = 0.3f;
    auto shift = [&](auto how) {
        (gearbox.*how)();
        RunSeconds(0.5);
        return std::pair(gearbox.currentGear, gearbox.CurrentGearRatio());
    };
    gearbox.ShiftUp();
    gearbox.ShiftUp();  // one at a time
    RunSeconds(0.1);
    // The gear input drops to 0 during the change and is back at 1 once the gear is in.
    EXPECT_EQ(gearbox.gearInput, 0);
    RunSeconds(0.4);
    EXPECT_EQ(gearbox.currentGear, 1);
    EXPECT_EQ(gearbox.gearInput, 1);
    // From gear 1 the first step down leads to gear 0, the second to reverse. Reverse keeps the
    // number 0 and differs only by the sign of its ratio, so the number alone doesn't tell the
    // direction.
    EXPECT_EQ(shift(&Torvex_Gearbox::ShiftDown), std::pair(0, 3.5f));
    EXPECT_EQ(shift(&Torvex_Gearbox::ShiftDown), std::pair(0, -3.5f));
    EXPECT_EQ(shift(&Torvex_Gearbox::ShiftUp), std::pair(0, 3.5f));
    // Going into reverse and back leaves the number at 0, and nobody is told. A listener that has
    // to know about reverse must look at the gear state.
    EXPECT_THAT(told, ElementsAre(1, 0));
    gearbox.ShiftToN();
    EXPECT_EQ(gearbox.currentGearState.gearState, GearState::Neutral);

    car->Rigid()->SetVelocity({0, 0, 8});
    // Three frames let the car notice its new speed of 28.8 km/h, at which reverse is refused.
    RunFrames(3);
    gearbox.ShiftReverse();
    EXPECT_FALSE(gearbox.shiftingNow);
}

TEST_F(DrivetrainTest, TheAutomaticChoosesByEngineSpeedAndCarSpeed) {
    Torvex_Gearbox& gearbox = *car->Gearbox();
    gearbox.InitGears(6);
    car->maximumSpeed = 240;
    const List<float> speeds = gearbox.TargetSpeeds();
    const std::vector<float> expected{46.9f, 81.6f, 122.9f, 165.9f, 204, 240};
    // The last target is the car's top speed, and each gear has its own below that.
    for (size_t i = 0; i < 6; ++i) EXPECT_NEAR(speeds[i], expected[i], 0.06);

    struct Case {
        int gear;
        float rpm, speed;
        int next;
    };
    // At 7000 rpm, gear 2 goes up at 110 km/h but not yet at 90, and the top gear stays. At 2000
    // rpm the box goes down several gears at once: 60 km/h lies between the targets of gears 0 and
    // 1, so 4 becomes 1. No target reaches 300 km/h, and then the choice is gear 0. At 4000 rpm
    // nothing happens.
    for (const Case& one :
         {Case{2, 7000, 110, 3}, {2, 7000, 90, 2}, {5, 7000, 240, 5}, {4, 2000, 60, 1}, {3, 2000, 300, 0}, {3, 4000, 60, 3}}) {
        SCOPED_TRACE(testing::Message() << one.gear << " at " << one.speed);
        gearbox.Reload();
        gearbox.currentGear = one.gear;
        gearbox.shiftingTime = 0.01f;
        car->engineRPM = one.rpm;
        car->speed = car->wheelRPM2Speed = one.speed;
        gearbox.FixedUpdate();
        // A change takes 0.01 s, so it needs a few frames to finish. Where none began, the gear
        // can be compared at once.
        if (gearbox.shiftingNow) RunFrames(3);
        EXPECT_EQ(gearbox.currentGear, one.next);
    }
}

TEST_F(DrivetrainTest, InParkNoTorqueReachesTheWheels) {
    Torvex_Gearbox& gearbox = *car->Gearbox();
    gearbox.transmissionType = TransmissionType::Automatic_DNRP;
    gearbox.receivedTorqueAsNM = 100;
    auto sent = [&](SemiAutomaticDNRPGear selector) {
        gearbox.automaticGearSelector = selector;
        gearbox.FixedUpdate();
        return car->Differentials()[1]->receivedTorqueAsNM;
    };
    // The first gear multiplies by 3.5, so 100 Nm become 350. Reverse gives the same with the
    // other sign, while N and P pass on nothing.
    EXPECT_EQ(sent(SemiAutomaticDNRPGear::D), 350);
    EXPECT_EQ(sent(SemiAutomaticDNRPGear::R), -350);
    EXPECT_EQ(sent(SemiAutomaticDNRPGear::N), 0);
    EXPECT_EQ(sent(SemiAutomaticDNRPGear::P), 0);
    car->Differentials()[0]->object->SetActive(true);
    EXPECT_EQ(sent(SemiAutomaticDNRPGear::D), 175);  // an equal share for both
}

// --- differential, axle and wheels ---

TEST_F(DrivetrainTest, TheFasterWheelGetsLess) {
    Torvex_Differential& differential = *car->Differentials()[1];
    differential.finalDriveRatio = 4;
    struct Case {
        DifferentialType type;
        float left, right, torque, outLeft, outRight;
    };
    // The final drive makes 400 Nm of 100, and in each row both sides add up to that. An open
    // differential gives the slower wheel everything here, a limited one 240 of the 400. When the
    // engine holds back, the sign turns but the faster wheel still gets the smaller part. Standing
    // wheels have no difference to divide by, and share equally.
    for (const Case& one : {Case{DifferentialType::Open, 300, 100, 100, 0, 400},
                            {DifferentialType::Limited, 300, 100, 100, 160, 240},
                            {DifferentialType::Limited, 100, 300, -100, -240, -160},
                            {DifferentialType::FullLocked, 300, 100, 100, 200, 200},
                            {DifferentialType::Direct, 300, 100, 100, 200, 200},
                            {DifferentialType::Open, 0, 0, 100, 200, 200}}) {
        differential.differentialType = one.type;
        Spin(2, one.left);
        Spin(3, one.right);
        differential.receivedTorqueAsNM = one.torque;
        differential.FixedUpdate();
        EXPECT_NEAR(differential.connectedAxle->producedMotorTorqueNM_Left, one.outLeft, 0.01);
        EXPECT_NEAR(differential.connectedAxle->producedMotorTorqueNM_Right, one.outRight, 0.01);
    }
    // Switching it off has to clear the axle as well, or the wheels would go on being driven with
    // the last torque.
    differential.SetEnabled(false);
    EXPECT_EQ(differential.connectedAxle->producedMotorTorqueNM_Left, 0);
}

TEST_F(DrivetrainTest, AnAxleBrakesAndSteers) {
    Torvex_Axle& rear = *car->RearAxle();
    rear.maxBrakeTorque = 5000;
    rear.brakeInput = 1;
    rear.FixedUpdate();
    EXPECT_NEAR(Wheel(2).brakeTorque, 1625, 0.01);
    Torvex_Axle& front = *car->FrontAxle();
    front.steerInput = 1;
    front.steerSpeed = 1;
    front.FixedUpdate();
    // At a steering speed of 1 the angle moves by 150 degrees per second, which is 2.5 degrees in
    // a sixtieth of a second.
    EXPECT_NEAR(front.steerAngle, 150 * step, 1e-3);
    front.isBrake = false;
    // Cleared first, so that any torque seen afterwards would come from an axle that isn't meant
    // to brake.
    Wheel(0).brakeTorque = 0;
    front.brakeInput = 1;
    front.FixedUpdate();
    EXPECT_EQ(Wheel(0).brakeTorque, 0);

    Wheel(0).ApplySteering(30);  // left, so the outer one
    Wheel(1).ApplySteering(30);
    // Both wheels turn about one centre. With 2.55 m between the axles and 1.5 m between the
    // wheels, 30 degrees put it 4.42 m to the side: atan(2.55 / 5.17) is 26.3 degrees for the
    // outer wheel, atan(2.55 / 3.67) is 34.8 for the inner one.
    EXPECT_NEAR(Physical(0).steerAngle, 26.3, 0.05);
    EXPECT_NEAR(Physical(1).steerAngle, 34.8, 0.05);
    Wheel(0).ApplySteering(-30);
    EXPECT_NEAR(Physical(0).steerAngle, -34.8, 0.05);
}

TEST_F(DrivetrainTest, AWheelHandsOnWhatItWasAskedFor) {
    Torvex_WheelCollider& wheel = Wheel(2);
    car->maximumSpeed = 250;
    // Runs the wheel's step and returns what reached the physics, motor first and brake second.
    auto apply = [&] {
        wheel.FixedUpdate();
        return std::pair(Physical(2).motorTorque, Physical(2).brakeTorque);
    };
    wheel.AddBrakeTorque(4.9f);
    wheel.AddMotorTorque(0.9f);
    // Requests this small are dropped. The brake's limit lies between 4.9 and 5 Nm, as the next
    // case shows.
    EXPECT_EQ(apply(), std::pair(0.f, 0.f));
    wheel.AddBrakeTorque(2);
    // Requests add up within a step: 2 and 3 pass together, though each would be too small alone.
    wheel.AddBrakeTorque(3);
    wheel.AddMotorTorque(100);
    EXPECT_EQ(apply(), std::pair(100.f, 5.f));
    // A request holds for one step. Whoever wants to go on driving or braking must ask again in
    // the next.
    EXPECT_EQ(apply(), std::pair(0.f, 0.f));
    wheel.AddBrakeTorque(100);
    wheel.CutBrakeABS(0.75f);
    // The ABS cut is the part taken away, not the part left: 0.75 of 100 Nm leaves 25.
    EXPECT_EQ(apply(), std::pair(0.f, 25.f));
    car->Engine()->engineRunning = false;
    wheel.AddMotorTorque(100);
    EXPECT_EQ(apply(), std::pair(0.f, 0.f));
    Physical(2).SetEnabled(false);
    // With the physical wheel switched off the request isn't even stored, so nothing waits for the
    // moment it comes back.
    wheel.AddMotorTorque(100);
    EXPECT_EQ(wheel.motorTorque, 0);
}

TEST_F(DrivetrainTest, TheGroundGivesTheGrip) {
    const GroundMaterialFrictions& asphalt = *Torvex_GroundMaterials::Instance()->frictions[0];
    const GroundMaterialFrictions& gravel = *Torvex_GroundMaterials::Instance()->frictions[2];
    Torvex_WheelCollider& wheel = Wheel(2);
    auto sideways = [&] {
        wheel.FixedUpdate();
        return Physical(2).sidewaysFriction.stiffness;
    };
    EXPECT_NEAR(sideways(), asphalt.sidewaysStiffness, 1e-4);
    wheel.AddHandbrakeTorque(1000);
    // A pulled handbrake costs a fifth of the sideways grip, for this step only: the next case no
    // longer has the 0.8 in it.
    EXPECT_NEAR(sideways(), asphalt.sidewaysStiffness * 0.8, 1e-4);
    wheel.grip = 1.2f;
    wheel.Deflate();
    EXPECT_NEAR(sideways(), asphalt.sidewaysStiffness * 1.2 * 0.25, 1e-4);
    EXPECT_NEAR(Physical(2).radius, 0.3306 * 0.8, 1e-4);
    // A second deflation must change nothing, or one inflation could not undo both. The second
    // inflation must not make the wheel larger than it was.
    wheel.Deflate();
    wheel.Inflate();
    wheel.Inflate();
    EXPECT_NEAR(Physical(2).radius, 0.3306, 1e-4);
    ground->Get<GroundCollider>()->material = gravel.groundMaterial;
    // The wheel takes its ground from its contact, so a few frames have to pass before the new
    // material shows.
    RunFrames(3);
    EXPECT_EQ(wheel.groundIndex, 2);
    EXPECT_NEAR(Physical(2).sidewaysFriction.stiffness, gravel.sidewaysStiffness * 1.2, 1e-4);
    ground->Get<GroundCollider>()->material = nullptr;
    RunFrames(3);
    // A ground without a material counts as the first entry, asphalt.
    EXPECT_EQ(wheel.groundIndex, 0);
}

TEST_F(DrivetrainTest, TerrainsChangeTheirGroundFromPlaceToPlace) {
    Torvex_GroundMaterials& grounds = *Torvex_GroundMaterials::Instance();
    const Ref<PhysicsMaterial> surface = New<PhysicsMaterial>();
    grounds.terrainFrictions.push_back(New<TerrainFrictions>());
    grounds.terrainFrictions.back()->groundMaterial = surface;
    // One list for each texture: the first texture leads to friction 2, the second to friction 1.
    grounds.terrainFrictions.back()->splatmapIndexes = {{2}, {1}};

    // The plain ground has to go, or the wheels could touch it instead of the meadow.
    DestroyNow(ground);
    const Ref<SceneObject> meadow = SceneObject::Make("Meadow");
    meadow->transform->SetPosition({-100, 0, -100});
    meadow->Add<GroundCollider>()->material = surface;
    const Ref<TerrainData> data = New<TerrainData>();
    data->size = {200, 10, 200};
    data->alphamapWidth = 2, data->alphamapHeight = 1;
    // Two weights for each half. On the right 0.7 beats 0.3, so x = 50 gets friction 1, while the
    // left half has only the first texture and gets 2.
    data->alphamap = {1, 0, 0.3f, 0.7f};  // the right half shows the second texture
    meadow->Add<Terrain>()->terrainData = data;
    DestroyNow(Torvex_SceneManager::Instance()->object);  // the next one looks for terrains anew
    Torvex_SceneManager::Instance();
    RunSeconds(0.2);
    for (const auto& [x, index] : {std::pair(-50.f, 2), {50.f, 1}, {300.f, 1}}) {  // beyond its edge nothing changes
        car->transform->SetPosition({x, 0, 0});
        RunSeconds(0.3);
        EXPECT_EQ(Wheel(0).groundIndex, index) << x;
    }
    // The ground materials are shared by all tests, and the next one must not find this terrain's
    // entry.
    grounds.terrainFrictions.clear();
}

TEST_F(DrivetrainTest, AWheelCanBeTornOffAndPutBack) {
    const size_t before = Scenes::FindAll<RigidBody>().size();
    Wheel(1).DetachWheel();
    // The second call must do nothing: the count below allows just one loose wheel as a new body.
    Wheel(1).DetachWheel();
    RunFrames(2);
    EXPECT_EQ(Scenes::FindAll<RigidBody>().size(), before + 1);
    EXPECT_FALSE(Wheel(1).wheelModel->object->IsActive());
    RunSeconds(1);
    EXPECT_GT(std::abs(DeltaAngle(0, car->transform->Rotation().EulerAngles().z)), 0.2);  // it leans on three wheels
    Wheel(1).OnRepair();
    RunSeconds(2);
    EXPECT_TRUE(Wheel(1).wheelModel->object->IsActive());
    EXPECT_NEAR(DeltaAngle(0, car->transform->Rotation().EulerAngles().z), 0, 0.1);
}

TEST_F(DrivetrainTest, TheVisibleWheelsFollow) {
    const Vector3 model = Wheel(1).wheelModel->Position();
    EXPECT_NEAR(Distance(model, car->transform->ToWorld({0.75f, 0.33f, 1.275f})), 0, 0.02);
    // The body is held and the brake released, so nothing but the spin turns the visible wheel.
    car->Rigid()->SetKinematic(true);
    Spin(1, 100);
    Physical(1).brakeTorque = 0;
    Wheel(1).wheelRotation = 0;
    Ref<Torvex_WheelCollider> wheel = &Wheel(1);
    const float before = wheel->wheelRotation, rpm = wheel->WheelRPM();
    wheel->Update();
    EXPECT_GT(wheel->wheelRotation, before);
    // 100 rpm are 600 degrees per second, about 10 in a step of a sixtieth. The slack of 2 allows
    // for the spin changing a little.
    EXPECT_NEAR(wheel->wheelRotation - before, rpm * 6 * step, 2);
}

// --- aerodynamics ---

TEST_F(DrivetrainTest, AirAndInertia) {
    Torvex_AeroDynamics& aero = *car->AeroDynamics();
    RigidBody& body = *car->Rigid();
    // Taken before any override, as the scales below are relative to the car's automatic values.
    const Vector3 automatic = aero.lastAutoInertiaTensor;
    aero.overrideInertiaTensor = true;
    for (const auto& [scale, expected] :
         {std::pair(Vector3(0, 0, 0), Vector3(1, 1, 1)), std::pair(Vector3(0.01f, 1, 2), Vector3(0.05f, 1, 2))}) {
        aero.inertiaTensorScale = scale;
        aero.RecomputeInertia();
        for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(body.InertiaTensor()[axis] / automatic[axis], expected[axis], 1e-3);
    }
    aero.inertiaTensorMode = InertiaTensorMode::AbsoluteOverride;
    aero.RecomputeInertia();
    EXPECT_EQ(body.InertiaTensor(), Vector3(2000, 2030, 400));
    aero.overrideInertiaTensor = false;
    aero.RecomputeInertia();
    EXPECT_TRUE(body.HasAutomaticInertia());
    aero.SetCOMOffset({0, 0.5f, 0});
    // The offset becomes the centre of mass itself, measured from the car's origin.
    EXPECT_NEAR(Distance(body.CenterOfMass(), {0, 0.5f, 0}), 0, 1e-5);
}

TEST_F(DrivetrainTest, ACarOnItsRoofIsTurnedOver) {
    car->transform->SetPose({0, 1.5f, 0}, Quaternion::Euler(0, 70, 0) * Quaternion::Euler(0, 0, 180));
    RunSeconds(2.5);
    // It is left on its roof for a while first, and turned over only after that. The direction it
    // faced, 70 degrees, has to survive.
    EXPECT_LT(car->transform->Up().y, -0.9);
    RunSeconds(4);
    EXPECT_GT(car->transform->Up().y, 0.99);
    EXPECT_NEAR(car->transform->Rotation().EulerAngles().y, 70, 3);
}

// --- add-ons ---

TEST_F(DrivetrainTest, AZoneSlowsCarsDownWhileTheyAreInIt) {
    // Made inactive, so that the limiter wakes up only when its collider has its size and is a
    // trigger.
    const Ref<SceneObject> zone = SceneObject::Make("Zone", nullptr, false);
    zone->transform->SetPosition({0, 1, 40});
    zone->Add<BoxCollider>()->SetSize({10, 4, 20});
    zone->Get<Collider>()->SetTrigger(true);
    zone->Add<Torvex_SpeedLimiter>();
    zone->SetActive(true);
    const float before = car->Rigid()->LinearDamping();
    car->Rigid()->SetVelocity({0, 0, 28});
    // The zone reaches from z = 30 to 50, so at 35 the car is inside but not yet through.
    Until([&] { return car->transform->Position().z > 35; }, 5);
    // The damping follows the speed, 0.02 for each unit of it, and so fades as the car slows down.
    EXPECT_NEAR(car->Rigid()->LinearDamping(), car->absoluteSpeed() * 0.02f, 0.05);
    EXPECT_GT(car->Rigid()->LinearDamping(), 0.5);
    car->transform->SetPosition({0, 0, 200});
    RunFrames(4);
    // Exactly the old value: the zone has to remember the car's own damping and give it back.
    EXPECT_EQ(car->Rigid()->LinearDamping(), before);
}

TEST_F(DrivetrainTest, TheLimiterPushesAgainstTheCar) {
    Torvex_Limiter& limiter = *car->OtherAddonsManager()->Limiter();
    // One limit for each gear, where 0 means none: 50 km/h in gear 0, nothing in gear 1.
    limiter.limitSpeedAtGear = {50, 0};
    car->Rigid()->SetVelocity({0, 0, 20});
    car->speed = 72;
    limiter.FixedUpdate();
    EXPECT_TRUE(limiter.limitingNow);
    EXPECT_TRUE(car->Engine()->cutFuel);
    car->Gearbox()->currentGear = 1;  // without a limit it stays as it was
    limiter.FixedUpdate();
    EXPECT_TRUE(limiter.limitingNow);
    car->Gearbox()->currentGear = 0;
    car->speed = 40;
    limiter.FixedUpdate();
    EXPECT_FALSE(limiter.limitingNow);
}

TEST_F(DrivetrainTest, BoostLastsItsTimeAndComesBack) {
    Torvex_Nos& nos = *car->OtherAddonsManager()->Nos();
    int empty = 0;
    Torvex_Events::OnTorvexNosEmpty += Handler<Torvex_Events::Car>(Ref<Object>(car), [&](Torvex_Events::Car) { ++empty; });
    // Sets the inputs anew before each step and counts the time itself, since only the boost's own
    // update runs here.
    auto drive = [&](float throttle, double seconds) {
        for (double passed = 0; passed < seconds; passed += step) {
            car->nosInput_P = 1;
            car->throttleInput_V = throttle;
            nos.Update();
        }
    };
    drive(0.4f, 1);
    // At 0.4 throttle the button does nothing, and the bottle stays full.
    EXPECT_EQ(nos.amount, 1);
    drive(1, 1);
    EXPECT_TRUE(nos.nosInUse);
    // One second takes a third, so a full bottle lasts three. Another 2.05 s empty it just past
    // the end, and the event must come once, not in each step after that.
    EXPECT_NEAR(nos.amount, 2 / 3.f, 0.02);
    drive(1, 2.05);
    EXPECT_FALSE(nos.nosInUse);
    EXPECT_EQ(empty, 1);
    drive(0, 1.8);
    // Refilling waits: 1.8 s after the end there is still almost nothing. Within 3.3 s more it is
    // full again, and stops at exactly 1.
    EXPECT_NEAR(nos.amount, 0, 0.02);
    drive(0, 3.3);
    EXPECT_EQ(nos.amount, 1);
}

TEST_F(DrivetrainTest, FuelBurnsAndStopsTheEngine) {
    const Ref<SceneObject> tank = SceneObject::Make("Tank", car->transform);
    const Ref<Torvex_FuelTank> fuel = tank->Add<Torvex_FuelTank>();
    // The car's add-ons manager knows the tank as soon as it is added below the car.
    EXPECT_EQ(car->OtherAddonsManager()->FuelTank(), fuel);
    fuel->fuelTankFillAmount = 0.5f;
    RunFrames(1);
    // The fill amount is a share of the whole: half a tank is 30 litres, and a refill gives 60.
    EXPECT_NEAR(fuel->fuelTankCapacity, 30, 0.01);
    car->throttleInput_V = 0;
    car->Engine()->engineRPM = 800;
    car->maxEngineRPM = 7000;
    fuel->Update();
    EXPECT_NEAR(fuel->currentLitersPerHour, 1.14, 0.01);
    // Less than one update burns, even at idle, so the tank runs dry at once and has to stop the
    // engine.
    fuel->fuelTankCapacity = 1e-9f;
    fuel->Update();
    EXPECT_FALSE(car->Engine()->engineRunning);
    fuel->Refill();
    EXPECT_EQ(fuel->fuelTankCapacity, 60);
}

TEST_F(DrivetrainTest, FarCarsDoLess) {
    const Ref<Torvex_Lod> lod = SceneObject::Make("Detail", car->transform)->Add<Torvex_Lod>();
    const Ref<SceneObject> camera = SceneObject::Make("Camera");
    camera->tag = "MainCamera";
    camera->Add<Camera>();
    // The levels change a little past 64 m and at two places further out. The last row returns to
    // 10 m, to show that what was switched off comes on again.
    for (const auto& [distance, level] : {std::pair(63.f, 0), {65.f, 1}, {78.f, 2}, {97.f, 3}, {10.f, 0}}) {
        camera->transform->SetPosition(car->transform->Position() + Vector3::Right() * distance);
        RunFrames(2);
        EXPECT_EQ(lod->currentLODLevel, level);
        EXPECT_EQ(car->Stability()->IsEnabled(), level == 0);
        EXPECT_EQ(Wheel(0).alignWheels, level == 0);
    }
}

}  // namespace
