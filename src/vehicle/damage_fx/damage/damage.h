#pragma once

#include "engine/assets/layer_set.h"
#include "engine/physics/collision.h"
#include "engine/routines/cancellation.h"
#include "vehicle/core/component.h"
#include "vehicle/damage_fx/damage/octree.h"

class Mesh;
class Torvex_DeformationSolver;
class Torvex_DetachablePart;
class Torvex_Light;
class Torvex_WheelCollider;

enum class Torvex_DamageZone { Front, Rear, Left, Right };

// Turns a car's collisions into damage: lost health, dents, bent and lost wheels, loose parts, broken lamps. And repairs it.
//
// All damage grows with a collision's normalised impulse: its N·s by 7500, at most 10. Dents go into this component's own
// copies of the vertices at once, and are shown in the next frame. While a Torvex_DeformationSolver owns the meshes, that one
// makes and removes the dents.
class Torvex_Damage : public Torvex_Component {
public:
    enum class DeformationDirectionMode {
        Legacy,     // towards the car's origin
        Corrected,  // along the contact's normal
    };
    // How the last repair has ended.
    enum class RepairRoute {
        None,
        LegacySameFrame,   // there is no solver: the vertices were copied back
        InstantSnap,       // the solver has done the same
        SettledClean,      // it has pulled the body back into shape
        SettledShortSnap,  // it came to rest short of that, and the rest was done at once
        BackstopSnap,      // it took too long, and the rest was done at once
        Preempted,         // new damage has called it off
    };
    struct OriginalMeshVerts {
        List<Vector3> meshVerts;  // in the mesh's space
        bool operator==(const OriginalMeshVerts&) const = default;
    };
    struct OriginalWheelPos {
        Vector3 wheelPosition;  // within its parent
        Quaternion wheelRotation;
    };
    struct PartState {
        float strength = 0;
        bool broken = false;
    };
    // What is saved.
    struct DamageData {
        List<OriginalMeshVerts> originalMeshData, damagedMeshData;
        List<OriginalWheelPos> originalWheelData, damagedWheelData;
        List<bool> lightData;  // broken
        int dataVersion = 0;   // 0 has nothing of what follows
        List<float> zoneHealth;
        List<PartState> partData;
        List<bool> wheelDeflated;

        void Initialize(Torvex_Damage& damage);
    };
    using SeamGroups = std::vector<std::vector<int>>;  // each: vertices that share one normal

    static constexpr float kFullHealth = 100;
    static constexpr float SEAM_NORMAL_AGREEMENT = 0.999f;  // least dot product of normals that belong to one smooth surface

    std::string saveName;               // empty: the car's name
    bool automaticInstallation = true;  // it fills the four lists below itself
    LayerSet damageFilter{~0u};         // what does damage
    float maximumDamage = 0.75f;        // m: the deepest dent, and where wheels tear off; 0: neither
    bool processInactiveSceneObjects = false;

    bool meshDeformation = true;
    bool softBodyDeformation = false;  // it gives the car a Torvex_DeformationSolver
    float deformationRadius = 0.75f;   // m
    float deformationMultiplier = 1;
    DeformationDirectionMode deformationDirectionMode = DeformationDirectionMode::Legacy;
    float minimumCollisionImpulse = 0.5f;              // normalised
    float minimumVertDistanceForDamagedMesh = 0.002f;  // m: what is nearer to its place counts as repaired
    bool recalculateNormals = true;
    bool preserveAuthoredNormals = true;  // where nothing has moved
    float normalDeformBlendRange = 0.1f;  // m of a dent over which they become the recalculated ones
    bool weldSeamNormals = true;
    bool recalculateBounds = true;

    bool wheelDamage = true;
    float wheelDamageRadius = 2;  // m
    float wheelDamageMultiplier = 1;
    bool wheelDetachment = true;
    float spawnDetachGrace = 1;  // s in which a new car loses no wheel

    bool lightDamage = true;
    float lightDamageRadius = 0.75f;  // m
    float lightDamageMultiplier = 1;

    bool partDamage = true;
    float partDamageRadius = 1;  // m
    float partDamageMultiplier = 1;

    bool trackZoneHealth = true;
    bool mechanicalDamage = false;   // it gives the car a Torvex_DamageMechanics
    float zoneDamageMultiplier = 3;  // health lost for a normalised impulse of 1

    List<Ref<MeshFilter>> meshFilters;
    List<Ref<Torvex_Light>> lights;
    List<Ref<Torvex_DetachablePart>> parts;
    List<Ref<Torvex_WheelCollider>> wheels;

    List<OriginalMeshVerts> originalMeshData, damagedMeshData;   // as meshFilters
    List<OriginalWheelPos> originalWheelData, damagedWheelData;  // as the car's wheels
    std::array<float, 4> zoneHealth{kFullHealth, kFullHealth, kFullHealth, kFullHealth};
    ContactPoint contactPoint;  // of the last collision that did damage

    bool deformingNow = false;  // a dent waits to be shown
    bool deformed = false;      // the last one has been
    bool repairNow = false;     // asks for a repair; on a whole car it stands until the next damage
    bool repaired = true;

    using Torvex_Component::Initialize;
    void Initialize();  // once; Start does it
    bool IsInitialized() const { return initialized; }

    void OnCollision(const Collision& collision);
    // Around contactPoint, by a normalised impulse.
    void DamageMesh(float impulse);
    void DamageWheel(float impulse);
    void DamagePart(float impulse);
    void DamageLight(float impulse);
    void DetachWheel(const Ref<Torvex_WheelCollider>& wheel);
    void MarkDamaged();  // calls a running repair off

    float GetZoneHealth(int zone) const;               // 0 to 1
    float GetOverallDamageRatio() const;               // 0 to 1
    float GetWheelDamageOffset(int wheelIndex) const;  // m
    Vector3 GetWheelDisplacement(int wheelIndex) const;

    bool SolverOwnsMeshes();
    bool RepairPending() const { return repairPending; }  // the solver is at it
    int DamageStamp() const { return damageStamp; }       // changes with every damage
    int MeshDataRevision() const { return meshDataRevision; }  // changes when the two lists of vertices are replaced
    RepairRoute LastRepairRoute() const { return lastRepairRoute; }
    float LastRepairSeconds() const { return lastRepairSeconds; }  // real ones
    void AbandonPendingRepair();
    void FinishRepair(RepairRoute route);

    // Each answers in the mesh's space. The first asks the undamaged shape, the others the present one.
    Vector3 NearestVertexWithOctree(int meshIndex, Vector3 localPoint) const;
    static Vector3 NearestVertexRaw(const Transform& space, const MeshFilter& meshFilter, Vector3 worldPoint);
    Task<Vector3> NearestVertex(const Transform& space, const MeshFilter& meshFilter, Vector3 worldPoint);

    void ShowMesh(int meshIndex, bool normalsAreDue = true);  // gives it its damaged vertices
    void RecalculateMeshNormals(Mesh& mesh, int meshIndex);
    void BuildAllSeamNormalGroups();
    static SeamGroups BuildSeamNormalGroups(std::span<const Vector3> vertices, std::span<const Vector3> normals);

    // In the preferences, under saveName.
    void Save();
    void Load();
    void Delete();

    void Start() { Initialize(); }
    void Update();
    void Reload() override;
    void OnDestroy();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    friend class Torvex_DamageData;

    bool IsReady() { return initialized && CarController(); }
    void CollectPieces(Torvex_CarController& car);
    void CheckMeshData();
    void CheckWheelData();
    template <class Helper>
    void AddWhenMissing();

    bool DamageZone(float impulse);  // whether its health has changed
    void Dent(int meshIndex, Vector3 direction, float depth);
    void CheckDamage();

    void CheckRepair();
    bool BeginSolverRepair();
    void RepairMeshes();
    void RepairWheels();
    void PollSolverRepair();
    void PreemptRepair();
    void CancelSearches();

    void WeldSeams(int meshIndex);
    void BlendWithAuthoredNormals(int meshIndex);

    bool initialized = false;
    double _spawnTime = -999;
    int meshDataRevision = 0;
    List<Ref<Mesh>> instancedMeshes;
    List<std::optional<Torvex_Octree>> octrees;  // each is built by the first collision
    std::optional<CancellationSource> cancellationTokenSource;

    List<std::vector<Vector3>> authoredNormals;  // empty for a mesh that had none
    List<SeamGroups> seamNormalGroups;
    std::vector<Vector3> normalBuffer;

    bool repairPending = false;
    int damageStamp = 0;
    int repairStamp = 0;  // the damage stamp when the solver began
    RepairRoute lastRepairRoute = RepairRoute::None;
    float lastRepairSeconds = 0;
    float repairElapsed = 0;
};

// Whether it is the visible model of one of the wheels, or a piece of that.
bool IsWheelMesh(const MeshFilter& meshFilter, const List<Ref<Torvex_WheelCollider>>& wheels);
