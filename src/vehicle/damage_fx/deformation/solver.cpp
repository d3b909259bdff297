/*
 * Runs the deformation of one car: it keeps the islands, hands them impacts, steps those that are
 * awake and writes their shapes into the damage component's meshes. FixedUpdate drives this: build
 * if needed, tick the budget, answer a change of tier, then solve. The tier decides who owns the
 * meshes; islands that did not solve for a while are reseeded from the damage before they solve
 * again. Changes outside the step go through ChangeIslands, which also ends a running repair.
 */
#include "vehicle/damage_fx/deformation/solver.h"

#include "engine/render/mesh_filter.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/damage/detachable_part.h"
#include "vehicle/damage_fx/deformation/budget.h"

DESCRIBE_ENUM(BodyStiffnessPreset, Soft, Standard, Stiff, Custom);
DESCRIBE_ENUM(Torvex_DeformationSolver::EnableRoute, FirstBuild, Rebound, RigUnavailable, RebuiltRigReshaped,
              RebuiltBuildParamsChanged, RebuiltFrozenIslands, RebuiltBindingInvalid);
DESCRIBE(Torvex_DeformationSolver) {
    Order(10);
    FIELD(solverIterations);
    FIELD(substeps);
    FIELD(velocityDamping);
    FIELD(settleTime);
    FIELD(maxAwakeTime);
    FIELD(normalRecalcInterval);
    Property("stiffnessPreset", &Self::stiffnessPreset, &Self::ApplyStiffnessPreset);
    FIELD(anchorCompliance);
    FIELD(stretchCompliance);
    FIELD(bendCompliance);
    FIELD(plasticYield);
    FIELD(plasticRate);
    FIELD(lastAppliedPreset);
    FIELD(impactRadius);
    FIELD(impactEnergyScale);
    FIELD(weldEpsilon);
    FIELD(maxParticlesPerMesh);
    FIELD(asyncIslandBuild);
    FIELD(islandsPerBuildStep);
    FIELD(instantRepair);
    FIELD(repairSettleTimeout);
}

namespace {

// Relies on the order of the enum: Softened is the last tier that still solves.
bool IsSolving(Torvex_DeformationTier tier) { return tier <= Torvex_DeformationTier::Softened; }

bool ApproximatelyMatches(const BodyMaterial& one, const BodyMaterial& other) {
    constexpr std::array kValues{&BodyMaterial::anchorCompliance, &BodyMaterial::stretchCompliance, &BodyMaterial::bendCompliance,
                                 &BodyMaterial::plasticYield, &BodyMaterial::plasticRate};
    return std::ranges::all_of(kValues, [&](float BodyMaterial::*value) {
        const float a = one.*value, b = other.*value;
        // The tolerance is relative, one part in ten thousand of the larger value, because the
        // compliances differ by orders of magnitude: 0.002 and 0.0020001 match, 0.002 and 0.00201
        // do not.
        return std::abs(a - b) <= std::max({std::abs(a), std::abs(b), 1e-12f}) * 0.0001f;
    });
}

}  // namespace

// --- settings ---

std::optional<BodyMaterial> Torvex_DeformationSolver::TryGetPresetValues(BodyStiffnessPreset preset) {
    switch (preset) {
        case BodyStiffnessPreset::Soft: return BodyMaterial{0.004f, 0.000002f, 0.0002f, 0.0012f, 0.95f};
        case BodyStiffnessPreset::Standard: return BodyMaterial{};
        case BodyStiffnessPreset::Stiff: return BodyMaterial{0.001f, 0.0000005f, 0.00005f, 0.004f, 0.8f};
        // Custom has no values of its own, so callers leave the present ones alone.
        default: return {};
    }
}

void Torvex_DeformationSolver::ApplyStiffnessPreset(BodyStiffnessPreset preset) {
    stiffnessPreset = preset;
    if (const std::optional<BodyMaterial> values = TryGetPresetValues(preset)) {
        // The cast assigns the material part alone; the other settings of the solver stay as they
        // are.
        static_cast<BodyMaterial&>(*this) = *values;
        lastAppliedPreset = preset;
    }
}

void Torvex_DeformationSolver::ClampSettings() {
    // The type comes from the setting alone, so a plain 0 or 1 serves for whole numbers and floats
    // alike.
    const auto atLeast = []<class T>(T& setting, std::type_identity_t<T> least) { setting = std::max(setting, least); };
    solverIterations = Clamp(solverIterations, 2, 12);
    substeps = Clamp(substeps, 1, 3);
    velocityDamping = Clamp(velocityDamping, 0.85f, 0.999f);
    plasticRate = Clamp01(plasticRate);
    // A negative radius makes ResolveImpactRadius take the damage's deformationRadius. Zero is
    // turned into that too, or impacts would get a radius of nothing.
    if (impactRadius <= 0) impactRadius = -1;
    atLeast(settleTime, 0.05f);
    atLeast(maxAwakeTime, 0.5f);
    atLeast(normalRecalcInterval, 1);
    atLeast(anchorCompliance, 0);
    atLeast(stretchCompliance, 0);
    atLeast(bendCompliance, 0);
    atLeast(plasticYield, 0.0001f);
    atLeast(impactEnergyScale, 0);
    atLeast(weldEpsilon, 0.000001f);
    atLeast(maxParticlesPerMesh, 64);
    atLeast(islandsPerBuildStep, 0);
    atLeast(repairSettleTimeout, 0.5f);
}

void Torvex_DeformationSolver::CheckStalePresetValues() {
    // Compares once for each change of the preset, not in each physics step, so the warning does
    // not repeat.
    if (std::exchange(checkedPreset, stiffnessPreset) == stiffnessPreset) return;
    const std::optional<BodyMaterial> values = TryGetPresetValues(stiffnessPreset);
    if (!values || ApproximatelyMatches(*this, *values)) return;
    LogWarning(
        Label() + " has Material Feel values that do not match its selected '" + EnumName(stiffnessPreset) +
        "' preset — either this component was saved before those defaults were retuned, or 'stiffnessPreset' was assigned "
        "from script instead of calling ApplyStiffnessPreset(preset), which is the only thing that writes the five values. "
        "Stale compliances can deform far too little (or not at all). Call ApplyStiffnessPreset(preset) (or re-select the "
        "preset in the inspector) to apply the current values, or switch it to Custom to keep yours.");
}

void Torvex_DeformationSolver::CheckMeshDeformationGate(const Torvex_Damage& damage) {
    // Warns on the way from open to shut only. Once the gate has opened again, another shutting
    // warns anew.
    const bool wasShut = std::exchange(inactiveMeshDeformationDisabled, IslandsBuilt() && !damage.meshDeformation);
    if (inactiveMeshDeformationDisabled && !wasShut)
        LogWarning(Label() +
                   " built its islands, but Torvex_Damage.meshDeformation is disabled — impacts never reach the solver. "
                   "Enable 'Mesh Deformation' on Torvex_Damage, or remove this component.");
}

// Without a damage component the radius resolved earlier stays in force.
void Torvex_DeformationSolver::ResolveImpactRadius() {
    if (const Torvex_Damage* damage = CarDamage())
        resolvedImpactRadius = impactRadius >= 0 ? impactRadius : damage->deformationRadius;
}

// --- life ---

bool Torvex_DeformationSolver::JoinCar(Torvex_CarController& car) { return car.DeformationSolver() = this, true; }

Torvex_Damage* Torvex_DeformationSolver::CarDamage() { return CarController() ? CarController()->Damage().Get() : nullptr; }

std::string Torvex_DeformationSolver::Label() {
    return "Torvex_DeformationSolver on '" + (CarController() ? CarController()->object : object)->name + "'";
}

void Torvex_DeformationSolver::Awake() {
    Torvex_Component::Awake();
    // Loaded settings may lie outside their ranges, and the step takes them as they are.
    ClampSettings();
}

void Torvex_DeformationSolver::OnEnable() {
    Torvex_Component::OnEnable();
    repairMode = false;
    // Islands outlive a disable, so they are tried for reuse first. The route taken is kept in
    // lastEnableRoute, and each one but Rebound ends in a fresh build.
    lastEnableRoute = CanRebindIslands(CarDamage());
    if (lastEnableRoute == EnableRoute::Rebound) {
        ResolveImpactRadius();
        // False means that not one island could be reseeded, so there is nothing worth keeping.
        if (!RebindToLoadedState()) lastEnableRoute = EnableRoute::RebuiltBindingInvalid;
    }
    // Disposing clears the built flag, which lets FixedUpdate build again.
    if (lastEnableRoute != EnableRoute::Rebound) DisposeIslands();
    else if (TorvexSettings()->verboseLog)
        LogInfo(Format("{0} rebound {1} island(s) in place on enable, impact radius {2:F3} m.", Label(), IslandCount(),
                       resolvedImpactRadius));
    Torvex_Events::OnTorvexPartDetached += Bind<&Torvex_DeformationSolver::OnPartDetached>(this);
    Torvex_DeformationBudget::Register(this);
    // Counts as solving, so if the first step finds a tier that does not solve, the transition
    // puts the islands to sleep.
    previousTier = Torvex_DeformationTier::Full;
}

// Goes from the whole to the single: sizes and parameters are compared first, then each island
// against its own mesh. The first mismatch names the route.
Torvex_DeformationSolver::EnableRoute Torvex_DeformationSolver::CanRebindIslands(const Torvex_Damage* damage) const {
    if (!IslandsBuilt()) return EnableRoute::FirstBuild;
    if (!damage) return EnableRoute::RigUnavailable;
    const size_t meshes = damage->meshFilters.size();
    if (meshes == 0 || damage->originalMeshData.size() != meshes || damage->damagedMeshData.size() != meshes)
        return EnableRoute::RebuiltRigReshaped;
    // Welding and the particle limit are what the islands were built with; under other values the
    // old ones no longer fit the settings.
    if (builtParams != BuildParams{weldEpsilon, maxParticlesPerMesh}) return EnableRoute::RebuiltBuildParamsChanged;
    if (FrozenIslandCount() > 0) return EnableRoute::RebuiltFrozenIslands;
    const auto isBound = [&](const std::unique_ptr<Island>& island) {
        const int index = island->MeshDataIndex, vertices = island->VertexCount();
        // The index is validated before it is used on the arrays below.
        if (!island->IsCreated() || !ValidateBuildQueueEntry(*damage, index)) return false;
        const Ref<MeshFilter>& filter = island->BoundMeshFilter();
        // The filter must be the very one the island was bound to, and the shared mesh, the
        // original data and the damaged data must all have the island's vertex count, since shapes
        // are written vertex by vertex.
        return filter && filter == damage->meshFilters[index] && filter->SharedMesh() &&
               filter->SharedMesh()->VertexCount() == vertices && damage->originalMeshData[index].meshVerts.Count() == vertices &&
               damage->damagedMeshData[index].meshVerts.Count() == vertices;
    };
    return std::ranges::all_of(islands, isBound) ? EnableRoute::Rebound : EnableRoute::RebuiltBindingInvalid;
}

void Torvex_DeformationSolver::OnDisable() {
    Torvex_DeformationBudget::Deregister(this);
    Torvex_Component::OnDisable();
    Torvex_Events::OnTorvexPartDetached -= Bind<&Torvex_DeformationSolver::OnPartDetached>(this);
    AbortIncrementalBuild();
    // Writes the shapes of awake islands to the meshes but does not free the islands, so that
    // OnEnable can bind them again.
    BakeAndSleepAll();
}

void Torvex_DeformationSolver::DisposeIslands() {
    AbortIncrementalBuild();
    islands.clear();
    built = false;
}

void Torvex_DeformationSolver::ReleaseIslandsForMemoryBudget() {
    if (!IslandsBuilt()) return;
    // Baking comes first: once the islands are gone, a shape not yet written would be lost. A
    // later FixedUpdate builds them anew unless the car is dormant.
    BakeAndSleepAll();
    DisposeIslands();
}

// --- each physics step ---

void Torvex_DeformationSolver::FixedUpdate() {
    normalRecalcInterval = std::max(normalRecalcInterval, 1);
    if (!CarController()) return;
    CheckStalePresetValues();
    Torvex_Damage* damage = CarDamage();
    if (!damage && !warnedNoDamage) LogWarning(Label() + " needs an Torvex_Damage component — idling.");
    // Falls back to false when a damage component turns up, so losing it again warns again.
    warnedNoDamage = !damage;
    if (!damage) return;

    // A dormant car is spared the build until its tier changes.
    if (!built && CurrentTier() != Torvex_DeformationTier::Dormant) TryBuildIslands(*damage);
    CheckMeshDeformationGate(*damage);
    Torvex_DeformationBudget::TickIfNeeded();
    // Read afresh after the tick, so that this step acts on the budget's latest answer.
    const Torvex_DeformationTier tier = CurrentTier();
    // Has to come before the solve: islands that begin solving again must take over the present
    // dents first, or their first write-back would cover them with an old shape.
    HandleTierTransition(std::exchange(previousTier, tier), tier);
    if (IsSolving(tier)) SolveAwakeIslands(*damage);
    // A repair lasts until no island is live any more.
    if (!HasLiveIslands()) repairMode = false;
}

void Torvex_DeformationSolver::HandleTierTransition(Torvex_DeformationTier from, Torvex_DeformationTier to) {
    // A change between two solving tiers, such as Full to Softened, needs nothing here.
    if (IsSolving(from) == IsSolving(to)) return;
    if (IsSolving(to)) RebindToLoadedState();  // the damage may have made dents of its own meanwhile
    else BakeAndSleepAll();
}

// A repair changes three things: anchors pull with a scaled compliance, plastic flow rests so that
// the way back leaves no new dents, and the time limit on being awake is lifted so that it can
// finish.
SolveParams Torvex_DeformationSolver::ParamsOfStep(const Torvex_Damage& damage) const {
    return {.deltaTime = Time::PhysicsDelta(),
            .substeps = substeps,
            .iterations = solverIterations,
            .velocityDamping = velocityDamping,
            .anchorCompliance = anchorCompliance,
            .anchorComplianceScale = repairMode ? RepairAnchorComplianceScale : 1,
            .stretchCompliance = stretchCompliance,
            .bendCompliance = bendCompliance,
            .plasticYield = plasticYield,
            .plasticRate = plasticRate,
            .maximumDamage = damage.maximumDamage,
            .sleepVelocity = SleepVelocity,
            .settleTime = settleTime,
            .maxAwakeTime = maxAwakeTime,
            .suspendPlasticity = repairMode,
            .suspendAwakeTimeout = repairMode};
}

// All islands are scheduled before the first is waited for, so that they are solved side by side.
void Torvex_DeformationSolver::SolveAwakeIslands(Torvex_Damage& damage) {
    // The negated test also stops a delta that is not a number. Zero must not pass, as the step
    // divides by the substep's time.
    if (!HasLiveIslands() || !(Time::PhysicsDelta() > 0)) return;
    const auto begun = std::chrono::steady_clock::now();
    const SolveParams params = ParamsOfStep(damage);
    // Counted before the step, because FinishStep may put islands to sleep and the measured time
    // belongs to those that were awake at the start.
    const int particles = AwakeParticleCount();
    // An empty handle means that the island has nothing to solve. The write-back is chained to the
    // step, so it reads finished positions.
    for (int i = 0; i < IslandCount(); ++i)
        if (const JobHandle step = islands[i]->ScheduleStep(params))
            pendingSteps.push_back({islands[i]->ScheduleWriteBack(step), i});
    JobHandle::Flush();

    for (const auto& [handle, index] : pendingSteps) {
        // Until its jobs are complete, the island's arrays belong to them and must not be touched
        // here.
        handle.Complete();
        Island& island = *islands[index];
        island.FinishStep(params);
        // An island that has just fallen asleep gets its normals now, whatever the interval or
        // tier, since no further step would bring them.
        ApplyIslandToMesh(island, true, !island.IsAwake() || IsNormalRecalcDue(index));
    }
    pendingSteps.clear();
    ++solveStepCount;
    // Wall time from the first scheduling to the last mesh update, waiting included; the budget
    // gets it together with the particle count.
    const std::chrono::duration<float, std::milli> taken = std::chrono::steady_clock::now() - begun;
    Torvex_DeformationBudget::SubmitSolveSample(taken.count(), particles, CurrentTier());
}

bool Torvex_DeformationSolver::IsNormalRecalcDue(int islandIndex) const {
    if (CurrentTier() == Torvex_DeformationTier::Softened) return false;
    // The island's index spreads the work over the steps: with an interval of 3 and a step count
    // of 4, islands 2, 5 and 8 are due.
    return normalRecalcInterval < 2 || (islandIndex + solveStepCount) % normalRecalcInterval == 0;
}

void Torvex_DeformationSolver::ApplyIslandToMesh(Island& island, bool isWrittenBack, bool normalsAreDue) {
    Torvex_Damage* damage = CarDamage();
    if (!damage || !ValidateBuildQueueEntry(*damage, island.MeshDataIndex)) return;
    List<Vector3>& vertices = damage->damagedMeshData[island.MeshDataIndex].meshVerts;
    // After a step the job has already computed the vertices and they are only copied; otherwise
    // they are computed here. The mesh is shown only if the island answers true.
    if (isWrittenBack ? island.CopyWriteBackTo(vertices) : island.WriteBack(vertices))
        damage->ShowMesh(island.MeshDataIndex, normalsAreDue);
}

// --- what happens to the car ---

void Torvex_DeformationSolver::InjectImpact(Vector3 worldPoint, Vector3 worldDirection, float impulse) {
    // Also turns away an impulse that is not a number.
    if (!(impulse > 0)) return;
    lastImpactEnergy = impulse;
    // The time of one substep, as the integrator keeps speed as displacement per substep: 0.02 s
    // and 2 substeps give 0.01 s.
    const float stepTime = Time::PhysicsDelta() / static_cast<float>(std::max(1, substeps));
    // An island whose mesh object is missing or inactive takes no impact.
    for (const std::unique_ptr<Island>& island : islands)
        if (island->BoundMeshFilter() && island->BoundMeshFilter()->IsObjectActive())
            island->InjectImpact(worldPoint, worldDirection, resolvedImpactRadius, impactEnergyScale * impulse, stepTime);
}

// A part keeps the shape in which it came off.
void Torvex_DeformationSolver::OnPartDetached(const Ref<Torvex_CarController>& car, const Ref<Torvex_DetachablePart>& part) {
    // The event is shared by all cars, so those of others arrive here too.
    if (car != CarController() || !part) return;
    for (const std::unique_ptr<Island>& island : islands) {
        const Ref<MeshFilter>& filter = island->BoundMeshFilter();
        // One part may carry several meshes, so each island below its transform is taken, and one
        // already frozen keeps its shape.
        if (island->IsFrozen() || !filter || !filter->transform->IsChildOf(part->transform)) continue;
        if (OwnsMeshes()) ApplyIslandToMesh(*island);  // else the damage's own dents are newer than the island's shape
        island->Freeze();
    }
}

void Torvex_DeformationSolver::BeginRepair() {
    for (const std::unique_ptr<Island>& island : islands) {
        island->Unfreeze();
        island->BeginRepair();
        // Set inside the loop, so a car without islands does not enter repair mode.
        repairMode = true;
    }
}

// Those islands for which the change answers true are written into their meshes.
bool Torvex_DeformationSolver::ChangeIslands(const std::function<bool(Island&)>& change) {
    // A direct change of shape replaces a repair under way; this holds even if no island changes.
    repairMode = false;
    bool anyChanged = false;
    for (const std::unique_ptr<Island>& island : islands) {
        if (!change(*island)) continue;
        ApplyIslandToMesh(*island);
        anyChanged = true;
    }
    return anyChanged;
}

bool Torvex_DeformationSolver::RestoreRepairSnapshot() { return ChangeIslands(&Island::RestoreRepairSnapshot); }

bool Torvex_DeformationSolver::SnapToAuthored() {
    return ChangeIslands([](Island& island) {
        // Thawed first, so that islands of detached parts return to their authored shape as well.
        island.Unfreeze();
        return island.SnapToAuthored();
    });
}

void Torvex_DeformationSolver::BakeAndSleepAll() {
    ChangeIslands([](Island& island) {
        // Asked before ForceSleep, which would change the answer. Islands already asleep need no
        // writing, as the step that ended their motion did it, but they too lose their repair
        // snapshot.
        const bool wasAwake = island.IsAwake();
        island.ForceSleep();
        island.InvalidateRepairSnapshot();
        return wasAwake;
    });
}

bool Torvex_DeformationSolver::RebindToLoadedState() {
    const Torvex_Damage* damage = CarDamage();
    return ChangeIslands([&](Island& island) {
        if (!damage || !Reseed(island, *damage)) return false;
        // A load, or a repair without this solver, may have put its part back.
        const Ref<MeshFilter>& filter = island.BoundMeshFilter();
        // The car controller needs no check of its own: without one, CarDamage gives null and the
        // line above has already returned. Islands of parts still off the car stay frozen.
        if (filter && filter->transform->IsChildOf(CarController()->transform)) island.Unfreeze();
        return true;
    });
}

// --- how it stands ---

Torvex_DeformationTier Torvex_DeformationSolver::CurrentTier() const {
    // With the budget switched off, each car solves at full quality.
    if (!Torvex_DeformationBudget::IsEnabled()) return Torvex_DeformationTier::Full;
    return Torvex_DeformationBudget::GetTier(this);
}

std::string Torvex_DeformationSolver::TierReason() const {
    return Torvex_DeformationBudget::GetTierReason(this);
}

bool Torvex_DeformationSolver::OwnsMeshes() const { return IslandsBuilt() && IsSolving(CurrentTier()); }

bool Torvex_DeformationSolver::IsFullySettled() {
    // Falls back to 2 mm when there is no damage component to ask.
    const float tolerance = CarDamage() ? CarDamage()->minimumVertDistanceForDamagedMesh : 0.002f;
    // Frozen islands count as settled, since a detached part keeps its dents. With no islands at
    // all the answer is true.
    return std::ranges::all_of(islands,
                               [&](const auto& island) { return island->IsFrozen() || island->IsWithinAuthored(tolerance); });
}

int Torvex_DeformationSolver::CountIslands(bool (Island::*is)() const) const {
    // The algorithm calls the member function through each unique_ptr, so no lambda is needed.
    return static_cast<int>(std::ranges::count_if(islands, is));
}

int Torvex_DeformationSolver::AwakeParticleCount() const {
    int particles = 0;
    for (const std::unique_ptr<Island>& island : islands) particles += island->IsAwake() ? island->ParticleCount() : 0;
    return particles;
}

int64_t Torvex_DeformationSolver::EstimatedIslandBytes() const {
    int64_t bytes = 0;
    // During a build this counts the islands finished so far, not those in use.
    for (const std::unique_ptr<Island>& island : build ? build->results : islands) bytes += island->EstimatedBytes();
    return bytes;
}

Torvex_DeformationIsland* Torvex_DeformationSolver::GetIsland(int index) const {
    // The solver keeps ownership; the pointer dies with DisposeIslands, so callers should not hold
    // it across steps.
    return index >= 0 && index < IslandCount() ? islands[index].get() : nullptr;
}

Torvex_DeformationSolver::IslandStats Torvex_DeformationSolver::GetIslandStats(int index) const {
    const Island* island = GetIsland(index);
    // An index out of range gives default stats instead of failing.
    return island ? IslandStats{island->ParticleCount(), island->ConstraintCount(), island->IsAwake(), island->MaxVelocity()}
                  : IslandStats{};
}
