#include "race_ai/core/rival_tuning.h"

#include "engine/members/described_fields.h"
#include "engine/objects/transform.h"

DESCRIBE(LaneWaypointLimit) {
    FIELDS(laneName, maxWaypointCount);
}
DESCRIBE(RivalTuning) {
    FIELDS(staticObstacleLayers, staticObstacleMaxSize, staticObstacleMinHeight, staticObstacleMargin,
           staticObstacleLookAheadTime, staticObstacleMaxLookAhead);
    FIELDS(laneRootOverride, minimumLaneWaypointCount, laneWaypointLimits, stablePathReprojectInterval,
           localProjectionBehindWindow, localProjectionAheadWindow, localProjectionMaxDistance, reanchorThreshold,
           sameDirectionMinDot, laneAlignmentTolerance, maxNeighbourLaneLateralDistance, maxSpeedReductionFraction,
           accelerationTimeToMaxSpeed, decelerationTimeFromMaxSpeed, raceAccelerationTimeToMaxSpeed,
           raceDecelerationTimeFromMaxSpeed, roadGrip, curveProbeDistance, rubberBandCatchUpStartDistance,
           rubberBandCatchUpFullDistance, rubberBandCatchUpSpeedBonusKmh, rubberBandCatchUpMaxSpeedMultiplier,
           followStartDistance, followStartTimeGap, followTargetDistance, followTargetTimeGap, followEmergencyDistance,
           followEmergencyTimeGap, followSpeedBufferKmh, absoluteMinimumGap, followBrakeDeceleration, raceEmergencyFloorDropKmh,
           holdBreakDelay, raceHoldBreakDelay, holdBreakSpeedDropKmh, raceHoldBreakSpeedDropKmh, holdBreakSpeedBandKmh,
           raceHoldBreakSpeedBandKmh, raceHoldBreakMaxGap, raceStartLaunchDuration, raceLaunchMatchAcceleration,
           raceLaunchTorqueBoost, raceLaunchSyncOnce, raceLaunchSyncWheels, raceLaunchMaxSpeedOverPlayerKmh,
           racePreStartHoldLeadMeters, lookAheadDistanceMin, lookAheadDistanceMax, lookAheadSpeedKmhForMax, steerGain,
           steerSmooth, axleSteerSpeed, yawDampingFactor, compensateTorvexSteerProcessing, yawDampingRelativeToRoad,
           roadYawCurvatureWindow, fallbackWheelbase, fallbackVehicleWidth, fallbackVehicleHalfLength, stuckSpeedThresholdKmh,
           stuckTriggerTime, stuckReverseDuration, maxReverseRecoverDuration, unstickPushForce, misalignedHeadingThresholdDeg,
           lateralVelocityGain, maxLateralSpeed, maxLateralAcceleration, yawAssistTorque, physicsAssistFadeStartSpeedKmh,
           physicsAssistFullSpeedKmh, maxCrabAngleDeg, raceImpactLateralThreshold, raceImpactYawThreshold, raceImpactAbsorb,
           raceSpinGuardTime, raceSpinGuardDamping, raceScrapeMaxDeceleration, raceAntiRollStartDeg, raceAntiRollTorque,
           raceAntiRollDamping, vehicleDetectionLayers, trafficRootOverride, gapScanForwardDistance, trafficLookAheadDistance,
           raceTrafficLookAheadTime, vehicleHalfWidthMargin, otherVehicleHalfLengthMargin, typicalOtherVehicleHalfWidth,
           blindSpotLongitudinalMargin, blindSpotMaxRearDistance, blindSpotRearApproachTime, gapScanDecisionInterval,
           requiredGapSafetyMargin, crabSweptWidthSafetyFactor, roadEdgeMargin, maxUsefulGapWidthBonus, lateralSwitchPenalty,
           passSpeedAdvantageKmh, passClearanceMargin, freeAheadWeight, freeAheadProjectionTime, freeAheadHorizonTime,
           raceEscapeLaneChangeTime, raceEscapeMinTime, sweptLateralSpeed, highSpeedSqueezeMargin, highSpeedSqueezeStartKmh,
           highSpeedSqueezeFullKmh, raceSqueezeMaxClosingKmh, gapSwitchCommitTime, gapSwitchMinDistance, switchSettleTolerance,
           switchSettleHoldTime, switchEmergencyTime, switchReversalWindow, switchReversalPenalty, raceSplitOverlapAllowance,
           raceSplitLooseClosingKmh, raceSplitTightClosingKmh, raceSplitMinClosingKmh, raceSplitMaxClosingKmh,
           raceSplitWidthReferenceM, raceSplitWidthBonusPerM, raceLineCooldown, raceLineExitSettleTime, raceGapLockPassCount,
           raceGapLockBonus, raceGapLockLineBonusScale, raceGapLockAvoidPenalty, raceGapLockBlockedDistance, raceGapLockMinLead,
           raceGapLockMaxVehicleWidth, raceGapLockPassLateral, raceGapLockTolerance, useRacePlanner, racePlannerStep,
           racePlannerAcceleration, racePlannerMeasureAcceleration, racePlannerStayEscapeCap, racePlannerChangeCost,
           racePlannerMoveDelayCost, racePlannerKeepBonus, racePlannerCommitBonus, racePlannerReversePenalty,
           racePlannerEscapeDelayCost, racePlannerTrapCost, racePlannerDodgeTimeMargin, racePlannerTerminalTime,
           racePlanBlockerExtraSlack, racePopInRadius, raceSpawnKeepOutTime, raceGhostBehindDistance, racePlowBehindDistance);
}
