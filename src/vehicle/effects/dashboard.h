#pragma once

#include "vehicle/core/generic_component.h"

// The simulation's dashboard canvas. It says when it is switched on and off.
class Torvex_UIManager : public Torvex_GenericComponent {
protected:
    Torvex_UIManager() = default;
};
