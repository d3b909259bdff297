#include "traffic/spawning/traffic_pool.h"

#include "engine/math/random.h"
#include "engine/render/renderer.h"
#include "engine/time/clock.h"
#include "foundation/graphics/track_default_reflection.h"
#include "foundation/scenes/load_policy.h"
#include "traffic/spawning/list_order.h"
#include "vehicle_bridge/extras/traffic_car_paint.h"

DESCRIBE(TrafficVehicleEntry) {
    FIELD(prefab);
    FIELD(onlyRightLane);
}

DESCRIBE(TrafficVehicleGroup) {
    FIELD(groupName);
    FIELD(targetWeight);
    FIELD(vehicles);
}

DESCRIBE(TrafficFleet) {
    FIELD(vehicleGroups);
    FIELD(poolSizePerPrefab);
}

namespace {

bool IsFreeFor(const TrafficPoolItem& item, int group, bool laneIsRight) {
    return item.groupIndex == group && (laneIsRight || !item.onlyRightLane) && item.car && !item.car->IsActiveSelf();
}

void UseDefaultReflection(const SceneObject& vehicle, bool on) {
    for (const Ref<Renderer>& renderer : vehicle.GetAllInChildren<Renderer>(true))
        renderer->reflectionProbeUsage = on ? ReflectionProbeUsage::Off : ReflectionProbeUsage::Simple;
}

}  // namespace

List<TrafficPoolItem> TrafficPool::Templates() const {
    List<TrafficPoolItem> all;
    for (int group = 0; group < fleet.vehicleGroups.Count(); ++group)
        for (const TrafficVehicleEntry& entry : fleet.vehicleGroups[group].vehicles)
            if (entry.prefab) all.push_back({entry.prefab, group, entry.onlyRightLane});
    return all;
}

bool TrafficFleet::HasAnyVehiclePrefab() const {
    return std::ranges::any_of(vehicleGroups, [](const TrafficVehicleGroup& group) {
        return std::ranges::any_of(group.vehicles,
                                   [](const TrafficVehicleEntry& entry) { return static_cast<bool>(entry.prefab); });
    });
}

void TrafficPool::BuildPool() {
    poolItems.clear();
    deferredPoolRoutine.Stop();
    const int atOnce = LoadPolicy::TrafficPoolFirst > 0 ? std::min(LoadPolicy::TrafficPoolFirst, fleet.poolSizePerPrefab)
                                                        : fleet.poolSizePerPrefab;
    for (const TrafficPoolItem& original : Templates())
        for (int copy = 0; copy < atOnce; ++copy) AddPoolItem(original);
    Shuffle(poolItems);
    if (atOnce < fleet.poolSizePerPrefab) deferredPoolRoutine = owner.StartRoutine(BuildPoolDeferred(atOnce));
}

Routine TrafficPool::BuildPoolDeferred(int built) {
    const List<TrafficPoolItem> templates = Templates();
    double sliceStart = Time::Real();
    for (int copy = built; copy < fleet.poolSizePerPrefab; ++copy)
        for (const TrafficPoolItem& original : templates) {
            if (original.car) AddPoolItem(original);
            if ((Time::Real() - sliceStart) * 1000 < LoadPolicy::TrafficPoolSliceMs) continue;
            co_await NextFrame();
            sliceStart = Time::Real();
        }
}

void TrafficPool::AddPoolItem(const TrafficPoolItem& original) {
    const Ref<SceneObject> vehicle = CloneInactive(original.car, owner.transform);
    if (const Ref<TrafficCarPaint> paint = vehicle->Get<TrafficCarPaint>()) paint->ApplyRandomMaterial();
    if (TrackDefaultReflection::Active()) UseDefaultReflection(*vehicle, true);
    vehicle->SetActive(true);  // its parts wake now, not when it comes into the race
    vehicle->SetActive(false);
    poolItems.push_back({vehicle, original.groupIndex, original.onlyRightLane});
}

void TrafficPool::SetTrackDefaultReflection(bool on) {
    for (const TrafficPoolItem& item : poolItems)
        if (item.car) UseDefaultReflection(*item.car, on);
}

Ref<SceneObject> TrafficPool::GetPooledCar(bool laneIsRight) {
    const int group = GetMostNeededValidGroupIndex(laneIsRight);
    if (group < 0) return {};
    poolCandidates.clear();
    for (int i = 0; i < poolItems.Count(); ++i)
        if (IsFreeFor(poolItems[i], group, laneIsRight)) poolCandidates.push_back(i);
    return poolItems[poolCandidates[Random::Range(0, poolCandidates.Count())]].car;
}

int TrafficPool::GetMostNeededValidGroupIndex(bool laneIsRight) const {
    float totalWeight = 0;
    for (int group = 0; group < fleet.vehicleGroups.Count(); ++group)
        if (HasAvailableCarInGroup(group, laneIsRight)) totalWeight += std::max(fleet.vehicleGroups[group].targetWeight, 0.f);
    const float carsForWeight = static_cast<float>(CountOnRoad({}) + 1) / std::max(totalWeight, 1e-4f);

    int best = -1;
    float bestNeed = -INFINITY;
    for (int group = 0; group < fleet.vehicleGroups.Count(); ++group) {
        const float need = fleet.vehicleGroups[group].targetWeight * carsForWeight - static_cast<float>(CountOnRoad(group));
        if (need <= bestNeed || !HasAvailableCarInGroup(group, laneIsRight)) continue;
        bestNeed = need;
        best = group;
    }
    return best;
}

bool TrafficPool::HasAvailableCarInGroup(int group, bool laneIsRight) const {
    return std::ranges::any_of(poolItems, [&](const TrafficPoolItem& item) { return IsFreeFor(item, group, laneIsRight); });
}

int TrafficPool::CountOnRoad(std::optional<int> group) const {
    return static_cast<int>(std::ranges::count_if(poolItems, [&](const TrafficPoolItem& item) {
        return item.groupIndex == group.value_or(item.groupIndex) && item.car && item.car->IsActiveSelf();
    }));
}
