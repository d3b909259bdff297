/*
 * Turns made-up collisions into zone health, dented meshes, pushed wheels and hurt lamps and
 * parts, then checks that a repair takes it all back. A test sets its options, wakes the car, hits
 * it and compares the result. Zone health, wheel offsets, lamps and parts are read right after the
 * hit, whereas dents and moved wheels are read after a frame has run, because hits are gathered
 * and shown together. The tests on normals also write the mesh data directly and publish it with
 * ShowMesh.
 */
#include "vehicle/damageable_car.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using DamageTest = DamageableCarTest;

TEST_F(DamageTest, AHitCostsItsZoneThreePointsForEachUnitUpToTen) {
    struct Case {
        float newtonSeconds;
        Vector3 point;
        std::array<float, 4> health;
    };
    // Loss is 3 points per 7500 N·s: 15000 is 2 units and costs 6, while 200000 would be 26.7
    // units but counts as 10 and costs 30. 3750 is the smallest impulse here that counts. The
    // points with equal x and z show that such a tie goes to zone 0 or 1, not to a side.
    const Case cases[] = {
        {3749, kNose, {100, 100, 100, 100}},       {3750, kNose, {98.5f, 100, 100, 100}},
        {15000, kNose, {94, 100, 100, 100}},       {200000, kNose, {70, 100, 100, 100}},
        {7500, {1, 0, 1}, {97, 100, 100, 100}},    {7500, {1, 0, -1}, {100, 97, 100, 100}},
        {7500, {-1, 0, 0.9f}, {100, 100, 97, 100}}, {7500, {1, 0, -0.9f}, {100, 100, 100, 97}},
    };
    Wake();
    for (const Case& one : cases) {
        // Refilled for each case, so that losses don't add up from one row to the next.
        damage->zoneHealth.fill(100);
        Hit(one.newtonSeconds / kUnit, one.point);
        EXPECT_EQ(damage->zoneHealth, one.health) << one.newtonSeconds;
    }
    // Eight cases but seven events: the first lies below the threshold. No frame has run yet, so
    // no "damaged" is among them.
    EXPECT_EQ(Heard().size(), 7u);
    // Health above 100 counts as full: the zones lack 1, 0.5, 0 and 0, and their mean is 0.375.
    // Without that limit the 150 would pull it down to 0.25.
    damage->zoneHealth = {0, 50, 100, 150};
    EXPECT_FLOAT_EQ(damage->GetOverallDamageRatio(), 0.375f);
    EXPECT_FLOAT_EQ(damage->GetZoneHealth(1), 0.5f);
}

TEST_F(DamageTest, WhatChangesNothingIsNoDamage) {
    Wake();
    // The mask now leaves out layer 0 and admits the others, so the hit on the obstacle is
    // dropped.
    damage->damageFilter.mask = ~1u;
    Hit(5);
    damage->damageFilter.mask = 1;
    damage->SetEnabled(false);
    Hit(5);
    damage->SetEnabled(true);
    damage->meshDeformation = damage->wheelDamage = false;
    // With dents and wheel damage off and the front zone already empty, this hit has nothing left
    // to change, and the car still counts as repaired.
    damage->zoneHealth[0] = 0;
    Hit(5);
    EXPECT_TRUE(damage->repaired);
    Hit(5, -kNose);
    EXPECT_FALSE(damage->repaired);
    RunFrames();
    // 5 units cost the rear zone 15 points. The three hits before it were silent, and no "damaged"
    // follows, since neither a mesh nor a wheel was changed.
    EXPECT_THAT(Heard(), ElementsAre("zone 1 at 0.85"));
}

TEST_F(DamageTest, ItCollectsTheMeshesOfTheBodyAndLeavesTheirAssetsAlone) {
    const Ref<Mesh> asset = nose->SharedMesh();
    // Three panels that must not be collected: one on a wheel's model, one that is inactive and
    // one without a renderer. They have to exist before waking, when the meshes are gathered.
    AddPanel(*Wheel(0)->wheelModel, {});
    AddPanel(*car->transform, {})->object->SetActive(false);
    DestroyNow(AddPanel(*car->transform, {})->Get<MeshRenderer>());
    Wake();
    EXPECT_THAT(damage->meshFilters, ElementsAre(nose));
    EXPECT_EQ(damage->saveName, "Car");
    Hit(2);
    RunFrames();
    EXPECT_GT(Depth(nose), 0);
    // The dent went into a mesh of the car's own. Were the shared asset written to, other users of
    // it would be dented too.
    EXPECT_EQ(asset->Positions(), Sheet()->Positions());
}

TEST_F(DamageTest, ADentIsAConeThatIsShownOnceInTheNextFrame) {
    Wake();
    Hit(1);
    // Aimed at where the first dent leaves the middle vertex, 0.1 m further in, so that the two
    // hits add up to 0.2.
    Hit(1, kNose - Vector3{0, 0, 0.1f});
    EXPECT_EQ(Depth(nose), 0);
    RunFrames(2);
    EXPECT_THAT(Heard(), ElementsAre("zone 0 at 0.97", "zone 0 at 0.94", "damaged"));
    EXPECT_NEAR(Depth(nose), 0.2f, 1e-5f);
    // Vertices are 0.25 m apart, so the third neighbour lies 0.75 m away, where the cone has
    // fallen to nothing.
    EXPECT_EQ(Shown(nose)[kMiddle + 3].z, 0) << "at the radius";
    EXPECT_NEAR(nose->SharedMesh()->GetBounds().Low().z, -0.2f, 1e-5f);

    Repair();
    Hit(3);
    RunFrames();
    // The dent is 0.3 deep in the middle and falls off evenly: at 0.25 of 0.75 m two thirds
    // remain, which is 0.2.
    EXPECT_NEAR(Shown(nose)[kMiddle + 1].z, -0.2f, 1e-5f) << "a third of the radius away";
    Hit(10);
    RunFrames();
    // 0.3 and a further hit of 10 units would go deeper, but a vertex stops 0.75 m from its
    // undamaged place.
    EXPECT_NEAR(Depth(nose), 0.75f, 1e-5f);
}

TEST_F(DamageTest, ADentGoesTowardsTheOriginOrAlongTheNormal) {
    Wake();
    Hit(2, kNose, {1, 0, 0});
    RunFrames();
    // The sideways normal is ignored by default: the vertex moves from the nose towards the car's
    // origin, along -z.
    EXPECT_LT(Distance(Shown(nose)[kMiddle], {0, 0, -0.2f}), 1e-5f);
    Repair();
    damage->deformationDirectionMode = Torvex_Damage::DeformationDirectionMode::Corrected;
    Hit(2, kNose, {1, 0, 0});
    RunFrames();
    EXPECT_LT(Distance(Shown(nose)[kMiddle], {0.2f, 0, 0}), 1e-5f);
}

TEST_F(DamageTest, AMeshIsDentedOnlyWhenItsUndamagedShapeIsNear) {
    Wake();
    Hit(7);
    // The dented vertex is now at z 1.3 and only 0.1 m from this contact at 1.2, but its undamaged
    // place is 0.8 m away, outside the radius. So the second hit adds nothing.
    Hit(7, kNose - Vector3{0, 0, 0.8f});
    RunFrames();
    EXPECT_NEAR(Depth(nose), 0.7f, 1e-5f);
    // The octree answers with undamaged vertices, the raw search with the vertices as they are
    // now. Both are asked about the same spot, once in the panel's space and once in the world's.
    EXPECT_EQ(damage->NearestVertexWithOctree(0, {0.1f, 0, -0.8f}), Vector3());
    EXPECT_EQ(Torvex_Damage::NearestVertexRaw(*nose->transform, *nose, {0.1f, 0, 1.2f}), Shown(nose)[kMiddle]);
    LogCapture log;
    damage->NearestVertexWithOctree(1, {});
    EXPECT_THAT(log.messages, ElementsAre("Invalid Octree or mesh index."));
}

TEST_F(DamageTest, TheSearchOnAnotherCoreAnswersUnlessItIsCancelled) {
    Wake();
    const Task<Vector3> answered = damage->NearestVertex(*nose->transform, *nose, {5, 5, 2});
    RunFrames(3);
    EXPECT_EQ(answered.Result(), (Vector3{1, 1, 0}));
    const Task<Vector3> cancelled = damage->NearestVertex(*nose->transform, *nose, {});
    // Disabled before a frame could deliver the answer, so reading the result throws instead of
    // returning a vertex.
    damage->SetEnabled(false);
    RunFrames(3);
    EXPECT_THROW(cancelled.Result(), Cancelled);
}

TEST_F(DamageTest, WheelsArePushedInAndTornOffButNotRightAfterSpawning) {
    damage->wheelDamageRadius = 0.5f;
    Wake();
    const Vector3 place = Wheel(1)->transform->LocalPosition();
    Hit(3, place);
    RunFrames();
    EXPECT_LT(Distance(Wheel(1)->transform->LocalPosition(), place - place.Normalized() * 0.1f), 1e-5f);
    EXPECT_EQ(damage->GetWheelDamageOffset(0), 0);
    EXPECT_EQ(damage->GetWheelDamageOffset(9), 0);
    // The offset of 0.2 then exceeds the limit of 0.15, yet the wheel stays on, because the car
    // has only just spawned.
    damage->maximumDamage = 0.15f;
    Hit(3, place);
    EXPECT_NEAR(damage->GetWheelDamageOffset(1), 0.2f, 1e-5f);
    EXPECT_TRUE(Wheel(1)->WheelCollider()->IsEnabled());

    RunSeconds(1.1);
    Heard();
    // Keeps zone events out of the list, so that the loss of the wheel stands alone.
    damage->trackZoneHealth = false;
    Hit(3, place);
    Hit(3, place);
    // Two hits beyond the limit, but the wheel is lost and announced once.
    EXPECT_THAT(Heard(), ElementsAre("lost Front right"));
    EXPECT_FALSE(Wheel(1)->WheelCollider()->IsEnabled());
}

TEST_F(DamageTest, LampsAndPartsTakeHalfAsMuchAtTheEdgeOfTheirRadius) {
    const Ref<Torvex_Light> near = AddLamp(kNose), further = AddLamp(kNose + Vector3{0.375f, 0, 0}), far = AddLamp({0.75f, 0, 2});
    const Ref<Torvex_DetachablePart> part = AddPart(kNose + Vector3{0, 0.6f, 0});
    Wake();
    Hit(2);
    EXPECT_FLOAT_EQ(near->strength, 60);
    // Two units cost 40 at the contact. Halfway to 0.75 m the share is 1 - 0.5 * 0.5² = 0.875,
    // hence 35. The lamp at 0.75 m itself is no longer reached.
    EXPECT_FLOAT_EQ(further->strength, 65);
    EXPECT_EQ(far->strength, 100);
    // The part sits 0.6 m up, but its collider is 0.2 m wide and so begins 0.1 m nearer.
    EXPECT_NEAR(part->strength, 100 - 10 * 0.875f, 0.05f) << "half a metre from its collider";
}

TEST_F(DamageTest, ARepairPutsEverythingBackInOneFrame) {
    const Ref<Torvex_Light> lamp = AddLamp(kNose);
    const Ref<Torvex_DetachablePart> part = AddPart(kNose);
    Wake();
    const std::vector<Vector3> normals = nose->SharedMesh()->Normals();
    const Vector3 place = Wheel(0)->transform->LocalPosition();
    // Wheels can't be torn off right after spawning, and this test needs one to be.
    RunSeconds(1.1);
    for (int i = 0; i < 4; ++i) Hit(10);
    Wheel(2)->Deflate();
    RunFrames();
    ASSERT_TRUE(lamp->broken && part->Broken() && !Wheel(0)->WheelCollider()->IsEnabled());
    Heard();

    Repair();
    EXPECT_THAT(Heard(), ElementsAre("repaired"));
    EXPECT_EQ(damage->LastRepairRoute(), Torvex_Damage::RepairRoute::LegacySameFrame);
    EXPECT_EQ(damage->GetOverallDamageRatio(), 0);
    EXPECT_EQ(Shown(nose), Sheet()->Positions());
    EXPECT_EQ(nose->SharedMesh()->Normals(), normals);
    EXPECT_EQ(Wheel(0)->transform->LocalPosition(), place);
    EXPECT_TRUE(Wheel(0)->WheelCollider()->IsEnabled());
    EXPECT_FALSE(lamp->broken || part->Broken() || Wheel(2)->deflated);

    // Nothing is damaged now, so the request isn't used up. The next hit has to cancel it, or the
    // following frame would wipe out the new dent.
    Repair();
    EXPECT_TRUE(damage->repairNow) << "the wish stands";
    Hit(1);
    RunFrames();
    EXPECT_GT(Depth(nose), 0) << "until the next damage";
}

// --- normals ---

// Two triangles whose common edge is a seam: vertices 0 and 1 are also 3 and 4.
Ref<Mesh> Seam(Vector3 secondNormal) {
    const Ref<Mesh> mesh = New<Mesh>();
    const Vector3 first = Vector3::Forward();
    // The -0 checks that places are compared as numbers, not by their bits. Both triangles wind
    // the same way and so face the same side.
    mesh->SetPositions({{0, 0, 0}, {0, 1, 0}, {-1, 0, 0}, {-0.f, 0, 0}, {0, 1, 0}, {1, 0, 0}});
    mesh->SetNormals({first, first, first, secondNormal, secondNormal, secondNormal});
    mesh->SetPart(0, {0, 1, 2, 4, 3, 5});
    return mesh;
}

TEST_F(DamageTest, ASmoothSeamStaysSmoothAndAHardEdgeHard) {
    const Ref<MeshFilter> smooth = AddPanel(*car->transform, kNose, Seam(Vector3::Forward()));
    const Ref<MeshFilter> hard = AddPanel(*car->transform, kNose, Seam(Vector3::Right()));
    const auto groups = [](const Mesh& mesh) { return Torvex_Damage::BuildSeamNormalGroups(mesh.Positions(), mesh.Normals()); };
    EXPECT_THAT(groups(*smooth->SharedMesh()), ElementsAre(ElementsAre(0, 3), ElementsAre(1, 4)));
    EXPECT_THAT(groups(*hard->SharedMesh()), IsEmpty());
    Wake();
    Hit(5);
    RunFrames();
    // Exactly equal, not just close: any difference between the two copies of a vertex would show
    // as a crease.
    EXPECT_EQ(smooth->SharedMesh()->Normals()[0], smooth->SharedMesh()->Normals()[3]);
    EXPECT_GT(Angle(smooth->SharedMesh()->Normals()[0], Vector3::Forward()), 20);
    EXPECT_GT(Angle(hard->SharedMesh()->Normals()[0], hard->SharedMesh()->Normals()[3]), 20);
    // Vertex 5 is 1 m from the contact and stays put. Its triangle has tilted, but it keeps the
    // authored normal.
    EXPECT_EQ(hard->SharedMesh()->Normals()[5], Vector3::Right()) << "it has not moved";
}

TEST_F(DamageTest, ANormalTurnsFromTheAuthoredOneAsItsVertexMoves) {
    nose->SharedMesh()->SetNormals(std::vector(81, Vector3::Right()));
    Wake();
    // Moving all vertices alike leaves the sheet flat, so only the distance matters: 900 degrees
    // per metre, until the 90 between authored and computed normal are used up.
    for (const auto [moved, degrees] : {std::pair{0.f, 0.f}, {0.025f, 22.5f}, {0.05f, 45.f}, {0.2f, 90.f}}) {
        // Start from the undamaged shape each time, or the distances would add up.
        damage->damagedMeshData = damage->originalMeshData;
        for (Vector3& vertex : damage->damagedMeshData[0].meshVerts) vertex.z += moved;
        damage->ShowMesh(0);
        EXPECT_NEAR(Angle(nose->SharedMesh()->Normals()[kMiddle], Vector3::Right()), degrees, 0.1f);
    }
    damage->preserveAuthoredNormals = false;
    damage->damagedMeshData = damage->originalMeshData;
    damage->ShowMesh(0);
    EXPECT_EQ(nose->SharedMesh()->Normals()[kMiddle], Vector3::Forward());
}

}  // namespace
