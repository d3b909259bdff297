#include "traffic/car/wreck_tuning.h"

#include "engine/members/describe.h"

DESCRIBE(WreckTuning) {
    Field("minCrashImpactSpeed", &WreckTuning::minCrashImpactSpeed);
    Field("pushContactGraceTime", &WreckTuning::pushContactGraceTime);
    Field("sustainedPushDuration", &WreckTuning::sustainedPushDuration);
    Field("rearImpactRestitution", &WreckTuning::rearImpactRestitution);
    Field("crashLinearDamping", &WreckTuning::crashLinearDamping);
    Field("crashAngularDamping", &WreckTuning::crashAngularDamping);
    Field("crashDriverReactionTime", &WreckTuning::crashDriverReactionTime);
    Field("crashRollingDeceleration", &WreckTuning::crashRollingDeceleration);
    Field("crashBrakeDeceleration", &WreckTuning::crashBrakeDeceleration);
    Field("crashLateralGrip", &WreckTuning::crashLateralGrip);
    Field("maxCrashUpwardSpeed", &WreckTuning::maxCrashUpwardSpeed);
    Field("crashPhysicsDuration", &WreckTuning::crashPhysicsDuration);
    Field("maxCrashWaitDuration", &WreckTuning::maxCrashWaitDuration);
    Field("postReleaseSettleDuration", &WreckTuning::postReleaseSettleDuration);
    Field("minPassDistanceForRecover", &WreckTuning::minPassDistanceForRecover);
    Field("recoverDuration", &WreckTuning::recoverDuration);
    Field("recoverSearchDistance", &WreckTuning::recoverSearchDistance);
    Field("recoverStartSpeedPercent", &WreckTuning::recoverStartSpeedPercent);
    Field("recoverLinearDamping", &WreckTuning::recoverLinearDamping);
    Field("recoverAngularDamping", &WreckTuning::recoverAngularDamping);
    Field("rivalYieldMass", &WreckTuning::rivalYieldMass);
    Field("rivalYieldHold", &WreckTuning::rivalYieldHold);
}
