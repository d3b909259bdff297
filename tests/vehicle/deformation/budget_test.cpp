#include "engine/render/camera.h"
#include "vehicle/damageable_car.h"

namespace {

using Budget = Torvex_DeformationBudget;
using enum Torvex_DeformationTier;

TEST(Allocation, TheBestRankedAreServedFirstAndTiersRiseSlowly) {
    using Candidate = Torvex_DeformationCandidate;
    const auto car = [](float score, int particles, Budget::Tier tier = Full, float seconds = 1) {
        return Candidate{.score = score, .awakeParticles = particles, .currentTier = tier, .secondsAtCurrentTier = seconds};
    };
    const auto player = [](int particles, Budget::Tier tier) { return Candidate{0, particles, tier, true}; };
    struct Case {
        const char* what;
        std::vector<Candidate> candidates;
        std::vector<Budget::Tier> tiers;
    };
    const Case cases[] = {
        {"by score", {car(1, 20000), car(3, 20000), car(2, 20000)}, {Legacy, Full, Softened}},
        {"equals by their order", {car(1, 20000), car(1, 20000), car(1, 20000)}, {Full, Softened, Legacy}},
        {"the player first", {car(9, 20000), player(50000, Legacy)}, {Legacy, Full}},
        {"the player wakes by steps", {player(0, Dormant)}, {Legacy}},
        {"one step up", {car(1, 1000, Legacy)}, {Softened}},
        {"not too soon", {car(1, 1000, Softened, 0.49f)}, {Softened}},
        {"not into the last quarter", {car(1, 25000, Softened)}, {Softened}},
        {"at rest", {car(1, 0, Softened), car(1, 0, Dormant), car(1, 0, Legacy, 0.1f)}, {Full, Dormant, Legacy}},
        {"one at rest at a time", {car(1, 0, Legacy), car(2, 0, Legacy), car(2, 0, Legacy)}, {Legacy, Softened, Legacy}},
        {"and only with room to spare", {car(1, 0, Legacy), car(1, 25000)}, {Legacy, Full}},
    };
    for (const Case& one : cases) {
        std::vector<Budget::Tier> tiers(one.candidates.size());
        Budget::Allocate(one.candidates, 10, 1.2f, 0.00027f, tiers);
        EXPECT_EQ(tiers, one.tiers) << one.what;
    }
    EXPECT_NEAR(Budget::CandidateCostMs(20000, Softened, 1.2f, 0.00027f), 2.43f, 0.005f);
}

class BudgetTest : public DamageableCarTest {
protected:
    // The first is the player's. Each stands further from the camera, which looks at them all.
    void SpawnCars(int count) {
        const Ref<SceneObject> eye = SceneObject::Make("Camera");
        eye->tag = "MainCamera";
        eye->transform->SetPosition({0, 0, -10});
        camera = eye->Add<Camera>();
        damage->softBodyDeformation = true;
        for (int i = 0; i < count; ++i) {
            cars.push_back(Clone(car, nullptr));
            cars[i]->neverAutoRegister = i > 0;
            cars[i]->transform->SetPosition({0, 0, 20.f * static_cast<float>(i)});
            cars[i]->object->SetActive(true);
        }
        RunSeconds(0.3);
    }
    Torvex_DeformationSolver& Solver(int index) { return *cars[index]->DeformationSolver(); }

    Ref<Camera> camera;
    List<Ref<Torvex_CarController>> cars;
};

TEST_F(BudgetTest, ItLearnsWhatSolvingCostsFromSoundSamples) {
    const auto submit = [](int samples, const std::function<void(int)>& one) {
        for (int i = 0; i < samples; ++i) one(1000 + 500 * (i % 5));
    };
    submit(20, [](int particles) { Budget::SubmitSolveSample(1, particles / 10, Full); });
    submit(20, [](int particles) { Budget::SubmitSolveSample(1, particles, Softened); });
    submit(20, [](int particles) { Budget::SubmitSolveSample(25, particles, Full); });
    const auto sound = [](int particles) {
        Budget::SubmitSolveSample(0.5f + 0.001f * static_cast<float>(particles), particles, Full);
    };
    submit(8, sound);
    EXPECT_EQ(Budget::FixedOverheadMs(), 1.2f) << "they have decayed to fewer than eight";
    submit(1, sound);
    EXPECT_NEAR(Budget::FixedOverheadMs(), 0.5f, 1e-4f);
    EXPECT_NEAR(Budget::MarginalCostPerParticleMs(), 0.001f, 1e-7f);

    Budget::ResetStatics();
    submit(50, [](int) { Budget::SubmitSolveSample(3, 2000, Full); });
    EXPECT_EQ(Budget::MarginalCostPerParticleMs(), 0.00027f) << "one point makes no line";
    EXPECT_EQ(Budget::LastMeasuredSolveMs(), 3);
}

TEST_F(BudgetTest, OverridesHoldUntilTheyAreTakenBack) {
    Budget::SetBudgetOverride(0);
    Budget::SetMemoryCapOverride(0.5f);
    Budget::SetEnabledOverride(false);
    EXPECT_EQ(Budget::EffectiveBudgetMs(), 0);
    EXPECT_EQ(Budget::MemoryCapBytes(), 524288);
    EXPECT_EQ(Budget::GetTierReason(nullptr), "budget disabled");
    Budget::SetBudgetOverride(-5);
    Budget::SetMemoryCapOverride(-1);
    Budget::SetEnabledOverride({});
    EXPECT_EQ(Budget::EffectiveBudgetMs(), 10);
    EXPECT_EQ(Budget::MemoryCapBytes(), 96 << 20);
    EXPECT_EQ(Budget::GetTierReason(nullptr), "not registered");
}

TEST_F(BudgetTest, AllCarsShareTheIslandsThatAStepMayFinish) {
    for (const int granted : {2, 1, 1, 0}) EXPECT_EQ(Budget::TryClaimBuildSlots(granted == 1 ? 1 : 2), granted);
    RunFrames();
    EXPECT_EQ(Budget::TryClaimBuildSlots(9), 4);
    settings->deformationBuildBudget = 0;
    EXPECT_EQ(Budget::TryClaimBuildSlots(9), 9);
}

TEST_F(BudgetTest, InAPileUpFarCarsDentTheCheapWayAndComeBackLater) {
    SpawnCars(4);
    Budget::SetBudgetOverride(3);  // two at Full, one Softened
    for (const Ref<Torvex_CarController>& one : cars) Hit(*one, 4);
    RunFrames(3);
    EXPECT_EQ(Solver(0).TierReason(), "player vehicle — never degraded");
    EXPECT_EQ(Solver(3).TierReason(), "rank 3 of 3, on screen");
    for (const auto [index, tier] : {std::pair{0, Full}, {1, Full}, {2, Softened}, {3, Legacy}})
        EXPECT_EQ(Solver(index).CurrentTier(), tier);
    EXPECT_EQ(Budget::TierCount(Full), 2);
    EXPECT_EQ(Budget::AwakeParticleCount(), 3 * 81);
    EXPECT_FALSE(Solver(2).IsNormalRecalcDue(0) || Solver(2).IsNormalRecalcDue(1) || Solver(2).IsNormalRecalcDue(2));
    EXPECT_EQ(Solver(3).SolveStepCount(), 0);

    Hit(*cars[3], 4);
    RunFrames();
    EXPECT_NEAR(Depth(cars[3]->Damage()->meshFilters[0]), 0.4f, 1e-4f);
    RunSeconds(4);
    EXPECT_EQ(Budget::TierCount(Full), 4);
    EXPECT_NEAR(Solver(3).GetIsland(0)->MaxDisplacementFromAuthored(), 0.4f, 1e-4f);
}

TEST_F(BudgetTest, ThePlayerAndARepairAreServedAlsoWhenNothingIsLeft) {
    SpawnCars(2);
    Hit(*cars[1], 4);
    RunSeconds(0.2);
    cars[1]->Damage()->repairNow = true;
    RunFrames();
    Budget::SetBudgetOverride(0.1f);
    Hit(*cars[0], 4);
    RunFrames(3);
    EXPECT_EQ(Solver(0).CurrentTier(), Full);
    EXPECT_EQ(Solver(1).CurrentTier(), Softened);
    EXPECT_EQ(Solver(1).TierReason(), "repair in flight — floored at softened");
    EXPECT_TRUE(Budget::ExemptCostExceedsBudget() && Budget::OverBudgetWithNothingToDemote());
    RunSeconds(6.1);
    EXPECT_TRUE(cars[1]->Damage()->repaired);
}

TEST_F(BudgetTest, UnseenCarsThatIdleGiveTheirMemoryBackAndGetItAgain) {
    SpawnCars(3);
    const int64_t each = Solver(0).EstimatedIslandBytes();
    EXPECT_EQ(Budget::TotalIslandBytes(), 3 * each);
    cars[2]->transform->SetPosition({0, 0, -100});
    Budget::SetBudgetOverride(0.1f);
    Budget::SetMemoryCapOverride(0.001f);
    const auto keepThePlayerBusy = [&](int seconds) {
        for (int i = 0; i < 2 * seconds; ++i) Hit(*cars[0], 1), RunSeconds(0.5);
    };
    for (const Ref<Torvex_CarController>& one : cars) Hit(*one, 4);
    keepThePlayerBusy(4);
    EXPECT_EQ(Solver(2).TierReason(), "rank 2 of 2, off screen");
    EXPECT_EQ(Budget::TierCount(Legacy), 2);
    keepThePlayerBusy(2);
    EXPECT_EQ(Solver(1).CurrentTier(), Legacy) << "it is seen";
    EXPECT_EQ(Solver(2).CurrentTier(), Dormant);
    EXPECT_EQ(Budget::TotalIslandBytes(), 2 * each);
    EXPECT_TRUE(Budget::OverMemoryCapWithNothingToRelease());

    Budget::SetMemoryCapOverride(3.5f * static_cast<float>(each) / (1 << 20));
    RunSeconds(6);
    EXPECT_EQ(Solver(2).CurrentTier(), Dormant) << "it would fill more than three quarters";
    Budget::SetMemoryCapOverride(0);
    RunSeconds(1);
    EXPECT_TRUE(Solver(2).OwnsMeshes());
}

}  // namespace
