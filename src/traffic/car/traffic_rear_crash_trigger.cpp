#include "traffic/car/traffic_rear_crash_trigger.h"

#include "engine/assets/content.h"
#include "traffic/car/traffic_car.h"
#include "traffic/lanes/flat_geometry.h"
#include "vehicle_bridge/parts/other_car.h"

DESCRIBE(TrafficRearCrashTrigger) {
    FIELD(playerTag);
    FIELD(minRearDot);
    FIELD(maxSideDot);
}

// It lies on the road, which would be asked in every step where it meets the box.
void TrafficRearCrashTrigger::Awake() {
    if (const Ref<Collider> box = Get<Collider>()) WatchOnly(*box, {LayerMask({"Torvex_Vehicle", "ResetLayer"})});
}

void TrafficRearCrashTrigger::Start() { trafficCar = GetInParents<TrafficCar>(); }

void TrafficRearCrashTrigger::OnTriggerEnter(Collider& other) {
    const Transform& root = *other.transform->Root();
    if (other.IsTrigger() || root.object->tag != playerTag || !trafficCar) return;
    if (IsRealRearImpact(root)) trafficCar->PrepareForRearImpact(other.transform);
}

bool TrafficRearCrashTrigger::IsRealRearImpact(const Transform& playerRoot) const {
    const Transform& car = *trafficCar->transform;
    const Vector3 way = playerRoot.Position() - car.Position();
    if (!HasFlatDirection(way)) return false;
    return -Dot(FlatDirection(way), car.Forward()) >= minRearDot && std::abs(Dot(FlatDirection(way), car.Right())) <= maxSideDot;
}
