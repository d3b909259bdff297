#pragma once

#include "engine/math/curve.h"
#include "vehicle/core/component.h"
#include "vehicle/core/torque.h"

// A car's engine: from the throttle to a speed of its own and a torque, which goes to the clutch. The driven wheels pull at
// its speed, and it brakes them when the driver lifts. Engine speeds are revolutions per minute.
class Torvex_Engine : public Torvex_Component {
public:
    bool overrideEngineRPM = false;  // engineRPM stays where OverrideRPM put it
    bool engineRunning = true;
    bool engineStarting = false;

    float engineRPM = 0;
    float minEngineRPM = 750;  // idle
    float maxEngineRPM = 7000;
    float damageTorqueMultiplier = 1;  // 0 to 1
    float engineAccelerationRate = 0.75f;
    bool enableDynamicAcceleration = false;  // the rate follows the load
    float baseEngineAccelerationRate = 0.75f;
    float engineCouplingToWheelsRate = 1.5f;  // how strongly the wheels pull
    float engineDecelerationRate = 0.35f;
    float wantedEngineRPMRaw = 0;  // engineRPM follows it smoothly
    float engineVelocity = 0;

    Curve NMCurve = Curve({{800, 0.38f}, {2560, 0.82f}, {4000, 1}, {5800, 0.82f}, {8000, 0.5f}});  // share of the torque
    bool autoCreateNMCurve = true;                                                                 // from idle, peak and redline
    float maximumTorqueAsNM = 200;
    float peakRPM = 4000;

    bool engineRevLimiter = true;
    bool cutFuel = false;
    float revLimiterCutFrequency = 15;  // per second
    float revLimiterTimer = 0;

    bool launchControlEnabled = false;
    float launchControlRPM = 4500;
    float launchControlMaxSpeed = 5;  // km/h
    float launchControlMinThrottle = 0.75f;
    bool launchControlActive = false;
    float launchControlTimer = 0;

    bool turboCharged = false;
    float turboChargePsi = 0;
    float turboChargePsi_Old = 0;
    float maxTurboChargePsi = 12;
    float turboChargerCoEfficient = 1.25f;  // factor on the torque at full boost
    bool turboBlowOut = false;              // the valve opened in this step
    float turboBlowOffMinPsi = 5;
    float throttleLiftThreshold = 0.1f;
    float lastFuelInput = 0;

    float multiplier = 1;  // on the torque of the next step only
    float engineFriction = 0.2f;
    float engineInertia = 0.2f;
    float sensitiveEngineInertia = 1;
    float engineLoad = 0;  // 0 to 1
    float producedTorqueAsNM = 0;
    float fuelInput = 0;  // 0 to 1
    float idleInput = 0;

    bool simulateEngineTemperature = false;
    float engineTemperature = 85;  // °C, as the next two
    float optimalTemperature = 85;
    float ambientTemperature = 20;
    bool enableVVT = false;
    Vector2 vvtOptimalRange = {3000, 6000};
    float vvtTorqueMultiplier = 1.1f;
    bool enableKnockDetection = false;
    float knockFactor = 0;

    bool engineBraking = true;
    float engineBrakingCoefficient = 0.15f;   // share of the torque
    float engineBrakingMinRPMFactor = 0.15f;  // share of the redline below which there is none
    float engineBrakingThrottleCutoff = 0.05f;
    float overRevEngineBrakingMultiplier = 2.5f;

    bool autoCalculateDifferentialRatio = true;  // the final drive follows maximumSpeed
    float maximumSpeed = 240;                    // km/h
    float maximumSpeed_Old = 240;

    Torvex_Event_Output outputEvent;
    Torvex_Output output;

    void StartEngine();  // runs after a second
    void StopEngine() { engineRunning = false; }
    void OverrideRPM(float targetRPM);
    void DisableOverride() { overrideEngineRPM = false; }
    void SetTorqueMultiplier(float targetMultiplier) { multiplier = targetMultiplier; }
    void Multiply(float targetMultiplier) { multiplier *= targetMultiplier; }
    float GetEffectiveClutchInput();  // 1: the engine turns free
    void CheckAndCreateNMCurve();
    void UpdateMaximumSpeed();    // the final drive from the top speed
    void RetrieveMaximumSpeed();  // and the other way round
    void Reload() override;

    void Awake() override;
    void Start();
    void Update();
    void FixedUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    struct Gearing;
    std::optional<Gearing> FindGearing();
    float Across(float rpm) const { return InverseLerp(minEngineRPM, maxEngineRPM, rpm); }
    static float GearRatio(Torvex_CarController& car);       // 0 while no gear is engaged
    static float WheelEngineRPM(Torvex_CarController& car);  // that the driven wheels ask for

    void Inputs(Torvex_CarController& car);
    void RevLimiter(Torvex_CarController& car);
    void LaunchControl(Torvex_CarController& car);
    bool CutInCycles(float& timer);
    void RPM(Torvex_CarController& car);
    float Friction() const;
    void CheckEngineRPMForWheelFeedback(Torvex_CarController& car, float clutch);
    void TurboCharger();
    void EngineTemperature();
    void GenerateKW(Torvex_CarController& car);
    float GetNegativeFeedbackTorqueScale(Torvex_CarController& car);
    void NegativeFeedback(Torvex_CarController& car);
    void Output();
    Routine StartEngineDelayed();

    bool _maxSpeedLoggedOnce = false;
};
