// The game's own figure, in a seat that is in no car.
#include <random>

#include "cars/catalogue/driver_characters.h"
#include "engine/animation/humanoid_rig.h"
#include "engine/render/mesh_filter.h"
#include "engine/time/clock.h"
#include "foundation/save/variables.h"
#include "models/driving_position.h"
#include "presentation/car_references.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/driver/rig/player_driver_ik.h"
#include "presentation/driver/steering_wheel.h"
#include "support/engine_test.h"

namespace {

// Fixture with the real driver figure and steering wheel on a seat under an otherwise bare car.
// Tests set the steering value or ask for a gear change, run frames, and then measure the hand
// bones against the wheel or the seat.
class DriverArmsTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        car = SceneObject::Make("Car");
        car->Add<CarReferenceHolderOnCarPrefab>();
        // Far from the origin, tilted and turned, so that a mix-up of world space with the seat's
        // or the wheel's own space shows in the measurements.
        car->transform->SetPose({9000, 40, 9000}, Quaternion::Euler(3, 130, 0));
        seat = SceneObject::Make("Seat", car->transform)->Add<DriverSeat>();
        seat->transform->SetLocalPosition({-0.33f, 0.4f, 0});
        wheel = Clone(Assets::Load<SceneObject>("Steering Wheel"), seat->transform)->transform;
        wheel->SetLocalPosition(DrivingPosition::SteeringWheel().position);
        const std::string address = Assets::Load<DriverCharacter_SO>("Driver Volt")->playerPrefabRef;
        driver = seat->Receive(Assets::Load<SceneObject>(address), {}, 0)->Get<PlayerDriverIK>();
        driver->SetSteerInput(steering);
        Bind();
    }
    void Bind() {
        // The left hand gets the mirror image of the right grip, so a test that changes grip and
        // binds again changes both hands.
        driver->Bind(wheel, grip.Mirrored(), grip, DrivingPosition::SteeringWheel().rotation, 0);
        RunFrames(3);
    }
    // In the wheel's space a hand that holds the rim keeps its place while the wheel turns; in the
    // seat's space it moves along.
    Pose Hand(bool isLeft, const Transform& in) const { return PoseIn(in, *driver->Arm(isLeft).Bone); }
    float OffRim(bool isLeft) const {
        const Vector3 held = Hand(isLeft, *wheel) * DrivingPosition::kHeldInHand;
        // Distance of the held point from the rim's centre line, a circle in the wheel's x-y
        // plane. A point 0.03 outside the radius and 0.04 above the plane is 0.05 off.
        return std::hypot(std::hypot(held.x, held.y) - DrivingPosition::kRimRadius, held.z);
    }
    double SecondsUntil(GearShiftPhase phase) {
        // Gives up after 5 s, so a phase that does not come fails the caller's check on the time
        // instead of hanging the test.
        const double began = Time::Now();
        while (driver->ShiftPhase() != phase && Time::Now() < began + 5) RunFrames();
        return Time::Now() - began;
    }

    Pose grip = DrivingPosition::RightGrip();
    Ref<SceneObject> car;
    Ref<DriverSeat> seat;
    Ref<Transform> wheel;
    Ref<PlayerDriverIK> driver;
    // From -1 to 1, which is 270° of wheel to either side.
    Ref<FloatVariable> steering = New<FloatVariable>();
};

TEST_F(DriverArmsTest, AtHomeTheHandsHaveTheSeatsGrips) {
    ASSERT_TRUE(driver->IsCalibrated());
    RunSeconds(0.5);
    EXPECT_LT(Distance(Hand(false, *wheel).position, grip.position), 2e-4);
    EXPECT_LT(Angle(Hand(true, *wheel).rotation, grip.Mirrored().rotation), 0.3);
    // Multiplying by {1, 1, 0} drops the depth, and the -1 mirrors the point to the other hand;
    // the angle between both, seen from the hub, is the gap.
    EXPECT_NEAR(driver->HandGap(), Angle(grip.position * Vector3{1, 1, 0}, grip.position * Vector3{-1, 1, 0}), 0.01);
}

TEST_F(DriverArmsTest, FromLockToLockAHandAlwaysHoldsTheRimAndNoneJumps) {
    float fastest = 0;
    bool haveCrossed = false;
    // The step from 1 to -1 is the longest way, 540° from lock to lock.
    for (const float input : {1.f, -1.f, 0.f}) {
        steering->Value = input;
        for (int frame = 0; frame < 180 && !HasFailure(); ++frame) {
            // Right hand first, then left, so the bool isLeft serves as the index below.
            const Vector3 before[] = {Hand(false, *seat->transform).position, Hand(true, *seat->transform).position};
            RunFrames();
            SCOPED_TRACE(driver->CurrentWheelAngle());
            EXPECT_GE(driver->HandsOnRim(), 1);
            for (const bool isLeft : {false, true}) {
                EXPECT_LT(Distance(Hand(isLeft, *seat->transform).position, before[isLeft]), 0.13);
                // Only a holding hand must be on the rim; one that is crossing over leaves it.
                if (driver->Arm(isLeft).Hand.Holding()) EXPECT_LT(OffRim(isLeft), 0.02) << isLeft;
            }
            fastest = std::max(fastest, std::abs(driver->WheelSpeed()));
            haveCrossed |= driver->HandsCrossed();
        }
        EXPECT_NEAR(driver->CurrentWheelAngle(), input * 270, 0.5);
        EXPECT_NEAR((wheel->LocalRotation() * Vector3::Up()).x, -input, 0.02);  // its top, after three quarters of a turn
    }
    // Exactly 720, so the wheel reaches its top speed and does not exceed it.
    EXPECT_EQ(fastest, 720);
    // Without a crossing the checks above would not have covered the hard part.
    EXPECT_TRUE(haveCrossed);
}

TEST_F(DriverArmsTest, NoMixOfSteeringAndShiftingLeavesTheWheelStuckOrUnheld) {
    seat->gearShift = DrivingPosition::WristOnLever();
    // A fixed seed, so a failing round comes back the same in the next run.
    std::mt19937 dice(7);
    for (int round = 0; round < 24 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // The rounds take turns at 20, 60 and 144 frames a second, as long and short steps may
        // reach the phases in a different order.
        Clocks::DriveByHand(1 / std::array{20.0, 60.0, 144.0}[round % 3]);
        for (int move = 0; move < 12; ++move) {
            // Steps of 0.1 from -1 to 1; every third time on average the next line lets go of the
            // steering instead.
            steering->Value = static_cast<float>(dice() % 21) / 10 - 1;
            if (dice() % 3 == 0) steering->Value = 0;
            if (dice() % 2 == 0) driver->RequestGearShift();
            // Each move lasts 0.05 to 0.5 s, often too short for a hand to finish what it began.
            for (const double until = Time::Now() + 0.05 * (1 + dice() % 10); Time::Now() < until;) {
                RunFrames();
                EXPECT_GE(driver->HandsOnRim(), 1);
            }
        }
        Clocks::DriveByHand(1 / 60.0);
        // With no new input for 3 s the wheel must arrive and a shift under way must end.
        RunSeconds(3);
        EXPECT_NEAR(driver->CurrentWheelAngle(), steering->Value * 270, 0.5);
        EXPECT_EQ(driver->ShiftPhase(), GearShiftPhase::Idle);
    }
    // Guards against a run in which hardly any shift took place.
    EXPECT_GT(driver->GearShiftCount, 5);
}

TEST_F(DriverArmsTest, WhileItIsPosedOnlyTheWheelIsItsOwn) {
    driver->SetSteerInput(nullptr);
    driver->AngleOverride = 30;
    RunSeconds(1);
    driver->SetPoseEditing(true);
    Transform& thumb = *driver->Get<HumanoidRig>()->Bone(HumanBone::LeftThumbProximal);
    const Quaternion posed = Quaternion::Euler(0, 70, 0);
    thumb.SetLocalRotation(posed);
    // Puts the wheel in a wrong position on purpose; the check below finds it back at 30° from its
    // rest, while the thumb keeps what the test gave it.
    wheel->SetLocalRotation({});
    RunFrames(3);
    EXPECT_LT(Angle(thumb.LocalRotation(), posed), 0.1);
    EXPECT_NEAR(Angle(wheel->LocalRotation(), DrivingPosition::SteeringWheel().rotation), 30, 0.2);

    driver->SetPoseEditing(false);
    driver->ClearAngleOverride();
    RunSeconds(1);
    // After editing, the thumb returns to the driver's own grip, in which entry 0 is the left
    // thumb's first joint.
    EXPECT_LT(Angle(thumb.LocalRotation(), driver->fingerGrip[0]), 0.1);
    EXPECT_NEAR(driver->CurrentWheelAngle(), 0, 0.1);
}

TEST_F(DriverArmsTest, AHandThatPullsDownTurnsHalfAsFarAsItGoes) {
    driver->handOver.rollLimit = 0;
    // 180° is no limit at all for a turn of 36°.
    driver->handOver.wristLimit = 180;
    driver->AngleOverride = 36;
    driver->TimelineInstant = true;
    RunFrames();
    // A hand that turned fully with the wheel would read 0 here, as the left one does. The right
    // one turns only half of the 36°, which leaves 18° between it and the wheel.
    EXPECT_NEAR(Angle(Hand(false, *wheel).rotation, grip.rotation), 18, 0.1);
    EXPECT_NEAR(Angle(Hand(true, *wheel).rotation, grip.Mirrored().rotation), 0, 0.2);
}

TEST_F(DriverArmsTest, AKeyedPoseIsTakenAsItIsWithItsFingers) {
    const Quaternion bent = Quaternion::Euler(80, 0, 0), straight;
    seat->gripPoses = New<DriverGripPoses>();
    seat->gripPoses->right = {{0, true, {0.02f, 0, -0.1f}, bent, List<Quaternion>(DriverFingers::PerHand, straight)}};
    // One finger left unset inside a keyed pose: it alone falls back to the driver's grip, where
    // entry 10 is the right thumb's first joint.
    seat->gripPoses->right[0].fingers[0] = DriverFingers::Unset;
    Bind();
    HumanoidRig& rig = *driver->Get<HumanoidRig>();
    // The keyed position is an offset from HomeTube, not a place in the wheel's space.
    EXPECT_LT(Distance(Hand(false, *wheel).position, driver->Arm(false).HomeTube + Vector3{0.02f, 0, -0.1f}), 2e-4);
    EXPECT_LT(Angle(Hand(false, *wheel).rotation, bent), 0.2);
    EXPECT_LT(Angle(rig.Bone(HumanBone::RightIndexProximal)->LocalRotation(), straight), 0.2);
    EXPECT_LT(Angle(rig.Bone(HumanBone::RightThumbProximal)->LocalRotation(), driver->fingerGrip[10]), 0.2);
}

TEST_F(DriverArmsTest, ArmsStretchForAFarWheelAsFarAsTheCarAllows) {
    // 14 cm further away, yet the hand must still meet its target to the millimetre.
    wheel->SetLocalPosition(wheel->LocalPosition() + Vector3{0, 0, 0.14f});
    Bind();
    RunFrames(10);
    EXPECT_LT(Distance(Hand(false, *driver->transform).position, driver->Arm(false).Target.position), 1e-3);
    seat->maxStretch = 0;
    driver->RefreshCarPoses();
    RunFrames();
    // Without stretch the hand ends more than 3 cm short, so it was the stretch that bridged the
    // distance before.
    EXPECT_GT(Distance(Hand(false, *driver->transform).position, driver->Arm(false).Target.position), 0.03);
}

TEST_F(DriverArmsTest, WithoutTheRigsPassesTheWheelGoesOnAndTheHandsCatchUp) {
    driver->RequestGearShift();
    RunFrames(5);
    // Switched off in the middle of a shift, so hands and lever are left half way while the
    // steering changes.
    driver->Get<HumanoidRig>()->SetEnabled(false);
    steering->Value = -0.65f;
    RunSeconds(2);
    driver->Get<HumanoidRig>()->SetEnabled(true);
    RunFrames();
    // -0.65 × 270 = -175.5. One frame after the rig is back the wheel is there, the shift is over
    // and both hands hold.
    EXPECT_NEAR(driver->CurrentWheelAngle(), -175.5, 0.1);
    EXPECT_EQ(driver->ShiftPhase(), GearShiftPhase::Idle);
    EXPECT_EQ(driver->HandsOnRim(), 2);
    EXPECT_LT(std::max(OffRim(true), OffRim(false)), 0.025);
}

TEST_F(DriverArmsTest, TheInnerHandGoesToTheLeverRestsThereAndComesBack) {
    seat->gearShift = DrivingPosition::WristOnLever();
    const float way = Distance(Hand(false, *seat->transform).position, seat->gearShift.position);
    driver->OnGearChanged(false, false);
    // The hand covers the way plus 8 cm at 1.4 m/s; a way of 0.62 m takes 0.5 s.
    EXPECT_NEAR(SecondsUntil(GearShiftPhase::Holding), (way + 0.08) / 1.4, 0.035);
    EXPECT_LT(Distance(Hand(false, *seat->transform).position, seat->gearShift.position), 1e-3);
    RunSeconds(0.15);
    driver->RequestGearShift();
    // A request while the hand rests on the lever starts the hold of 0.2 s afresh; without that
    // only 0.05 s would be left.
    EXPECT_NEAR(SecondsUntil(GearShiftPhase::Returning), 0.2, 0.02);
    RunFrames(3);
    driver->RequestGearShift();
    // Called back after three frames of returning, the hand is still close to the lever.
    EXPECT_LT(SecondsUntil(GearShiftPhase::Holding), 0.1);
    SecondsUntil(GearShiftPhase::Idle);
    // Three changes, but the hand set out only twice: the second one just lengthened the hold.
    EXPECT_EQ(driver->GearShiftCount, 2);
    EXPECT_EQ(driver->HandsOnRim(), 2);
    EXPECT_LT(OffRim(false), 1e-3);
}

TEST_F(DriverArmsTest, SteeringComesBeforeShifting) {
    driver->RequestGearShift();
    SecondsUntil(GearShiftPhase::Holding);
    // With 9 s to hold, only the steering can bring the hand back this early.
    driver->SteeringTimeline()->gearShift.holdTime = 9;
    driver->RequestGearShift();
    steering->Value = -0.4f;
    EXPECT_LT(SecondsUntil(GearShiftPhase::Returning), 0.4);
    // The wheel is bound for -0.4 × 270 = -108 but waits near -50 until the hand is on its way
    // back.
    EXPECT_NEAR(driver->CurrentWheelAngle(), -50, 1);
    RunSeconds(1);

    driver->RequestGearShift();  // the left hand waits beside the rim
    RunFrames();
    // The right hand is the only one on the rim and cannot leave. The request waits 0.4 s for a
    // chance, then is dropped and counted as skipped.
    EXPECT_NEAR(SecondsUntil(GearShiftPhase::Idle), 0.4, 0.035);
    EXPECT_EQ(std::pair(driver->GearShiftCount, driver->GearShiftSkipped), std::pair(1, 1));
}

TEST_F(DriverArmsTest, TheTriggerChoosesWhichChangesAreShown) {
    using enum DriverSteeringTimeline::GearShiftTrigger;
    for (const auto& [trigger, reverse, manual, shown] : {std::tuple(ManualAndReverse, false, false, false),
                                                          {ManualAndReverse, true, false, true},
                                                          {ManualAndReverse, false, true, true},
                                                          {Never, true, true, false}}) {
        driver->SteeringTimeline()->gearShift.trigger = trigger;
        driver->OnGearChanged(reverse, manual);
        RunFrames();
        EXPECT_EQ(driver->ShiftPhase() == GearShiftPhase::Going, shown);
        // Ends the shift at once, so the next case does not find the phase still at Going.
        driver->CancelGearShift();
    }
}

TEST_F(DriverArmsTest, WithoutALeverOneIsGuessedInTheCarsMiddleOnEitherSide) {
    // The guess tells the palm's side by where the rim lies beside the forearm: it needs a grip with a straight wrist.
    grip.rotation = Quaternion::Euler(0, 0, -90) * Quaternion::Euler(20, -25, 0);
    // Solved backwards: the hand is placed so that the point it holds falls on the rim at its far
    // right.
    grip.position = Vector3{DrivingPosition::kRimRadius, 0, 0} - grip.rotation * DrivingPosition::kHeldInHand;
    for (const float side : {-1.f, 1.f}) {
        seat->transform->SetLocalPosition({side * 0.33f, 0.4f, 0});
        Bind();
        // From the driver's lever pose in the seat to the same pose in the car, where the expected
        // place is the same for both seats except for the sign of x.
        const Pose lever = PoseIn(*car->transform, *seat->transform) * driver->CurrentGearShiftPose();
        EXPECT_EQ(driver->ShiftsWithLeftHand(), side > 0);
        // 2 cm from the car's middle towards the driver, at a height of 0.745 and 0.375 forward.
        EXPECT_LT(Distance(lever.position, {side * 0.02f, 0.85f - 0.105f, 0.52f - 0.145f}), 2e-3);
        EXPECT_GT((lever.rotation * Vector3::Up()).y, 0.5);  // the back of the hand
    }
    driver->GearShiftPoseOverride = Pose{{1, 2, 3}};
    EXPECT_EQ(driver->CurrentGearShiftPose(), driver->GearShiftPoseOverride);
}

TEST_F(DriverArmsTest, TheRimIsMeasuredByTheFinestMesh) {
    Transform& coarse = *wheel->Find("Wheel LOD1");
    // Twice the size makes it plain which mesh was measured: 0.19 comes from LOD0, 0.38 from LOD1.
    coarse.SetLocalScale({2, 2, 2});
    EXPECT_NEAR(SteeringWheelRim::TryGet(*wheel)->radius, 0.19, 1e-3);
    wheel->Find("Wheel LOD0")->object->name = "Plain";
    EXPECT_NEAR(SteeringWheelRim::TryGet(*wheel)->radius, 0.38, 1e-3);
    // At a tenth of the size the radius would be 0.038, which is not accepted as a steering
    // wheel's.
    wheel->SetLocalScale({0.1f, 0.1f, 0.1f});
    EXPECT_FALSE(SteeringWheelRim::TryGet(*wheel));
}

// A shader makes 'not a number' of any other, which leaves a hole in the picture.
TEST_F(DriverArmsTest, AllNormalsOfTheFigureHaveADirection) {
    for (const Ref<MeshFilter>& part : seat->GetAllInChildren<MeshFilter>(true))
        EXPECT_EQ(std::ranges::count(part->SharedMesh()->Normals(), Vector3()), 0) << part->object->name;
}

TEST(DriverArms, SegmentsAreAsFarApartAsTheirNearestPoints) {
    EXPECT_FLOAT_EQ(PlayerDriverIK::SegmentDistance({-1, 0, 0}, {1, 0, 0}, {0, 2, -1}, {0, 2, 1}), 2);
    // The nearest points are the ends {1, 0, 0} and {4, 4, 0}, 3 and 4 apart, which makes 5. In
    // the case before they lie inside both segments.
    EXPECT_FLOAT_EQ(PlayerDriverIK::SegmentDistance({0, 0, 0}, {1, 0, 0}, {4, 4, 0}, {6, 4, 0}), 5);
}

}  // namespace
