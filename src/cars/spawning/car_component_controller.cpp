/*
 * Runs the parts of a car: drops those that don't suit the scene, sets up the others, and passes
 * enabling, disabling and collisions on to them. Awake has to come before the other events, as it
 * settles the list and picks out the parts that receive collisions.
 */
#include "cars/spawning/car_component_controller.h"

#include "engine/objects/scene_object.h"
#include "foundation/holders/global_variables_holder.h"

DESCRIBE(CarComponentController) { Order(-2); }
DESCRIBE(AdditiveCarComponents) { FIELD(carComponents); }

bool CarComponentController::ShouldCarComponentWork(const ICarComponent& part) const {
    return (isRaceScene || !part.IsRaceSceneOnly()) && part.ShouldWork();
}

// Parts may register further ones while they are set up, so the lists are walked by number.
void CarComponentController::Awake() {
    isRaceScene = GlobalVariablesHolder_SO::Instance()->IsRaceScene;
    for (size_t i = 0; i < carComponents.size();) {
        // A copy, not a reference into the list: Init may make the list grow and move its
        // elements, and RemoveAt takes the entry away before DestroyNow needs the part.
        const Ref<ICarComponent> part = carComponents[i];
        if (part && ShouldCarComponentWork(*part)) {
            part->Init(this, isRaceScene);
            ++i;
            continue;
        }
        // The index stays, because the next part moves into the freed place. Null entries are
        // removed too.
        carComponents.RemoveAt(i);
        if (part) DestroyNow(part.Any());
    }
    // Gathered last, so that parts registered during set-up are included and dropped ones aren't.
    collisionProxies = GetCarComponents<ICarComponentCollisionProxy>();
}

void CarComponentController::OnEnable() {
    for (size_t i = 0; i < carComponents.size(); ++i)
        if (carComponents[i]) carComponents[i]->OnEnableInit();
}

void CarComponentController::OnDisable() {
    for (size_t i = 0; i < carComponents.size(); ++i)
        if (carComponents[i]) carComponents[i]->OnDisableInit();
}

void CarComponentController::OnCollisionEnter(const Collision& collision) {
    for (const auto& part : collisionProxies)
        if (part) part->OnCollisionEnterProxy(collision);
}

void CarComponentController::OnCollisionStay(const Collision& collision) {
    for (const auto& part : collisionProxies)
        if (part) part->OnCollisionStayProxy(collision);
}

void AdditiveCarComponents::Init(CarComponentController& controller) const {
    // A filled list wins; the children are searched when it is empty.
    for (const auto& part : carComponents.empty() ? GetAllInChildren<ICarComponent>(true) : carComponents)
        controller.RegisterComponent(part);
}
