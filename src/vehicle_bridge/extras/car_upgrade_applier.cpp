/*
 * Finds the engine, gearbox and steering of the car above this component and keeps them in its
 * fields. Start and SetCarDatabase both lead to Apply, which does the search. SetPrivateFloat
 * stands apart: it writes one float into an object by the name of the field.
 */
#include "vehicle_bridge/extras/car_upgrade_applier.h"

#include "cars/catalogue/car_database.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle_bridge/assists/dynamic_steering.h"

DESCRIBE(TorvexCarUpgradeApplier) {
    FIELD(carDatabase).MayBeEmpty();
    FIELD(applyOnStart);
    FIELD(overwriteEngineLimiter);
    FIELD(engineTorqueRange);
    FIELD(maxRpmRange);
    FIELD(shiftThresholdRange);
}

void TorvexCarUpgradeApplier::Start() {
    if (applyOnStart) Apply();
}

void TorvexCarUpgradeApplier::SetCarDatabase(const Ref<CarDatabase_SO>& database, bool applyImmediately) {
    carDatabase = database;
    if (applyImmediately) Apply();
}

void TorvexCarUpgradeApplier::Apply() {
    const Ref<Torvex_CarController> car = GetInParents<Torvex_CarController>(true);
    // When this returns early, the three references keep what an earlier call found.
    if (!carDatabase || !carDatabase->carUpgradeVariablesHolder || !car) return;
    engine = car->GetInChildren<Torvex_Engine>(true);
    gearbox = car->GetInChildren<Torvex_Gearbox>(true);
    steering = car->GetInChildren<Torvex_DynamicAxleSteerAngle>(true);
}

void TorvexCarUpgradeApplier::SetPrivateFloat(Object& target, std::string_view fieldName, float value) {
    const Member* field = ClassTable::Of(typeid(target)).Find(fieldName);
    // The cast below is valid only for a float, so an unknown name or a field of another type is
    // passed over silently.
    if (field && field->type->Type() == typeid(float))
        field->Change(Whole(&target), [&](void* at) { *static_cast<float*>(at) = value; });
}
