// Parts that not every car has: fuel, limits, boost, and the level of detail.
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/camera.h"
#include "engine/time/clock.h"
#include "vehicle/core/addon.h"
#include "vehicle/core/events.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/damage_fx/cameras/camera_mounts.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/damage_fx/lights/visual_dashboard.h"
#include "vehicle/damage_fx/sound_fx/audio.h"
#include "vehicle/drivetrain/aerodynamics.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/fuel_tank.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/limiter.h"
#include "vehicle/drivetrain/lod.h"
#include "vehicle/drivetrain/nos.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/drivetrain/speed_limiter.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/stability.h"
#include "vehicle/effects/exhaust.h"
#include "vehicle/effects/particles.h"
#include "vehicle/effects/wheel_blur.h"
#include "vehicle/extras/ai.h"
#include "vehicle/extras/body_tilt.h"
#include "vehicle/extras/recorder.h"
#include "vehicle/extras/trailer.h"

DESCRIBE(Torvex_OtherAddons) { Order(-5); }
DESCRIBE(Torvex_FuelTank) {
    FIELD(fuelTankCapacity);
    FIELD(fuelTankFillAmount);
    FIELD(stopEngine);
    FIELD(baseLitersPerHour);
    FIELD(maxLitersPerHour);
    FIELD(minimalIdleThrottle);
}
DESCRIBE(Torvex_Limiter) {
    Order(-8);
    FIELD(limitSpeedAtGear);
    FIELD(autoSet);
    FIELD(applyDownhillForce);
    FIELD(downhillForceStrength);
}
DESCRIBE(Torvex_Nos) {
    FIELD(torqueMultiplier);
    FIELD(durationTime);
    FIELD(regenerateTime);
    FIELD(regenerateRate);
}
DESCRIBE(Torvex_Lod) {
    Order(10);
    FIELD(forceToFirstLevel);
    FIELD(forceToLatestLevel);
    FIELD(lodFactor);
}
DESCRIBE(Torvex_SpeedLimiter) {}

// --- the container ---

bool Torvex_OtherAddons::JoinCar(Torvex_CarController& car) {
    car.OtherAddonsManager() = this;
    return true;
}

// Parts make themselves known when they wake, so only one that has ended is looked for again once the car is awake.
template <class T>
Ref<T>& Torvex_OtherAddons::Addon(Ref<T>& addon) {
    // Before Start, an empty reference is always searched for. Afterwards an Id of 0 means that no
    // part was ever known, and the search through the children is spared on each call.
    const bool mayExist = !partsKnown || addon.Id() != 0;
    if (!addon && mayExist && CarController()) addon = CarController()->template GetInChildren<T>(true);
    return addon;
}
void Torvex_OtherAddons::Start() { partsKnown = true; }
Ref<Torvex_Nos>& Torvex_OtherAddons::Nos() { return Addon(nos); }
Ref<Torvex_Visual_Dashboard>& Torvex_OtherAddons::Dashboard() { return Addon(dashboard); }
Ref<Torvex_Exterior_Cameras>& Torvex_OtherAddons::ExteriorCameras() { return Addon(exteriorCameras); }
Ref<Torvex_Exhausts>& Torvex_OtherAddons::Exhausts() { return Addon(exhausts); }
Ref<Torvex_AI>& Torvex_OtherAddons::AI() { return Addon(ai); }
Ref<Torvex_Recorder>& Torvex_OtherAddons::Recorder() { return Addon(recorder); }
Ref<Torvex_TrailerAttacher>& Torvex_OtherAddons::TrailAttacher() { return Addon(trailAttacher); }
Ref<Torvex_Limiter>& Torvex_OtherAddons::Limiter() { return Addon(limiter); }
Ref<Torvex_WheelBlur>& Torvex_OtherAddons::WheelBlur() { return Addon(wheelBlur); }
Ref<Torvex_FuelTank>& Torvex_OtherAddons::FuelTank() { return Addon(fuelTank); }
Ref<Torvex_BodyTilt>& Torvex_OtherAddons::BodyTilt() { return Addon(bodyTilt); }

bool Torvex_FuelTank::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::FuelTank, this); }
bool Torvex_Limiter::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Limiter, this); }
bool Torvex_Nos::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Nos, this); }

// --- fuel ---

void Torvex_FuelTank::Start() {
    // From here on fuelTankCapacity holds the litres left, so the full size must be saved before
    // it is scaled. A 60 litre tank filled to 0.5 starts with 30 and remembers 60.
    fuelTankCapacityDefault = fuelTankCapacity;
    fuelTankFillAmount = Clamp01(fuelTankFillAmount);
    fuelTankCapacity *= fuelTankFillAmount;
}

void Torvex_FuelTank::Refill() {
    fuelTankCapacity = fuelTankCapacityDefault;
    // Clearing the flag lets the empty event fire again the next time the tank runs dry.
    _fuelEmptyFired = false;
}
void Torvex_FuelTank::Refill(float amountOfFuel) {
    // The amount is a rate per second, meant for a call each frame: 10 over 3 s adds 30 litres,
    // and the full size is the ceiling.
    fuelTankCapacity = std::min(fuelTankCapacity + amountOfFuel * Time::Delta(), fuelTankCapacityDefault);
    if (fuelTankCapacity > 0) _fuelEmptyFired = false;
}

void Torvex_FuelTank::Update() {
    // Updated before the engine is checked, so refilling shows in the fill amount while the engine
    // is off.
    fuelTankFillAmount = fuelTankCapacityDefault > 0 ? Clamp01(fuelTankCapacity / fuelTankCapacityDefault) : 0;
    if (!CarController() || !CarController()->Engine() || !CarController()->Engine()->engineRunning) return;
    Torvex_Engine& engine = *CarController()->Engine();
    float throttle = CarController()->throttleInput_V;
    // A turning engine burns at least the idle share even with the pedal released.
    if (engine.engineRPM > 100) throttle = std::max(throttle, minimalIdleThrottle);
    const float redline = engine.maxEngineRPM > 1000 ? CarController()->maxEngineRPM : 6000;
    // Throttle and revs multiply: with 2 and 20 litres per hour as limits, half throttle at half
    // the redline gives a quarter of the way, 6.5.
    currentLitersPerHour = Lerp(baseLitersPerHour, maxLitersPerHour, throttle * Clamp01(engine.engineRPM / redline));
    // Dividing by 3600 turns hours into seconds, so 36 litres per hour takes 0.01 litres each
    // second.
    fuelTankCapacity -= Time::Delta() * currentLitersPerHour / 3600;
    if (fuelTankCapacity > 0) return;
    fuelTankCapacity = 0;
    // The exchange announces an empty tank once, although this point is reached each frame while
    // the engine still runs.
    if (!std::exchange(_fuelEmptyFired, true)) Torvex_Events::OnTorvexFuelEmpty(CarController());
    // Repeated for as long as the tank is empty, so an engine that is started again without fuel
    // is switched off in the next update.
    if (stopEngine) engine.engineRunning = false;
}

// --- limits ---

void Torvex_Limiter::FixedUpdate() {
    if (!CarController() || !CarController()->Gearbox()) return;
    Torvex_CarController& car = *CarController();
    // Read anew each step, so limits set by hand last only while autoSet is off.
    if (autoSet) limitSpeedAtGear = car.Gearbox()->TargetSpeeds();
    const int gear = car.Gearbox()->currentGear;
    if (limitSpeedAtGear.empty()) return;
    // A gear outside the list gets an infinite limit, which clears limitingNow and gives the fuel
    // back below.
    const float limit = gear >= 0 && gear < limitSpeedAtGear.Count() ? limitSpeedAtGear[static_cast<size_t>(gear)] : INFINITY;
    if (limit <= 0) return;
    limitingNow = car.absoluteSpeed() > limit;
    // Written in both directions, so fuel returns as soon as the speed is no longer above the
    // limit.
    if (car.Engine()) car.Engine()->cutFuel = limitingNow;
    if (!limitingNow || !applyDownhillForce || !car.Rigid()) return;
    const Vector3 velocity = car.Rigid()->Velocity();
    // The limit is in km/h and the velocity in m/s, so 90 is compared as 25. The force points
    // against the motion and grows with mass, so heavy and light cars are slowed alike. No slope
    // is tested.
    if (velocity.Length() > limit / 3.6f)
        car.Rigid()->AddForce(velocity.Normalized() * -(downhillForceStrength * car.Rigid()->Mass()));
}

void Torvex_SpeedLimiter::OnTriggerStay(Collider& other) {
    const Ref<Torvex_CarController> car = other.GetInParents<Torvex_CarController>();
    if (!car || !car->Rigid()) return;
    // -1 marks a damping that has not been saved yet. It has to be read before the next line
    // overwrites it, or leaving the zone would restore the zone's own value.
    if (defaultDrag == -1) defaultDrag = car->Rigid()->LinearDamping();
    // The resistance grows with speed: 100 gives a damping of 2, and a car at rest gets none.
    car->Rigid()->SetLinearDamping(car->absoluteSpeed() * 0.02f);
}
void Torvex_SpeedLimiter::OnTriggerExit(Collider& other) {
    const Ref<Torvex_CarController> car = other.GetInParents<Torvex_CarController>();
    if (car && car->Rigid() && defaultDrag != -1) car->Rigid()->SetLinearDamping(defaultDrag);
}

// --- boost ---

void Torvex_Nos::Reload() {
    nosInUse = false;
    regenerateTimer = 0;
    // The timer holds the seconds of boost left, and amount is the same as a share of
    // durationTime.
    timer = durationTime;
    amount = 1;
}

void Torvex_Nos::Update() {
    if (!CarController() || !CarController()->Engine()) return;
    const Torvex_CarController& car = *CarController();
    const float dt = Time::Delta();
    // The conditions are tested anew each frame, so releasing the throttle or emptying the timer
    // ends the boost at once.
    nosInUse = car.nosInput_P >= 0.5f && CarController()->Engine()->engineRunning && car.throttleInput_V >= 0.5f && timer > 0;
    if (nosInUse) {
        regenerateTimer = 0;
        timer = std::max(0.f, timer - dt);
        if (timer == 0 && !std::exchange(_nosEmptyFired, true)) Torvex_Events::OnTorvexNosEmpty(CarController());
    }
    // Use keeps setting this delay back, so refilling waits until regenerateTime has passed since
    // the last use. With a delay of 2 s, a rate of 0.5 and a duration of 3 s, an empty supply is
    // full again about 8 s later.
    if (regenerateTimer < regenerateTime) regenerateTimer += dt;
    if (regenerateTimer >= regenerateTime) timer += dt * regenerateRate;
    timer = Clamp(timer, 0, std::max(durationTime, 0.f));
    amount = durationTime > 0 ? timer / durationTime : 0;
    // The empty event is armed again only above 5 %, so a supply that hovers just over 0 does not
    // announce itself repeatedly.
    if (amount > 0.05f) _nosEmptyFired = false;
}

// --- level of detail ---

bool Torvex_Lod::JoinCar(Torvex_CarController& car) {
    car.LOD() = this;
    return true;
}

void Torvex_Lod::Awake() {
    Torvex_Component::Awake();
    currentLODLevel = currentLODLevel_Old = 0;
    if (!CarController()) return;
    Torvex_CarController& car = *CarController();
    // The parts are collected once on waking, and LevelChanged works from these references,
    // passing over those that are empty.
    wheelColliders = car.AllWheelColliders();
    lights = car.Lights();
    audios = car.Audio();
    aeroDynamics = car.AeroDynamics();
    stability = car.Stability();
    damage = car.Damage();
    particles = car.Particles();
    if (car.OtherAddonsManager()) wheelBlur = car.OtherAddonsManager()->WheelBlur();
}

void Torvex_Lod::Reload() {
    currentLODLevel = currentLODLevel_Old = 0;
    // Called directly, because with both levels set to 0 Update would see no change and leave the
    // parts as they were. The next Update measures the distance again.
    LevelChanged();
}

void Torvex_Lod::Update() {
    // When both switches are set, the first level wins.
    currentLODLevel = forceToFirstLevel ? 0 : forceToLatestLevel ? 3 : LevelByDistance();
    // Parts are switched only when the level changes, not on each frame.
    if (std::exchange(currentLODLevel_Old, currentLODLevel) != currentLODLevel) LevelChanged();
}

int Torvex_Lod::LevelByDistance() {
    const Ref<Torvex_SceneManager>& scene = TorvexSceneManager();
    // Without a camera there is nothing to measure from, so the car keeps full detail.
    if (!scene || !scene->activeMainCamera) return 0;
    // A larger factor keeps detail for longer: at a factor of 2, a car 110 m away counts as 55 and
    // gets level 1.
    const float distance = Distance(transform->Position(), scene->activeMainCamera->transform->Position()) / LODFactor();
    return distance < 50 ? 0 : distance < 60 ? 1 : distance < 75 ? 2 : 3;
}

void Torvex_Lod::LevelChanged() {
    const bool near = currentLODLevel == 0;
    for (const Ref<Torvex_WheelCollider>& wheel : wheelColliders)
        if (wheel) wheel->alignWheels = wheel->drawSkid = near;
    auto enable = [](const auto& part, bool on) {
        if (part) part->SetEnabled(on);
    };
    enable(lights, near);
    // Sound lasts one level longer than the other parts, up to 60 m at a factor of 1. Levels 2 and
    // 3 switch the same things off here.
    enable(audios, currentLODLevel <= 1);
    enable(aeroDynamics, near);
    enable(stability, near);
    enable(damage, near);
    enable(particles, near);
    enable(wheelBlur, near);
}
