/*
 * Turns the vertices of a mesh into particles held by anchors and distance constraints, lets them
 * move after a hit or during a repair, and carries the result back to the vertices. Building runs
 * from Prefetch through BuildBlueprint to FinalizeBuild. An impact or a repair wakes the island; a
 * step then runs directly or as a job, and FinishStep must follow the completed job to decide
 * whether it sleeps again. The jobs work on the island's own arrays, so these must stay in place
 * until a job is done. Writing back is separate and also works on a sleeping island.
 */
#include "vehicle/damage_fx/deformation/island.h"

#include "engine/render/mesh_filter.h"

// --- building ---

std::unique_ptr<Torvex_DeformationIsland> Torvex_DeformationIsland::Build(const Ref<MeshFilter>& meshFilter, Vertices authored,
                                                                          Vertices current, BuildParams params) {
    return FinalizeBuild(meshFilter, BuildBlueprint(Prefetch(meshFilter, authored, current, params)));
}

// Copies the vertices, so that the blueprint can be worked out on another thread while the
// originals change. An empty input means that there is nothing to build.
MeshBuildInput Torvex_DeformationIsland::Prefetch(const Ref<MeshFilter>& meshFilter, Vertices authored, Vertices current,
                                                  BuildParams params) {
    const Mesh* mesh = meshFilter ? meshFilter->SharedMesh().Get() : nullptr;
    if (!mesh || current.empty()) return {};
    // Particles are mapped by vertex index, so both lists must match the mesh one to one.
    if (authored.size() != current.size() || std::ssize(current) != mesh->VertexCount()) return {};
    MeshBuildInput input{.authoredSnapshot{authored.begin(), authored.end()},
                         .currentSnapshot{current.begin(), current.end()},
                         .vertexCount = mesh->VertexCount(),
                         .weldEpsilon = std::max(params.weldEpsilon, 1e-6f),
                         .maxParticlesPerMesh = std::max(params.maxParticlesPerMesh, 1),
                         .valid = true};
    // Parts made of lines or points add no triangles, though their vertices remain in the
    // snapshots.
    for (const Mesh::Part& part : mesh->Parts())
        if (part.topology == Topology::Triangles) input.submeshTriangles.push_back(part.indices);
    return input;
}

std::unique_ptr<Torvex_DeformationIsland> Torvex_DeformationIsland::FinalizeBuild(
    const Ref<MeshFilter>& meshFilter, const std::optional<IslandBlueprint>& blueprint) {
    if (!meshFilter || !blueprint) return nullptr;
    auto island = std::make_unique<Torvex_DeformationIsland>();
    island->meshFilter = meshFilter;
    island->Allocate(*blueprint);
    return island;
}

// All that the steps will need.
void Torvex_DeformationIsland::Allocate(const IslandBlueprint& blueprint) {
    // Equal current and previous positions mean that it starts without speed.
    arrays.particlePositions = arrays.particlePreviousPositions = blueprint.particlePositions;
    // The anchors start at the current shape, not the authored one, so dents that are already
    // there count as rest.
    arrays.particleAnchors = arrays.particleBuildPositions = blueprint.particlePositions;
    arrays.particleAuthored = blueprint.particleAuthored;
    arrays.constraintPairs = blueprint.sortedPairs;
    arrays.constraintRestLengths = blueprint.sortedRestLengths;
    arrays.batchStarts = blueprint.batchStarts;
    arrays.batchCounts = blueprint.batchCounts;
    arrays.batchStretchCounts = blueprint.batchStretchCounts;
    arrays.vertexParticles = blueprint.vertexToParticle;
    arrays.vertexBuildPositions = blueprint.vertexBuildPositions;
    arrays.anchorLambdas.resize(ParticleCount());
    arrays.constraintLambdas.resize(ConstraintCount());
    arrays.vertexOutput.resize(VertexCount());
    // A single slot: the highest speed of the step, which FinishStep reads.
    arrays.stepResults.resize(1);
    // The snapshots get their size now, so their memory is in the estimate before any repair
    // begins.
    arrays.anchorSnapshot.resize(ParticleCount());
    arrays.positionSnapshot.resize(ParticleCount());
    arrays.restLengthSnapshot.resize(ConstraintCount());
    hash = ParticleHash(ParticleCount());
    // Comes last, because Bytes counts elements and would miss arrays that have no size yet.
    estimatedBytes = arrays.Bytes() + hash.Bytes();
}

int64_t Torvex_DeformationIsland::Arrays::Bytes() const {
    const auto sum = [](const auto&... arrays) { return (std::span(arrays).size_bytes() + ...); };
    return sum(particlePositions, particlePreviousPositions, particleAnchors, particleAuthored, particleBuildPositions,
               constraintPairs, constraintRestLengths, batchStarts, batchCounts, batchStretchCounts, anchorLambdas,
               constraintLambdas, vertexParticles, vertexBuildPositions, vertexOutput, stepResults, anchorSnapshot,
               positionSnapshot, restLengthSnapshot);
}

// Empty particle positions are what IsCreated tests, so clearing the arrays is enough to make the
// guards in the other methods refuse.
void Torvex_DeformationIsland::Dispose() {
    arrays = {};
    hash = {};
    estimatedBytes = 0;
    hasRepairSnapshot = false;
    ForceSleep();
}

float Torvex_DeformationIsland::MaxDisplacementFromAuthored() const {
    float furthest = 0;  // m²
    // Compares squares and takes one root at the end. Without particles the answer is 0.
    for (int i = 0; i < ParticleCount(); ++i)
        furthest = std::max(furthest, (arrays.particlePositions[i] - arrays.particleAuthored[i]).LengthSquared());
    return std::sqrt(furthest);
}

// --- waking and sleeping ---

bool Torvex_DeformationIsland::InjectImpact(Vector3 worldPoint, Vector3 worldDirection, float radius, float speed,
                                            float stepTime) {
    // Put as a negation so that a NaN is refused as well.
    if (!IsCreated() || !meshFilter || frozen || !(stepTime > 0 && speed > 0 && radius > 0)) return false;
    const Vector3 point = meshFilter->transform->ToLocal(worldPoint);
    const Vector3 direction = meshFilter->transform->DirectionToLocal(worldDirection);
    if (direction.Length() < MINIMUM_PROJECTION_LENGTH) return false;
    // The kick is a distance: 10 m/s over 0.01 s gives 0.1 m. Previous positions are a substep
    // old, so the speed comes out right only if stepTime is the length of a substep. Dividing by
    // the length leaves just the direction to count.
    const Vector3 kick = direction * (speed * stepTime / direction.Length());

    bool hasHit = false;
    // The version rises in FinishStep and EndJump, whenever particles have moved, so that a grid
    // of old positions can be recognised.
    hash.EnsureSpatialHash(arrays.particlePositions, positionsVersion, radius);
    hash.VisitAround(point, [&](int particle) {
        const float distance = Distance(arrays.particlePositions[particle], point);
        if (distance > radius) return;
        // Moving the previous position back adds speed without a visible jump, and repeated hits
        // add up. At half the radius a particle gets half the kick; right at the edge it gets
        // none, but still counts as hit.
        arrays.particlePreviousPositions[particle] -= kick * SmoothStep(0, 1, 1 - distance / radius);
        hasHit = true;
    });
    if (hasHit) Wake();
    return hasHit;
}

void Torvex_DeformationIsland::Wake() {
    if (frozen || !IsCreated()) return;
    awake = true;
    // Each new hit restarts both clocks, so a car that is hit again and again can stay awake
    // beyond maxAwakeTime.
    settleAccumulator = awakeAccumulator = 0;
}

void Torvex_DeformationIsland::ForceSleep() {
    awake = false;
    settleAccumulator = awakeAccumulator = maxVelocity = 0;
    // Removes the remaining speed, which would otherwise carry on at the next waking. The
    // particles stay where they are.
    arrays.particlePreviousPositions = arrays.particlePositions;
}

void Torvex_DeformationIsland::Freeze() {
    // RestoreRepairSnapshot checks this flag and not `frozen`, so clearing it keeps a frozen
    // island from being moved back.
    hasRepairSnapshot = false;
    frozen = true;
    ForceSleep();
}

// --- a step ---

std::optional<IslandStepJob> Torvex_DeformationIsland::TryBuildStepJob(const SolveParams& params) {
    const int substeps = std::max(1, params.substeps);
    const float seconds = params.deltaTime / static_cast<float>(substeps);
    if (!IsCreated() || !awake || frozen || !(seconds > 0)) return {};
    // Compliance is scaled by the substep squared: 0.000001 at 0.01 s gives 0.01. More substeps
    // therefore raise alpha. Negative values count as 0, which is fully stiff.
    const auto alpha = [seconds](float compliance) { return std::max(compliance, 0.f) / (seconds * seconds); };
    return IslandStepJob{
        .positions = arrays.particlePositions,
        .previousPositions = arrays.particlePreviousPositions,
        .anchors = arrays.particleAnchors,
        .authored = arrays.particleAuthored,
        .pairs = arrays.constraintPairs,
        .restLengths = arrays.constraintRestLengths,
        .batchStarts = arrays.batchStarts,
        .batchCounts = arrays.batchCounts,
        .batchStretchCounts = arrays.batchStretchCounts,
        .anchorLambdas = arrays.anchorLambdas,
        .constraintLambdas = arrays.constraintLambdas,
        .results = arrays.stepResults,
        .substeps = substeps,
        .iterations = std::max(1, params.iterations),
        .subDeltaTime = seconds,
        .damping = Clamp01(params.velocityDamping),
        .anchorAlpha = alpha(params.anchorCompliance) * (params.anchorComplianceScale > 0 ? params.anchorComplianceScale : 1),
        .stretchAlpha = alpha(params.stretchCompliance),
        .bendAlpha = alpha(params.bendCompliance),
        .plasticYield = params.plasticYield,
        .plasticRate = Clamp01(params.plasticRate),
        .maximumDamage = params.maximumDamage,
        .applyPlasticity = !params.suspendPlasticity,
    };
}

bool Torvex_DeformationIsland::Step(const SolveParams& params) {
    const std::optional<IslandStepJob> job = TryBuildStepJob(params);
    if (!job) return false;
    job->Execute();
    FinishStep(params);
    return true;
}

JobHandle Torvex_DeformationIsland::ScheduleStep(const SolveParams& params) {
    const std::optional<IslandStepJob> job = TryBuildStepJob(params);
    // The job is captured by value, since the local one is gone before the thread gets to it. An
    // island with no step to do gives an empty handle.
    return job ? JobHandle::Schedule([job = *job] { job.Execute(); }) : JobHandle();
}

// Needs the same params as the step, as it adds their deltaTime to the clocks, and must wait for
// the job, whose result it reads.
void Torvex_DeformationIsland::FinishStep(const SolveParams& params) {
    if (!IsCreated()) return;
    ++positionsVersion;
    maxVelocity = arrays.stepResults[0];
    awakeAccumulator += params.deltaTime;
    const bool isSlow = maxVelocity < params.sleepVelocity;
    // One fast step starts the count again. With a settleTime of 1 s and steps of 0.25 s, it
    // sleeps at the fourth slow step in a row.
    settleAccumulator = isSlow ? settleAccumulator + params.deltaTime : 0;
    const bool hasSettled = isSlow && settleAccumulator >= params.settleTime;
    // The timeout also stops an island that is still moving. Here 0 does not mean unlimited: a
    // maxAwakeTime of 0 ends it after one step.
    if (hasSettled || (!params.suspendAwakeTimeout && awakeAccumulator >= params.maxAwakeTime)) ForceSleep();
}

// --- from particles to vertices ---

std::optional<IslandWriteBackJob> Torvex_DeformationIsland::TryBuildWriteBackJob() {
    if (!IsCreated()) return {};
    return IslandWriteBackJob{arrays.particlePositions, arrays.particleBuildPositions, arrays.vertexParticles,
                              arrays.vertexBuildPositions, arrays.vertexOutput};
}

// Pass the handle of the step as `after`, so that the vertices are taken from finished positions.
// It comes back unchanged when there is nothing to write, and the caller can wait on the result
// either way.
JobHandle Torvex_DeformationIsland::ScheduleWriteBack(const JobHandle& after) {
    const std::optional<IslandWriteBackJob> job = TryBuildWriteBackJob();
    if (!job) return after;
    const auto range = [job = *job](size_t begin, size_t end) {
        for (size_t vertex = begin; vertex < end; ++vertex) job.Execute(vertex);
    };
    return JobHandle::ScheduleRanges(VertexCount(), WRITE_BACK_INNER_BATCH, range, after);
}

bool Torvex_DeformationIsland::WriteBack(std::span<Vector3> target) {
    if (const std::optional<IslandWriteBackJob> job = TryBuildWriteBackJob())
        for (int vertex = 0; vertex < VertexCount(); ++vertex) job->Execute(vertex);
    return CopyWriteBackTo(target);
}

bool Torvex_DeformationIsland::CopyWriteBackTo(std::span<Vector3> target) const {
    // On a mismatch the target is left untouched.
    if (!IsCreated() || std::ssize(target) != VertexCount()) return false;
    std::ranges::copy(arrays.vertexOutput, target.begin());
    return true;
}

// --- repair ---

void Torvex_DeformationIsland::RestIn(Vertices shape) {
    arrays.particleAnchors.assign(shape.begin(), shape.end());
    for (int i = 0; i < ConstraintCount(); ++i) {
        const auto [a, b] = arrays.constraintPairs[i];
        arrays.constraintRestLengths[i] = Distance(shape[a], shape[b]);
    }
}

// Speed is the difference from the previous position, so a jump of 0.1 m would read as 10 m/s at a
// substep of 0.01 s. ForceSleep makes the two equal. The snapshot goes too, as it belongs to the
// state before the jump.
void Torvex_DeformationIsland::EndJump() {
    hasRepairSnapshot = false;
    ++positionsVersion;
    ForceSleep();
}

void Torvex_DeformationIsland::BeginRepair() {
    if (!IsCreated() || frozen) return;
    // A second call during a repair keeps the first snapshot, so restoring leads back to before
    // the whole repair.
    if (!std::exchange(hasRepairSnapshot, true)) {
        arrays.anchorSnapshot = arrays.particleAnchors;
        arrays.positionSnapshot = arrays.particlePositions;
        arrays.restLengthSnapshot = arrays.constraintRestLengths;
    }
    // Only the targets change, after they were saved above. The particles stay in their dents
    // until the steps pull them out.
    RestIn(arrays.particleAuthored);
    Wake();
}

bool Torvex_DeformationIsland::RestoreRepairSnapshot() {
    if (!hasRepairSnapshot) return false;
    arrays.particleAnchors = arrays.anchorSnapshot;
    arrays.particlePositions = arrays.positionSnapshot;
    arrays.constraintRestLengths = arrays.restLengthSnapshot;
    // Uses up the snapshot: a second restore returns false until another repair begins.
    EndJump();
    return true;
}

bool Torvex_DeformationIsland::SnapToAuthored() {
    if (!IsCreated() || frozen) return false;
    // The build positions are left alone, because they belong with vertexBuildPositions, from
    // which writing back starts.
    arrays.particlePositions = arrays.particleAuthored;
    RestIn(arrays.particleAuthored);
    EndJump();
    return true;
}

// Keeps the particles, the constraint pairs and the vertex mapping, and replaces only the shapes,
// so the vertices must be in the order of the build. Frozen islands are accepted too.
bool Torvex_DeformationIsland::RebindToLoadedState(Vertices authored, Vertices current) {
    if (!IsCreated() || std::ssize(authored) != VertexCount() || std::ssize(current) != VertexCount()) return false;
    AccumulateCentroids(authored, arrays.vertexParticles, arrays.particleAuthored);
    AccumulateCentroids(current, arrays.vertexParticles, arrays.particlePositions);
    // Both build shapes must change together, so that the displacement since seeding starts at
    // zero for the loaded vertices.
    arrays.particleBuildPositions = arrays.particlePositions;
    arrays.vertexBuildPositions.assign(current.begin(), current.end());
    // Must follow the new particle positions, from which it takes the anchors and lengths.
    RestIn(arrays.particlePositions);
    EndJump();
    return true;
}
