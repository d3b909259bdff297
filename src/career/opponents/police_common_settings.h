// What all police cars share; the race constants hold it. "Behind" and "ahead" are of the car's wanted place beside the player.
#pragma once

struct PoliceCommonSettings {
    // The arrest
    float perimeterDistance = 8.4f;  // m around each police car
    float bustedDuration = 8;        // s within it
    bool showPerimeterIndicator = true;

    // Keeping its place
    float maxSpeedUnderPlayerKmh = 25;
    float leadSpeedCorrectionKmhPerMeter = 5;
    float raceStartLaunchDuration = 4;  // s
    float raceStartGraceDuration = 7;   // s without pressing or arrest

    // Catching up
    float catchUpStartDistance = 2;  // m behind
    float catchUpFullDistance = 10;  // m
    float catchUpAcceleration = 8;   // m/s²
    float catchUpMaxSpeedOverPlayerKmh = 30;
    float accelerationAssist = 8;    // m/s², the least
    float catchUpFarDistance = 120;  // m
    float catchUpFarSpeedOverPlayerKmh = 70;
    float catchUpFarAcceleration = 12;                    // m/s²
    float offscreenCatchUpAccelerationMultiplier = 2.5f;  // of a front car that is ahead and unseen
    float catchUpAssistPowerSpeedKmh = 100;               // above it the push falls off as at constant power
    float catchUpAssistJerk = 30;                         // m/s³

    // In traffic
    float trafficLookAheadTime = 2;  // s
    float planLookAheadSeconds = 4;
    bool usePlanner = true;
    float planGoalBonus = 25;         // for a plan that ends in the goal's lane
    float rearFollowPlanBonus = 150;  // the same while following the player
    float slalomLateralSpeed = 7;     // m/s
    float trafficCatchUpSpeedOverPlayerKmh = 45;
    float bodyColliderWidth = 0;  // m to which the body is narrowed; 0 keeps it

    // In bends
    float roadGripOverride = 5;             // g
    float curveBrakeDeceleration = 8;       // m/s²
    float curveLookAheadMaxDistance = 250;  // m
    bool compensateTorvexSteerProcessing = true;
    bool yawDampingRelativeToRoad = true;
    float roadYawCurvatureWindow = 25;  // m

    // When the player is reset, stands or is lost
    float playerResetBrakeDuration = 2;  // s
    bool enableReverseApproach = true;
    float reverseApproachPlayerMaxSpeedKmh = 20;
    float reverseApproachStartDistance = 15;  // m ahead
    float reverseApproachMaxSpeedKmh = 30;
    bool enableLostRespawn = true;
    float lostDistance = 350;                 // m from the player
    float wrongWayRespawnTime = 3;            // s
    float behindFormationRespawnTime = 1.5f;  // s
    float respawnLeadDistance = -25;          // m ahead of the player

    // Blocking
    float sameLaneLateralTolerance = 2.5f;  // m
    float brakeAssistDeceleration = 30;     // m/s²
    float blockMaxLeadDistance = 30;        // m
    float brakeCheckPulseInterval = 7;      // s; 0: never
    float brakeCheckPulseDuration = 1;      // s
    float brakeCheckPulseUnderPlayerKmh = 45;

    // Pressing
    float crowdDistance = 9;         // m
    float crowdForce = 0;            // m/s²
    float rearRamDistance = 10;      // m
    float ramForce = 90;             // m/s², of the side push
    float pitManeuverDistance = 10;  // m, of the side push
    float ramEngageDistance = 30;    // m behind the player
    float ramLeadDistance = -2;      // m: the wanted place while engaged
    float ramImpactSpeedOverPlayerKmh = 15;
    float ramCornerOffset = 0.9f;  // m beside the player's middle
    float ramLanePullWeight = 4;
    float ramTrafficAbortSpeedDeficitKmh = 20;  // traffic that slows it so much makes it give up for a while
    float frontBlockEngageDistance = 40;        // m
    float frontBlockAnticipationTime = 0.5f;    // s
    float frontBlockLanePullWeight = 4;
    float crowdRamTrafficCheckDistance = 8;        // m
    float crowdRamTrafficLateralTolerance = 2.2f;  // m
    float plowFloorUnderPlayerKmh = 15;            // below 0: no floor

    // With each value raised to its floor, so that no authored one breaks the rules of driving.
    PoliceCommonSettings Tamed() const;
};
