// What becomes of a car whose driver knows only on and off.
#include <deque>

#include "loop_driver.h"

namespace {

// A person at the keyboard: decides 15 times a second, acts a moment later, and presses keys for as long as it takes.
class KeyDriver {
public:
    explicit KeyDriver(LoopDriver& plan) : plan(plan) { plan.foresight = 0.1f; }

    void Drive(Torvex_Inputs& keys) {
        Torvex_Inputs wish;
        plan.Drive(wish);
        if (frame++ % 4 == 0) decisions.push_back({wish.steerInput, wish.throttleInput, wish.brakeInput});
        if (decisions.size() <= 2) return;
        const auto [steer, throttle, brake] = decisions.front();
        decisions.pop_front();
        owed += steer;
        keys.steerInput = owed > 0.5f ? 1 : owed < -0.5f ? -1 : 0;
        owed = Clamp(owed - keys.steerInput, -1, 1);
        keys.throttleInput = throttle > 0.5f ? 1 : 0;
        keys.brakeInput = brake > 0.3f ? 1 : 0;
    }

private:
    struct Decision {
        float steer, throttle, brake;
    };
    LoopDriver& plan;
    std::deque<Decision> decisions;
    int frame = 0;
    float owed = 0;  // steering that was wished for and not given
};

struct KeyboardTest : DriveTest, testing::WithParamInterface<const char*> {};

TEST_P(KeyboardTest, ItStaysOnTheRoad) {
    DestroyNow(ground);
    scene = Scenes::LoadNow("TestTrack");
    for (const Ref<Torvex_CarController>& other : Scenes::FindAll<Torvex_CarController>()) DestroyNow(other->object);
    const Ref<TestRoad> road = Scenes::FindFirst<TestRoad>();
    Spawn(GetParam(), road->At(20) + Vector3::Up() * 0.05f);
    LoopDriver plan(*car, *road);
    KeyDriver keys(plan);
    float offLine = 0, sliding = 0;
    const double seconds = Until(
        [&] {
            keys.Drive(*driver);
            car->Inputs()->OverrideInputs(driver);
            offLine = std::max(offLine, std::abs(plan.offLine));
            if (car->speed > 20) sliding = std::max(sliding, Angle(car->Rigid()->Velocity(), car->transform->Forward()));
            return plan.driven >= road->Length();
        },
        150);
    EXPECT_LT(seconds, 120);
    EXPECT_LT(offLine, 3);
    EXPECT_LT(sliding, 15);
}
INSTANTIATE_TEST_SUITE_P(Cars, KeyboardTest, testing::Values("TrackCoupe", "TrackHatch"),
                         [](const auto& car) { return std::string(car.param); });

}  // namespace
