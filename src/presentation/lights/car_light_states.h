// What lamps ask the vehicle that they sit on, where no light controller drives them.
#pragma once

enum class TurnSignal { Off, Left, Right, Hazard };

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
