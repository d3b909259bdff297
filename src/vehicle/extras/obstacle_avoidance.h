#pragma once

#include "engine/assets/layer_set.h"
#include "engine/math/shapes.h"
#include "vehicle/core/component.h"

class NavMeshAgent;

// Watches what moves ahead of a car, and tells the Torvex_AI on its object how to get round it.
class Torvex_AIDynamicObstacleAvoidance : public Torvex_Component {
public:
    struct RiskAssessment {
        float collisionRisk = 0;    // 0 to 1
        float timeToCollision = 0;  // s; the largest float when they are not closing in
        Vector3 collisionPoint;
        Vector3 safeAvoidanceDirection;  // the car's right or its left
        float avoidanceUrgency = 0;      // 0 to 1
        bool canSafelyPass = false;
    };

    List<Ref<Transform>> possibleObstacles;
    bool autoDetectObstacles = true;  // that list is filled anew at each update
    LayerSet dynamicObstacleLayers;
    float detectionRadius = 10;       // m
    float predictionTime = 1;         // s
    float poolUpdateInterval = 0.2f;  // s; the suggestions stay in between
    float sampleSpacing = 1;          // m between the rays to an obstacle
    float maxSteerInput = 1, maxBrakeInput = 1;
    float emergencyBrakeDistance = 2;  // m
    float steerSensitivity = 2;
    float minSpeedThreshold = 0.5f;  // m/s
    float riskThreshold = 0.3f;
    float vehicleWidth = 2, vehicleLength = 4, safetyMargin = 0.5f;  // m

    // What it suggests, and why.
    float steerInput = 0, brakeInput = 0;
    List<RiskAssessment> risks;
    RiskAssessment highestRisk;

    void AddObstacle(const Ref<Transform>& obstacle);  // no trigger, and nothing of the car itself
    void RemoveObstacle(const Ref<Transform>& obstacle) { possibleObstacles.Remove(obstacle); }

    void Awake() override;
    void FixedUpdate();

private:
    struct ObstacleAnalysis {
        float distance = INFINITY;  // m; infinite: it is not in the way
        Vector3 avoidanceDirection;
    };
    void RefreshPool();
    void Suggest();
    float AvoidanceDistance() const;
    Vector3 PredictedPosition() const;
    Bounds CarBox(Vector3 at) const;
    RiskAssessment Assess(const Collider& obstacle) const;
    float TrajectoryRisk(Vector3 place, Vector3 itsVelocity, Vector3 extents) const;
    ObstacleAnalysis Analyse(const Collider& obstacle, float reach) const;
    std::optional<Vector3> MeanDirectionTo(const Collider& obstacle, float reach) const;
    float Clearance(Vector3 direction, float reach) const;

    Ref<NavMeshAgent> agent;
    float updateTimer = 0;
    std::vector<Ref<Collider>> hits{32};
    // Of the car, at this update.
    Vector3 position, velocity, right, forward;
};
