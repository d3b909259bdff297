#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"

class CarComponentController;

// Puts a car to rest that is shown outside a race: no driver, no exhaust, and no simulation once its springs have settled.
class CarComponentManager : public Component {
public:
    List<Ref<Transform>> exhaustTRs;
    Ref<Transform> driver;

    void Awake();
    void OnEnable();
    void OnDisable();

private:
    Routine DisableDravikComponents();
    void OnEnableAndDisableDravikCarControllerFor1Frame();

    bool isRaceScene = false;
    Ref<CarComponentController> carComponentController;
    Subscriptions subscriptions{this};
};
