/*
 * Measures generated meshes against sizes known beforehand: skins cut from solids, car bodies,
 * wheels, roadside things and the cache that keeps finished meshes. The solids have areas that
 * follow from formulas, while the models are held to a table of sizes and triangle limits. Two
 * helpers count the triangles and those that face against their normals. The cache test writes its
 * own files, so each of its steps relies on what the step before left in the cache.
 */
#include <zlib.h>

#include "engine/assets/asset.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "models/car_body_mesh.h"
#include "models/solid.h"
#include "models/wheel_mesh.h"
#include "engine/storage/files.h"
#include "models/tree_mesh.h"
#include "support/engine_test.h"

namespace {

// Triangles of a part whose front does not look where its vertices' normals say.
int Inverted(const Mesh& mesh) {
    int count = 0;
    for (const Mesh::Part& part : mesh.Parts())
        for (size_t i = 0; i < part.indices.size(); i += 3) {
            const uint32_t a = part.indices[i], b = part.indices[i + 1], c = part.indices[i + 2];
            const Vector3 out = Cross(mesh.Positions()[b] - mesh.Positions()[a], mesh.Positions()[c] - mesh.Positions()[a]);
            // Slivers with almost no area have no dependable direction and are passed over. Just
            // the sign of the product matters, so the three normals are summed and not averaged.
            if (out.Length() > 1e-6f && Dot(out, mesh.Normals()[a] + mesh.Normals()[b] + mesh.Normals()[c]) < 0) ++count;
        }
    return count;
}

int Triangles(const Mesh& mesh) {
    size_t indices = 0;
    for (const Mesh::Part& part : mesh.Parts()) indices += part.indices.size();
    return static_cast<int>(indices / 3);
}

TEST_F(EngineTest, ASkinWrapsASolidAndIsCutExactly) {
    // A solid gives the distance to its surface, negative inside; this one is a ball of radius
    // 0.5.
    const Solid ball = [](Vector3 p) { return p.Length() - 0.5f; };
    Skin skin(ball, {{}, Vector3::One() * 0.6f}, 0.06f);
    // A cylinder of radius 0.2 along z meets the ball at both ends, so the painted part is two
    // caps.
    skin.Paint(1, [](Vector3 p) { return std::hypot(p.x, p.y) - 0.2f; });
    Mesh mesh;
    skin.AddTo(mesh, 0);
    float area = 0, painted = 0;
    for (size_t part = 0; part < 2; ++part) {
        const std::vector<uint32_t>& indices = mesh.Parts()[part].indices;
        for (size_t i = 0; i < indices.size(); i += 3) {
            const Vector3 a = mesh.Positions()[indices[i]], b = mesh.Positions()[indices[i + 1]],
                          c = mesh.Positions()[indices[i + 2]];
            (part == 0 ? area : painted) += Cross(b - a, c - a).Length() / 2;
        }
    }
    // A cap's area is 2 * pi * r * h. Here h = 0.5 - sqrt(0.21) = 0.042, so the two caps have
    // about 0.26 together.
    const float cap = 2 * kPi * 0.5f * (0.5f - std::sqrt(0.25f - 0.04f)) * 2;  // of two caps
    EXPECT_NEAR(painted, cap, cap * 0.02f);
    // Painted and unpainted parts must add up to the whole ball, 4 * pi * 0.25 = pi, with no gap
    // or overlap along the cut.
    EXPECT_NEAR(area + painted, kPi, 0.03f);
    EXPECT_EQ(Inverted(mesh), 0);
}

TEST_F(EngineTest, ASunkRegionLiesDeeperWithinWalls) {
    Skin skin([](Vector3 p) { return p.Length() - 0.5f; }, {{}, Vector3::One() * 0.6f}, 0.06f);
    // The second term limits the hole to positive z, so one cap is sunk and not both.
    const Solid hole = [](Vector3 p) { return std::max(std::hypot(p.x, p.y) - 0.2f, -p.z); };
    skin.Paint(1, hole, {0, 0, -0.1f});
    skin.MoveLayers(2);
    Mesh mesh;
    skin.AddTo(mesh, 0);
    for (uint32_t at : mesh.Parts()[1].indices) {
        const Vector3 place = mesh.Positions()[at];
        // Undoing the shift of 0.1 must bring each corner of the sunk part back onto the ball.
        EXPECT_NEAR((place + Vector3{0, 0, 0.1f}).Length(), 0.5f, 0.003f);
    }
    float walls = 0;
    const std::vector<uint32_t>& indices = mesh.Parts()[2].indices;
    for (size_t i = 0; i < indices.size(); i += 3) {
        const Vector3 a = mesh.Positions()[indices[i]];
        walls += Cross(mesh.Positions()[indices[i + 1]] - a, mesh.Positions()[indices[i + 2]] - a).Length() / 2;
    }
    // The wall is a ring around the hole: circumference 2 * pi * 0.2 times depth 0.1, about 0.126.
    EXPECT_NEAR(walls, 2 * kPi * 0.2f * 0.1f, 0.004f);
    EXPECT_EQ(Inverted(mesh), 0);
}

TEST_F(EngineTest, CarsHaveTheirSizeAndAllTheirParts) {
    const struct {
        const char* name;
        Vector3 size;  // without the mirrors
    } cars[] = {{"SaloonBodyMesh", {1.84f, 1.39f, 4.5f}},
                {"HatchBodyMesh", {1.78f, 1.47f, 4.05f}},
                {"SportBodyMesh", {1.96f, 1.17f, 4.5f}},
                {"SuvBodyMesh", {1.94f, 1.74f, 4.7f}},
                {"VanBodyMesh", {2.0f, 2.25f, 5.3f}}};
    for (const auto& car : cars) {
        SCOPED_TRACE(car.name);
        const Ref<CarBodyMesh> body = Assets::Load<CarBodyMesh>(car.name);
        ASSERT_TRUE(body);
        EXPECT_NEAR(body->GetBounds().Size().z, car.size.z, 0.06f);
        EXPECT_NEAR(body->GetBounds().High().y, car.size.y, 0.03f);
        EXPECT_NEAR(body->GetBounds().center.x, 0, 0.005f);
        // The width comes from the wheel arches because the bounds also take in the mirrors.
        EXPECT_NEAR(body->archReach * 2, car.size.x, 0.03f);
        // The size that is known before the skin is made, and is all that runs without a picture need.
        const Bounds told = body->GetBounds();
        ASSERT_GT(body->Parts().size(), static_cast<size_t>(CarPart::Plate));  // those behind it only where a car has them
        // This measures the finished corners and replaces the bounds, which is why the earlier
        // ones were copied first.
        body->FitBounds();
        EXPECT_LT((told.Low() - body->GetBounds().Low()).Length(), 0.06f);
        EXPECT_LT((told.High() - body->GetBounds().High()).Length(), 0.06f);
        for (const Mesh::Part& part : body->Parts()) EXPECT_FALSE(part.indices.empty());
        // Up to half a percent may face the wrong way: of 40,000 triangles, fewer than 200.
        EXPECT_LT(Inverted(*body), Triangles(*body) / 200);
        EXPECT_LT(Triangles(*body), 60'000);
        EXPECT_LT(Triangles(*Assets::Load<Mesh>(car.name + std::string("Far"))), 17'000);
        EXPECT_LT(Triangles(*Assets::Load<Mesh>(car.name + std::string("Farthest"))), 7'000);
    }
}

TEST_F(EngineTest, AWheelTurnsAroundItsMiddle) {
    const Ref<WheelMesh> wheel = Assets::Load<WheelMesh>("SportWheelMesh");
    ASSERT_TRUE(wheel);
    EXPECT_NEAR(wheel->GetBounds().Size().y, wheel->radius * 2, 0.005f);
    // A middle off the axis would make the wheel wobble as it turns.
    EXPECT_NEAR(wheel->GetBounds().center.y, 0, 0.002f);
    EXPECT_LT(Triangles(*wheel), 20'000);
}

TEST_F(EngineTest, WhatStandsBesideRoadsLooksOutwardsAndStaysSmall) {
    const struct {
        const char* name;
        float height;
        int triangles;
    } things[] = {{"Oak", 8.5f, 12'000},      {"Fir", 10, 9'000},           {"Bush", 1.5f, 4'000}, {"TownHouse", 19, 100},
                  {"GlassTower", 94, 300},    {"FamilyHouse", 10, 100},     {"LampPost", 8, 600},  {"GuardRail", 0.73f, 100},
                  {"TrafficCone", 0.7f, 400}, {"TrafficLight", 3.2f, 2'000}};
    for (const auto& thing : things) {
        SCOPED_TRACE(thing.name);
        const Ref<Mesh> mesh = Assets::Load<Mesh>(thing.name + std::string("Mesh"));
        ASSERT_TRUE(mesh);
        EXPECT_NEAR(mesh->GetBounds().High().y, thing.height, thing.height * 0.12f);
        EXPECT_LE(Inverted(*mesh), Triangles(*mesh) / 5);  // leaves are rough
        EXPECT_LT(Triangles(*mesh), thing.triangles);
        // An assertion here stops at the first bad normal and spares the log thousands of
        // failures.
        for (Vector3 normal : mesh->Normals()) ASSERT_NEAR(normal.Length(), 1, 0.01f);
        const Ref<SceneObject> placed = Clone(Assets::Load<SceneObject>(thing.name));
        // Each part of the mesh needs its own material in the placed object, so the two counts
        // must agree.
        EXPECT_EQ(placed->Get<Renderer>()->SharedMaterials().size(), mesh->Parts().size());
    }
}

TEST_F(EngineTest, AKeptMeshIsReadAgainAndADamagedOneMadeAnew) {
    // Works on a clone so that the shared asset keeps its height. OnLoaded then fetches the mesh
    // for the new height from the cache or makes it.
    auto make = [](float height) {
        const Ref<TreeMesh> tree = CloneObject(*Assets::Load<TreeMesh>("BushMeshFar")).As<TreeMesh>();
        tree->height = height;
        tree->OnLoaded();
        return tree;
    };
    // The cache is moved to a temporary folder, so the test neither finds nor spoils meshes kept
    // by other runs.
    setenv("XDG_CACHE_HOME", Files::TemporaryFolder().c_str(), true);
    const Ref<TreeMesh> low = make(1.5f), high = make(3);
    ASSERT_NE(low->Positions(), high->Positions());

    // The low bush's file now holds the high mesh. Getting the high one back is the proof that the
    // file is read.
    Files::Write(low->CacheFile(), *Files::Read(high->CacheFile()));
    EXPECT_EQ(make(1.5f)->Positions(), high->Positions()) << "it is not made again";
    std::string damaged = *Files::Read(low->CacheFile());
    // The bytes are still those of the high mesh with one bit flipped. A reader that missed the
    // damage would return something other than the low mesh.
    damaged[damaged.size() / 2] ^= 1;
    for (const std::string& bytes : {damaged, damaged.substr(0, 3)}) {
        Files::Write(low->CacheFile(), bytes);
        EXPECT_EQ(make(1.5f)->Positions(), low->Positions());
    }
    // A sound checksum over a corner that the mesh lacks.
    std::string forged = *Files::Read(make(3)->CacheFile());
    const uint32_t corner = 1'000'000;
    // The file ends with the last corner index, which now points far beyond the corners there are.
    forged.replace(forged.size() - 4, 4, reinterpret_cast<const char*>(&corner), 4);
    // The checksum is stored in bytes 4 to 7 and covers what follows from byte 8. It is made to
    // fit again, so the index itself has to be checked for the file to be refused.
    const auto checksum = static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(forged.data()) + 8, forged.size() - 8));
    forged.replace(4, 4, reinterpret_cast<const char*>(&checksum), 4);
    Files::Write(low->CacheFile(), forged);
    EXPECT_EQ(make(1.5f)->Positions(), low->Positions());
    // No folder can exist beneath /dev/null, so nothing can be kept there, and the mesh must still
    // come out the same.
    setenv("XDG_CACHE_HOME", "/dev/null", true);
    EXPECT_EQ(make(1.5f)->Parts()[0].indices, low->Parts()[0].indices);
    unsetenv("XDG_CACHE_HOME");
}

}  // namespace
