/*
 * Simulates an engine from the throttle to the torque it sends through outputEvent. Each physics
 * step settles the fuel, moves the speed, updates turbo and temperature, and only then computes
 * torque, since that depends on all of them. wantedEngineRPMRaw is the speed that fuel, friction,
 * limiters and wheels act on; engineRPM follows it smoothly. With an overridden speed, fuel and
 * rpm stay as they are while the rest goes on working. Apart from this, the top speed and the
 * final drive of the differentials are derived from each other.
 */
#include "vehicle/drivetrain/engine.h"

#include "engine/core/log.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/customization/performance.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/clutch.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/nos.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/drivetrain/wheel_collider.h"

DESCRIBE(Torvex_Engine) {
    Order(-7);
    FIELD(engineRunning);
    FIELD(minEngineRPM);
    FIELD(maxEngineRPM);
    FIELD(engineAccelerationRate);
    FIELD(enableDynamicAcceleration);
    FIELD(engineCouplingToWheelsRate);
    FIELD(engineDecelerationRate);
    FIELD(NMCurve);
    FIELD(autoCreateNMCurve);
    FIELD(maximumTorqueAsNM);
    FIELD(peakRPM);
    FIELD(engineRevLimiter);
    FIELD(revLimiterCutFrequency);
    FIELD(launchControlEnabled);
    FIELD(launchControlRPM);
    FIELD(launchControlMaxSpeed);
    FIELD(launchControlMinThrottle);
    FIELD(turboCharged);
    FIELD(maxTurboChargePsi);
    FIELD(turboChargerCoEfficient);
    FIELD(turboBlowOffMinPsi);
    FIELD(throttleLiftThreshold);
    FIELD(engineFriction);
    FIELD(engineInertia);
    FIELD(simulateEngineTemperature);
    FIELD(optimalTemperature);
    FIELD(ambientTemperature);
    FIELD(enableVVT);
    FIELD(vvtOptimalRange);
    FIELD(vvtTorqueMultiplier);
    FIELD(enableKnockDetection);
    FIELD(engineBraking);
    FIELD(engineBrakingCoefficient);
    FIELD(engineBrakingMinRPMFactor);
    FIELD(engineBrakingThrottleCutoff);
    FIELD(overRevEngineBrakingMultiplier);
    FIELD(autoCalculateDifferentialRatio);
    FIELD(maximumSpeed);
    FIELD(outputEvent);
}

namespace {

constexpr float kHottest = 150;        // °C
constexpr float kFuelCutShare = 0.3f;  // of each cycle at the limiter
constexpr float kFuelCutFall = 20000;  // rpm per second while the fuel is cut
constexpr float kStopFall = 5000;      // rpm per second of an engine that is off
constexpr float kMostTorque = 1.8f;    // multiple of the maximum that no factor exceeds

// How far a hot engine is on its way to the hottest, beginning at `from`.
float Overheating(float temperature, float from) {
    return temperature > from && from != kHottest ? Clamp01((temperature - from) / (kHottest - from)) : 0;
}
// Eases in and out with flat ends: 0.25 becomes about 0.16, 0.5 stays 0.5.
float SmoothUnit(float t) {
    t = Clamp01(t);
    return t * t * (3 - 2 * t);
}

}  // namespace

bool Torvex_Engine::JoinCar(Torvex_CarController& car) {
    car.Engine() = this;
    return true;
}

// --- life ---

void Torvex_Engine::Awake() {
    Torvex_Component::Awake();
    maximumSpeed_Old = maximumSpeed;
    if (autoCalculateDifferentialRatio) UpdateMaximumSpeed();
}

void Torvex_Engine::Start() {
    // RPM() overwrites the rate in each step, so the authored value is kept apart; scaling the
    // scaled one would let it drift away.
    if (enableDynamicAcceleration) baseEngineAccelerationRate = engineAccelerationRate;
    if (autoCreateNMCurve) CheckAndCreateNMCurve();
}

void Torvex_Engine::Update() {
    // Catches a top speed that was changed at runtime and carries it over to the differentials.
    if (autoCalculateDifferentialRatio && maximumSpeed != maximumSpeed_Old) UpdateMaximumSpeed();
    maximumSpeed_Old = maximumSpeed;
}

void Torvex_Engine::FixedUpdate() {
    if (!CarController()) return;
    Torvex_CarController& car = *CarController();
    if (!overrideEngineRPM) {
        Inputs(car);
        RPM(car);
    }
    TurboCharger();
    EngineTemperature();
    GenerateKW(car);
    NegativeFeedback(car);
    Output();
}

void Torvex_Engine::Reload() {
    engineStarting = false;
    // Both speeds are set together and the smoothing velocity is cleared, so the engine doesn't
    // swing from its old speed to the new one.
    engineRPM = wantedEngineRPMRaw = engineRunning ? minEngineRPM : 0;
    engineVelocity = 0;
    multiplier = damageTorqueMultiplier = 1;
    fuelInput = idleInput = producedTorqueAsNM = 0;
    cutFuel = false;
    revLimiterTimer = launchControlTimer = 0;
    launchControlActive = false;
    if (turboCharged) {
        turboChargePsi = turboChargePsi_Old = 0;
        turboBlowOut = false;
    }
    if (simulateEngineTemperature) engineTemperature = ambientTemperature + 20;
    engineLoad = knockFactor = 0;
    sensitiveEngineInertia = engineInertia;
}

void Torvex_Engine::StartEngine() {
    // The starting flag keeps a second call within the delay from launching another routine.
    if (!engineRunning && !engineStarting) StartRoutine(StartEngineDelayed());
}
Routine Torvex_Engine::StartEngineDelayed() {
    engineRunning = false;
    engineStarting = true;
    // The engine delivers nothing for this second; fuel and torque wait for engineRunning.
    co_await Seconds(1);
    engineRunning = true;
    engineStarting = false;
}

void Torvex_Engine::OverrideRPM(float targetRPM) {
    engineRPM = wantedEngineRPMRaw = targetRPM;
    overrideEngineRPM = true;
}

// --- what others say ---

float Torvex_Engine::GetEffectiveClutchInput() {
    if (!CarController() || !CarController()->Clutch()) return 0;
    const Torvex_CarController& car = *CarController();
    const Torvex_Clutch& clutch = *CarController()->Clutch();
    if (clutch.forceToPressClutch) return 1;
    if (clutch.pressClutchWhileShiftingGears && car.shiftingNow) return 1;
    if (clutch.pressClutchWhileHandbraking && std::max(car.handbrakeInput_P, car.handbrakeInput_V) >= 0.75f) return 1;
    return Clamp01(clutch.clutchInput);
}

// 0 means no connection to the wheels: no gearbox, or a gear that isn't engaged. Callers test for
// it before they use the wheels' speed.
float Torvex_Engine::GearRatio(Torvex_CarController& car) {
    return car.Gearbox() && car.Gearbox()->gearInput > 0 ? car.Gearbox()->CurrentGearRatio() : 0;
}
// The engine speed that the driven wheels would demand in this gear. The ratio goes in without its
// sign, so reverse is handled like a forward gear.
float Torvex_Engine::WheelEngineRPM(Torvex_CarController& car) {
    return car.GetAverageDrivenWheelEngineRPM(std::abs(GearRatio(car)));
}

// --- fuel ---

void Torvex_Engine::Inputs(Torvex_CarController& car) {
    // Feeds the engine near idle so it doesn't die. With a minimum of 800 rpm it is 1 up to 720,
    // 0.5 at 800 and 0 from 880 on.
    idleInput = engineRPM <= minEngineRPM * 1.1f ? 1 - InverseLerp(minEngineRPM * 0.9f, minEngineRPM * 1.1f, engineRPM) : 0;
    fuelInput = Clamp01(car.throttleInput_P + idleInput);
    RevLimiter(car);
    LaunchControl(car);
    // Comes last, so neither idle nor throttle can feed an engine that is off.
    if (!engineRunning) fuelInput = idleInput = 0;
}

// Cuts the fuel for the first part of each cycle. False: it flows.
bool Torvex_Engine::CutInCycles(float& timer) {
    timer += Time::Delta();
    // The lower bound keeps a frequency of 0 from dividing by 0. At 10 cuts per second a cycle
    // lasts 0.1 s, and the fuel is off for its first 0.03 s.
    const float period = 1 / std::max(revLimiterCutFrequency, 0.01f);
    cutFuel = std::fmod(timer, period) < kFuelCutShare * period;
    return cutFuel;
}

void Torvex_Engine::RevLimiter(Torvex_CarController& car) {
    // Here the wheels drive the engine past its limit, as downhill in a low gear. Pulsing would
    // still add power, so the fuel stays off entirely.
    if (engineRevLimiter && GearRatio(car) != 0 && WheelEngineRPM(car) >= maxEngineRPM) {
        fuelInput = 0;
        cutFuel = true;
        revLimiterTimer = 0;
    } else if (engineRevLimiter && engineRPM >= maxEngineRPM - 100) {
        if (!CutInCycles(revLimiterTimer)) return;
        // Must look at the fuel before it is cleared. Only from half fuel on is the speed pulled
        // down as well, by 400 rpm in a step of 0.02 s, which makes the needle bounce.
        if (fuelInput >= 0.5f) wantedEngineRPMRaw -= kFuelCutFall * Time::Delta();
        fuelInput = 0;
    } else {
        cutFuel = false;
        revLimiterTimer = 0;
    }
}

// Holds the speed near launchControlRPM while the car is slow and the throttle is open. It runs
// after the rev limiter and can only take fuel away, never restore it.
void Torvex_Engine::LaunchControl(Torvex_CarController& car) {
    launchControlActive = launchControlEnabled && engineRunning && car.throttleInput_P >= launchControlMinThrottle &&
                          car.absoluteSpeed() <= launchControlMaxSpeed && car.direction != -1;
    // Active but still below the launch speed: the engine may rev freely, and the next cycle
    // starts from its beginning.
    if (!launchControlActive || engineRPM < launchControlRPM) {
        launchControlTimer = 0;
        return;
    }
    if (!CutInCycles(launchControlTimer)) return;
    fuelInput = 0;
    // engineRPM lags behind, so the wanted speed is checked by itself; it may already have dropped
    // under the target.
    if (wantedEngineRPMRaw > launchControlRPM) wantedEngineRPMRaw -= kFuelCutFall * Time::Delta();
}

// --- speed ---

void Torvex_Engine::RPM(Torvex_CarController& car) {
    const float dt = Time::Delta(), clutch = GetEffectiveClutchInput();
    // Uses the load of the previous step, as the new one is computed just below. High speed and
    // load shorten the inertia by up to a quarter.
    sensitiveEngineInertia = Lerp(engineInertia, engineInertia * 0.75f, 0.7f * Across(engineRPM) + 0.3f * Clamp01(engineLoad));
    // A clutch that is more than half engaged adds up to 0.3: half throttle with the pedal
    // released gives 0.8.
    engineLoad = Clamp01(car.throttleInput_P + (car.Clutch() && clutch < 0.5f ? (1 - clutch) * 0.3f : 0));
    // An unloaded engine gains speed at 1.2 times the base rate, a fully loaded one at 0.7.
    if (enableDynamicAcceleration) engineAccelerationRate = baseEngineAccelerationRate * Lerp(1.2f, 0.7f, engineLoad);

    knockFactor = 0;
    if (enableKnockDetection) {
        // Knocking belongs to high load at low speed. With a maximum of 7000 rpm and full load it
        // is 0.8 up to 2100, 0.4 at 3150 and gone from 4200 on.
        knockFactor = Clamp01((1 - InverseLerp(0.3f * maxEngineRPM, 0.6f * maxEngineRPM, engineRPM)) * engineLoad * 0.8f);
        // Heat adds to it from 10 degrees above the optimum, and by the full 1 after another 40.
        if (const float over = engineTemperature - optimalTemperature - 10; simulateEngineTemperature && over > 0)
            knockFactor = Clamp01(knockFactor + over / 40);
    }

    if (engineRunning) {
        // 0 up to a pedal of 0.85, 1 from 0.95 on, which is where the wheels stop acting on the
        // engine. Fuel then works up to 8.5 times as strongly and friction 7.2 times.
        const float free = SmoothUnit(InverseLerp(0.85f, 0.95f, clutch));  // without the car to move it revs quickly
        wantedEngineRPMRaw += dt * fuelInput * Lerp(1, 8.5f, free) * engineAccelerationRate * 1000;
        wantedEngineRPMRaw -= dt * Friction() * (1 + 6.2f * free) * engineDecelerationRate * 1000;
        if (fuelInput <= 0.1f) wantedEngineRPMRaw -= dt * free * Across(engineRPM) * 200;
        CheckEngineRPMForWheelFeedback(car, clutch);
    } else {
        wantedEngineRPMRaw -= kStopFall * dt;
    }
    // The 100 rpm above the maximum leave room for the limiter to work in. The inner maximum keeps
    // the upper bound from falling below 0.
    wantedEngineRPMRaw = Clamp(wantedEngineRPMRaw, 0, std::max(maxEngineRPM + 100, 0.f));
    // engineVelocity carries the smoothing from step to step, so nothing else should change it
    // except a reset. More inertia means a slower response.
    engineRPM = SmoothDamp(engineRPM, wantedEngineRPMRaw, engineVelocity, sensitiveEngineInertia * 0.35f, INFINITY, dt);
}

float Torvex_Engine::Friction() const {
    float byTemperature = 1;
    if (simulateEngineTemperature)
        byTemperature = engineTemperature < optimalTemperature
                            ? 1.5f - 0.5f * InverseLerp(ambientTemperature, optimalTemperature, engineTemperature)
                            : 1 + 0.3f * Overheating(engineTemperature, optimalTemperature + 20);
    return (engineFriction + 0.3f * Across(engineRPM)) * byTemperature;
}

// Draws the wanted speed towards what the wheels demand, in both directions, so that car and
// engine agree while the clutch is engaged.
void Torvex_Engine::CheckEngineRPMForWheelFeedback(Torvex_CarController& car, float clutch) {
    if (clutch >= 0.95f || (car.Gearbox() && car.Gearbox()->gearInput <= 0)) return;
    const float wheels = WheelEngineRPM(car);
    // When pulling away, wheels slower than idle would drag the engine down and stall it, so they
    // are ignored above half throttle.
    if (wheels <= 0 || (wheels <= minEngineRPM && car.throttleInput_P > 0.5f)) return;
    const float slip = car.GetAverageWheelSlip(car.PoweredAxles()) * car.throttleInput_V;
    // Spinning wheels loosen the connection: slip 0.5 at full throttle gives 0.85, which lowers
    // the factor from 2.7 to 1.85. It never falls below 1.
    const float spinning = 1.7f * Clamp01(2 * slip * slip);
    // Limited to 1, because a larger share would overshoot the wheels' speed and make the engine
    // oscillate.
    const float share = Clamp01((2.7f - spinning) * (1 - clutch) * engineCouplingToWheelsRate * Time::Delta());
    wantedEngineRPMRaw += (wheels - wantedEngineRPMRaw) * share;
}

// --- turbo and temperature ---

void Torvex_Engine::TurboCharger() {
    const float dt = Time::Delta();
    if (!turboCharged || !engineRunning) {
        turboBlowOut = false;
        // The pressure leaks away at 10 psi per second instead of vanishing.
        turboChargePsi = MoveTowards(turboChargePsi, 0, 10 * dt);
    } else {
        // Between 1.5 times the minimum and 0.8 times the maximum speed. With 800 and 7000 rpm
        // that is 1200 to 5600; halfway, at 3400, the exponent leaves about 0.35, so boost arrives
        // late.
        const float spool = std::pow(InverseLerp(1.5f * minEngineRPM, 0.8f * maxEngineRPM, engineRPM), 1.5f);
        turboChargePsi = MoveTowards(turboChargePsi, spool * maxTurboChargePsi * fuelInput, dt * (10 + 10 * Clamp01(fuelInput)));
        // True only in the step where the fuel falls through the threshold, with enough pressure
        // left. The pressure sinks too slowly to be gone by then.
        turboBlowOut =
            lastFuelInput >= throttleLiftThreshold && fuelInput < throttleLiftThreshold && turboChargePsi > turboBlowOffMinPsi;
    }
    // Has to follow the comparison above, or the fall could never be seen.
    lastFuelInput = fuelInput;
}

void Torvex_Engine::EngineTemperature() {
    if (!simulateEngineTemperature) return;
    // At an ambient 20 °C the engine aims for 85 without load and 115 at full load, warming by 2
    // degrees per second and cooling by 5 once it is off.
    const float target = engineRunning ? ambientTemperature + 65 + engineLoad * 30 : ambientTemperature;
    engineTemperature = MoveTowards(engineTemperature, target, (engineRunning ? 2 : 5) * Time::Delta());
    engineTemperature = Clamp(engineTemperature, ambientTemperature, std::max(ambientTemperature, kHottest));
}

// --- torque ---

// Asked for in each step: a frame may have several.
static float NitroFactor(Torvex_CarController& car) {
    const Ref<Torvex_OtherAddons>& addons = car.OtherAddonsManager();
    return addons && addons->Nos() && addons->Nos()->nosInUse ? addons->Nos()->torqueMultiplier : 1;
}

void Torvex_Engine::GenerateKW(Torvex_CarController& car) {
    float torque = 0;
    if (engineRunning) {
        // The curve gives a share of the maximum torque at this speed. Without fuel the result is
        // 0; the drag of a closed throttle is left to NegativeFeedback.
        torque = NMCurve.At(engineRPM) * maximumTorqueAsNM * fuelInput;
        if (simulateEngineTemperature)
            torque *= engineTemperature < optimalTemperature
                          ? 0.85f + 0.15f * InverseLerp(ambientTemperature, optimalTemperature, engineTemperature)
                          : 1 - 0.3f * Overheating(engineTemperature, optimalTemperature + 15);
        if (enableVVT && engineRPM >= vvtOptimalRange.x && engineRPM <= vvtOptimalRange.y) torque *= vvtTorqueMultiplier;
        torque *= 1 - 0.3f * knockFactor;
        // Boost scales in proportion: half the maximum pressure with a coefficient of 1.4 gives
        // 1.2. The last test protects the division.
        if (turboCharged && turboChargePsi > 0 && maxTurboChargePsi > 0)
            torque *= 1 + turboChargePsi / maxTurboChargePsi * (turboChargerCoEfficient - 1);
        // Damage is clamped to 0 to 1, so it can only weaken the engine, while multiplier may also
        // strengthen it.
        torque *= GetNegativeFeedbackTorqueScale(car) * multiplier * NitroFactor(car) * Clamp01(damageTorqueMultiplier);
    }
    // Bounds the product of all factors: with a maximum of 300 N·m nothing beyond 540 leaves the
    // engine. Without the absolute value a negative maximum would swap the bounds.
    const float most = kMostTorque * std::abs(maximumTorqueAsNM);
    producedTorqueAsNM = Clamp(torque, -most, most);
    // Good for one step only; whoever wants the factor to last must set it again before each step.
    multiplier = 1;
}

// Wheels that turn against the gear, or much slower than the engine, take torque away.
float Torvex_Engine::GetNegativeFeedbackTorqueScale(Torvex_CarController& car) {
    if (Approximately(GearRatio(car), 0)) return 1;
    float wheelRPM = car.GetAverageDrivenWheelRPMSigned();
    if (Approximately(wheelRPM, 0)) return 1;
    // In reverse the wheels are meant to turn backwards, so the sign is flipped and negative again
    // means against the gear.
    if (car.direction == -1) wheelRPM = -wheelRPM;
    // Up to 50 rpm backwards is tolerated. At 250 half of the torque is left, from 500 on none.
    float scale = wheelRPM < -50 ? 1 - std::min(-wheelRPM / 500, 1.f) : 1;
    const float wheels = WheelEngineRPM(car);
    // An engine at 4000 rpm over wheels that demand 3000 loses a quarter; from 2000 rpm of
    // difference on it loses half, never more from this part.
    if (wheels > 100 && engineRPM > 1.2f * wheels) scale *= 1 - 0.5f * Clamp01((engineRPM - wheels) / 2000);
    return Clamp01(scale);
}

// Engine braking.
void Torvex_Engine::NegativeFeedback(Torvex_CarController& car) {
    if (!engineBraking || !engineRunning || !car.Clutch()) return;
    const float ratio = std::abs(GearRatio(car)), clutch = GetEffectiveClutchInput();
    if (ratio == 0 || clutch >= 0.9f) return;

    float lifted = car.throttleInput_P <= 0 ? 1 : 0;
    // Fades in as the throttle closes: with a cutoff of 0.1, a throttle of 0.05 gives 0.5. Without
    // a cutoff only a fully closed throttle brakes.
    if (engineBrakingThrottleCutoff > 0) lifted = std::min(1 - car.throttleInput_P / engineBrakingThrottleCutoff, 1.f);
    const float lowest = engineBrakingMinRPMFactor * maxEngineRPM;
    if (lifted <= 0 || maxEngineRPM <= lowest) return;
    // With a maximum of 7000 and a lowest speed of 1400 rpm, 4200 gives 0.5. Below the lowest it
    // turns negative, and the test of the torque ends the method.
    const float turning = std::min((engineRPM - lowest) / (maxEngineRPM - lowest), 1.f);
    float torque = (1 - clutch) * lifted * turning * engineBrakingCoefficient * maximumTorqueAsNM;
    if (torque <= 0) return;
    // Judged by the wheels, since engineRPM itself is held near the maximum. Wheels demanding 1.4
    // times the maximum with a multiplier of 3 double the braking.
    if (overRevEngineBrakingMultiplier > 1)
        torque *= 1 + (overRevEngineBrakingMultiplier - 1) * InverseLerp(maxEngineRPM, 1.8f * maxEngineRPM, WheelEngineRPM(car));

    // Counted over all driven axles first, because each wheel's part depends on the total.
    int wheels = 0;
    const List<Ref<Torvex_Axle>>& powered = car.PoweredAxles();
    for (const Ref<Torvex_Axle>& axle : powered)
        for (const Ref<Torvex_WheelCollider>& wheel : {axle->leftWheelCollider, axle->rightWheelCollider})
            if (wheel && wheel->IsActiveAndEnabled()) ++wheels;
    if (wheels == 0) return;
    for (const Ref<Torvex_Axle>& axle : powered) {
        // The first differential on this axle with a positive ratio decides; without one the
        // torque passes unchanged.
        float finalDrive = 1;
        for (const Ref<Torvex_Differential>& differential : car.Differentials())
            if (differential && differential->connectedAxle == axle && differential->finalDriveRatio > 0) {
                finalDrive = differential->finalDriveRatio;
                break;
            }
        for (const Ref<Torvex_WheelCollider>& wheel : {axle->leftWheelCollider, axle->rightWheelCollider})
            if (wheel) wheel->AddEngineBrakeTorque(ratio * torque / static_cast<float>(wheels) * finalDrive);
    }
}

void Torvex_Engine::Output() {
    output.NM = producedTorqueAsNM;
    outputEvent(output);
}

// Builds a curve that rises to 1 at peakRPM and falls to 0.5 at the maximum. For 800, 4500 and
// 7000 rpm the points between lie at 2835 and 5625. It replaces whatever curve was set by hand.
void Torvex_Engine::CheckAndCreateNMCurve() {
    if (!autoCreateNMCurve) return;
    NMCurve = Curve::Smooth({{minEngineRPM, 0.38f},
                             {minEngineRPM + 0.55f * (peakRPM - minEngineRPM), 0.82f},
                             {peakRPM, 1},
                             {peakRPM + 0.45f * (maxEngineRPM - peakRPM), 0.82f},
                             {maxEngineRPM, 0.5f}});
}

// --- top speed and final drive ---

// What both follow from.
struct Torvex_Engine::Gearing {
    List<Ref<Torvex_Differential>> differentials;
    float circumference = 0;  // m, of the driven wheels on average
    float lastRatio = 0;
    // Speed and final drive can change places: passing a speed as the second argument returns the
    // final drive. With 2 m, 7000 rpm and a last gear of 0.8, a final drive of 3.5 gives 300 km/h,
    // and 300 gives 3.5.
    float SpeedAt(float rpm, float finalDrive) const { return circumference * rpm / lastRatio / finalDrive * 60 / 1000; }  // km/h
};

// Gives nothing unless the car has a gearbox with ratios and an active differential with an axle,
// so the averages below never divide by 0.
std::optional<Torvex_Engine::Gearing> Torvex_Engine::FindGearing() {
    const Ref<Torvex_CarController> car = GetInParents<Torvex_CarController>(true);
    const Ref<Torvex_Gearbox> gearbox = car ? car->GetInChildren<Torvex_Gearbox>(true) : nullptr;
    if (!gearbox || gearbox->gearRatios.empty()) return std::nullopt;
    Gearing gearing;
    for (const Ref<Torvex_Differential>& differential : car->GetAllInChildren<Torvex_Differential>(true))
        if (differential->object->IsActive() && differential->connectedAxle) {
            gearing.differentials.push_back(differential);
            gearing.circumference += 2 * kPi * car->GetAverageWheelRadius(differential->connectedAxle);
        }
    if (gearing.differentials.empty()) return std::nullopt;
    gearing.circumference /= static_cast<float>(gearing.differentials.size());
    gearing.lastRatio = gearbox->LastForwardGearRatio();
    return gearing;
}

void Torvex_Engine::UpdateMaximumSpeed() {
    const std::optional<Gearing> gearing = FindGearing();
    if (!gearing) return;
    if (gearing->lastRatio > 0 && maximumSpeed > 0) {
        // Uses the exchange described at SpeedAt: the wanted top speed goes in, the final drive
        // that reaches it at maximum rpm in the last gear comes out.
        const float finalDrive = gearing->SpeedAt(maxEngineRPM, maximumSpeed);
        for (const Ref<Torvex_Differential>& differential : gearing->differentials) {
            const Ref<Torvex_Settings>& told = Torvex_Settings::Instance();
            // The flag comes last in the condition, so it is used up only when a message is really
            // written.
            if (std::abs(differential->finalDriveRatio - finalDrive) > 0.01f && told && told->verboseLog &&
                !std::exchange(_maxSpeedLoggedOnce, true))
                LogInfo(
                    Format("[Torvex] autoCalculateDifferentialRatio on '{0}': finalDriveRatio {1:F2}→{2:F2} (maximumSpeed={3}). "
                           "Disable the flag on Torvex_Engine to author finalDriveRatio manually.",
                           CarController()->object->name, differential->finalDriveRatio, finalDrive, maximumSpeed));
            differential->finalDriveRatio = finalDrive;
        }
    }
    const Ref<Torvex_CarController> car = GetInParents<Torvex_CarController>(true);
    // A value of 0 or less means that the upgrade has no base speed yet; one that is already known
    // is kept.
    if (const auto upgrade = car->GetInChildren<Torvex_VehicleUpgrade_Speed>(true); upgrade && upgrade->defMaxSpeed <= 0)
        upgrade->defMaxSpeed = maximumSpeed;
}

// The opposite way: derives the top speed from the average final drive and leaves the
// differentials alone.
void Torvex_Engine::RetrieveMaximumSpeed() {
    const std::optional<Gearing> gearing = FindGearing();
    if (!gearing) return;
    float finalDrive = 0;
    for (const Ref<Torvex_Differential>& differential : gearing->differentials) finalDrive += differential->finalDriveRatio;
    finalDrive /= static_cast<float>(gearing->differentials.size());
    // Both speeds are set together, or Update would see a change and overwrite the final drives it
    // was derived from.
    if (gearing->lastRatio > 0 && finalDrive > 0) maximumSpeed = maximumSpeed_Old = gearing->SpeedAt(maxEngineRPM, finalDrive);
}
