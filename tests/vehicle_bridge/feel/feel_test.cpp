// How the player's car answers his hands.
#include "engine/assets/content.h"
#include "foundation/holders/settings_variables_holder.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle_bridge/bridged_car.h"

namespace {

constexpr float kLane = 3.5f;  // m
constexpr const char* kLeftKey = "<Keyboard>/a";
constexpr const char* kRightKey = "<Keyboard>/d";
constexpr const char* kStick = "<Gamepad>/leftStick/x";

struct CarAtSpeed {
    const char* name;
    float kmh;
};

struct FeelTest : BridgedCarTest {
    // The worst of it while these seconds pass.
    struct Worst {
        float slip = 0, tilt = 0;  // degrees
    };
    // Watch also lets the time pass, so the tests use it in place of RunSeconds. The largest value
    // is kept, since a short slide would be missed by a look at the end.
    Worst Watch(double seconds) {
        Worst worst;
        for (const double end = Time::Now() + seconds; Time::Now() < end; RunFrames(1)) {
            // Below 8 m/s the direction of travel is too unsteady to call a slip. The tilt counts
            // at any speed.
            if (body->Velocity().Length() > 8) worst.slip = std::max(worst.slip, SlipAngle());
            worst.tilt = std::max(worst.tilt, Angle(object->transform->Up(), Vector3::Up()));
        }
        return worst;
    }
    static void BuildWall(float x) {
        const Ref<SceneObject> wall = SceneObject::Make("Wall");
        wall->layer = LayerNamed("Barrier");
        // The box is 1 m wide, so its centre lies half a metre further out and its near face
        // stands at x. It reaches from 100 m behind the start to 2100 m ahead.
        wall->transform->SetPosition({x + 0.5f, 1.5f, 1000});
        wall->Add<BoxCollider>()->SetSize({1, 3, 2200});
    }
};

// Each test begins on the straight at the car's own speed, with the throttle already held by
// Drive.
struct EveryCarFeel : FeelTest, testing::WithParamInterface<CarAtSpeed> {
    void SetUp() override {
        FeelTest::SetUp();
        Drive(GetParam().name, GetParam().kmh);
    }
};

TEST_P(EveryCarFeel, ATapEachWayChangesLanes) {
    // The first tap turns the car out of its lane, and the equal one to the other side has to
    // bring it parallel again, one lane over.
    Hold(kRightKey, 0.25);
    RunSeconds(0.55);
    Hold(kLeftKey, 0.25);
    RunSeconds(0.6);
    EXPECT_NEAR(Position().x, kLane, 1.3f);
    EXPECT_NEAR(Heading(), 0, 1.2f);
}

TEST_P(EveryCarFeel, AHeldKeyTurnsItWithoutASpin) {
    Move(kRightKey, 1);
    const Worst worst = Watch(4);
    EXPECT_LT(worst.slip, 6);
    EXPECT_LT(worst.tilt, 4);
    // Speed over turning rate is the radius: at 250 km/h, or 69.4 m/s, the car must turn by more
    // than 0.365 rad/s, about 21 degrees a second.
    EXPECT_LT(body->Velocity().Length() / body->AngularVelocity().y, 190) << "the radius, against 200 m of the tightest bend";
    Move(kRightKey, 0);
    RunSeconds(0.6);
    // Once the key is let go, the car has to stop turning by itself.
    EXPECT_NEAR(body->AngularVelocity().y * kToDegrees, 0, 1);
}

TEST_P(EveryCarFeel, NeitherWeavingNorBrakingInABendSpinsIt) {
    for (const char* key : {kRightKey, kLeftKey, kRightKey, kLeftKey}) {
        Move(key, 1);
        EXPECT_LT(Watch(0.5).slip, 8);
        Move(key, 0);
    }
    // The brake comes while the car still swings from the last turn, which is where the tail would
    // most easily come round.
    Move("<Keyboard>/w", 0);
    Move("<Keyboard>/s", 1);
    Move(kRightKey, 1);
    EXPECT_LT(Watch(2.5).slip, 10);
}

TEST_P(EveryCarFeel, WeavingCostsLittleSpeed) {
    for (int turn = 0; turn < 10; ++turn) {
        Hold(turn % 2 == 0 ? kRightKey : kLeftKey, 0.4);
        RunSeconds(0.3);
    }
    // Five turns to each side take seven seconds in all, with the throttle held throughout.
    EXPECT_GT(car->speed, GetParam().kmh - 7);
}

TEST_P(EveryCarFeel, AWallTakesLittleSpeedAndLetsGo) {
    BuildWall(4);
    Hold(kRightKey, 1.6);
    // The face is at 4, but the position is the middle of the car, which stays about half its
    // width away.
    EXPECT_GT(Position().x, 2.7f) << "it is held against the wall";
    Move(kLeftKey, 1);
    const Worst worst = Watch(0.8);
    // Steering away must free it within 0.8 s; a car that sticks to the wall would still be near
    // 3.
    EXPECT_LT(Position().x, 2);
    EXPECT_LT(worst.tilt, 10);
    EXPECT_GT(car->speed, GetParam().kmh * 0.7f);
}

// The car's name becomes part of the test's name, so it has to be unique and made of letters and
// digits.
INSTANTIATE_TEST_SUITE_P(, EveryCarFeel,
                         testing::Values(CarAtSpeed{"Wick", 200}, CarAtSpeed{"Plodder", 200}, CarAtSpeed{"Haulden", 235},
                                         CarAtSpeed{"Tessen", 250}, CarAtSpeed{"Faldra", 250}, CarAtSpeed{"Umbrel", 250}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(FeelTest, TheStickSteersAsFarAsItIsPushed) {
    Drive("Tessen", 250);
    // The answer is not proportional: 0.3 of the way gives 4 degrees a second, where a straight
    // line to 32 would give almost 10. The stick goes from one position to the next without
    // returning to the centre.
    for (auto [push, degreesPerSecond] : {std::pair(0.3f, 4.f), {0.6f, 14.f}, {1.f, 32.f}}) {
        Move(kStick, push);
        EXPECT_LT(Watch(1.2).slip, 6);
        EXPECT_NEAR(body->AngularVelocity().y * kToDegrees, degreesPerSecond, 4) << push;
    }
}

TEST_F(FeelTest, ATapGoesAsFarAtEveryFrameRate) {
    std::vector<float> headings;
    for (double rate : {30, 60, 150}) {
        Drive("Tessen", 250);
        // The rate changes only after Drive, so each run starts from the same state.
        Clocks::DriveByHand(1 / rate);
        Move(kRightKey, 1);
        // 0.3 s is 9, 18 or 45 frames. Counting whole frames keeps the tap equally long at each
        // rate.
        RunFrames(RoundToInt(0.3 * rate));
        Move(kRightKey, 0);
        Watch(1);
        // Back to the usual rate before the next car is built, and for the tests that follow.
        Clocks::DriveByHand(1 / 60.0);
        headings.push_back(Heading());
        DestroyNow(object);
    }
    // The run at 60 frames is the measure for the other two.
    EXPECT_NEAR(headings[0], headings[1], headings[1] * 0.2f);
    EXPECT_NEAR(headings[2], headings[1], headings[1] * 0.2f);
}

TEST_F(FeelTest, NitroPushesAsHardAtEveryFrameRate) {
    std::vector<float> gained;
    for (double rate : {30, 60, 150}) {
        Drive("Tessen", 120);
        Clocks::DriveByHand(1 / rate);
        // Taken after the start, so that the difference holds just the 1.5 s with nitro.
        const float before = car->speed;
        Move("<Keyboard>/shift", 1);
        RunFrames(RoundToInt(1.5 * rate));
        Move("<Keyboard>/shift", 0);
        Clocks::DriveByHand(1 / 60.0);
        gained.push_back(car->speed - before);
        DestroyNow(object);
    }
    EXPECT_NEAR(gained[0], gained[1], gained[1] * 0.05f);
    EXPECT_NEAR(gained[2], gained[1], gained[1] * 0.05f);
}

TEST_F(FeelTest, AHardKnockAgainstAWallLeavesItUprightAndOnItsWay) {
    Drive("Tessen", 250);
    BuildWall(12);
    Move(kRightKey, 1);
    while (Position().x < 10) RunFrames(1);
    // Lets go 2 m before the wall's face, so the car meets it with the momentum that it has.
    Move(kRightKey, 0);
    EXPECT_LT(Watch(1.5).tilt, 20);
    EXPECT_NEAR(Heading(), 0, 20);
    EXPECT_GT(car->speed, 150);
}

TEST_F(FeelTest, BackwardsItTurnsAsItsWheelsDo) {
    Drive("Tessen", 0);
    Move("<Keyboard>/w", 0);
    // From a standstill the brake key goes on into reverse.
    Move("<Keyboard>/s", 1);
    RunSeconds(4);
    // Without enough speed backwards the heading would prove nothing, so the test ends here.
    ASSERT_LT(car->speed, -22);
    Hold(kRightKey, 1);
    // With the wheels turned right and the car rolling back, its nose swings to the left, which is
    // negative.
    EXPECT_LT(Heading(), -25);
}

TEST_F(FeelTest, TheKeysForEngineAndGearsDoNothing) {
    Drive("Tessen", 150);
    const int gear = car->currentGear;
    for (const char* key : {"<Keyboard>/i", "<Keyboard>/e"}) Hold(key, 0.1);
    EXPECT_TRUE(car->Engine()->engineRunning);
    EXPECT_EQ(car->currentGear, gear);
}

TEST_F(FeelTest, ALightSteeringWeightChosenInTheRaceSteersLess) {
    // Hold lets go of the key without running another frame, so the rate read here is still that
    // of the full turn.
    const auto turnRate = [this] {
        Hold(kRightKey, 1);
        return body->AngularVelocity().y;
    };
    // A reference into the shared settings, so each assignment below changes them for the whole
    // process until the last line sets them to Medium.
    SteeringWeight& setting = GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->steeringWeight;
    setting = SteeringWeight::Heavy;
    Drive("Tessen", 200);
    const float heavy = turnRate();
    // Stores the new weight and announces the same value, so the car that is already driving takes
    // it up without being built again.
    CommonHub::SteeringWeightChanged(setting = SteeringWeight::Light);
    EXPECT_LT(turnRate(), heavy * 0.8f);
    setting = SteeringWeight::Medium;
}

}  // namespace
