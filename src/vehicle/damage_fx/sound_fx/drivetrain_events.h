#pragma once

#include "vehicle/core/drivetrain_types.h"

class Torvex_CarController;
class Torvex_Engine;
class Torvex_Gearbox;

enum class EngineAudioEvent : uint8_t { None, GearShift, GearEngageReverse, GearEngageNeutral, LimiterCut, TurboBlowOff };

// Keeps what the drivetrain shows for one physics step only, until a frame comes that can play it.
class DrivetrainEventLatch {
public:
    struct Latched {
        EngineAudioEvent event = EngineAudioEvent::None;
        float data = 0;  // of a blow-off: the share of the boost
    };

    void Detect(Torvex_CarController& car);  // each physics step
    void Seed(Torvex_CarController& car);    // takes things as they are now
    void Forget() { isSeeded = false; }
    void Enqueue(EngineAudioEvent event, float data = 0);  // dropped when it is full
    std::span<const Latched> Drain() { return std::span(pending).first(std::exchange(count, 0)); }

private:
    void WatchLimiter(const Torvex_Engine& engine);
    void WatchGears(const Torvex_Gearbox& gearbox);

    std::array<Latched, 8> pending;
    size_t count = 0;
    bool isSeeded = false;
    bool lastCutFuel = false;
    double lastLimiterFireTime = -10;
    GearState lastGearState = GearState::Park;
    int lastGearForAudio = 0;
};

float BoostShare(const Torvex_Engine& engine);  // of its turbo, 0 to 1
