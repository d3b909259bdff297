// Every road can be driven flat out by somebody who only sees where he is going, and needs a moment to act.
#include "engine/input/device.h"
#include "engine/physics/physics.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/track/car_check_point_controller.h"
#include "support/race_test.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

struct Hands {
    const char* race;
    const char* car;
    bool keys;  // otherwise a pad
};

// A simulated driver. In each frame Wish looks at a point ahead on the lane, the answer waits in a
// queue for the reaction time, and then Tap or Push turns it into input.
struct ByHandTest : RaceTest, testing::WithParamInterface<Hands> {
    // At 60 frames a second this is 0.15 s, and a tap cycle below is 0.4 s.
    static constexpr size_t kReactionFrames = 9;
    static constexpr int kTapFrames = 24;  // from one tap to the next

    // Lets go of keys, stick and throttle while the race still stands, because the devices keep
    // their state from one test to the next.
    void TearDown() override {
        Tap(0, 0);
        Push(0);
        InputDevices::Move("<Keyboard>/w", 0.f);
        RaceTest::TearDown();
    }
    static int Passed() { return Player()->GetInChildren<CarCheckPointController>()->ActiveCheckPointIndex(); }
    // The point on the line between checkpoints that lies so many metres ahead of the car,
    // measured from the checkpoint it passed last.
    static Vector3 OnLane(float metresAhead) {
        int index = Passed();
        float along = CheckPoint(index)->ToLocal(Player()->Position()).z + metresAhead;
        // Moves on one stretch at a time: 70 m ahead over stretches of 40 and 50 ends 30 m into
        // the second. It reads the checkpoint after the current one, so it must not be used close
        // to the last.
        while (along > Distance(CheckPoint(index)->Position(), CheckPoint(index + 1)->Position())) {
            along -= Distance(CheckPoint(index)->Position(), CheckPoint(index + 1)->Position());
            ++index;
        }
        return CheckPoint(index)->Position() +
               (CheckPoint(index + 1)->Position() - CheckPoint(index)->Position()).Normalized() * along;
    }
    static float Wish() {
        // He looks 0.8 s ahead, so the distance grows with speed: 40 m at 180 km/h.
        const Vector3 target = Player()->ToLocal(OnLane(PlayerVariables().speed->Value / 3.6f * 0.8f));
        // The wish is full from 10 degrees off; 5 degrees give half of it.
        return Clamp(std::atan2(target.x, target.z) * kToDegrees / 10, -1, 1);
    }
    // Even a faint wish moves the stick by more than 0.12, so it is not lost near the centre. A
    // wish of 0.5 becomes 0.545 and a full one 0.97.
    static void Push(float wish) { InputDevices::Move("<Gamepad>/leftStick/x", wish * 0.85f + Sign(wish) * 0.12f); }
    // The more he wants, the longer he holds the key in each of his taps. If he held it half as long again, he would swing about.
    static void Tap(float wish, int frame) {
        // A full wish holds the key for 22 of the 24 frames and half a wish for 10. Below a
        // twelfth the key is not pressed at all, which keeps him calm near the middle of the lane.
        const bool down = static_cast<float>(frame % kTapFrames) < std::abs(wish) * kTapFrames - 2;
        // Both keys are set in each frame, so a change of sides also lets go of the other key.
        InputDevices::Move("<Keyboard>/a", down && wish < 0 ? 1.f : 0.f);
        InputDevices::Move("<Keyboard>/d", down && wish > 0 ? 1.f : 0.f);
    }
};

TEST_P(ByHandTest, TheCarKeepsToItsLane) {
    Start(GetParam().race, {.car = GetParam().car, .traffic = false});
    InputDevices::Move("<Keyboard>/w", 1.f);
    // Stops well before the end, because OnLane needs checkpoints ahead of the car.
    const int last = Player()->GetInChildren<CarCheckPointController>()->TotalCheckpointCount() - 7;
    // Starts with nine zeros. One wish goes in at the back and one comes out at the front in each
    // frame, so he acts on what he saw nine frames ago.
    std::deque<float> seen(kReactionFrames);
    float widest = 0;
    const auto drive = [&, frame = 0]() mutable {
        seen.push_back(Wish());
        if (GetParam().keys) Tap(seen.front(), frame++);
        else Push(seen.front());
        seen.pop_front();
        // With no distance ahead, OnLane gives the place beside the car, and the local x is how
        // far it has strayed.
        widest = std::max(widest, std::abs(Player()->ToLocal(OnLane(0)).x));
        return Passed() >= last || Registry().IsPlayerRaceOver();
    };
    // Running out of time ends the test here, as the width would then cover only part of the road.
    ASSERT_TRUE(RunUntil(drive, 200));
    EXPECT_LT(widest, 1.75f) << "half a lane";
}

TEST_F(RaceTest, WithTheLaneAssistOneTapTakesTheCarOneLaneOver) {
    // The shortest tap must be undone by the assist, back to the same lane, while the longer ones
    // must carry over by exactly one.
    for (auto [kmh, tap, lanes] : {std::tuple(250.f, 0.1, 0), {250.f, 0.3, 1}, {130.f, 0.35, 1}}) {
        Start("ch1_free/1", {.car = "tessen", .traffic = false});
        Place(Player(), Player()->Position(), Player()->Rotation(), kmh);
        // Taken before the key goes down. In this frame x is metres to the right of the starting
        // line, whichever way the road points.
        const Matrix lane = Player()->World().Inverse();
        InputDevices::Move("<Keyboard>/d", 1.f);
        RunSeconds(tap);
        InputDevices::Move("<Keyboard>/d", 0.f);
        RunSeconds(2.2);
        EXPECT_NEAR(lane.Point(Player()->Position()).x, 3.5f * static_cast<float>(lanes), 0.6f)
            << kmh << " km/h, " << tap << " s";
    }
}

TEST_F(RaceTest, ShortTapsPlaceTheCarInItsLaneAndTheAssistBringsItBackWithoutASwing) {
    for (auto [control, push, seconds, aside] : {std::tuple("<Keyboard>/d", 1.f, 0.1, 0.28f),
                                                 {"<Keyboard>/d", 1.f, 0.2, 1.1f},
                                                 {"<Gamepad>/leftStick/x", 0.5f, 0.7, 3.f}}) {
        Start("ch1_free/1", {.car = "orrery", .traffic = false});
        Place(Player(), Player()->Position(), Player()->Rotation(), 300);
        const Matrix lane = Player()->World().Inverse();
        const RigidBody& body = *Player()->Get<RigidBody>();
        // The furthest to the right, the strongest turn to the right and to the left, and the
        // furthest to the left once the car should be calm. As settled starts at 0, it goes
        // negative only if the car swings past its line.
        float widest = 0, there = 0, back = 0, settled = 0;
        InputDevices::Move(control, push);
        for (const double began = Time::Now(); Time::Now() < began + 4; RunFrames()) {
            // The release happens inside the loop, so that the measuring runs on without a gap
            // from push to return.
            if (Time::Now() >= began + seconds) InputDevices::Move(control, 0.f);
            const float x = lane.Point(Player()->Position()).x;
            widest = std::max(widest, x);
            if (Time::Now() > began + 1.5) settled = std::min(settled, x);
            there = std::max(there, body.AngularVelocity().y), back = std::max(back, -body.AngularVelocity().y);
        }
        EXPECT_GT(widest, aside) << control << seconds;
        EXPECT_GT(settled, -0.25f) << control << seconds;
        // Asked only of the half-pushed stick; the keys push fully and are left out.
        if (push < 1) EXPECT_LT(back, there * 1.1f) << "let go, it turns back harder than it was steered";
    }
}

// One car drives the same road by keys and by pad, so a failure in just one of them points to the
// input.
INSTANTIATE_TEST_SUITE_P(, ByHandTest,
                         testing::Values(Hands{"ch1_trials/1", "wick", true}, Hands{"ch2_trials/1", "brina", true},
                                         Hands{"ch3_trials/1", "tessen", true}, Hands{"ch4_trials/1", "faldra", true},
                                         Hands{"ch3_trials/1", "tessen", false}, Hands{"ch5_trials/1", "umbrel", false}));

}  // namespace
