#pragma once

#include "cars/spawning/car_component_controller.h"
#include "foundation/events/subscriptions.h"
#include "vehicle_bridge/assists/lane_graph.h"

class IDravikProxy;

// The setting "lane assist": adds a little steering towards a point ahead in the lane that the car is following. It gives way as
// the player steers harder.
class Torvex_RoadPathLaneAssist : public Component, public ICarComponent {
public:
    Ref<Transform> laneRoot;  // found by its tag
    bool rebuildLaneRootOnStart = true;
    bool includeInactiveLaneObjects = true;
    bool laneFollowEnabled = true;  // follows the setting

    // How much
    float laneFollowStrength = 0.16f;
    float laneFollowWhileInputMultiplier = 0.45f;  // of that while the player steers gently
    float fullLockFollowMultiplier = 0.12f;        // and at full lock
    float maxExternalAssist = 0.2f;                // of full lock
    float assistSmoothTime = 0.1f;                 // s
    float headingAngleForFullAssist = 22;          // degrees
    float maxHeadingAngleLimit = 75;               // degrees beyond which it gives up
    float inputDeadzone = 0.08f;
    float strongInputThresholdLowSpeed = 0.1f, strongInputThresholdHighSpeed = 0.22f;

    // Where to
    float lookAheadDistanceLowSpeed = 10, lookAheadDistanceHighSpeed = 50;  // m
    float lookAheadSpeedRangeStartKmh = 30, lookAheadSpeedRangeEndKmh = 290;

    // Which lane: the piece with the lowest score
    float maxReferenceDistance = 35;  // m
    float minForwardDot = -0.15f;     // pieces further behind do not count
    float directionWeight = 2.75f, forwardWeight = 2, distanceWeight = 0.045f;
    bool filterLaneByDirection = false;
    float sameDirectionDotThreshold = 0.25f;

    bool drawDebug = false;  // lines to the chosen piece and the point ahead
    bool verboseDebug = false;
    int debugEveryNFrames = 10;

    static bool GetSavedLaneAssistSetting();
    void ApplyLaneAssistSetting(bool isOn);
    void RebuildLaneRootGraph();

    float HeadingBias(Vector3 forward, Vector3 toTarget) const;  // -1 to 1, positive to the right
    float InputMultiplier(float steerInput, float speedKmh) const;
    float LookAheadDistance(float speedKmh) const;

    bool IsRaceSceneOnly() const override { return true; }
    bool ShouldWork() const override { return true; }
    void Init(const Ref<CarComponentController>& controller, bool isRaceScene) override;
    void OnEnableInit() override {}
    void OnDisableInit() override {}

    void OnEnable();
    void Start();
    void LateUpdate();
    void OnDisable();

private:
    float SpeedShare(float speedKmh) const;
    float WantedCorrection() const;
    std::optional<LaneGraph::Place> BestReference(Vector3 forward) const;
    std::optional<float> Score(const LaneGraph::Place& place, Vector3 forward) const;
    bool LogsNow() const;
    void OnRaceEnd() { rollsOut = true; }

    LaneGraph graph;
    Ref<IDravikProxy> dravikProxy;
    float assist = 0, assistVelocity = 0;
    bool rollsOut = false;
    Subscriptions subscriptions{this};
};
