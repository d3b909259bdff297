/*
 * Runs small scenes through the physics world and compares the outcome with hand calculations. The
 * fixture lays a ground and builds objects from a form, an optional body and a Listener, which
 * records contact and trigger messages until Heard takes them. Tests set velocities or forces, let
 * frames or seconds pass and then read transforms, bodies or query results. Queries and several
 * setters are checked without a frame in between, because they must act at once. The last tests
 * change the world from within callbacks and compare two equal runs exactly.
 */
#include "engine/physics/physics.h"

#include "engine/math/random.h"
#include "engine/physics/collision.h"
#include "engine/physics/configurable_joint.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

namespace {

using testing::ElementsAre;

// Writes down what it hears.
struct Listener : Component {
    std::vector<std::string> heard;
    float impulse = 0;
    Vector3 normal, relativeVelocity;
    void OnCollisionEnter(const Collision& collision) {
        heard.push_back("hit " + collision.object->name);
        impulse = collision.impulse.Length();
        // The vector values are those of the latest hit and stay after Heard has emptied the list,
        // so a test may read them afterwards.
        normal = collision.contacts[0].normal;
        relativeVelocity = collision.relativeVelocity;
    }
    void OnCollisionExit(const Collision& collision) { heard.push_back("left " + collision.object->name); }
    void OnTriggerEnter(Collider& other) { heard.push_back("in " + other.object->name); }
    void OnTriggerExit(Collider& other) { heard.push_back("out " + other.object->name); }
};
DESCRIBE(Listener) {}

class PhysicsTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        ground = SceneObject::Make("Ground");
        ground->Add<GroundCollider>();
    }
    template <class Form>
    static Ref<SceneObject> Thing(std::string name, Vector3 position, bool moves = true) {
        // The object is made inactive and switched on once body, form and listener are all in
        // place, so it does not enter the world half built.
        Ref<SceneObject> object = SceneObject::Make(std::move(name), nullptr, false);
        object->transform->SetPosition(position);
        if (moves) object->Add<RigidBody>();
        object->Add<Form>();
        object->Add<Listener>();
        object->SetActive(true);
        return object;
    }
    static Ref<SceneObject> Box(std::string name, Vector3 position, bool moves = true) {
        return Thing<BoxCollider>(std::move(name), position, moves);
    }
    static std::vector<std::string> Heard(const Ref<SceneObject>& object) {
        // Taking the list also empties it. A second call returns what has been heard since the
        // first, and a call with an unused result discards what came before.
        return std::exchange(object->Get<Listener>()->heard, {});
    }
    static float Height(const Ref<SceneObject>& object) { return object->transform->Position().y; }

    Ref<SceneObject> ground;
};

Ref<CollisionMesh> Slab() {
    Ref<CollisionMesh> mesh = New<CollisionMesh>();
    mesh->vertices = {{-5, 0, -5}, {-5, 0, 5}, {5, 0, 5}, {5, 0, -5}};
    // Both triangles share the diagonal from (-5, -5) to (5, 5), and their winding makes them face
    // up. From below the slab is not hit.
    mesh->triangles = {0, 1, 2, 0, 2, 3};
    return mesh;
}

TEST_F(PhysicsTest, ThingsFallAndComeToRestOnWhatStands) {
    Ref<SceneObject> box = Box("Box", {0, 2, 0});
    Ref<SceneObject> ball = Thing<SphereCollider>("Ball", {3, 2, 0});
    Ref<SceneObject> capsule = Thing<CapsuleCollider>("Capsule", {6, 2, 0});
    // The three moves stay free and the three turns are frozen. Otherwise the capsule could tip
    // over, and its middle would not rest at height 1.
    capsule->Get<RigidBody>()->SetFrozen(false, false, false, true, true, true);

    Ref<SceneObject> table = SceneObject::Make("Table");
    table->transform->SetPosition({20, 1, 0});
    table->Add<MeshCollider>()->SetMesh(Slab());
    Ref<SceneObject> onTable = Box("On the table", {20, 3, 0});
    Ref<SceneObject> hull = SceneObject::Make("Hull", nullptr, false);
    hull->transform->SetPosition({23, 3, 0});
    hull->Add<RigidBody>();
    Ref<CollisionMesh> cube = New<CollisionMesh>();
    // The three low bits of i choose the signs of x, y and z: i = 5 gives (0.5, -0.5, 0.5). The
    // mesh has corners but no triangles, and still has to carry a moving body.
    for (int i = 0; i < 8; ++i)
        cube->vertices.push_back(Vector3{i & 1 ? 1.f : -1.f, i & 2 ? 1.f : -1.f, i & 4 ? 1.f : -1.f} * 0.5f);
    hull->Add<MeshCollider>()->SetMesh(cube);
    hull->SetActive(true);

    RunSeconds(0.5);
    // Free fall for 0.5 s covers 1.23 m, so the box is near 0.77 and has not reached its resting
    // height of 0.5. The tolerance leaves room for movement in steps.
    EXPECT_NEAR(Height(box), 2 - 9.81 * 0.25 / 2, 0.15);
    RunSeconds(4);
    EXPECT_NEAR(Height(box), 0.5, 0.01);
    EXPECT_NEAR(Height(ball), 0.5, 0.01);
    EXPECT_NEAR(Height(capsule), 1, 0.01);
    // The slab lies at 1 and half a box is 0.5. The hull, which is a cube of the same size, comes
    // to the same height.
    EXPECT_NEAR(Height(onTable), 1.5, 0.02);
    EXPECT_NEAR(Height(hull), 1.5, 0.03);
    EXPECT_TRUE(box->Get<RigidBody>()->IsSleeping());
}

TEST_F(PhysicsTest, ContactsAreToldToBothSidesWithTheirImpulse) {
    Ref<SceneObject> wall = Box("Wall", {0, 0.5f, 10}, false);
    Ref<SceneObject> box = Box("Box", {0, 0.5f, 5});
    box->Get<RigidBody>()->SetMass(10);
    RunFrames(3);
    // The box has met the ground by now. That message is thrown away, so the next list holds what
    // the push causes.
    Heard(box);
    box->Get<RigidBody>()->SetVelocity({0, 0, 20});
    RunSeconds(0.5);
    EXPECT_THAT(Heard(box), ElementsAre("hit Wall"));
    EXPECT_THAT(Heard(wall), ElementsAre("hit Box"));
    // Friction over the 4 m to the wall takes about 1 m/s from the 20. Stopping 10 kg at 19 m/s
    // needs an impulse of 190.
    EXPECT_NEAR(box->Get<Listener>()->impulse, 190, 20);
    // The normal points towards the one who listens: the box stands on the near side of the wall,
    // so it hears -z. The relative velocity is that of the other as seen by the listener, so the
    // wall hears +19.
    EXPECT_NEAR(box->Get<Listener>()->normal.z, -1, 0.01);
    EXPECT_NEAR(wall->Get<Listener>()->relativeVelocity.z, 19, 1);
    box->Get<RigidBody>()->SetVelocity({0, 0, -5});
    RunSeconds(0.2);
    EXPECT_THAT(Heard(wall), ElementsAre("left Box"));
}

TEST_F(PhysicsTest, TriggersReportInTheOrderOfCreationAndStopNothing) {
    Ref<SceneObject> gate = Box("Gate", {0, 0.5f, 3}, false), second = Box("Second", {0, 0.5f, 3}, false);
    gate->Get<Collider>()->SetTrigger(true);
    second->Get<Collider>()->SetTrigger(true);
    Ref<SceneObject> ball = Thing<SphereCollider>("Ball", {0, 0.5f, 0});
    Ref<SceneObject> feeler = SceneObject::Make("Feeler", ball->transform);
    // The feeler has no body of its own and moves with the ball's. What it touches is therefore
    // told to the ball as well.
    feeler->Add<SphereCollider>()->SetTrigger(true);
    RunFrames(3);
    Heard(ball);
    ball->Get<RigidBody>()->SetVelocity({0, 0, 10});
    RunSeconds(1);
    EXPECT_GT(ball->transform->Position().z, 6);
    // Each gate appears twice, once for the ball's own collider and once for the feeler's. Two
    // triggers thus report each other too, and Gate comes before Second though both stand in the
    // same place.
    EXPECT_THAT(Heard(ball),
                ElementsAre("in Gate", "in Gate", "in Second", "in Second", "out Gate", "out Gate", "out Second", "out Second"));
    EXPECT_THAT(Heard(gate), ElementsAre("in Ball", "in Feeler", "out Ball", "out Feeler"));
}

TEST_F(PhysicsTest, LayersPairsAndExclusionsLetThingsThrough) {
    struct Case {
        const char* name;
        // Each case has a way to part the two objects and a way to undo it. The undoing matters
        // beyond its own case, since ignored layers belong to the whole world and would let the
        // next case's box fall at the start. The pair is rejoined with its colliders swapped, as
        // their order must not count.
        std::function<void(SceneObject&falling, SceneObject&floor)> separate, join;
    };
    const std::vector<Case> cases{
        {"layers", [](auto&, auto&) { Physics::IgnoreLayers(3, 4); }, [](auto&, auto&) { Physics::IgnoreLayers(3, 4, false); }},
        {"pairs", [](auto& a, auto& b) { Physics::IgnorePair(*a.template Get<Collider>(), *b.template Get<Collider>()); },
         [](auto& a, auto& b) { Physics::IgnorePair(*b.template Get<Collider>(), *a.template Get<Collider>(), false); }},
        {"exclusions", [](auto& a, auto&) { a.template Get<Collider>()->excludedLayers = 1 << 4; },
         [](auto& a, auto&) { a.template Get<Collider>()->excludedLayers = 0; }},
        {"the body's exclusions", [](auto& a, auto&) { a.template Get<RigidBody>()->excludedLayers = 1 << 4; },
         [](auto& a, auto&) { a.template Get<RigidBody>()->excludedLayers = 0; }},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        Ref<SceneObject> floor = Box("Floor", {0, 5, 0}, false), falling = Box("Falling", {0, 6, 0});
        floor->layer = 4;
        falling->layer = 3;
        RunSeconds(0.3);
        // The box rests on the floor's top at 5.5, so its middle is at 6. This shows that the two
        // do collide before they are parted.
        EXPECT_NEAR(Height(falling), 6, 0.02);
        one.separate(*falling, *floor);
        floor->SetActive(false);  // switching off and on forgets nothing
        floor->SetActive(true);
        RunSeconds(0.2);
        // 0.2 s of falling is about 0.2 m, which brings the box to 5.8, inside the floor.
        EXPECT_LT(Height(falling), 5.95);
        RayHit hit;
        EXPECT_TRUE(Physics::Raycast({{0, 9, 0}, {0, -1, 0}}, hit, 10, 1 << 4));  // queries still see it
        // The box is put back at rest before the two are joined again. If they were still parted,
        // it would be down at about 5.56 after 0.3 s.
        falling->Get<RigidBody>()->SetPosition({0, 6, 0});
        falling->Get<RigidBody>()->SetVelocity({});
        one.join(*falling, *floor);
        RunSeconds(0.3);
        EXPECT_NEAR(Height(falling), 6, 0.02);
        DestroyNow(floor);
        DestroyNow(falling);
    }
}

TEST_F(PhysicsTest, QueriesFindWhatIsThere) {
    Ref<SceneObject> box = Box("Box", {0, 1, 10}, false), ball = Thing<SphereCollider>("Ball", {0, 1, 20}, false);
    Ref<SceneObject> gate = Box("Gate", {0, 1, 5}, false);
    gate->Get<Collider>()->SetTrigger(true);
    box->layer = 7;

    RayHit hit;
    // The direction has length 2 on purpose: distances must come out in world units and not in
    // multiples of the direction. The box at 10 begins at 9.5, and that is what is expected.
    Ray ray{{0, 1, 0}, {0, 0, 2}};
    ASSERT_TRUE(Physics::Raycast(ray, hit, 100));
    EXPECT_EQ(hit.collider, box->Get<Collider>());
    EXPECT_NEAR(hit.distance, 9.5, 1e-4);
    EXPECT_NEAR(hit.normal.z, -1, 1e-4);
    EXPECT_FALSE(Physics::Raycast(ray, hit, 9));
    // The mask leaves out layer 7, the box's own, so the ray goes on to the ball, whose surface
    // begins at 20 - 0.5.
    ASSERT_TRUE(Physics::Raycast(ray, hit, 100, ~(1u << 7)));
    EXPECT_NEAR(hit.distance, 19.5, 1e-3);
    // The gate at 5 is nearest on this line, but triggers are passed over unless they are asked
    // for.
    ASSERT_TRUE(Physics::Raycast(ray, hit, 100, kAllLayers, Triggers::Include));
    EXPECT_EQ(hit.collider->object, gate.Get());
    // The path runs 0.3 beside the box's edge at x = 0.5. A sphere of radius 0.5 touches that edge
    // when its middle is 0.4 before it, since 0.5² - 0.3² = 0.4², hence 9.5 - 0.4 = 9.1.
    ASSERT_TRUE(Physics::SphereCast({{0.8f, 1, 0}, {0, 0, 1}}, 0.5f, hit, 100));
    EXPECT_EQ(hit.collider->object, box.Get());
    EXPECT_NEAR(hit.distance, 9.1, 0.05);  // it meets the edge
    ASSERT_TRUE(Physics::BoxCast(ray, {0.5f, 0.5f, 0.5f}, {}, hit, 100));
    // Half of the moving box and half of the standing one come off the 10 between their middles.
    EXPECT_NEAR(hit.distance, 9, 0.02);
    // The sphere starts out overlapping the box, which counts as a hit at distance 0.
    ASSERT_TRUE(Physics::SphereCast({{0, 1, 9.6f}, {0, 0, 1}}, 0.5f, hit, 100));
    EXPECT_EQ(hit.distance, 0);

    std::array<RayHit, 8> hits;
    EXPECT_EQ(Physics::RaycastAll(ray, hits, 100), 2);
    // The room in the span limits the count: two are on the line, but one fits.
    EXPECT_EQ(Physics::RaycastAll(ray, std::span(hits).first(1), 100), 1);
    std::array<Ref<Collider>, 8> found;
    // The box's top is at 1.5, which is 0.5 below the middle of the sphere. 0.6 reaches it and 0.4
    // does not.
    EXPECT_EQ(Physics::OverlapSphere({0, 2, 10}, 0.6f, found), 1);
    EXPECT_EQ(Physics::OverlapSphere({0, 2, 10}, 0.4f, found), 0);
    // The box spans z from 5.3 to 9.7 and so dips 0.2 into both the gate, which ends at 5.5, and
    // the box, which begins at 9.5.
    EXPECT_EQ(Physics::OverlapBox({0, 1, 7.5f}, {0.2f, 0.2f, 2.2f}, {}, found, kAllLayers, Triggers::Include), 2);
    EXPECT_NEAR(box->Get<Collider>()->ClosestPoint({0, 1, 0}).z, 9.5, 1e-3);
    EXPECT_NEAR(ball->Get<Collider>()->ClosestPoint({0, 1, 30}).z, 20.5, 1e-3);
    // A point inside the collider is its own closest point and is not moved to the surface.
    EXPECT_EQ(box->Get<Collider>()->ClosestPoint({0, 1, 10.1f}), Vector3(0, 1, 10.1f));

    Ref<SceneObject> table = SceneObject::Make("Table");
    table->transform->SetPosition({50, 2, 0});
    table->Add<MeshCollider>()->SetMesh(Slab());
    ASSERT_TRUE(Physics::Raycast({{51, 9, 1}, {0, -1, 0}}, hit, 100));
    EXPECT_NEAR(hit.point.y, 2, 1e-3);
    EXPECT_NEAR(hit.normal.y, 1, 1e-3);
    ASSERT_TRUE(Physics::Raycast({{51, 1, 1}, {0, 1, 0}}, hit, 100) == false) << "the back of a face is no hit";
    EXPECT_NEAR(table->Get<Collider>()->GetBounds().Size().x, 10, 0.1);
}

TEST_F(PhysicsTest, RaysThatGoDownMeetWhatStandsThereNow) {
    auto height = [](Vector3 at) {
        RayHit hit;
        // -100 stands for no hit within 20 m, a height that none of the expectations could take
        // for a real one.
        return Physics::Raycast({at, -Vector3::Up()}, hit, 20) ? hit.point.y : -100;
    };
    const Vector3 at{51, 9, 1};
    EXPECT_NEAR(height(at), 0, 1e-3);
    Ref<SceneObject> table = SceneObject::Make("Table"), shelf = Box("Shelf", {51, 6, 1}, false);
    table->transform->SetPosition({50, 2, 0});
    table->Add<MeshCollider>()->SetMesh(Slab());
    EXPECT_NEAR(height(at), 6.5, 1e-3);
    shelf->transform->SetPosition({53, 6, 1});
    // No frame passes here, so the moved transform has to be handed to the physics world before
    // the rays can meet the shelf in its new place.
    Physics::SyncTransforms();
    EXPECT_NEAR(height(at), 2, 1e-3);
    EXPECT_NEAR(height(at + Vector3{2, 0, 0}), 6.5, 1e-3);
    // The places with x equal to z lie on the diagonal that both triangles share, where a ray
    // could slip between them. The others cross it or run 0.01 inside the slab's edge.
    for (float aside = -4.9f; aside <= 5; aside += 0.7f)  // also on the seam of its triangles
        for (const Vector3 place : {Vector3{50 + aside, 5, aside}, Vector3{50 + aside, 5, -aside}, Vector3{50 + aside, 5, 4.99f}})
            EXPECT_NEAR(height(place), 2, 1e-3) << place.x << " " << place.z;

    Ref<CollisionMesh> slope = Slab();
    // The slab now rises by 1 in 5 along x. The ray comes down at local x = 1 and finds 2 + 0.2;
    // after the half turn it is at local x = -1 and finds 2 - 0.2.
    for (Vector3& corner : slope->vertices) corner.y = corner.x / 5;
    table->Get<MeshCollider>()->SetMesh(slope);
    EXPECT_NEAR(height(at), 2.2, 1e-3);
    table->transform->SetRotation(Quaternion::Euler({0, 180, 0}));
    Physics::SyncTransforms();
    EXPECT_NEAR(height(at), 1.8, 1e-3);
    table->SetActive(false);
    EXPECT_NEAR(height(at), 0, 1e-3);
}

TEST_F(PhysicsTest, KinematicBodiesGoWhereTheyAreToldAndPush) {
    Ref<SceneObject> ram = Box("Ram", {0, 0.5f, 0}), box = Box("Box", {0, 0.5f, 2});
    Ref<RigidBody> body = ram->Get<RigidBody>();
    body->SetKinematic(true);
    for (int i = 0; i < 60; ++i) {
        // The target is counted from where the body is now. A frame without a physics step repeats
        // the same target instead of adding to it, so the way covered is checked against 2 and not
        // against the full 3.
        body->MovePosition({0, 0.5f, body->Position().z + 0.05f});
        RunFrames(1);
    }
    EXPECT_GT(ram->transform->Position().z, 2);
    // Two unit boxes that touch have their middles 1 apart. The 0.05 allows for a slight overlap
    // while pushing.
    EXPECT_GT(box->transform->Position().z, ram->transform->Position().z + 0.95);
    body->SetKinematic(false);
    body->SetVelocity({0, 5, 0});
    RunSeconds(0.2);
    EXPECT_GT(Height(ram), 1);
}

TEST_F(PhysicsTest, ABodyThatIsSetFreeForgetsWhereItWasToldToGo) {
    Ref<SceneObject> box = Box("Box", {0, 0.5f, 0});
    Ref<RigidBody> body = box->Get<RigidBody>();
    body->SetKinematic(true);
    RunFrames(2);
    body->MovePosition({0, 0.5f, 1});
    // The target at z = 1 is still waiting when the body is set free, for no frame has run since.
    // If it were kept, the body would leave 20 for it once it is kinematic again.
    body->SetKinematic(false);
    body->SetPosition({0, 0.5f, 20});
    body->SetKinematic(true);
    RunFrames(3);
    EXPECT_NEAR(body->Position().z, 20, 0.01);
}

TEST_F(PhysicsTest, TheTransformFollowsBetweenTheSteps) {
    Ref<SceneObject> box = Box("Box", {0, 50, 0});
    Ref<RigidBody> body = box->Get<RigidBody>();
    body->SetUsesGravity(false);
    body->SetInterpolation(Interpolation::Interpolate);
    body->SetVelocity({0, 0, 60});
    RunSeconds(0.5);
    float last = box->transform->Position().z;
    // At 60 m/s a frame of 1/60 s is 1 m. Without interpolation the transform would move by whole
    // physics steps, and the way per frame would be uneven if steps and frames differ in length.
    for (int i = 0; i < 30; ++i) {
        RunFrames(1);
        float now = box->transform->Position().z;
        EXPECT_NEAR(now - last, 1, 0.01);
        last = now;
    }
    // This also takes z back to 0 while the velocity stays. Two frames at 60 m/s then bring it to
    // about 2, which is why z must be below 3.
    box->transform->SetPosition({0, 80, 0});  // whoever moves the transform moves the body
    RunFrames(2);
    EXPECT_NEAR(body->Position().y, 80, 1e-3);
    EXPECT_LT(body->Position().z, 3);
}

TEST_F(PhysicsTest, SleepersStayWhereTheyAreUntilSomethingTouchesThem) {
    const Ref<SceneObject> sleeper = Box("Sleeper", {0, 5, 0}), other = Box("Other", {0.6f, 8, 0});
    sleeper->Get<RigidBody>()->Sleep();  // at once: it has not been in a step yet
    // The other box has 2 m to fall before it meets the sleeper, which takes about 0.64 s. At 0.5
    // s the sleeper must hang untouched at exactly 5, and one second later it has been hit and is
    // falling.
    RunSeconds(0.5);
    EXPECT_EQ(Height(sleeper), 5);
    RunSeconds(1);
    EXPECT_LT(Height(sleeper), 4);
}

TEST_F(PhysicsTest, ForcesActByTheirModes) {
    Ref<SceneObject> box = Box("Box", {0, 50, 0});
    Ref<RigidBody> body = box->Get<RigidBody>();
    body->SetUsesGravity(false);
    body->SetAngularDamping(0);
    body->SetMass(4);
    body->AddForce({8, 0, 0}, ForceMode::Impulse);
    body->AddForce({0, 3, 0}, ForceMode::VelocityChange);
    // These two modes show in the velocity at once, without a step: 8 / 4 kg = 2, and 3 as given
    // whatever the mass.
    EXPECT_NEAR(body->Velocity().x, 2, 1e-5);
    EXPECT_NEAR(body->Velocity().y, 3, 1e-5);
    body->AddForce({0, 0, 100}, ForceMode::Acceleration);
    // A plain force is divided by the mass, 400 / 4 = 100, and joins the acceleration of 100. Both
    // wait for the next step, so the loop runs frames until the first one has acted.
    body->AddForce({0, 0, 400});
    float step = Time::PhysicsDelta();
    while (body->Velocity().z == 0) RunFrames(1);
    EXPECT_NEAR(body->Velocity().z, 200 * step, 1e-3);

    // A solid unit cube has m * (1 + 1) / 12 about each axis, here 4 / 6.
    EXPECT_NEAR(body->InertiaTensor().x, 4 / 6.f, 1e-3);
    EXPECT_TRUE(body->HasAutomaticInertia());
    body->SetInertiaTensor({1, 2, 4});
    // The second entry of the tensor belongs to y: 4 / 2 gives 2 radians a second.
    body->AddTorque({0, 4, 0}, ForceMode::Impulse);
    EXPECT_NEAR(body->AngularVelocity().y, 2, 1e-4);
    body->SetCenterOfMass({0, -0.2f, 0});
    EXPECT_NEAR(body->WorldCenterOfMass().y, Height(box) - 0.2f, 1e-4);
    body->ResetInertiaTensor();
    EXPECT_NEAR(body->InertiaTensor().y, 4 / 6.f, 1e-3);
}

TEST_F(PhysicsTest, FastBodiesDoNotPassThroughThinWalls) {
    Ref<SceneObject> wall = Box("Wall", {0, 5, 20}, false);
    wall->Get<BoxCollider>()->SetSize({10, 10, 0.1f});
    Ref<SceneObject> ball = Thing<SphereCollider>("Ball", {0, 5, 0});
    // At 200 m/s the ball covers 3.3 m in 1/60 s, three times its own width and the wall's
    // together. A look at its place after such a stretch could find it beyond the wall without any
    // overlap.
    ball->Get<RigidBody>()->SetCollisionDetection(CollisionDetection::Continuous);
    RunFrames(2);
    ball->Get<RigidBody>()->SetVelocity({0, 0, 200});
    RunSeconds(0.5);
    EXPECT_LT(ball->transform->Position().z, 20);
}

TEST_F(PhysicsTest, JointsHoldAndBreak) {
    Ref<SceneObject> post = Box("Post", {0, 5, 0}), hanging = Box("Hanging", {0, 5, 1.2f});
    post->Get<RigidBody>()->SetKinematic(true);
    Ref<ConfigurableJoint> joint = hanging->Add<ConfigurableJoint>();
    joint->connectedBody = post->Get<RigidBody>();
    joint->anchor = {0, 0, -0.6f};
    // The moves are locked and the turns are not, so the box swings down about the anchor at (0,
    // 5, 0.6) while that point stays in place.
    joint->xMotion = joint->yMotion = joint->zMotion = JointMotion::Locked;
    RunSeconds(3);
    EXPECT_NEAR(Distance(hanging->transform->ToWorld({0, 0, -0.6f}), {0, 5, 0.6f}), 0, 0.05);
    EXPECT_LT(Height(hanging), 4.9);
    joint->breakForce = 5;
    RunSeconds(3);
    // The joint is destroyed when it breaks, and a reference to something destroyed tests as
    // false.
    EXPECT_FALSE(joint);
    EXPECT_LT(Height(hanging), 1);
}

TEST_F(PhysicsTest, AJointMayPullAtOneBodyAloneAndPutItBack) {
    const Ref<RigidBody> carrier = Box("Carrier", {0, 5, 0})->Get<RigidBody>(), load = Box("Load", {0, 5, 2})->Get<RigidBody>();
    carrier->SetUsesGravity(false);
    carrier->SetVelocity({3, 0, 0});
    const Ref<ConfigurableJoint> joint = load->object->Add<ConfigurableJoint>();
    joint->connectedBody = carrier;
    joint->movesConnectedBody = false;
    joint->xMotion = joint->yMotion = joint->zMotion = JointMotion::Locked;
    const auto gap = [&] { return Distance(load->Position() - carrier->Position(), {0, 0, 2}); };
    RunSeconds(1);
    // The carrier must keep its velocity exactly, although the joint holds up the falling load.
    // With pull on both sides it would be dragged down.
    EXPECT_EQ(carrier->Velocity(), (Vector3{3, 0, 0}));
    EXPECT_LT(gap(), 0.01f);

    joint->projectionMode = JointProjection::PositionAndRotation;
    joint->projectionDistance = 0;
    // The wall stands in the carrier's way only, as the load travels 2 m beside it. The load can
    // therefore be stopped by nothing but the joint. At 10 m/s the 2 m gap closes in about 12 of
    // the 30 frames.
    Box("Wall", carrier->Position() + Vector3{3, 0, 0}, false);
    carrier->SetVelocity({10, 0, 0});
    for (int frame = 0; frame < 30; ++frame) {
        RunFrames();
        // The offset is turned with the carrier, since the blow may twist it and the load has to
        // follow in rotation too.
        ASSERT_LT(Distance(load->Position(), carrier->Position() + carrier->Rotation() * Vector3{0, 0, 2}), 0.001f);
    }
    EXPECT_LT(load->Velocity().x, 1) << "it has stopped with its carrier";
}

// Changes the world from within the callbacks, at random.
struct Vandal : Component {
    // These are shared by all Vandals, so a callback on one can reach any other, itself included.
    // The references may point to things already destroyed and have to be tested before use.
    static inline std::vector<Ref<SceneObject>> things;
    static inline int changes = 0;
    void OnCollisionEnter(const Collision& collision) { Change(collision.object); }
    void OnCollisionStay(const Collision& collision) { Change(collision.object); }
    void OnTriggerEnter(Collider& other) { Change(other.object); }
    void Change(Ref<SceneObject> other) {
        ++changes;
        Ref<SceneObject> any = things[static_cast<size_t>(Random::Range(0, static_cast<int>(things.size())))];
        for (const Ref<SceneObject>& thing : {any, other}) {
            Ref<RigidBody> body = thing ? thing->Get<RigidBody>() : nullptr;
            // The first pass may have destroyed the object or the body that the second is about to
            // use, so both are looked up anew.
            if (!body) continue;
            switch (Random::Range(0, 12)) {
                case 0: DestroyNow(thing); break;
                case 1: body->SetKinematic(!body->IsKinematic()); break;
                case 2: Physics::IgnorePair(*thing->Get<Collider>(), *Get<Collider>(), Random::Range(0, 2) == 0); break;
                case 3: body->SetVelocity({Random::Range(-5.f, 5.f), Random::Range(0.f, 9.f), Random::Range(-5.f, 5.f)}); break;
                case 4: thing->SetActive(false); break;
                case 5: thing->SetActive(true); break;
                case 6: thing->Get<BoxCollider>()->SetSize(Vector3::One() * Random::Range(0.3f, 1.5f)); break;
                case 7: thing->Get<Collider>()->SetTrigger(!thing->Get<Collider>()->IsTrigger()); break;
                case 8: DestroyNow(body); break;
                case 9: body->SetPosition({Random::Range(-3.f, 3.f), 4, Random::Range(-3.f, 3.f)}); break;
                case 10:
                    thing->transform->SetParent(
                        any && any != thing && !any->transform->IsChildOf(thing->transform) ? any->transform : nullptr);
                    break;
                default: body->SetMass(Random::Range(0.5f, 20.f)); break;
            }
        }
    }
};
DESCRIBE(Vandal) {}

TEST_F(PhysicsTest, AnythingMayChangeWithinACallback) {
    Random::Seed(7);
    Vandal::changes = 0;
    // The second limit ends the loop if the boxes stop meeting each other. The check after it then
    // fails instead of the test running forever.
    for (int frame = 0; Vandal::changes < 3000 && frame < 20000; ++frame) {
        // What was destroyed or has lost its body is replaced, which keeps 40 in play. Inactive
        // ones stay in the list, as a later callback may switch them on again.
        std::erase_if(Vandal::things, [](const Ref<SceneObject>& thing) { return !thing || !thing->Get<RigidBody>(); });
        while (Vandal::things.size() < 40) {
            Ref<SceneObject> box = Box("Box", {Random::Range(-3.f, 3.f), Random::Range(1.f, 6.f), Random::Range(-3.f, 3.f)});
            box->Add<Vandal>();
            Vandal::things.push_back(box);
        }
        RunFrames(1);
    }
    EXPECT_GE(Vandal::changes, 3000);
    // The list is static and would otherwise carry its references beyond this test.
    Vandal::things.clear();
}

TEST_F(PhysicsTest, TheSameRunIsTheSameToTheLastBit) {
    auto run = [&] {
        std::vector<Ref<SceneObject>> boxes;
        // Neighbours are set less than a box's width apart in all three directions, so they
        // overlap at the start and push each other away. That makes for many contacts whose order
        // could change the outcome.
        for (int i = 0; i < 60; ++i)
            boxes.push_back(Box(
                "Box", {static_cast<float>(i % 4) * 0.7f, 1 + static_cast<float>(i) * 0.6f, static_cast<float>(i % 3) * 0.6f}));
        RunSeconds(5);
        std::vector<Vector3> places;
        for (Ref<SceneObject>& box : boxes) places.push_back(box->transform->Position());
        for (Ref<SceneObject>& box : boxes) DestroyNow(box);
        // The ground is made anew as well, so that the second run also has its ground created
        // before its boxes.
        DestroyNow(ground);
        RunFrames(7);
        ground = SceneObject::Make("Ground");
        ground->Add<GroundCollider>();
        return places;
    };
    auto first = run();
    std::vector<std::unique_ptr<int[]>> clutter;  // other addresses for everything
    for (int i = 0; i < 1000; ++i) clutter.push_back(std::make_unique<int[]>(static_cast<size_t>(i % 97 + 1)));
    // The positions are compared exactly. A result that hung on the order of addresses in memory
    // would differ after the clutter.
    EXPECT_EQ(run(), first);
}

}  // namespace
