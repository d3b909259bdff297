#pragma once

#include "engine/routines/jobs.h"
#include "vehicle/damage_fx/deformation/island_jobs.h"
#include "vehicle/damage_fx/deformation/particle_hash.h"

class MeshFilter;

struct SolveParams {
    float deltaTime = 0;  // s
    int substeps = 1, iterations = 1;
    float velocityDamping = 1;  // the share of its speed that a particle keeps in a substep
    float anchorCompliance = 0;
    float anchorComplianceScale = 1;
    float stretchCompliance = 0, bendCompliance = 0;
    float plasticYield = 0;   // m
    float plasticRate = 0;    // the share of what is beyond it that stays, each substep
    float maximumDamage = 0;  // m; 0: no limit
    float sleepVelocity = 0;  // m/s
    float settleTime = 0;     // s below that speed, then it sleeps
    float maxAwakeTime = 0;   // s
    bool suspendPlasticity = false, suspendAwakeTimeout = false;
};

// The soft body of one mesh, in that mesh's space. It sleeps until it is hit or repaired; a frozen one belongs to a part that has
// come off, and does neither.
//
// From scheduling a job until its completion the island is that job's: nothing else may be asked of it.
class Torvex_DeformationIsland {
public:
    using Vertices = std::span<const Vector3>;
    static constexpr int WRITE_BACK_INNER_BATCH = 256;

    // The three stages in one go. Null for a mesh that cannot be read, or vertices that are not its own.
    static std::unique_ptr<Torvex_DeformationIsland> Build(const Ref<MeshFilter>& meshFilter, Vertices authored, Vertices current,
                                                           BuildParams params);
    static MeshBuildInput Prefetch(const Ref<MeshFilter>& meshFilter, Vertices authored, Vertices current, BuildParams params);
    // Only this one may run on any thread.
    static std::optional<IslandBlueprint> BuildBlueprint(const MeshBuildInput& input) { return ::BuildBlueprint(input); }
    static std::unique_ptr<Torvex_DeformationIsland> FinalizeBuild(const Ref<MeshFilter>& meshFilter,
                                                                   const std::optional<IslandBlueprint>& blueprint);
    void Dispose();  // afterwards it does nothing, and answers false

    int MeshDataIndex = -1;  // of its mesh in the lists of the car's Torvex_Damage

    const Ref<MeshFilter>& BoundMeshFilter() const { return meshFilter; }
    int ParticleCount() const { return static_cast<int>(arrays.particlePositions.size()); }
    int ConstraintCount() const { return static_cast<int>(arrays.constraintPairs.size()); }
    int VertexCount() const { return static_cast<int>(arrays.vertexParticles.size()); }
    int BatchCount() const { return static_cast<int>(arrays.batchStarts.size()); }
    bool IsCreated() const { return !arrays.particlePositions.empty(); }
    bool IsDisposed() const { return !IsCreated(); }
    bool IsAwake() const { return awake; }
    bool IsFrozen() const { return frozen; }
    bool HasRepairSnapshot() const { return hasRepairSnapshot; }
    float MaxVelocity() const { return maxVelocity; }  // m/s, in the last step
    int64_t EstimatedBytes() const { return estimatedBytes; }
    bool IsWithinAuthored(float tolerance) const { return MaxDisplacementFromAuthored() <= tolerance; }
    float MaxDisplacementFromAuthored() const;

    Vertices ParticlePositions() const { return arrays.particlePositions; }
    Vertices ParticlePreviousPositions() const { return arrays.particlePreviousPositions; }
    Vertices ParticleAnchors() const { return arrays.particleAnchors; }
    Vertices ParticleAuthoredPositions() const { return arrays.particleAuthored; }
    Vertices ParticleBuildPositions() const { return arrays.particleBuildPositions; }
    std::span<const ConstraintPair> ConstraintPairs() const { return arrays.constraintPairs; }
    std::span<const float> ConstraintRestLengths() const { return arrays.constraintRestLengths; }
    std::span<const int> BatchStarts() const { return arrays.batchStarts; }
    std::span<const int> BatchCounts() const { return arrays.batchCounts; }
    std::span<const int> BatchStretchCounts() const { return arrays.batchStretchCounts; }
    std::span<const int> VertexParticles() const { return arrays.vertexParticles; }
    Vertices VertexBuildPositions() const { return arrays.vertexBuildPositions; }
    Vertices AnchorSnapshot() const { return arrays.anchorSnapshot; }
    std::span<const float> RestLengthSnapshot() const { return arrays.restLengthSnapshot; }
    Vertices PositionSnapshot() const { return arrays.positionSnapshot; }

    // The particles within the radius gain speed along the direction: all of it at the point. False: none was hit.
    bool InjectImpact(Vector3 worldPoint, Vector3 worldDirection, float radius, float speed, float stepTime);
    void Wake();
    void ForceSleep();
    void Freeze();
    void Unfreeze() { frozen = false; }

    // A step: on this thread, or as a job that FinishStep follows. There is none while it sleeps.
    bool Step(const SolveParams& params);
    std::optional<IslandStepJob> TryBuildStepJob(const SolveParams& params);
    JobHandle ScheduleStep(const SolveParams& params);
    void FinishStep(const SolveParams& params);

    // From particles to vertices: on this thread, or as a job that CopyWriteBackTo follows. False: they are not its vertices.
    bool WriteBack(std::span<Vector3> target);
    std::optional<IslandWriteBackJob> TryBuildWriteBackJob();
    JobHandle ScheduleWriteBack(const JobHandle& after);
    bool CopyWriteBackTo(std::span<Vector3> target) const;

    void BeginRepair();            // from now on the steps pull it into its undamaged shape
    bool RestoreRepairSnapshot();  // back to where the repair began
    void InvalidateRepairSnapshot() { hasRepairSnapshot = false; }
    bool SnapToAuthored();
    bool RebindToLoadedState(Vertices authored, Vertices current);  // `current` becomes the shape in which it rests

private:
    struct Arrays {
        std::vector<Vector3> particlePositions;
        std::vector<Vector3> particlePreviousPositions;  // a substep ago: the difference is the velocity
        std::vector<Vector3> particleAnchors;            // where each is pulled to; dents move them
        std::vector<Vector3> particleAuthored;
        std::vector<Vector3> particleBuildPositions;  // when it was last seeded
        std::vector<ConstraintPair> constraintPairs;
        std::vector<float> constraintRestLengths;
        std::vector<int> batchStarts, batchCounts, batchStretchCounts;
        std::vector<float> anchorLambdas, constraintLambdas;
        std::vector<int> vertexParticles;
        std::vector<Vector3> vertexBuildPositions, vertexOutput;
        std::vector<float> stepResults;
        std::vector<Vector3> anchorSnapshot, positionSnapshot;
        std::vector<float> restLengthSnapshot;

        int64_t Bytes() const;
    };

    void Allocate(const IslandBlueprint& blueprint);
    void RestIn(Vertices shape);  // sets the anchors and the rest lengths
    void EndJump();               // after the particles were put somewhere else

    Ref<MeshFilter> meshFilter;
    Arrays arrays;
    ParticleHash hash;
    int64_t estimatedBytes = 0;
    int positionsVersion = 0;
    bool awake = false, frozen = false, hasRepairSnapshot = false;
    float maxVelocity = 0;
    float settleAccumulator = 0, awakeAccumulator = 0;  // s
};
