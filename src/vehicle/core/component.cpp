/*
 * Ties a part of the car to its controller. A car found among the parents or handed in goes
 * through Register, which stores it and lets the part join; a part that gets no car there or can't
 * join is switched off.
 */
#include "vehicle/core/component.h"

#include "engine/core/log.h"
#include "vehicle/core/car_controller.h"

void Torvex_Component::FindCar() {
    if (Ref<Torvex_CarController> found = GetInParents<Torvex_CarController>(true)) Register(found);
}
// Only stores the car; unlike Initialize it doesn't make the part join.
void Torvex_Component::SetCarController(const Ref<Torvex_CarController>& car) { carController = car; }

void Torvex_Component::Initialize(const Ref<Torvex_CarController>& car) {
    carController = car;
    Register(car ? car : CarController());
}

void Torvex_Component::Awake() {
    // Parts that can do without a car stay on.
    if (CarController() || !NeedsCar()) return;
    LogError("Couldn't find Torvex_CarController in parent, this component named " + object->name + " is disabled!");
    SetEnabled(false);
}
void Torvex_Component::OnEnable() { Reload(); }
void Torvex_Component::OnDisable() { Reload(); }

void Torvex_Component::Register(const Ref<Torvex_CarController>& car) {
    if (!car) {
        LogError("This component named " + DisplayName() +
                 " is missing Torvex_CarController on parent. Be sure this component is a child object of the "
                 "Torvex_CarController!");
        SetEnabled(false);
        return;
    }
    // Stored before JoinCar, so the part already knows its car while joining.
    carController = car;
    if (!JoinCar(*car)) SetEnabled(false);
}
