#pragma once

#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/other_addons.h"

// Takes the place that the car's manager of add-ons has for this kind. A car without a manager has no room for any.
template <class T>
bool JoinAddons(Torvex_CarController& car, Ref<T>& (Torvex_OtherAddons::*place)(), T* addon) {
    if (!car.OtherAddonsManager()) return false;
    ((*car.OtherAddonsManager()).*place)() = addon;
    return true;
}
