/*
 * Runs the car's side of each physics step and tells the rest of the program about its life and
 * its collisions. A step goes one way: the driver's input is stored in the _P values, the parts'
 * actual state is gathered into the _V values, and then the drivetrain's figures are copied and
 * the speeds derived from both. Parts are optional, so they are checked before use; the rigid body
 * is not, as Awake makes sure of it. When the car is switched on, it announces itself, takes the
 * handling preset and starts from cleared values.
 */
#include "vehicle/core/car_controller.h"

#include "engine/core/log.h"
#include "engine/physics/collision.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "vehicle/core/events.h"
#include "vehicle/core/mean.h"
#include "vehicle/core/settings.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/damage_fx/sound_fx/audio.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/clutch.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/nos.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input.h"
#include "vehicle/effects/particles.h"
#include "vehicle/extras/ai.h"
#include "vehicle/extras/trailer.h"

DESCRIBE(Torvex_CarController) {
    Order(-10);
    FIELD(canControl);
    FIELD(externalControl);
    FIELD(neverAutoRegister);
    FIELD(impactMinImpulse);
    FIELD(impactCooldown);
    FIELD(ineffectiveBehavior);
    FIELD(useCustomBehavior);
    FIELD(customBehaviorIndex);
    FIELD(overrideWheelSubstepProfile);
    FIELD(wheelSubstepProfile);
}

namespace {

// Decides which events announce the car: those for cars with an AI part or the ordinary ones.
bool HasDriverOfItsOwn(Torvex_CarController& car) { return car.OtherAddonsManager() && car.OtherAddonsManager()->AI(); }

}  // namespace

// --- life ---

void Torvex_CarController::Awake() {
    // The body has to exist before the base class wakes up and before Start and Drivetrain use
    // Rigid() unchecked.
    object->GetOrAdd<RigidBody>();
    Torvex_MainComponent::Awake();
}

void Torvex_CarController::OnEnable() {
    TorvexSceneManager();  // it must be there to hear of the car
    // The exchange clears the request, so it holds for one car only. It comes before the spawn
    // events so that their listeners already see neverAutoRegister.
    if (std::exchange(pendingNeverAutoRegister, false)) neverAutoRegister = true;
    if (HasDriverOfItsOwn(*this)) Torvex_Events::OnTorvexAISpawned(this);
    else Torvex_Events::OnTorvexSpawned(this);
    Torvex_Events::OnBehaviorChanged += Bind<&Torvex_CarController::CheckBehavior>(this);
    // The event tells of later changes only, so the preset that holds now has to be asked for once
    // by hand.
    CheckBehavior();
    ResetVehicle();
    ReapplyWheelSubsteps();
}

void Torvex_CarController::Start() {
    const Torvex_Settings& settings = *TorvexSettings();
    if (settings.applyMaxAngularVelocity) Rigid()->SetMaximumAngularSpeed(settings.maxAngularVelocity);
    if (settings.useFixedWheelColliders) ConfigureWheelSubsteps();
    CheckTorqueChainWiring();
}

void Torvex_CarController::OnDisable() {
    if (HasDriverOfItsOwn(*this)) Torvex_Events::OnTorvexAIDestroyed(this);
    else Torvex_Events::OnTorvexDestroyed(this);
    Torvex_Events::OnBehaviorChanged -= Bind<&Torvex_CarController::CheckBehavior>(this);
}

// Clears the copies held here, not the parts: an engine that runs keeps running, and the next
// Drivetrain copies its state again. The ratios go back to 1 rather than 0, and the rpm limits
// stay as they were.
void Torvex_CarController::ResetVehicle() {
    engineRPM = 0;
    currentGear = 0;
    currentGearRatio = lastGearRatio = differentialRatio = 1;
    speed = wheelRPM2Speed = tractionWheelRPM2EngineRPM = targetWheelSpeedForCurrentGear = maximumSpeed = 0;
    producedEngineTorque = producedGearboxTorque = producedDifferentialTorque = 0;
    direction = 1;
    engineStarting = engineRunning = shiftingNow = NGearNow = reversingNow = false;
    steerAngle = 0;
    fuelInput_V = throttleInput_V = brakeInput_V = steerInput_V = 0;
    handbrakeInput_V = clutchInput_V = gearInput_V = nosInput_V = 0;
    throttleInput_P = brakeInput_P = steerInput_P = handbrakeInput_P = clutchInput_P = nosInput_P = 0;
    lowBeamLights = highBeamLights = indicatorsLeftLights = indicatorsRightLights = indicatorsAllLights = false;
}

// Switches the engine part only; the car's own engineRunning follows in the next Drivetrain.
// Without an engine nothing happens.
void Torvex_CarController::SetEngine(bool running) {
    if (Engine()) Engine()->engineRunning = running;
}

bool Torvex_CarController::IsGrounded() {
    return AxleManager() &&
           std::ranges::any_of(AxleManager()->Axles(), [](const Ref<Torvex_Axle>& axle) { return axle && axle->isGrounded; });
}

// The attacher may hold a trailer that isn't attached, so the trailer's own flag decides as well.
Ref<Torvex_TrailerController> Torvex_CarController::ConnectedTrailer() {
    if (!OtherAddonsManager() || !OtherAddonsManager()->TrailAttacher()) return {};
    const Ref<Torvex_TrailerController>& trailer = OtherAddonsManager()->TrailAttacher()->attachedTrailer;
    return trailer && trailer->attached ? trailer : nullptr;
}

// A missing link stops the torque without a word, so it is told once.
void Torvex_CarController::CheckTorqueChainWiring() {
    // One listener with a target is enough to pass; whether it is the right part isn't checked. A
    // part that the car lacks gives no warning.
    auto check = [&](const auto& part, std::string_view from, std::string_view to) {
        if (!part) return;
        const List<StoredListener>& listeners = part->outputEvent.stored;
        if (std::ranges::any_of(listeners, [](const StoredListener& listener) { return static_cast<bool>(listener.target); }))
            return;
        LogWarning(
            Format("Torvex: {0}→{1} torque link is not wired on '{2}'. The drivetrain will deliver no torque to the wheels. "
                   "Re-run the Setup Wizard or wire {0}.outputEvent → {1}.ReceiveOutput.",
                   from, to, object->name));
    };
    check(Engine(), "Engine", "Clutch");
    check(Clutch(), "Clutch", "Gearbox");
    check(Gearbox(), "Gearbox", "Differential");
}

// --- each physics step ---

void Torvex_CarController::FixedUpdate() {
    // The order matters: VehicleInputs reads the handbrake input set by PlayerInputs, and
    // Drivetrain needs this step's gearInput_V and clutchInput_V.
    PlayerInputs();
    VehicleInputs();
    Drivetrain();
}

// Without an input part the _P values keep what they last held. Without control, throttle,
// steering, clutch and NOS go to 0, while the two brakes are fully on or off as the input part's
// flags say.
void Torvex_CarController::PlayerInputs() {
    if (!Inputs()) return;
    const Torvex_Input& input = *Inputs();
    if (canControl) {
        throttleInput_P = input.throttleInput;
        brakeInput_P = input.brakeInput;
        steerInput_P = input.steerInput;
        handbrakeInput_P = input.handbrakeInput;
        clutchInput_P = input.clutchInput;
        nosInput_P = input.nosInput;
    } else {
        throttleInput_P = steerInput_P = clutchInput_P = nosInput_P = 0;
        brakeInput_P = input.applyBrakeOnDisable ? 1 : 0;
        handbrakeInput_P = input.applyHandBrakeOnDisable ? 1 : 0;
    }
}

void Torvex_CarController::VehicleInputs() {
    // Values of missing parts must read 0, and the throttle is summed up from here.
    fuelInput_V = throttleInput_V = brakeInput_V = steerInput_V = 0;
    handbrakeInput_V = clutchInput_V = gearInput_V = nosInput_V = 0;

    if (Engine()) fuelInput_V = Engine()->fuelInput;

    const List<Ref<Torvex_Axle>>& powered = PoweredAxles();
    for (const Ref<Torvex_Axle>& axle : powered) throttleInput_V += axle->throttleInput;
    // Dividing by at least 1 keeps the throttle at 0 when no axle is powered. Two axles at 0.5 and
    // 1 give 0.75.
    throttleInput_V /= static_cast<float>(Clamp(powered.Count(), 1, 20));

    // Means of what the axles really do, as a share of their maximum: 1500 of 3000 N·m counts as
    // 0.5. Axles with a maximum of 0 are left out, which avoids a division by zero and doesn't
    // pull the mean down.
    Mean brake, steer, handbrake;
    for (const Ref<Torvex_Axle>& axle : BrakedAxles())
        if (axle->maxBrakeTorque > 0) brake.Add(axle->producedBrakeTorqueNM / axle->maxBrakeTorque);
    for (const Ref<Torvex_Axle>& axle : SteeredAxles())
        if (axle->maxSteerAngle > 0) steer.Add(axle->steerAngle / axle->maxSteerAngle);
    const bool parked = Gearbox() && Gearbox()->IsParked();
    // The parking gear counts as a fully pulled lever, and a pull below kHandbrakeFrom counts as
    // none. Parked with a multiplier of 0.5, an axle adds 0.5; with a multiplier of 2 it is held
    // to 1.
    const float lever = parked ? 1 : handbrakeInput_P < kHandbrakeFrom ? 0 : Clamp01(handbrakeInput_P);
    for (const Ref<Torvex_Axle>& axle : HandbrakedAxles())
        if (axle->maxBrakeTorque > 0) handbrake.Add(Clamp01(lever * std::max(0.f, axle->handbrakeMultiplier)));
    brakeInput_V = brake.Get();
    steerInput_V = steer.Get();
    handbrakeInput_V = Clamp01(handbrake.Get());

    if (Clutch()) clutchInput_V = Clutch()->clutchInput;
    if (Gearbox()) gearInput_V = Gearbox()->gearInput;
    if (OtherAddonsManager() && OtherAddonsManager()->Nos() && OtherAddonsManager()->Nos()->nosInUse) nosInput_V = 1;

    if (Lights()) {
        lowBeamLights = Lights()->lowBeamHeadlights;
        highBeamLights = Lights()->highBeamHeadlights;
        indicatorsLeftLights = Lights()->indicatorsLeft;
        indicatorsRightLights = Lights()->indicatorsRight;
        indicatorsAllLights = Lights()->indicatorsAll;
    }
    // Without a front axle the last angle stays.
    if (const Ref<Torvex_Axle> front = FrontAxle()) steerAngle = front->steerAngle;
}

// Copies engine and gearbox first, because the speeds further down are worked out from their rpm
// and ratios. If one of these parts is missing, its values stay as they were.
void Torvex_CarController::Drivetrain() {
    if (Engine()) {
        const Torvex_Engine& engine = *Engine();
        engineStarting = engine.engineStarting;
        engineRunning = engine.engineRunning;
        engineRPM = engine.engineRPM;
        minEngineRPM = engine.minEngineRPM;
        maxEngineRPM = engine.maxEngineRPM;
        producedEngineTorque = engine.producedTorqueAsNM;
    }
    if (Gearbox()) {
        const Torvex_Gearbox& gearbox = *Gearbox();
        currentGear = gearbox.currentGear;
        currentGearRatio = gearbox.CurrentGearRatio();
        lastGearRatio = gearbox.LastForwardGearRatio();
        reversingNow = gearbox.IsInReverseGear();
        direction = reversingNow ? -1 : 1;
        shiftingNow = gearbox.shiftingNow;
        NGearNow = gearbox.currentGearState.gearState == GearState::Neutral;
        producedGearboxTorque = gearbox.producedTorqueAsNM;
    }
    differentialRatio = GetFinalDriveRatio();

    const float slip = GetAverageWheelSlip(PoweredAxles());
    // The ratio is negative in reverse, but the wheel averages want its magnitude.
    const float ratio = std::abs(currentGearRatio);
    // Only motion along the car's own z axis counts, so a sideways slide adds nothing. The factor
    // turns m/s into km/h: 10 m/s are 36.
    speed = transform->DirectionToLocal(Rigid()->Velocity()).z * 3.6f;
    // Falls to 0 in neutral, while shifting and with the clutch pressed, when the wheels don't
    // turn the engine. If they would give 3000 rpm in gear, a clutch input of 0.25 leaves 2250.
    tractionWheelRPM2EngineRPM = gearInput_V * GetAverageDrivenWheelEngineRPM(ratio) * (1 - clutchInput_V);
    // A slip of 0.05 gives the blend below a weight of 0.5, which lands halfway between wheel
    // speed and car speed.
    wheelRPM2Speed = GetAverageDrivenWheelSpeed();
    // Wheels that hardly slip are said to run as fast as the car: it keeps displays and gear changes calm.
    if (slip != 0 && std::abs(slip) < 0.15f) wheelRPM2Speed = Lerp(wheelRPM2Speed, speed, 10 * std::abs(slip));
    // The same conversion serves twice: with the present engine speed and gear, then with the
    // redline and the highest gear for the top speed.
    targetWheelSpeedForCurrentGear = GetAverageDrivenWheelTargetSpeed(engineRPM, ratio);
    maximumSpeed = GetAverageDrivenWheelTargetSpeed(maxEngineRPM, lastGearRatio);

    float torque = 0;
    for (const Ref<Torvex_Differential>& differential : Differentials())
        if (differential && differential->IsObjectActive()) torque += differential->producedTorqueAsNM;
    // The sum is shared among the active differentials; with none the result is 0 instead of a
    // division by zero.
    const int active = ActiveDifferentials();
    producedDifferentialTorque = active > 0 ? torque / static_cast<float>(active) : 0;
}

// --- collisions ---

void Torvex_CarController::OnCollisionEnter(const Collision& collision) {
    // This event goes out for every collision that begins, however weak; the impact event is
    // filtered by strength and time.
    Torvex_Events::OnTorvexCollision(this, collision);
    const float impulse = collision.impulse.Length();
    const float now = static_cast<float>(Time::Now());
    // The pause starts only at an impact that was told, so weak bumps don't prolong it. By default
    // one at 10 s is told, a second at 10.3 s isn't, and one at 10.6 s is again.
    if (impulse >= impactMinImpulse && now - _lastImpactTime >= impactCooldown) {
        _lastImpactTime = now;
        Torvex_Events::OnTorvexImpact(this, impulse);
    }
    // These parts get weak collisions too, as the impact limits don't apply to them.
    if (Damage()) Damage()->OnCollision(collision);
    if (Particles()) Particles()->OnCollision(collision);
    if (Audio()) Audio()->OnCollision(collision);
}
// A lasting contact is told to the listeners and the particles, but causes no impact event and
// isn't passed to damage or audio.
void Torvex_CarController::OnCollisionStay(const Collision& collision) {
    Torvex_Events::OnTorvexCollision(this, collision);
    if (Particles()) Particles()->OnScrape(collision);
}
void Torvex_CarController::OnCollisionExit(const Collision&) {
    if (Particles()) Particles()->StopAllScratch();
}
// Passes the news on to the car's audio; without that part nothing happens.
void Torvex_CarController::OnWheelDeflated() {
    if (Audio()) Audio()->DeflateWheel();
}
void Torvex_CarController::OnWheelInflated() {
    if (Audio()) Audio()->InflateWheel();
}
