/*
 * Plans an agent's way on the mesh under its starting place; each plan replaces the corners of the
 * last one, with none if mesh or destination is missing.
 */
#include "engine/navigation/nav_mesh_agent.h"

#include "engine/navigation/nav_mesh.h"

DESCRIBE(NavMeshAgent) { FIELD(speed); }

void NavMeshAgent::Plan(Vector3 from) {
    const Ref<NavMeshData> ground = NavMesh::Under(from);
    corners = ground && destination ? ground->FindPath(from, *destination) : List<Vector3>();
}

bool NavMeshAgent::IsOnNavMesh() const { return static_cast<bool>(NavMesh::Under(transform->Position())); }
