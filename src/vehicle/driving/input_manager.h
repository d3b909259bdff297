#pragma once

#include "vehicle/core/drivetrain_types.h"
#include "vehicle/core/singleton.h"
#include "vehicle/driving/inputs.h"

class InputActionAsset;
class InputActionMap;

// What the player does: one shared record, filled every frame, and an event for each key that does something once.
class Torvex_InputManager : public Torvex_Singleton<Torvex_InputManager> {
public:
    const Ref<Torvex_Inputs>& GetInputs() const { return inputs; }
    // This record holds in place of the devices, until DisableOverrideInputs.
    void OverrideInputs(const Ref<Torvex_Inputs>& record);
    void DisableOverrideInputs() { overrideInputs = false; }
    static bool IsTypingInInputField();

    static inline Event<> OnGearShiftedUp, OnGearShiftedDown;
    static inline Event<int> OnGearShiftedTo;  // from 0; -1: reverse
    static inline Event<> OnGearShiftedToN;
    static inline Event<TransmissionType> OnGearToggle;
    static inline Event<SemiAutomaticDNRPGear> OnAutomaticGear;
    static inline Event<> OnChangedCamera;
    static inline Event<bool> OnLookBackCamera, OnHoldOrbitCamera;
    static inline Event<> OnPressedLowBeamLights, OnPressedHighBeamLights;
    static inline Event<> OnPressedLeftIndicatorLights, OnPressedRightIndicatorLights, OnPressedIndicatorLights;
    static inline Event<> OnStartEngine, OnStopEngine;
    static inline Event<> OnSteeringHelper, OnTractionHelper, OnAngularDragHelper, OnABS, OnESP, OnTCS;
    static inline Event<> OnRecord, OnReplay, OnTrailerDetach, OnOptions, OnFeatureLab;

private:
    Ref<Torvex_Inputs> inputs = New<Torvex_Inputs>();
    bool overrideInputs = false;
};
