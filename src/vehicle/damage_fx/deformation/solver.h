#pragma once

#include <stop_token>

#include "vehicle/core/component.h"
#include "vehicle/damage_fx/deformation/island.h"
#include "vehicle/damage_fx/deformation/tier.h"

class Mesh;
class Torvex_Damage;
class Torvex_DetachablePart;

enum class BodyStiffnessPreset { Soft, Standard, Stiff, Custom };

// What a body's metal feels like. Compliance is the opposite of stiffness.
struct BodyMaterial {
    float anchorCompliance = 0.002f;  // of the hold that each particle has on its place
    float stretchCompliance = 0.000001f;
    float bendCompliance = 0.0001f;
    float plasticYield = 0.002f;  // m that it gives and springs back
    float plasticRate = 0.9f;     // the share of what is beyond that which stays, each substep
};

// Gives a car's body soft dents. Each mesh of the car's Torvex_Damage gets an island of particles; these are built over the
// first steps, and solved on other cores while they are awake. The results go into the damage's vertices and into the meshes.
// Torvex_DeformationBudget decides whether it may work at all.
class Torvex_DeformationSolver : public Torvex_Component, public BodyMaterial {
public:
    using Island = Torvex_DeformationIsland;
    // What became of the islands when it was last switched on.
    enum class EnableRoute {
        FirstBuild,
        Rebound,  // they were kept
        RigUnavailable,
        RebuiltRigReshaped,
        RebuiltBuildParamsChanged,
        RebuiltFrozenIslands,
        RebuiltBindingInvalid,
    };
    struct IslandStats {
        int particles = 0, constraints = 0;
        bool awake = false;
        float peakSpeed = 0;  // m/s
    };

    static constexpr float SleepVelocity = 0.001f;  // m/s
    static constexpr float RepairAnchorComplianceScale = 0.1f;

    int solverIterations = 6;       // 2 to 12, in each substep
    int substeps = 1;               // 1 to 3
    float velocityDamping = 0.94f;  // 0.85 to 0.999: the share of its speed that a particle keeps in a substep
    float settleTime = 0.5f;        // s that an island is slow before it sleeps
    float maxAwakeTime = 3;         // s, but for repairs
    int normalRecalcInterval = 3;   // steps
    BodyStiffnessPreset stiffnessPreset = BodyStiffnessPreset::Standard;  // code changes it by ApplyStiffnessPreset
    BodyStiffnessPreset lastAppliedPreset = BodyStiffnessPreset::Standard;
    float impactRadius = -1;          // m; -1: the damage's deformationRadius
    float impactEnergyScale = 1.75f;  // m/s for a normalised impulse of 1
    float weldEpsilon = 0.0001f;      // m within which vertices are one particle
    int maxParticlesPerMesh = 6000;
    bool asyncIslandBuild = true;
    int islandsPerBuildStep = 2;    // 0: no limit
    bool instantRepair = false;     // else the dents are seen to go
    float repairSettleTimeout = 6;  // real s that this may take

    void ApplyStiffnessPreset(BodyStiffnessPreset preset);
    static std::optional<BodyMaterial> TryGetPresetValues(BodyStiffnessPreset preset);  // none for Custom
    void ClampSettings();                                                               // Awake does it

    void InjectImpact(Vector3 worldPoint, Vector3 worldDirection, float impulse);  // a normalised one
    void BeginRepair();
    // These four end a repair that is under way, and write the islands into the meshes. False: no island did anything.
    bool RestoreRepairSnapshot();  // to where it began
    bool SnapToAuthored();
    void BakeAndSleepAll();
    bool RebindToLoadedState();  // the islands take the shape of the damage's vertices
    void ReleaseIslandsForMemoryBudget();

    bool IslandsBuilt() const { return built && !islands.empty(); }
    bool OwnsMeshes() const;
    Torvex_DeformationTier CurrentTier() const;
    std::string TierReason() const;
    bool HasLiveIslands() const { return AwakeIslandCount() > 0; }
    bool IsFullySettled();  // in its undamaged shape
    bool HasRepairSnapshot() const { return CountIslands(&Island::HasRepairSnapshot) > 0; }
    bool IsRepairing() const { return repairMode; }
    int IslandCount() const { return islands.Count(); }
    int FrozenIslandCount() const { return CountIslands(&Island::IsFrozen); }
    int AwakeIslandCount() const { return CountIslands(&Island::IsAwake); }
    int AwakeParticleCount() const;
    int64_t EstimatedIslandBytes() const;  // also of those that wait to be published
    bool AllBuffersDisposed() const { return CountIslands(&Island::IsCreated) == 0; }
    Island* GetIsland(int index) const;  // null outside
    IslandStats GetIslandStats(int index) const;
    bool IsNormalRecalcDue(int islandIndex) const;  // the islands take turns
    float ResolvedImpactRadius() const { return resolvedImpactRadius; }
    float LastImpactEnergy() const { return lastImpactEnergy; }
    EnableRoute LastEnableRoute() const { return lastEnableRoute; }
    int SolveStepCount() const { return solveStepCount; }
    bool InactiveMeshDeformationDisabled() const { return inactiveMeshDeformationDisabled; }

    bool BuildInProgress() const { return build.has_value(); }
    bool AsyncBuildActive() const { return build && build->isAsync; }
    int BuildCompletedCount() const { return build ? build->cursor : 0; }
    int BuildTotalCount() const { return build ? build->queue.Count() : 0; }
    static bool AsyncIslandBuildSupported() { return ProcessorCount() > 1; }
    static int AsyncIslandWorkerCapacity() { return Clamp(ProcessorCount() / 2, 1, 4); }  // for all cars together

    void Awake() override;
    void OnEnable() override;
    void FixedUpdate();
    void OnDisable() override;
    void OnDestroy() { DisposeIslands(); }

protected:
    struct AsyncBlueprintResult {
        int generation = 0;
        std::optional<IslandBlueprint> blueprint;
        std::string failure;  // "type: message"; empty for none
        bool canceled = false;
    };
    virtual Task<AsyncBlueprintResult> DispatchBlueprintBuild(MeshBuildInput input, int generation, std::stop_token cancel);

    bool JoinCar(Torvex_CarController& car) override;

private:
    struct AsyncBlueprintWork {
        int meshDataIndex = 0;
        Ref<MeshFilter> meshFilter;
        Ref<Mesh> sourceMesh;
        Task<AsyncBlueprintResult> task;
    };
    // What tells that the damage's vertices have changed.
    struct SeedState {
        int meshDataRevision = 0, damageStamp = 0;
        bool repaired = true, deformed = false, repairPending = false;

        static SeedState Of(const Torvex_Damage& damage);
        bool operator==(const SeedState&) const = default;
    };
    struct IncrementalBuild {
        List<int> queue;  // of meshes
        int cursor = 0;   // so many of them are done
        List<std::unique_ptr<Island>> results;
        BuildParams params;
        SeedState seed;
        bool isAsync = false;
        List<AsyncBlueprintWork> work;  // as the queue
        std::stop_source cancellation;
    };
    struct PendingStep {
        JobHandle handle;
        int islandIndex = 0;
    };

    Torvex_Damage* CarDamage();
    std::string Label();  // how its messages begin
    int CountIslands(bool (Island::*is)() const) const;
    EnableRoute CanRebindIslands(const Torvex_Damage* damage) const;
    void ResolveImpactRadius();
    void CheckStalePresetValues();
    void CheckMeshDeformationGate(const Torvex_Damage& damage);
    void HandleTierTransition(Torvex_DeformationTier from, Torvex_DeformationTier to);
    SolveParams ParamsOfStep(const Torvex_Damage& damage) const;
    void SolveAwakeIslands(Torvex_Damage& damage);
    void ApplyIslandToMesh(Island& island, bool isWrittenBack = false, bool normalsAreDue = true);
    bool ChangeIslands(const std::function<bool(Island&)>& change);
    void OnPartDetached(const Ref<Torvex_CarController>& car, const Ref<Torvex_DetachablePart>& part);
    void DisposeIslands();

    // These stand in solver_build.cpp.
    void TryBuildIslands(Torvex_Damage& damage);
    bool BeginIncrementalBuild(Torvex_Damage& damage);
    void BeginAsyncBlueprintBuild(const Torvex_Damage& damage);
    void AdvanceAsyncBlueprintBuild(const Torvex_Damage& damage);
    void FinalizeNextBlueprint(const Torvex_Damage& damage);
    void AdvanceSynchronousBuild(const Torvex_Damage& damage);
    int IslandsWantedInStep() const;
    void RecordBuiltIsland(std::unique_ptr<Island> island);
    void FallBackToSynchronousBuild(std::string_view reason, const std::string& failure);
    void PublishIncrementalBuild(const Torvex_Damage& damage);
    void AbortIncrementalBuild();
    void CancelAsyncWork();
    static bool ValidateBuildQueueEntry(const Torvex_Damage& damage, int meshIndex);
    static bool Reseed(Island& island, const Torvex_Damage& damage);

    List<std::unique_ptr<Island>> islands;
    bool built = false;
    std::optional<BuildParams> builtParams;
    std::optional<IncrementalBuild> build;
    int asyncBuildGeneration = 0;  // a result that has another number is not wanted any more
    List<PendingStep> pendingSteps;

    float resolvedImpactRadius = -1;
    float lastImpactEnergy = 0;
    bool repairMode = false;
    int solveStepCount = 0;
    EnableRoute lastEnableRoute = EnableRoute::FirstBuild;
    Torvex_DeformationTier previousTier = Torvex_DeformationTier::Full;
    std::optional<BodyStiffnessPreset> checkedPreset;
    bool inactiveMeshDeformationDisabled = false;
    bool warnedNoDamage = false, warnedAsyncBuildFallback = false;
};
