/*
 * Tells whose a collider is and how far it, or a box, reaches along an axis. Owners and the
 * collider's own box are looked up once per collider id and then remembered; the extent of a
 * collider builds on that box and falls back to its world bounds when there is none.
 */
#include "race_ai/perception/collider_facts.h"

#include "engine/objects/below.h"
#include "engine/physics/rigid_body.h"
#include "race_ai/core/rival_ai.h"
#include "traffic/car/traffic_car.h"
#include "traffic/lanes/flat_geometry.h"

namespace RaceAI {

namespace {

std::optional<Bounds> OwnBoxOf(const Collider& collider) {
    if (auto* box = dynamic_cast<const BoxCollider*>(&collider)) return Bounds{box->Center(), box->Size() / 2};
    if (auto* mesh = dynamic_cast<const MeshCollider*>(&collider); mesh && mesh->Mesh()) return mesh->Mesh()->GetBounds();
    return std::nullopt;
}

}  // namespace

const ColliderFacts& ColliderFacts::Of(const Collider& collider) {
    constexpr size_t kMostKnown = 4096;
    [[clang::no_destroy]] static std::unordered_map<uint64_t, ColliderFacts> known;
    if (auto found = known.find(collider.Id()); found != known.end()) return found->second;
    // Emptying the whole map bounds its size, but ends the life of references given out before.
    if (known.size() >= kMostKnown) known.clear();
    const RigidBody* body = collider.AttachedBody();  // a driver stands below the car's root, beside its colliders
    return known[collider.Id()] = {collider.GetInParents<TrafficCar>(true),
                                   body ? body->GetInChildren<Torvex_RivalAI>(true) : nullptr, OwnBoxOf(collider)};
}

void ListSolidsBelow(const Transform& root, std::vector<Ref<Collider>>& solids) {
    solids.clear();
    auto add = [&](Collider& collider) {
        if (!collider.IsTrigger()) solids.emplace_back(&collider);
    };
    ForEachBelow<Collider>(*root.object, add, true);
}

Bounds BoxIn(const Transform& space, const Transform& owner, const Bounds& box) {
    return Moved(box, space.World().Inverse() * owner.World());
}

void Include(std::optional<Bounds>& all, const Bounds& one) {
    if (all) all->Include(one);
    else all = one;
}

float HalfExtent(const Bounds& worldBox, Vector3 axis) {
    const Vector3 parts = worldBox.extents * axis;
    // Each side adds its share whatever the axis's sign: half sizes of 1, 0.8 and 2 along (0.6, 0,
    // 0.8) give 0.6 + 0 + 1.6 = 2.2.
    return std::abs(parts.x) + std::abs(parts.y) + std::abs(parts.z);
}

float HalfExtent(Vector3 localHalfSize, const Transform& owner, Vector3 axis) {
    // Turning the axis into the owner's space, instead of boxing the turned body in the world,
    // keeps a slanted body from seeming wider than it is.
    return HalfExtent(Bounds{{}, localHalfSize * owner.Scale()}, owner.DirectionToLocal(axis));
}

float HalfExtent(const Collider& collider, Vector3 axis) {
    const std::optional<Bounds>& box = ColliderFacts::Of(collider).box;
    return box ? HalfExtent(box->extents, *collider.transform, axis) : HalfExtent(collider.GetBounds(), axis);
}

float HalfExtent(Vector3 bodyForward, float halfLength, float halfWidth, Vector3 flatAxis) {
    // A half-length of 2.2 and a half-width of 1 at a cosine of 0.8 reach 1.76 + 0.6 = 2.36.
    // Without a flat direction the body counts as lying along the axis.
    const float cosine = HasFlatDirection(bodyForward) ? std::abs(Dot(FlatDirection(bodyForward), flatAxis)) : 1;
    return cosine * halfLength + std::sqrt(std::max(0.f, 1 - cosine * cosine)) * halfWidth;
}

}  // namespace RaceAI
