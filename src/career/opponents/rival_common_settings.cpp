/*
 * Describes the settings shared by all rivals to the engine, and does nothing else; the defaults
 * are in the header.
 */
#include "career/opponents/rival_common_settings.h"

#include "engine/members/described_fields.h"

DESCRIBE(RivalCommonSettings) {
    // The names follow the order of the struct, group by group, which makes the two easy to
    // compare. A field that is added or renamed there has to be changed here too. No floors are
    // applied in this place, in contrast to Tamed() of the police settings.
    FIELDS(braveSweptLateralSpeed, braveGapSwitchCommitTime, braveBlindSpotRearApproachTime,
           braveEscapeMinTime, braveEscapeLaneChangeTime, braveSplitOverlapAllowance, braveSplitTriggerTime,
           braveLateralSwitchPenalty, braveSwitchReversalPenalty, braveFollowTargetDistance, braveFollowTargetTimeGap,
           braveGapLockAvoidPenalty, braveLineCooldown, catchUpAssistAcceleration, catchUpAssistStartDistance,
           catchUpAssistFullDistance, catchUpAssistMaxSpeedOverPlayerKmh, leadSlowdownStartDistance, leadSlowdownFullDistance,
           raceLeadCapAbsoluteKmh, raceLeadCapFarDistance, raceBrakePlanningShare, raceFullBrakeSpeedErrorKmh,
           raceAnticipationDeceleration, raceTireBrakePlanMax, raceTireBrakeEstimate, raceTireBrakeSmoothing,
           racePlannerFullBrakeShare, planLookAheadSeconds, planDiscountStartSeconds, planDiscountEndWeight,
           planHardCollisionSeconds, planLateCollisionCost, racePlannerLateralSpeed, raceLateralStopDeceleration,
           racePlannerLateralAccelShare, racePlannerLateralHeadroom, playerContactLimitEnabled, playerContactSteerLimit,
           playerContactThrottle, playerContactLateralMargin, playerContactReleaseTime);
}
