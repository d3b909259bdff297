/*
 * Blends two rows of police strength into one and describes row and table to the engine. The table
 * picks its rows by index and passes blending on to the row's own Lerp; its unlock thresholds take
 * no part in the blend.
 */
#include "career/opponents/police_difficulty.h"

#include "engine/members/described_fields.h"

DESCRIBE(PoliceDifficultyRow) {
    FIELDS(speedBonus, catchUp, ramImpactSpeed, rearRamForce, sidePushForce, ramEngageDistance,
           frontBrakeCheck, bustedDuration, bustedDrain, pitPressStrength, laneMerge, lateralApproachSpeed, contactHoldTime,
           bravery, brakeCapability, rearPressure, engineTorqueMultiplier);
}
DESCRIBE(PoliceDifficultyTable) {
    FIELDS(easy, normal, hard, extreme, rearRammingUnlock04, ramPushForceUnlock04, pitSpinUnlock04,
           sidePushUnlock04, sideCrowdingUnlock04, frontCutInUnlock04, frontBrakeCheckUnlock04);
}

PoliceDifficultyRow PoliceDifficultyRow::Lerp(const PoliceDifficultyRow& a, const PoliceDifficultyRow& b, float t) {
    using Row = PoliceDifficultyRow;
    Row row;
    // Every field of the row must be in this list, or the result would keep that field's default
    // whatever the two rows say. Halfway from easy to normal, speedBonus is 0.875, between 0.75
    // and 1.
    for (auto field : {&Row::speedBonus, &Row::catchUp, &Row::ramImpactSpeed, &Row::rearRamForce, &Row::sidePushForce,
                       &Row::ramEngageDistance, &Row::frontBrakeCheck, &Row::bustedDuration, &Row::bustedDrain,
                       &Row::pitPressStrength, &Row::laneMerge, &Row::lateralApproachSpeed, &Row::contactHoldTime, &Row::bravery,
                       &Row::brakeCapability, &Row::rearPressure, &Row::engineTorqueMultiplier})
        row.*field = ::Lerp(a.*field, b.*field, t);
    return row;
}
