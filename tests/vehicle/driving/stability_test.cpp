/*
 * Checks the car's driving aids by feeding them made-up motion and wheel slip and reading the
 * brake and traction cuts they ask for. The fixture switches off the aids and also the wheels,
 * axles, differential and input that would otherwise overwrite the values set by hand. A test then
 * turns on the aid it needs, sets slip, steering or speed, runs steps, and reads the result from
 * the aids, the wheels, the axle or the body.
 */
#include "vehicle/core/settings.h"
#include "vehicle/floating_car.h"

namespace {

class StabilityTest : public FloatingCarTest {
protected:
    void SetUp() override {
        FloatingCarTest::SetUp();
        Spawn();
        aids = car->Stability();
        aids->ABS = aids->ESP = aids->TCS = aids->steeringHelper = aids->tractionHelper = false;
        for (const Ref<Torvex_WheelCollider>& wheel : car->AllWheelColliders()) {
            wheel->SetEnabled(false);  // what the aids tell them stays to be read
            // With the components off nothing refreshes the grounded flags, so they are set by
            // hand here and on the axles.
            wheel->isGrounded = true;
        }
        for (const Ref<Torvex_Axle>& axle : car->AxleManager()->Axles()) axle->SetEnabled(false), axle->isGrounded = true;
        car->RearAxle()->isPower = true;
        car->Differentials()[0]->SetEnabled(false);
        car->Inputs()->SetEnabled(false);
    }
    Torvex_WheelCollider& FrontLeft() { return *car->FrontAxle()->leftWheelCollider; }
    Torvex_WheelCollider& FrontRight() { return *car->FrontAxle()->rightWheelCollider; }
    Torvex_WheelCollider& RearLeft() { return *car->RearAxle()->leftWheelCollider; }
    Torvex_WheelCollider& RearRight() { return *car->RearAxle()->rightWheelCollider; }

    // Runs steps at this speed (km/h) while the car turns so fast (degrees per second, to the right).
    void Drive(float speed, float yawRate, int steps, float sideways = 0) {
        for (int i = 0; i < steps; ++i) {
            // Rotation, velocity and turning rate are set afresh in each step, so the car keeps
            // facing along z and its slide angle depends on the arguments alone. sideways is in
            // metres per second along x.
            car->Rigid()->SetRotation({});
            Move({sideways, 0, speed / 3.6f}, {0, yawRate * kToRadians, 0});
            // Clearing the torques means that what a test reads afterwards was asked for during
            // the last step.
            for (const Ref<Torvex_WheelCollider>& wheel : car->AllWheelColliders()) wheel->brakeTorque = wheel->motorTorque = 0;
            // A step lasts at least 0.0199 s of game time however short the frames are, so 60
            // steps take about 1.2 s or more.
            double now = Time::Now();
            while (Time::Now() < now + 0.0199) RunFrames();
        }
    }
    Ref<Torvex_Stability> aids;
};

TEST_F(StabilityTest, TakesTorqueFromWheelsThatSpinForwards) {
    aids->TCS = true;
    // Slip counts as wheelspin when its sign agrees with the gear: -0.5 is ignored in a forward
    // gear but engages in reverse. A slip of 0.3 is too small to act on.
    for (auto [slip, direction, engaged] : {std::tuple(0.5f, 1, true), {0.3f, 1, false}, {-0.5f, 1, false}, {-0.5f, -1, true}}) {
        car->Gearbox()->OverrideGear(0, 1, direction < 0 ? GearState::InReverseGear : GearState::InForwardGear);
        Slip(car->RearAxle()->leftWheelCollider, slip, 0);
        Slip(car->FrontAxle()->leftWheelCollider, slip, 0);
        // The wheel is switched off and the last case may have left a cut behind, so it is cleared
        // by hand.
        RearLeft().cutTractionTCS = 0;
        RunFrames(2);
        EXPECT_EQ(aids->TCSEngaged, engaged) << slip;
        EXPECT_EQ(RearLeft().cutTractionTCS, engaged ? 0.25f : 0) << slip;
        EXPECT_EQ(FrontLeft().cutTractionTCS, 0);  // nothing drives it
    }
}

TEST_F(StabilityTest, LetsGoOfWheelsThatLock) {
    aids->ABS = true;
    Slip(car->FrontAxle()->rightWheelCollider, -0.9f, 0);
    // The locked wheel alone is not enough: half braking leaves ABS idle and 0.6 engages it, with
    // the cut going to the slipping wheel and not its neighbour.
    car->FrontAxle()->brakeInput = 0.5f;
    RunFrames(3);
    EXPECT_FALSE(aids->ABSEngaged);
    car->FrontAxle()->brakeInput = 0.6f;
    RunFrames(3);
    EXPECT_TRUE(aids->ABSEngaged);
    EXPECT_EQ(FrontRight().cutBrakeABS, 1);
    EXPECT_EQ(FrontLeft().cutBrakeABS, 0);
}

TEST_F(StabilityTest, BrakesTheWheelThatTurnsTheCarBack) {
    struct Case {
        const char* what;
        float speed, yawRate, steer, sideways;
        int wheel;
    };
    // The last number is the wheel to be braked: 0 front left, 1 front right, 2 rear left, 3 rear
    // right, -1 none. Too much turning is met at the outer front wheel, too little at the inner
    // rear one.
    const Case cases[] = {
        {"slow", 13, 60, 0, 0, -1},
        {"straight", 100, 0, 0, 0, -1},
        {"a little too fast", 100, 9, 0, 0, -1},
        {"spins to the right", 100, 40, 0, 0, 0},
        {"spins to the left", 100, -40, 0, 0, 1},
        {"doesn't follow to the right", 60, 2, 12, 0, 3},
        {"doesn't follow to the left", 60, -2, -12, 0, 2},
        {"slides to the left while it turns right", 100, 20, 10, -8, 0},
    };
    aids->ESP = true;
    for (const Case& one : cases) {
        // Switching the aids off and on, then rolling straight at 10 km/h, keeps one case from
        // leaking into the next.
        aids->SetEnabled(false);
        aids->SetEnabled(true);
        car->FrontAxle()->steerAngle = one.steer;
        Drive(10, 0, 30);  // forget the case before
        Drive(one.speed, one.yawRate, 60, one.sideways);
        EXPECT_EQ(aids->debugActiveWheelIndex, one.wheel) << one.what;
        EXPECT_EQ(aids->ESPEngaged, one.wheel >= 0) << one.what;
        const Torvex_WheelCollider* wheels[] = {&FrontLeft(), &FrontRight(), &RearLeft(), &RearRight()};
        for (int i = 0; i < 4; ++i) EXPECT_EQ(wheels[i]->brakeTorque > 1, i == one.wheel) << one.what << ' ' << i;
    }
}

TEST_F(StabilityTest, ChangesItsMindAfterAMoment) {
    aids->ESP = true;
    car->FrontAxle()->steerAngle = 12;
    Drive(60, 2, 30);
    EXPECT_EQ(aids->debugActiveWheelIndex, 3);  // it doesn't follow to the right
    car->FrontAxle()->steerAngle = -0.4f;
    Drive(60, 40, 20);
    EXPECT_EQ(aids->debugActiveWheelIndex, 0);  // now it turns too far
}

TEST_F(StabilityTest, IsReleasedLaterThanItBegins) {
    aids->ESP = true;
    // The steering is straight, so the whole turning rate is unwanted. 14 degrees per second
    // engages the aid and 4 releases it; 7 keeps whichever state came before, which stops it from
    // flickering.
    Drive(100, 14, 20);
    EXPECT_TRUE(aids->ESPEngaged);
    Drive(100, 7, 20);
    EXPECT_TRUE(aids->ESPEngaged);
    Drive(100, 4, 20);
    EXPECT_FALSE(aids->ESPEngaged);
    Drive(100, 7, 20);
    EXPECT_FALSE(aids->ESPEngaged);
}

TEST_F(StabilityTest, RestsWhileTheHandbrakeIsPulled) {
    aids->ESP = aids->TCS = true;
    car->Inputs()->handbrakeInput = 1;
    // This slip is well above the 0.5 that engages TCS elsewhere, so the missing cut is due to the
    // handbrake.
    Slip(car->RearAxle()->leftWheelCollider, 0.8f, 0);
    Drive(100, 60, 10);
    EXPECT_EQ(aids->currentStabilityFactor, 0);
    EXPECT_FLOAT_EQ(aids->groundedFactor, 0.35f);
    EXPECT_EQ(RearLeft().cutTractionTCS, 0);
    EXPECT_NEAR(FrontLeft().brakeTorque, 0, 1e-3f);
}

TEST_F(StabilityTest, TrustsTheGroundAfterTwoSeconds) {
    RunSeconds(1);
    // The factor grows by about 0.5 a second and stops at 1, which it would pass after 2.2 s.
    // Losing the ground drops it to 0 within three frames.
    EXPECT_NEAR(aids->groundedFactor, 0.5f, 0.05f);
    RunSeconds(1.2);
    EXPECT_EQ(aids->groundedFactor, 1);
    for (const Ref<Torvex_Axle>& axle : car->AxleManager()->Axles()) axle->isGrounded = false;
    RunFrames(3);
    EXPECT_EQ(aids->groundedFactor, 0);
}

TEST_F(StabilityTest, LoosensTheFrontWhileASlideIsCaught) {
    aids->tractionHelper = true;
    aids->tractionHelperStrength = 1;
    auto stiffness = [&](float steer, float sideways) {
        car->FrontAxle()->steerAngle = steer;
        Drive(100, 60, 60, sideways);
        return car->FrontAxle()->tractionHelpedSidewaysStiffness;
    };
    // The car slides to the right, so steering 20 to the right catches the slide and loosens the
    // front. The last call follows that one and shows the stiffness recovering.
    EXPECT_NEAR(stiffness(-20, 5), 1, 0.001f);
    EXPECT_LT(stiffness(20, 5), 0.5f);
    EXPECT_NEAR(stiffness(0, 5), 1, 0.01f);
}

TEST_F(StabilityTest, DampsTurningBeyondTheDriftAngle) {
    aids->driftAngleLimiter = true;
    aids->groundedFactor = 1;
    auto turnsAfter = [&](float sideways) {
        // One step is enough, as the rate starts at 90 again in each. At 50 km/h, or 13.9 m/s, a
        // sideways 5 is a slide of about 20 degrees and passes; 15 is about 47 and is damped.
        Drive(50, 90, 1, sideways);
        return car->Rigid()->AngularVelocity().y * kToDegrees;
    };
    EXPECT_NEAR(turnsAfter(5), 90, 1);
    EXPECT_LT(turnsAfter(15), 89);
}

TEST_F(StabilityTest, BrakesAgainstTheTurnInAQuickReversal) {
    aids->ESP = true;
    aids->espUIMinHoldTime = 0;
    car->FrontAxle()->steerAngle = 12;
    Drive(60, 30, 40);
    car->FrontAxle()->steerAngle = -12;
    // A single step must already pick the front left wheel, which works against a right turn,
    // although the steering now points left.
    Drive(60, 5, 1);  // it still turns right, though far less than it did
    EXPECT_EQ(aids->debugActiveWheelIndex, 0);
    Drive(60, 40, 40);
    EXPECT_TRUE(aids->ESPIndicatorEngaged);
}

}  // namespace
