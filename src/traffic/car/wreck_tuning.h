#pragma once

// What hits do to a traffic car.
struct WreckTuning {
    float minCrashImpactSpeed = 6;        // m/s; a square hit needs only a share of it
    float pushContactGraceTime = 0.15f;   // s between touches that still make one push
    float sustainedPushDuration = 0.25f;  // s of pushing wreck it at any speed
    float rearImpactRestitution = 0.35f;  // share of the closing speed that it gets from behind

    float crashLinearDamping = 0.8f, crashAngularDamping = 2.5f;
    float crashDriverReactionTime = 0.7f;                               // s until the driver brakes
    float crashRollingDeceleration = 0.6f, crashBrakeDeceleration = 5;  // m/s², before and after
    float crashLateralGrip = 8;                                         // m/s²
    float maxCrashUpwardSpeed = 4;                                      // m/s

    float crashPhysicsDuration = 0.75f;      // s that it stays a wreck at least
    float maxCrashWaitDuration = 2.25f;      // s after which it need not have come down to recover
    float postReleaseSettleDuration = 4.5f;  // s that the player must have left it alone
    float minPassDistanceForRecover = 8;     // m behind him
    float recoverDuration = 0.45f;           // s of turning back to its lane
    float recoverSearchDistance = 45;        // m
    float recoverStartSpeedPercent = 0.45f;  // share of maxSpeed at which it drives off
    float recoverLinearDamping = 6, recoverAngularDamping = 8;

    float rivalYieldMass = 10;    // kg, while it gives way to a rival
    float rivalYieldHold = 0.3f;  // s after his last touch
};
