// What stands on one board in one period. It is saved.
#pragma once

#include "challenges/definitions/definition.h"

enum class ChallengeBoardStateStatus { Active, Expired };

struct ChallengeBoardAssignment {
    std::string SlotId, InstanceId, DefinitionId;
    int DefinitionVersion = 0;

    ChallengeDefinitionKey DefinitionKey() const { return {DefinitionId, DefinitionVersion}; }
    ChallengeValidationResult Validate() const;
};

struct ChallengeBoardState {
    std::string BoardId;
    int BoardVersion = 0;
    std::string PeriodId;
    ChallengeBoardStateStatus Status = ChallengeBoardStateStatus::Active;
    List<ChallengeBoardAssignment> Assignments;  // in the order of the slots
    bool CompletionPaid = false;                 // the reward for all of it: a second proof, should the receipts be lost

    bool IsExpired() const { return Status == ChallengeBoardStateStatus::Expired; }
    void Expire() { Status = ChallengeBoardStateStatus::Expired; }
    const ChallengeBoardAssignment* FindAssignment(const std::string& slotId) const;
    bool ReplaceAssignment(const ChallengeBoardAssignment& replacement);  // that of its slot
    std::set<std::string> InstanceIds() const;
    std::string ProgressPeriodId() const;  // of its challenges: it keeps boards, and the versions of one, apart
    ChallengeValidationResult Validate() const;
};
