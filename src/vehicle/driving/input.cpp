/*
 * Makes the car's six input values out of a driver's record once per frame. Update chooses the
 * record, applies the dead zones, lets the aids change the result and then adds cruise control and
 * hill start, so a later step works on what the earlier ones left. Some aids look at the record
 * itself instead, to know what the driver's foot really does. The record is shared by reference
 * with whoever supplied it, while the finished values belong to this component.
 */
#include "vehicle/driving/input.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/core/mean.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/gearbox.h"
#include "vehicle/drivetrain/wheel_collider.h"
#include "vehicle/driving/input_manager.h"

DESCRIBE(Torvex_Input) {
    FIELD(drivingKeysOnly);
    FIELD(overrideExternalInputs);
    FIELD(steeringCurve);
    FIELD(steeringLimiter);
    FIELD(counterSteering);
    FIELD(counterSteerFactor);
    FIELD(autoReverse);
    FIELD(inverseThrottleBrakeOnReverse);
    FIELD(cutThrottleWhenShifting);
    FIELD(hillStartAssist);
    FIELD(hillStartMinSlope);
    FIELD(hillStartSpeedThreshold);
    FIELD(hillStartReleaseThrottle);
    FIELD(cruiseControl);
    FIELD(cruiseTargetSpeed);
    FIELD(cruiseThrottleGain);
    FIELD(applyBrakeOnDisable);
    FIELD(applyHandBrakeOnDisable);
    FIELD(steeringDeadzone);
    FIELD(throttleDeadzone);
    FIELD(brakeDeadzone);
    FIELD(handbrakeDeadzone);
    FIELD(nosDeadzone);
    FIELD(clutchDeadzone);
}

namespace {

constexpr float kStandstill = 3;        // km/h within which the direction can change
constexpr float kReversePedal = 0.75f;  // braking harder than this at a standstill means backwards

// Small values count as nothing; the rest is stretched to the full range.
float WithDeadzone(float value, float zone) {
    // Written as a negation so that NaN ends up as nothing too. With a zone of 0.05 an input of
    // 0.525 becomes 0.5, and 1 stays 1; subtracting the zone avoids a jump at its edge. The zone
    // has to be below 1.
    if (!(std::abs(value) >= zone)) return 0;
    return std::copysign((std::abs(value) - zone) / (1 - zone), value);
}

}  // namespace

// Linear between the keys: at 50 km/h 0.6 of the steering is left.
Curve Torvex_Input::DefaultSteeringCurve() { return Curve::Linear({{0, 1}, {100, 0.2f}, {200, 0.15f}}); }

bool Torvex_Input::JoinCar(Torvex_CarController& car) { return car.Inputs() = this, true; }

void Torvex_Input::OnEnable() {
    Torvex_Component::OnEnable();
    if (const Ref<Torvex_CarController>& car = CarController()) {
        // Remembered so that the first Update doesn't take the present state for a change of
        // driver and throw the record away.
        oldCanControl = car->canControl;
        oldExternalControl = car->externalControl;
    }
    Listen(true);
}
void Torvex_Input::OnDisable() {
    Torvex_Component::OnDisable();
    Listen(false);
}

void Torvex_Input::OverrideInputs(const Ref<Torvex_Inputs>& record) {
    inputs = record;
    overridePlayerInputs = true;
}
void Torvex_Input::ResetInputs() {
    // A new record instead of zeros in the old one, which may still be in the hands of the input
    // manager or an outside driver.
    inputs = New<Torvex_Inputs>();
    throttleInput = steerInput = brakeInput = handbrakeInput = clutchInput = nosInput = 0;
}
void Torvex_Input::SetCruiseControl(bool on, float targetSpeed) {
    cruiseControl = on;
    cruiseTargetSpeed = std::max(targetSpeed, 0.f);
}

void Torvex_Input::Update() {
    if (!CarController()) return;
    Torvex_CarController& car = *CarController();

    // What the last driver did is not for the next one.
    if (car.canControl != oldCanControl || car.externalControl != oldExternalControl) inputs = New<Torvex_Inputs>();
    oldCanControl = car.canControl;
    oldExternalControl = car.externalControl;
    if (!overridePlayerInputs && car.IsControllableByPlayer()) inputs = Torvex_InputManager::Instance()->GetInputs();

    if (inputs) {
        throttleInput = WithDeadzone(inputs->throttleInput, throttleDeadzone);
        brakeInput = WithDeadzone(inputs->brakeInput, brakeDeadzone);
        steerInput = WithDeadzone(inputs->steerInput, steeringDeadzone);
        clutchInput = drivingKeysOnly ? 0 : WithDeadzone(inputs->clutchInput, clutchDeadzone);
        handbrakeInput = WithDeadzone(inputs->handbrakeInput, handbrakeDeadzone);
        nosInput = WithDeadzone(inputs->nosInput, nosDeadzone);
    }
    if (!overrideExternalInputs) VehicleAids(car);
    // These two run even without the other aids. Hill start comes last because it looks at the
    // throttle: what cruise control adds can release the brakes as well.
    CruiseControl(car);
    HillStart(car);
}

// --- what the car does for its driver ---

void Torvex_Input::VehicleAids(Torvex_CarController& car) {
    const Ref<Torvex_Gearbox>& gearbox = car.Gearbox();
    const bool automatic = gearbox && gearbox->transmissionType == TransmissionType::Automatic;
    // AutoReverse uses the gearbox unchecked; this condition makes sure that there is one.
    if (automatic && autoReverse) AutoReverse(car);
    if (cutThrottleWhenShifting && car.shiftingNow) throttleInput = 0;
    if (inverseThrottleBrakeOnReverse && car.reversingNow && (!gearbox || automatic) && inputs) {
        throttleInput = inputs->brakeInput;
        brakeInput = inputs->throttleInput;
    }
    if (counterSteering) CounterSteer(car);
    if (steeringLimiter && car.absoluteSpeed() >= 15) LimitSteering(car);
    // Comes after the other steering aids, so it scales what they added too.
    if (!steeringCurve.Keys().empty()) steerInput *= steeringCurve.At(car.absoluteSpeed());
}

void Torvex_Input::AutoReverse(Torvex_CarController& car) {
    if (car.shiftingNow) return;
    // Also taken while the car is already in reverse, so a pedal that stays down doesn't shift it
    // back to gear 0. Once released, at -10 km/h nothing happens until the car has slowed to -3.
    if (car.speed <= kStandstill && inputs && inputs->brakeInput >= kReversePedal) {
        if (!car.reversingNow) car.Gearbox()->ShiftReverse();
    } else if (car.speed >= -kStandstill && car.reversingNow) {
        car.Gearbox()->ShiftToGear(0);
    }
}

void Torvex_Input::CounterSteer(Torvex_CarController& car) {
    Mean slip;
    if (const Ref<Torvex_Axle> front = car.FrontAxle())
        for (const Ref<Torvex_WheelCollider>* wheel : {&front->leftWheelCollider, &front->rightWheelCollider})
            if (*wheel) slip.Add((*wheel)->SidewaysSlip());
    const float counter = Clamp(slip.Get() * counterSteerFactor, -1, 1);
    // Fills just the room that the driver leaves: a slip of 0.4 at a factor of 0.5 gives 0.2,
    // which turns a steering of 0.5 into 0.6. At full lock nothing is added.
    steerInput += counter * (1 - std::abs(steerInput));
    if (std::abs(steerInput) < 0.02f) steerInput = 0;
}

// Tyres that slide already gain nothing from being turned further.
void Torvex_Input::LimitSteering(Torvex_CarController& car) {
    Mean slip;
    for (const Ref<Torvex_WheelCollider>& wheel : car.AllWheelColliders())
        if (wheel && wheel->WheelCollider() && std::abs(wheel->WheelCollider()->steerAngle) >= 0.05f)
            slip.Add(wheel->SidewaysSlip());
    // A slip of 0.3 leaves 0.7 towards one side, chosen by its sign; the other side stays free for
    // steering out of the slide.
    const float limit = 1 - std::min(std::abs(slip.Get()), 1.f);
    if (slip.Get() > 0) steerInput = Clamp(steerInput, -limit, 1);
    else if (slip.Get() < 0) steerInput = Clamp(steerInput, -1, limit);
}

void Torvex_Input::CruiseControl(const Torvex_CarController& car) {
    if (!cruiseControl) return;
    // Touching the brake switches it off for good, not just while the pedal is down.
    if (inputs && inputs->brakeInput >= 0.1f) cruiseControl = false;
    else if (car.direction == 1 && !car.shiftingNow)
        throttleInput = std::max(throttleInput, Clamp01((cruiseTargetSpeed - car.speed) * cruiseThrottleGain));
}

void Torvex_Input::HillStart(Torvex_CarController& car) {
    const bool mayHold = hillStartAssist && car.absoluteSpeed() <= hillStartSpeedThreshold && car.IsGrounded() &&
                         car.direction == 1 && throttleInput < hillStartReleaseThrottle;
    if (!mayHold) {
        hillHoldActive = false;
        return;
    }
    const float slope = std::abs(std::asin(Clamp(car.transform->Forward().y, -1, 1))) * kToDegrees;
    // Uphill and downhill count alike. Once set, the hold outlasts a slope that gets flatter,
    // until one of the conditions above fails.
    if (slope >= hillStartMinSlope) hillHoldActive = true;
    if (hillHoldActive) brakeInput = std::max(brakeInput, 1.f);
}
