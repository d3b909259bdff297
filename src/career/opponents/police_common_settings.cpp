/*
 * Describes the shared police values to the engine and makes a bounded copy of them. Tamed()
 * copies the whole struct, raises single values to fixed floors, and then raises the far ends of
 * the catch-up ramp to floors taken from values it has already raised. The later steps therefore
 * depend on the earlier ones. It sets lower bounds and no upper ones.
 */
#include "career/opponents/police_common_settings.h"

#include "engine/members/described_fields.h"

DESCRIBE(PoliceCommonSettings) {
    // The list is kept by hand: a field added to the struct must be added here as well, and to one
    // of the lists in Tamed() if it needs a floor.
    FIELDS(perimeterDistance, bustedDuration, showPerimeterIndicator, maxSpeedUnderPlayerKmh,
           leadSpeedCorrectionKmhPerMeter, raceStartLaunchDuration, raceStartGraceDuration, catchUpStartDistance,
           catchUpFullDistance, catchUpAcceleration, catchUpMaxSpeedOverPlayerKmh, accelerationAssist, catchUpFarDistance,
           catchUpFarSpeedOverPlayerKmh, catchUpFarAcceleration, offscreenCatchUpAccelerationMultiplier,
           catchUpAssistPowerSpeedKmh, catchUpAssistJerk, trafficLookAheadTime, planLookAheadSeconds, usePlanner, planGoalBonus,
           rearFollowPlanBonus, slalomLateralSpeed, trafficCatchUpSpeedOverPlayerKmh, bodyColliderWidth, roadGripOverride,
           curveBrakeDeceleration, curveLookAheadMaxDistance, compensateTorvexSteerProcessing, yawDampingRelativeToRoad,
           roadYawCurvatureWindow, playerResetBrakeDuration, enableReverseApproach, reverseApproachPlayerMaxSpeedKmh,
           reverseApproachStartDistance, reverseApproachMaxSpeedKmh, enableLostRespawn, lostDistance, wrongWayRespawnTime,
           behindFormationRespawnTime, respawnLeadDistance, sameLaneLateralTolerance, brakeAssistDeceleration,
           blockMaxLeadDistance, brakeCheckPulseInterval, brakeCheckPulseDuration, brakeCheckPulseUnderPlayerKmh, crowdDistance,
           crowdForce, rearRamDistance, ramForce, pitManeuverDistance, ramEngageDistance, ramLeadDistance,
           ramImpactSpeedOverPlayerKmh, ramCornerOffset, ramLanePullWeight, ramTrafficAbortSpeedDeficitKmh,
           frontBlockEngageDistance, frontBlockAnticipationTime, frontBlockLanePullWeight, crowdRamTrafficCheckDistance,
           crowdRamTrafficLateralTolerance, plowFloorUnderPlayerKmh);
}

PoliceCommonSettings PoliceCommonSettings::Tamed() const {
    using S = PoliceCommonSettings;
    S tamed = *this;
    // Takes pointers to members, so that one floor serves many fields. With a floor of 0.5, a
    // value of 0.2 becomes 0.5 and a value of 3 stays 3.
    auto raise = [&](float floor, std::initializer_list<float S::*> fields) {
        for (auto field : fields) tamed.*field = std::max(tamed.*field, floor);
    };
    // Zero stays allowed here because it can have a meaning: a bodyColliderWidth of 0 keeps the
    // body, and a brakeCheckPulseInterval of 0 means no pulses. An authored -1 ends up the same.
    // respawnLeadDistance, ramLeadDistance and plowFloorUnderPlayerKmh are in no list, since they
    // may be negative on purpose.
    raise(0, {&S::maxSpeedUnderPlayerKmh, &S::leadSpeedCorrectionKmhPerMeter, &S::raceStartLaunchDuration,
              &S::raceStartGraceDuration, &S::catchUpStartDistance, &S::catchUpAcceleration, &S::catchUpMaxSpeedOverPlayerKmh,
              &S::accelerationAssist, &S::catchUpAssistPowerSpeedKmh, &S::catchUpAssistJerk, &S::trafficLookAheadTime,
              &S::planLookAheadSeconds, &S::slalomLateralSpeed, &S::trafficCatchUpSpeedOverPlayerKmh, &S::bodyColliderWidth,
              &S::roadGripOverride, &S::curveBrakeDeceleration, &S::curveLookAheadMaxDistance, &S::playerResetBrakeDuration,
              &S::reverseApproachPlayerMaxSpeedKmh, &S::sameLaneLateralTolerance, &S::brakeAssistDeceleration,
              &S::brakeCheckPulseInterval, &S::brakeCheckPulseDuration, &S::brakeCheckPulseUnderPlayerKmh, &S::crowdForce,
              &S::ramForce, &S::ramImpactSpeedOverPlayerKmh, &S::ramCornerOffset, &S::ramLanePullWeight,
              &S::ramTrafficAbortSpeedDeficitKmh, &S::frontBlockAnticipationTime, &S::frontBlockLanePullWeight});
    // An authored 0 comes out as 0.1 m, whereas crowdForce and ramForce may stay at 0.
    raise(0.1f, {&S::crowdDistance, &S::rearRamDistance, &S::pitManeuverDistance});
    raise(0.3f, {&S::crowdRamTrafficLateralTolerance});
    // The floor is half a second for the two times and half a metre for the distance.
    raise(0.5f, {&S::wrongWayRespawnTime, &S::behindFormationRespawnTime, &S::crowdRamTrafficCheckDistance});
    // With at least 1, the offscreen multiplier can strengthen the acceleration but not weaken it.
    raise(1, {&S::offscreenCatchUpAccelerationMultiplier, &S::reverseApproachStartDistance, &S::reverseApproachMaxSpeedKmh,
              &S::ramEngageDistance, &S::frontBlockEngageDistance});
    raise(5, {&S::roadYawCurvatureWindow});
    raise(50, {&S::lostDistance});
    // Reads the start distance after its own floor, so it must stay below that step. The small
    // addition keeps the ramp from having no length: a start of 12 with a full distance of 10
    // gives 12.01.
    raise(tamed.catchUpStartDistance + 0.01f, {&S::catchUpFullDistance});
    // Builds on the full distance just raised, which keeps the order start, full, far. In the same
    // example a far distance of 5 would become 12.02.
    raise(tamed.catchUpFullDistance + 0.01f, {&S::catchUpFarDistance});
    // Far away the allowed speed is no lower than nearby, though it may be equal: 80 near and 70
    // far gives 80 for both.
    raise(tamed.catchUpMaxSpeedOverPlayerKmh, {&S::catchUpFarSpeedOverPlayerKmh});
    raise(tamed.catchUpAcceleration, {&S::catchUpFarAcceleration});
    return tamed;
}
