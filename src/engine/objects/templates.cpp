#include "engine/objects/templates.h"

#include "engine/objects/component_index.h"

std::vector<Component*> Templates::FindComponents(bool (*isWanted)(Component&)) {
    std::vector<Component*> found = ComponentIndex::Find(isWanted);
    std::erase_if(found, [](const Component* component) { return component->object->GetScene() != nullptr; });
    std::ranges::sort(found, {}, &Component::Id);
    return found;
}
