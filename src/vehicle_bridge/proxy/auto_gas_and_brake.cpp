/*
 * Overwrites the player's throttle while auto gas is on, and then checks whether the gear suits
 * the speed. ApplyAutoGas is the one entry for both; it runs from Update and also from the proxy's
 * physics steps, so it must stay harmless when repeated.
 */
#include "vehicle_bridge/proxy/auto_gas_and_brake.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/driving/input.h"

DESCRIBE(PlayerVehicleAutoGasAndBrake) { FIELD(isAutoGas); }

void PlayerVehicleAutoGasAndBrake::Init(const Ref<CarComponentController>& controller, bool) {
    // Leaves isAutoGas as it is; the other Init sets it.
    carController = controller->Get<Torvex_CarController>();
}

void PlayerVehicleAutoGasAndBrake::Init(const Ref<Torvex_CarController>& car, bool autoGas) {
    carController = car;
    isAutoGas = autoGas;
}

void PlayerVehicleAutoGasAndBrake::ApplyAutoGas() {
    if (!carController || !carController->Inputs()) return;
    if (isAutoGas && !carController->externalControl) HoldThrottle();
    RecoverStuckGear();
}

void PlayerVehicleAutoGasAndBrake::HoldThrottle() {
    Torvex_Input& input = *carController->Inputs();
    // The pedal is read from the raw inputs, since the processed brake is written below while
    // reversing. Without raw inputs the player counts as not braking.
    const bool braking = input.inputs && input.inputs->brakeInput > 0;
    if (input.inputs) input.inputs->throttleInput = braking ? 0 : GasInput;
    if (!carController->reversingNow) {
        input.throttleInput = braking ? 0 : GasInput;
    } else if (!braking) {  // backwards the brake pedal drives; once it is let go the car stops, and sets off forwards
        input.throttleInput = 0;
        input.brakeInput = 1;
    }
}

void PlayerVehicleAutoGasAndBrake::RecoverStuckGear() {
    if (!carController->Gearbox()) return;
    Torvex_Gearbox& gearbox = *carController->Gearbox();
    // A shift that is under way or forced must not be disturbed. Gears count from 0, so in gear 0
    // there is no lower one to compare with.
    const bool busy = gearbox.overrideGear || gearbox.shiftingNow || gearbox.forceToNGear || gearbox.lastTimeShifted > 0;
    if (busy || gearbox.currentGearState.gearState != GearState::InForwardGear || gearbox.currentGear < 1) return;

    const List<float>& reached = gearbox.TargetSpeeds();
    const float speed = carController->speed;
    // The margin keeps this from fighting the gearbox around its own shift point. With gear 3, a
    // speed of 120 for gear 2 and a shiftThreshold of 0.8, it acts below 120 * 0.8 * 0.85 = 81.6.
    if (speed >= reached[gearbox.currentGear - 1] * gearbox.shiftThreshold * RecoverHysteresis) return;
    // Takes the lowest gear whose target speed is still above the current one. For targets 40, 80,
    // 120, 160 and a speed of 60 that is index 1, so gear 3 drops straight to 1.
    const auto fitting = std::ranges::find_if(reached, [speed](float top) { return speed < top; });
    const int gear = fitting == reached.end() ? 0 : static_cast<int>(fitting - reached.begin());
    if (gear < gearbox.currentGear) gearbox.ShiftToGear(gear);
}
