/*
 * Checks a definition and its optional reward against the rules that hold for challenges of
 * whatever type. Errors are collected, so one pass can report several. Whether the type exists, or
 * its parameters suit it, is not decided here.
 */
#include "challenges/definitions/definition.h"

ChallengeValidationResult ChallengeRewardDefinition::Validate() const {
    ChallengeValidationResult result;
    result.Require(!IsBlank(TypeId), "Reward type id is required.");
    result.Require(!IsBlank(AssetId), "Reward asset id is required.");
    result.Require(IsPositiveAmount(Amount), "Reward amount must be a finite number greater than zero.");
    return result;
}

ChallengeValidationResult ChallengeDefinition::Validate() const {
    ChallengeValidationResult result;
    result.Require(!IsBlank(Id), "Definition id is required.");
    result.Require(Version >= 1, "Definition version must be greater than zero.");
    result.Require(!IsBlank(TypeId), "Challenge type id is required.");
    // Zero, negative, infinite and NaN targets fail alike.
    result.Require(IsPositiveAmount(TargetValue), "Target value must be a finite number greater than zero.");
    for (const auto& [key, value] : Parameters) result.Require(!IsBlank(key), "Parameter keys cannot be empty.");
    // A challenge without a reward is valid, but a reward that is present must pass its own check.
    if (Reward) result.Combine(Reward->Validate());
    return result;
}
