// What the hands do on the rim, in plain angles.
#include "presentation/driver/hands/driver_fingers.h"
#include "presentation/driver/hands/grip_poses.h"
#include "presentation/driver/hands/timeline_hands.h"
#include "support/engine_test.h"

namespace {

using Timeline = DriverSteeringTimeline;
using enum SteeringHandState;

// The left hand is at home at 9 o'clock, which is 180, and the right one at 0.
class TimelineHandsTest : public EngineTest {
protected:
    // The hands need their homes and Setup needs the hands, so Snap comes last: it puts everything
    // in place for a straight wheel without any movement.
    void SetUp() override {
        EngineTest::SetUp();
        left.Configure(180, -1);
        right.Configure(0, 1);
        hands.Setup(timeline, left, right, 90, 0.18f);
        hands.Snap(0);
    }
    // Steps of a millisecond, so a count of steps is a time. The default of one second is enough
    // for a move under way to finish.
    void Hold(float theta, int milliseconds = 1000) {
        for (int i = 0; i < milliseconds; ++i) hands.Update(theta, 0.001f);
    }
    std::pair<float, float> Allowed() const {
        // Starts without limits; what stays infinite is an end that no holding hand restricts. {0,
        // 0} stands for the case in which NarrowToHolds returns false.
        float min = -INFINITY, max = INFINITY;
        return hands.NarrowToHolds(min, max) ? std::pair(min, max) : std::pair(0.f, 0.f);
    }

    Ref<Timeline> timeline = Timeline::CreateDefault();
    SteeringHand left, right;
    SteeringTimelineHands hands;
};

TEST_F(TimelineHandsTest, TheDefaultGoesHandOverHandAndTheSameToTheRight) {
    const struct {
        float theta;
        SteeringHandState inner;  // of the hand on the side of the turn
        float innerClock, outerClock;
    } stations[] = {{-39, Holding, -129, 51}, {-40, Hovering, -130, 50}, {-155, Holding, 60, -65}, {-185, Holding, 30, 120}};
    for (const float side : {1.f, -1.f}) {
        hands.Snap(0);
        const SteeringHand &inner = side > 0 ? left : right, &outer = side > 0 ? right : left;
        for (const auto& [theta, state, innerClock, outerClock] : stations) {
            SCOPED_TRACE(theta * side);
            Hold(theta * side);
            EXPECT_EQ(inner.State, state);
            // 90 is the top of the rim, and the side mirrors the result, so one table serves both
            // directions.
            EXPECT_NEAR(DeltaAngle(inner.Phi, 90) * side, innerClock, 0.01);
            EXPECT_NEAR(DeltaAngle(outer.Phi, 90) * side, outerClock, 0.01);
            EXPECT_EQ(inner.OverSide(), theta <= -155);
        }
    }
}

TEST_F(TimelineHandsTest, AKeyIsUndoneOnlyBeyondItsHysteresis) {
    Hold(-45);
    // The key at -40 has been passed. Going back to -37 does not undo it, but -35.9 does, so a
    // wheel that trembles around -40 does not make the hand flutter.
    Hold(-37);
    EXPECT_EQ(left.State, Hovering);
    EXPECT_EQ(left.FingerOpen, 1);
    EXPECT_EQ(left.OffsetToward, 0.06f);
    Hold(-35.9f);
    EXPECT_EQ(left.State, Holding);
    // Back at its home on the rim, not wherever it happened to be.
    EXPECT_EQ(left.Alpha, 180);
}

TEST_F(TimelineHandsTest, AHandLetsGoOnlyWhileTheOtherHoldsAndTheWheelWaitsForIt) {
    // A hand lets go at 40° to either side, and the wheel may run 10° beyond that before it has to
    // wait.
    EXPECT_EQ(Allowed(), std::pair(-50.f, 50.f));
    // The wheel is past -185, where the right hand should let go, but the left one is still in the
    // air. The right hand therefore stays, and the wheel may go to -195 at most.
    Hold(-190, 50);
    EXPECT_EQ(left.State, Traveling);
    EXPECT_EQ(left.Path, CrossPath::Over);
    EXPECT_EQ(right.State, Holding);
    EXPECT_EQ(Allowed(), std::pair(-195.f, 50.f));
    while (!left.Holding()) Hold(-190, 1);
    // As soon as the left hand holds, the right one leaves.
    EXPECT_EQ(right.Path, CrossPath::Under);
    EXPECT_EQ(Allowed(), std::pair(-INFINITY, -141.f));
}

TEST_F(TimelineHandsTest, AGrabTakesItsTimeAndLandsOnThePointThatHasTurnedMeanwhile) {
    for (const auto& [speed, expected] : {std::pair(1.f, 227), {4.f, 120}}) {
        timeline->leftTurn = {
            {.angle = -1, .left = {.type = Timeline::ActionType::Grab, .target = 5, .delay = 0.1f, .speed = speed}}};
        hands.Snap(0);
        // 95 ms is just inside the delay of 100 ms, so the hand has not left yet.
        Hold(-1, 95);
        EXPECT_EQ(left.State, Holding);
        while (left.Holding()) Hold(-1, 1);
        int milliseconds = 1;
        float phiBefore = 0;
        for (; !left.Holding(); ++milliseconds) {
            phiBefore = left.Phi;
            // The wheel jumps 20° on while the hand is in the air, so the point it aims at has
            // moved by the time it lands.
            Hold(-21, 1);
        }
        EXPECT_NEAR(milliseconds, expected, 3);
        EXPECT_NEAR(left.Phi, 110, 0.01);
        // One millisecond before landing the hand is already there, so it does not snap onto the
        // rim. Four times the speed only about halves the time, 227 against 120 ms.
        EXPECT_NEAR(phiBefore, 110, 0.1);
    }
}

TEST_F(TimelineHandsTest, ARouteGoesTheLongWayToPassItsPoint) {
    EXPECT_FLOAT_EQ(hands.RouteDelta(170, -170, Timeline::Route::Shortest), 20);
    // The short way from 170 to -170 is 20° and misses the bottom at -90, so the hand goes 340°
    // the other way round.
    EXPECT_FLOAT_EQ(hands.RouteDelta(170, -170, Timeline::Route::ViaBottom), -340);
    EXPECT_FLOAT_EQ(hands.RouteDelta(60, 120, Timeline::Route::ViaTop), 60);
    // The point where a move starts is not crossed, but the one where it ends is: 10 - 300 = -290,
    // which is 70.
    EXPECT_FALSE(SteeringTimelineHands::Crosses(10, 50, 10));
    EXPECT_TRUE(SteeringTimelineHands::Crosses(10, -300, 70));
}

TEST_F(TimelineHandsTest, AHandIsLentOnlyWhileBothHoldAndComesBackToWhereItBelongs) {
    Hold(-60);
    // At -60 the left hand is off the rim, so the right one cannot be spared.
    EXPECT_FALSE(hands.TrySuspend(false));
    Hold(0);
    ASSERT_TRUE(hands.TrySuspend(false));
    Hold(45);
    EXPECT_EQ(right.State, Shifting);
    hands.Rejoin(false, 45);
    // Rejoin alone does not give the hand back; it stays lent until Resume.
    EXPECT_EQ(right.State, Shifting);
    hands.Resume(false);
    // At 45 the timeline has the right hand beside the rim, so it returns to that state and not to
    // a hold.
    EXPECT_EQ(right.State, Hovering);
}

TEST_F(TimelineHandsTest, TheAngleForAPoseIsFound) {
    timeline->leftTurn[1].left.poseSet = 2;
    // The right hand is at home at 0, so it stands at 30.4 when the wheel is at -30.4.
    EXPECT_NEAR(hands.FindAngleFor(false, 0, 30.4f, 270), -30.4f, 0.01);
    // For the left hand the angle is mirrored: at -185 it is at 60, which is asked for as 180 - 60
    // = 120.
    EXPECT_NEAR(hands.FindAngleFor(true, 2, 120, 270), -185, 0.01);
    EXPECT_EQ(hands.FindAngleFor(true, 2, 155, 270), -155);  // the nearest that there is
    EXPECT_TRUE(std::isnan(hands.FindAngleFor(true, 1, 0, 270)));
}

TEST_F(TimelineHandsTest, ATimelineInWhichTheWheelWouldStopIsTold) {
    const Timeline::HandAction wait{.type = Timeline::ActionType::Wait}, grab{.type = Timeline::ActionType::Grab};
    const auto problem = [&] {
        return SteeringTimelineHands::Validate(timeline.Get(), 270).value_or(SteeringTimelineProblem()).text;
    };
    // Nobody would hold the wheel here, yet no problem is told, because the right turn is taken
    // from the mirrored left one until the next line but one.
    timeline->rightTurn = {{30, wait, wait}};
    EXPECT_EQ(problem(), "");
    timeline->mirrorRightTurn = false;
    EXPECT_EQ(problem(), "From 30° no hand is assigned to hold the wheel.");
    // The left hand leaves at 60 while the right one waits until 72. That is 12° apart, more than
    // the margin of 10, and just allowed once the margin is 12.
    timeline->rightTurn = {{30, {}, wait}, {60, grab, {}}, {72, {}, grab}};
    EXPECT_EQ(problem(),
              "At 60° the left hand should let go, but the right hand does not grab within 10°: the wheel will stop there. Move "
              "the right hand's Grab closer or the left key later.");
    timeline->holdMargin = 12;
    EXPECT_EQ(problem(), "");
}

TEST(GripPoses, ACarsKeysLieOverTheCharactersAndTheLastOneFadesOut) {
    DriverGripPoses car, shared;
    shared.left = {{0, true}, {60, true}, {66, true}, {90, false}};
    car.left = {{62, true}};
    const struct {
        int set;
        float angle, a, b, t, weight;
    } cases[] = {{0, 31, 0, 62, 0.5f, 1}, {0, 62, 62, 66, 0, 1}, {0, -15, 0, 0, 0, 0.5f}, {2, 30, 0, 60, 0.5f, 1}};
    // At 31 the car's key at 62 replaces the shared one at 60, so t is 31/62. The shared key at 66
    // is far enough away to stay. At -15 half of the fade of 30 is used up. Set 2 has no keys here
    // and gets the shared ones without the car's.
    for (const auto& [set, angle, a, b, t, weight] : cases) {
        const auto found = DriverGripPoses::TryBracketLayered(&car, &shared, true, set, angle, 30);
        ASSERT_TRUE(found) << angle;
        EXPECT_EQ(std::tuple(found->a->angle, found->b->angle, found->t, found->weight), std::tuple(a, b, t, weight));
    }
    // 96 is the whole 30 beyond the key at 66. The one at 90 is not authored and does not count.
    EXPECT_FALSE(DriverGripPoses::TryBracketLayered(&car, &shared, true, 0, 96, 30));
    EXPECT_FALSE(DriverGripPoses::TryBracketLayered(&car, nullptr, false, 0, 0, 30));

    // Nine entries are not a full hand, so the shared fingers are used instead.
    car.SetShiftFingers(true, List<Quaternion>(9));
    shared.SetShiftFingers(true, List<Quaternion>(DriverFingers::PerHand));
    EXPECT_EQ(DriverGripPoses::ShiftFingersLayered(&car, &shared, true), &shared.shiftLeftFingers);
    EXPECT_EQ(DriverGripPoses::ShiftFingersLayered(&car, &shared, false), nullptr);
}

TEST(GripPoses, KeysAndSetsAreAddedInOrder) {
    DriverGripPoses car, shared;
    // The index is 2 because new poses already bring keys below 31.
    EXPECT_EQ(car.FindOrInsert(true, 0, 31, 2), 2);
    EXPECT_EQ(car.FindOrInsert(true, 0, 45, 2), 3);
    car.RemoveAt(true, 0, 0);
    // An index that does not exist is ignored. The removal before it moved the key at 45 from
    // index 3 to 2.
    car.RemoveAt(true, 0, 99);
    EXPECT_EQ(car.left[2].angle, 45);
    // Inserting a key does not make it authored.
    EXPECT_FALSE(car.HasAuthored(true, 0));

    shared.AddSet("Over");
    EXPECT_EQ(shared.AddSet("Under"), 2);
    car.AddSet("Old");
    // The car's "Old" gives way to the shared name at the same index, and the set it lacked is
    // added. Index 3 exists in neither and is called "Default".
    car.EnsureSets(shared);
    EXPECT_EQ(car.SetName(1) + car.SetName(2) + car.SetName(3), "OverUnderDefault");
}

}  // namespace
