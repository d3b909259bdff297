// The dents that Torvex_Damage makes itself, and how any dent gets into its mesh.
#include "engine/render/mesh_filter.h"
#include "engine/routines/jobs.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/deformation/solver.h"

namespace {

// Divides the strength into a depth for Dent: with a deformationMultiplier of 1, an impulse of 2
// gives 2 / 10 = 0.2 at the contact. The solver gets the strength undivided.
constexpr float kImpulsePerDentMetre = 10;

bool HasMesh(const Ref<MeshFilter>& filter) { return filter && filter->SharedMesh(); }

}  // namespace

// Takes the present vertices as the shape that RepairMeshes goes back to, so a call after a dent
// would make that dent part of the original. A filter without a mesh still gets an empty entry,
// which keeps the indices of the lists equal to those of meshFilters.
void Torvex_Damage::CheckMeshData() {
    originalMeshData.assign(meshFilters.size(), {});
    authoredNormals.assign(meshFilters.size(), {});
    for (int i = 0; i < meshFilters.Count(); ++i) {
        if (!HasMesh(meshFilters[i])) continue;
        const Ref<Mesh>& mesh = meshFilters[i]->OwnMesh();
        if (!instancedMeshes.Contains(mesh)) instancedMeshes.push_back(mesh);
        originalMeshData[i].meshVerts = mesh->Positions();
        // Normals are kept only when there is one for each vertex; otherwise the entry stays
        // empty.
        if (mesh->Normals().size() == mesh->Positions().size()) authoredNormals[i] = mesh->Normals();
    }
    damagedMeshData = originalMeshData;
    ++meshDataRevision;
    // The trees hold vertices of the previous data. Dent builds a new one for a mesh when it is
    // next hit.
    octrees.clear();
    seamNormalGroups.clear();
    if (recalculateNormals && preserveAuthoredNormals && weldSeamNormals) BuildAllSeamNormalGroups();
}

void Torvex_Damage::DamageMesh(float impulse) {
    if (!IsReady() || meshFilters.empty()) return;
    if (originalMeshData.empty()) CheckMeshData();
    const float strength = deformationMultiplier * impulse;
    if (SolverOwnsMeshes())
        return CarController()->DeformationSolver()->InjectImpact(contactPoint.point, contactPoint.normal, strength);

    // Points from the contact to the car's origin, in the car's space: a contact at (0, 0, 2)
    // gives (0, 0, -1).
    const Vector3 towardsOrigin = -CarController()->transform->ToLocal(contactPoint.point).Normalized();
    const bool followsNormal = deformationDirectionMode == DeformationDirectionMode::Corrected;
    octrees.resize(originalMeshData.size());
    // The shorter length counts, because meshFilters may have changed since CheckMeshData filled
    // the other list.
    for (int i = 0; i < std::min(meshFilters.Count(), originalMeshData.Count()); ++i) {
        const Ref<MeshFilter>& filter = meshFilters[i];
        if (!filter || !filter->object->IsActiveSelf() || !filter->SharedMesh()) continue;
        Dent(i, followsNormal ? filter->transform->DirectionToLocal(contactPoint.normal) : towardsOrigin,
             strength / kImpulsePerDentMetre);
    }
}

// A cone: `depth` at the contact, nothing at the radius.
void Torvex_Damage::Dent(int meshIndex, Vector3 direction, float depth) {
    const List<Vector3>& original = originalMeshData[meshIndex].meshVerts;
    // Built at the first dent from the original vertices and not updated by later ones, so the
    // test of reach below measures to the undented shape.
    if (std::optional<Torvex_Octree>& octree = octrees[meshIndex]; !octree) {
        octree.emplace(*meshFilters[meshIndex]);
        for (const Vector3 vertex : original) octree->Insert(vertex);
    }
    const Vector3 point = meshFilters[meshIndex]->transform->ToLocal(contactPoint.point);
    // Besides skipping meshes out of reach, this refuses a radius of zero, which would be a
    // divisor below. The negated form also catches NaN.
    if (!(deformationRadius > 0) || Distance(NearestVertexWithOctree(meshIndex, point), point) > deformationRadius) return;

    List<Vector3>& damaged = damagedMeshData[meshIndex].meshVerts;
    for (size_t i = 0; i < damaged.size(); ++i) {
        Vector3& vertex = damaged[i];
        const float distance = Distance(vertex, point);
        if (distance > deformationRadius) continue;
        // With a radius of 0.5 and a depth of 0.2, a vertex 0.125 away moves by (1 - 0.25) * 0.2 =
        // 0.15.
        vertex += direction * ((1 - distance / deformationRadius) * depth);
        const Vector3 offset = vertex - original[i];
        // The limit is on the whole way from the original position, so repeated hits can't add up
        // beyond it. Zero or less means no limit.
        if (maximumDamage > 0 && offset.Length() > maximumDamage) vertex = original[i] + offset.Normalized() * maximumDamage;
    }
}

void Torvex_Damage::ShowMesh(int meshIndex, bool normalsAreDue) {
    if (meshIndex >= std::min(meshFilters.Count(), damagedMeshData.Count()) || !HasMesh(meshFilters[meshIndex])) return;
    const List<Vector3>& vertices = damagedMeshData[meshIndex].meshVerts;
    if (meshFilters[meshIndex]->SharedMesh()->VertexCount() != vertices.Count()) return;  // somebody has fitted another one
    Mesh& mesh = *meshFilters[meshIndex]->OwnMesh();
    mesh.MoveVertices(vertices);
    if (recalculateNormals && normalsAreDue) RecalculateMeshNormals(mesh, meshIndex);
    if (recalculateBounds) mesh.FitBounds();
}

// --- the nearest vertex ---

Vector3 Torvex_Damage::NearestVertexWithOctree(int meshIndex, Vector3 localPoint) const {
    if (meshIndex >= 0 && meshIndex < octrees.Count() && octrees[meshIndex])
        return octrees[meshIndex]->FindNearestVertex(localPoint);
    LogWarning("Invalid Octree or mesh index.");
    return {};
}

Vector3 Torvex_Damage::NearestVertexRaw(const Transform& space, const MeshFilter& meshFilter, Vector3 worldPoint) {
    // Looks at each vertex, without a tree. The result is in the coordinates of the mesh, not in
    // those of worldPoint.
    return NearestVertexSearch{space.ToLocal(worldPoint)}.Consider(meshFilter.SharedMesh()->Positions()).best;
}

Task<Vector3> Torvex_Damage::NearestVertex(const Transform& space, const MeshFilter& meshFilter, Vector3 worldPoint) {
    // The token is taken before the wait, so this search stays tied to the source it began with
    // even when CancelSearches has dropped that one.
    if (!cancellationTokenSource) cancellationTokenSource.emplace();
    const Cancellation cancel = cancellationTokenSource->Token();
    auto scan = [point = space.ToLocal(worldPoint), vertices = meshFilter.SharedMesh()->Positions()] {
        return NearestVertexSearch{point}.Consider(vertices).best;
    };
    const Vector3 nearest = co_await InBackground(std::move(scan));
    // A cancelled scan still runs to its end; only its result is thrown away here, by an exception
    // to whoever awaits it.
    cancel.ThrowIfFired();
    co_return nearest;
}

void Torvex_Damage::CancelSearches() {
    if (cancellationTokenSource) cancellationTokenSource->Cancel();
    // A source that has fired stays fired, so it is dropped and the next NearestVertex makes a
    // fresh one.
    cancellationTokenSource.reset();
}
