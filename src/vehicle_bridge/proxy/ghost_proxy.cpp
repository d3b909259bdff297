/*
 * Sets up a car that is moved from outside: its control is marked external, and at Start its
 * gravity, colliders and simulation components go off before the spawn is announced, so listeners
 * meet it already passive.
 */
#include "vehicle_bridge/proxy/ghost_proxy.h"

#include "foundation/events/car_system.h"
#include "vehicle/core/car_controller.h"

DESCRIBE(GhostDravikProxyController) {
    // Described under names that differ from the members, because the plain names belong to the
    // overriding methods.
    Field("AutomaticGear", &GhostDravikProxyController::automaticGear);
    Field("AutoGas", &GhostDravikProxyController::autoGas);
}

void GhostDravikProxyController::Init(const Ref<CarComponentController>& controller, bool inRace) {
    DravikProxyControllerBase::Init(controller, inRace);
    carControllerV3->externalControl = true;
}

void GhostDravikProxyController::OnSpawn() { Quenbrel::CarSystem::EventManager::GhostCarSpawned(this); }

void GhostDravikProxyController::Start() {
    DisablePhysics();
    SetDravikComponents(false);
    OnSpawn();
}
