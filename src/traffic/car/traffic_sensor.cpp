#include "traffic/car/traffic_sensor.h"

#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "traffic/car/traffic_car.h"
#include "traffic/lanes/flat_geometry.h"

DESCRIBE(TrafficSensor) {
    FIELD(detectionLayers);
    FIELD(sensorCenter);
    FIELD(sensorSize);
    FIELD(halfAllowedWidth);
    FIELD(nearDetectInterval);
    FIELD(farDetectInterval);
    FIELD(detectionGracePeriod);
}

namespace {
constexpr float kCurveSearchHalfWidth = 6;                          // m
constexpr float kDistanceSmoothing = 0.2f, kSpeedSmoothing = 0.1f;  // share of the way, at each sighting
}  // namespace

void TrafficSensor::Awake() {
    ownerRb = GetInParents<RigidBody>();
    ownerCar = GetInParents<TrafficCar>();
}

void TrafficSensor::OnDisable() {
    Init();
    detectTimer = 0;
}

void TrafficSensor::Init() {
    ClearDetectionState();
    lastRealDetectionTime = -999;
}

void TrafficSensor::ClearDetectionState() {
    seen.reset();
    last = {};
}

void TrafficSensor::ManualTick(float deltaTime, bool isNearPlayer) {
    detectTimer -= deltaTime;
    if (detectTimer > 0) return;
    detectTimer = std::max(isNearPlayer ? nearDetectInterval : farDetectInterval, 0.01f);
    DetectObstacle();
}

void TrafficSensor::DetectObstacle() {
    Vector3 halfSize = sensorSize * transform->Scale() / 2;
    if (ownerCar) halfSize.x = std::max(halfSize.x, kCurveSearchHalfWidth);
    std::array<Ref<Collider>, 32> found;
    const int count =
        Physics::OverlapBox(transform->ToWorld(sensorCenter), halfSize, transform->Rotation(), found, detectionLayers);

    Sighting nearest;
    for (const Ref<Collider>& collider : std::span(found).first(count))
        if (const std::optional<Sighting> sighting = Measure(*collider); sighting && sighting->distance < nearest.distance)
            nearest = *sighting;
    if (!nearest.target) {
        if (TimeSinceLastRealDetection() > detectionGracePeriod) ClearDetectionState();
        return;
    }
    last = nearest;
    lastSeenFrom = transform->Position();
    lastRealDetectionTime = Time::Now();
    if (!seen) seen = Smoothed{last.distance, std::max(last.speed, 0.f)};
    seen->distance = Lerp(seen->distance, last.distance, kDistanceSmoothing);
    seen->speed = Lerp(seen->speed, RawDetectedForwardSpeed(), kSpeedSmoothing);
}

std::optional<TrafficSensor::Sighting> TrafficSensor::Measure(const Collider& collider) const {
    const RigidBody* body = collider.AttachedBody();
    if (collider.transform->IsChildOf(transform) || (body && ownerRb == body)) return {};
    const Ref<TrafficCar> car = collider.GetInParents<TrafficCar>();
    const bool isWreck = car && car->IsPhysicallySimulated();
    const std::optional<float> distance =
        isWreck ? DistanceToWreck(*car) : DistanceInWay(NearestPointOf(collider, car.Get()));
    if (!distance || *distance < -1) return {};
    const float speed = car && !isWreck ? car->EffectiveSpeed() : body ? FlatDot(body->Velocity(), transform->Forward()) : 0;
    return Sighting{std::max(*distance, 0.f), speed, collider.transform, car};
}

float TrafficSensor::LateralOf(Vector3 point) const {
    float lateral = 0;
    return ownerCar && ownerCar->TryGetLateralFromOwnLane(point, lateral) ? lateral : transform->ToLocal(point).x;
}

std::optional<float> TrafficSensor::DistanceInWay(Vector3 point) const {
    return std::abs(LateralOf(point)) <= halfAllowedWidth ? std::optional(transform->ToLocal(point).z) : std::nullopt;
}

// It may lie across the road, with its nearest corner beside the car's way: what counts is as much of its sides as lies in it.
std::optional<float> TrafficSensor::DistanceToWreck(const TrafficCar& wreck) const {
    const Vector3 middle = wreck.transform->Position(), along = wreck.transform->Forward() * wreck.HalfLength,
                  across = wreck.transform->Right() * wreck.HalfWidth;
    const std::array corners{middle + along + across, middle + along - across, middle - along - across, middle - along + across};
    std::optional<float> nearest;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vector3 from = corners[i], to = corners[(i + 1) % corners.size()];
        const float left = LateralOf(from), right = LateralOf(to);
        if (std::max(left, right) < -halfAllowedWidth || std::min(left, right) > halfAllowedWidth) continue;
        for (const float edge : {-halfAllowedWidth, halfAllowedWidth}) {
            const float distance = transform->ToLocal(Lerp(from, to, InverseLerp(left, right, edge))).z;
            nearest = std::min(nearest.value_or(distance), distance);
        }
    }
    return nearest;
}

// Not by its bounds: where the road runs askew of the world's axes, those of a car reach into the next lane.
Vector3 TrafficSensor::NearestPointOf(const Collider& collider, const TrafficCar* car) const {
    const Vector3 eye = transform->Position();
    if (!car) return collider.ClosestPoint(eye);
    const Vector3 middle = car->transform->Position(), forward = FlatDirection(car->transform->Forward()),
                  right = RightOf(forward);
    const Vector3 point = middle + forward * Clamp(Dot(eye - middle, forward), -car->HalfLength, car->HalfLength) +
                          right * Clamp(Dot(eye - middle, right), -car->HalfWidth, car->HalfWidth);
    return {point.x, collider.GetBounds().ClosestPoint(eye).y, point.z};
}

float TrafficSensor::EstimatedGap() const {
    if (!seen) return FLT_MAX;
    const float ownTravel = Dot(transform->Position() - lastSeenFrom, transform->Forward());
    return last.distance - ownTravel + RawDetectedForwardSpeed() * TimeSinceLastRealDetection();
}

float TrafficSensor::TimeSinceLastRealDetection() const { return static_cast<float>(Time::Now() - lastRealDetectionTime); }

std::optional<TrafficObstacle> TrafficSensor::Obstacle() const {
    if (!seen) return {};
    return TrafficObstacle{seen->distance, EstimatedGap(), seen->speed, RawDetectedForwardSpeed()};
}
