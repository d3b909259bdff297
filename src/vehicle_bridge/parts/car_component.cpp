/*
 * Links a car's parts to their controller and puts off DelayInit to the next frame.
 */
#include "vehicle_bridge/parts/car_component.h"

void CarComponent::Init(const Ref<CarComponentController>& controller, bool) {
    carComponentController = controller;
    // An override of Init that skips this base never gets its DelayInit.
    StartRoutine(DelayedInit());
}

Routine CarComponent::DelayedInit() {
    co_await NextFrame();
    DelayInit();
}

void RaceCarComponent::SetActiveCarDravikVariables(const Ref<ActiveCarDravikVariablesHolder_SO>& holder) {
    activeCarDravikVariablesHolder = holder;
}
