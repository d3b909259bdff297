#include "engine/objects/life.h"

#include "engine/core/log.h"
#include "engine/core/scratch.h"
#include "engine/objects/component_index.h"
#include "engine/objects/tree_copy.h"
#include "engine/time/clock.h"

// What listeners in the content can ask of any object.
DESCRIBE(SceneObject) { Operation("SetActive", &SceneObject::SetActive); }
DESCRIBE(Component) { Operation("SetEnabled", &Component::SetEnabled); }

namespace {

// What a component under construction belongs to: its constructor already finds object and transform in place.
struct Birth {
    SceneObject* object = nullptr;
    Transform* transform = nullptr;
    const ClassTable* table = nullptr;
} birth;

struct Delayed {
    Ref<Object> thing;
    double at;  // game time
};
std::vector<Delayed>& DelayedEnds() {
    static auto& ends = *new std::vector<Delayed>;
    return ends;
}

void MustExist(const Object* thing) {
    if (thing && Lifetimes::HasEnded(thing)) throw std::logic_error(thing->DisplayName() + " has ended");
}

// Where a new object stands: before the first scene, among the persistent ones.
Scene* SceneFor(const Transform* parent) {
    MustExist(parent);
    if (parent) return parent->object->GetScene();
    return Scenes::Active() ? Scenes::Active().Get() : Scenes::Persistent().Get();
}

void SortByOrder(std::vector<Ref<Component>>& components) {
    std::sort(components.begin(), components.end(), [](const Ref<Component>& a, const Ref<Component>& b) {
        return std::pair(a->Order(), a.Id()) < std::pair(b->Order(), b.Id());
    });
}

}  // namespace

void LogHookError(const Component& component, const std::exception& error) {
    LogError(component.Table().Name() + " of " + (Lifetimes::HasEnded(&component) ? "an ended object" : component.object->name) +
             " failed: " + error.what());
}

// --- components ---

// What a component may still ask for while its memory is there: its transform, and that for the object.
static Identity* WhereItStands(const Component& component) {
    return Lifetimes::Of(&component == component.transform ? static_cast<const Object*>(component.object) : component.transform);
}

// The only component that is made without a transform is the transform.
Component::Component()
    : object(birth.object), transform(birth.transform ? birth.transform : static_cast<Transform*>(this)), table(birth.table) {
    if (!object) throw std::logic_error("a component is made by adding it to an object");
    birth = {};
    Lifetimes::Pin(WhereItStands(*this));
}
Component::~Component() { Lifetimes::Unpin(WhereItStands(*this)); }

std::string Component::DisplayName() const { return table->Name() + " of " + object->name; }
bool Component::IsObjectActive() const { return !Lifetimes::HasEnded(this) && object->active; }

void Component::SetEnabled(bool on) {
    if (enabled == on) return;
    enabled = on;
    if (!IsObjectActive()) return;
    if (on) Life::Wake(*this);
    else Life::Sleep(*this);
}

// --- objects ---

SceneObject::SceneObject(std::string name, const ClassTable* transformClass, Transform* parent, Scene* scene)
    : name(std::move(name)), transform([&] {
          const ClassTable& table = transformClass ? *transformClass : TableOfComponent<Transform>();
          birth = {this, nullptr, &table};
          return static_cast<Transform*>(table.Maker()());
      }()),
      scene(scene) {
    components.push_back(transform);
    ComponentIndex::Add(*transform);
    if (parent) {
        transform->parent = parent;
        parent->children.push_back(transform);
    } else if (scene) {
        scene->roots.push_back(this);
    }
}
SceneObject::~SceneObject() = default;

Ref<SceneObject> SceneObject::Make(std::string name, Transform* parent, bool active) {
    SceneObject* object = Life::Begin(std::move(name), parent, SceneFor(parent));
    object->activeSelf = active;
    Life::Activate({object});
    return object;
}

Scene* SceneObject::GetScene() const { return scene.Get(); }

Component* SceneObject::AddComponent(const ClassTable& type) {
    Ref<Component> component = Life::AddSleeping(*this, type);
    Component* plain = component.Get();
    if (active) Life::Wake(*plain);
    return plain;
}

void SceneObject::SetActive(bool on) {
    if (activeSelf == on) return;
    activeSelf = on;
    if (!on) return Life::Deactivate(*this);
    Scratch<SceneObject*> roots;
    roots.push_back(this);
    Life::Activate(roots);
}

// --- beginning ---

SceneObject* Life::Begin(std::string name, Transform* parent, Scene* scene, const ClassTable* transformClass) {
    return new SceneObject(std::move(name), transformClass, parent, scene);
}

Component* Life::AddSleeping(SceneObject& object, const ClassTable& type) {
    if (!type.IsA(typeid(Component)) || type.IsAbstract()) throw std::logic_error(type.Name() + " is no component that can be made");
    MustExist(&object);
    birth = {&object, object.transform, &type};
    auto component = dynamic_cast<Component*>(type.Maker()());
    object.components.push_back(component);
    ComponentIndex::Add(*component);
    return component;
}

// Puts the flags right in the whole subtree first, so that hooks already see the others as active.
void Life::Switch(SceneObject& object, bool on, std::vector<Ref<Component>>& changed) {
    bool next = on && object.activeSelf && !object.transform->ending;
    if (object.active == next) return;
    object.active = next;
    for (Component* component : object.components) changed.emplace_back(component);
    for (Transform* child : object.transform->children) Switch(*child->object, next, changed);
}

void Life::Activate(const std::vector<SceneObject*>& roots) {
    Scratch<Ref<Component>> changed;
    for (SceneObject* root : roots) {
        Transform* parent = root->transform->parent;
        if (root->scene && (!parent || parent->object->active)) Switch(*root, true, changed);
    }
    SortByOrder(changed);
    for (const Ref<Component>& component : changed)
        if (component && component->object->active) Wake(*component);
}

void Life::Deactivate(SceneObject& root) {
    Scratch<Ref<Component>> changed;
    Switch(root, false, changed);
    SortByOrder(changed);
    for (const Ref<Component>& component : changed) {
        if (component && !component->object->active) Sleep(*component);
        if (component && !component->object->active) Routines::StopAllOf(*component);
    }
}

void Life::UpdateRuns(Component& component) { component.runs = component.started && component.listening; }

void Life::Wake(Component& component) {
    const HookSet& hooks = *component.table->Hooks();
    Ref<Component> self = &component;
    if (!component.awake && !component.ending) {
        component.awake = true;
        FrameHooks::Join(component);
        if (hooks.awake) Guarded(component, [&] { hooks.awake(component); });
    }
    if (!self || component.ending || !component.enabled || !component.object->active || component.listening) return;
    component.listening = true;
    UpdateRuns(component);
    if (!component.started && !component.waitingForStart) {
        component.waitingForStart = true;
        FrameHooks::WaitForStart(component);
    }
    if (hooks.onEnable) Guarded(component, [&] { hooks.onEnable(component); });
}

void Life::Sleep(Component& component) {
    if (!component.listening) return;
    component.listening = false;
    UpdateRuns(component);
    if (auto hook = component.table->Hooks()->onDisable) Guarded(component, [&] { hook(component); });
}

// --- copying ---

SceneObject* Life::CopyOne(const SceneObject& from, Transform* parent, Scene* scene, Copies& by) {
    SceneObject* to = Begin(from.name, parent, scene, from.transform->table);
    to->tag = from.tag;
    to->layer = from.layer;
    to->activeSelf = from.activeSelf;
    by.of[from.Id()] = to;
    for (const Component* component : from.components) {
        Component* copy = component == from.transform ? to->transform : AddSleeping(*to, *component->table);
        copy->enabled = component->enabled;
        by.of[component->Id()] = copy;
    }
    return to;
}

SceneObject* Life::Copy(const SceneObject& original, Transform* parent, Scene* scene, Copies& by) {
    TreeCopy copy(original, parent, scene, by);
    while (copy.Step()) {}
    return copy.Root();
}

namespace {
SceneObject* CopyInto(const Ref<SceneObject>& original, Transform* parent) {
    Copies by;
    return Life::Copy(*original, parent, SceneFor(parent), by);
}
}  // namespace

Ref<SceneObject> Clone(const Ref<SceneObject>& original, Transform* parent) {
    Ref<SceneObject> copy = CopyInto(original, parent);
    Life::Activate({copy.Get()});
    return copy;
}

Ref<SceneObject> Clone(const Ref<SceneObject>& original, Vector3 position, Quaternion rotation, Transform* parent) {
    Ref<SceneObject> copy = CopyInto(original, parent);
    copy->transform->SetPose(position, rotation);
    Life::Activate({copy.Get()});
    return copy;
}

Ref<SceneObject> CloneInactive(const Ref<SceneObject>& original, Transform* parent) {
    Ref<SceneObject> copy = CopyInto(original, parent);
    Life::SetActiveSelf(*copy, false);
    return copy;
}

// --- moving ---

void Life::SetScene(SceneObject& root, const Ref<Scene>& scene) {
    root.scene = scene;
    for (Transform* child : root.transform->children) SetScene(*child->object, scene);
}

void Life::Reparent(Transform& transform, Transform* parent) {
    MustExist(&transform), MustExist(parent);
    SceneObject& object = *transform.object;
    if (transform.parent) {
        std::erase(transform.parent->children, &transform);
        transform.parent->ChildrenChanged();
    } else if (object.scene) {
        std::erase(object.scene->roots, &object);
    }
    transform.parent = parent;
    if (parent && transform.awaited) parent->AwaitChange();
    Ref<Scene> scene = parent ? parent->object->scene : object.scene ? object.scene : Scenes::Active();
    if (parent) parent->children.push_back(&transform);
    else if (scene) scene->roots.push_back(&object);
    if (scene != object.scene) SetScene(object, scene);
    if (parent) parent->ChildrenChanged();

    bool active = object.activeSelf && object.scene && (!parent || parent->object->active);
    if (active && !object.active) Activate({&object});
    else if (!active && object.active) Deactivate(object);
}

// --- ending ---

void Destroy(const Ref<Object>& thing, float afterSeconds) {
    if (thing && thing->CopyingRule() == Object::Copying::Tree) DelayedEnds().push_back({thing, Time::Now() + afterSeconds});
}

void DestroyNow(const Ref<Object>& thing) {
    if (thing && thing->CopyingRule() == Object::Copying::Tree) Life::End(*thing);
}

void Life::EndDelayed() {
    auto& ends = DelayedEnds();
    std::vector<Ref<Object>> due;
    std::erase_if(ends, [&](const Delayed& end) {
        if (end.at > Time::Now()) return !end.thing;
        due.push_back(end.thing);
        return true;
    });
    for (const Ref<Object>& thing : due) DestroyNow(thing);
}

void Life::End(Object& thing) {
    if (auto object = dynamic_cast<SceneObject*>(&thing)) return EndTree(*object);
    Component& component = dynamic_cast<Component&>(thing);
    SceneObject& object = *component.object;
    if (&component == object.transform) throw std::logic_error("the transform of " + object.name + " ends with its object");
    if (std::exchange(component.ending, true)) return;  // a hook of it asks again
    Sleep(component);
    Routines::StopAllOf(component);
    TellEnd(component);
    if (Lifetimes::HasEnded(&component)) return;  // with its object
    std::erase(object.components, &component);
    ComponentIndex::Remove(component);
    component.runs = false;
    Lifetimes::End(&component);
}

void Life::TellEnd(Component& component) {
    if (!std::exchange(component.awake, false)) return;
    if (auto hook = component.table->Hooks()->onDestroy) Guarded(component, [&] { hook(component); });
}

void Life::EndTree(SceneObject& root) {
    Ref<SceneObject> self = &root;
    // Hooks may move things into the tree and out of it: all that ever belonged to it ends.
    std::vector<Ref<SceneObject>> objects;
    std::vector<Ref<Component>> components;
    std::function<void(SceneObject&)> collect = [&](SceneObject& object) {
        if (!std::exchange(object.transform->ending, true)) objects.emplace_back(&object);
        for (Component* component : object.components)
            if (component->awake) components.emplace_back(component);
        for (Transform* child : object.transform->children) collect(*child->object);
    };
    collect(root);
    if (root.active) Deactivate(root);
    while (self && !components.empty()) {
        SortByOrder(components);
        for (const Ref<Component>& component : std::exchange(components, {}))
            if (component) TellEnd(*component);
        if (self) collect(root);
    }
    if (!self) return;  // a hook ended it

    if (Transform* parent = root.transform->parent) {
        std::erase(parent->children, root.transform);
        parent->ChildrenChanged();
    } else if (root.scene) {
        std::erase(root.scene->roots, &root);
    }
    std::function<void(SceneObject&)> end = [&](SceneObject& object) {
        for (Transform* child : std::exchange(object.transform->children, {})) end(*child->object);
        object.transform->parent = nullptr;
        // Their memory is returned in this order: the transform's, which the others may use, as the last.
        while (!object.components.empty()) {
            Component* component = object.components.back();
            object.components.pop_back();
            ComponentIndex::Remove(*component);
            component->runs = false;
            Lifetimes::End(component);
        }
        Lifetimes::End(&object);
    };
    end(root);
    for (const Ref<SceneObject>& object : objects)
        if (object) EndTree(*object);
}

// --- frame hooks ---

FrameHooks::Row FrameHooks::fixedUpdates, FrameHooks::updates, FrameHooks::lateUpdates;
std::vector<Component*> FrameHooks::joining, FrameHooks::waiting;

void FrameHooks::Join(Component& component) {
    const HookSet& hooks = *component.table->Hooks();
    if (hooks.fixedUpdate || hooks.update || hooks.lateUpdate) joining.push_back(&component);
}

void FrameHooks::WaitForStart(Component& component) { waiting.push_back(&component); }

void FrameHooks::Start() {
    while (!waiting.empty()) {
        Scratch<Ref<Component>> now;
        for (Component* component : Scratch(std::move(waiting)))
            if (!Lifetimes::HasEnded(component)) now.emplace_back(component);
        SortByOrder(now);
        for (const Ref<Component>& component : now) {
            if (!component) continue;
            component->waitingForStart = false;
            if (!component->listening) continue;  // its next enabling brings it back
            component->started = true;
            Life::UpdateRuns(*component);
            if (auto hook = component->table->Hooks()->start) Guarded(*component, [&] { hook(*component); });
        }
    }
    // Whoever has a frame hook takes its place among those of its order number. Most come last.
    for (Component* component : Scratch(std::move(joining))) {
        if (Lifetimes::HasEnded(component)) continue;
        auto place = [&](Row& row, HookSet::Plain call) {
            if (!call) return;
            auto& entries = row[component->Order()];
            auto at = std::upper_bound(entries.begin(), entries.end(), component->Id(),
                                       [](uint64_t id, const Entry& entry) { return id < entry.component->Id(); });
            entries.insert(at, {component, call});
        };
        const HookSet& hooks = *component->table->Hooks();
        place(fixedUpdates, hooks.fixedUpdate);
        place(updates, hooks.update);
        place(lateUpdates, hooks.lateUpdate);
    }
}

void FrameHooks::Run(Row& row) {
    for (auto& [order, entries] : row) {
        size_t i = 0;
        while (i < entries.size()) {
            try {
                for (; i < entries.size(); ++i) {
                    Component& component = *entries[i].component;
                    if (component.runs) entries[i].call(component);
                }
            } catch (const std::exception& error) {
                LogHookError(*entries[i].component, error);
                ++i;
            }
        }
    }
}

void FrameHooks::FixedUpdate() { Run(fixedUpdates); }
void FrameHooks::Update() { Run(updates); }
void FrameHooks::LateUpdate() { Run(lateUpdates); }

void FrameHooks::RemoveEnded() {
    auto ended = [](Component* component) { return Lifetimes::HasEnded(component); };
    std::erase_if(joining, ended);
    std::erase_if(waiting, ended);
    for (Row* row : {&fixedUpdates, &updates, &lateUpdates})
        for (auto& [order, entries] : *row) std::erase_if(entries, [&](const Entry& entry) { return ended(entry.component); });
}
