#pragma once

#include "engine/math/curve.h"
#include "vehicle/core/component.h"
#include "vehicle/core/drivetrain_types.h"
#include "vehicle/driving/inputs.h"

class Torvex_Lights;
class Torvex_Stability;

// Turns what the driver does into what the car controller reads: with dead zones, and with the aids that a car gives its
// driver. The player's record comes from the input manager; any other driver hands in a record of its own.
class Torvex_Input : public Torvex_Component {
public:
    bool overridePlayerInputs = false;    // an outside record is in use
    bool overrideExternalInputs = false;  // no aids but cruise control and hill start
    bool drivingKeysOnly = false;         // and those for the lights: none for engine, gears, clutch, aids or replays
    Ref<Torvex_Inputs> inputs = New<Torvex_Inputs>();

    // What the car gets, once per frame.
    float throttleInput = 0;
    float steerInput = 0;
    float brakeInput = 0;
    float handbrakeInput = 0;
    float clutchInput = 0;
    float nosInput = 0;

    Curve steeringCurve = DefaultSteeringCurve();  // factor on the steering, by km/h; without keys: none
    bool steeringLimiter = true;                   // less steering while the steered wheels slide
    bool counterSteering = true;                   // steers into a slide
    float counterSteerFactor = 0.5f;               // 0 to 1
    bool autoReverse = true;                       // braking at a standstill engages reverse, with an automatic gearbox
    bool inverseThrottleBrakeOnReverse = true;
    bool cutThrottleWhenShifting = true;

    bool hillStartAssist = false;       // holds the brakes on a slope
    float hillStartMinSlope = 2;        // degrees, 0.5 to 20
    float hillStartSpeedThreshold = 1;  // km/h
    float hillStartReleaseThrottle = 0.25f;
    bool hillHoldActive = false;

    bool cruiseControl = false;
    float cruiseTargetSpeed = 80;      // km/h
    float cruiseThrottleGain = 0.25f;  // throttle for each km/h that is missing

    // While the car may not be controlled.
    bool applyBrakeOnDisable = false;
    bool applyHandBrakeOnDisable = true;

    float steeringDeadzone = 0.05f;  // 0 to 0.2, as all of them
    float throttleDeadzone = 0.05f;
    float brakeDeadzone = 0.05f;
    float handbrakeDeadzone = 0.05f;
    float nosDeadzone = 0.05f;
    float clutchDeadzone = 0.05f;

    static Curve DefaultSteeringCurve();

    // From the next frame on this record drives; it may be written to without calling again.
    void OverrideInputs(const Ref<Torvex_Inputs>& record);
    void DisableOverrideInputs() { overridePlayerInputs = false; }
    void ResetInputs();
    void SetCruiseControl(bool on) { cruiseControl = on; }
    void SetCruiseControl(bool on, float targetSpeed);

    void OnEnable() override;
    void Update();
    void OnDisable() override;

    void Reload() override { ResetInputs(); }

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    void VehicleAids(Torvex_CarController& car);
    void AutoReverse(Torvex_CarController& car);
    void CounterSteer(Torvex_CarController& car);
    void LimitSteering(Torvex_CarController& car);
    void CruiseControl(const Torvex_CarController& car);
    void HillStart(Torvex_CarController& car);

    // The player's keys.
    void Listen(bool on);
    Torvex_CarController* PlayersCar();  // none while somebody else drives it
    void Inform(const std::string& text);
    void Flip(bool Torvex_Stability::*aid, std::string_view name);
    void Flip(bool Torvex_Lights::*lights, std::string_view name);
    void FlipIndicators(bool Torvex_Lights::*side, std::string_view name);
    void OnStartEngine();
    void OnStopEngine();
    void OnSteeringHelper();
    void OnTractionHelper();
    void OnAngularDragHelper();
    void OnABS();
    void OnESP();
    void OnTCS();
    void OnGearShiftedUp();
    void OnGearShiftedDown();
    void OnGearShiftedTo(int gear);
    void OnGearShiftedToN();
    void OnGearToggle(TransmissionType type);
    void OnAutomaticGear(SemiAutomaticDNRPGear selector);
    void OnPressedLowBeamLights();
    void OnPressedHighBeamLights();
    void OnPressedLeftIndicatorLights();
    void OnPressedRightIndicatorLights();
    void OnPressedIndicatorLights();
    void OnTrailerDetach();
    void OnRecord();
    void OnReplay();

    bool oldCanControl = false;
    bool oldExternalControl = false;
};
