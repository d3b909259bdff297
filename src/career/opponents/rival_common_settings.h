// What all rivals of all races share; the race constants hold it.
#pragma once

struct RivalCommonSettings {
    // What the settings of the same names in RivalTuning become at full bravery
    float braveSweptLateralSpeed = 7;             // m/s
    float braveGapSwitchCommitTime = 0.5f;        // s
    float braveBlindSpotRearApproachTime = 0.8f;  // s
    float braveEscapeMinTime = 1;                 // s
    float braveEscapeLaneChangeTime = 0.7f;       // s
    float braveSplitOverlapAllowance = 0.2f;      // m
    float braveSplitTriggerTime = 2.5f;           // s to the car ahead at which a way between two cars is tried
    float braveLateralSwitchPenalty = 0.3f;
    float braveSwitchReversalPenalty = 1;
    float braveFollowTargetDistance = 6;     // m
    float braveFollowTargetTimeGap = 0.15f;  // s
    float braveGapLockAvoidPenalty = 40;
    float braveLineCooldown = 0;  // s

    // Behind the player
    float catchUpAssistAcceleration = 2.5f;  // m/s², times the row's catchUp
    float catchUpAssistStartDistance = 20;   // m
    float catchUpAssistFullDistance = 120;   // m
    float catchUpAssistMaxSpeedOverPlayerKmh = 20;

    // Ahead of the player
    float leadSlowdownStartDistance = 30;  // m
    float leadSlowdownFullDistance = 150;  // m
    float raceLeadCapAbsoluteKmh = 100;    // far ahead; 0: none
    float raceLeadCapFarDistance = 400;    // m

    // Braking
    float raceBrakePlanningShare = 0.85f;    // of the brake capability, when planning to stop
    float raceFullBrakeSpeedErrorKmh = 12;   // so much too fast means full brake, and the brake assist
    float raceAnticipationDeceleration = 0;  // m/s² with which the plan's slow steps are approached; 0: not at all
    float raceTireBrakePlanMax = 14;         // m/s² of the measured braking that planning may count on
    float raceTireBrakeEstimate = 9;         // m/s², before any measurement
    float raceTireBrakeSmoothing = 0.3f;     // weight of a new measurement
    float racePlannerFullBrakeShare = 0.95f;

    // The planner
    float planLookAheadSeconds = 3;         // 0 switches it off
    float planDiscountStartSeconds = 1.5f;  // up to here progress counts fully
    float planDiscountEndWeight = 0.5f;     // and so much at the horizon
    float planHardCollisionSeconds = 1.5f;  // an earlier collision discards a plan
    float planLateCollisionCost = 10;
    float racePlannerLateralSpeed = 6;      // m/s, times the row's lateralAgility
    float raceLateralStopDeceleration = 8;  // m/s²
    float racePlannerLateralAccelShare = 0.9f;
    float racePlannerLateralHeadroom = 1.15f;

    // While touching the player
    bool playerContactLimitEnabled = true;
    float playerContactSteerLimit = 0.15f;  // towards him
    float playerContactThrottle = 0;
    float playerContactLateralMargin = 0.3f;  // m between the bodies that still count as touching
    float playerContactReleaseTime = 0.3f;    // s for which the limits outlast the contact
};
