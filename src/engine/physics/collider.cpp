#include "engine/physics/collider.h"

#include <BulletCollision/CollisionShapes/btShapeHull.h>

#include "engine/physics/detail/query.h"
#include "engine/physics/detail/world.h"

DESCRIBE_ENUM(PhysicsMaterial::Combine, Average, Minimum, Multiply, Maximum);
DESCRIBE(PhysicsMaterial) {
    FIELD(friction);
    FIELD(bounciness);
    FIELD(frictionCombine);
    FIELD(bounceCombine);
}
DESCRIBE(Collider) {
    Property("isTrigger", &Collider::IsTrigger, &Collider::SetTrigger);
    FIELD(material).MayBeEmpty();
    FIELD(excludedLayers);
}
DESCRIBE(BoxCollider) {
    Property("center", &BoxCollider::Center, &BoxCollider::SetCenter);
    Property("size", &BoxCollider::Size, &BoxCollider::SetSize);
}
DESCRIBE(SphereCollider) {
    Property("center", &SphereCollider::Center, &SphereCollider::SetCenter);
    Property("radius", &SphereCollider::Radius, &SphereCollider::SetRadius);
}
DESCRIBE(CapsuleCollider) {
    Property("center", &CapsuleCollider::Center, &CapsuleCollider::SetCenter);
    Property("radius", &CapsuleCollider::Radius, &CapsuleCollider::SetRadius);
    Property("height", &CapsuleCollider::Height, &CapsuleCollider::SetHeight);
    Property("axis", &CapsuleCollider::Axis, &CapsuleCollider::SetAxis);
}
DESCRIBE(CollisionMesh) {
    FIELD(vertices);
    FIELD(triangles);
}
DESCRIBE(MeshCollider) {
    Property("mesh", &MeshCollider::Mesh, &MeshCollider::SetMesh);
    Property("convex", &MeshCollider::IsConvex, &MeshCollider::SetConvex);
}
DESCRIBE(GroundCollider) {}

namespace {
constexpr float kSmallest = 1e-4f;  // m; flatter things than this have no inside
constexpr float kMargin = 0.01f;    // m, by which the solver rounds hulls and triangles

float Largest(Vector3 v) { return std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)}); }
}  // namespace

Pose ColliderShape::Place() const {
    if (body) return BodyCore::Of(*body).now * inBody;
    return Pose{collider.transform->Position(), collider.transform->Rotation()} * offset;
}

void ColliderShape::PutObject() {
    object->setWorldTransform(ToBullet(Place()));
    if (!body) fromWorld = object->getWorldTransform().inverse();
}

void ColliderShape::Set(std::unique_ptr<btCollisionShape> next, Pose offsetOfIt, float volumeOfIt) {
    static uint64_t forms = 0;
    shape = std::move(next);
    form = ++forms;
    offset = offsetOfIt;
    volume = volumeOfIt;
}

// --- colliders ---

Collider::Collider() : shape(std::make_unique<ColliderShape>(*this)) {}
Collider::~Collider() {
    if (shape->ignoredPairs)
        std::erase_if(PhysicsSettings::Get().ignoredPairs,
                      [&](const auto& pair) { return pair.first == Id() || pair.second == Id(); });
}

void Collider::OnEnable() { PhysicsWorld::Get().Add(*this); }
void Collider::OnDisable() {
    if (PhysicsWorld* world = PhysicsWorld::Existing()) world->Remove(*this);
}

void Collider::ShapeChanged() {
    if (shape->inWorld) PhysicsWorld::Get().FormAnew(*this);
}
void Collider::SetTrigger(bool on) {
    if (std::exchange(trigger, on) != on) ShapeChanged();
}

RigidBody* Collider::AttachedBody() const {
    if (shape->inWorld) PhysicsWorld::Get().FormWaiting();
    return shape->body;
}

Bounds Collider::GetBounds() const {
    if (shape->inWorld) PhysicsWorld::Get().FormWaiting();
    if (!shape->inWorld || !shape->shape) return {transform->Position(), {}};
    btVector3 low, high;
    shape->shape->getAabb(ToBullet(shape->Place()), low, high);
    return Bounds::Between(FromBullet(low), FromBullet(high));
}

Vector3 Collider::ClosestPoint(Vector3 point) const {
    if (shape->inWorld) PhysicsWorld::Get().FormWaiting();
    return shape->inWorld && shape->shape ? NearestPoint(*shape, point) : point;
}

bool Collider::Raycast(const Ray& ray, float distance, RayHit& hit) const {
    if (shape->inWorld) PhysicsWorld::Get().FormWaiting();
    return shape->inWorld && shape->shape && CastRay(*shape, ray, distance, hit);
}

void BoxCollider::MakeShape(ColliderShape& shape, Vector3 scale) const {
    Vector3 half = size * scale / 2;
    half = Max({std::abs(half.x), std::abs(half.y), std::abs(half.z)}, Vector3::One() * kSmallest);
    auto box = std::make_unique<btBoxShape>(ToBullet(half));
    shape.Set(std::move(box), {center * scale, {}}, 8 * half.x * half.y * half.z);
}

void SphereCollider::MakeShape(ColliderShape& shape, Vector3 scale) const {
    float size = std::max(radius * Largest(scale), kSmallest);
    shape.Set(std::make_unique<btSphereShape>(size), {center * scale, {}}, 4.f / 3 * kPi * size * size * size);
}

void CapsuleCollider::MakeShape(ColliderShape& shape, Vector3 scale) const {
    Vector3 across = scale;
    across[axis] = 0;
    float size = std::max(radius * Largest(across), kSmallest);
    float length = std::max(height * std::abs(scale[axis]) - 2 * size, 0.f);
    std::unique_ptr<btCollisionShape> capsule;
    if (axis == 0) capsule = std::make_unique<btCapsuleShapeX>(size, length);
    else if (axis == 2) capsule = std::make_unique<btCapsuleShapeZ>(size, length);
    else capsule = std::make_unique<btCapsuleShape>(size, length);
    shape.Set(std::move(capsule), {center * scale, {}}, kPi * size * size * (length + 4.f / 3 * size));
}

void GroundCollider::MakeShape(ColliderShape& shape, Vector3) const {
    if (!shape.body) shape.Set(std::make_unique<btStaticPlaneShape>(btVector3(0, 1, 0), 0.f), {}, 0);
}

// --- meshes ---

struct CollisionMesh::Prepared {
    std::vector<btVector3> vertices;
    std::vector<int> triangles;
    std::unique_ptr<btTriangleIndexVertexArray> array;
    std::unique_ptr<btBvhTriangleMeshShape> exact;
    std::vector<btVector3> hull;  // the corners of the convex hull
};

CollisionMesh::CollisionMesh() = default;
CollisionMesh::~CollisionMesh() = default;

CollisionMesh::Prepared& CollisionMesh::GetPrepared() {
    if (prepared) return *prepared;
    prepared = std::make_unique<Prepared>();
    for (Vector3 vertex : vertices) prepared->vertices.push_back(ToBullet(vertex));
    int count = static_cast<int>(vertices.size());
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        std::array corners{triangles[i], triangles[i + 1], triangles[i + 2]};
        if (std::all_of(corners.begin(), corners.end(), [&](int at) { return at >= 0 && at < count; }))
            prepared->triangles.insert(prepared->triangles.end(), corners.begin(), corners.end());
    }
    if (!prepared->triangles.empty()) {
        btIndexedMesh mesh;
        mesh.m_numTriangles = static_cast<int>(prepared->triangles.size() / 3);
        mesh.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(prepared->triangles.data());
        mesh.m_triangleIndexStride = 3 * sizeof(int);
        mesh.m_numVertices = count;
        mesh.m_vertexBase = reinterpret_cast<const unsigned char*>(prepared->vertices.data());
        mesh.m_vertexStride = sizeof(btVector3);
        prepared->array = std::make_unique<btTriangleIndexVertexArray>();
        prepared->array->addIndexedMesh(mesh, PHY_INTEGER);
        prepared->exact = std::make_unique<btBvhTriangleMeshShape>(prepared->array.get(), true);
        prepared->exact->setMargin(kMargin);
    }
    if (count > 3) {
        btConvexHullShape all(&prepared->vertices[0][0], count, sizeof(btVector3));
        btShapeHull hull(&all);
        if (count > 32 && hull.buildHull(0))
            prepared->hull.assign(hull.getVertexPointer(), hull.getVertexPointer() + hull.numVertices());
        else prepared->hull = prepared->vertices;
    }
    return *prepared;
}

Bounds CollisionMesh::GetBounds() const {
    if (vertices.empty()) return {};
    Bounds bounds{vertices[0], {}};
    for (Vector3 vertex : vertices) bounds.Include(vertex);
    return bounds;
}

void MeshCollider::MakeShape(ColliderShape& shape, Vector3 scale) const {
    if (!mesh) return;
    CollisionMesh::Prepared& prepared = mesh->GetPrepared();
    bool hull = convex || shape.body || trigger;
    if (!hull) {
        if (prepared.exact)
            shape.Set(std::make_unique<btScaledBvhTriangleMeshShape>(prepared.exact.get(), ToBullet(scale)), {}, 0);
        return;
    }
    if (prepared.hull.empty()) return;
    auto form =
        std::make_unique<btConvexHullShape>(&prepared.hull[0][0], static_cast<int>(prepared.hull.size()), sizeof(btVector3));
    form->setLocalScaling(ToBullet(scale));
    form->setMargin(kMargin);
    Vector3 size = mesh->GetBounds().Size() * scale;
    shape.Set(std::move(form), {}, std::abs(size.x * size.y * size.z));
}
