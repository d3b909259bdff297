// The physical world: what stands in it, and how it moves on. It comes with its first thing and ends with its last, so that
// a new scene begins like a new process.
#pragma once

#include "engine/physics/collision.h"
#include "engine/physics/configurable_joint.h"
#include "engine/physics/detail/broadphase.h"
#include "engine/physics/detail/encounters.h"
#include "engine/physics/detail/mesh_squares.h"
#include "engine/physics/physics.h"
#include "engine/physics/wheel_collider.h"

// A collider's part of the physics library's world.
struct ColliderShape final : PlaceWatcher {
    explicit ColliderShape(Collider& collider) : collider(collider) {}

    Collider& collider;
    std::unique_ptr<btCollisionShape> shape;
    uint64_t form = 0;                          // another number for each shape
    Pose offset;                                // of the shape within the collider's object, scale included
    float volume = 0;                           // m³; shares a body's mass among its colliders
    float thickness = 0;                        // m, half of the shortest side
    std::unique_ptr<btCollisionObject> object;  // of what has no body, and of triggers
    btTransform fromWorld;                      // into the shape's own space; of what has no body
    RigidBody* body = nullptr;
    int index = -1;  // among the body's solid parts
    Pose inBody;     // of the shape within the body's object
    Vector3 scale;

    bool inWorld = false;
    bool waiting = false;      // to be formed anew
    uint64_t seenMove = 0;     // the last one within the body
    int layer = 0;
    uint32_t excluded = 0;
    int ignoredPairs = 0;
    bool moved = false;        // it stands without a body, and waits among those that somebody has moved

    bool IsSettled() const { return !body && object && !moved; }  // it stands where its object is
    void PutObject();                                             // where the shape is
    bool IsCarried() const { return body && index < 0; }  // a trigger that moves with a body
    uint64_t LastMove() const { return body ? collider.transform->LastMoveWithin(*body->transform) : 0; }
    Pose Place() const;  // of the shape in the world
    void Set(std::unique_ptr<btCollisionShape> next, Pose offsetOfIt, float volumeOfIt);
    void OnMoved() override;
    static ColliderShape& Of(const Collider& collider) { return *collider.shape; }
};

// A body's part of it. The library's body stands at the centre of mass and along the main axes of inertia.
struct BodyCore {
    explicit BodyCore(RigidBody& owner);

    RigidBody& owner;
    btCompoundShape shape;
    btRigidBody body;
    std::vector<Collider*> parts = WithRoom<Collider*>(4);  // by their index in the shape
    std::vector<WheelCollider*> wheels;
    float substepSpeed = 5;  // m/s; below it the wheels move in `substepsBelow` parts of a step
    int substepsBelow = 12, substepsAbove = 8;
    Pose frame;                  // of the library's body within the object
    Pose now, before;            // the object's places after the last two steps
    uint32_t seenChanges = ~0u;  // of the transform when it agreed with `now` or showed a place before it
    bool shown = false;          // the transform shows a place between the two
    bool inWorld = false;
    bool partsChanged = true;

    float mass = 1;
    bool kinematic = false, gravity = true, detects = true;
    bool automaticCenter = true, automaticInertia = true;
    Vector3 center, inertia = Vector3::One();
    Quaternion inertiaRotation;
    Pose automatic;  // centre of mass and main axes, as the colliders give them
    Vector3 automaticTensor = Vector3::One();
    float linearDamping = 0, angularDamping = 0.05f, maximumAngularSpeed = 7, maximumDepenetrationSpeed = 1e30f;
    uint32_t constraints = 0;
    Interpolation interpolation = Interpolation::None;
    CollisionDetection detection = CollisionDetection::Discrete;
    std::optional<Vector3> targetPosition;
    std::optional<Quaternion> targetRotation;
    Pose target;                                    // of a kinematic body, for the end of this step
    Vector3 velocityBefore, angularVelocityBefore;  // the solver's step

    static BodyCore& Of(const RigidBody& body) { return *body.core; }
    void FollowTransform();        // when somebody has moved it
    void Place(const Pose& pose);  // puts the body there, and leaves the transform alone
    void ShowTransform(const Pose& pose);
    void Rebuild();     // shape, centre of mass and inertia, after a change of its parts
    void PlaceFrame();  // after a change of the centre of mass or of the axes
    void ApplyMass();
    void AimAtTarget(float seconds);  // a kinematic body takes the speed that brings it where it was told
    void MoveTowardsTarget(float share);
    void ApplyKind();    // dynamic or kinematic, frozen axes, gravity, detection
    void Wake() { body.activate(true); }
};

// An object of the library's world leads to its body, or else to its one collider.
inline const BodyCore* BodyOf(const btCollisionObject& object) {
    return object.getUserIndex() ? static_cast<BodyCore*>(object.getUserPointer()) : nullptr;
}
inline const Collider* SingleCollider(const btCollisionObject& object) {
    return object.getUserIndex() ? nullptr : static_cast<Collider*>(object.getUserPointer());
}

class PhysicsWorld {
public:
    static PhysicsWorld& Get();
    static PhysicsWorld* Existing();

    PhysicsWorld();
    ~PhysicsWorld();

    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Add(ConfigurableJoint& joint);
    void Remove(ConfigurableJoint& joint);
    void Add(WheelCollider& wheel);
    void Remove(WheelCollider& wheel);
    void FormAnew(Collider& collider);
    void FormBelow(SceneObject& object);  // whoever may belong to another body now

    void Sync();         // takes over what has changed in transforms, layers and colliders
    void FindWheels();   // so that bodies know theirs
    void FormWaiting();  // only colliders that are new or changed: so that bodies know their parts
    void BeforeStep();
    void Step();
    void AfterSteps();

    // Whether their layers, exclusions and pairs let them meet.
    bool MayTouch(const Collider& a, const Collider& b) const;
    void Refilter(const Collider& collider);  // its contacts are looked for again
    void Refilter(const RigidBody& body);
    void RefilterAll();

    static Collider* ColliderOf(const btCollisionObject& object, int index);

    Broadphase broadphase;
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher;
    btSequentialImpulseConstraintSolver solver;
    struct Dynamics : btDiscreteDynamicsWorld {
        using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
        // Forces hold through all parts of a step.
        void BeginStep() { applyGravity(); }
        void StepPart(float seconds, float ofStep);
        void EndStep() { clearForces(); }
        void calculateSimulationIslands() override;  // between finding contacts and solving them
    } world;
    std::vector<RigidBody*> bodies;
    std::vector<Collider*> carried;  // those of bodies. What stands is in no list: a step costs the same on any length of road
    std::vector<Collider*> moved;    // standing ones
    std::vector<ConfigurableJoint*> joints;
    std::vector<WheelCollider*> wheels;
    Encounters encounters;
    MeshSquares meshSquares;
    uint32_t carriedLayers = 0;  // that anything with a body has had at a step

private:
    void Attach(ColliderShape& shape);
    void Detach(ColliderShape& shape);
    void Follow(ColliderShape& shape);
    void BeginBodies(float seconds);
    void Solve(float seconds);
    void FollowLayer(ColliderShape& shape);
    void TakeLayer(ColliderShape& shape);
    void RememberSpeeds();
    void EndBodies();
    void EndIfEmpty();

    std::vector<Collider*> waiting;
    int colliderCount = 0;
    bool wheelsChanged = false;
    double lastStep = 0;
};

// What holds beyond the life of a world.
struct PhysicsSettings {
    Vector3 gravity{0, -9.81f, 0};
    std::array<uint32_t, 32> ignoredLayers{};  // by layer: a mask of those that pass through it
    std::set<std::pair<uint64_t, uint64_t>> ignoredPairs;
    static PhysicsSettings& Get();
};
