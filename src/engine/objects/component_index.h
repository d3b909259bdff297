// All components that exist, by class.
#pragma once

#include "engine/objects/scene.h"

class ComponentIndex {
public:
    static void Add(Component& component);
    static void Remove(Component& component);

    // One component of each class is asked, once, for all of them. In no order.
    static std::vector<Component*> Find(bool (*isWanted)(Component&));
    static void SortByHierarchy(std::vector<Component*>& components, const std::vector<Ref<Scene>>& scenes);
};
