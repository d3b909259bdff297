#pragma once

#include "cars/performance/steering_tuning.h"
#include "cars/spawning/car_component_controller.h"

class RigidBody;
class Torvex_Axle;
class Torvex_CarController;

// The arcade steering on top of the simulation. Besides the wheels it turns the body itself, eagerly at first, and keeps it from
// sliding. After a knock it lets the car slide for a moment and holds it upright; from a wall it helps the player off.
class Torvex_DynamicAxleSteerAngle : public Component, public ICarComponent, public ICarComponentCollisionProxy {
public:
    Ref<Torvex_CarController> carController;  // found above it, as the body
    Ref<RigidBody> rb;
    List<Ref<Torvex_Axle>> steerAxles;  // none listed: all that steer

    Ref<CarSteeringTuning> tuning = BareTuning();  // a racing car gets that of the physics settings
    float agilityMultiplier = 1;                   // on the yaw power
    float maxLateralDamping = 25;                  // m/s²; 0: no limit
    float assistedGrip = 3.5f;                     // g that the car holds with this help: its ESP must not brake it for less

    float contactImpactMinSpeed = 2;       // m/s from which a contact is a knock
    float contactDampingOffTime = 0.5f;    // s of free sliding after it
    float contactDampingRampTime = 0.25f;  // s over which the damping returns
    bool contactAntiRollEnabled = false;
    float contactAntiRollTime = 1;  // s
    float antiRollStartDeg = 8;     // tilt from which it is righted; 0: never
    float antiRollTorque = 40;      // rad/s²
    float antiRollDamping = 8;      // per second

    float wallReleaseAcceleration = 6;         // m/s²
    float wallReleaseReferenceSpeedKmh = 120;  // above it the push grows with the square of the speed
    float wallReleaseMaxAcceleration = 25;
    float wallReleaseInputThreshold = 0.1f;
    float wallContactHoldTime = 0.1f;  // s for which a touch counts

    bool debugLog = false;

    static Ref<CarSteeringTuning> BareTuning();
    void ApplyTuning(const CarSteeringTuning& next);
    void AutoFindSteerAxles();
    float YawPower(float speedKmh, bool steering, bool directionChanged) const;  // rad/s² at full lock, burst included
    float GetContactDampingScale() const;
    float GetWallReleaseAcceleration(float speedKmh) const;

    bool IsRaceSceneOnly() const override { return true; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override;
    void OnDisableInit() override { RestoreDefaults(); }
    void OnCollisionEnterProxy(const Collision& collision) override;
    void OnCollisionStayProxy(const Collision& collision) override { RegisterWallContact(collision); }

    void FixedUpdate();

private:
    struct AxleDefaults {
        Ref<Torvex_Axle> axle;
        float steerSpeed, maxSteerAngle;
    };

    void CacheComponents();
    void RestoreDefaults();
    bool HasAnyGroundedSteerAxle() const;
    float GetRawSteerInput() const;
    void RegisterWallContact(const Collision& collision);
    void RunContactTimers(float step);
    void ApplyContactAntiRoll(float step);
    void RunBurst(bool steering, bool directionChanged, float step);
    void SteerWheels(float input, float speedKmh);
    void ApplyArcadeBodySteering(float input, float speedKmh, float yawPower);
    Vector3 ReleasedFromWall(Vector3 force, float speedKmh) const;

    std::vector<AxleDefaults> defaults;
    float lastInput = 0;
    bool wasInputActive = false;
    float burstTimer = 0, contactDampingTimer = 0, contactAntiRollTimer = 0, wallContactTimer = 0;  // s left
    Vector3 wallNormal;                                                                             // level, away from it
};
