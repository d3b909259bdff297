/*
 * Turns what changes or is flagged in a physics step into sound events, queued for a later frame.
 * The first Detect after construction or Forget only records the present state; later ones compare
 * with it and update it. Drain returns a view of the queue and resets its count, so the events
 * must be read before the next Enqueue writes over them.
 */
#include "vehicle/damage_fx/sound_fx/drivetrain_events.h"

#include "vehicle/core/car_controller.h"
#include "vehicle/drivetrain/engine.h"
#include "vehicle/drivetrain/gearbox.h"

float BoostShare(const Torvex_Engine& engine) {
    // 15 psi of at most 20 gives 0.75; an engine without a maximum gives 0 instead of a division
    // by zero.
    return engine.maxTurboChargePsi > 0 ? Clamp01(engine.turboChargePsi / engine.maxTurboChargePsi) : 0;
}

void DrivetrainEventLatch::Enqueue(EngineAudioEvent event, float data) {
    if (count < pending.size()) pending[count++] = {event, data};
}

void DrivetrainEventLatch::Seed(Torvex_CarController& car) {
    count = 0;
    lastCutFuel = car.Engine() && car.Engine()->cutFuel;
    if (const Torvex_Gearbox* gearbox = car.Gearbox().Get()) {
        lastGearState = gearbox->currentGearState.gearState;
        lastGearForAudio = gearbox->currentGear;
    }
    isSeeded = true;
}

void DrivetrainEventLatch::Detect(Torvex_CarController& car) {
    if (!isSeeded) return Seed(car);
    if (const Torvex_Engine* engine = car.Engine().Get()) {
        if (engine->turboCharged && engine->turboBlowOut) Enqueue(EngineAudioEvent::TurboBlowOff, BoostShare(*engine));
        WatchLimiter(*engine);
    }
    if (car.Gearbox()) WatchGears(*car.Gearbox());
}

// A cut that is held is heard half as often as a fresh one may be.
void DrivetrainEventLatch::WatchLimiter(const Torvex_Engine& engine) {
    const bool isHeld = std::exchange(lastCutFuel, engine.cutFuel);
    const float period = 1 / std::max(engine.revLimiterCutFrequency, 1.f);
    // At a cut frequency of 10 a fresh cut may sound 0.1 s after the last one, a held cut only
    // after 0.2 s.
    if (!engine.cutFuel || Time::Now() - lastLimiterFireTime < (isHeld ? 2 * period : period)) return;
    lastLimiterFireTime = Time::Now();
    Enqueue(EngineAudioEvent::LimiterCut);
}

// The neutral that a shift passes through is not heard.
void DrivetrainEventLatch::WatchGears(const Torvex_Gearbox& gearbox) {
    const GearState state = gearbox.currentGearState.gearState;
    // Both memories move on even during a shift. If neutral is still remembered when shiftingNow
    // clears, the gear that follows counts as new and gives one GearShift.
    const bool isNewState = std::exchange(lastGearState, state) != state;
    const bool isNewGear = std::exchange(lastGearForAudio, gearbox.currentGear) != gearbox.currentGear;
    if (gearbox.shiftingNow) return;
    if (isNewState && state == GearState::InReverseGear) Enqueue(EngineAudioEvent::GearEngageReverse);
    else if (isNewState && state == GearState::Neutral) Enqueue(EngineAudioEvent::GearEngageNeutral);
    else if (isNewState || isNewGear) Enqueue(EngineAudioEvent::GearShift);
}
