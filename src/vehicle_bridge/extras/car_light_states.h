// The states of lamps, and what they ask the vehicle that they sit on where no light controller drives them.
#pragma once

#include "engine/math/numbers.h"

enum class TurnSignal { Off, Left, Right, Hazard };
enum class SirenGroup { Left, Right, Centre, Extra };

constexpr bool BlinksLeft(TurnSignal signal) { return signal == TurnSignal::Left || signal == TurnSignal::Hazard; }
constexpr bool BlinksRight(TurnSignal signal) { return signal == TurnSignal::Right || signal == TurnSignal::Hazard; }

// Phases go in whole steps of a cycle, so that a few bits tell a shader exactly what the lamps know.
inline int PhaseStep(double phase, int steps) { return Clamp(FloorToInt((phase - std::floor(phase)) * steps), 0, steps - 1); }
inline float SteppedPhase(double phase, int steps) {
    return static_cast<float>(PhaseStep(phase, steps)) / static_cast<float>(steps);
}

class ICarLightBrakeState {
public:
    virtual ~ICarLightBrakeState() = default;
    virtual bool IsBraking() const = 0;
};

class ICarLightSignalState {
public:
    virtual ~ICarLightSignalState() = default;
    virtual TurnSignal Signal() const = 0;
};
