#include "traffic/car/wreck_tuning.h"

#include "engine/members/describe.h"

DESCRIBE(WreckTuning) {
    FIELD(minCrashImpactSpeed);
    FIELD(pushContactGraceTime);
    FIELD(sustainedPushDuration);
    FIELD(rearImpactRestitution);
    FIELD(crashLinearDamping);
    FIELD(crashAngularDamping);
    FIELD(crashDriverReactionTime);
    FIELD(crashRollingDeceleration);
    FIELD(crashBrakeDeceleration);
    FIELD(crashLateralGrip);
    FIELD(maxCrashUpwardSpeed);
    FIELD(crashPhysicsDuration);
    FIELD(maxCrashWaitDuration);
    FIELD(postReleaseSettleDuration);
    FIELD(minPassDistanceForRecover);
    FIELD(recoverDuration);
    FIELD(recoverSearchDistance);
    FIELD(recoverStartSpeedPercent);
    FIELD(recoverLinearDamping);
    FIELD(recoverAngularDamping);
    FIELD(rivalYieldMass);
    FIELD(rivalYieldHold);
}
