#include "engine/objects/component_index.h"

namespace {

struct Rows {
    std::vector<std::vector<Component*>> all;  // one for each class
    std::unordered_map<const ClassTable*, size_t> numbers;
    std::map<bool (*)(Component&), std::vector<std::optional<bool>>> answers;  // for each row, once it was asked

    std::vector<Component*>& Of(const ClassTable* table) {
        const auto [entry, isNew] = numbers.try_emplace(table, all.size());
        return isNew ? all.emplace_back() : all[entry->second];
    }
};

Rows& ByClass() {
    static auto& rows = *new Rows;
    return rows;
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
    std::vector<Component*>& row = ByClass().Of(component.table);
    component.placeInIndex = static_cast<uint32_t>(row.size());
    row.push_back(&component);
}

void ComponentIndex::Remove(Component& component) {
    std::vector<Component*>& row = ByClass().Of(component.table);
    row.back()->placeInIndex = component.placeInIndex;
    row[component.placeInIndex] = row.back();
    row.pop_back();
}

std::vector<Component*> ComponentIndex::Find(bool (*isWanted)(Component&)) {
    std::vector<Component*> found;
    const std::vector<std::vector<Component*>>& rows = ByClass().all;
    std::vector<std::optional<bool>>& answers = ByClass().answers[isWanted];
    answers.resize(rows.size());
    for (size_t i = 0; i < rows.size(); ++i) {
        if (!answers[i] && !rows[i].empty()) answers[i] = isWanted(*rows[i].front());
        if (answers[i] == true) found.insert(found.end(), rows[i].begin(), rows[i].end());
    }
    return found;
}

void ComponentIndex::SortByHierarchy(std::vector<Component*>& components, const std::vector<Ref<Scene>>& scenes) {
    const HierarchyOrder order(components);
    components.clear();
    for (const Ref<Scene>& scene : scenes)
        for (const SceneObject* root : scene->Roots()) order.Walk(*root->transform, components);
}
