/*
 * Raises torque, traction help, brake torque and top speed of a car by levels. Torvex_UpgradeLevel
 * does the common work: it remembers the car's original figure, computes the value for a level
 * from it and writes that back, while the four classes only say where their figure lives and, for
 * brakes and speed, how it is written. The manager sets levels from the loadout, steps them up on
 * request and reports them through WriteTo.
 */
#include "vehicle/damage_fx/customization/performance.h"

#include "engine/core/log.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/driving/stability.h"

DESCRIBE_ENUM(UpgradeClass, Engine, Handling, Brake, Speed);

DESCRIBE(Torvex_UpgradeLevel) {
    FIELD(efficiency);
    // Goes through SetLevel, so the upper limit holds for a level set by name as well.
    Property("level", &Self::Level, &Self::SetLevel);
}
DESCRIBE(Torvex_VehicleUpgrade_Engine) { FIELD(defEngine); }
DESCRIBE(Torvex_VehicleUpgrade_Handling) { FIELD(defHandling); }
DESCRIBE(Torvex_VehicleUpgrade_Brake) { FIELD(defBrake); }
DESCRIBE(Torvex_VehicleUpgrade_Speed) { FIELD(defMaxSpeed); }
DESCRIBE(Torvex_VehicleUpgrade_UpgradeManager) {}

// --- one figure ---

void Torvex_UpgradeLevel::SetLevel(int next) {
    // A level of 6 is dropped, not cut to 5: the old level stays.
    if (next <= kHighest) level = next;
}

std::optional<float> Torvex_UpgradeLevel::Value() {
    const float* figure = CarController() ? Figure(*CarController()) : nullptr;
    return figure ? std::optional(*figure) : std::nullopt;
}

// A remembered default wins over what the car has now, since that may already be upgraded. Without
// a default or the part the result is 0.
float Torvex_UpgradeLevel::BaseValue() { return Default() > 0 ? Default() : Value().value_or(0); }

float Torvex_UpgradeLevel::ValueAt(int atLevel) {
    // With a base of 400, an efficiency of 1.15 and level 2 this goes 2/5 of the way from 400 to
    // 460: 424. The cast matters, as 2 / 5 in integers would be 0.
    return Lerp(BaseValue(), BaseValue() * efficiency, static_cast<float>(atLevel) / kHighest);
}

bool Torvex_UpgradeLevel::RequirePart() {
    if (Value()) return true;
    LogError(missingPart);
    SetEnabled(false);
    return false;
}

void Torvex_UpgradeLevel::UpdateStats() {
    if (!RequirePart()) return;
    // Must come before Write, which overwrites the figure that BaseValue falls back on. Otherwise
    // gains would pile up: from 400 at 1.15, level 1 gives 412, and level 2 would then start from
    // 412 instead of 400.
    Default() = BaseValue();
    Write(*CarController(), ValueAt(level));
}

void Torvex_UpgradeLevel::Restore() {
    level = 0;
    // Level 0 writes the base value back. Asking Value first spares a car without the part the
    // error and the disabling in RequirePart.
    if (Value()) UpdateStats();
}

// --- the four ---

Torvex_VehicleUpgrade_Engine::Torvex_VehicleUpgrade_Engine()
    : Torvex_UpgradeLevel(
          1.15f, "Engine couldn't found in the vehicle. Torvex_VehicleUpgrade_Engine needs it to upgrade the engine level") {}

float* Torvex_VehicleUpgrade_Engine::Figure(Torvex_CarController& car) {
    return car.Engine() ? &car.Engine()->maximumTorqueAsNM : nullptr;
}

Torvex_VehicleUpgrade_Handling::Torvex_VehicleUpgrade_Handling()
    : Torvex_UpgradeLevel(
          1.2f,
          "Stability component couldn't found in the vehicle. Torvex_VehicleUpgrade_Handling needs it to upgrade handling.") {}

float* Torvex_VehicleUpgrade_Handling::Figure(Torvex_CarController& car) {
    return car.Stability() ? &car.Stability()->tractionHelperStrength : nullptr;
}

Torvex_VehicleUpgrade_Brake::Torvex_VehicleUpgrade_Brake()
    : Torvex_UpgradeLevel(
          1.2f, "Axles couldn't found in your vehicle. Torvex_VehicleUpgrade_Brake needs it to upgrade the brake level.") {}

float* Torvex_VehicleUpgrade_Brake::Figure(Torvex_CarController& car) {
    if (!car.AxleManager() || car.AxleManager()->Axles().empty()) return nullptr;
    // One axle stands for the car when the base is read: the front one, or the first in the list
    // if there is none.
    const Ref<Torvex_Axle> axle = car.FrontAxle() ? car.FrontAxle() : car.AxleManager()->Axles()[0];
    return axle ? &axle->maxBrakeTorque : nullptr;
}

void Torvex_VehicleUpgrade_Brake::Write(Torvex_CarController& car, float value) {
    for (const Ref<Torvex_Axle>& axle : car.AxleManager()->Axles())
        if (axle) axle->maxBrakeTorque = value;
}

Torvex_VehicleUpgrade_Speed::Torvex_VehicleUpgrade_Speed()
    : Torvex_UpgradeLevel(
          1.1f, "Engine couldn't found in the vehicle. Torvex_VehicleUpgrade_Speed needs it to upgrade the speed level") {}

float* Torvex_VehicleUpgrade_Speed::Figure(Torvex_CarController& car) {
    return car.Engine() ? &car.Engine()->maximumSpeed : nullptr;
}

void Torvex_VehicleUpgrade_Speed::Write(Torvex_CarController& car, float value) {
    car.Engine()->maximumSpeed = value;
    // Called once the new maximum is in place, so that the engine updates with it and not with the
    // old one.
    car.Engine()->UpdateMaximumSpeed();
}

// --- the manager ---

Torvex_UpgradeLevel& Torvex_VehicleUpgrade_UpgradeManager::Of(UpgradeClass kind) {
    switch (kind) {
        case UpgradeClass::Engine: return Engine();
        case UpgradeClass::Handling: return Handling();
        case UpgradeClass::Brake: return Brake();
        default: return Speed();
    }
}

void Torvex_VehicleUpgrade_UpgradeManager::Initialize() {
    const Torvex_CustomizationLoadout chosen = Chosen();
    // The level has to be set first, because Initialize writes the value of the current level to
    // the car.
    const auto begin = [](Torvex_UpgradeLevel& figure, int level) {
        figure.SetLevel(level);
        figure.Initialize();
    };
    begin(Engine(), chosen.engineLevel);
    begin(Brake(), chosen.brakeLevel);
    begin(Handling(), chosen.handlingLevel);
    begin(Speed(), chosen.speedLevel);
}

void Torvex_VehicleUpgrade_UpgradeManager::Upgrade(UpgradeClass kind) {
    const int level = Of(kind).Level();
    // At the highest level nothing changes, so nothing is kept either.
    if (level >= Torvex_UpgradeLevel::kHighest) return;
    UpgradeWithoutSave(kind, level + 1);
    Keep();
}

// The level is the one to reach, not a number of steps. A lower one works too, as the value is
// computed from the base and not from the current figure.
void Torvex_VehicleUpgrade_UpgradeManager::UpgradeWithoutSave(UpgradeClass kind, int level) {
    if (level > Torvex_UpgradeLevel::kHighest) return;
    Of(kind).SetLevel(level);
    Of(kind).UpdateStats();
}

void Torvex_VehicleUpgrade_UpgradeManager::Restore() {
    for (const UpgradeClass kind : EnumValues<UpgradeClass>()) Of(kind).Restore();
}

// Reads through LevelOf, which makes no missing children, unlike Engine() and the others; a
// missing one counts as level 0.
void Torvex_VehicleUpgrade_UpgradeManager::WriteTo(Torvex_CustomizationLoadout& loadout) const {
    loadout.engineLevel = EngineLevel();
    loadout.handlingLevel = HandlingLevel();
    loadout.brakeLevel = BrakeLevel();
    loadout.speedLevel = SpeedLevel();
}
