#pragma once

#include "vehicle/core/generic_component.h"

// A place that slows down every car within its trigger.
class Torvex_SpeedLimiter : public Torvex_GenericComponent {
public:
    void OnTriggerStay(Collider& other);
    void OnTriggerExit(Collider& other);

private:
    float defaultDrag = -1;
};
