#include "race_ai/planning/plan_search.h"

#include "support/engine_test.h"

namespace {

using namespace RaceAI;

// At 50 m/s in the middle one of three lanes.
class PlanSearchTest : public testing::Test {
protected:
    PlanSearchTest() {
        now.speed = now.topSpeed = 50;
        now.discount = {1.5f, 3, 0.5f};
        now.model = {15, 8, 6};
        now.keepBonus = 3;
    }
    void Car(float lateral, float distance, float speed = 25) {
        GapObstacle& car = cars.emplace_back();
        car.band = Band::Around(lateral, 0.9f);
        car.distance = distance;
        car.reach = 4.5f;
        car.speed = speed;
    }
    bool Find() {
        search.Prepare(now, lanes, cars);
        return search.Find(plan);
    }

    RivalTuning tuning;
    PlanSearch search{tuning};
    PlanSituation now;
    std::vector<float> lanes{0, -3.5f, 3.5f};
    std::vector<GapObstacle> cars;
    RacePlan plan;
};

TEST_F(PlanSearchTest, OnAnEmptyRoadItStays) {
    ASSERT_TRUE(Find());
    EXPECT_THAT(plan.path, testing::Each(0));
    EXPECT_THAT(plan.speeds, testing::Each(50));
}

TEST_F(PlanSearchTest, ItPassesOnTheFreeSideWithoutLosingSpeed) {
    Car(0, 70);
    Car(-3.5f, 60);
    ASSERT_TRUE(Find());
    EXPECT_EQ(plan.path.back(), 3.5f);
    EXPECT_GT(plan.speeds.back(), 49);

    now.escapeLateral = plan.escapeLateral;
    for (GapObstacle& car : cars) car.distance -= 20;
    ASSERT_TRUE(Find());
    EXPECT_EQ(plan.target, 3.5f) << "the move is put off only while that costs no speed";
}

TEST_F(PlanSearchTest, ItWaitsForACarAlongsideBeforeItPullsOut) {
    lanes = {0, 3.5f};
    Car(0, 75);
    Car(3.5f, 4, 35);
    ASSERT_TRUE(Find());
    EXPECT_EQ(plan.target, 0);
    EXPECT_EQ(plan.escapeLateral, 3.5f);
    EXPECT_GT(plan.escapeStart, 0);
}

TEST_F(PlanSearchTest, ItNeitherMovesIntoThePlayersSideNorInFrontOfHim) {
    lanes = {0, 3.5f};
    Car(0, 45);
    ASSERT_TRUE(Find());
    EXPECT_EQ(plan.target, 3.5f);
    for (const float distance : {-1.f, -4.f, -12.f}) {
        cars.resize(1);
        Car(3.5f, distance, 58);
        cars.back().isPlayer = true;
        ASSERT_TRUE(Find());
        EXPECT_TRUE(plan.target == 0 || plan.escapeStart > 0.4f) << distance;
    }
    cars.back().band = Band::Around(0, 0.9f);  // right behind it he does not keep it from pulling out
    ASSERT_TRUE(Find());
    EXPECT_EQ(plan.target, 3.5f);
}

TEST_F(PlanSearchTest, BeforeAWallItBrakesUnlessItMayTakeALine) {
    for (float lane : lanes) Car(lane, 60);
    ASSERT_TRUE(Find());
    EXPECT_LT(plan.speeds.back(), 35);

    now.lineAllowance = 0.2f;
    ASSERT_TRUE(Find());
    EXPECT_EQ(std::abs(plan.path.back()), 1.75f);
    EXPECT_GT(plan.speeds.back(), 49);
    now.lineCost = 120;
    ASSERT_TRUE(Find());
    EXPECT_EQ(plan.path.back(), 0);
}

TEST_F(PlanSearchTest, ALateCollisionCostsAndAnEarlyOneLeavesNoPlan) {
    for (float lane : lanes) Car(lane, 90, 0);
    EXPECT_FALSE(Find());
    now.hardCollisionTime = 1.5f;
    ASSERT_TRUE(Find());
    EXPECT_EQ(plan.speeds.back(), 0);
}

TEST_F(PlanSearchTest, AnOldPlanHoldsUntilSomethingComesIntoItsNextSecond) {
    ASSERT_TRUE(Find());
    Car(0, 70, 0);
    search.Prepare(now, lanes, cars);
    EXPECT_TRUE(search.IsStillClear(plan, 0.2f));
    Car(0, 40, 0);
    search.Prepare(now, lanes, cars);
    EXPECT_FALSE(search.IsStillClear(plan, 0.2f));
}

TEST_F(PlanSearchTest, InclinationsDecideOnAnEmptyRoad) {
    now.avoidedLateral = 0;
    now.avoidPenalty = 12;
    ASSERT_TRUE(Find());
    EXPECT_NE(plan.target, 0);
    now.goalLateral = 3;
    now.goalBonus = 25;
    ASSERT_TRUE(Find());
    EXPECT_EQ(plan.target, 3.5f);
}

TEST_F(PlanSearchTest, ItsGridHasLimits) {
    lanes = {0, 1.2f, 3.5f};
    now.lineAllowance = 0.1f;
    for (const auto& [horizon, steps] : {std::pair(4.f, 16), {10.f, 32}, {0.5f, 2}, {0.625f, 2}}) {
        now.horizon = horizon;
        ASSERT_TRUE(Find());
        EXPECT_EQ(plan.Steps(), steps);
    }
    ASSERT_EQ(search.Lanes().size(), 3u);
    EXPECT_EQ(search.Lanes()[1].lateral, 1.75f);
}

}  // namespace
