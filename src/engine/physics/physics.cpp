#include "engine/physics/physics.h"

#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>

#include "engine/assets/content.h"
#include "engine/physics/detail/query.h"
#include "engine/physics/detail/world.h"

namespace {

// --- one shape ---

bool HitBox(const btBoxShape& box, const Pose& place, const Ray& ray, float distance, RayHit& hit) {
    Pose inside = place.Inverse();
    Vector3 from = inside * ray.origin, along = inside.rotation * ray.direction;
    Vector3 half = FromBullet(box.getHalfExtentsWithMargin());
    float enter = 0, leave = distance;
    int side = -1;
    for (int i = 0; i < 3; ++i) {
        if (along[i] == 0) {
            if (std::abs(from[i]) > half[i]) return false;
            continue;
        }
        float first = (-half[i] - from[i]) / along[i], last = (half[i] - from[i]) / along[i];
        if (first > last) std::swap(first, last);
        if (first > enter) enter = first, side = i;
        leave = std::min(leave, last);
    }
    if (side < 0 || enter > leave) return false;  // a ray that begins inside does not see it
    Vector3 normal;
    normal[side] = along[side] > 0 ? -1.f : 1.f;
    hit.distance = enter;
    hit.normal = place.rotation * normal;
    return true;
}

bool HitPlane(const Pose& place, const Ray& ray, float distance, RayHit& hit) {
    Vector3 up = place.rotation * Vector3::Up();
    float height = Dot(ray.origin - place.position, up), falling = -Dot(ray.direction, up);
    if (height < 0 || falling <= 0 || height > falling * distance) return false;
    hit.distance = height / falling;
    hit.normal = up;
    return true;
}

struct NearestOnRay : btCollisionWorld::RayResultCallback {
    NearestOnRay() { m_flags = btTriangleRaycastCallback::kF_FilterBackfaces; }
    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool inWorld) override {
        m_closestHitFraction = result.m_hitFraction;
        m_collisionObject = result.m_collisionObject;
        normal = FromBullet(inWorld ? result.m_hitNormalLocal : turn * result.m_hitNormalLocal);
        triangle = result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : -1;
        return m_closestHitFraction;
    }
    btMatrix3x3 turn;
    Vector3 normal;
    int triangle = -1;
};

// The triangles of a mesh near a short ray that goes down; in the mesh's own space.
struct TrianglesNearRay {
    btTransform place;
    btVector3 from, to;
    std::span<const MeshSquares::Triangle> triangles;
};

std::optional<TrianglesNearRay> TrianglesAlong(const ColliderShape& shape, const Ray& ray, float distance) {
    if (shape.shape->getShapeType() != SCALED_TRIANGLE_MESH_SHAPE_PROXYTYPE || !PhysicsWorld::Existing()) return {};
    if (shape.shape->getLocalScaling() != btVector3(1, 1, 1)) return {};
    const btTransform place = shape.IsSettled() ? shape.object->getWorldTransform() : ToBullet(shape.Place());
    const btTransform inverse = shape.IsSettled() ? shape.fromWorld : place.inverse();
    TrianglesNearRay near{place, inverse * ToBullet(ray.origin), inverse * ToBullet(ray.At(distance)), {}};
    const auto known = PhysicsWorld::Existing()->meshSquares.Along(shape, near.from, near.to);
    if (!known) return {};
    near.triangles = *known;
    return near;
}

struct NearestTriangle : btTriangleRaycastCallback {
    explicit NearestTriangle(const TrianglesNearRay& near) : btTriangleRaycastCallback(near.from, near.to, kF_FilterBackfaces) {
        for (const MeshSquares::Triangle& one : near.triangles) {
            if (!one.MayMeet(near.from, near.to)) continue;
            btVector3 corners[]{one.corners[0], one.corners[1], one.corners[2]};
            processTriangle(corners, one.part, one.index);
        }
    }
    btScalar reportHit(const btVector3& direction, btScalar fraction, int, int index) override {
        normal = direction;
        triangle = index;
        return fraction;
    }
    btVector3 normal;
    int triangle = -1;
};

const btCollisionObject& ObjectOf(const ColliderShape& shape) {
    return shape.object ? *shape.object : BodyCore::Of(*shape.body).body;
}

// What is convex has a distance; a mesh and the ground are made of such pieces.
template <class See>
void ForEachPiece(const ColliderShape& shape, const btTransform& place, const btVector3& low, const btVector3& high, See see) {
    if (shape.shape->isConvex()) {
        see(static_cast<const btConvexShape&>(*shape.shape), place);
    } else if (shape.shape->isConcave() && shape.shape->getShapeType() != STATIC_PLANE_PROXYTYPE) {
        ForEachTriangle(shape, place, low, high, [&](const btVector3(&corners)[3]) {
            btTriangleShape triangle(corners[0], corners[1], corners[2]);
            triangle.setMargin(0);
            see(triangle, place);
        });
    }
}

btPointCollector Distance(const btConvexShape& a, const btTransform& placeA, const btConvexShape& b, const btTransform& placeB) {
    btVoronoiSimplexSolver simplex;
    btGjkEpaPenetrationDepthSolver depth;
    btGjkPairDetector detector(&a, &b, &simplex, &depth);
    btGjkPairDetector::ClosestPointInput input;
    input.m_transformA = placeA;
    input.m_transformB = placeB;
    btPointCollector result;
    detector.getClosestPoints(input, result, nullptr);
    return result;
}

bool Overlaps(const btConvexShape& form, const btTransform& place, const ColliderShape& shape) {
    btTransform other = ToBullet(shape.Place());
    if (shape.shape->getShapeType() == STATIC_PLANE_PROXYTYPE) {
        btVector3 up = other.getBasis().getColumn(1);
        btVector3 lowest = place * form.localGetSupportingVertex(-up * place.getBasis());
        return up.dot(lowest - other.getOrigin()) <= 0;
    }
    if (form.getShapeType() == BOX_SHAPE_PROXYTYPE && shape.shape->getShapeType() == BOX_SHAPE_PROXYTYPE) {
        const TurnedBox own = TurnedBox::Around(form, place), others = TurnedBox::Around(*shape.shape, other);
        return own.Holds(others.place.getOrigin()) || PassageOf(own, {0, 0, 0}, others).Meets();
    }
    btVector3 low, high;
    form.getAabb(place, low, high);
    bool found = false;
    ForEachPiece(shape, other, low, high, [&](const btConvexShape& piece, const btTransform& at) {
        if (found) return;
        btPointCollector result = Distance(form, place, piece, at);
        found = result.m_hasResult && result.m_distance <= 0;
    });
    return found;
}

struct NearestOnSweep : btCollisionWorld::ConvexResultCallback {
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool inWorld) override {
        m_closestHitFraction = result.m_hitFraction;
        normal = FromBullet(inWorld ? result.m_hitNormalLocal : turn * result.m_hitNormalLocal);
        point = FromBullet(result.m_hitPointLocal);
        triangle = result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : -1;
        return m_closestHitFraction;
    }
    btMatrix3x3 turn;
    Vector3 normal, point;
    int triangle = -1;
};

NearestOnSweep SweepAlone(const btConvexShape& form, const btTransform& from, Vector3 motion, const ColliderShape& shape) {
    btTransform to(from.getBasis(), from.getOrigin() + ToBullet(motion));
    btTransform place = ToBullet(shape.Place());
    btCollisionObjectWrapper wrapper(nullptr, shape.shape.get(), &ObjectOf(shape), place, -1, -1);
    NearestOnSweep nearest;
    nearest.turn = place.getBasis();
    btCollisionWorld::objectQuerySingleInternal(&form, from, to, &wrapper, nearest, 0);
    return nearest;
}

bool Sweep(const btConvexShape& form, const btTransform& from, Vector3 direction, float distance, const ColliderShape& shape,
           RayHit& hit) {
    if (Overlaps(form, from, shape)) {
        hit.distance = 0;
        hit.point = FromBullet(from.getOrigin());
        hit.normal = -direction;
        hit.triangle = -1;
        return true;
    }
    NearestOnSweep nearest = SweepAlone(form, from, direction * distance, shape);
    if (!nearest.hasHit()) return false;
    hit.distance = nearest.m_closestHitFraction * distance;
    hit.point = nearest.point;
    hit.normal = nearest.normal.Normalized();
    hit.triangle = nearest.triangle;
    return true;
}

// --- the world ---

struct Wanted {
    uint32_t layers;
    Triggers triggers;
    bool operator()(const ColliderShape& shape) const {
        return shape.shape && (layers & (1u << (shape.collider.object->layer & 31))) &&
               (triggers == Triggers::Include || !shape.collider.IsTrigger());
    }
};

template <class See>
void AlongRay(Vector3 from, Vector3 to, Vector3 halfSize, Wanted wanted, See see) {
    PhysicsWorld* world = PhysicsWorld::Existing();
    if (!world) return;
    world->FormWaiting();
    btVector3 reach = ToBullet(halfSize);
    auto visit = [&](btCollisionObject& object) {
        ForEachShape(object, [&](const ColliderShape& shape) {
            if (wanted(shape)) see(shape);
        });
    };
    if (from == to) world->broadphase.InBox(ToBullet(from) - reach, ToBullet(to) + reach, visit);
    else world->broadphase.AlongLine(ToBullet(from), ToBullet(to), -reach, reach, visit, wanted.layers & world->carriedLayers);
}

// A test of one shape makes the questions for the nearest hit and for all hits.
template <class Test>
bool Nearest(Vector3 from, Vector3 to, Vector3 halfSize, Wanted wanted, RayHit& hit, float distance, Test test) {
    bool found = false;
    float nearest = distance;
    AlongRay(from, to, halfSize, wanted, [&](const ColliderShape& shape) {
        RayHit one;
        if (!test(shape, nearest, one) || (found && one.distance >= hit.distance)) return;
        one.collider = &shape.collider;
        hit = one;
        nearest = one.distance;
        found = true;
    });
    return found;
}

template <class Test>
int All(Vector3 from, Vector3 to, Vector3 halfSize, Wanted wanted, std::span<RayHit> hits, float distance, Test test) {
    size_t count = 0;
    AlongRay(from, to, halfSize, wanted, [&](const ColliderShape& shape) {
        RayHit one;
        if (count == hits.size() || !test(shape, distance, one)) return;
        one.collider = &shape.collider;
        hits[count++] = one;
    });
    return static_cast<int>(count);
}

int Overlapping(const btConvexShape& form, const btTransform& place, std::span<Ref<Collider>> found, Wanted wanted) {
    PhysicsWorld* world = PhysicsWorld::Existing();
    if (!world) return 0;
    world->FormWaiting();
    btVector3 low, high;
    form.getAabb(place, low, high);
    size_t count = 0;
    world->broadphase.InBox(low, high, [&](btCollisionObject& object) {
        ForEachShape(object, [&](const ColliderShape& shape) {
            if (count < found.size() && wanted(shape) && Overlaps(form, place, shape)) found[count++] = &shape.collider;
        });
    });
    return static_cast<int>(count);
}

Ray Unit(const Ray& ray) { return {ray.origin, ray.direction.Normalized()}; }
float Finite(float distance) { return std::min(distance, 1e5f); }  // m; further than anything stands

auto RayTest(const Ray& ray) {
    return [ray](const ColliderShape& shape, float distance, RayHit& hit) { return CastRay(shape, ray, distance, hit); };
}
auto SweepTest(const btConvexShape& form, const Ray& ray, Quaternion rotation) {
    btTransform from = ToBullet(Pose{ray.origin, rotation});
    return [&form, from, direction = ray.direction](const ColliderShape& shape, float distance, RayHit& hit) {
        return Sweep(form, from, direction, distance, shape, hit);
    };
}
Vector3 HalfSize(const btConvexShape& form, Quaternion rotation) {
    btVector3 low, high;
    form.getAabb(ToBullet(Pose{{}, rotation}), low, high);
    return FromBullet(high);
}

}  // namespace

bool CastRay(const ColliderShape& shape, const Ray& ray, float distance, RayHit& hit) {
    int type = shape.shape->getShapeType();
    hit.triangle = -1;
    if (type == BOX_SHAPE_PROXYTYPE) {
        if (!HitBox(static_cast<const btBoxShape&>(*shape.shape), shape.Place(), ray, distance, hit)) return false;
    } else if (type == STATIC_PLANE_PROXYTYPE) {
        if (!HitPlane(shape.Place(), ray, distance, hit)) return false;
    } else if (const auto known = TrianglesAlong(shape, ray, distance)) {
        NearestTriangle nearest(*known);
        if (nearest.m_hitFraction >= 1 || nearest.m_hitFraction <= 0) return false;
        hit.distance = nearest.m_hitFraction * distance;
        hit.normal = FromBullet(known->place.getBasis() * nearest.normal).Normalized();
        hit.triangle = nearest.triangle;
    } else {
        btTransform at = ToBullet(shape.Place()), from, to;
        from.setIdentity(), to.setIdentity();
        from.setOrigin(ToBullet(ray.origin));
        to.setOrigin(ToBullet(ray.At(distance)));
        btCollisionObjectWrapper wrapper(nullptr, shape.shape.get(), &ObjectOf(shape), at, -1, -1);
        NearestOnRay nearest;
        nearest.turn = at.getBasis();
        btCollisionWorld::rayTestSingleInternal(from, to, &wrapper, nearest);
        if (!nearest.hasHit() || nearest.m_closestHitFraction <= 0) return false;
        hit.distance = nearest.m_closestHitFraction * distance;
        hit.normal = nearest.normal.Normalized();
        hit.triangle = nearest.triangle;
    }
    hit.point = ray.At(hit.distance);
    return true;
}

Vector3 NearestPoint(const ColliderShape& shape, Vector3 point) {
    btTransform place = ToBullet(shape.Place());
    if (shape.shape->getShapeType() == STATIC_PLANE_PROXYTYPE) {
        Vector3 up = FromBullet(place.getBasis().getColumn(1));
        return point - up * std::max(0.f, Dot(point - FromBullet(place.getOrigin()), up));
    }
    if (shape.shape->getShapeType() == BOX_SHAPE_PROXYTYPE) {
        const Vector3 half = FromBullet(TurnedBox::Around(*shape.shape, place).half), within = FromBullet(place.invXform(ToBullet(point)));
        const Vector3 nearest = Max(-half, Min(half, within));
        return nearest == within ? point : FromBullet(place * ToBullet(nearest));
    }
    btSphereShape dot(0);
    btTransform at = ToBullet(Pose{point, {}});
    Vector3 nearest = point;
    float distance = INFINITY;
    ForEachPiece(shape, place, btVector3(-1, -1, -1) * 1e6f, btVector3(1, 1, 1) * 1e6f,
                 [&](const btConvexShape& piece, const btTransform& in) {
                     btPointCollector result = Distance(dot, at, piece, in);
                     if (!result.m_hasResult || result.m_distance >= distance) return;
                     distance = result.m_distance;
                     nearest = distance <= 0 ? point : FromBullet(result.m_pointInWorld);
                 });
    return nearest;
}

bool SweepMeets(const ColliderShape& shape, Vector3 motion, const ColliderShape& other) {
    return SweepAlone(static_cast<const btConvexShape&>(*shape.shape), ToBullet(shape.Place()), motion, other).hasHit();
}

bool CastWheel(const RigidBody& self, int layer, Vector3 from, Vector3 to, RayHit& hit) {
    const auto& ignored = PhysicsSettings::Get().ignoredLayers;
    uint32_t own = 1u << (layer & 31);
    bool found = false;
    Ray ray = {from, to - from};
    float distance = ray.direction.Length();
    ray.direction = ray.direction / distance;
    PhysicsWorld::Get().broadphase.AlongLine(ToBullet(from), ToBullet(to), {0, 0, 0}, {0, 0, 0}, [&](btCollisionObject& object) {
        ForEachShape(object, [&](const ColliderShape& shape) {
            if (!shape.shape || shape.body == &self || shape.collider.IsTrigger()) return;
            if ((ignored[layer & 31] >> (shape.collider.object->layer & 31) & 1) || (shape.collider.excludedLayers & own) ||
                (shape.body && (shape.body->excludedLayers & own)))
                return;
            RayHit one;
            if (!CastRay(shape, ray, distance, one)) return;
            distance = one.distance;
            one.collider = &shape.collider;
            hit = std::move(one);
            found = true;
        });
    });
    return found;
}

bool Physics::Raycast(const Ray& by, RayHit& hit, float distance, uint32_t layers, Triggers triggers) {
    Ray ray = Unit(by);
    distance = Finite(distance);
    return Nearest(ray.origin, ray.At(distance), {}, {layers, triggers}, hit, distance, RayTest(ray));
}
bool Physics::SphereCast(const Ray& by, float radius, RayHit& hit, float distance, uint32_t layers, Triggers triggers) {
    btSphereShape form(radius);
    Ray ray = Unit(by);
    distance = Finite(distance);
    return Nearest(ray.origin, ray.At(distance), HalfSize(form, {}), {layers, triggers}, hit, distance, SweepTest(form, ray, {}));
}
bool Physics::BoxCast(const Ray& by, Vector3 halfSize, Quaternion rotation, RayHit& hit, float distance, uint32_t layers,
                      Triggers triggers) {
    btBoxShape form(ToBullet(halfSize));
    Ray ray = Unit(by);
    distance = Finite(distance);
    return Nearest(ray.origin, ray.At(distance), HalfSize(form, rotation), {layers, triggers}, hit, distance,
                   SweepTest(form, ray, rotation));
}
int Physics::RaycastAll(const Ray& by, std::span<RayHit> hits, float distance, uint32_t layers, Triggers triggers) {
    Ray ray = Unit(by);
    distance = Finite(distance);
    return All(ray.origin, ray.At(distance), {}, {layers, triggers}, hits, distance, RayTest(ray));
}
int Physics::SphereCastAll(const Ray& by, float radius, std::span<RayHit> hits, float distance, uint32_t layers,
                           Triggers triggers) {
    btSphereShape form(radius);
    Ray ray = Unit(by);
    distance = Finite(distance);
    return All(ray.origin, ray.At(distance), HalfSize(form, {}), {layers, triggers}, hits, distance, SweepTest(form, ray, {}));
}
int Physics::BoxCastAll(const Ray& by, Vector3 halfSize, Quaternion rotation, std::span<RayHit> hits, float distance,
                        uint32_t layers, Triggers triggers) {
    btBoxShape form(ToBullet(halfSize));
    Ray ray = Unit(by);
    distance = Finite(distance);
    return All(ray.origin, ray.At(distance), HalfSize(form, rotation), {layers, triggers}, hits, distance,
               SweepTest(form, ray, rotation));
}
int Physics::OverlapSphere(Vector3 center, float radius, std::span<Ref<Collider>> found, uint32_t layers, Triggers triggers) {
    return Overlapping(btSphereShape(radius), ToBullet(Pose{center, {}}), found, {layers, triggers});
}
int Physics::OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, std::span<Ref<Collider>> found, uint32_t layers,
                        Triggers triggers) {
    return Overlapping(btBoxShape(ToBullet(halfSize)), ToBullet(Pose{center, rotation}), found, {layers, triggers});
}

void Physics::SyncTransforms() {
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->Sync();
}

// --- settings ---

PhysicsSettings& PhysicsSettings::Get() {
    static auto& settings = *new PhysicsSettings;
    return settings;
}

Vector3 Physics::Gravity() { return PhysicsSettings::Get().gravity; }

void Physics::IgnoreLayers(int a, int b, bool ignore) {
    auto& layers = PhysicsSettings::Get().ignoredLayers;
    auto set = [&](int one, int other) {
        uint32_t bit = 1u << (other & 31);
        uint32_t& row = layers[static_cast<size_t>(one & 31)];
        row = ignore ? row | bit : row & ~bit;
    };
    if (AreLayersIgnored(a, b) == ignore) return;
    set(a, b);
    set(b, a);
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->RefilterAll();
}
bool Physics::AreLayersIgnored(int a, int b) {
    return PhysicsSettings::Get().ignoredLayers[static_cast<size_t>(a & 31)] >> (b & 31) & 1;
}

namespace {
std::pair<uint64_t, uint64_t> PairOf(const Collider& a, const Collider& b) { return std::minmax(a.Id(), b.Id()); }
}  // namespace

void Physics::IgnorePair(const Collider& a, const Collider& b, bool ignore) {
    auto& pairs = PhysicsSettings::Get().ignoredPairs;
    if (ignore ? !pairs.insert(PairOf(a, b)).second : !pairs.erase(PairOf(a, b))) return;
    ColliderShape::Of(a).ignoredPairs += ignore ? 1 : -1;
    ColliderShape::Of(b).ignoredPairs += ignore ? 1 : -1;
    if (PhysicsWorld* world = PhysicsWorld::Existing()) {
        world->Refilter(a);
        world->Refilter(b);
    }
}
bool Physics::IsPairIgnored(const Collider& a, const Collider& b) {
    return PhysicsSettings::Get().ignoredPairs.contains(PairOf(a, b));
}

int Physics::CountBodies(bool awakeOnly, uint32_t layers) {
    PhysicsWorld* world = PhysicsWorld::Existing();
    if (!world) return 0;
    return static_cast<int>(std::count_if(world->bodies.begin(), world->bodies.end(), [&](const RigidBody* body) {
        return (layers & (1u << (body->object->layer & 31))) && !(awakeOnly && body->IsSleeping());
    }));
}
