// Makes a car object of a definition, in a later frame:
//
//     spawner = New<CarInstantiateHelper>(car, RaceType::STREET, CarPlayerType::AI, slot, Bind<&Grid::OnCarSpawned>(this));
//     spawner->ReleaseInstance();     // the car ends, or never comes
#pragma once

#include "engine/events/event.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"

class AddressedInstantiateHelper;
class AllCarsDatabase_SO;
class CarDatabase_SO;
class SceneObject;
class Transform;

// Lets the vehicle bridge write a race car's physics into it while it is still inactive.
class CarPhysicsHook {
public:
    using Function = std::function<void(const Ref<SceneObject>&, const Ref<CarDatabase_SO>&, CarPlayerType)>;
    [[clang::no_destroy]] static inline Function BeforeActivation;
};

class CarInstantiateHelper : public Object {
public:
    // For a race. Without a place the car stands at the origin.
    CarInstantiateHelper(const Ref<CarDatabase_SO>& car, RaceType raceType, CarPlayerType role, Transform* place,
                         Handler<Ref<SceneObject>> afterActivation = {}, Handler<Ref<SceneObject>> beforeActivation = {});
    // For show: the car is frozen.
    CarInstantiateHelper(const Ref<CarDatabase_SO>& car, CarPlayerType role, Transform* place,
                         Handler<Ref<SceneObject>> afterActivation = {}, Handler<Ref<SceneObject>> beforeActivation = {});
    void ReleaseInstance();

    static Ref<SceneObject> GetAdditiveCarComponents(CarPlayerType role, const AllCarsDatabase_SO& cars);
    static void SetNoRacePhysicsEnabled(SceneObject& car, bool enabled);  // off: all its bodies are kinematic and weightless

private:
    Ref<AddressedInstantiateHelper> instantiation;
};
