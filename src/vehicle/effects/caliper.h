#pragma once

#include "vehicle/core/generic_component.h"

class Torvex_WheelCollider;

// Keeps a brake caliper with its wheel: it steers and leans with it, but does not spin.
class Torvex_Caliper : public Torvex_GenericComponent {
public:
    Ref<Torvex_WheelCollider> wheelCollider;

    void Awake();
    void LateUpdate();

private:
    Ref<Transform> newPivot;
};
