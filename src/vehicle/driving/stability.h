#pragma once

#include "vehicle/core/component.h"

class RigidBody;
class Torvex_Axle;
class Torvex_WheelCollider;

enum class ESPMode { Normal, Sport };  // Sport only brakes; it never takes torque away

// The car's driving aids. They never change what the driver asks for: they brake single wheels, take away torque or grip, and
// push the body. Which of them are on comes from the handling preset. Angles are degrees unless it says radians.
class Torvex_Stability : public Torvex_Component {
public:
    bool ABS = true;                  // brakes let go of wheels that lock
    bool ESP = true;                  // brakes single wheels when the car turns faster or slower than it is steered
    bool TCS = true;                  // takes torque from wheels that spin
    float engageABSThreshold = 0.5f;  // forward slip times brake, 0.01 to 0.5

    float espDeadband = 6;  // degrees per second, 0.5 to 10; counts twice
    ESPMode espMode = ESPMode::Sport;
    float preserveSpeedFactor = 1;           // share of its braking that is given back as a push forward
    float espDeactivationDeadband = 2.5f;    // degrees per second, 0.1 to 5; counts twice
    float espMinInterventionTime = 0.055f;   // seconds
    float espMinNoticeableBrakeTorque = 75;  // N·m from which the indicator is lit
    float espUIMinHoldTime = 0.1f;           // seconds that it stays lit
    float understeerGradient = 0.01f;        // rad·s²/m, of the car that the driver expects
    float estimatedMu = 0.85f;               // grip of the road that he expects
    float espPGain = 4;                      // per kg of the car
    float espDGain = 0.3f;
    float yawRateTimeConstant = 0.25f;  // seconds until the car is expected to follow
    float espModeCommitTime = 0.2f;     // seconds that oversteer stays oversteer
    float sideslipMaxAngle = 10;        // from which it acts in any case
    float sideslipMaxRate = 15;         // per second, likewise
    float engageTCSThreshold = 0.35f;   // forward slip, 0.01 to 0.5
    float ABSIntensity = 1;
    float ESPIntensity = 0.5f;
    float TCSIntensity = 0.25f;

    // What is at work now.
    bool ABSEngaged = false;
    bool ESPEngaged = false;
    bool ESPIndicatorEngaged = false;
    bool TCSEngaged = false;

    // For displays; positive: clockwise from above.
    float debugYawActualDegS = 0;
    float debugYawRefDegS = 0;
    float debugYawErrorDegS = 0;
    float debugSideslipAngleDeg = 0;
    float debugSideslipRateDegS = 0;
    int debugActiveWheelIndex = -1;  // braked by the ESP: front left 0, front right 1, rear left 2, rear right 3
    bool debugIsOversteer = false;

    bool steeringHelper = true;        // pushes against sliding sideways
    bool tractionHelper = true;        // less grip in front while the driver catches a slide
    bool angularDragHelper = false;    // damps turning at speed
    bool driftAngleLimiter = false;    // damps turning beyond maxDriftAngle
    float espBrakeSmoothing = 2;       // 1 to 20
    float groundedFactor = 0;          // rises to 1 within 2 s on the ground
    float currentStabilityFactor = 1;  // 0 with the handbrake pulled

    float maxDriftAngle = 30;  // between where the car goes and where it points
    float driftAngleCorrectionFactor = 2;
    float steerHelperStrength = 0.025f;
    float tractionHelperStrength = 0.05f;
    float angularDragHelperStrength = 0.075f;
    float minSpeedHelperStrength = 0.2f, maxSpeedHelperStrength = 1;  // factors at a standstill and at fullHelperSpeed
    float fullHelperSpeed = 80;                                       // km/h
    float minSteerAngleForAssist = 1;
    float steerAssistMinSpeed = 10, steerAssistMaxSpeed = 60;  // km/h
    float highSpeedThreshold = 60;                             // km/h from which it weakens when wheels are in the air
    float highSpeedSafetyRange = 80;                           // km/h over which it does so
    float driftForceSmoothing = 8;
    float steerHelperForceSmoothing = 15;
    float previousGroundedScaling = 1;
    int previousGroundedWheelCount = 4;

    // Drift mode.
    float driftIntensity = 0;
    float smoothedDriftIntensity = 0;
    float driftYawTorqueMultiplier = 0.7f;     // rad/s² per unit of yaw input
    float driftForwardForceMultiplier = 1500;  // N per unit of side slip of the rear wheels
    float driftSidewaysForceMultiplier = 1750;
    float driftMinSpeed = 20, driftFullForceSpeed = 80;  // km/h
    float driftThrottleYawFactor = 0.55f;
    float driftRearSidewaysStiffnessMin = 0.5f;  // grip at full drift
    float driftRearForwardStiffnessMin = 0.9f;
    float driftFrontSidewaysStiffnessMin = 0.7f;
    float driftFrictionResponseSpeed = 12, driftFrictionRecoverySpeed = 10;
    float driftMaxAngularVelocity = 65;  // degrees per second; 0: no limit
    float driftCounterSteerRecoveryBoost = 2;
    float driftMomentumMaintenanceForce = 800;  // N

    void Reload() override;
    void FixedUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    void RunTCS(Torvex_CarController& car);
    void RunABS(Torvex_CarController& car);

    // The ESP compares how fast the car turns with how fast one that followed its steering would.
    struct Yaw {
        float rate = 0;       // rad/s, positive to the right
        float error = 0;      // rad/s, what it turns too much to the right
        float threshold = 0;  // degrees per second from which that matters
        bool forced = false;  // it slides so far that nothing else counts
        bool caught = false;  // the driver steers against it
        float ErrorDegrees() const { return std::abs(error) * kToDegrees; }
    };
    struct AxleBrakes {
        float left = 0, right = 0;  // N·m, smoothed
        float trackWidth = 0, wheelRadius = 0;
        float Highest() const { return std::max(left, right); }
        void Approach(float toLeft, float toRight, float share);
    };
    void RunESP(Torvex_CarController& car);
    void CacheGeometry();
    void MeasureSideslip(const RigidBody& body);
    void FollowReference(Torvex_CarController& car, float speed);
    bool Engages(Yaw& yaw);
    bool IsOversteer(const Yaw& yaw);
    void CutTraction(Torvex_CarController& car, const Yaw& yaw);
    void BrakeOneWheel(Torvex_CarController& car, const Yaw& yaw);
    void ShowIndicator();
    void PreserveSpeed(Torvex_CarController& car);
    void FadeBrakes();
    void ForgetYaw();

    struct Footing {
        int wheels = 0;  // that the car has
        float load = 0;  // N, on those that touch the ground
    };
    Footing FindFooting(Torvex_CarController& car);
    float HelperStrength(int wheels, float speed, float fullSpeed);
    void SteeringHelper(Torvex_CarController& car);
    void TractionHelper(Torvex_CarController& car);
    void AngularDragHelper(Torvex_CarController& car);
    void LimitDriftAngle(Torvex_CarController& car);
    float SteeringLock(const Torvex_CarController& car, float steerAngle) const;

    void Drift(Torvex_CarController& car);
    void DriftFriction(Torvex_CarController& car);
    void ResetDriftFriction(Torvex_CarController& car);

    Ref<Torvex_Axle> frontAxle, rearAxle;  // in this step

    AxleBrakes frontBrakes, rearBrakes;
    float espWheelbase = 0;  // m
    bool espGeometryCached = false;
    bool espEngaged = false;  // from one step to the next
    float espEngagementTimer = 0, espUIHoldTimer = 0, espModeCommitTimer = 0;
    float previousYawError = 0, yawReference = 0;  // rad/s
    float sideslipAngle = 0, sideslipRate = 0;     // rad, rad/s
    bool wasOversteer = false;

    struct Contact {
        Ref<Torvex_WheelCollider> wheel;
        Vector3 point;
        float force = 0;  // N
    };
    std::vector<Contact> contacts;  // in this step
    struct WheelForces {
        Vector3 lateral, steer;  // N, smoothed
    };
    std::unordered_map<Ref<Torvex_WheelCollider>, WheelForces> wheelForces;
    float wheelForceFactor = 0;  // load on the wheels over the car's weight, smoothed
    float smoothedTractionStiffness = 1;
    float smoothedDriftTorque = 0;  // rad/s²
    Vector3 smoothedDriftForwardForce, smoothedDriftSidewaysForce;
};
