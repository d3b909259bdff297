#pragma once

#include "engine/events/event.h"
#include "engine/objects/scene_object.h"

// A set of objects that come and go together.
class Scene : public Object {
public:
    std::string name;
    bool IsLoaded() const { return loaded; }
    const std::vector<SceneObject*>& Roots() const { return roots; }
    std::string DisplayName() const override { return name; }
    Copying CopyingRule() const override { return Copying::Shared; }

private:
    friend class Scenes;
    friend class Life;
    friend class SceneObject;
    std::vector<SceneObject*> roots;
    bool loaded = false;
};

enum class SceneMode { Single, Additive };  // Single: the open scenes end

// A scene on its way in. It reads its file, then waits at 0.9 for leave to activate.
class SceneLoad : public Object {
public:
    float progress = 0;
    bool allowActivation = true;
    bool IsDone() const { return done; }
    bool HasFailed() const { return failed; }
    Ref<Scene> scene;  // once it is done
    Event<SceneLoad&> OnDone;
    WaitAwaiter operator co_await() { return Until([self = Ref<SceneLoad>(this)] { return self->done || self->failed; }); }

private:
    friend class Scenes;
    std::string name;
    SceneMode mode = SceneMode::Single;
    bool done = false, failed = false;
};

class Scenes {
public:
    // The name of a file NAME.scene of the content, or its place in the content's list "scenes.json".
    static Ref<SceneLoad> Load(std::string name, SceneMode mode = SceneMode::Single);
    static Ref<SceneLoad> Load(int index, SceneMode mode = SceneMode::Single);
    static bool Exists(const std::string& name);
    static std::string NameOf(int index);
    // At once, with all hooks.
    static Ref<Scene> LoadNow(const std::string& name, SceneMode mode = SceneMode::Single);
    static Ref<Scene> Create(std::string name);
    static bool Unload(const std::string& name);
    static void Unload(const Ref<Scene>& scene);

    static Ref<Scene> Active();
    static void SetActive(const Ref<Scene>& scene);
    static int Count();                      // open ones; persistent objects belong to none of them
    static Ref<Scene> At(int index);
    static Ref<Scene> Find(const std::string& name);

    // Moves an object's root out of its scene: it stays when scenes end.
    static void KeepAcrossScenes(SceneObject& object);
    static const Ref<Scene>& Persistent();
    static void MoveTo(SceneObject& root, const Ref<Scene>& scene);

    // Searches through all open scenes and the persistent objects, in the order of the hierarchy. It costs by the number found.
    template <class T>
    static List<Ref<T>> FindAll(bool inactiveToo = false) {
        List<Ref<T>> all;
        for (Component* found : FindComponents(Is<T>, inactiveToo)) all.push_back(dynamic_cast<T*>(found));
        return all;
    }
    template <class T>
    static Ref<T> FindFirst(bool inactiveToo = false) {
        const std::vector<Component*> found = FindComponents(Is<T>, inactiveToo);
        return found.empty() ? nullptr : dynamic_cast<T*>(found.front());
    }
    static Ref<SceneObject> FindObject(std::string_view name);   // an active one
    static Ref<SceneObject> FindWithTag(std::string_view tag);
    static List<Ref<SceneObject>> FindAllWithTag(std::string_view tag);
    static void ForEachRoot(const std::function<void(SceneObject&)>& use);

    static Event<const Ref<Scene>&, SceneMode> OnLoaded;
    static Event<const Ref<Scene>&> OnUnloaded;
    static Event<const Ref<Scene>&, const Ref<Scene>&> OnActiveChanged;  // the old one, which may have ended, and the new one

    static void Continue();   // the frame loop: moves the loads on
    static void EndAll();     // when the program ends

private:
    static void Activate(SceneLoad& load);
    template <class T>
    static bool Is(Component& component) { return dynamic_cast<T*>(&component); }
    static std::vector<Component*> FindComponents(bool (*isWanted)(Component&), bool inactiveToo);
};
