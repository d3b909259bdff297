// What a car meets at 300 km/h: traffic, barriers with seams, thin rails and thin checkpoints.
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "vehicle/test_car.h"

namespace {

// Drives on at its speed, whatever hits it.
struct Cruiser : Component {
    float speed = 0;  // m/s along z
    int hits = 0;
    // The step starts from the body's own position, so the distance is speed times time: 60 km/h
    // gives 16.7 m every second.
    void FixedUpdate() { Get<RigidBody>()->MovePosition(Get<RigidBody>()->Position() + Vector3{0, 0, speed * Time::PhysicsDelta()}); }
    void OnCollisionEnter(const Collision&) { ++hits; }
};
DESCRIBE(Cruiser) {}

struct GateCounter : Component {
    // Kept in order of entry, duplicates included, so that comparing the whole list shows a gate
    // that was missed, met twice or met too early.
    std::vector<std::string> entered;
    void OnTriggerEnter(Collider& other) { entered.push_back(other.object->name); }
};
DESCRIBE(GateCounter) {}

class HighwaySpeedTest : public DriveTest {
protected:
    // Rolls from there, so many degrees to the right of z.
    void Launch(Vector3 from, float degrees, float kmh) {
        // The loops launch many cars, and one left over from the last round would stand in the way
        // of the next.
        if (car) DestroyNow(car->object);
        Spawn("TrackCoupe", from);
        Hold(0);
        RunSeconds(0.3);
        const Quaternion heading = Quaternion::Euler({0, degrees, 0});
        Body().SetRotation(heading);
        // The velocity follows the turned heading, or the car would start in a slide. 300 km/h
        // becomes 83.3 m/s.
        Body().SetVelocity(heading * Vector3::Forward() * (kmh / 3.6f));
    }
    RigidBody& Body() const { return *car->Rigid(); }

    static Ref<SceneObject> Block(Vector3 middle, Vector3 size, Transform* parent = nullptr) {
        Ref<SceneObject> block = SceneObject::Make("Block", parent);
        block->transform->SetPosition(middle);
        block->Add<BoxCollider>()->SetSize(size);
        return block;
    }
    static Ref<Cruiser> Traffic(Vector3 at, float kmh, float mass) {
        // Raised by half its height, so that the box stands on the given point. Its ends are 2.2 m
        // from its middle.
        const Ref<SceneObject> object = Block(at + Vector3{0, 0.75f, 0}, {1.8f, 1.5f, 4.4f});
        const Ref<RigidBody> body = object->Add<RigidBody>();
        body->SetMass(mass);
        body->SetKinematic(true);
        const Ref<Cruiser> cruiser = object->Add<Cruiser>();
        cruiser->speed = kmh / 3.6f;
        return cruiser;
    }

    // A wall along z whose face is at x = 3, in pieces of 4 m.
    static Ref<SceneObject> Wall(bool ofTriangles, float thickness = 0.5f) {
        const Ref<SceneObject> wall = SceneObject::Make("Wall");
        const Ref<CollisionMesh> mesh = New<CollisionMesh>();
        for (int i = 0; i < 100; ++i) {
            const float z = static_cast<float>(i) * 4 - 20;
            // The middle lies half a thickness behind x = 3, so the face stays there for a thin
            // wall as well.
            if (!ofTriangles) Block({3 + thickness / 2, 1.5f, z}, {thickness, 3, 4}, wall->transform);
            mesh->vertices.insert(mesh->vertices.end(), {{3, 0, z}, {3, 3, z}});
            // Even indices are at the foot, odd ones at the top. For i = 1 this gives 0, 2, 1 and
            // 1, 2, 3, whose edges have a cross product along -x, towards the cars.
            if (i > 0) mesh->triangles.insert(mesh->triangles.end(), {2 * i - 2, 2 * i, 2 * i - 1, 2 * i - 1, 2 * i, 2 * i + 1});
        }
        if (ofTriangles) wall->Add<MeshCollider>()->SetMesh(mesh);
        return wall;
    }

    struct Extremes {
        // The barrier test starts at negative x, so a start from 0 would hide where the car really
        // got to.
        float highest = 0, rightmost = -INFINITY;
    };
    Extremes Watch(int frames) {
        Extremes seen;
        for (int i = 0; i < frames; ++i) {
            RunFrames(1);
            // Maxima over all frames, so a short hop counts even if the car has landed again by
            // the end.
            seen = {std::max(seen.highest, Body().Position().y), std::max(seen.rightmost, Body().Position().x)};
        }
        return seen;
    }
};

TEST_F(HighwaySpeedTest, NoCarGoesThroughOrOverTraffic) {
    for (const float mass : {1.f, 1500.f})
        for (const float kmh : {150.f, 300.f})
            for (const float gap : {20.f, 20.4f, 20.8f}) {
                Launch({}, 0, kmh);
                // Made after Launch, which runs for 0.3 s: the traffic would use that time to get
                // 5 m further away.
                const Ref<Cruiser> traffic = Traffic({0.2f, 0, gap}, 60, mass);
                EXPECT_LT(Watch(70).highest, 1.2f) << kmh << " km/h from " << gap;
                EXPECT_LT(Body().Position().z, traffic->transform->Position().z - 3) << kmh << " km/h from " << gap;
                DestroyNow(traffic->object);
            }
}

TEST_F(HighwaySpeedTest, OncomingCornersMeetAt600KmH) {
    for (const float aside : {0.8f, 1.2f, 1.5f, 1.65f})
        for (const float gap : {30.f, 30.8f, 31.6f, 32.4f}) {
            Launch({}, 0, 300);
            // They close at 166.7 m/s, 2.8 m in a frame at 60 frames a second. The four gaps
            // spread the first contact over 2.4 m of that.
            const Ref<Cruiser> traffic = Traffic({aside, 0, gap}, -300, 1500);
            RunFrames(20);
            EXPECT_GT(traffic->hits, 0);
            EXPECT_LT(Body().Velocity().z, 65) << aside << " m aside, from " << gap;
            DestroyNow(traffic->object);
        }
}

TEST_F(HighwaySpeedTest, ACarSlidesAlongTheSeamsOfAWall) {
    for (const bool ofTriangles : {false, true}) {
        const Ref<SceneObject> wall = Wall(ofTriangles);
        for (const float degrees : {2.f, 5.f, 10.f, 15.f})
            for (const float kmh : {120.f, 210.f, 300.f}) {
                SCOPED_TRACE(Format("{0} degrees at {1} km/h, triangles: {2}", degrees, kmh, ofTriangles));
                // The start moves along z with the angle, from 0.6 m to 4.5 m, so the cars don't
                // all meet the wall at the same distance from a seam.
                Launch({1.4f, 0, degrees * 0.3f}, degrees, kmh);
                const Extremes seen = Watch(60);
                EXPECT_GT(Body().Velocity().z * 3.6f, kmh * 0.65f);
                EXPECT_LT(seen.highest, 0.6f);
                EXPECT_LT(seen.rightmost, 2.4f);
            }
        DestroyNow(wall);
    }
}

TEST_F(HighwaySpeedTest, AThinBarrierHoldsAtAnyAngle) {
    for (const bool ofTriangles : {false, true}) {
        const Ref<SceneObject> wall = Wall(ofTriangles, 0.1f);
        for (const float degrees : {30.f, 50.f, 70.f, 90.f})
            for (const float kmh : {200.f, 330.f, 600.f}) {
                // At 600 km/h a car covers 2.8 m in a frame, 28 times the thickness of the boxes.
                // The slowest approach, 30 degrees at 200 km/h, needs 0.3 s for its 8.3 m, and 30
                // frames leave time for it.
                Launch({-5 - degrees * 0.011f, 0, 0}, degrees, kmh);
                SCOPED_TRACE(Format("{0} degrees at {1} km/h, triangles: {2}", degrees, kmh, ofTriangles));
                const Extremes seen = Watch(30);
                EXPECT_LT(seen.rightmost, 3);
                EXPECT_LT(seen.highest, 1.5f);
            }
        DestroyNow(wall);
    }
}

TEST_F(HighwaySpeedTest, AThinTriggerMissesNoThinCheckpoint) {
    std::vector<std::string> names;
    for (int i = 0; i < 100; ++i) {
        const Ref<SceneObject> gate = Block({0, 6, 10 + 2.13f * static_cast<float>(i)}, {30, 2, 0.1f});
        gate->Get<BoxCollider>()->SetTrigger(true);
        names.push_back(gate->name = std::to_string(i));
    }
    Launch({}, 0, 300);
    // Hung on the car only after Launch has made it. Feeler and gate overlap along just 0.3 m,
    // while the car covers about 1.4 m in a frame, so looking only at the places where frames end
    // would miss most gates.
    const Ref<SceneObject> feeler = Block({0, 6, 0}, {1, 1, 0.2f}, car->transform);
    feeler->Get<BoxCollider>()->SetTrigger(true);
    const Ref<GateCounter> counter = feeler->Add<GateCounter>();
    RunSeconds(4);
    EXPECT_EQ(counter->entered, names);
}

}  // namespace
