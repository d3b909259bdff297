/*
 * Turns the board content into definitions and checks them. BuildDefinition copies the asset slot
 * by slot and then calls Validate, which goes through the whole board and collects its errors
 * instead of stopping at the first. A board that fails the check leaves BuildDefinition only as an
 * exception.
 */
#include "challenges/boards/board_definition.h"

#include "engine/text/format.h"

DESCRIBE(ChallengeBoardCandidateContent) {
    FIELD(definitionId);
    FIELD(definitionVersion);
}
DESCRIBE(ChallengeBoardSlotContent) {
    FIELD(slotId);
    FIELD(candidates);
}
DESCRIBE(ChallengeBoardDefinitionAsset) {
    FIELD(boardId);
    FIELD(version);
    FIELD(slots);
}

namespace {

void ValidateCandidates(const ChallengeBoardSlotDefinition& slot, ChallengeValidationResult& result) {
    result.Require(!slot.Candidates.empty(), Format("Board slot '{0}' must contain at least one candidate.", slot.SlotId));
    std::set<ChallengeDefinitionKey> seen;
    for (const ChallengeDefinitionKey& candidate : slot.Candidates) {
        // An invalid reference does not enter the set, so the same bad one listed twice gives two
        // of these errors and no duplicate.
        if (IsBlank(candidate.Id) || candidate.Version < 1)
            result.Errors.push_back(Format("Board slot '{0}' contains an invalid definition reference.", slot.SlotId));
        else if (!seen.insert(candidate).second)
            result.Errors.push_back(Format("Board slot '{0}' contains duplicate candidate '{1}' v{2}.", slot.SlotId, candidate.Id,
                                           candidate.Version));
    }
}

}  // namespace

// The pointer leads into Slots and holds only until that list changes. Null when no slot has the
// id.
const ChallengeBoardSlotDefinition* ChallengeBoardDefinition::FindSlot(const std::string& slotId) const {
    const auto found = std::ranges::find(Slots, slotId, &ChallengeBoardSlotDefinition::SlotId);
    return found == Slots.end() ? nullptr : &*found;
}

ChallengeValidationResult ChallengeBoardDefinition::Validate() const {
    ChallengeValidationResult result;
    result.Require(!IsBlank(Id), "Board id is required.");
    result.Require(Version >= 1, "Board version must be greater than zero.");
    result.Require(!Slots.empty(), "Board must contain at least one slot.");
    for (size_t i = 0; i < Slots.size(); ++i) {
        const ChallengeBoardSlotDefinition& slot = Slots[i];
        // FindSlot gives the first slot with an id, so a later one with the same id has another
        // address: for the ids a, b, a only the slot at index 2 is reported.
        if (IsBlank(slot.SlotId)) result.Errors.push_back(Format("Board slot at index {0} requires an id.", i));
        else if (FindSlot(slot.SlotId) != &slot) result.Errors.push_back(Format("Duplicate board slot id '{0}'.", slot.SlotId));
        // Done for a slot with a bad id too, so that its candidates' errors come out in the same
        // pass.
        ValidateCandidates(slot, result);
    }
    return result;
}

ChallengeBoardSlotDefinition ChallengeBoardSlotContent::ToDefinition() const {
    ChallengeBoardSlotDefinition slot{slotId};
    for (const ChallengeBoardCandidateContent& candidate : candidates) slot.Candidates.push_back(candidate.ToKey());
    return slot;
}

ChallengeBoardDefinition ChallengeBoardDefinitionAsset::BuildDefinition() const {
    ChallengeBoardDefinition board{boardId, version};
    for (const ChallengeBoardSlotContent& slot : slots) board.Slots.push_back(slot.ToDefinition());
    // Checked once all slots are in, since an empty board and duplicate slot ids only show on the
    // whole.
    if (const ChallengeValidationResult check = board.Validate(); !check.IsValid()) throw std::logic_error(check.Text());
    return board;
}
