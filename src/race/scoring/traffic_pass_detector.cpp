#include "race/scoring/traffic_pass_detector.h"

#include "vehicle_bridge/parts/other_car.h"

DESCRIBE(TrafficPassDetector) {
    FIELD(trafficLayer);
    FIELD(playerRigidbody).MayBeEmpty();
    FIELD(minPlayerSpeedKmh);
    FIELD(minSideDistance);
    FIELD(frontCutSideThreshold);
    FIELD(maxSideDistance);
    FIELD(debugLogs);
}

void TrafficPassDetector::Awake() {
    if (!playerRigidbody) playerRigidbody = GetInParents<RigidBody>();
    WatchOnly(*Get<Collider>(), trafficLayer);
}

void TrafficPassDetector::OnDisable() {
    activeEncounters.Clear();
    overlappingColliders.clear();
}

void TrafficPassDetector::Track(Collider& other) {
    if (!playerRigidbody || !IsBodyOf(other, trafficLayer)) return;
    const std::pair overlap(CarOf(other), Ref<Collider>(&other));
    Encounter& encounter = activeEncounters[overlap.first];
    encounter.Vehicle = overlap.first;
    if (!overlappingColliders.Contains(overlap)) overlappingColliders.push_back(overlap);
    if (SpeedKmhOf(*playerRigidbody) < minPlayerSpeedKmh) return;

    const Vector3 nearest = transform->ToLocal(other.ClosestPoint(transform->Position()));
    encounter.MinSideDistance = std::min(encounter.MinSideDistance, std::abs(nearest.x));
    const bool isAhead = nearest.z >= -0.001f;  // level counts, whatever the rounding
    if (!std::exchange(encounter.WasAhead, isAhead) || isAhead) return;

    TryLogSidePass(encounter);
    TryLogFrontCut(encounter);
    if (debugLogs && !encounter.SidePassLogged && !encounter.FrontCutLogged)
        LogWarning(Format("[TrafficPass] {0} gecisi mesafe disi, sayilmadi. Side: {1:F2}", encounter.Vehicle->object->name,
                          encounter.MinSideDistance));
}

void TrafficPassDetector::OnTriggerExit(Collider& other) {
    const Ref<Transform> car = CarOf(other);
    const Encounter* found = activeEncounters.Find(car);
    if (!found) return;
    overlappingColliders.Remove(std::pair(car, Ref<Collider>(&other)));
    if (std::ranges::any_of(overlappingColliders, [&](const auto& overlap) { return overlap.first == car; })) return;
    Encounter last = *found;
    activeEncounters.Remove(car);
    TryLogSidePass(last);
}

bool TrafficPassDetector::CameWithin(const Encounter& encounter, float distance) const {
    return encounter.MinSideDistance >= minSideDistance && encounter.MinSideDistance <= distance;
}

void TrafficPassDetector::TryLogSidePass(Encounter& encounter) {
    if (CameWithin(encounter, maxSideDistance) && !std::exchange(encounter.SidePassLogged, true))
        Tell(OnSidePass, "YANDAN GECIS!", encounter);
}

void TrafficPassDetector::TryLogFrontCut(Encounter& encounter) {
    if (CameWithin(encounter, frontCutSideThreshold) && !std::exchange(encounter.FrontCutLogged, true))
        Tell(OnFrontCut, "MAKAS!", encounter);
}

void TrafficPassDetector::Tell(Notice& notice, std::string_view what, const Encounter& encounter) {
    const float kmh = SpeedKmhOf(*playerRigidbody);
    if (debugLogs)
        LogWarning(Format("[TrafficPass] {0} {1} Side: {2:F2} Speed: {3:F1}", what, encounter.Vehicle->object->name,
                          encounter.MinSideDistance, kmh));
    notice(encounter.Vehicle, encounter.MinSideDistance, kmh);
}
