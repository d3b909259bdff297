#include "bench/autopilot/ghost_through_traffic.h"

#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "engine/physics/wheel_collider.h"
#include "traffic/car/traffic_car.h"

void GhostThroughTraffic::Begin(const SceneObject& car) {
    End();
    on = true;
    const int traffic = LayerNamed("Traffic"), vehicle = LayerNamed("Torvex_Vehicle"), wheel = LayerNamed("Torvex_WheelCollider");
    for (const int layer : {vehicle, wheel}) {
        if (Physics::AreLayersIgnored(layer, traffic)) continue;
        layers.push_back(layer);
        Physics::IgnoreLayers(layer, traffic);
    }
    for (const Ref<Collider>& collider : car.GetAllInChildren<Collider>(true))
        if (const int layer = collider->object->layer; !collider->IsTrigger() && layer != vehicle && layer != wheel)
            defaultLayerColliders.push_back(collider);
    LookForNewTraffic();
}

void GhostThroughTraffic::End() {
    StepBack();
    if (!on) return;
    for (const int layer : layers) Physics::IgnoreLayers(layer, LayerNamed("Traffic"), false);
    IgnorePairs(false);
    *this = {};
}

void GhostThroughTraffic::StepAside(const SceneObject& car) {
    StepBack();
    const auto stepAside = [this](const auto& part) {
        aside.emplace_back(part, part->layer);
        part->layer = LayerNamed("ResetLayer");
    };
    for (const Ref<Collider>& collider : car.GetAllInChildren<Collider>(true))
        if (!collider->IsTrigger() && collider->object->layer == LayerNamed("Torvex_Vehicle")) stepAside(collider->object);
    // They are no colliders, but feel for the ground: without this they stand on whoever drives through, and ride along.
    for (const Ref<WheelCollider>& wheel : car.GetAllInChildren<WheelCollider>(true))
        if (wheel->object->layer == LayerNamed("Torvex_WheelCollider")) stepAside(wheel->object);
}

void GhostThroughTraffic::StepBack() {
    for (const auto& [object, layer] : std::exchange(aside, {}))
        if (object) object->layer = layer;
}

void GhostThroughTraffic::LookForNewTraffic() {
    if (!on || defaultLayerColliders.empty() || Time::Now() < nextGhostCheck) return;
    nextGhostCheck = Time::Now() + 5;
    const int count = Scenes::FindAll<TrafficCar>(true).Count();
    if (count == ghostedTraffic) return;
    ghostedTraffic = count;
    IgnorePairs(true);
}

void GhostThroughTraffic::IgnorePairs(bool ignore) const {
    if (defaultLayerColliders.empty()) return;
    for (const Ref<TrafficCar>& car : Scenes::FindAll<TrafficCar>(true))
        for (const Ref<Collider>& theirs : car->GetAllInChildren<Collider>(true))
            for (const Ref<Collider>& own : defaultLayerColliders)
                if (own) Physics::IgnorePair(*own, *theirs, ignore);
}
