#include "engine/objects/component_index.h"

namespace {

auto& ByClass() {
    static auto& byClass = *new std::unordered_map<const ClassTable*, std::vector<Component*>>;
    return byClass;
}

// Walks only those branches of the hierarchy that lead to a wanted component.
class HierarchyOrder {
public:
    explicit HierarchyOrder(const std::vector<Component*>& components) : wanted(components.begin(), components.end()) {
        for (const Component* component : components)
            for (const Transform* at = component->transform; at && onTheWay.insert(at).second;) at = at->Parent();
    }

    void Walk(const Transform& at, std::vector<Component*>& into) const {
        if (!onTheWay.contains(&at)) return;
        for (Component* component : at.object->Components())
            if (wanted.contains(component)) into.push_back(component);
        for (const Transform* child : at.Children()) Walk(*child, into);
    }

private:
    std::unordered_set<const Component*> wanted;
    std::unordered_set<const Transform*> onTheWay;
};

}  // namespace

void ComponentIndex::Add(Component& component) {
    std::vector<Component*>& row = ByClass()[component.table];
    component.placeInIndex = static_cast<uint32_t>(row.size());
    row.push_back(&component);
}

void ComponentIndex::Remove(Component& component) {
    std::vector<Component*>& row = ByClass()[component.table];
    row.back()->placeInIndex = component.placeInIndex;
    row[component.placeInIndex] = row.back();
    row.pop_back();
}

std::vector<Component*> ComponentIndex::Find(bool (*isWanted)(Component&)) {
    std::vector<Component*> found;
    for (const auto& [table, row] : ByClass())
        if (!row.empty() && isWanted(*row.front())) found.insert(found.end(), row.begin(), row.end());
    return found;
}

void ComponentIndex::SortByHierarchy(std::vector<Component*>& components, const std::vector<Ref<Scene>>& scenes) {
    const HierarchyOrder order(components);
    components.clear();
    for (const Ref<Scene>& scene : scenes)
        for (const SceneObject* root : scene->Roots()) order.Walk(*root->transform, components);
}
