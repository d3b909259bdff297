#include "vehicle/damageable_car.h"

namespace {

using testing::ElementsAre;
using Island = Torvex_DeformationIsland;

std::vector<Vector3> Copy(std::span<const Vector3> points) { return {points.begin(), points.end()}; }

// --- topology ---

TEST(Topology, VerticesWeldToTheFirstOfAParticleAcrossCells) {
    const std::vector<Vector3> chain{{0.09f, 0, 0}, {0.17f, 0, 0}, {0.25f, 0, 0}, {0.09f, 0, 0}, {1e30f, 0, 0}};
    EXPECT_THAT(WeldVertices(chain, 0.1f).groupOf, ElementsAre(0, 0, 1, 0, 2));
}

TEST(Topology, ADenseMeshIsClusteredByTheFinestGridThatFits) {
    const std::vector<Vector3> points = Sheet(60)->Positions();
    const Grouping clusters = BuildDecimationClusters(points, 500);
    EXPECT_EQ(clusters.count, 22 * 22);
    EXPECT_EQ(CountOccupiedCells(points, {-1, -1, 0}, 2, 22), 23 * 23);
    EXPECT_THAT(std::span(clusters.groupOf).first(7), ElementsAre(0, 0, 0, 1, 1, 1, 2));
    EXPECT_EQ(BuildDecimationClusters(std::vector(9, Vector3::One()), 4).count, 1);
}

TEST(Topology, EdgesStretchAndTheFirstTwoTrianglesOfOneBend) {
    const auto told = [](const std::vector<uint32_t>& corners) {
        std::string text;
        for (const auto& [pair, isBend] : BuildConstraints({corners}, std::array{0, 1, 2, 3, 4, 4}))
            text += Format("{0}{1}{2} ", pair.particleA, isBend ? "~" : "-", pair.particleB);
        return text;
    };
    EXPECT_EQ(told({0, 1, 2, 2, 1, 3}), "0-1 1-2 2-0 1-3 3-2 0~3 ");
    EXPECT_EQ(told({0, 1, 2, 2, 1, 3, 1, 2, 4}), "0-1 1-2 2-0 1-3 3-2 0~3 2-4 4-1 ");
    EXPECT_EQ(told({0, 1, 6, 4, 5, 0, 1}), "4-0 ") << "outside the mesh, without an area, and unfinished";
}

TEST(Topology, NoParticleIsTwiceInABatchAndStretchComesFirst) {
    std::vector<Constraint> constraints;  // a star, which needs more colours than a word has bits, and a ring around it
    for (int i = 1; i <= 100; ++i) constraints.insert(constraints.end(), {{{0, i}, true}, {{i, i % 100 + 1}, false}});
    const ConstraintBatches batches = SortConstraintsByColor(constraints, ColorConstraints(constraints, 101));
    ASSERT_GE(batches.batchStarts.size(), 100u);
    int seen = 0;
    for (size_t batch = 0; batch < batches.batchStarts.size(); ++batch) {
        std::set<int> particles;
        ASSERT_EQ(batches.batchStarts[batch], seen);
        for (int i = 0; i < batches.batchCounts[batch]; ++i) {
            const auto [a, b] = batches.sortedPairs[seen++];
            EXPECT_TRUE(particles.insert(a).second && particles.insert(b).second);
            EXPECT_EQ(a != 0, i < batches.batchStretchCounts[batch]);
        }
    }
    EXPECT_EQ(seen, 200);
}

TEST(ParticleHash, VisitsEachParticleOnceAlsoWhenItsStampsWrap) {
    EXPECT_EQ(ParticleHash(10).BucketCount(), 16);
    EXPECT_EQ(ParticleHash(100'000).BucketCount(), 65536);
    const std::vector<Vector3> points = Sheet(2)->Positions();
    ParticleHash hash(9);
    hash.EnsureSpatialHash(points, 0, 1);
    for (const int counter : {0, INT_MAX - 2, INT_MAX - 1}) {
        hash.visitCounter = counter;
        std::vector<int> visits(9);
        hash.VisitAround({}, [&](int particle) { ++visits[particle]; });
        EXPECT_EQ(visits, std::vector(9, 1));
    }
}

// --- an island ---

class IslandTest : public EngineTest {
protected:
    static constexpr int kMiddle = 40;

    void SetUp() override {
        EngineTest::SetUp();
        filter = SceneObject::Make("Panel")->Add<MeshFilter>();
        filter->SetSharedMesh(Sheet());
        flat = dented = filter->SharedMesh()->Positions();
        dented[kMiddle].z = -0.3f;
        island = Island::Build(filter, flat, flat, {});
    }
    bool Kick(float speed) { return island->InjectImpact({}, {0, 0, -5}, 0.5f, speed, 0.02f); }
    int StepsUntilAsleep() {
        int steps = 0;
        while (steps < 2000 && island->Step(params)) ++steps;
        return steps;
    }
    std::vector<Vector3> Vertices() {
        std::vector<Vector3> vertices(flat.size());
        EXPECT_TRUE(island->WriteBack(vertices));
        return vertices;
    }

    SolveParams params{0.02f, 1, 6, 0.94f, 0.002f, 1, 0.000001f, 0.0001f, 0.002f, 0.9f, 0.75f, 0.001f, 0.5f, 3};
    Ref<MeshFilter> filter;
    std::vector<Vector3> flat, dented;
    std::unique_ptr<Island> island;
};

TEST_F(IslandTest, ItIsBuiltOnlyFromVerticesThatAreTheMeshsOwn) {
    EXPECT_EQ(island->ParticleCount(), 81);
    EXPECT_EQ(island->ConstraintCount(), 208 + 176);
    EXPECT_FALSE(island->IsAwake());
    EXPECT_FALSE(Island::Build({}, flat, flat, {}));
    EXPECT_FALSE(Island::Build(filter, std::span(flat).first(80), flat, {}));
    EXPECT_FALSE(Island::Build(filter, std::span(flat).first(80), std::span(flat).first(80), {}));
    EXPECT_EQ(Island::Build(filter, flat, flat, {.maxParticlesPerMesh = 30})->ParticleCount(), 25);
    EXPECT_EQ(Island::Build(filter, std::vector(81, Vector3()), flat, {})->ConstraintCount(), 0);
    filter->SharedMesh()->SetPart(0, {0, 1, 1, 2, 2, 3}, Topology::Lines);
    EXPECT_EQ(Island::Build(filter, flat, flat, {})->ConstraintCount(), 0);

    const int particles = 81 * (7 * 12 + 3 * 4), vertices = 81 * 28, constraints = 384 * 20, buckets = (2 * 128 + 1) * 4;
    EXPECT_EQ(island->EstimatedBytes(), particles + vertices + constraints + buckets + island->BatchCount() * 12 + 4);
    island->Dispose();
    island->Dispose();
    EXPECT_EQ(island->EstimatedBytes(), 0);
    EXPECT_FALSE(Kick(1) || island->Step(params) || island->WriteBack(flat) || island->SnapToAuthored());
}

TEST_F(IslandTest, AnImpactFallsOffSmoothlyInTheMeshsOwnSpace) {
    EXPECT_FALSE(island->InjectImpact({}, {}, 0.5f, 1, 0.02f));
    EXPECT_FALSE(island->InjectImpact({0, 0, 0.6f}, {0, 0, -1}, 0.5f, 1, 0.02f));
    EXPECT_FALSE(Kick(0) || island->IsAwake());
    filter->transform->SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    ASSERT_TRUE(island->InjectImpact({10, 0, 0}, {-5, 0, 0}, 0.5f, 4, 0.02f));
    const auto speed = [&](int i) {
        return (island->ParticlePreviousPositions()[i].z - island->ParticlePositions()[i].z) / 0.02f;
    };
    EXPECT_NEAR(speed(kMiddle), 4, 1e-3f);
    EXPECT_NEAR(speed(kMiddle + 1), 2, 1e-3f);
    EXPECT_NEAR(speed(kMiddle + 2), 0, 1e-3f);
    island->Freeze();
    EXPECT_FALSE(island->InjectImpact({10, 0, 0}, {-5, 0, 0}, 0.5f, 4, 0.02f) || island->IsAwake());
}

TEST_F(IslandTest, ALightKnockSpringsBackAndAHardOneStaysWithinTheLimit) {
    Kick(0.05f);
    EXPECT_LT(StepsUntilAsleep(), 30);
    EXPECT_EQ(Copy(island->ParticleAnchors()), flat);
    Kick(8);
    StepsUntilAsleep();
    EXPECT_GT(island->MaxDisplacementFromAuthored(), 0.1f);
    EXPECT_EQ(Copy(island->ParticlePreviousPositions()), Copy(island->ParticlePositions()));
    params.maximumDamage = 0.1f;
    Kick(30);
    island->Step(params);
    EXPECT_TRUE(island->IsWithinAuthored(0.10001f));
    EXPECT_LE(island->ParticleAnchors()[kMiddle].Length(), 0.10001f);
}

TEST_F(IslandTest, OneStepOfALoneParticleFollowsTheFormulas) {
    filter->SharedMesh()->SetPartCount(0);
    island = Island::Build(filter, flat, flat, {});
    Kick(5);
    island->Step(params);
    const float reached = 0.1f * 0.94f * 5 / 6;  // the anchor's alpha is 5
    EXPECT_NEAR(island->ParticlePositions()[kMiddle].z, -reached, 1e-6f);
    EXPECT_NEAR(island->ParticleAnchors()[kMiddle].z, -(reached - 0.002f) * 0.9f, 1e-6f);
    EXPECT_NEAR(island->MaxVelocity(), reached / 0.02f, 1e-4f);
}

TEST_F(IslandTest, ItSleepsWhenItHasSettledOrItsTimeIsUp) {
    params.settleTime = 0;
    Kick(8);
    island->Step(params);
    EXPECT_TRUE(island->IsAwake()) << "it is not slow yet";
    params.sleepVelocity = 0;
    EXPECT_NEAR(StepsUntilAsleep(), 150, 1);
    params.suspendAwakeTimeout = true;
    island->Wake();
    EXPECT_EQ(StepsUntilAsleep(), 2000);
}

TEST_F(IslandTest, WhatBlowsUpBeginsAnewAtItsUndamagedPlace) {
    params.maximumDamage = 0;
    Kick(INFINITY);
    island->Step(params);
    EXPECT_EQ(island->ParticlePositions()[kMiddle], Vector3());
    EXPECT_TRUE(std::isfinite(island->MaxVelocity()));
    for (const Vector3 vertex : Vertices()) ASSERT_LT(vertex.Length(), 2);
}

TEST_F(IslandTest, ADentedShapeRestsUntilItIsRepairedAndARepairCanBeUndone) {
    ASSERT_TRUE(island->RebindToLoadedState(flat, dented));
    EXPECT_FALSE(island->RebindToLoadedState(flat, std::span(dented).first(3)));
    island->Wake();
    StepsUntilAsleep();
    EXPECT_EQ(Vertices(), dented);

    params.suspendPlasticity = true;
    for (int round = 0; round < 2; ++round) {
        island->BeginRepair();
        for (int step = 0; step < 3; ++step) island->Step(params);
    }
    EXPECT_NE(Vertices(), dented);
    EXPECT_TRUE(island->RestoreRepairSnapshot());
    EXPECT_EQ(Vertices(), dented);
    EXPECT_FALSE(island->IsAwake() || island->RestoreRepairSnapshot());
    island->BeginRepair();
    StepsUntilAsleep();
    EXPECT_TRUE(island->IsWithinAuthored(0.002f));
}

TEST_F(IslandTest, OtherCoresGiveTheSameBitsAsThisOne) {
    filter->SetSharedMesh(Sheet(30));
    flat = filter->SharedMesh()->Positions();
    island = Island::Build(filter, flat, flat, {});
    const std::unique_ptr<Island> twin = Island::Build(filter, flat, flat, {});
    twin->InjectImpact({}, {0, 0, -5}, 0.5f, 8, 0.02f);
    Kick(8);
    std::vector<Vector3> fromJobs(flat.size());
    for (int step = 0; step < 5; ++step) {
        const JobHandle done = twin->ScheduleWriteBack(twin->ScheduleStep(params));
        JobHandle::Flush();
        island->Step(params);
        done.Complete();
        twin->FinishStep(params);
        ASSERT_TRUE(twin->CopyWriteBackTo(fromJobs));
        ASSERT_EQ(fromJobs, Vertices());
    }
}

}  // namespace
