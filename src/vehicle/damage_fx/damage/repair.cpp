// A repair takes one frame; only the dents of a soft body are pulled out over several, and new damage calls that off.
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/damage/detachable_part.h"
#include "vehicle/damage_fx/deformation/solver.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/drivetrain/wheel_collider.h"

namespace {

// Null when there is no car or no solver. A solver returned here may still be inactive or not own
// the meshes, which SolverOwnsMeshes tests.
Torvex_DeformationSolver* SolverOf(Torvex_Damage& damage) {
    return damage.CarController() ? damage.CarController()->DeformationSolver().Get() : nullptr;
}

}  // namespace

bool Torvex_Damage::SolverOwnsMeshes() {
    const Torvex_DeformationSolver* solver = SolverOf(*this);
    return solver && solver->IsActiveAndEnabled() && solver->OwnsMeshes();
}

// Parts, wheels and lights are restored in this call on each route. Only the meshes may take
// longer; then PollSolverRepair calls FinishRepair later, and the repaired event waits for that.
void Torvex_Damage::CheckRepair() {
    if (!IsReady()) return;
    repairNow = false;
    const bool isPending = BeginSolverRepair();
    const bool hasSolver = SolverOwnsMeshes();
    if (!hasSolver) RepairMeshes();
    RepairWheels();
    for (const Ref<Torvex_DetachablePart>& part : parts)
        if (part) part->OnRepair();
    if (const Ref<Torvex_Lights>& switches = CarController()->Lights())
        for (const Ref<Torvex_Light>& light : switches->lights)
            if (light) light->OnRepair();
    if (isPending) return;
    lastRepairSeconds = 0;
    FinishRepair(hasSolver ? RepairRoute::InstantSnap : RepairRoute::LegacySameFrame);
}

// True only when a repair over several frames has begun. False means that the solver has snapped
// back already or that the meshes aren't its own.
bool Torvex_Damage::BeginSolverRepair() {
    if (!SolverOwnsMeshes()) return false;
    Torvex_DeformationSolver& solver = *SolverOf(*this);
    if (solver.instantRepair) {
        solver.SnapToAuthored();
        return false;
    }
    solver.BeginRepair();
    repairElapsed = 0;
    repairPending = true;
    // PollSolverRepair compares this with damageStamp, which MarkDamaged raises, to notice damage
    // that came after the repair began.
    repairStamp = damageStamp;
    return true;
}

void Torvex_Damage::RepairMeshes() {
    damagedMeshData = originalMeshData;
    for (int i = 0; i < meshFilters.Count(); ++i) ShowMesh(i);
}

void Torvex_Damage::RepairWheels() {
    const List<Ref<Torvex_WheelCollider>>& all = CarController()->AllWheelColliders();
    for (int i = 0; i < std::min(all.Count(), originalWheelData.Count()); ++i) {
        if (!all[i]) continue;
        damagedWheelData[i].wheelPosition = originalWheelData[i].wheelPosition;
        all[i]->transform->SetLocalPosition(originalWheelData[i].wheelPosition);
        all[i]->transform->SetLocalRotation({});
        all[i]->OnRepair();
        all[i]->Inflate();
    }
}

void Torvex_Damage::PollSolverRepair() {
    if (!SolverOwnsMeshes()) {
        // Without a solver that owns the meshes there is nothing left to wait for, so the repair
        // is dropped without FinishRepair or its event.
        repairPending = false;
        return;
    }
    Torvex_DeformationSolver& solver = *SolverOf(*this);
    if (damageStamp != repairStamp) return PreemptRepair();
    // Unscaled time, so slow motion doesn't stretch the timeout.
    repairElapsed += Time::UnscaledDelta();
    // With a repairSettleTimeout of 3, islands that are still live hold the repair open until 3
    // seconds have passed; then it ends as BackstopSnap.
    if (solver.HasLiveIslands() && repairElapsed < solver.repairSettleTimeout) return;

    const RepairRoute route = solver.HasLiveIslands()  ? RepairRoute::BackstopSnap
                              : solver.IsFullySettled() ? RepairRoute::SettledClean
                                                        : RepairRoute::SettledShortSnap;
    // Only a fully settled solver may keep the shape it has reached. On the other two routes it is
    // snapped to the authored one.
    if (route == RepairRoute::SettledClean) solver.BakeAndSleepAll();
    else solver.SnapToAuthored();
    lastRepairSeconds = repairElapsed;
    repairPending = false;
    FinishRepair(route);
}

void Torvex_Damage::FinishRepair(RepairRoute route) {
    // The solver moves the vertices of a particle as one, so it leaves the creases that an island was seeded with.
    if (SolverOwnsMeshes()) {
        damagedMeshData = originalMeshData;
        // Comes after the original data is back in damagedMeshData, so the solver binds to the
        // repaired state.
        SolverOf(*this)->RebindToLoadedState();
    }
    lastRepairRoute = route;
    repairNow = false;
    repaired = true;
    zoneHealth.fill(kFullHealth);
    Torvex_Events::OnTorvexRepaired(CarController());
}

// Has to be called for new damage: it raises the stamp and calls off a repair that is still
// pending.
void Torvex_Damage::MarkDamaged() {
    repaired = false;
    ++damageStamp;
    if (repairPending) PreemptRepair();
}

void Torvex_Damage::PreemptRepair() {
    // Cleared before the solver is touched, so the repair is no longer polled. FinishRepair is not
    // called, so zoneHealth stays as it was and no repaired event goes out.
    repairPending = false;
    lastRepairRoute = RepairRoute::Preempted;
    if (Torvex_DeformationSolver* solver = SolverOf(*this)) solver->RestoreRepairSnapshot();
}

void Torvex_Damage::AbandonPendingRepair() {
    // Does nothing unless a repair is pending. Unlike PreemptRepair, it bakes the shape reached so
    // far and records no route.
    if (!std::exchange(repairPending, false)) return;
    if (Torvex_DeformationSolver* solver = SolverOf(*this)) solver->BakeAndSleepAll();
}

void Torvex_Damage::Reload() {
    repairNow = deformingNow = repairPending = false;
    // Asks only whether islands exist, not whether the solver owns the meshes, so a disabled
    // solver is put to sleep too.
    if (Torvex_DeformationSolver* solver = SolverOf(*this); solver && solver->IslandsBuilt()) solver->BakeAndSleepAll();
    CancelSearches();
    contactPoint = {};
}
