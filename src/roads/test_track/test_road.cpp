/*
 * Turns a few points into a smooth road and answers where its middle runs. Awake first lets
 * FindMiddle lay evenly spaced samples along a curve, which settles middle, length and step; Build
 * then makes the surface, kerbs, marks and posts from them. The queries by distance read the same
 * samples, so what is drawn, what is driven on and what other code asks for agree. Before Awake
 * the length is 0 and there are no samples.
 */
#include "roads/test_track/test_road.h"

#include "engine/assets/asset.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh_builder.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"

DESCRIBE(TestRoad) {
    FIELD(points);
    FIELD(closed);
    FIELD(width);
    FIELD(piece);
    FIELD(posts);
    FIELD(lines);
    FIELD(color);
    FIELD(surface);
}

namespace {

constexpr float kShoulder = 1.2f, kDrop = 0.18f;  // m: the road's sides fall off into the ground,
constexpr float kBank = 2.4f;                     // and where it lies higher, with one metre for so many across
constexpr float kLine = 0.15f, kLineHeight = 0.012f;
constexpr float kPost = 0.14f, kPostHeight = 0.95f;
constexpr float kPostMass = 3;  // kg: they give way to whoever hits them
constexpr float kDash = 6;      // m, painted and not painted

// A Catmull-Rom curve from b at t = 0 to c at t = 1. Its slope is (c - a) / 2 at b and (d - b) / 2
// at c, so that neighbouring parts join without a kink.
Vector3 Through(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t) {
    return ((b * 2) + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

// Four sides from one height to another.
void AddPost(MeshBuilder& mesh, float from, float to, Color color) {
    // Each side has its own corners, because a shared one could not hold the normals of two sides.
    for (int side = 0; side < 4; ++side) {
        const Quaternion turn = Quaternion::AngleAxis(static_cast<float>(side) * 90, Vector3::Up());
        auto corner = [&](float across, float height) {
            return mesh.Add({turn * Vector3(across * kPost / 2, height, kPost / 2), turn * Vector3::Forward(), {}, color});
        };
        const uint32_t a = corner(1, from), b = corner(1, to), c = corner(-1, to), d = corner(-1, from);
        mesh.AddQuad(a, b, c, d);
    }
}

}  // namespace

void TestRoad::Awake() {
    FindMiddle();
    if (Samples() > 1) Build();
}

void TestRoad::FindMiddle() {
    const int count = points.Count();
    // With fewer than two points there are no samples: Awake builds nothing, and At gives the
    // object's own position.
    if (count < 2) return;
    // The curve also asks for points before the first and after the last. A closed road wraps
    // round to the other end, an open one repeats its end point.
    auto point = [&](int i) {
        return transform->ToWorld(points[static_cast<size_t>(closed ? (i + count) % count : Clamp(i, 0, count - 1))]);
    };
    constexpr int kParts = 64;
    std::vector<Vector3> fine{point(0)};
    for (int i = 0; i < (closed ? count : count - 1); ++i)
        for (int part = 1; part <= kParts; ++part)
            fine.push_back(Through(point(i - 1), point(i), point(i + 1), point(i + 2), static_cast<float>(part) / kParts));

    for (size_t i = 1; i < fine.size(); ++i) length += Distance(fine[i - 1], fine[i]);
    // The piece length is adjusted so that whole pieces fill the road: 100 m at 3 m each gives 33
    // pieces of about 3.03 m.
    const int pieces = std::max(2, RoundToInt(length / std::max(piece, 0.1f)));
    step = length / static_cast<float>(pieces);
    float passed = 0;
    for (size_t i = 1; i < fine.size(); ++i) {
        const float part = Distance(fine[i - 1], fine[i]);
        // A loop, not a single test, as one fine part can be longer than a step and hold several
        // samples.
        while (Samples() < pieces && static_cast<float>(Samples()) * step <= passed + part)
            middle.push_back(Lerp(fine[i - 1], fine[i], part > 0 ? (static_cast<float>(Samples()) * step - passed) / part : 0));
        passed += part;
    }
    // An open road needs its end as one more sample; on a closed one that would repeat the first.
    // Either way Rows() equals the number of pieces.
    if (!closed) middle.push_back(fine.back());
}

Vector3 TestRoad::Sample(int index) const {
    const int count = Samples();
    // The remainder of a negative number is negative in C++, hence the second one: with 33
    // samples, -1 becomes 32.
    return middle[static_cast<size_t>(closed ? ((index % count) + count) % count : Clamp(index, 0, count - 1))];
}

Vector3 TestRoad::At(float distance) const {
    if (middle.empty()) return transform->Position();
    const float place = closed ? Repeat(distance, length) / step : Clamp(distance, 0, length) / step;
    const int index = FloorToInt(place);
    return Lerp(Sample(index), Sample(index + 1), place - static_cast<float>(index));
}
// Taken from one step before to one step after, which smooths the corners between samples. At the
// ends of an open road At clamps, and the direction comes from one side only.
Vector3 TestRoad::DirectionAt(float distance) const { return (At(distance + step) - At(distance - step)).Normalized(); }
// The angle between two chords, each spanning two steps, divided by the distance between their
// middles. With a step of 3 m, a turn of 0.1 radians gives 0.1 / 6 = 0.017, a radius of about 60
// m. Slopes don't count, as both chords are laid flat.
float TestRoad::CurvatureAt(float distance) const {
    const Vector3 before = (At(distance) - At(distance - 2 * step)).Flat(),
                  after = (At(distance + 2 * step) - At(distance)).Flat();
    return SignedAngle(before, after, Vector3::Up()) * kToRadians / (2 * step);
}

// Finds the nearest sample first, then moves along the road by at most one step to the foot of the
// point. With a step of 3 m, from = 60 searches samples 10 to 29. The result can lie below 0 or
// beyond the length; At wraps or clamps it.
float TestRoad::Nearest(Vector3 point, std::optional<float> from) const {
    const int around = from ? 20 : Samples(), first = from ? FloorToInt(*from / step) - around / 2 : 0;
    int nearest = first;
    for (int i = first; i < first + around; ++i)
        if ((Sample(i) - point).LengthSquared() < (Sample(nearest) - point).LengthSquared()) nearest = i;
    const float distance = static_cast<float>(nearest) * step;
    return distance + Clamp(Dot(point - At(distance), DirectionAt(distance)), -step, step);
}

Vector3 TestRoad::Across(int row) const {
    return Cross(Vector3::Up(), DirectionAt(static_cast<float>(row) * step)).Normalized();
}

void TestRoad::Build() {
    MeshBuilder road;
    const Ref<CollisionMesh> solid = New<CollisionMesh>();
    // This has to come first: it numbers its corners from 0, so the mesh must still be empty.
    AddSurface(road, *solid);
    // Kerbs go into the visible mesh alone; wheels roll on the surface beneath them.
    if (lines) AddKerbs(road);

    // Everything was worked out in the world, wherever this object stands.
    const Ref<SceneObject> visible = SceneObject::Make("Road");
    visible->layer = object->layer;
    const Ref<Mesh> mesh = New<Mesh>();
    road.Fill(*mesh);
    visible->Add<MeshFilter>()->SetSharedMesh(mesh);
    visible->Add<MeshRenderer>()->SetSharedMaterials({Assets::Load<Material>("TrackSurface")});
    const Ref<MeshCollider> collider = visible->Add<MeshCollider>();
    collider->material = surface;
    collider->SetMesh(solid);
    visible->transform->SetParent(transform);
    if (lines) BuildMarks(*visible->transform);
    if (posts > 0) BuildPosts();
}

// Both sides fall off to the ground, so that nothing stands in the way of who comes from the grass.
void TestRoad::AddSurface(MeshBuilder& road, CollisionMesh& solid) const {
    const float half = width / 2;
    const Color earth = {0.30f, 0.36f, 0.20f, 1};
    // One row more than there are pieces. On a closed road the last row lies on the first, but has
    // its own corners so that the texture runs on instead of jumping back.
    for (int row = 0; row <= Rows(); ++row) {
        const Vector3 side = Across(row), at = Sample(row), up = Cross(DirectionAt(static_cast<float>(row) * step), side);
        // A 12 m road that lies 5 m above the object drops by 5.18 m, and its foot is 6 + 1.2 + 5
        // * 2.4 = 19.2 m from the middle.
        const float drop = std::max(0.f, at.y - transform->Position().y) + kDrop,
                    foot = half + kShoulder + (drop - kDrop) * kBank;
        for (const Vector2 corner : {Vector2{-foot, -drop}, Vector2{-half, 0}, Vector2{half, 0}, Vector2{foot, -drop}}) {
            const Vector3 place = at + side * corner.x + Vector3::Up() * corner.y;
            road.Add({place, up, {corner.x / 4, static_cast<float>(row) * step / 4}, corner.y == 0 ? color : earth});
            solid.vertices.push_back(place);
        }
    }
    constexpr uint32_t kCorners = 4;
    for (uint32_t row = 0; row < static_cast<uint32_t>(Rows()); ++row)
        for (uint32_t i = 0; i + 1 < kCorners; ++i) {
            // Both meshes got their corners in the same order, so these numbers hold for both. The
            // three strips are left slope, road and right slope.
            const uint32_t a = row * kCorners + i, b = a + kCorners;
            road.AddQuad(a, b, b + 1, a + 1);
            for (const uint32_t corner : {a, b, b + 1, a, b + 1, a + 1}) solid.triangles.push_back(static_cast<int>(corner));
        }
}

void TestRoad::BuildMarks(Transform& road) const {
    MeshBuilder marks;  // the shader Marking tells what its corners hold
    auto paint = [&](float place, bool dashed) {
        for (int row = 0; row < Rows(); ++row) {
            // Whole rows are painted or left out. With a step of 3 m, rows 0 and 1 are painted, 2
            // and 3 are not.
            if (dashed && FloorToInt(static_cast<float>(row) * step / kDash) % 2) continue;
            std::array<uint32_t, 4> corners{};
            for (int i = 0; i < 4; ++i) {
                const int at = row + (i == 1 || i == 2 ? 1 : 0);
                const float offset = (i < 2 ? -kLine : kLine) / 2;
                corners[static_cast<size_t>(i)] = marks.Add(
                    {Sample(at) + Across(at) * (place + offset) + Vector3::Up() * kLineHeight, Across(at), {offset, kLine / 2}});
            }
            marks.AddQuad(corners[0], corners[1], corners[2], corners[3]);
        }
    };
    paint(-width / 2 + 0.4f, false);
    paint(width / 2 - 0.4f, false);
    paint(0, true);

    const Ref<SceneObject> painted = SceneObject::Make("Marks", &road);
    const Ref<Mesh> thin = New<Mesh>();
    marks.Fill(*thin);
    painted->Add<MeshFilter>()->SetSharedMesh(thin);
    const Ref<MeshRenderer> renderer = painted->Add<MeshRenderer>();
    renderer->SetSharedMaterials({Assets::Load<Material>("RoadMarking")});
    renderer->shadowCasting = ShadowCasting::Off;
}

// Red and white stones along the inner edge of bends.
void TestRoad::AddKerbs(MeshBuilder& road) const {
    constexpr float kSharp = 0.006f, kInside = 0.2f, kOutside = 0.65f, kHeight = 0.03f;
    for (int row = 0; row < Rows(); ++row) {
        const float bend = CurvatureAt((static_cast<float>(row) + 0.5f) * step);
        // Bends wider than a radius of about 167 m get no kerb.
        if (std::abs(bend) < kSharp) continue;
        const Color stone = row % 2 ? Color{0.75f, 0.08f, 0.07f, 1} : Color{0.86f, 0.86f, 0.84f, 1};
        std::array<uint32_t, 4> corners{};
        for (int i = 0; i < 4; ++i) {
            const float along = static_cast<float>(row + (i == 1 || i == 2 ? 1 : 0)) * step;
            const Vector3 inwards = Cross(Vector3::Up(), DirectionAt(along)).Normalized() * (bend > 0 ? 1.f : -1.f);
            // For a bend to the left, inwards points left and the two distances swap. Corners 0
            // and 1 thus stay on the left, and the quad faces up in both cases.
            const float out = width / 2 + ((i < 2) == (bend > 0) ? -kInside : kOutside);
            corners[static_cast<size_t>(i)] =
                road.Add({At(along) + inwards * out + Vector3::Up() * kHeight, Vector3::Up(), {0, along / 4}, stone});
        }
        road.AddQuad(corners[0], corners[1], corners[2], corners[3]);
    }
}

void TestRoad::BuildPosts() {
    MeshBuilder sides;
    // The lowest 0.4 m are sunk, as the shoulder beneath a post lies lower than the road's edge.
    // The collider starts at road height and leaves that part out.
    AddPost(sides, -0.4f, 0.75f, {0.88f, 0.88f, 0.86f, 1});
    AddPost(sides, 0.75f, kPostHeight, {0.08f, 0.08f, 0.09f, 1});
    const Ref<Mesh> mesh = New<Mesh>();
    sides.Fill(*mesh);
    const Ref<Material> material = Assets::Load<Material>("TrackSurface");
    // The spacing must be above 0 or this would not end; Build checks that.
    for (float at = 0; at < length; at += posts)
        for (const float side : {-1.f, 1.f}) {
            const Vector3 forward = DirectionAt(at).Flat().Normalized();
            const Ref<SceneObject> post = SceneObject::Make("Post", transform, false);
            post->transform->SetPose(At(at) + Cross(Vector3::Up(), forward) * (side * (width / 2 + 0.8f)),
                                     Quaternion::LookRotation(forward));
            post->Add<MeshFilter>()->SetSharedMesh(mesh);
            post->Add<MeshRenderer>()->SetSharedMaterials({material});
            const Ref<BoxCollider> collider = post->Add<BoxCollider>();
            collider->SetCenter({0, kPostHeight / 2, 0});
            collider->SetSize({kPost, kPostHeight, kPost});
            const Ref<RigidBody> body = post->Add<RigidBody>();
            body->SetMass(kPostMass);
            post->SetActive(true);
            body->Sleep();  // it stands until something hits it
        }
}
