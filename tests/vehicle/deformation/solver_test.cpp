#include "vehicle/damageable_car.h"

namespace {

using Route = Torvex_Damage::RepairRoute;
using EnableRoute = Torvex_DeformationSolver::EnableRoute;
using testing::HasSubstr;

// Its blueprints are ready when the test says so.
class HeldSolver : public Torvex_DeformationSolver {
public:
    using Torvex_DeformationSolver::AsyncBlueprintResult;
    struct Held {
        Completion<AsyncBlueprintResult> completion;
        AsyncBlueprintResult result;
        void Release() { completion.Complete(result); }
    };
    List<Held> held;
    bool refuses = false;

protected:
    Task<AsyncBlueprintResult> DispatchBlueprintBuild(MeshBuildInput input, int generation, std::stop_token) override {
        if (refuses) throw std::runtime_error("no cores");
        held.push_back({{}, {generation, BuildBlueprint(input)}});
        return held.back().completion.GetTask();
    }
};

class SolverTest : public DamageableCarTest {
protected:
    void WakeSoft() {
        damage->softBodyDeformation = true;
        Wake();
        solver = car->DeformationSolver();
        RunFrames(6);
        ASSERT_TRUE(solver->OwnsMeshes());
    }
    void Dent() {
        Hit(4);
        RunSeconds(3.1);
        ASSERT_FALSE(solver->HasLiveIslands());
        ASSERT_GT(Depth(nose), 0.1f);
        Heard();
    }
    void FinishRepair() {
        for (int frame = 0; frame < 600 && damage->RepairPending(); ++frame) RunFrames();
    }
    // Of a car with four panels; nothing is built yet.
    Ref<HeldSolver> WakeHeld() {
        for (int i = 0; i < 3; ++i) AddPanel(*car->transform, -kNose);
        Wake();
        const Ref<HeldSolver> held = Part<HeldSolver>(*car->object);
        solver = held;
        return held;
    }
    static void RunStep() {
        const double before = stepTime;
        while (stepTime == before) RunFrames();
    }
    struct StepClock : Component {
        void FixedUpdate() { stepTime = Time::Now(); }
    };
    void SetUp() override {
        DamageableCarTest::SetUp();
        obstacle->Add<StepClock>();
    }

    static inline double stepTime = 0;
    Ref<Torvex_DeformationSolver> solver;
};

TEST_F(SolverTest, ItMakesTheDentsWhileTheDamageDoesTheRest) {
    WakeSoft();
    Hit(4);
    EXPECT_EQ(damage->damagedMeshData, damage->originalMeshData);
    EXPECT_EQ(solver->LastImpactEnergy(), 4);
    EXPECT_EQ(damage->zoneHealth[0], 88);
    RunSeconds(3.1);
    EXPECT_GT(Depth(nose), 0.1f);
    EXPECT_EQ(Shown(nose), damage->damagedMeshData[0].meshVerts);
    EXPECT_GT(Angle(nose->SharedMesh()->Normals()[kMiddle + 2], Vector3::Forward()), 3);
    const int steps = solver->SolveStepCount();
    solver->impactEnergyScale = 0;
    Hit(2);
    RunSeconds(1);
    EXPECT_EQ(solver->SolveStepCount(), steps) << "what sleeps costs nothing";
    EXPECT_EQ(solver->IsNormalRecalcDue(0) + solver->IsNormalRecalcDue(1) + solver->IsNormalRecalcDue(2), 1);
}

TEST_F(SolverTest, EveryRouteOfARepairEndsInTheUndamagedShape) {
    struct Case {
        Route route;
        std::function<void()> arrange;
    };
    const Case cases[] = {
        {Route::SettledClean, [] {}},
        {Route::SettledShortSnap, [&] { damage->minimumVertDistanceForDamagedMesh = -1; }},
        {Route::BackstopSnap, [&] { solver->repairSettleTimeout = 0.3f, Time::SetScale(0.1f); }},
        {Route::InstantSnap, [&] { solver->instantRepair = true; }},
    };
    WakeSoft();
    for (const Case& one : cases) {
        Dent();
        one.arrange();
        Repair();
        EXPECT_EQ(damage->RepairPending(), one.route != Route::InstantSnap);
        FinishRepair();
        EXPECT_EQ(damage->LastRepairRoute(), one.route);
        if (one.route == Route::BackstopSnap) EXPECT_NEAR(damage->LastRepairSeconds(), 0.31f, 0.011f) << "of real time";
        EXPECT_THAT(Heard(), testing::ElementsAre("repaired"));
        EXPECT_EQ(Shown(nose), Sheet()->Positions());
        EXPECT_FALSE(solver->IsRepairing() || solver->HasRepairSnapshot());
        Time::SetScale(1);
    }
}

TEST_F(SolverTest, ARepairLeavesNoCreasesWithinClusters) {
    nose->SetSharedMesh(Sheet(20));
    Wake();
    Hit(5);
    solver = Part<Torvex_DeformationSolver>(*car->object);
    solver->maxParticlesPerMesh = 64;
    RunFrames(6);
    ASSERT_LE(solver->GetIslandStats(0).particles, 64);
    Repair();
    FinishRepair();
    EXPECT_EQ(Shown(nose), Sheet(20)->Positions());
}

TEST_F(SolverTest, NewDamageCallsARepairOff) {
    WakeSoft();
    Dent();
    const std::vector<Vector3> dented = Shown(nose);
    Repair();
    RunFrames(3);
    ASSERT_NE(Shown(nose), dented);
    Hit(1);
    RunSeconds(1);
    EXPECT_EQ(Shown(nose), dented);
    EXPECT_EQ(damage->LastRepairRoute(), Route::Preempted);
    EXPECT_FALSE(damage->repaired || damage->RepairPending() || solver->HasLiveIslands());

    Repair();
    solver->SetEnabled(false);
    RunFrames();
    EXPECT_FALSE(damage->RepairPending());
    EXPECT_THAT(Heard(), testing::Not(testing::Contains("repaired")));
}

TEST_F(SolverTest, APartThatComesOffKeepsItsShapeUntilTheRepair) {
    const Ref<Torvex_DetachablePart> part = AddPart(kNose);
    const Ref<MeshFilter> skin = part->GetInChildren<MeshFilter>(true);
    WakeSoft();
    Dent();
    part->OnCollision(20);
    const std::vector<Vector3> shape = Shown(skin);
    EXPECT_GT(Depth(skin), 0.1f);
    Dent();
    EXPECT_EQ(Shown(skin), shape);
    EXPECT_EQ(solver->FrozenIslandCount(), 1);
    EXPECT_TRUE(solver->SnapToAuthored());
    EXPECT_EQ(solver->FrozenIslandCount(), 0);
    EXPECT_NEAR(Depth(skin), 0, 1e-6f);
}

TEST_F(SolverTest, SwitchedOnAgainItKeepsTheIslandsThatStillFit) {
    const Ref<Torvex_DetachablePart> part = AddPart(-kNose);
    const std::pair<EnableRoute, std::function<void()>> cases[] = {
        {EnableRoute::Rebound, [] {}},
        {EnableRoute::RebuiltBuildParamsChanged, [&] { solver->weldEpsilon *= 2; }},
        {EnableRoute::RebuiltFrozenIslands, [&] { solver->GetIsland(1)->Freeze(); }},
        {EnableRoute::RebuiltBindingInvalid, [&] { solver->GetIsland(1)->Dispose(); }},
        {EnableRoute::RebuiltRigReshaped, [&] { damage->meshFilters.pop_back(); }},
    };
    WakeSoft();
    EXPECT_EQ(solver->LastEnableRoute(), EnableRoute::FirstBuild);
    Dent();
    const float depth = Depth(nose);
    for (const auto& [route, change] : cases) {
        ASSERT_TRUE(solver->IslandsBuilt());
        solver->SetEnabled(false);
        EXPECT_EQ(Torvex_DeformationBudget::RegisteredCount(), 0);
        change();
        solver->SetEnabled(true);
        EXPECT_EQ(solver->LastEnableRoute(), route);
        EXPECT_EQ(solver->IslandsBuilt(), route == EnableRoute::Rebound);
        RunFrames(6);
        EXPECT_EQ(Depth(nose), depth);
    }
}

TEST_F(SolverTest, ItTellsOnceWhatKeepsItFromWorking) {
    DestroyNow(damage);
    solver = Part<Torvex_DeformationSolver>(*car->object);
    solver->stiffnessPreset = BodyStiffnessPreset::Soft;
    solver->substeps = 9;
    LogCapture log;
    Wake();
    RunFrames(10);
    EXPECT_FALSE(solver->IslandsBuilt());
    Part<Torvex_Damage>(*car->object)->meshDeformation = false;
    RunFrames(10);
    EXPECT_THAT(log.messages,
                testing::ElementsAre(HasSubstr("on 'Car' has Material Feel values that do not match its selected 'Soft' preset"),
                                     "Torvex_DeformationSolver on 'Car' needs an Torvex_Damage component — idling.",
                                     HasSubstr("on 'Car' built its islands, but Torvex_Damage.meshDeformation is disabled")));
    EXPECT_EQ(solver->substeps, 3);
    EXPECT_EQ(solver->plasticRate, 0.9f);
    solver->ApplyStiffnessPreset(BodyStiffnessPreset::Stiff);
    solver->ApplyStiffnessPreset(BodyStiffnessPreset::Custom);
    EXPECT_EQ(CloneInactive(solver->object)->Get<Torvex_DeformationSolver>()->plasticRate, 0.8f);
}

// --- building ---

TEST_F(SolverTest, IslandsAreFinishedInOrderAFewEachStepAndPublishedTogether) {
    const Ref<HeldSolver> held = WakeHeld();
    RunStep();
    for (const size_t i : {1, 2, 3}) held->held[i].Release();
    RunStep();
    EXPECT_TRUE(solver->AsyncBuildActive());
    EXPECT_EQ(solver->BuildCompletedCount(), 0);
    held->held[0].Release();
    RunStep();
    EXPECT_EQ(solver->BuildCompletedCount(), 2);
    EXPECT_EQ(solver->BuildTotalCount(), 4);
    EXPECT_GT(solver->EstimatedIslandBytes(), 0);
    EXPECT_FALSE(solver->IslandsBuilt());

    Hit(3);  // after the copies were taken, and not shown yet
    solver->FixedUpdate();
    EXPECT_EQ(solver->IslandCount(), 4);
    EXPECT_NEAR(solver->GetIsland(0)->MaxDisplacementFromAuthored(), 0.3f, 1e-5f);
    RunFrames();
    EXPECT_NEAR(Depth(nose), 0.3f, 1e-5f);
}

TEST_F(SolverTest, AMeshThatIsSwappedMeanwhileBeginsTheBuildAnew) {
    const Ref<HeldSolver> held = WakeHeld();
    RunStep();
    nose->SetSharedMesh(Sheet());
    for (HeldSolver::Held& one : held->held) one.Release();
    RunStep();
    EXPECT_FALSE(solver->BuildInProgress() || solver->IslandsBuilt());
    RunStep();
    EXPECT_EQ(held->held.size(), 8u);
}

TEST_F(SolverTest, WhenTheOtherCoresFailTheMainThreadBuilds) {
    using Held = HeldSolver::Held;
    const std::pair<std::string, std::function<void(Held&)>> cases[] = {
        {"dispatch or main-thread mesh prefetch failed (", nullptr},
        {"a blueprint task faulted (", [](Held& one) { one.completion.Fail(std::runtime_error("no cores")); }},
        {"a blueprint task was canceled or became stale.", [](Held& one) { ++one.result.generation; }},
        {"background topology construction failed (oom).", [](Held& one) { one.result.failure = "oom"; }},
    };
    DestroyNow(WakeHeld());
    for (const auto& [reason, spoil] : cases) {
        const Ref<HeldSolver> held = Part<HeldSolver>(*car->object);
        held->refuses = !spoil;
        LogCapture log;
        for (int build = 0; build < 2; ++build) {
            RunStep();
            if (spoil) spoil(held->held[1]);
            for (Held& one : std::exchange(held->held, {})) one.Release();
            RunFrames(6);
            EXPECT_EQ(held->IslandCount(), 4) << reason;
            held->ReleaseIslandsForMemoryBudget();
        }
        ASSERT_THAT(log.messages, testing::ElementsAre(HasSubstr("could not continue its async island build because " + reason)));
        if (reason.ends_with("(")) EXPECT_THAT(log.messages[0], HasSubstr("runtime_error: no cores). This spawn will use"));
        DestroyNow(held);
    }
}

}  // namespace
