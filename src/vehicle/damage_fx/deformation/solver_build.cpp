// How a solver gets its islands. Their topology is worked out on other cores, from copies; a few are finished in each physics
// step, in their order, and all are published together. When the other cores fail, the main thread does it, as slowly.
#include "engine/render/mesh_filter.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/deformation/budget.h"
#include "vehicle/damage_fx/deformation/solver.h"

namespace {

WorkerGate& AsyncWorkerGate() {
    static auto& gate = *new WorkerGate(Torvex_DeformationSolver::AsyncIslandWorkerCapacity());  // workers use it to the very end
    return gate;
}

std::string Describe(const std::exception& failure) { return TypeName(typeid(failure)) + ": " + failure.what(); }

// The meshes that get an island. Nothing while the damage's vertices are not theirs.
std::optional<List<int>> MeshesToBuild(const Torvex_Damage& damage, const List<Ref<Torvex_WheelCollider>>& wheels) {
    // An empty optional and an empty list differ. The optional means not yet: no build begins and
    // the present islands stay. An empty list is a valid queue with nothing to do, which counts as
    // finished at once.
    const int count = damage.meshFilters.Count();
    if (count == 0 || damage.originalMeshData.Count() != count || damage.damagedMeshData.Count() != count) return {};
    List<int> queue;
    for (int i = 0; i < count; ++i) {
        const Ref<MeshFilter>& filter = damage.meshFilters[i];
        const Mesh* mesh = filter ? filter->SharedMesh().Get() : nullptr;
        // These meshes are passed over, whereas a vertex count that does not match gives up the
        // whole queue: snapshots and triangles refer to vertices by index.
        if (!mesh || mesh->VertexCount() == 0 || IsWheelMesh(*filter, wheels)) continue;
        if (damage.originalMeshData[i].meshVerts.Count() != mesh->VertexCount()) return {};
        if (damage.damagedMeshData[i].meshVerts.Count() != mesh->VertexCount()) return {};
        queue.push_back(i);
    }
    return queue;
}

MeshBuildInput PrefetchMesh(const Torvex_Damage& damage, int index, BuildParams params) {
    return Torvex_DeformationIsland::Prefetch(damage.meshFilters[index], damage.originalMeshData[index].meshVerts,
                                              damage.damagedMeshData[index].meshVerts, params);
}

}  // namespace

Torvex_DeformationSolver::SeedState Torvex_DeformationSolver::SeedState::Of(const Torvex_Damage& damage) {
    return {damage.MeshDataRevision(), damage.DamageStamp(), damage.repaired, damage.deformed, damage.RepairPending()};
}

// The shortest of the three lists sets the limit, as they may have changed since the queue was
// made: with 5, 5 and 4 entries, index 4 is refused.
bool Torvex_DeformationSolver::ValidateBuildQueueEntry(const Torvex_Damage& damage, int meshIndex) {
    return meshIndex >= 0 &&
           meshIndex < std::min({damage.meshFilters.Count(), damage.originalMeshData.Count(), damage.damagedMeshData.Count()});
}

bool Torvex_DeformationSolver::Reseed(Island& island, const Torvex_Damage& damage) {
    const int index = island.MeshDataIndex;
    return ValidateBuildQueueEntry(damage, index) &&
           island.RebindToLoadedState(damage.originalMeshData[index].meshVerts, damage.damagedMeshData[index].meshVerts);
}

// --- from beginning to end ---

void Torvex_DeformationSolver::TryBuildIslands(Torvex_Damage& damage) {
    if (!build && !BeginIncrementalBuild(damage)) return;
    if (build->isAsync) AdvanceAsyncBlueprintBuild(damage);
    else AdvanceSynchronousBuild(damage);
    // Advancing may have aborted the build, so it is looked at again. After a fallback the cursor
    // is back at 0, and nothing is published before the meshes have been done anew.
    if (build && build->cursor == build->queue.Count()) PublishIncrementalBuild(damage);
}

bool Torvex_DeformationSolver::BeginIncrementalBuild(Torvex_Damage& damage) {
    std::optional<List<int>> queue = MeshesToBuild(damage, CarController()->AllWheelColliders());
    if (!queue) return false;
    // The old islands go once there is a queue. The parameters and the seed are fixed here, so a
    // change to weldEpsilon or maxParticlesPerMesh during the build can't mix two kinds of islands
    // in it.
    DisposeIslands();
    build =
        IncrementalBuild{.queue = std::move(*queue), .params{weldEpsilon, maxParticlesPerMesh}, .seed = SeedState::Of(damage)};
    if (asyncIslandBuild && AsyncIslandBuildSupported()) BeginAsyncBlueprintBuild(damage);
    return true;
}

int Torvex_DeformationSolver::IslandsWantedInStep() const {
    const int remaining = build->queue.Count() - build->cursor;
    return islandsPerBuildStep > 0 ? std::min(remaining, islandsPerBuildStep) : remaining;
}

void Torvex_DeformationSolver::RecordBuiltIsland(std::unique_ptr<Island> island) {
    // The cursor moves on even without an island, else such a mesh would hold up the build. So the
    // results can be shorter than the queue, and MeshDataIndex is what ties an island to its
    // mesh's data.
    const int meshIndex = build->queue[build->cursor++];
    if (!island) return;
    island->MeshDataIndex = meshIndex;
    if (TorvexSettings()->verboseLog)
        LogInfo(Format("Torvex_DeformationSolver built island '{0}': {1} verts -> {2} particles, {3} constraints in {4} batches.",
                       island->BoundMeshFilter()->object->name, island->VertexCount(), island->ParticleCount(),
                       island->ConstraintCount(), island->BatchCount()));
    build->results.push_back(std::move(island));
}

void Torvex_DeformationSolver::PublishIncrementalBuild(const Torvex_Damage& damage) {
    // The damage may have changed during the steps of the build. Then each island takes on the
    // present vertices, and one that can't ends the whole build, so that no partial set is
    // published.
    if (build->seed != SeedState::Of(damage))
        for (const std::unique_ptr<Island>& island : build->results)
            if (!Reseed(*island, damage)) return AbortIncrementalBuild();
    islands = std::move(build->results);
    built = true;
    builtParams = build->params;
    build.reset();
    pendingSteps.reserve(islands.size());
    ResolveImpactRadius();
    if (damage.deformingNow)  // from now on the damage shows no dents, so also not the one that waits
        for (const std::unique_ptr<Island>& island : islands) ApplyIslandToMesh(*island);
    if (TorvexSettings()->verboseLog)
        LogInfo(Format("{0} built {1} island(s), impact radius {2:F3} m.", Label(), IslandCount(), resolvedImpactRadius));
}

void Torvex_DeformationSolver::AbortIncrementalBuild() {
    // This has to precede the reset: it asks for the stop through build, and destroying a
    // stop_source doesn't request one.
    CancelAsyncWork();
    build.reset();
}

// --- on the main thread ---

void Torvex_DeformationSolver::AdvanceSynchronousBuild(const Torvex_Damage& damage) {
    // Each mesh is copied in the step that builds it, so later ones may show newer dents than the
    // seed; the reseeding at publication evens this out.
    for (int granted = Torvex_DeformationBudget::TryClaimBuildSlots(IslandsWantedInStep()); granted > 0; --granted) {
        const int index = build->queue[build->cursor];
        if (!ValidateBuildQueueEntry(damage, index)) return AbortIncrementalBuild();
        RecordBuiltIsland(
            Island::FinalizeBuild(damage.meshFilters[index], BuildBlueprint(PrefetchMesh(damage, index, build->params))));
    }
}

void Torvex_DeformationSolver::FallBackToSynchronousBuild(std::string_view reason, const std::string& failure) {
    // The queue, parameters and seed stay, but finished islands are discarded: a failure after 3
    // of 5 meshes begins again at the first. The cleared isAsync sends the next call of
    // TryBuildIslands down the synchronous path.
    CancelAsyncWork();
    build->results.clear();
    build->cursor = 0;
    if (std::exchange(warnedAsyncBuildFallback, true)) return;
    LogWarning(Format("Torvex_DeformationSolver on '{0}' could not continue its async island build because {1}{2}. "
                      "This spawn will use the synchronous incremental fallback.",
                      object->name, reason, failure.empty() ? "" : " (" + failure + ")"));
}

// --- on other cores ---

void Torvex_DeformationSolver::BeginAsyncBlueprintBuild(const Torvex_Damage& damage) {
    ++asyncBuildGeneration;
    build->isAsync = true;
    try {
        // All meshes are copied and dispatched in this one step; the finishing is what gets spread
        // out. The work has the order of the queue, so one cursor serves both.
        for (const int index : build->queue) {
            const Ref<MeshFilter>& filter = damage.meshFilters[index];
            build->work.push_back({index, filter, filter->SharedMesh(),
                                   DispatchBlueprintBuild(PrefetchMesh(damage, index, build->params), asyncBuildGeneration,
                                                          build->cancellation.get_token())});
        }
    } catch (const std::exception& failure) {
        FallBackToSynchronousBuild("dispatch or main-thread mesh prefetch failed", Describe(failure));
    }
}

Task<Torvex_DeformationSolver::AsyncBlueprintResult> Torvex_DeformationSolver::DispatchBlueprintBuild(MeshBuildInput input,
                                                                                                      int generation,
                                                                                                      std::stop_token cancel) {
    // The work captures its own input, number and token but not the solver, so it can outlast it.
    auto work = [input = std::move(input), generation, cancel] {
        AsyncBlueprintResult result{generation};
        try {
            // The token is looked at before and after, not within BuildBlueprint. A build that is
            // under way runs to its end and is then marked as canceled.
            if (!cancel.stop_requested()) result.blueprint = BuildBlueprint(input);
        } catch (const std::exception& failure) {
            result.failure = Describe(failure);
        }
        result.canceled = cancel.stop_requested();
        return result;
    };
    return InBackground(std::move(work), &AsyncWorkerGate());
}

void Torvex_DeformationSolver::AdvanceAsyncBlueprintBuild(const Torvex_Damage& damage) {
    int ready = 0;
    // Counts the finished tasks from the cursor up to the first that still runs, so that islands
    // keep the queue's order. If the second is done but not the first, ready is 0.
    for (; ready < IslandsWantedInStep(); ++ready) {
        const Task<AsyncBlueprintResult>& task = build->work[build->cursor + ready].task;
        if (!task) return FallBackToSynchronousBuild("an async work item was missing", {});
        if (!task.IsDone()) break;
    }
    // A finish may abort the build or fall back; AsyncBuildActive then stops the loop before it
    // touches work that is gone.
    for (int granted = Torvex_DeformationBudget::TryClaimBuildSlots(ready); granted > 0 && AsyncBuildActive(); --granted)
        FinalizeNextBlueprint(damage);
}

void Torvex_DeformationSolver::FinalizeNextBlueprint(const Torvex_Damage& damage) {
    // A copy, because a fallback clears build->work while the failure text of this task's result
    // is still needed for the warning.
    const AsyncBlueprintWork work = build->work[build->cursor];
    // The blueprint's indices fit the mesh it was copied from. A swapped mesh makes the queue
    // itself doubtful, so the build is aborted instead of redone, and the next one lists the
    // meshes afresh.
    const bool isSameMesh = ValidateBuildQueueEntry(damage, work.meshDataIndex) && work.meshFilter &&
                            damage.meshFilters[work.meshDataIndex] == work.meshFilter &&
                            work.meshFilter->SharedMesh() == work.sourceMesh;
    if (!isSameMesh) return AbortIncrementalBuild();

    const AsyncBlueprintResult* result = nullptr;
    try {
        result = &work.task.Result();
    } catch (const std::exception& failure) {
        return FallBackToSynchronousBuild("a blueprint task faulted", Describe(failure));
    }
    if (result->generation != asyncBuildGeneration || result->canceled)
        return FallBackToSynchronousBuild("a blueprint task was canceled or became stale", {});
    if (!result->failure.empty()) return FallBackToSynchronousBuild("background topology construction failed", result->failure);
    RecordBuiltIsland(Island::FinalizeBuild(work.meshFilter, result->blueprint));
}

// Nobody waits for what is running: its result is dropped.
void Torvex_DeformationSolver::CancelAsyncWork() {
    // Raised even when there is no build, so that a result with the old number no longer matches.
    ++asyncBuildGeneration;
    if (!build) return;
    build->cancellation.request_stop();
    build->work.clear();
    build->isAsync = false;
}
