// A board has named slots; in each period every slot gets one of its candidates. Slots and candidates may change only together
// with a higher version, or the board that was saved for the running period cannot be restored.
#pragma once

#include "challenges/definitions/definition.h"
#include "engine/assets/asset.h"

struct ChallengeBoardSlotDefinition {
    std::string SlotId;
    List<ChallengeDefinitionKey> Candidates;
};

struct ChallengeBoardDefinition {
    std::string Id;
    int Version = 1;
    List<ChallengeBoardSlotDefinition> Slots;

    const ChallengeBoardSlotDefinition* FindSlot(const std::string& slotId) const;
    ChallengeValidationResult Validate() const;
};

// The same as it is written in the content.
struct ChallengeBoardCandidateContent {
    std::string definitionId;
    int definitionVersion = 1;

    ChallengeDefinitionKey ToKey() const { return {definitionId, definitionVersion}; }
};

struct ChallengeBoardSlotContent {
    std::string slotId;
    List<ChallengeBoardCandidateContent> candidates;

    ChallengeBoardSlotDefinition ToDefinition() const;
};

class ChallengeBoardDefinitionAsset : public DataAsset {
public:
    std::string boardId;
    int version = 1;
    List<ChallengeBoardSlotContent> slots;

    ChallengeBoardDefinition BuildDefinition() const;  // throws all that is wrong with it
};
