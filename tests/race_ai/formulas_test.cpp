#include "career/opponents/rival_common_settings.h"
#include "career/opponents/rival_difficulty.h"
#include "race_ai/driving/race_start.h"
#include "race_ai/driving/speed_limits.h"
#include "race_ai/driving/steering.h"
#include "race_ai/planning/race_plan.h"
#include "race_ai/police/police_guards.h"
#include "support/engine_test.h"

namespace {

using namespace RaceAI;

struct Worked {
    const char* what;
    float is, shouldBe;
};
void ExpectAll(std::initializer_list<Worked> cases) {
    for (const Worked& one : cases) EXPECT_NEAR(one.is, one.shouldBe, 0.01f + std::abs(one.shouldBe) * 1e-3f) << one.what;
}

TEST(DriverFormulas, ARivalHoldsItsLeadAtTheStart) {
    ExpectAll({{"at its place", StartPhaseCapKmh(120, -10, 10, false), 120},
               {"too far ahead", StartPhaseCapKmh(120, -30, 10, false), 62.4f},
               {"ahead of a player who stands", StartPhaseCapKmh(0, -30, 10, false), 0},
               {"far behind", StartPhaseCapKmh(120, 40, 10, false), 180},
               {"too far ahead after the start", StartPhaseCapKmh(120, -30, 10, true), 105}});
}

TEST(DriverFormulas, TheSpeedBehindALeader) {
    auto at = [](float gap) { return FollowingLimitKmh(gap, {1.25f, 3.5f, 12, 30}, 200, 100, 2, 80); };
    ExpectAll({{"where following begins", at(30), 200},
               {"halfway", at(21), 150},
               {"at the following distance", at(12), 100},
               {"too close", at(3.5f), 98},
               {"on its bumper", at(1.25f), 80},
               {"stopping within 25 m", StoppingLimitKmh(25, 100, 8), 172},
               {"a bend of 70 m", CorneringSpeed(0.5f, 35, 49.05f) * kKmhPerMps, 210.95f}});
    EXPECT_EQ(at(30.1f), kNoLimit);
}

TEST(DriverFormulas, ARivalKeepsTheRaceClose) {
    const RivalDifficultyTable table;
    auto desired = [](float playerLead, const RivalDifficultyRow& row) { return RivalDesiredKmh(170, playerLead, row, {}, {}); };
    ExpectAll({{"level", desired(0, table.easy), 170},
               {"far behind", desired(42, table.normal), (170 + 28) * 1.12f},
               {"150 m ahead", desired(-150, table.easy), 145},
               {"400 m ahead", desired(-400, table.easy), 100},
               {"a hard one does not wait", desired(-400, table.hard), 170}});
}

TEST(DriverFormulas, Steering) {
    ExpectAll({{"through a dead zone and a curve", UndoSteerProcessing(-0.2f, 0.1f, 0.5f), -0.46f},
               {"more than the curve leaves", UndoSteerProcessing(0.6f, 0.1f, 0.5f), 1},
               {"a quarter circle of 10 m", PursuitAngleDeg({10, 0, 10}, 2.6f), 14.574f},
               {"righting", RightingAcceleration(10, 0), -1.676f},
               {"a lean", RightingAcceleration(3, 0), 0},
               {"beyond help", RightingAcceleration(61, 1), 0},
               {"a slide", StraighteningAcceleration(7, 0), 0.733f}});
}

TEST(PlannerMath, AMoveSidewaysEndsAtRest) {
    const LateralModel model{5, 5, 4, true};
    ExpectAll({{"its time", model.MoveTime(3.5f, 0), 1.675f},
               {"speeding up", model.Profile(0.8f, 3.5f, 0).distance, 1.6f},
               {"cruising", model.Profile(0.85f, 3.5f, 0).speed, 4},
               {"slowing", model.Profile(1.275f, 3.5f, 0).distance, 3.1f},
               {"its end", model.Profile(2, 3.5f, 0).distance, 3.5f},
               {"begun too fast", LateralModel{5, 8, 4, true}.MoveTime(2, 6), 0.667f},
               {"without the profile", LateralModel{5, 5, 6}.MoveTime(3, 0), 0.5f}});
}

TEST(PlannerMath, OthersArePredicted) {
    const ForwardMotion braking{30, 20, 4, 10};
    const LateralMotion returning{LateralMotion::Kind::Settles, 2, 1, -2, 2}, sliding{LateralMotion::Kind::Slides, 0, 1, 4, 4};
    const HorizonDiscount discount{1.5f, 3, 0.5f};
    ExpectAll({{"while it brakes", braking.PositionAt(1), 48},
               {"at its floor", braking.PositionAt(3.5f), 77.5f},
               {"the speed to stay behind it", braking.StopCap(20, 8, 10), 28.94f},
               {"how far it may have returned", returning.Between(0, 1).min, 2 * std::exp(-1.5f) - 1.4f},
               {"where it may still be", returning.Between(0, 1).max, 3.4f},
               {"the end of a slide", sliding.LateralAt(5, 1), 2},
               {"late progress", discount.Weight(2.25f), 0.75f},
               {"over a time", discount.Integral(1, 3), 1.625f}});
}

TEST(PlannerMath, AMeasuredAccelerationOnlyEverLowersThePlanned) {
    AccelerationEstimate estimate{4.5f};
    for (float sample : {6.f, 20.f, -1.f, std::nanf("")}) estimate.Add(sample);
    EXPECT_EQ(estimate.samples, 1);
    ExpectAll({{"blended", estimate.value, 4.545f},
               {"higher", AccelerationEstimate{5.2f, 40}.ToPlanWith(4.5f), 4.5f},
               {"lower", AccelerationEstimate{3.8f, 40}.ToPlanWith(4.5f), 3.8f},
               {"too few samples", AccelerationEstimate{3.8f, 24}.ToPlanWith(4.5f), 4.5f}});
}

TEST(RacePlan, IsSampledAlongItsSegments) {
    using Kind = RacePlan::Segment::Kind;
    RacePlan plan;
    plan.stepTime = 0.25f;
    plan.model = {5, 8, 4};
    plan.segments = {{Kind::Stop, 0, 0, -0.5625f, -3}, {Kind::Drift, 1, -0.5625f, 0.2375f, 0, 0.1f}};
    plan.Shift(1);
    ExpectAll({{"before its time", plan.LateralAt(-1).lateral, 1},
               {"stopping", plan.LateralAt(0.25f).speed, -1},
               {"stopped", plan.LateralAt(0.5f).lateral, 0.4375f},
               {"a correction takes a step at least", plan.LateralAt(1.1f).speed, 3.2f},
               {"the end", plan.LateralAt(9).lateral, 1.2375f}});
}

}  // namespace
