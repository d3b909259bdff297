/*
 * Makes the copy of a police profile that a car drives with at a given difficulty. CreateScaled
 * evaluates the difficulty table once, then uses that row to scale speeds and forces, while the
 * table's unlock thresholds decide which manoeuvres stay on. Common later works out the bounded
 * form of the shared settings on first use and keeps it. A profile must therefore be completely
 * filled in before Common is first called.
 */
#include "career/opponents/police_behavior_profile.h"

#include "career/opponents/police_difficulty.h"
#include "engine/members/described_fields.h"
#include "engine/text/format.h"

DESCRIBE_ENUM(PoliceRole, Auto, RearRammer, FrontBlocker);
// The values that only scaling sets are not listed, so an authored profile keeps their defaults
// from the header.
DESCRIBE(PoliceBehaviorProfileSO) {
    FIELDS(role, enableRearRamming, enablePitSpin, enableRamPushForce, enableSidePush, enableFrontCutIn,
           enableFrontBrakeCheck, enableSideCrowding, speedBonusKmh, formationLeadDistance, launchMatchAcceleration,
           maxBehindFormationDistance, blockAheadDistance, blockSpeedUnderPlayerKmh, rearRamForce, common);
}

namespace {

// Takes the settings by value, so the caller's shared settings stay as they are.
PoliceCommonSettings Scaled(PoliceCommonSettings settings, const PoliceDifficultyRow& row) {
    settings.catchUpAcceleration *= row.catchUp;
    settings.catchUpFarAcceleration *= row.catchUp;
    settings.catchUpMaxSpeedOverPlayerKmh *= row.catchUp;
    settings.catchUpFarSpeedOverPlayerKmh *= row.catchUp;
    settings.ramImpactSpeedOverPlayerKmh *= row.ramImpactSpeed;
    settings.ramForce *= row.sidePushForce;
    settings.ramEngageDistance *= row.ramEngageDistance;
    settings.brakeCheckPulseUnderPlayerKmh *= row.frontBrakeCheck;
    // A stronger brake check also pulses more often: a factor of 2 halves the interval. At 0 the
    // interval stays, which avoids dividing by zero.
    if (row.frontBrakeCheck > 0) settings.brakeCheckPulseInterval /= row.frontBrakeCheck;
    return settings;
}

}  // namespace

const PoliceCommonSettings& PoliceBehaviorProfileSO::Common() const {
    if (!tamed) {
        tamed = common.Tamed();
        // The blocker's permitted lead must reach at least as far as the distance it is meant to
        // block at. Later changes to either number are not seen, as the result is kept.
        tamed->blockMaxLeadDistance = std::max(tamed->blockMaxLeadDistance, BlockAheadDistance());
    }
    return *tamed;
}

Ref<PoliceBehaviorProfileSO> PoliceBehaviorProfileSO::CreateScaled(const PoliceDifficultyTable& table,
                                                                   const PoliceCommonSettings& commonSettings,
                                                                   float difficulty04) const {
    const PoliceDifficultyRow row = table.Evaluate(difficulty04);
    auto scaled = New<PoliceBehaviorProfileSO>();
    scaled->name = Format("{0} (D {1:0.00})", name, difficulty04);
    scaled->role = role;
    // A manoeuvre needs both the profile's own flag and the difficulty, so scaling can switch one
    // off but never on. The threshold is included: with an unlock at 2, it is off at 1.99 and on
    // at 2.
    scaled->enableRearRamming = enableRearRamming && difficulty04 >= table.rearRammingUnlock04;
    scaled->enablePitSpin = enablePitSpin && difficulty04 >= table.pitSpinUnlock04;
    scaled->enableRamPushForce = enableRamPushForce && difficulty04 >= table.ramPushForceUnlock04;
    scaled->enableSidePush = enableSidePush && difficulty04 >= table.sidePushUnlock04;
    // This also affects the role: under Auto, IsFrontRole follows this flag, so below the unlock
    // the car no longer counts as a front blocker.
    scaled->enableFrontCutIn = enableFrontCutIn && difficulty04 >= table.frontCutInUnlock04;
    scaled->enableFrontBrakeCheck = enableFrontBrakeCheck && difficulty04 >= table.frontBrakeCheckUnlock04;
    scaled->enableSideCrowding = enableSideCrowding && difficulty04 >= table.sideCrowdingUnlock04;

    scaled->speedBonusKmh = speedBonusKmh * row.speedBonus;
    // This and the next three are copied unscaled. Under Auto, a negative lead is what makes a
    // rear role.
    scaled->formationLeadDistance = formationLeadDistance;
    scaled->launchMatchAcceleration = launchMatchAcceleration;
    scaled->maxBehindFormationDistance = maxBehindFormationDistance;
    scaled->blockAheadDistance = blockAheadDistance;
    scaled->blockSpeedUnderPlayerKmh = blockSpeedUnderPlayerKmh * row.frontBrakeCheck;
    scaled->rearRamForce = rearRamForce * row.rearRamForce;
    // Built from the settings passed in; this profile's own common is not used.
    scaled->common = Scaled(commonSettings, row);

    // Bounded here because these fields are read directly, without accessors that apply a floor.
    scaled->PitPressStrength = Clamp01(row.pitPressStrength);
    scaled->LaneMerge = Clamp01(row.laneMerge);
    scaled->LateralApproachSpeed = Clamp01(row.lateralApproachSpeed);
    scaled->Bravery = Clamp01(row.bravery);
    scaled->RearPressure = Clamp01(row.rearPressure);
    scaled->ContactHoldTime = std::max(0.f, row.contactHoldTime);
    scaled->BrakeCapability = std::max(0.f, row.brakeCapability);
    // The floor keeps some engine torque even if the row says 0.
    scaled->EngineTorqueMultiplier = std::max(0.1f, row.engineTorqueMultiplier);
    return scaled;
}
