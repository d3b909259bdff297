/*
 * Lets a car be driven by something other than the player's input, and decides when the race hears
 * of it. An ordinary car reports itself at Start and gets control at the race start; late police
 * stay silent at Start and do both in ActivateLatePolice.
 */
#include "vehicle_bridge/proxy/ai_proxy.h"

#include "foundation/events/car_system.h"
#include "vehicle/core/car_controller.h"

DESCRIBE(AIDravikProxyController) {}

void AIDravikProxyController::Init(const Ref<CarComponentController>& controller, bool inRace) {
    DravikProxyControllerBase::Init(controller, inRace);
    // Must follow the base Init, which fetches carControllerV3.
    carControllerV3->externalControl = true;
}

void AIDravikProxyController::OnSpawn() {
    if (!IsLatePolice) Quenbrel::CarSystem::EventManager::AICarSpawned(this);
}

void AIDravikProxyController::OnRaceStarted() {
    DravikProxyControllerBase::OnRaceStarted();
    carControllerV3->canControl = true;
}

void AIDravikProxyController::ActivateLatePolice() {
    // Called directly instead of waiting for the race's start event. It also drops that
    // subscription, and the car can be controlled before listeners hear of it.
    OnRaceStarted();
    Quenbrel::CarSystem::EventManager::LatePoliceCarSpawned(this);
}
