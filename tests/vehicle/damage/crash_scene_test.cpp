// Real crashes, with nothing made up: in the scene CrashTest, and with the car of a race.
#include "support/race_test.h"
#include "vehicle/damageable_car.h"
#include "vehicle/test_car.h"

namespace {

// Compares each shown vertex with the original at the same index, so both lists must run in
// parallel. It also gives 0 while no originals have been copied, which is why the race test checks
// their number first.
float DeepestDent(const Torvex_Damage& damage) {
    float deepest = 0;
    for (size_t mesh = 0; mesh < damage.originalMeshData.size(); ++mesh) {
        const std::vector<Vector3>& shown = damage.meshFilters[mesh]->SharedMesh()->Positions();
        for (size_t i = 0; i < shown.size(); ++i)
            deepest = std::max(deepest, Distance(shown[i], damage.originalMeshData[mesh].meshVerts[i]));
    }
    return deepest;
}

TEST_F(DriveTest, ACarCrashesDentsLosesItsBumperAndIsRepaired) {
    // The budget is static and would otherwise carry over what earlier tests have used of it.
    Torvex_DeformationBudget::ResetStatics();
    Scenes::LoadNow("CrashTest");
    RunSeconds(0.5);
    car = Scenes::FindFirst<Torvex_CarController>();
    driver = New<Torvex_Inputs>();
    Torvex_Damage& damage = *car->Damage();
    const Ref<Torvex_DetachablePart> bumper = car->transform->Find("Front Bumper")->Get<Torvex_DetachablePart>();
    const Vector3 place = bumper->transform->LocalPosition();
    ASSERT_TRUE(damage.SolverOwnsMeshes());

    Hold(1);
    ASSERT_LT(Until([&] { return car->speed > 60; }), 10);
    // Speeding up alone must not shift the bumper by more than 2 mm; what moves it later is the
    // crash.
    EXPECT_LT(Distance(bumper->transform->LocalPosition(), place), 0.002f);
    ASSERT_LT(Until([&] { return !damage.repaired; }), 10);
    Hold(0);
    // The solver goes on bending the mesh after the impact, so the dents are measured once it has
    // no live islands.
    ASSERT_LT(Until([&] { return !car->DeformationSolver()->HasLiveIslands(); }), 4);
    EXPECT_GT(DeepestDent(damage), 0.1f);
    EXPECT_LT(damage.GetZoneHealth(0), 0.7f);
    EXPECT_TRUE(bumper->Broken());

    // The test does not ask for the repair itself; it holds the second input and waits until one
    // is pending.
    Hold(0, 1);
    ASSERT_LT(Until([&] { return damage.RepairPending(); }), 15);
    Hold(0);
    ASSERT_LT(Until([&] { return damage.repaired; }), 7);
    EXPECT_EQ(damage.LastRepairRoute(), Torvex_Damage::RepairRoute::SettledClean);
    // Exactly zero, as the repair has to bring back the original vertices and not just come close.
    EXPECT_EQ(DeepestDent(damage), 0);
    EXPECT_EQ(damage.GetOverallDamageRatio(), 0);
    EXPECT_EQ(bumper->transform->Parent(), car->transform);
    EXPECT_LT(Distance(bumper->transform->LocalPosition(), place), 0.002f);
}

TEST_F(RaceTest, TheCarOfARaceOnlyDents) {
    Start("ch1_career/1", {.traffic = false});
    Torvex_Damage& damage = *Player()->Get<Torvex_CarController>()->Damage();
    EXPECT_EQ(damage.originalMeshData.size(), 3u) << "copied while the race loads, not in the frame of a crash";
    const Ref<SceneObject> wall = SceneObject::Make("Wall");
    // The wall is 3 m deep and centred 8 m ahead, so its near face is 6.5 m from the car's origin.
    wall->transform->SetPose(Player()->ToWorld({0, 0, 8}), Player()->Rotation());
    wall->Add<BoxCollider>()->SetSize({2, 4, 3});
    RunSeconds(1);
    EXPECT_NEAR(DeepestDent(damage), 0.07f, 0.001f);
    EXPECT_EQ(damage.GetWheelDamageOffset(0), 0);
}

// Of all the body's vertices together, in the car's space.
Vector3 WayOfDents(const Torvex_Damage& damage) {
    // Dents that point different ways cancel out in the sum, so a z near 1 or -1 means that they
    // mostly agree.
    Vector3 sum;
    const std::vector<Vector3>& shown = damage.meshFilters[0]->SharedMesh()->Positions();
    for (size_t i = 0; i < shown.size(); ++i) sum += shown[i] - damage.originalMeshData[0].meshVerts[i];
    return sum.Normalized();
}

TEST_F(RaceTest, BothCarsOfACrashAreDentedInwardsAndNothingOfItOutlastsTheRace) {
    const auto damageOf = [](const Ref<Transform>& car) { return car->Get<Torvex_CarController>()->Damage(); };
    Start("ch1_career/3", {.traffic = false});
    const std::string ownName = damageOf(Player())->meshFilters[0]->SharedMesh()->name;
    // A car's mesh is named after its asset with " Instance" added; "Body Instance" would lead to
    // "Body".
    const Ref<Mesh> asset = Assets::Load<Mesh>(ownName.substr(0, ownName.rfind(" Instance")));
    // A copy by value, so a dented asset could not change the expectation along with it.
    const std::vector<Vector3> authored = asset->Positions();

    Place(Opponent(0), Player()->ToWorld({0, 0, 7}), Player()->Rotation(), 0);
    Place(Player(), Player()->Position(), Player()->Rotation(), 120);
    ASSERT_TRUE(RunUntil([&] { return damageOf(Player())->deformed; }, 1));
    // The player hits with the front, which is pushed back towards -z; the car ahead is hit from
    // behind and pushed towards +z.
    EXPECT_LT(WayOfDents(*damageOf(Player())).z, -0.9f);
    EXPECT_GT(WayOfDents(*damageOf(Opponent(0))).z, 0.9f);
    EXPECT_TRUE(asset->Positions() == authored);

    Leave();
    Start("ch1_career/3", {.traffic = false});
    // The cars of the new race are looked up again and must have the authored shape, vertex for
    // vertex.
    EXPECT_TRUE(damageOf(Player())->meshFilters[0]->SharedMesh()->Positions() == authored);
    EXPECT_EQ(damageOf(Player())->GetOverallDamageRatio(), 0);
}

}  // namespace
