/*
 * Fills the land along test roads with trees and puts arrow boards in bends. Start needs roads
 * that have been through their Awake, as it places things by their length and samples. Both trees
 * and boards are laid out along the first road; the others merely keep trees away. Nothing is
 * drawn by chance, so the same roads and settings give the same scenery.
 */
#include "roads/test_track/track_scenery.h"

#include "engine/math/noise.h"
#include "engine/physics/collider.h"
#include "roads/test_track/test_road.h"

DESCRIBE(TrackScenery) {
    FIELD(roads);
    FIELD(trees);
    FIELD(rightBoard);
    FIELD(leftBoard);
    FIELD(count);
    FIELD(nearest);
    FIELD(farthest);
    FIELD(sharp);
    FIELD(clearings);
}

void TrackScenery::Start() {
    if (roads.empty()) return;
    PlantTrees();
    PlaceBoards();
}

void TrackScenery::PlantTrees() {
    if (trees.empty()) return;
    const TestRoad& road = *roads[0];
    for (int i = 0; i < count; ++i) {
        // Multiples of such fractions spread evenly, and never fall into rows.
        const auto number = static_cast<float>(i);
        const float along = Repeat(number * 0.7548777f, 1) * road.Length(), out = Repeat(number * 0.5698403f, 1);
        const Vector3 side = Cross(Vector3::Up(), road.DirectionAt(along)).Normalized() * (i % 2 ? 1.f : -1.f);
        // Squaring draws trees towards the road: with the default distances, 0.5 becomes 0.25 and
        // gives 33 m instead of 52.
        const Vector3 place = (road.At(along) + side * (road.width / 2 + Lerp(nearest, farthest, out * out))).Flat();
        if (Noise(place.x / 45, place.z / 45) < 0.42f) continue;
        // The first road is tested too, since it may bend back towards the place. The factor 0.9
        // leaves some room, so that trees at the nearest distance aren't refused by the very
        // stretch they were measured from.
        const bool taken =
            std::any_of(roads.begin(), roads.end(),
                        [&](const Ref<TestRoad>& other) {
                            return Distance(other->At(other->Nearest(place)).Flat(), place) < other->width / 2 + nearest * 0.9f;
                        }) ||
            std::any_of(clearings.begin(), clearings.end(),
                        [&](Vector3 clearing) { return std::hypot(place.x - clearing.x, place.z - clearing.y) < clearing.z; });
        if (taken) continue;
        // Noise changes slowly from place to place, so neighbours tend to be of one kind. The
        // factor 0.999 keeps a noise of 1 within the list.
        const Ref<SceneObject>& kind =
            trees[static_cast<size_t>(Noise(place.x / 60 + 5, place.z / 60) * 0.999f * static_cast<float>(trees.size()))];
        const Ref<SceneObject> tree = Clone(kind, place - Vector3::Up() * 0.15f, Quaternion::Euler(0, number * 137.5f, 0));
        tree->transform->SetParent(transform);
        tree->transform->SetLocalScale(Vector3::One() * (0.75f + 0.5f * Repeat(number * 0.618f, 1)));
        const Ref<BoxCollider> trunk = tree->Add<BoxCollider>();
        trunk->SetCenter({0, 2, 0});
        trunk->SetSize({0.5f, 4, 0.5f});
    }
}

void TrackScenery::PlaceBoards() {
    const TestRoad& road = *roads[0];
    constexpr float kApart = 16;
    for (float along = 0; along < road.Length(); along += kApart) {
        const float bend = road.CurvatureAt(along);
        const Ref<SceneObject>& board = bend > 0 ? rightBoard : leftBoard;
        if (std::abs(bend) < sharp || !board) continue;
        // On its outer side, towards those who come.
        const Vector3 forward = road.DirectionAt(along).Flat().Normalized();
        // A bend to the right has its outer side on the left, hence the minus.
        const Vector3 outwards = Cross(Vector3::Up(), forward) * (bend > 0 ? -1.f : 1.f);
        const Vector3 place = road.At(along) + outwards * (road.width / 2 + 4);
        // Turned outwards by about 27 degrees, as drivers coming up see the board at an angle.
        Clone(board, {place.x, -0.1f, place.z}, Quaternion::LookRotation(forward + outwards * 0.5f))
            ->transform->SetParent(transform);
    }
}
