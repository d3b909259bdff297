/*
 * Moves the saved record of one challenge through its states and tells the caller what came of the
 * attempt. Add and Set check the amount and hand over to Advance, which checks target and state;
 * accepted changes, those of Complete and Invalidate included, end in Become, which writes value
 * and state together. A refusal leaves the record untouched and names its reason. The record does
 * not know the definition's target, so callers pass it in with the amount.
 */
#include "challenges/progress/progress.h"

#include "engine/members/describe.h"
#include "engine/text/format.h"

DESCRIBE_ENUM(ChallengeProgressState, InProgress, ReadyToComplete, Completed, Invalidated);
DESCRIBE(ChallengeProgress) {
    FIELD(SchemaVersion).Saved("schema");
    FIELD(InstanceId).Saved("instance");
    FIELD(DefinitionId).Saved("definition");
    FIELD(DefinitionVersion).Saved("definitionVersion");
    FIELD(PeriodId).Saved("period").Default("");
    FIELD(CurrentValue).Saved("value");
    FIELD(State).Saved("state");
    FIELD(TargetOverride).Saved("target");
}

namespace {
// Zero passes, since it stands for a fresh count or no override; NaN and infinity do not.
bool IsAmount(double value) { return std::isfinite(value) && value >= 0; }
}  // namespace

ChallengeProgress::ChallengeProgress(std::string instanceId, const ChallengeDefinition& definition, std::string periodId,
                                     double targetOverride)
    : SchemaVersion(CurrentSchemaVersion),
      InstanceId(std::move(instanceId)),
      DefinitionId(definition.Id),
      DefinitionVersion(definition.Version),
      PeriodId(std::move(periodId)),
      TargetOverride(targetOverride) {
    if (!definition.Validate().IsValid()) throw std::invalid_argument("A valid challenge definition is required.");
    if (IsBlank(InstanceId)) throw std::invalid_argument("Challenge instance id is required.");
    if (!IsAmount(targetOverride)) throw std::out_of_range("targetOverride");
}

// A default-made record holds schema 0 and definition version 0, so one that loading did not fill
// fails here. The value is not held against a target, which this record alone cannot tell.
ChallengeValidationResult ChallengeProgress::Validate() const {
    ChallengeValidationResult result;
    result.Require(SchemaVersion == CurrentSchemaVersion, Format("Unsupported progress schema version '{0}'.", SchemaVersion));
    result.Require(!IsBlank(InstanceId), "Challenge instance id is required.");
    result.Require(!IsBlank(DefinitionId), "Challenge definition id is required.");
    result.Require(DefinitionVersion >= 1, "Challenge definition version must be greater than zero.");
    result.Require(IsAmount(CurrentValue), "Current value must be a finite, non-negative number.");
    result.Require(IsAmount(TargetOverride), "Target override must be a finite, non-negative number.");
    result.Require(State >= ChallengeProgressState::InProgress && State <= ChallengeProgressState::Invalidated,
                   Format("Unknown challenge progress state '{0}'.", State));
    return result;
}

ChallengeMutationResult ChallengeProgress::Add(double amount, double target) {
    if (!IsAmount(amount)) return Unchanged(ChallengeMutationStatus::InvalidValue);
    // Zero is answered before target and state are looked at, so even a completed challenge gives
    // NoChange for it.
    return amount == 0 ? Unchanged(ChallengeMutationStatus::NoChange) : Advance(CurrentValue + amount, target);
}

// Takes the new total, not a step, so while in progress the value can also go down.
ChallengeMutationResult ChallengeProgress::Set(double value, double target) {
    return IsAmount(value) ? Advance(value, target) : Unchanged(ChallengeMutationStatus::InvalidValue);
}

ChallengeMutationResult ChallengeProgress::Advance(double value, double target) {
    if (!IsPositiveAmount(target)) return Unchanged(ChallengeMutationStatus::InvalidValue);
    switch (State) {
        case ChallengeProgressState::ReadyToComplete: return Unchanged(ChallengeMutationStatus::AlreadyReady);
        case ChallengeProgressState::Completed: return Unchanged(ChallengeMutationStatus::AlreadyCompleted);
        case ChallengeProgressState::Invalidated: return Unchanged(ChallengeMutationStatus::Invalidated);
        // The surplus is cut off: 7 and then 5 more against a target of 10 stores 10, not 12, and
        // turns the state to ReadyToComplete.
        default: return Become(std::min(value, target), value >= target ? ChallengeProgressState::ReadyToComplete : State);
    }
}

ChallengeMutationResult ChallengeProgress::Complete() {
    switch (State) {
        case ChallengeProgressState::ReadyToComplete: return Become(CurrentValue, ChallengeProgressState::Completed);
        case ChallengeProgressState::Completed: return Unchanged(ChallengeMutationStatus::AlreadyCompleted);
        case ChallengeProgressState::Invalidated: return Unchanged(ChallengeMutationStatus::Invalidated);
        default: return Unchanged(ChallengeMutationStatus::InvalidTransition);
    }
}

// One that is ready can still be invalidated. It keeps its value, by which ClaimEarned later sees
// that the target was reached.
ChallengeMutationResult ChallengeProgress::Invalidate() {
    switch (State) {
        case ChallengeProgressState::Completed: return Unchanged(ChallengeMutationStatus::InvalidTransition);
        case ChallengeProgressState::Invalidated: return Unchanged(ChallengeMutationStatus::Invalidated);
        default: return Become(CurrentValue, ChallengeProgressState::Invalidated);
    }
}

ChallengeMutationResult ChallengeProgress::Become(double value, ChallengeProgressState state) {
    // Braces evaluate from left to right, and each exchange stores the new value while handing
    // back the old one for the result.
    ChallengeMutationResult result{ChallengeMutationStatus::Applied, std::exchange(CurrentValue, value), value,
                                   std::exchange(State, state), state};
    // Setting 4 where 4 is already stored ends here.
    if (!result.Changed()) result.Status = ChallengeMutationStatus::NoChange;
    return result;
}
