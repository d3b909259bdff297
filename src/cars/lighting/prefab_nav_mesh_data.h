#pragma once

#include "engine/objects/component.h"

class NavMeshData;

// Lets a template bring its own navigation mesh, for as long as it is enabled.
class PrefabNavMeshData : public Component {
public:
    Ref<NavMeshData> navMeshData;

    void OnEnable();
    void OnDisable();

private:
    Ref<NavMeshData> added;
};
