/*
 * Passes the engine's torque on, reduced by how far the pedal is pressed. ReceiveOutput stores the
 * torque; each physics step first settles the pedal, unless it is overridden, and then sends the
 * remainder through outputEvent.
 */
#include "vehicle/drivetrain/clutch.h"

#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"

DESCRIBE(Torvex_Clutch) {
    Order(-6);
    FIELD(clutchInertia);
    FIELD(automaticClutch);
    FIELD(forceToPressClutch);
    FIELD(pressClutchWhileShiftingGears);
    FIELD(pressClutchWhileHandbraking);
    FIELD(engageRPM);
    FIELD(outputEvent);
    Operation("ReceiveOutput", &Torvex_Clutch::ReceiveOutput);
}

bool Torvex_Clutch::JoinCar(Torvex_CarController& car) {
    car.Clutch() = this;
    return true;
}

void Torvex_Clutch::Reload() {
    receivedTorqueAsNM = producedTorqueAsNM = 0;
    clutchInput = clutchInputRaw = 1;
}

// Holds until DisableOverride. The raw value is set too, so the automatic pedal later moves on
// from here without a jump.
void Torvex_Clutch::OverrideInput(float value) {
    clutchInput = clutchInputRaw = value;
    overrideClutch = true;
}

void Torvex_Clutch::FixedUpdate() {
    if (!overrideClutch && CarController()) Input(*CarController());
    Output();
}

void Torvex_Clutch::Input(Torvex_CarController& car) {
    if (automaticClutch) {
        const float throttle = car.throttleInput_P;
        // Pressed at rest without throttle, engaged from a little throttle or from 15 km/h on.
        float target = (1 - Clamp01(10 * throttle)) * (1 - InverseLerp(5, 15, car.absoluteSpeed()));
        // Above 0.1 throttle the line before gives 0, so this alone holds the pedal: at 1150 rpm
        // with engageRPM 1200 by 0.125, from 1100 down by 0.25.
        if (throttle > 0.1f && car.engineRPM < engageRPM) target += 0.25f * Clamp01((engageRPM - car.engineRPM) / 100);
        const bool handbraking = std::max(car.handbrakeInput_P, car.handbrakeInput_V) >= 0.75f;
        if ((pressClutchWhileShiftingGears && car.shiftingNow) || (pressClutchWhileHandbraking && handbraking)) {
            // At once, not gradually; afterwards the pedal is released from 1.
            clutchInput = clutchInputRaw = 1;
        } else {
            // With inertia 0.35 it moves 1.3 per second, about 0.77 s for the whole way.
            clutchInputRaw = MoveTowards(clutchInputRaw, Clamp01(target), 2 * (1 - clutchInertia) * Time::Delta());
            clutchInput = clutchInputRaw > 0.98f ? 1 : clutchInputRaw < 0.02f ? 0 : clutchInputRaw;
        }
    }
    if (forceToPressClutch) clutchInput = clutchInputRaw = 1;
    clutchInput = Clamp01(clutchInput);
}

void Torvex_Clutch::Output() {
    // 300 N·m at a pedal of 0.25 leave 225.
    producedTorqueAsNM = receivedTorqueAsNM * (1 - clutchInput);
    output.NM = producedTorqueAsNM;
    outputEvent(output);
}
