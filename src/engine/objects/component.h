// The parts of scene objects. A component says what it wants to hear by having an ordinary public member of that name:
//
//     void Awake();          it was created, and its object is active for the first time
//     void OnEnable();       it is switched on, at once after Awake
//     void Start();          before its first frame; may be a Routine
//     void FixedUpdate();    each physics step, before the solver
//     void Update();         each frame
//     void LateUpdate();     after all updates
//     void OnDisable();
//     void OnDestroy();
//     void OnCollisionEnter(const Collision&), OnCollisionStay, OnCollisionExit;     also while disabled
//     void OnTriggerEnter(Collider&), OnTriggerStay, OnTriggerExit;                  also while disabled
//
// The order among components is the order number of their class, then their creation; never the hierarchy.
#pragma once

#include "engine/members/describe.h"
#include "engine/routines/routine.h"

class SceneObject;
class Transform;
class Scene;
struct Collision;
class Collider;

class Component : public Object {
public:
    Component();
    ~Component() override;

    SceneObject* const object;     // that it belongs to
    Transform* const transform;    // of the object

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool on);      // runs OnEnable or OnDisable before it returns
    bool IsObjectActive() const;
    bool IsActiveAndEnabled() const { return enabled && IsObjectActive(); }
    int Order() const { return table->Order(); }

    RunningRoutine StartRoutine(Routine routine) { return ::StartRoutine(std::move(routine), this); }
    void StopAllRoutines() { Routines::StopAllOf(*this); }

    // Shorthands for the object's own. Interfaces can be asked for too.
    template <class T> Ref<T> Get() const;
    template <class T> List<Ref<T>> GetAll() const;
    template <class T> Ref<T> GetInChildren(bool inactiveToo = false) const;
    template <class T> List<Ref<T>> GetAllInChildren(bool inactiveToo = false) const;
    template <class T> Ref<T> GetInParents(bool inactiveToo = false) const;

    std::string DisplayName() const override;
    Copying CopyingRule() const override { return Copying::Tree; }

    void Awake() {}
    void OnEnable() {}
    void Start() {}
    void FixedUpdate() {}
    void Update() {}
    void LateUpdate() {}
    void OnDisable() {}
    void OnDestroy() {}
    void OnCollisionEnter(const Collision&) {}
    void OnCollisionStay(const Collision&) {}
    void OnCollisionExit(const Collision&) {}
    void OnTriggerEnter(Collider&) {}
    void OnTriggerStay(Collider&) {}
    void OnTriggerExit(Collider&) {}

    const ClassTable& Table() const { return *table; }

private:
    friend class SceneObject;
    friend class Life;
    friend class FrameHooks;
    friend class ComponentIndex;

    const ClassTable* table;
    uint32_t placeInIndex = 0;
    bool enabled = true;
    bool awake = false;      // Awake has run
    bool listening = false;  // OnEnable has run, OnDisable has not
    bool waitingForStart = false;
    bool started = false;
    bool runs = false;       // gets frame and physics hooks
    bool ending = false;     // nothing wakes it any more
};

// The hooks that a class has, found when it is compiled.
struct HookSet {
    using Plain = void (*)(Component&);
    using WithCollision = void (*)(Component&, const Collision&);
    using WithCollider = void (*)(Component&, Collider&);
    Plain awake, onEnable, start, fixedUpdate, update, lateUpdate, onDisable, onDestroy;
    WithCollision onCollisionEnter, onCollisionStay, onCollisionExit;
    WithCollider onTriggerEnter, onTriggerStay, onTriggerExit;
};

// A class has a hook when it has a member of that name which is not Component's own empty one. An unrelated function of
// the same name with other arguments is none; a private one is refused, since it would never be called.
#define HOOK(name, Pointer, Base, Call, ...)                                                              \
    []() -> HookSet::Pointer {                                                                            \
        constexpr bool named = requires { &T::name; };                                                    \
        constexpr bool callable = requires(T& t) { Call; };                                               \
        static_assert(named || callable, "the hook " #name " must be public");                            \
        constexpr bool own = [] {                                                                         \
            if constexpr (named) return !std::is_same_v<decltype(&T::name), Base>;                        \
            else return true;                                                                             \
        }();                                                                                              \
        if constexpr (own && callable) return __VA_ARGS__;                                                \
        else return nullptr;                                                                              \
    }()
#define PLAIN_HOOK(name)                                                                                  \
    HOOK(name, Plain, void (Component::*)(), t.name(), [](Component& component) {                         \
        T& self = static_cast<T&>(component);                                                             \
        if constexpr (std::is_same_v<decltype(self.name()), Routine>) component.StartRoutine(self.name()); \
        else self.name();                                                                                 \
    })
#define COLLISION_HOOK(name)                                                                                          \
    HOOK(name, WithCollision, void (Component::*)(const Collision&), t.name(std::declval<const Collision&>()),        \
         [](Component& component, const Collision& collision) { static_cast<T&>(component).name(collision); })
#define TRIGGER_HOOK(name)                                                                                            \
    HOOK(name, WithCollider, void (Component::*)(Collider&), t.name(std::declval<Collider&>()),                       \
         [](Component& component, Collider& other) { static_cast<T&>(component).name(other); })

template <class T>
const HookSet* HooksOf() {
    static const HookSet hooks = {PLAIN_HOOK(Awake),
                                  PLAIN_HOOK(OnEnable),
                                  PLAIN_HOOK(Start),
                                  PLAIN_HOOK(FixedUpdate),
                                  PLAIN_HOOK(Update),
                                  PLAIN_HOOK(LateUpdate),
                                  PLAIN_HOOK(OnDisable),
                                  PLAIN_HOOK(OnDestroy),
                                  COLLISION_HOOK(OnCollisionEnter),
                                  COLLISION_HOOK(OnCollisionStay),
                                  COLLISION_HOOK(OnCollisionExit),
                                  TRIGGER_HOOK(OnTriggerEnter),
                                  TRIGGER_HOOK(OnTriggerStay),
                                  TRIGGER_HOOK(OnTriggerExit)};
    return &hooks;
}
#undef HOOK
#undef PLAIN_HOOK
#undef COLLISION_HOOK
#undef TRIGGER_HOOK

// The table of a component class; a class that describes nothing is known from here on too.
template <class T>
const ClassTable& TableOfComponent() {
    static const ClassTable& table = [&]() -> const ClassTable& {
        if (!DescriptionBase::Known(typeid(T))) DescriptionBase::Register(ClassOf<T>(nullptr));
        return ClassTable::Of(typeid(T));
    }();
    return table;
}
