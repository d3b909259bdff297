#include "cars/spawning/car_instantiate_helper.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/spawning/car_database_holder.h"
#include "engine/physics/rigid_body.h"
#include "foundation/helpers/addressed_load.h"

namespace {

// What is done to a car between its copying and its first frame.
struct CarAssembly {
    Ref<CarDatabase_SO> definition;
    CarPlayerType role;
    std::optional<RaceType> race;  // none: it is for show
    Ref<Transform> place;
    Handler<Ref<SceneObject>> afterActivation, beforeActivation;
    Vector3 position = place ? place->Position() : Vector3();
    Quaternion rotation = place ? place->Rotation() : Quaternion();

    Ref<AddressedInstantiateHelper> Begin() const {
        return AddressedInstantiateHelper::Begin(definition->carModelSO->assetReference, place.Get(), *this);
    }

    void operator()(Ref<SceneObject> car) const {
        car->Get<CarDatabaseHolder>()->CarDatabaseSO = definition;
        RegisterParts(*car);
        if (!race) CarInstantiateHelper::SetNoRacePhysicsEnabled(*car, false);
        if (beforeActivation != decltype(beforeActivation)()) beforeActivation(car);
        if (race && CarPhysicsHook::BeforeActivation) CarPhysicsHook::BeforeActivation(car, definition, role);
        car->SetActive(true);
        if (!race) CarInstantiateHelper::SetNoRacePhysicsEnabled(*car, false);  // its parts may have freed it on waking
        if (afterActivation != decltype(afterActivation)()) afterActivation(car);
        if (place) place->SetPose(position, rotation);
    }

    void RegisterParts(SceneObject& car) const {
        const AllCarsDatabase_SO& cars = *AllCarsDatabase_SO::Instance();
        CarComponentController& controller = *car.Get<CarComponentController>();
        const auto add = [&](const Ref<SceneObject>& parts) {
            Clone(parts, car.transform)->Get<AdditiveCarComponents>()->Init(controller);
        };
        car.Get<AdditiveCarComponents>()->Init(controller);
        add(CarInstantiateHelper::GetAdditiveCarComponents(role, cars));
        if (race != RaceType::STREET) return;
        if (role == CarPlayerType::PLAYER) add(cars.playerstreetAdditiveCarComponents);
        if (role == CarPlayerType::AI) add(cars.aistreetAdditiveCarComponents);
    }
};

}  // namespace

CarInstantiateHelper::CarInstantiateHelper(const Ref<CarDatabase_SO>& car, RaceType raceType, CarPlayerType role,
                                           Transform* place, Handler<Ref<SceneObject>> afterActivation,
                                           Handler<Ref<SceneObject>> beforeActivation)
    : instantiation(CarAssembly{car, role, raceType, place, afterActivation, beforeActivation}.Begin()) {}

CarInstantiateHelper::CarInstantiateHelper(const Ref<CarDatabase_SO>& car, CarPlayerType role, Transform* place,
                                           Handler<Ref<SceneObject>> afterActivation, Handler<Ref<SceneObject>> beforeActivation)
    : instantiation(CarAssembly{car, role, std::nullopt, place, afterActivation, beforeActivation}.Begin()) {}

void CarInstantiateHelper::ReleaseInstance() { instantiation->ReleaseInstance(); }

Ref<SceneObject> CarInstantiateHelper::GetAdditiveCarComponents(CarPlayerType role, const AllCarsDatabase_SO& cars) {
    switch (role) {
        case CarPlayerType::PLAYER: return cars.playerAdditiveCarComponents;
        case CarPlayerType::AI: return cars.aiAdditiveCarComponents;
        case CarPlayerType::MULTIPLAYER_CLIENT: return cars.multiplayerClientAdditiveCarComponents;
        case CarPlayerType::GHOST: return cars.ghostAdditiveCarComponents;
    }
    return {};
}

void CarInstantiateHelper::SetNoRacePhysicsEnabled(SceneObject& car, bool enabled) {
    for (const auto& body : car.GetAllInChildren<RigidBody>(true)) {
        body->SetKinematic(!enabled);
        body->SetUsesGravity(enabled);
    }
}
