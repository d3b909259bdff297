/*
 * Registers the component's mesh with NavMesh when enabled, and on disabling removes that same
 * one, even if navMeshData has changed meanwhile.
 */
#include "cars/lighting/prefab_nav_mesh_data.h"

#include "engine/navigation/nav_mesh.h"

DESCRIBE(PrefabNavMeshData) { FIELD(navMeshData).MayBeEmpty(); }

void PrefabNavMeshData::OnEnable() {
    added = navMeshData;
    if (added) NavMesh::Add(added);
}
void PrefabNavMeshData::OnDisable() { NavMesh::Remove(std::exchange(added, {})); }
