// The game's parts of a car are not woken by the engine, but by the car's registry, in the order in which they joined it.
#pragma once

#include "engine/events/event.h"
#include "engine/objects/component.h"

class CarComponentController;

class ICarComponent {
public:
    virtual ~ICarComponent() = default;
    // A part that does not work where the car is spawned is destroyed before anything has set it up.
    virtual bool IsRaceSceneOnly() const = 0;
    virtual bool ShouldWork() const = 0;
    virtual void Init(const Ref<CarComponentController>& controller, bool isRaceScene) = 0;
    virtual void OnEnableInit() = 0;
    virtual void OnDisableInit() = 0;
};

// For parts below the car's root, which the engine does not tell of contacts.
class ICarComponentCollisionProxy {
public:
    virtual ~ICarComponentCollisionProxy() = default;
    virtual void OnCollisionEnterProxy(const Collision& collision) = 0;
    virtual void OnCollisionStayProxy(const Collision& collision) = 0;
};

class CarComponentController : public Component {
public:
    Event<> OnDestroyEvent;
    bool isRaceScene = false;  // when the car woke

    void RegisterComponent(const Ref<ICarComponent>& part) { carComponents.push_back(part); }  // before the car is activated
    const List<Ref<ICarComponent>>& CarComponents() const { return carComponents; }
    bool ShouldCarComponentWork(const ICarComponent& part) const;

    // Of a class or an interface, in the order of registration.
    template <class T>
    Ref<T> GetCarComponent() const {
        for (const Ref<ICarComponent>& part : carComponents)
            if (Ref<T> found = part.As<T>()) return found;
        return {};
    }
    template <class T>
    bool TryGetCarComponent(Ref<T>& found) const {
        return static_cast<bool>(found = GetCarComponent<T>());
    }
    template <class T>
    List<Ref<T>> GetCarComponents() const {
        List<Ref<T>> all;
        for (const Ref<ICarComponent>& part : carComponents)
            if (Ref<T> found = part.As<T>()) all.push_back(found);
        return all;
    }

    void Awake();
    void OnEnable();
    void OnDisable();
    void OnDestroy() { OnDestroyEvent(); }
    void OnCollisionEnter(const Collision& collision);
    void OnCollisionStay(const Collision& collision);

private:
    List<Ref<ICarComponent>> carComponents;
    List<Ref<ICarComponentCollisionProxy>> collisionProxies;
};

// The parts that a car's template, or that of a role, brings along.
class AdditiveCarComponents : public Component {
public:
    List<Ref<ICarComponent>> carComponents;  // left empty: all on this object and below it, in the order of the hierarchy

    void Init(CarComponentController& controller) const;
};
