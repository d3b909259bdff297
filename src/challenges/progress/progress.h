// How far the player is with one challenge that he was given. It is saved.
#pragma once

#include "challenges/definitions/definition.h"
#include "engine/core/object.h"

// Keeps the count and state of one assigned challenge, and answers an attempted change with the
// values before and after it. A challenge goes from InProgress to ReadyToComplete to Completed,
// and can be invalidated until it is completed. The order of the states counts: Validate takes the
// first and the last as bounds, and the session's view filter matches a state by its number plus
// one.
enum class ChallengeProgressState { InProgress, ReadyToComplete, Completed, Invalidated };
enum class ChallengeMutationStatus {
    Applied,
    NoChange,
    AlreadyReady,
    AlreadyCompleted,
    Invalidated,
    InvalidValue,
    InvalidTransition
};

struct ChallengeMutationResult {
    ChallengeMutationStatus Status = ChallengeMutationStatus::Applied;
    double PreviousValue = 0, CurrentValue = 0;
    ChallengeProgressState PreviousState = ChallengeProgressState::InProgress, CurrentState = ChallengeProgressState::InProgress;

    // Compares the two sides and leaves Status aside; Become relies on this to turn an empty
    // change into NoChange.
    bool Changed() const { return PreviousValue != CurrentValue || PreviousState != CurrentState; }
};

class ChallengeProgress : public Object {
public:
    static constexpr int CurrentSchemaVersion = 1;

    ChallengeProgress() = default;  // for loading
    ChallengeProgress(std::string instanceId, const ChallengeDefinition& definition, std::string periodId,
                      double targetOverride = 0);

    int SchemaVersion = 0;
    std::string InstanceId, DefinitionId;
    int DefinitionVersion = 0;
    std::string PeriodId;
    double CurrentValue = 0;  // 0 to the target; only the operations below change it and the state
    ChallengeProgressState State = ChallengeProgressState::InProgress;
    double TargetOverride = 0;  // above 0: in place of the definition's target

    ChallengeDefinitionKey DefinitionKey() const { return {DefinitionId, DefinitionVersion}; }
    ChallengeValidationResult Validate() const;
    // Id and version must both agree, so a record made for version 1 does not match version 2.
    bool Matches(const ChallengeDefinition& definition) const { return definition.Key() == DefinitionKey(); }
    // With a definition target of 10, an override of 0 gives 10 and one of 15 gives 15.
    double ResolveTarget(const ChallengeDefinition& definition) const {
        return TargetOverride > 0 ? TargetOverride : definition.TargetValue;
    }

    ChallengeMutationResult Add(double amount, double target);
    ChallengeMutationResult Set(double value, double target);
    ChallengeMutationResult Complete();
    ChallengeMutationResult Invalidate();
    ChallengeMutationResult Unchanged(ChallengeMutationStatus why) const {
        return {why, CurrentValue, CurrentValue, State, State};
    }

private:
    ChallengeMutationResult Advance(double value, double target);
    ChallengeMutationResult Become(double value, ChallengeProgressState state);
};
