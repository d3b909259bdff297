/*
 * Entering the trigger only raises the car's repairNow flag; the repair itself is left to whoever
 * reads that flag.
 */
#include "vehicle/damage_fx/damage/repair_station.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/damage_fx/damage/damage.h"

DESCRIBE(Torvex_RepairStation) {}

void Torvex_RepairStation::OnTriggerEnter(Collider& other) {
    const Ref<Torvex_CarController> car = other.GetInParents<Torvex_CarController>();
    if (car && car->Damage()) car->Damage()->repairNow = true;
}
