#include "race_ai/perception/traffic_view.h"

#include "race_ai/core/rival_driver.h"
#include "race_ai/perception/collider_facts.h"
#include "traffic/car/traffic_car.h"
#include "traffic/spawning/traffic_controller.h"

namespace RaceAI {

namespace {
constexpr float kTouchingRange = 10;  // m
}

bool TrafficSighting::IsOncoming(Vector3 forward) const {
    if (car->IsCrashed()) return false;
    Vector3 direction;
    if (!car->TryGetLaneDirection(direction)) direction = car->transform->Forward();
    return Dot(direction, forward) < -0.5f;
}

Vector3 TrafficSighting::Velocity() const {
    return car->IsCrashed() && car->Body() ? car->Body()->Velocity() : car->transform->Forward() * car->EffectiveSpeed();
}

Footprint TrafficSighting::At(const LanePlace& place) const {
    const Vector3 nose = car->transform->Forward(), ahead = place.Ahead(), right = RightOf(ahead);
    return {Dot(position - place.point, right), place.distance, HalfExtent(nose, car->HalfLength, car->HalfWidth, right),
            HalfExtent(nose, car->HalfLength, car->HalfWidth, ahead), Dot(Velocity(), ahead)};
}

void TrafficView::Look() {
    constexpr float kRetryInterval = 0.5f;  // s
    all.clear();
    heededKnown = false;
    if (!controller && Time::Now() >= retryTime) {
        retryTime = Time::Now() + kRetryInterval;
        const Ref<Transform>& root = tuning.trafficRootOverride;
        controller = root ? root->GetInParents<TrafficController>() : Scenes::FindFirst<TrafficController>();
    }
    if (!controller) return;
    for (const Ref<TrafficCar>& car : controller->ActiveTrafficCars()) {
        if (!car || !car->IsActiveAndEnabled()) continue;
        const Vector3 position = car->transform->Position(), offset = position - driver.car.position;
        all.push_back({car.Get(), position, offset, offset.Length()});
    }
}

const std::vector<TrafficSighting>& TrafficView::Heeded() {
    if (std::exchange(heededKnown, true)) return heeded;
    heeded.clear();
    for (const TrafficSighting& other : all)
        if (!other.car->IsPhysicallySimulated() && !driver.ghost.Hides(other)) heeded.push_back(other);
    return heeded;
}

float TrafficView::LookAheadDistance() const {
    const float time = driver.IsPolice()
                           ? driver.Police().trafficLookAheadTime
                           : std::max(tuning.raceTrafficLookAheadTime, driver.planner.IsInUse() ? driver.planner.Horizon() : 0);
    return std::max(tuning.trafficLookAheadDistance, time * driver.car.SpeedKmh() / kKmhPerMps);
}

bool TrafficView::IsTouching() const {
    constexpr float kLengthMargin = 1.5f, kWidthMargin = 0.6f;
    const OwnCar& own = driver.car;
    return std::ranges::any_of(all, [&](const TrafficSighting& other) {
        return other.distance <= kTouchingRange &&
               std::abs(Dot(other.offset, own.forward)) < own.halfLength + other.car->HalfLength + kLengthMargin &&
               std::abs(Dot(other.offset, own.right)) < own.HalfWidth() + other.car->HalfWidth + kWidthMargin;
    });
}

Sides TrafficView::SideContacts(Vector3 right) const {
    const OwnCar& own = driver.car;
    const Vector3 forward = Cross(right, Vector3::Up());
    Sides sides;
    for (const TrafficSighting& other : all) {
        if (other.distance > kTouchingRange || std::abs(Dot(other.offset, forward)) >= own.halfLength + other.car->HalfLength)
            continue;
        const float lateral = Dot(other.offset, right), beyondSide = std::abs(lateral) - own.HalfWidth();
        if (beyondSide > 0 && beyondSide < other.car->HalfWidth) sides = sides | Sides::Of(lateral);
    }
    return sides;
}

bool TrafficView::IsCloseAhead() const {
    constexpr float kRange = 50, kOverlapMargin = 0.25f, kLeastGap = 8, kTime = 0.4f, kDeepestTouch = 0.6f;
    const OwnCar& own = driver.car;
    const Vector3 road = driver.lanes.FlatRoadForward();
    const float speed = Dot(own.Velocity(), road);
    return std::ranges::any_of(all, [&](const TrafficSighting& other) {
        if (other.distance > kRange || other.car->IsPhysicallySimulated()) return false;
        const float gap = Dot(other.offset, road) - own.halfLength - other.car->HalfLength;
        return gap >= -kDeepestTouch && gap < std::max(kLeastGap, (speed - other.car->EffectiveSpeed()) * kTime) &&
               std::abs(Dot(other.offset, RightOf(road))) < own.HalfWidth() + other.car->HalfWidth - kOverlapMargin;
    });
}

float TrafficView::Clearance(Vector3 direction) {
    if (!HasFlatDirection(direction)) return 1;
    const OwnCar& own = driver.car;
    const Vector3 axis = FlatDirection(direction);
    const float reach = driver.Police().crowdRamTrafficCheckDistance, tolerance = driver.Police().crowdRamTrafficLateralTolerance;
    const float ownExtent = HalfExtent(own.forward, own.halfLength, own.HalfWidth(), axis);
    float gap = kNoLimit;
    auto consider = [&](Vector3 offset, const Transform& other, float halfLength, float halfWidth) {
        if (Dot(offset, axis) <= 0 || std::abs(Dot(offset, RightOf(axis))) > tolerance) return;
        gap = std::min(gap, Dot(offset, axis) - ownExtent - HalfExtent(other.Forward(), halfLength, halfWidth, axis));
    };
    for (const TrafficSighting& other : Heeded())
        consider(other.offset, *other.car->transform, other.car->HalfLength, other.car->HalfWidth);
    driver.ForEachColleague([&](const OwnCar& other) {
        consider(other.body->Position() - own.position, *other.body->transform, other.halfLength, other.HalfWidth());
    });
    return SmoothStep(0, 1, InverseLerp(std::min(0.4f * reach, 2.5f), reach, gap));
}

}  // namespace RaceAI
