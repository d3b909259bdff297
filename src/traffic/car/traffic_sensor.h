#pragma once

#include <cfloat>

#include "engine/assets/layer_set.h"
#include "engine/objects/scene_object.h"
#include "traffic/car/speed_model.h"

class RigidBody;
class TrafficCar;

// A traffic car's eyes: now and then it looks for the nearest thing in its lane ahead, the player or anything else.
class TrafficSensor : public Component {
public:
    LayerSet detectionLayers;
    Vector3 sensorCenter, sensorSize = {1.5f, 1.5f, 3.88f};       // m; on a car it is wider, so that it sees round bends
    float halfAllowedWidth = 1.7f;                                // m to either side of the car's way
    float nearDetectInterval = 0.08f, farDetectInterval = 0.22f;  // s, by the distance from the player
    float detectionGracePeriod = 0.3f;                            // s for which it trusts what it no longer sees

    void Init();
    void ManualTick(float deltaTime, bool isNearPlayer);

    bool PlayerDetected() const { return seen.has_value(); }                         // anything at all
    float PlayerForwardDistance() const { return seen ? seen->distance : FLT_MAX; }  // m, smoothed
    float DetectedForwardSpeed() const { return seen ? seen->speed : 0; }            // m/s, smoothed
    float RawDetectedForwardSpeed() const { return seen ? std::max(last.speed, 0.f) : 0; }
    float EstimatedGap() const;  // m: the last measurement, carried on to now
    float TimeSinceLastRealDetection() const;
    const Ref<Transform>& DetectedTarget() const { return last.target; }
    const Ref<TrafficCar>& DetectedTrafficCar() const { return last.car; }
    std::optional<TrafficObstacle> Obstacle() const;

    void Awake();
    void OnDisable();

private:
    struct Sighting {
        float distance = FLT_MAX, speed = 0;
        Ref<Transform> target;
        Ref<TrafficCar> car;
    };
    struct Smoothed {
        float distance = 0, speed = 0;
    };

    void DetectObstacle();
    std::optional<Sighting> Measure(const Collider& collider) const;
    std::optional<float> DistanceInWay(Vector3 point) const;
    std::optional<float> DistanceToWreck(const TrafficCar& wreck) const;
    float LateralOf(Vector3 point) const;  // m to the right of the car's way
    Vector3 NearestPointOf(const Collider& collider, const TrafficCar* car) const;
    void ClearDetectionState();

    Ref<RigidBody> ownerRb;
    Ref<TrafficCar> ownerCar;
    std::optional<Smoothed> seen;
    Sighting last;
    Vector3 lastSeenFrom;
    double lastRealDetectionTime = -999;
    float detectTimer = 0;
};
