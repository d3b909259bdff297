/*
 * Writes a shared handling record into a car once, after which the applier removes itself. The
 * static Apply does the work and needs no applier.
 */
#include "vehicle_bridge/physics/behavior_baseline.h"

#include "vehicle/core/car_controller.h"
#include "vehicle_bridge/physics/center_of_mass.h"

DESCRIBE(CarBehaviorBaseline_SO) { FIELD(behavior); }
DESCRIBE(CarBehaviorBaselineApplier) { FIELD(behavior); }

Routine CarBehaviorBaselineApplier::OnEnable() {
    co_await PhysicsStep();
    Apply(*Get<Torvex_CarController>(), *behavior);
    Destroy(this);
}

void CarBehaviorBaselineApplier::Apply(Torvex_CarController& car, const Torvex_BehaviorType& record) {
    car.ApplyBehaviorValues(record);
    const Ref<CarCenterOfMass> keeper = car.Get<CarCenterOfMass>();
    // Comes after the values are written, and only if the record scales inertia and the car has
    // aerodynamics.
    if (keeper && record.applyInertiaScale && car.AeroDynamics()) keeper->FreezeInertia();
}
