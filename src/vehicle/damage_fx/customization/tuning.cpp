/*
 * Moves tuning numbers and colours between a record and the car. A table pairs each number with an
 * axle and the wheel's own field for it, so reading the car, applying a record and the single
 * setters share the same rows. At the end of the frame Initialize notes the car's own state as the
 * default, takes the loadout's record, fills it from the car if it was never filled, and applies
 * it. A setter changes the car first, then customizationData, and then calls Keep to pass the
 * record on to the loadout.
 */
#include "vehicle/damage_fx/customization/tuning.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/damage_fx/damage/damage.h"
#include "vehicle/damage_fx/lights/lights.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/effects/particles.h"
#include "vehicle/effects/wheel_slip_particles.h"

DESCRIBE(Torvex_VehicleUpgrade_CustomizationManager) {
    Operation("SetHeadlightsColor", &Self::SetHeadlightsColor);
    Operation("SetSmokeColor", &Self::SetSmokeColor);
    Operation("SetFrontCambers", &Self::SetFrontCambers);
    Operation("SetRearCambers", &Self::SetRearCambers);
    Operation("SetFrontSuspensionsTargetPos", &Self::SetFrontSuspensionsTargetPos);
    Operation("SetRearSuspensionsTargetPos", &Self::SetRearSuspensionsTargetPos);
    Operation("SetAllSuspensionsTargetPos", &Self::SetAllSuspensionsTargetPos);
    Operation("SetFrontSuspensionsDistances", &Self::SetFrontSuspensionsDistances);
    Operation("SetRearSuspensionsDistances", &Self::SetRearSuspensionsDistances);
    Operation("SetFrontSuspensionsSpringForce", &Self::SetFrontSuspensionsSpringForce);
    Operation("SetRearSuspensionsSpringForce", &Self::SetRearSuspensionsSpringForce);
    Operation("SetFrontSuspensionsSpringDamper", &Self::SetFrontSuspensionsSpringDamper);
    Operation("SetRearSuspensionsSpringDamper", &Self::SetRearSuspensionsSpringDamper);
    Operation("Repair", &Self::Repair);
}

namespace {

using Tuning = Torvex_VehicleUpgrade_CustomizationManager;
using TuningData = Torvex_CustomizationData;

constexpr float kSmokeAlpha = 0.35f;

// A number of the record, and where the wheels of one axle have it.
struct WheelSetting {
    float TuningData::*member;
    // A getter on the car rather than an axle, so one table serves every car; what it returns may
    // be empty and is tested by the callers.
    Ref<Torvex_Axle> (Torvex_MainComponent::*axle)();
    float& (*ofWheel)(Torvex_WheelCollider& wheel);
    bool reversed = false;  // it runs from 0 to 1, and the wheel counts from the other end

    // Its own inverse within 0 to 1, so Capture and Set can both use it: 0.3 goes to the wheel as
    // 0.7, and 0.7 read from the wheel is 0.3 again. Only reversed settings are clamped: 1.2
    // counts as 1 and reaches the wheel as 0.
    float Converted(float value) const { return reversed ? 1 - Clamp01(value) : value; }
};

// These return references so that one function serves both for reading in Capture and for writing
// in Set. The four that go through WheelCollider() need a wheel that has one.
float& CamberOf(Torvex_WheelCollider& wheel) { return wheel.camber; }
float& TargetOf(Torvex_WheelCollider& wheel) { return wheel.WheelCollider()->suspensionSpring.targetPosition; }
float& TravelOf(Torvex_WheelCollider& wheel) { return wheel.WheelCollider()->suspensionDistance; }
float& SpringOf(Torvex_WheelCollider& wheel) { return wheel.WheelCollider()->suspensionSpring.spring; }
float& DamperOf(Torvex_WheelCollider& wheel) { return wheel.WheelCollider()->suspensionSpring.damper; }

constexpr auto kFront = &Torvex_MainComponent::FrontAxle, kRear = &Torvex_MainComponent::RearAxle;
// Set looks its row up by member and uses the result without testing for a miss, so a number needs
// a row here before any setter may pass it.
constexpr WheelSetting kWheelSettings[] = {
    {&TuningData::cambersFront, kFront, CamberOf},
    {&TuningData::cambersRear, kRear, CamberOf},
    {&TuningData::suspensionTargetFront, kFront, TargetOf, true},
    {&TuningData::suspensionTargetRear, kRear, TargetOf, true},
    {&TuningData::suspensionDistanceFront, kFront, TravelOf},
    {&TuningData::suspensionDistanceRear, kRear, TravelOf},
    {&TuningData::suspensionSpringForceFront, kFront, SpringOf},
    {&TuningData::suspensionSpringForceRear, kRear, SpringOf},
    {&TuningData::suspensionDamperFront, kFront, DamperOf},
    {&TuningData::suspensionDamperRear, kRear, DamperOf},
};

}  // namespace

void Tuning::Initialize() {
    // On an inactive object nothing is captured or applied.
    if (IsObjectActive()) StartRoutine(InitializeLater());
}

Routine Tuning::InitializeLater() {
    co_await EndOfFrame();
    // Has to come before Apply, or the defaults would hold the chosen values instead of the car's
    // own. A later run leaves them alone, as they are initialized by then.
    Capture(customizationDataDefault);
    customizationData = Chosen().customizationData;
    // Does nothing to a record that came filled from the loadout. An unfilled one takes the car's
    // values, so that Apply writes those back instead of blank numbers.
    Capture(customizationData);
    Apply(customizationData);
}

void Tuning::Restore() {
    // Only matters when Restore comes before InitializeLater has run; otherwise the defaults are
    // already there.
    Capture(customizationDataDefault);
    customizationData = customizationDataDefault;
    // Goes through the setters, so the defaults also replace the choice in the loadout, and are
    // saved if the customizer saves by itself.
    Apply(customizationDataDefault);
}

void Tuning::Capture(Torvex_CustomizationData& into) {
    if (into.initialized || !CarController()) return;
    Torvex_CarController& car = *CarController();
    // Set whatever is found below. A field for which the car has no axle, lamp or particles keeps
    // the value it had.
    into.initialized = true;
    // The left wheel speaks for its axle. Set writes both sides, so a difference between left and
    // right does not survive an Apply.
    for (const WheelSetting& setting : kWheelSettings)
        if (const Ref<Torvex_Axle> axle = (car.*setting.axle)(); axle && axle->leftWheelCollider)
            into.*setting.member = setting.Converted(setting.ofWheel(*axle->leftWheelCollider));
    // The first headlight speaks for all of them.
    if (car.Lights())
        if (const auto headlights = car.Lights()->Headlights(); !headlights.empty())
            into.headlightColor = headlights[0]->GetLightColor();
    // There is no early exit, so the last wheel whose first particle entry exists decides the
    // colour.
    if (car.Particles())
        for (const Torvex_Particles::WheelParticles& wheel : car.Particles()->wheelParticles)
            if (!wheel.allWheelParticles.empty() && wheel.allWheelParticles[0])
                into.wheelSmokeColor = wheel.allWheelParticles[0]->SmokeColor();
}

// Takes a copy because the setters write into customizationData, which may be the very record
// passed in.
void Tuning::Apply(Torvex_CustomizationData data) {
    SetHeadlightsColor(data.headlightColor);
    SetSmokeColor(data.wheelSmokeColor);
    // Each call ends in Keep, as do the two colours above: a full Apply updates the loadout up to
    // twelve times, and saves as often when autoSave is on.
    for (const WheelSetting& setting : kWheelSettings) Set(setting.member, data.*setting.member);
}

void Tuning::Set(float Torvex_CustomizationData::*member, float value) {
    const WheelSetting& setting = *std::ranges::find(kWheelSettings, member, &WheelSetting::member);
    const Ref<Torvex_Axle> axle = CarController() ? ((*CarController()).*setting.axle)() : nullptr;
    // Without the axle the value is neither recorded nor kept, so the record does not claim what
    // the car never got.
    if (!axle) return;
    for (const Ref<Torvex_WheelCollider>& wheel : {axle->leftWheelCollider, axle->rightWheelCollider})
        if (wheel) setting.ofWheel(*wheel) = setting.Converted(value);
    // The record holds the value as given, not as converted: a front target of 0.3 stays 0.3 here
    // while both wheels get 0.7.
    customizationData.*member = value;
    Keep();
}

void Tuning::SetFrontCambers(float degrees) { Set(&TuningData::cambersFront, degrees); }
void Tuning::SetRearCambers(float degrees) { Set(&TuningData::cambersRear, degrees); }
void Tuning::SetFrontSuspensionsTargetPos(float target) { Set(&TuningData::suspensionTargetFront, target); }
void Tuning::SetRearSuspensionsTargetPos(float target) { Set(&TuningData::suspensionTargetRear, target); }
void Tuning::SetFrontSuspensionsDistances(float distance) { Set(&TuningData::suspensionDistanceFront, distance); }
void Tuning::SetRearSuspensionsDistances(float distance) { Set(&TuningData::suspensionDistanceRear, distance); }
void Tuning::SetFrontSuspensionsSpringForce(float force) { Set(&TuningData::suspensionSpringForceFront, force); }
void Tuning::SetRearSuspensionsSpringForce(float force) { Set(&TuningData::suspensionSpringForceRear, force); }
void Tuning::SetFrontSuspensionsSpringDamper(float damper) { Set(&TuningData::suspensionDamperFront, damper); }
void Tuning::SetRearSuspensionsSpringDamper(float damper) { Set(&TuningData::suspensionDamperRear, damper); }

void Tuning::SetAllSuspensionsTargetPos(float target) {
    SetFrontSuspensionsTargetPos(target);
    SetRearSuspensionsTargetPos(target);
}

void Tuning::SetHeadlightsColor(Color color) {
    // A car without lights leaves the recorded colour as it was.
    if (!CarController() || !CarController()->Lights()) return;
    for (const Ref<Torvex_Light>& headlight : CarController()->Lights()->Headlights()) headlight->SetLightColor(color);
    customizationData.headlightColor = color;
    Keep();
}

void Tuning::SetSmokeColor(Color color) {
    const Ref<Torvex_Particles> particles = CarController() ? CarController()->Particles() : nullptr;
    if (!particles || particles->wheelParticles.empty()) return;
    for (const Torvex_Particles::WheelParticles& wheel : particles->wheelParticles)
        for (const Ref<Torvex_WheelSlipParticles>& smoke : wheel.allWheelParticles) {
            if (!smoke) continue;
            // The caller's alpha is replaced. As color is this method's own copy, the record below
            // gets the same 0.35 once any smoke has been coloured.
            color.a = kSmokeAlpha;
            smoke->SetSmokeColor(color);
        }
    customizationData.wheelSmokeColor = color;
    Keep();
}

void Tuning::Repair() {
    // Only raises a flag. The damage component acts on it in its next Update, and a damaging
    // collision before then lowers it again.
    if (CarController() && CarController()->Damage()) CarController()->Damage()->repairNow = true;
}
