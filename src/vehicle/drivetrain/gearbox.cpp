/*
 * Turns the torque last received into torque for the differentials, once per FixedUpdate. A shift
 * takes two steps: ShiftToGear notes the wanted gear and a deadline, and LateUpdate calls EndShift
 * once that time has come. In between, unless the gear is overridden, FixedUpdate holds the state
 * at Neutral, so gearInput is 0 and no torque passes. Shifts by hand and automatic ones share this
 * path; OverrideGear goes round it and sets gear, input and state directly.
 */
#include "vehicle/drivetrain/gearbox.h"

#include "engine/time/clock.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/engine.h"

DESCRIBE(CurrentGearState) { FIELD(gearState); }
DESCRIBE(Torvex_Gearbox) {
    Order(-5);
    FIELD(gearRatios);
    FIELD(useDedicatedReverseRatio);
    FIELD(reverseGearRatio);
    FIELD(currentGearState);
    FIELD(defaultGearState);
    FIELD(shiftingTime);
    FIELD(maxSpeedToShiftReverse);
    FIELD(dontShiftTimer);
    FIELD(automaticTransmission);
    FIELD(transmissionType);
    FIELD(automaticGearSelector);
    FIELD(shiftThreshold);
    FIELD(shiftUpRPM);
    FIELD(shiftDownRPM);
    FIELD(outputEvent);
    Operation("ReceiveOutput", &Torvex_Gearbox::ReceiveOutput);
}

bool Torvex_Gearbox::JoinCar(Torvex_CarController& car) {
    car.Gearbox() = this;
    return true;
}

// --- ratios ---

float Torvex_Gearbox::CurrentGearRatio() const {
    // Has to come first: with no ratios the upper bound of the clamp below would be -1. Reverse
    // ignores currentGear and negates its ratio, which turns the torque round: -4.35 with the
    // default settings.
    if (gearRatios.empty()) return 0;
    return IsInReverseGear() ? -ReverseGearRatio()
                             : gearRatios[static_cast<size_t>(Clamp(currentGear, 0, gearRatios.Count() - 1))];
}
float Torvex_Gearbox::ReverseGearRatio() const {
    if (useDedicatedReverseRatio && reverseGearRatio > 0) return reverseGearRatio;
    return gearRatios.empty() ? 0 : gearRatios[0];
}

void Torvex_Gearbox::InitGears(int totalGears) {
    static const std::vector<List<float>> presets{{},
                                                  {1},
                                                  {2, 1},
                                                  {2, 1.5f, 1},
                                                  {2.86f, 1.62f, 1, 0.72f},
                                                  {4.23f, 2.52f, 1.66f, 1.22f, 1},
                                                  {4.35f, 2.5f, 1.66f, 1.23f, 1, 0.85f},
                                                  {4.5f, 2.5f, 1.66f, 1.23f, 1, 0.9f, 0.8f},
                                                  {4.6f, 2.5f, 1.86f, 1.43f, 1.23f, 1.05f, 0.9f, 0.72f}};
    // The count is the index of the preset. From 9 gears on the list holds that many zeros, which
    // pass no torque until they are filled in; a negative count gives an empty list.
    const auto count = static_cast<size_t>(std::max(totalGears, 0));
    gearRatios = count < presets.size() ? presets[count] : List<float>(std::vector<float>(count));
}

// Speed falls as the ratio rises: with a top speed of 240 and the default ratios, gear 0 reaches
// 240 / 4.35 * 0.85 = 46.9 and gear 5 the full 240. The list is a member that the next call
// overwrites.
const List<float>& Torvex_Gearbox::TargetSpeeds() {
    const float top = CarController() ? CarController()->maximumSpeed : 0;
    targetSpeeds.resize(gearRatios.size());
    // A gear without a ratio never moves the car.
    for (size_t gear = 0; gear < gearRatios.size(); ++gear)
        targetSpeeds[gear] = gearRatios[gear] != 0 ? top / gearRatios[gear] * LastForwardGearRatio() : 0;
    return targetSpeeds;
}

List<float> Torvex_Gearbox::GearRPMs() {
    List<float> speeds(std::vector<float>(gearRatios.size()));
    const Ref<Torvex_Engine> engine = CarController() ? CarController()->GetInChildren<Torvex_Engine>(true) : nullptr;
    // At a redline of 7000 a ratio of 4.35 gives 1609. Without an engine, or for a ratio of 0, the
    // entry stays 0.
    if (engine)
        for (size_t gear = 0; gear < gearRatios.size(); ++gear)
            if (gearRatios[gear] != 0) speeds[gear] = engine->maxEngineRPM / gearRatios[gear];
    return speeds;
}

// --- shifting ---

void Torvex_Gearbox::TakeGear(int gear) {
    if (gear == currentGear) return;
    currentGear = gear;
    OnGearChanged(gear);
}

void Torvex_Gearbox::ShiftToGear(int gear) {
    // The first request wins; others are dropped until EndShift. The gear's range is not checked
    // here, since EndShift clamps it.
    if (std::exchange(shiftingNow, true)) return;
    nextGear = gear;
    shiftingUntil = Time::Now() + shiftingTime;
}
void Torvex_Gearbox::LateUpdate() {
    if (shiftingNow && Time::Now() >= shiftingUntil) EndShift();
}
void Torvex_Gearbox::EndShift() {
    lastTimeShifted = 1;
    // The state is set before TakeGear so that listeners to OnGearChanged already read the new
    // one. Reverse clamps from -1 to gear 0, so going there from gear 0 raises no event.
    currentGearState.gearState = nextGear == -1 ? GearState::InReverseGear : GearState::InForwardGear;
    TakeGear(Clamp(nextGear, 0, std::max(gearRatios.Count() - 1, 0)));
    shiftingNow = false;
}

// The selector counts only in DNRP mode. Automatic upshifts pass through here too, by way of
// ShiftUp.
bool Torvex_Gearbox::MayShiftByHand(SemiAutomaticDNRPGear selector) const {
    return !shiftingNow && (transmissionType != TransmissionType::Automatic_DNRP || automaticGearSelector == selector);
}
void Torvex_Gearbox::ShiftUp() {
    if (forceToNGear || !MayShiftByHand(SemiAutomaticDNRPGear::D)) return;
    if (IsInReverseGear()) ShiftToGear(0);
    else if (currentGear < gearRatios.Count() - 1) ShiftToGear(currentGear + 1);
}
void Torvex_Gearbox::ShiftDown() {
    if (forceToNGear || !MayShiftByHand(SemiAutomaticDNRPGear::D)) return;
    // From gear 0 the next step down is reverse. In DNRP mode that step is refused, because this
    // method needs D and ShiftReverse needs R.
    if (currentGear > 0) ShiftToGear(currentGear - 1);
    else ShiftReverse();
}
void Torvex_Gearbox::ShiftReverse() {
    if (MayShiftByHand(SemiAutomaticDNRPGear::R) && CarController() && CarController()->speed <= maxSpeedToShiftReverse)
        ShiftToGear(-1);
}
void Torvex_Gearbox::ShiftToN() {
    if (shiftingNow) return;
    GearState& state = currentGearState.gearState;
    // Coming back leads to a forward gear, even if the car was in reverse before. In DNRP mode
    // FixedUpdate sets the state from the selector again.
    state = state == GearState::Neutral ? GearState::InForwardGear : GearState::Neutral;
}

void Torvex_Gearbox::OverrideGear(int targetGear, float targetGearInput, GearState gearState) {
    overrideGear = true;
    // Listeners are called here, before the new input and state are in place.
    TakeGear(targetGear);
    gearInput = targetGearInput;
    currentGearState.gearState = gearState;
}

// --- at work ---

void Torvex_Gearbox::Reload() {
    // Drops a shift under way, which LateUpdate would otherwise finish after the reset.
    shiftingNow = false;
    currentGearState.gearState = defaultGearState;
    lastTimeShifted = 0;
    TakeGear(0);
    gearInput = receivedTorqueAsNM = producedTorqueAsNM = 0;
}

void Torvex_Gearbox::Update() {
    if (lastTimeShifted > 0) lastTimeShifted -= Time::Delta();
    lastTimeShifted = Clamp(lastTimeShifted, 0, 10);
}

void Torvex_Gearbox::FixedUpdate() {
    if (!overrideGear) {
        GearState& state = currentGearState.gearState;
        if (transmissionType == TransmissionType::Automatic_DNRP) {
            switch (automaticGearSelector) {
                case SemiAutomaticDNRPGear::D: state = GearState::InForwardGear; break;
                case SemiAutomaticDNRPGear::N: state = GearState::Neutral; break;
                case SemiAutomaticDNRPGear::R: state = GearState::InReverseGear; break;
                case SemiAutomaticDNRPGear::P: state = GearState::Park; break;
            }
        }
        // The later a line, the stronger: reverse beats neutral when both are forced, and a
        // running shift beats both. Automatic comes before them so that a shift it starts cuts the
        // torque in this same step.
        if (transmissionType != TransmissionType::Manual && CarController()) Automatic(*CarController());
        if (forceToNGear) state = GearState::Neutral;
        if (forceToRGear) state = GearState::InReverseGear;
        if (shiftingNow) state = GearState::Neutral;
        gearInput = state == GearState::InReverseGear || state == GearState::InForwardGear ? 1 : 0;
    }
    Output();
}

void Torvex_Gearbox::Automatic(Torvex_CarController& car) {
    if (!dontShiftTimer) lastTimeShifted = 0;
    // Reverse is left only on request, not by the automatic.
    if (shiftingNow || lastTimeShifted > 0.02f || IsInReverseGear() || gearRatios.empty()) return;
    const List<float>& speeds = TargetSpeeds();
    if (currentGear > 0 && car.engineRPM <= shiftDownRPM) {
        // The lowest gear that still goes faster than the car does; the first one beyond all of them.
        const auto eligible = std::ranges::find_if(speeds, [&](float speed) { return speed > car.speed; });
        // May skip gears: at 60 km/h with the default ratios and a top speed of 240, gear 3 drops
        // straight to gear 1, whose target is 81.6.
        const int gear = eligible != speeds.end() ? static_cast<int>(eligible - speeds.begin()) : 0;
        if (gear != currentGear) ShiftToGear(gear);
    }
    const float needed = speeds[static_cast<size_t>(Clamp(currentGear, 0, speeds.Count() - 1))] * shiftThreshold;
    // Engine, wheels and car must all be fast enough, so wheels spinning on a slow car don't bring
    // a higher gear. Gear 0 needs 46.9 * 0.8 = 37.5 km/h by default. If a shift has just begun
    // above, ShiftUp refuses.
    if (car.engineRPM >= shiftUpRPM && car.wheelRPM2Speed >= needed && car.speed >= needed) ShiftUp();
}

void Torvex_Gearbox::Output() {
    producedTorqueAsNM = receivedTorqueAsNM * CurrentGearRatio() * gearInput;
    const int driven = CarController() ? CarController()->ActiveDifferentials() : 0;
    // 200 Nm in gear 0 become 870, or 435 for each of two differentials. With none driven the
    // share is 0, which avoids a division by zero, and the event still goes out.
    output.NM = driven > 0 ? producedTorqueAsNM / static_cast<float>(driven) : 0;
    outputEvent(output);
}
