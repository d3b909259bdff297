// What a scene is made of: named objects in a tree, each with components.
#pragma once

#include "engine/objects/transform.h"

// A component as a T, which may be an interface; null when it is none. The compiler's own search is slow, and its answer holds
// for the whole class: so each is looked for once.
template <class T>
T* ComponentAs(Component* component) {
    constexpr ptrdiff_t kUnknown = PTRDIFF_MIN, kNone = PTRDIFF_MAX;
    [[clang::no_destroy]] static std::vector<ptrdiff_t> offsets;  // of the T within the component, by the number of the class
    const size_t number = component->Table().Number();
    if (number >= offsets.size()) offsets.resize(number + 1, kUnknown);
    char* const begin = reinterpret_cast<char*>(component);
    if (offsets[number] == kUnknown) {
        T* const found = dynamic_cast<T*>(component);
        offsets[number] = found ? reinterpret_cast<char*>(found) - begin : kNone;
    }
    return offsets[number] == kNone ? nullptr : reinterpret_cast<T*>(begin + offsets[number]);
}

class SceneObject : public Object {
public:
    // In the scene of the parent, or in the active one. Components added to an active object wake at once.
    static Ref<SceneObject> Make(std::string name, Transform* parent = nullptr, bool active = true);

    std::string name;
    std::string tag;
    int layer = 0;
    Transform* const transform;

    bool IsActiveSelf() const { return activeSelf; }
    bool IsActive() const { return active; }  // itself and all above it
    // Runs the hooks of everything that it switches on or off before it returns.
    void SetActive(bool on);

    Scene* GetScene() const;  // none for templates

    template <class T>
    Ref<T> Add() { return static_cast<T*>(AddComponent(TableOfComponent<T>())); }
    Component* AddComponent(const ClassTable& type);
    template <class T>
    Ref<T> GetOrAdd() {
        Ref<T> there = Get<T>();
        return there ? there : Add<T>();
    }

    const std::vector<Component*>& Components() const { return components; }
    // The first component that is a T, which may be an interface.
    template <class T>
    Ref<T> Get() const {
        for (Component* component : components)
            if (T* found = ComponentAs<T>(component)) return found;
        return {};
    }
    template <class T>
    List<Ref<T>> GetAll() const {
        List<Ref<T>> all;
        for (Component* component : components)
            if (T* found = ComponentAs<T>(component)) all.push_back(found);
        return all;
    }
    // On this object or below it, in the order of the hierarchy.
    template <class T>
    Ref<T> GetInChildren(bool inactiveToo = false) const {
        if (!inactiveToo && !active) return {};
        if (Ref<T> found = Get<T>()) return found;
        for (Transform* child : transform->Children())
            if (Ref<T> found = child->object->GetInChildren<T>(inactiveToo)) return found;
        return {};
    }
    template <class T>
    List<Ref<T>> GetAllInChildren(bool inactiveToo = false) const {
        List<Ref<T>> all;
        Collect(all, inactiveToo);
        return all;
    }
    // On this object or the nearest one above it.
    template <class T>
    Ref<T> GetInParents(bool inactiveToo = false) const {
        for (const Transform* at = transform; at; at = at->Parent())
            if (inactiveToo || at->object->IsActive())
                if (Ref<T> found = at->object->Get<T>()) return found;
        return {};
    }

    std::string DisplayName() const override { return name; }
    Copying CopyingRule() const override { return Copying::Tree; }

private:
    friend class Component;
    friend class Transform;
    friend class Life;

    SceneObject(std::string name, const ClassTable* transformClass, Transform* parent, Scene* scene);
    ~SceneObject() override;

    template <class T>
    void Collect(List<Ref<T>>& all, bool inactiveToo) const {
        if (!inactiveToo && !active) return;
        for (Component* component : components)
            if (T* found = ComponentAs<T>(component)) all.push_back(found);
        for (Transform* child : transform->Children()) child->object->Collect(all, inactiveToo);
    }

    std::vector<Component*> components;
    Ref<Scene> scene;
    bool activeSelf = true;
    bool active = false;
};

template <class T> Ref<T> Component::Get() const { return object->Get<T>(); }
template <class T> List<Ref<T>> Component::GetAll() const { return object->GetAll<T>(); }
template <class T> Ref<T> Component::GetInChildren(bool inactiveToo) const { return object->GetInChildren<T>(inactiveToo); }
template <class T> List<Ref<T>> Component::GetAllInChildren(bool inactiveToo) const { return object->GetAllInChildren<T>(inactiveToo); }
template <class T> Ref<T> Component::GetInParents(bool inactiveToo) const { return object->GetInParents<T>(inactiveToo); }

// Ends an object with everything below it, or one component: after this frame's updates, or after so many seconds of
// game time. Assets and plain things need no ending.
void Destroy(const Ref<Object>& thing, float afterSeconds = 0);
// The same at once: the hooks have run and all references are empty when it returns.
void DestroyNow(const Ref<Object>& thing);

// A copy of an object with everything below it. References inside the tree point into the copy; those to the outside stay.
// A copy of an inactive object runs no hook until it is activated.
Ref<SceneObject> Clone(const Ref<SceneObject>& original, Transform* parent = nullptr);
Ref<SceneObject> Clone(const Ref<SceneObject>& original, Vector3 position, Quaternion rotation, Transform* parent = nullptr);
// The same, switched off: so its parts can be changed before any of them wakes.
Ref<SceneObject> CloneInactive(const Ref<SceneObject>& original, Transform* parent = nullptr);
// The copy's component of that place, for a template that is known by one of its components.
template <class T>
    requires std::is_base_of_v<Component, T>
Ref<T> Clone(const Ref<T>& original, Transform* parent = nullptr) {
    Ref<SceneObject> copy = Clone(Ref<SceneObject>(original->object), parent);
    const auto& all = original->object->Components();
    size_t at = static_cast<size_t>(std::find(all.begin(), all.end(), original.Get()) - all.begin());
    return ComponentAs<T>(copy->Components()[at]);
}
