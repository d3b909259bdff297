#pragma once

#include "vehicle/core/component.h"

// Leans the visible body of a car in bends.
class Torvex_BodyTilt : public Torvex_Component {
protected:
    Torvex_BodyTilt() = default;
    bool JoinCar(Torvex_CarController& car) override;
};
