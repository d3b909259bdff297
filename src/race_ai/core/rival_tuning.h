// How one computer-driven car drives. "race..." holds for rivals only; where RivalCommonSettings has a "brave..." of the same
// name, this is the value at no bravery. Scores and costs have no unit.
#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class Transform;

struct LaneWaypointLimit {
    std::string laneName;
    int maxWaypointCount = 0;
};

struct RivalTuning {
    // Lanes
    Ref<Transform> laneRootOverride;     // in place of the object tagged "LaneRoot"
    int minimumLaneWaypointCount = 250;  // shorter lanes are ignored
    List<LaneWaypointLimit> laneWaypointLimits;
    float stablePathReprojectInterval = 0.15f;  // s
    float localProjectionBehindWindow = 40;     // m
    float localProjectionAheadWindow = 80;      // m
    float localProjectionMaxDistance = 40;      // m
    float reanchorThreshold = 5;                // m beside its lane at which the car takes the next one for its own
    float sameDirectionMinDot = 0.75f;
    float laneAlignmentTolerance = 6;           // m
    float maxNeighbourLaneLateralDistance = 8;  // m

    // Speed
    float maxSpeedReductionFraction = 0;
    float accelerationTimeToMaxSpeed = 6, decelerationTimeFromMaxSpeed = 3;           // s
    float raceAccelerationTimeToMaxSpeed = 20, raceDecelerationTimeFromMaxSpeed = 6;  // s
    float roadGrip = 5;                                                               // g
    float curveProbeDistance = 35;                                                    // m
    float rubberBandCatchUpStartDistance = 7, rubberBandCatchUpFullDistance = 42;     // m behind the player
    float rubberBandCatchUpSpeedBonusKmh = 28;
    float rubberBandCatchUpMaxSpeedMultiplier = 1.12f;

    // Following: each zone is the larger of its distance in m and its time gap in s
    float followStartDistance = 30, followStartTimeGap = 1;
    float followTargetDistance = 12, followTargetTimeGap = 0.3f;
    float followEmergencyDistance = 3.5f, followEmergencyTimeGap = 0.12f;
    float followSpeedBufferKmh = 2;
    float absoluteMinimumGap = 1.25f;   // m
    float followBrakeDeceleration = 7;  // m/s², without a brake capability; 0 switches stopping distances off
    float raceEmergencyFloorDropKmh = 20;

    // Dropping back when boxed in
    float holdBreakDelay = 2.5f, raceHoldBreakDelay = 1;  // s
    float holdBreakSpeedDropKmh = 12, raceHoldBreakSpeedDropKmh = 10;
    float holdBreakSpeedBandKmh = 8, raceHoldBreakSpeedBandKmh = 15;
    float raceHoldBreakMaxGap = 15;  // m

    // The start
    float raceStartLaunchDuration = 4;       // s
    float raceLaunchMatchAcceleration = 15;  // m/s² towards the player's speed
    float raceLaunchTorqueBoost = 2;
    bool raceLaunchSyncOnce = true;  // takes the player's speed when he begins to roll
    bool raceLaunchSyncWheels = true;
    float raceLaunchMaxSpeedOverPlayerKmh = 5;
    float racePreStartHoldLeadMeters = 10;  // 0: no hold

    // Steering
    float lookAheadDistanceMin = 10, lookAheadDistanceMax = 35;  // m
    float lookAheadSpeedKmhForMax = 260;
    float steerGain = 2.2f;
    float steerSmooth = 4;  // per s
    float axleSteerSpeed = 10;
    float yawDampingFactor = 0.2f;
    bool compensateTorvexSteerProcessing = true;
    bool yawDampingRelativeToRoad = true;
    float roadYawCurvatureWindow = 25;                                                             // m
    float fallbackWheelbase = 2.6f, fallbackVehicleWidth = 1.9f, fallbackVehicleHalfLength = 2.3f;  // m

    // Getting free
    float stuckSpeedThresholdKmh = 2;
    float stuckTriggerTime = 2, stuckReverseDuration = 0.8f, maxReverseRecoverDuration = 3;  // s
    float unstickPushForce = 14;                                                             // m/s²
    float misalignedHeadingThresholdDeg = 50;

    // What helps the tyres
    float lateralVelocityGain = 7;      // per s
    float maxLateralSpeed = 15;         // m/s
    float maxLateralAcceleration = 17;  // m/s²
    float yawAssistTorque = 2.25f;
    float physicsAssistFadeStartSpeedKmh = 15, physicsAssistFullSpeedKmh = 30;
    float maxCrabAngleDeg = 26;

    // Taking knocks
    float raceImpactLateralThreshold = 0.8f;  // m/s in one step
    float raceImpactYawThreshold = 0.25f;     // rad/s in one step
    float raceImpactAbsorb = 0.9f;
    float raceSpinGuardTime = 1.2f;  // s
    float raceSpinGuardDamping = 12;
    float raceScrapeMaxDeceleration = 2;  // m/s²
    float raceAntiRollStartDeg = 8, raceAntiRollTorque = 40, raceAntiRollDamping = 8;

    // What it sees
    uint32_t vehicleDetectionLayers = 1 << 14 | 1 << 20 | 1 << 24;
    uint32_t staticObstacleLayers = 1 << 0 | 1 << 17 | 1 << 18;
    float staticObstacleMaxSize = 8, staticObstacleMinHeight = 0.2f, staticObstacleMargin = 0.3f;  // m
    float staticObstacleLookAheadTime = 3;                                                         // s
    float staticObstacleMaxLookAhead = 160;                                                        // m
    Ref<Transform> trafficRootOverride;
    float gapScanForwardDistance = 65, trafficLookAheadDistance = 90;  // m
    float raceTrafficLookAheadTime = 3;                                // s
    float vehicleHalfWidthMargin = 0, otherVehicleHalfLengthMargin = 0.1f, typicalOtherVehicleHalfWidth = 0.6f;  // m
    float blindSpotLongitudinalMargin = 0.5f, blindSpotMaxRearDistance = 20;                                     // m
    float blindSpotRearApproachTime = 1.5f;                                                                      // s

    // Choosing a gap
    float gapScanDecisionInterval = 0.15f;   // s
    float requiredGapSafetyMargin = -0.12f;  // m
    float crabSweptWidthSafetyFactor = 0;
    float roadEdgeMargin = 1;  // m
    float maxUsefulGapWidthBonus = 1, lateralSwitchPenalty = 0.8f;
    float passSpeedAdvantageKmh = 35;
    float passClearanceMargin = 1.5f;  // m
    float freeAheadWeight = 10;
    float freeAheadProjectionTime = 2, freeAheadHorizonTime = 3.5f;  // s
    float raceEscapeLaneChangeTime = 1.2f, raceEscapeMinTime = 2;    // s
    float sweptLateralSpeed = 4;                                     // m/s
    float highSpeedSqueezeMargin = 0.25f;                            // m
    float highSpeedSqueezeStartKmh = 180, highSpeedSqueezeFullKmh = 220, raceSqueezeMaxClosingKmh = 0;

    // Changing to it
    float gapSwitchCommitTime = 1.2f;                                                       // s
    float gapSwitchMinDistance = 1, switchSettleTolerance = 0.7f;                           // m
    float switchSettleHoldTime = 0.4f, switchEmergencyTime = 1.2f, switchReversalWindow = 3;  // s
    float switchReversalPenalty = 3;

    // Between two cars
    float raceSplitOverlapAllowance = 0.12f;  // m
    float raceSplitLooseClosingKmh = 60, raceSplitTightClosingKmh = 120;
    float raceSplitMinClosingKmh = 10, raceSplitMaxClosingKmh = 300;
    float raceSplitWidthReferenceM = 2, raceSplitWidthBonusPerM = 0.6f;
    float raceLineCooldown = 8, raceLineExitSettleTime = 0.4f;  // s

    // Keeping a gap that has served
    int raceGapLockPassCount = 3;
    float raceGapLockBonus = 10, raceGapLockLineBonusScale = 0.5f, raceGapLockAvoidPenalty = 12;
    float raceGapLockBlockedDistance = 45, raceGapLockMinLead = 10, raceGapLockMaxVehicleWidth = 0;  // m
    float raceGapLockPassLateral = 4.5f, raceGapLockTolerance = 1.2f;                                // m

    // The planner
    bool useRacePlanner = true;
    float racePlannerStep = 0.25f;         // s
    float racePlannerAcceleration = 4.5f;  // m/s²
    bool racePlannerMeasureAcceleration = true;
    bool racePlannerStayEscapeCap = true;
    float racePlannerChangeCost = 6, racePlannerMoveDelayCost = 6, racePlannerKeepBonus = 3, racePlannerCommitBonus = 5;
    float racePlannerReversePenalty = 14, racePlannerEscapeDelayCost = 12, racePlannerTrapCost = 10;
    float racePlannerDodgeTimeMargin = 0.4f, racePlannerTerminalTime = 1.5f;  // s
    float racePlanBlockerExtraSlack = 0.15f;                                  // m

    // Traffic that it cannot fairly avoid; 0 switches each off
    float racePopInRadius = 250;         // m
    float raceSpawnKeepOutTime = 2.5f;   // s
    float raceGhostBehindDistance = 35;  // m behind the player
    float racePlowBehindDistance = 8;    // m
};
