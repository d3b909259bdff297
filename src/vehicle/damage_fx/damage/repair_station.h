#pragma once

#include "vehicle/core/generic_component.h"

// A trigger that repairs the cars that drive into it.
class Torvex_RepairStation : public Torvex_GenericComponent {
public:
    void OnTriggerEnter(Collider& other);
};
