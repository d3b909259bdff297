#pragma once

#include "vehicle/core/component.h"

// Drives its car by itself.
class Torvex_AI : public Torvex_Component {
protected:
    Torvex_AI() = default;
    bool JoinCar(Torvex_CarController& car) override;
};
