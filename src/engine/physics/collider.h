// Shapes that things bump into. A collider belongs to the nearest RigidBody on its object or above it; one without a body
// stands still. Its place and size follow the transform, scale included.
#pragma once

#include "engine/math/shapes.h"
#include "engine/objects/scene_object.h"
#include "engine/physics/physics_material.h"

class RigidBody;
struct ColliderShape;  // the physics library's side of it

class Collider : public Component {
public:
    ~Collider() override;

    // A trigger lets everything through and only reports what touches it.
    bool IsTrigger() const { return trigger; }
    void SetTrigger(bool on);

    Ref<PhysicsMaterial> material;  // none: friction 0.6, no bounce
    uint32_t excludedLayers = 0;    // a mask: objects of these layers pass through, whatever the layers' table says
    bool ignoredBySweeps = false;   // other bodies do not sweep against it; its own body still may

    RigidBody* AttachedBody() const;
    Bounds GetBounds() const;                   // in the world; empty at its place while it is switched off
    Vector3 ClosestPoint(Vector3 point) const;  // on the surface, or the point itself when it lies inside
    bool Raycast(const Ray& ray, float distance, struct RayHit& hit) const;  // against this one alone

    void OnEnable();
    void OnDisable();

protected:
    Collider();
    friend struct ColliderShape;
    friend class PhysicsWorld;

    virtual void MakeShape(ColliderShape& shape, Vector3 scale) const = 0;
    void ShapeChanged();

    std::unique_ptr<ColliderShape> shape;
    bool trigger = false;
};

class BoxCollider : public Collider {
public:
    Vector3 Center() const { return center; }
    Vector3 Size() const { return size; }
    void SetCenter(Vector3 next) { center = next, ShapeChanged(); }
    void SetSize(Vector3 next) { size = next, ShapeChanged(); }

private:
    void MakeShape(ColliderShape& shape, Vector3 scale) const override;
    Vector3 center, size = Vector3::One();
};

class SphereCollider : public Collider {
public:
    Vector3 Center() const { return center; }
    float Radius() const { return radius; }
    void SetCenter(Vector3 next) { center = next, ShapeChanged(); }
    void SetRadius(float next) { radius = next, ShapeChanged(); }

private:
    void MakeShape(ColliderShape& shape, Vector3 scale) const override;
    Vector3 center;
    float radius = 0.5f;
};

class CapsuleCollider : public Collider {
public:
    Vector3 Center() const { return center; }
    float Radius() const { return radius; }
    float Height() const { return height; }  // with both caps
    int Axis() const { return axis; }        // 0 x, 1 y, 2 z
    void SetCenter(Vector3 next) { center = next, ShapeChanged(); }
    void SetRadius(float next) { radius = next, ShapeChanged(); }
    void SetHeight(float next) { height = next, ShapeChanged(); }
    void SetAxis(int next) { axis = next, ShapeChanged(); }

private:
    void MakeShape(ColliderShape& shape, Vector3 scale) const override;
    Vector3 center;
    float radius = 0.5f, height = 2;
    int axis = 1;
};

// Triangles to bump into. Many colliders can share one; what the solver needs of it is prepared once.
class CollisionMesh : public DataAsset {
public:
    CollisionMesh();
    ~CollisionMesh() override;
    List<Vector3> vertices;
    List<int> triangles;  // three places in `vertices` each

    struct Prepared;
    Prepared& GetPrepared();  // do not change the mesh afterwards
    Bounds GetBounds() const;

private:
    std::unique_ptr<Prepared> prepared;
};

// Exact triangles for what stands still; on a moving body only the convex hull works.
class MeshCollider : public Collider {
public:
    const Ref<CollisionMesh>& Mesh() const { return mesh; }
    bool IsConvex() const { return convex; }
    void SetMesh(Ref<CollisionMesh> next) { mesh = std::move(next), ShapeChanged(); }
    void SetConvex(bool on) { convex = on, ShapeChanged(); }

private:
    void MakeShape(ColliderShape& shape, Vector3 scale) const override;
    Ref<CollisionMesh> mesh;
    bool convex = false;
};

// Flat ground without an end: everything below the object, along its up axis. Only for what stands still.
class GroundCollider : public Collider {
private:
    void MakeShape(ColliderShape& shape, Vector3 scale) const override;
};
