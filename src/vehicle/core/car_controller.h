#pragma once

#include "vehicle/core/main_component.h"
#include "vehicle/core/wheel_substeps.h"

class Torvex_BehaviorType;
class Torvex_TrailerController;

// The simulated car: it stands on the root of the car's objects, next to the rigid body. The parts below do the work. This
// one takes the driver's input, applies the handling preset, and holds the state of the drivetrain for everybody to read.
// What it copies from the drivetrain is that of the step before; the driver's input is that of the present one.
class Torvex_CarController : public Torvex_MainComponent {
public:
    bool canControl = true;                               // the driver's input is taken; otherwise the car stands still
    bool externalControl = false;                         // somebody else than the player drives: his keys don't reach the car
    bool neverAutoRegister = false;                       // it doesn't become the player's vehicle by appearing
    static inline bool pendingNeverAutoRegister = false;  // the same for the next car that is switched on

    float impactMinImpulse = 1;    // N·s from which a collision is an impact
    float impactCooldown = 0.5f;   // seconds between two impacts
    float _lastImpactTime = -999;  // game time

    // The handling preset (Torvex_BehaviorType).
    bool ineffectiveBehavior = false;  // none is ever applied
    bool useCustomBehavior = false;    // the one of customBehaviorIndex in place of the one selected for all
    int customBehaviorIndex = -1;
    bool overrideWheelSubstepProfile = false;  // wheelSubstepProfile in place of the preset's
    Torvex_WheelSubstepProfile wheelSubstepProfile = Torvex_WheelSubstepProfile::Realistic;

    // The drivetrain.
    float engineRPM = 0;
    float minEngineRPM = 800;   // idle
    float maxEngineRPM = 8000;  // redline
    int currentGear = 0;
    float currentGearRatio = 1;                // negative in reverse
    float lastGearRatio = 1;                   // of the highest gear
    float differentialRatio = 1;               // average final drive
    float speed = 0;                           // km/h along the car's forward axis, negative backwards
    float wheelRPM2Speed = 0;                  // km/h, surface of the driven wheels
    float maximumSpeed = 0;                    // km/h at maxEngineRPM in the highest gear
    float tractionWheelRPM2EngineRPM = 0;      // engine speed that the driven wheels would give
    float targetWheelSpeedForCurrentGear = 0;  // km/h at the present engine speed in this gear
    float producedEngineTorque = 0;            // N·m
    float producedGearboxTorque = 0;
    float producedDifferentialTorque = 0;  // average of the active ones
    int direction = 1;                     // -1 in reverse gear, otherwise 1
    bool engineStarting = false;
    bool engineRunning = false;
    bool shiftingNow = false;
    bool NGearNow = false;  // in neutral
    bool reversingNow = false;
    float steerAngle = 0;  // degrees, of the front axle

    // What the vehicle does, 0 to 1; steering -1 to 1.
    float fuelInput_V = 0;
    float throttleInput_V = 0;
    float brakeInput_V = 0;
    float steerInput_V = 0;
    float handbrakeInput_V = 0;
    float clutchInput_V = 0;  // 1: pressed, the engine is free
    float gearInput_V = 1;    // 0 while shifting and in neutral
    float nosInput_V = 0;

    // What the driver wants.
    float throttleInput_P = 0;
    float brakeInput_P = 0;
    float steerInput_P = 0;
    float handbrakeInput_P = 0;
    float clutchInput_P = 0;
    float nosInput_P = 0;

    bool lowBeamLights = false;
    bool highBeamLights = false;
    bool indicatorsLeftLights = false;
    bool indicatorsRightLights = false;
    bool indicatorsAllLights = false;

    float absoluteSpeed() const { return std::abs(speed); }
    float physicalSpeed() const { return speed; }
    bool IsGrounded();                                 // at least one axle is
    Ref<Torvex_TrailerController> ConnectedTrailer();  // or none

    void SetCanControl(bool on) { canControl = on; }
    bool IsControllableByPlayer() const { return canControl && !externalControl; }
    void StartEngine() { SetEngine(true); }  // at once
    void KillEngine() { SetEngine(false); }
    void SetEngine(bool running);
    static void SetPendingNeverAutoRegister(bool on) { pendingNeverAutoRegister = on; }
    static void ResetPendingNeverAutoRegister() { pendingNeverAutoRegister = false; }

    Ref<Torvex_BehaviorType> GetVehicleBehaviorType();  // the preset that holds for this car, or none
    void CheckBehavior();                               // applies it after the next physics step
    void ApplyBehaviorValues(const Torvex_BehaviorType& preset);  // of any preset, at once
    static WheelSubsteps GetWheelSubstepValues(Torvex_WheelSubstepProfile profile);
    void ConfigureWheelSubsteps();
    void ReapplyWheelSubsteps();  // after the next physics step
    void ResetVehicle();

    // Averages over the wheels that are attached; 0 when there are none. Driven wheels are those of the axles that active
    // differentials drive.
    float GetFinalDriveRatio();
    float GetFinalDriveRatio(const Ref<Torvex_Axle>& axle);
    float GetAverageWheelSlip(const List<Ref<Torvex_Axle>>& axles);    // forward; small ones count as 0
    float GetAverageWheelRadius(const List<Ref<Torvex_Axle>>& axles);  // m
    float GetAverageWheelRadius(const Ref<Torvex_Axle>& axle);
    float GetAverageWheelRPM(const List<Ref<Torvex_Axle>>& axles);   // without sign
    float GetAverageDrivenWheelEngineRPM(float gearRatioMagnitude);  // engine speed that belongs to the wheels'
    float GetAverageDrivenWheelSpeed();                              // km/h
    float GetAverageDrivenWheelTargetSpeed(float targetEngineRPM, float gearRatioMagnitude);  // km/h
    float GetAverageDrivenWheelRPMSigned();

    void OnWheelDeflated();
    void OnWheelInflated();

    void Awake();
    void OnEnable();
    void Start();
    void FixedUpdate();
    void OnDisable();
    void OnCollisionEnter(const Collision& collision);
    void OnCollisionStay(const Collision& collision);
    void OnCollisionExit(const Collision& collision);

private:
    void PlayerInputs();
    void VehicleInputs();
    void Drivetrain();
    void CheckTorqueChainWiring();
    template <class Value>
    float MeanOfDriven(Value value);
    Routine ApplyBehavior();
    Routine ConfigureWheelSubstepsLater();
};
