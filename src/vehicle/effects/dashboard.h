#pragma once

#include "vehicle/core/component.h"
#include "vehicle/core/generic_component.h"

// The simulation's dashboard canvas. It says when it is switched on and off.
class Torvex_UIManager : public Torvex_GenericComponent {
protected:
    Torvex_UIManager() = default;
};

// The dashboard inside a car.
class Torvex_Visual_Dashboard : public Torvex_Component {
protected:
    Torvex_Visual_Dashboard() = default;
    bool JoinCar(Torvex_CarController& car) override;
};
