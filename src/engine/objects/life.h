// How objects begin and end. The scene code and the frame loop use it.
#pragma once

#include "engine/core/fatal_error.h"
#include "engine/objects/scene.h"

class Life {
public:
    // Begins an object without running any hook; Activate does that for the finished tree.
    static SceneObject* Begin(std::string name, Transform* parent, Scene* scene, const ClassTable* transformClass = nullptr);
    static Component* AddSleeping(SceneObject& object, const ClassTable& type);
    static void SetActiveSelf(SceneObject& object, bool on) { object.activeSelf = on; }
    // Copies a tree; no hook runs.
    static SceneObject* Copy(const SceneObject& original, Transform* parent, Scene* scene, Copies& by);

    // Wakes what has become active in the trees, all components in one order.
    static void Activate(const std::vector<SceneObject*>& roots);
    static void Deactivate(SceneObject& root);
    static void End(Object& thing);
    static void EndDelayed();         // what Destroy has collected
    static void SetScene(SceneObject& root, const Ref<Scene>& scene);
    static void Reparent(Transform& transform, Transform* parent);

private:
    friend class TreeCopy;
    static SceneObject* CopyOne(const SceneObject& original, Transform* parent, Scene* scene, Copies& by);  // without its members
    static void Switch(SceneObject& object, bool on, std::vector<Ref<Component>>& changed);
    static void Wake(Component& component);
    static void Sleep(Component& component);
    static void UpdateRuns(Component& component);
    static void EndTree(SceneObject& root);
    static void TellEnd(Component& component);
    friend class Component;
    friend class SceneObject;
    friend class FrameHooks;
};

// The frame and physics hooks, in their order. Classes without a hook cost nothing here.
class FrameHooks {
public:
    static void Join(Component& component);
    static void WaitForStart(Component& component);
    static void Start();
    static void FixedUpdate();
    static void Update();
    static void LateUpdate();
    static void RemoveEnded();  // before the memory of ended components is returned

private:
    struct Entry {
        Component* component;
        HookSet::Plain call;
    };
    // Entries of one order number, in the order of creation.
    using Row = std::map<int, std::vector<Entry>>;
    static void Run(Row& row);
    static Row fixedUpdates, updates, lateUpdates;
    static std::vector<Component*> joining, waiting;
};

// Runs a hook; an error in it is logged, and the others go on.
template <class Call>
void Guarded(const Component& component, Call call);
void LogHookError(const Component& component, const std::exception& error);

// A content file that cannot be used. It tells file, line and member.
class ContentError : public FatalError {
public:
    using FatalError::FatalError;
};

template <class Call>
void Guarded(const Component& component, Call call) {
    try {
        call();
    } catch (const std::exception& error) {
        LogHookError(component, error);
    }
}
