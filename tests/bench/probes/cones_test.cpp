/*
 * Covers three parts of the cone benchmark: grouping cones along a lane into rows, reading an
 * arm's text into physics settings, and pooling figures over passes. The arms need the engine,
 * since Apply changes a live body, colliders, shared settings and the clock, and Undo has to put
 * all that back. Rows and figures are plain data and are tested without it.
 */
#include "bench/probes/cones/cone_arm.h"
#include "bench/probes/cones/cone_figures.h"
#include "bench/probes/cones/cone_rows.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "presentation/impacts/props/prop_impact_settings.h"
#include "support/engine_test.h"

namespace {

TEST(ConeRows, EndWhereTheNextConeIsFar) {
    List<ConeInLane> cones;
    // Given out of order on purpose, as grouping has to sort them. Gaps of 15 hold a row together,
    // while the 15.1 from 130 to 145.1 breaks it.
    for (const float at : {145.1f, 100.f, 115.f, 130.f}) cones.push_back({at, at / 100, "Road_works"});
    const List<ConeRow> rows = GroupCones(cones, 3);
    ASSERT_EQ(rows.Count(), 1);  // the last cone stands alone
    EXPECT_EQ(rows[0].Start, 100);
    EXPECT_EQ(rows[0].End, 130);
    EXPECT_EQ(rows[0].Props, 3);
    EXPECT_FLOAT_EQ(rows[0].CrossMax, 1.3f);
    // With a least size of 1 the cone at 145.1 counts as a row of its own.
    EXPECT_EQ(GroupCones(cones, 1).Count(), 2);

    // The row is found from 20 before its start to 50 after its end, 80 to 180, both included. The
    // result points into the list, so the list must outlive it.
    EXPECT_EQ(FindConeRow(rows, 80, 20, 50), &rows[0]);
    EXPECT_EQ(FindConeRow(rows, 180, 20, 50), &rows[0]);
    EXPECT_EQ(FindConeRow(rows, 79, 20, 50), nullptr);
    EXPECT_EQ(FindConeRow(rows, 181, 20, 50), nullptr);
}

struct ConeArms : EngineTest {};

TEST_F(ConeArms, ReadTheirModifiersAfterTheBase) {
    const ConeArm arm("off+nopen+ts33+shots");
    // The word shots becomes a flag and is left out of the name, so arms with and without it share
    // one name.
    EXPECT_EQ(arm.Name, "off+nopen+ts33");
    EXPECT_TRUE(arm.Shots && arm.PassesThrough && arm.Has("nopen") && arm.Has("ts33"));
    // The first word is the base, whatever it says, and does not count as a modifier; hence nopen
    // in front is not found either.
    EXPECT_FALSE(arm.Has("off") || arm.Has("shots"));
    EXPECT_FALSE(ConeArm("nopen+on").Has("nopen"));
}

TEST_F(ConeArms, LeaveEverythingAsItWas) {
    const Ref<RigidBody> car = SceneObject::Make("Car")->Add<SphereCollider>()->object->Add<RigidBody>();
    const Ref<BoxCollider> cone = SceneObject::Make("Cone")->Add<BoxCollider>();
    PropImpactSettings_SO& settings = PropImpactSettings_SO::Instance();
    const auto state = [&] {
        return std::tuple(car->GetCollisionDetection(), settings.ignoreSweepContacts, settings.disarmMode, Time::PhysicsDelta(),
                          Time::LongestDelta());
    };
    // Taken before the arm is applied, so the test does not depend on what the defaults are.
    const auto before = state();

    // Where modifiers contradict each other the later one holds: ccddisc after ccdspec leaves
    // Discrete, and fix60 after fix0 leaves steps of 1/60 s.
    ConeArm arm("on+ccdspec+ccddisc+fix0+ccdmod+asleep+fix60+ts33");
    const List<Ref<Collider>> cones = {cone.Get()};
    arm.Apply({car, nullptr, cones});
    EXPECT_EQ(state(), std::tuple(CollisionDetection::Discrete, false, PropDisarmMode::KeepAsleep, 1 / 60.f, 1 / 30.f));
    EXPECT_TRUE(cone->ignoredBySweeps);
    arm.Undo();
    EXPECT_EQ(state(), before);
    // The cone's own flag was set although the shared setting stayed false; after Undo the two
    // agree again.
    EXPECT_EQ(cone->ignoredBySweeps, settings.ignoreSweepContacts);
}

TEST(ConeFigures, ArePooledOverPasses) {
    ConeFigures pass;
    // With nothing gathered, means that have no samples show as -1.0/0 and missing timings as na,
    // so they cannot be taken for a measured zero.
    EXPECT_EQ(pass.Stats(),
              "frames=0 tracked=0 cars=0 idxN=0 idxMean=0.0 idxP95=0.0 idxMax=0.0 idxNear=-1.0/0 idxFar=-1.0/0 carAccNear=-1.0/0 "
              "carAccFar=-1.0/0 speedSaw=0.0 contacts=0 contactFrames=0 penaltyKmh=0.0 drops2=0 dvAbs=0.00 kmhIn=-1 kmhMin=-1 "
              "physMs=na fixMs=na steps=0/0/0/0/0 dtMean=0.00 dtMax=0.0 n40=0");
    pass.Frames = 4, pass.KmhIn = 90, pass.KmhMin = 70, pass.ContactFrames = 2, pass.SawSum = 3;
    pass.DtSum = 80, pass.DtMax = 30, pass.Steps = {1, 2, 0, 0, 1};
    for (int i = 1; i <= 20; ++i) pass.Idx.push_back(static_cast<float>(i));
    pass.Jerks.Add(true, 4);
    ConeFigures all;
    all.Add(pass);
    // The same pass is changed and added again, so counts and sums double while kmhMin takes the
    // lower 60 and dtMax keeps the higher 30. Means are formed from the pooled sums: dtMean is 160
    // / 8 = 20, and speedSaw is 6 over 4 contact frames, 1.5.
    pass.KmhIn = 100, pass.KmhMin = 60, pass.DtMax = 20;
    all.Add(pass);
    EXPECT_EQ(all.Passes, 2);
    EXPECT_EQ(
        all.Stats(),
        "frames=8 tracked=0 cars=0 idxN=40 idxMean=10.5 idxP95=20.0 idxMax=20.0 idxNear=4.0/2 idxFar=-1.0/0 carAccNear=-1.0/0 "
        "carAccFar=-1.0/0 speedSaw=1.5 contacts=0 contactFrames=4 penaltyKmh=0.0 drops2=0 dvAbs=0.00 kmhIn=90 kmhMin=60 "
        "physMs=na fixMs=na steps=2/4/0/0/2 dtMean=20.00 dtMax=30.0 n40=0");
}

}  // namespace
