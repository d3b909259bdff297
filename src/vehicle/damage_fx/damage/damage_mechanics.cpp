/*
 * Translates zone health and wheel displacement into driving effects on every physics step.
 * FixedUpdate reads both from Torvex_Damage: the health of one zone drives the engine and the
 * fire, the displacement of each wheel its steering and its tyre. The results are written into
 * fields of the engine and the wheels, where they would outlast this component, so NeutralizeHooks
 * takes them back when it is disabled or the damage component is missing. Heat, fire timers and
 * leak flags carry over from step to step, and a flag remembers whether the fire stopped the
 * engine, since only then may it be started again.
 */
#include "vehicle/damage_fx/damage/damage_mechanics.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_DamageMechanics) {
    Order(-8);
    FIELD(engineDamage);
    FIELD(engineZone);
    FIELD(healthToTorqueCurve);
    FIELD(overheatHealthThreshold);
    FIELD(overheatBuildTime);
    FIELD(rpmToHeatRateCurve);
    FIELD(overheatCoolTime);
    FIELD(overheatTorqueFade);
    FIELD(steeringMisalignment);
    FIELD(maxToeError);
    FIELD(offsetToToeCurve);
    FIELD(stagedDeflation);
    FIELD(leakThreshold);
    FIELD(slowLeakDuration);
    FIELD(wobbleAmplitude);
    FIELD(deflatedBrakeDrag);
    FIELD(fireDamage);
    FIELD(fireHealthThreshold);
    FIELD(fireIgnitionDelay);
    FIELD(fireToEngineDeathTime);
    FIELD(fireExtinguishHealthThreshold);
    FIELD(recomputeInertiaOnDetach);
}

// --- life ---

bool Torvex_DamageMechanics::JoinCar(Torvex_CarController& car) { return car.DamageMechanics() = this, true; }

// Each handler added here has to be removed in OnDisable with the same binding.
void Torvex_DamageMechanics::OnEnable() {
    Torvex_Component::OnEnable();
    Torvex_Events::OnTorvexRepaired += Bind<&Torvex_DamageMechanics::OnVehicleRepaired>(this);
    Torvex_Events::OnTorvexPartDetached += Bind<&Torvex_DamageMechanics::OnPartDetached>(this);
    Torvex_Events::OnTorvexWheelDetached += Bind<&Torvex_DamageMechanics::OnWheelDetached>(this);
}

void Torvex_DamageMechanics::OnDisable() {
    Torvex_Component::OnDisable();
    Torvex_Events::OnTorvexRepaired -= Bind<&Torvex_DamageMechanics::OnVehicleRepaired>(this);
    Torvex_Events::OnTorvexPartDetached -= Bind<&Torvex_DamageMechanics::OnPartDetached>(this);
    Torvex_Events::OnTorvexWheelDetached -= Bind<&Torvex_DamageMechanics::OnWheelDetached>(this);
    // No further step will refresh what was written into the engine and the wheels, so it is reset
    // now.
    NeutralizeHooks();
}

void Torvex_DamageMechanics::FixedUpdate() {
    if (!CarController()) return;
    const Ref<Torvex_Damage>& damage = CarController()->Damage();
    if (!damage) {
        // The exchange returns the old value: the first step without damage warns and takes the
        // effects back, and later ones leave at once.
        if (std::exchange(warnedNoDamage, true)) return;
        Warn("needs an Torvex_Damage component (with Track Zone Health enabled) — idling.");
        return NeutralizeHooks();
    }
    // Rearmed, so that losing the component again is handled like the first time.
    warnedNoDamage = false;
    WarnOfSettings(*damage);

    const float health = damage->GetZoneHealth(engineZone);
    UpdateEngine(health);
    UpdateSteering(*damage);
    UpdateDeflation(*damage);
    UpdateFire(health);
}

void Torvex_DamageMechanics::Warn(std::string_view problem) {
    LogWarning(Format("Torvex_DamageMechanics on '{0}' {1}", CarController()->object->name, problem));
}

void Torvex_DamageMechanics::WarnOfSettings(const Torvex_Damage& damage) {
    // The exchange stands last in the condition, so the flag is set only when the problem is
    // really there, and the warning comes once.
    if (!damage.trackZoneHealth && (engineDamage || fireDamage) && !std::exchange(warnedNoZoneTracking, true))
        Warn("has engine damage and/or fire enabled, but Torvex_Damage.trackZoneHealth is off — those two read zone health and "
             "will see a fully healthy engine zone. Steering misalignment and staged deflation are unaffected.");
    if (damage.maximumDamage <= 0 && (steeringMisalignment || stagedDeflation) && !std::exchange(warnedNoMaximumDamage, true))
        Warn("has steering misalignment and/or staged deflation enabled, but Torvex_Damage.maximumDamage is 0 — both normalize "
             "wheel displacement against it, so both stay inert. Set a positive maximumDamage (default 0.75) to use them.");
}

// --- the four effects ---

void Torvex_DamageMechanics::UpdateEngine(float health) {
    if (!CarController()->Engine()) return;
    Torvex_Engine& engine = *CarController()->Engine();
    // Written on each step, so switching the option off while driving gives the torque back at
    // once.
    if (!engineDamage) {
        engine.damageTorqueMultiplier = 1;
        engineHeat = 0;
        return;
    }
    const float range = engine.maxEngineRPM - engine.minEngineRPM;
    // With idle at 1000 and redline at 7000, 4000 rpm gives 0.5. An empty range counts as idle.
    const float revs = range > 0 ? Clamp01((engine.engineRPM - engine.minEngineRPM) / range) : 0;
    const bool heatsUp = engine.engineRunning && health < overheatHealthThreshold;
    // With the defaults, a badly damaged engine at 0.5 of its revs gains 1/60 per second, and at
    // redline 2/60, so it is hot after 30 s. Cooling ignores the revs. The lower limit of 0 stops
    // a negative curve from cooling a damaged engine.
    const float perSecond = heatsUp ? std::max(0.f, rpmToHeatRateCurve.At(revs)) / overheatBuildTime : -1 / overheatCoolTime;
    engineHeat = Clamp01(engineHeat + Time::PhysicsDelta() * perSecond);
    // With the defaults, health 0 gives 0.4 and full heat leaves 0.7 of that: 0.28 of the torque.
    engine.damageTorqueMultiplier = Clamp01(healthToTorqueCurve.At(health) * (1 - engineHeat * overheatTorqueFade));
}

// A wheel steers to the side to which it was pushed.
void Torvex_DamageMechanics::UpdateSteering(const Torvex_Damage& damage) {
    const List<Ref<Torvex_WheelCollider>>& wheels = CarController()->AllWheelColliders();
    for (int i = 0; i < wheels.Count(); ++i) {
        if (!wheels[i]) continue;
        const float offset = damage.GetWheelDamageOffset(i);
        // Cleared first, so that a wheel which is back in place, or any reason to skip below,
        // leaves no old bias behind. The test for offset also keeps the division from meeting 0.
        wheels[i]->damageSteerBias = 0;
        if (!steeringMisalignment || damage.maximumDamage <= 0 || offset <= 0) continue;
        const float side = Clamp(damage.GetWheelDisplacement(i).x / offset, -1, 1);
        // With the defaults, an offset of 0.3 m is 0.4 of the maximum and gives 1.2 degrees; if x
        // is -0.18 m, side is -0.6 and the bias -0.72 degrees.
        wheels[i]->damageSteerBias = offsetToToeCurve.At(Clamp01(offset / damage.maximumDamage)) * maxToeError * side;
    }
}

void Torvex_DamageMechanics::UpdateDeflation(const Torvex_Damage& damage) {
    constexpr float kFullDragFrom = 5;  // km/h
    const List<Ref<Torvex_WheelCollider>>& wheels = CarController()->AllWheelColliders();
    // NeutralizeHooks empties this list, so a wheel that is still displaced afterwards starts its
    // leak anew.
    if (leakTriggered.size() != wheels.size()) leakTriggered.assign(wheels.size(), false);
    // Fades out towards standstill: 2.5 km/h gives 25 of the default 50 N·m, and a standing car
    // gets none.
    const float drag = Clamp01(CarController()->absoluteSpeed() / kFullDragFrom) * deflatedBrakeDrag;
    for (int i = 0; i < wheels.Count(); ++i) {
        if (!wheels[i]) continue;
        Torvex_WheelCollider& wheel = *wheels[i];
        wheel.deflationWobble = stagedDeflation ? wobbleAmplitude : 0;
        const float displacement = damage.maximumDamage > 0 ? Clamp01(damage.GetWheelDamageOffset(i) / damage.maximumDamage) : 0;
        // Without the test for more than 0, a threshold of 0 would flatten undamaged wheels. By
        // default a leak needs 0.5 of 0.75 m, that is 0.375 m.
        const bool leaks = stagedDeflation && displacement > 0 && displacement >= leakThreshold;
        // Only the step that crosses the threshold starts a leak. A tyre inflated while its wheel
        // stays displaced is left alone until the wheel has been below the threshold again.
        if (leaks && !leakTriggered[i]) wheel.Deflate(slowLeakDuration);
        leakTriggered[i] = leaks;
        if (stagedDeflation && wheel.deflated && drag > 0) wheel.AddBrakeTorque(drag * wheel.deflationT);
    }
}

void Torvex_DamageMechanics::UpdateFire(float health) {
    // By default a fire starts at health 0.15 or less and burns on until it is above 0.35. The
    // larger threshold counts, so a fire cannot go out at a health that would light it again.
    if (!fireDamage || (isOnFire && health > std::max(fireHealthThreshold, fireExtinguishHealthThreshold))) return PutOutFire();
    if (isOnFire) {
        fireTimer += Time::PhysicsDelta();
        fireIntensity = Clamp01(fireTimer / fireToEngineDeathTime);
        // KillEngine answers false while the engine is off, so this is tried on each step until it
        // has stopped a running one. After that, an engine started again in the same fire is not
        // stopped a second time.
        if (fireTimer >= fireToEngineDeathTime && !fireDeathApplied) fireDeathApplied = KillEngine();
        return;
    }
    // The low health must last without a break: one step above the threshold starts the delay from
    // 0. A zone at full health never ignites, even with a threshold of 1.
    if (health >= 1 || health > fireHealthThreshold) {
        fireIgnitionTimer = 0;
        return;
    }
    fireIgnitionTimer += Time::PhysicsDelta();
    if (fireIgnitionTimer < fireIgnitionDelay) return;
    isOnFire = true;
    fireTimer = 0;
    Torvex_Events::OnTorvexCaughtFire(CarController());
}

// --- taking them back ---

bool Torvex_DamageMechanics::KillEngine() {
    const Ref<Torvex_CarController>& car = CarController();
    if (!car || (car->Engine() && !car->Engine()->engineRunning)) return false;
    // Marked only past the test above, so an engine that was already off is not started when the
    // fire ends.
    engineKilledByFire = true;
    car->KillEngine();
    return true;
}

void Torvex_DamageMechanics::RestartEngineIfKilled() {
    fireDeathApplied = false;
    // The mark is cleared even when there is no car, so a repeated call cannot start the engine
    // twice.
    if (std::exchange(engineKilledByFire, false) && CarController()) CarController()->StartEngine();
}

// With fireDamage off this runs on every step, so it must stay harmless to repeat.
void Torvex_DamageMechanics::PutOutFire() {
    isOnFire = false;
    fireIntensity = fireIgnitionTimer = fireTimer = 0;
    RestartEngineIfKilled();
}

void Torvex_DamageMechanics::RestoreEngine() {
    engineHeat = 0;
    if (CarController() && CarController()->Engine()) CarController()->Engine()->damageTorqueMultiplier = 1;
    PutOutFire();
}

void Torvex_DamageMechanics::NeutralizeHooks() {
    leakTriggered.clear();
    // Ahead of the test for a car, so that heat and fire end even without one.
    RestoreEngine();
    if (!CarController()) return;
    for (const Ref<Torvex_WheelCollider>& wheel : CarController()->AllWheelColliders())
        if (wheel) wheel->damageSteerBias = wheel->deflationWobble = 0;
}

// The events report every car, hence the comparison. Steering and leaks need nothing here, as the
// next step derives them from the wheels' displacement.
void Torvex_DamageMechanics::OnVehicleRepaired(Car car) {
    if (car == CarController()) RestoreEngine();
}

void Torvex_DamageMechanics::OnPartDetached(Car car, const Ref<Torvex_DetachablePart>&) { OnWeightLost(car); }
void Torvex_DamageMechanics::OnWheelDetached(Car car, const Ref<Torvex_WheelCollider>&) { OnWeightLost(car); }

void Torvex_DamageMechanics::OnWeightLost(Car car) {
    // Without the test for a car, an empty reference would match a component that has none.
    if (recomputeInertiaOnDetach && car && car == CarController() && car->AeroDynamics()) car->AeroDynamics()->RecomputeInertia();
}
