#pragma once

#include "vehicle/core/component.h"
#include "vehicle/driving/inputs.h"

class NavMeshAgent;
class Torvex_AIBrakeZone;
class Torvex_AIDynamicObstacleAvoidance;
class Torvex_AIWaypointsContainer;

// Drives its car by itself: round a loop of waypoints, or after a target. It needs a navigation mesh under the car.
// The game's rivals have drivers of their own, in race_ai.
class Torvex_AI : public Torvex_Component {
public:
    enum class BehaviourType { FollowWaypoints, RaceWaypoints, FollowTarget, ChaseTarget };
    struct FutureState {
        Vector3 position;
        Quaternion rotation;
        Vector3 velocity, angularVelocity;
    };

    Ref<Torvex_AIDynamicObstacleAvoidance> obstacleAvoidance;  // none: the one on this object, if any
    BehaviourType behaviour = BehaviourType::RaceWaypoints;
    Ref<Torvex_AIWaypointsContainer> waypointsContainer;  // none: any that there is
    Ref<Transform> target;
    float waypointReachThreshold = 25;  // m
    float raceLookAhead = 36;           // m
    float roadGrip = 1.1f;              // g in bends
    float maxThrottle = 1, maxBrake = 1;
    float agressiveness = 2;     // 0 to 3
    float steerSensitivity = 3;  // for each radian
    float minLookAhead = 5;      // m
    float lookAheadPerKph = 0.25f;
    float kp = 0.2f, ki = 0.01f, kd = 0.02f;  // of the speed controller
    float followTargetDistance = 5;           // m
    float chasePredictionTime = 1;            // s, at most
    bool stopNow = false, reverseNow = false;
    bool checkStuck = true;
    bool stopAtEnd = false;  // at the last waypoint
    float brakeFeedForwardFactor = 0.25f;

    int currentWaypointIndex = 0;
    Ref<Torvex_AIBrakeZone> currentBrakeZone;
    Ref<Torvex_Inputs> inputs = New<Torvex_Inputs>();

    Ref<NavMeshAgent> Agent();  // made when there is none
    void Stop() { stopNow = true; }
    void Resume() { stopNow = false; }
    void EnteredBrakeZone(const Ref<Torvex_AIBrakeZone>& zone);
    void ExitedBrakeZone() { currentBrakeZone = nullptr; }
    void OnBehaviorChanged();
    int GetClosestWaypoint();  // those ahead come first
    FutureState PredictFutureState(float seconds);

    void OnEnable() override;
    Routine Start();
    void FixedUpdate();
    void OnDisable() override;
    void Reload() override;

protected:
    bool JoinCar(Torvex_CarController& car) override;

private:
    bool DrivesWaypoints() const { return behaviour <= BehaviourType::RaceWaypoints; }
    Vector3 CarPosition();
    void SetDestination(NavMeshAgent& agent);
    void PassReachedWaypoints();
    Vector3 WaypointLookAhead(float metres);
    Vector3 PathLookAhead(const List<Vector3>& corners, float metres);
    void ComputeControls(const NavMeshAgent& agent);
    void WorkPedals(float kmh, float targetKmh, float headingError);
    void HandleStuck();
    Routine BackOut();
    void AvoidObstacles();
    void ExchangeInputStates();

    BehaviourType previousBehaviour = behaviour;
    float stuckTimer = 0, pidIntegral = 0, lastSpeedError = 0;
    List<float> defaultSteerSpeedOfAxle;
    // The driver's aids that the car does not have at the moment: the AI's, or else the car's own.
    std::array<bool, 4> otherInputStates{false, true, false, false};
};
