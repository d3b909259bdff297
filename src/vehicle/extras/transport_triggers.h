// Triggers that put a car elsewhere.
#pragma once

#include "vehicle/core/generic_component.h"

class Torvex_TransportOnTrigger : public Torvex_GenericComponent {
public:
    Ref<Transform> transportToHere;
    bool resetVelocity = true, resetRotation = true;

    void OnTriggerEnter(Collider& other);
};

// Its trailer comes along.
class Torvex_Teleporter : public Torvex_GenericComponent {
public:
    Ref<Transform> spawnPoint;

    void OnTriggerEnter(Collider& other);
};
