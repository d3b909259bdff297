// What becomes of a car whose driver knows only on and off.
#include <deque>

#include "loop_driver.h"

namespace {

// A person at the keyboard: decides 15 times a second, acts a moment later, and presses keys for as long as it takes.
class KeyDriver {
public:
    void Drive(LoopDriver& plan, Torvex_Inputs& keys) {
        plan.foresight = 0.1f;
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
    std::deque<Decision> decisions;
    int frame = 0;
    float owed = 0;  // steering that was wished for and not given
};

struct KeyboardTest : LoopTest, testing::WithParamInterface<const char*> {};

TEST_P(KeyboardTest, ItStaysOnTheRoad) {
    KeyDriver keys;
    DriveRound(GetParam(), [&](LoopDriver& plan, Torvex_Inputs& inputs) { keys.Drive(plan, inputs); });
}
INSTANTIATE_TEST_SUITE_P(Cars, KeyboardTest, testing::Values("TrackCoupe", "TrackHatch"),
                         [](const auto& car) { return std::string(car.param); });

}  // namespace
