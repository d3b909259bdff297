#pragma once

#include "vehicle/core/component.h"
#include "vehicle/core/torque.h"

// Between engine and gearbox. Its input is a pedal: 1 fully pressed, no torque passes; 0 fully engaged.
class Torvex_Clutch : public Torvex_Component {
public:
    bool overrideClutch = false;
    float clutchInput = 1;
    float clutchInputRaw = 1;
    float clutchInertia = 0.35f;  // how slowly the automatic pedal moves; 1: not at all
    bool automaticClutch = true;
    bool forceToPressClutch = false;
    bool pressClutchWhileShiftingGears = true;
    bool pressClutchWhileHandbraking = true;
    float engageRPM = 1200;  // below it the automatic pedal keeps the engine from stalling
    float receivedTorqueAsNM = 0;
    float producedTorqueAsNM = 0;
    Torvex_Event_Output outputEvent;
    Torvex_Output output;

    void ReceiveOutput(const Torvex_Output& message) { receivedTorqueAsNM = message.NM; }
    void OverrideInput(float value);
    void DisableOverride() { overrideClutch = false; }
    void Reload() override;

    void FixedUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    void Input(Torvex_CarController& car);
    void Output();
};
