#include "vehicle/extras/transport_triggers.h"

#include "engine/physics/collider.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/torvex.h"

DESCRIBE(Torvex_TransportOnTrigger) {
    FIELD(transportToHere);
    FIELD(resetVelocity);
    FIELD(resetRotation);
}
DESCRIBE(Torvex_Teleporter) { FIELD(spawnPoint); }

static Ref<Torvex_CarController> CarWithBodywork(const Collider& collider) {
    return collider.IsTrigger() ? Ref<Torvex_CarController>() : collider.GetInParents<Torvex_CarController>();
}

void Torvex_TransportOnTrigger::OnTriggerEnter(Collider& other) {
    if (const Ref<Torvex_CarController> car = CarWithBodywork(other))
        Torvex::Transport(car, transportToHere->Position(),
                          resetRotation ? transportToHere->Rotation() : car->transform->Rotation(), resetVelocity);
}

void Torvex_Teleporter::OnTriggerEnter(Collider& other) {
    if (const Ref<Torvex_CarController> car = CarWithBodywork(other))
        Torvex::Transport(car, spawnPoint->Position(), spawnPoint->Rotation());
}
