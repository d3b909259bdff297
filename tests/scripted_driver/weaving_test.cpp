#include "scripted_driver/weaving.h"

#include <gtest/gtest.h>

namespace {

OtherCar CarAt(float ahead, float lateral, float speed = 25) { return {ahead, lateral, 2.2f, 0.9f, speed}; }

TEST(Weaving, TakesTheOpenLaneAndBrakesOnlyWithoutOne) {
    constexpr float lanes[] = {0, 3.5f, 7};
    const struct {
        const char* what;
        std::vector<OtherCar> others;
        float lateral;
        bool brakes;
    } cases[] = {
        {"an empty road", {}, 3.5f, false},
        {"one ahead, one ahead on the left", {CarAt(60, 3.5f), CarAt(70, 0)}, 7, false},
        {"one ahead, one alongside on the right", {CarAt(60, 3.5f), CarAt(0, 7, 60)}, 0, false},
        {"a faster one behind", {CarAt(-15, 3.5f, 70)}, 3.5f, false},
        {"a wall of three", {CarAt(70, 0), CarAt(70, 3.5f), CarAt(70, 7)}, 3.5f, true},
    };
    for (const auto& one : cases) {
        const WeavingPlan plan = PlanWeaving({.lateral = 3.5f, .speed = 60, .aim = 3.5f}, lanes, one.others);
        EXPECT_EQ(plan.lateral, one.lateral) << one.what;
        EXPECT_EQ(plan.pedal == Pedal::Brake, one.brakes) << one.what;
    }
}

}  // namespace
