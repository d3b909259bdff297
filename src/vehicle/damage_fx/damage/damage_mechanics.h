#pragma once

#include "vehicle/core/component.h"

class Torvex_Damage;
class Torvex_DetachablePart;
class Torvex_WheelCollider;

// What damage does to driving: an engine that weakens, overheats and burns; wheels that pull aside and go flat.
// A wheel's displacement counts in shares of the damage's maximumDamage.
class Torvex_DamageMechanics : public Torvex_Component {
public:
    using Car = const Ref<Torvex_CarController>&;

    bool engineDamage = true;
    int engineZone = 0;  // the Torvex_DamageZone whose health is the engine's
    Curve healthToTorqueCurve = Curve::Linear({{0, 0.4f}, {1, 1}});
    float overheatHealthThreshold = 0.5f;
    float overheatBuildTime = 60;  // s from cold to hot, at a heat rate of 1
    Curve rpmToHeatRateCurve{List<CurveKey>{{0, 0.1f}, {0.5f, 1}, {1, 2}}};  // from idle to redline
    float overheatCoolTime = 45;      // s from hot to cold
    float overheatTorqueFade = 0.3f;  // share of the torque that a hot engine loses

    bool steeringMisalignment = true;
    float maxToeError = 3;  // degrees
    Curve offsetToToeCurve = Curve::Linear({{0, 0}, {1, 1}});

    bool stagedDeflation = true;
    float leakThreshold = 0.5f;    // of displacement
    float slowLeakDuration = 10;   // s
    float wobbleAmplitude = 1.5f;  // degrees
    float deflatedBrakeDrag = 50;  // N·m

    bool fireDamage = true;
    float fireHealthThreshold = 0.15f;
    float fireIgnitionDelay = 3;                  // s that the health must stay so low
    float fireToEngineDeathTime = 20;             // s
    float fireExtinguishHealthThreshold = 0.35f;  // it burns on up to this health

    bool recomputeInertiaOnDetach = false;

    bool IsOnFire() const { return isOnFire; }
    float FireIntensity01() const { return fireIntensity; }
    float EngineHeat01() const { return engineHeat; }

    bool KillEngine();             // false: it was not running
    void RestartEngineIfKilled();  // never one that the driver has switched off
    void NeutralizeHooks();        // takes every effect back; flat tyres stay flat

    void OnVehicleRepaired(Car car);
    void OnPartDetached(Car car, const Ref<Torvex_DetachablePart>& part);
    void OnWheelDetached(Car car, const Ref<Torvex_WheelCollider>& wheel);

    void OnEnable() override;
    void OnDisable() override;
    void FixedUpdate();

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    void WarnOfSettings(const Torvex_Damage& damage);
    void Warn(std::string_view problem);
    void UpdateEngine(float health);
    void UpdateSteering(const Torvex_Damage& damage);
    void UpdateDeflation(const Torvex_Damage& damage);
    void UpdateFire(float health);
    void PutOutFire();
    void RestoreEngine();
    void OnWeightLost(Car car);

    float engineHeat = 0;
    bool isOnFire = false;
    float fireIntensity = 0;
    float fireIgnitionTimer = 0, fireTimer = 0;  // s
    bool fireDeathApplied = false, engineKilledByFire = false;
    bool warnedNoDamage = false, warnedNoZoneTracking = false, warnedNoMaximumDamage = false;
    List<bool> leakTriggered;  // by wheel
};
