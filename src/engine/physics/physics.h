// Questions to the physical world, and its settings. Answers hold for the places and layers that things had at the last step,
// or at SyncTransforms.
#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

inline constexpr uint32_t kAllLayers = ~0u;

enum class Triggers { Ignore, Include };

struct RayHit {
    Ref<Collider> collider;
    Vector3 point, normal;
    float distance = 0;  // 0 when a cast shape touched it from the beginning
    int triangle = -1;   // of a mesh
    RigidBody* Body() const { return collider ? collider->AttachedBody() : nullptr; }
};

class Physics {
public:
    // The nearest hit.
    static bool Raycast(const Ray& ray, RayHit& hit, float distance, uint32_t layers = kAllLayers,
                        Triggers triggers = Triggers::Ignore);
    static bool SphereCast(const Ray& ray, float radius, RayHit& hit, float distance, uint32_t layers = kAllLayers,
                           Triggers triggers = Triggers::Ignore);
    static bool BoxCast(const Ray& ray, Vector3 halfSize, Quaternion rotation, RayHit& hit, float distance,
                        uint32_t layers = kAllLayers, Triggers triggers = Triggers::Ignore);

    // Up to as many hits as the buffer takes, one for each collider, in no order; answers how many. The rest is dropped.
    static int RaycastAll(const Ray& ray, std::span<RayHit> hits, float distance, uint32_t layers = kAllLayers,
                          Triggers triggers = Triggers::Ignore);
    static int SphereCastAll(const Ray& ray, float radius, std::span<RayHit> hits, float distance, uint32_t layers = kAllLayers,
                             Triggers triggers = Triggers::Ignore);
    static int BoxCastAll(const Ray& ray, Vector3 halfSize, Quaternion rotation, std::span<RayHit> hits, float distance,
                          uint32_t layers = kAllLayers, Triggers triggers = Triggers::Ignore);
    static int OverlapSphere(Vector3 center, float radius, std::span<Ref<Collider>> found, uint32_t layers = kAllLayers,
                             Triggers triggers = Triggers::Ignore);
    static int OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, std::span<Ref<Collider>> found,
                          uint32_t layers = kAllLayers, Triggers triggers = Triggers::Ignore);

    // Tells the physics at once what has been moved by its transform.
    static void SyncTransforms();

    static Vector3 Gravity();

    // Things that pass through each other. Queries still see them. Pairs are remembered while both colliders exist, also
    // through switching them off and on.
    static void IgnoreLayers(int a, int b, bool ignore = true);
    static bool AreLayersIgnored(int a, int b);
    static void IgnorePair(const Collider& a, const Collider& b, bool ignore = true);
    static bool IsPairIgnored(const Collider& a, const Collider& b);

    static int CountBodies(bool awakeOnly = false, uint32_t layers = kAllLayers);
};
