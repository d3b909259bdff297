/*
 * Gives a board's state and its assignments their saved form, and checks and searches that state.
 * Lookup and replacement go through the assignments by slot id and take the first match, so they
 * count on slot ids being unique. Validate is what checks this, but the lookups don't call it
 * themselves. Validation gathers errors instead of stopping at the first, and the state's check
 * takes in the errors of its assignments.
 */
#include "challenges/boards/board_state.h"

#include "engine/members/describe.h"
#include "engine/text/format.h"

DESCRIBE_ENUM(ChallengeBoardStateStatus, Active, Expired);
DESCRIBE(ChallengeBoardAssignment) {
    // The quoted names are the keys in the save and differ from the member names. Changing one
    // would cut the member off from data saved under the old key.
    FIELD(SlotId).Saved("slot");
    FIELD(InstanceId).Saved("instance");
    FIELD(DefinitionId).Saved("definition");
    FIELD(DefinitionVersion).Saved("definitionVersion");
}
DESCRIBE(ChallengeBoardState) {
    FIELD(BoardId).Saved("board");
    FIELD(BoardVersion).Saved("boardVersion");
    FIELD(PeriodId).Saved("period");
    FIELD(Status).Saved("status");
    FIELD(Assignments).Saved("assignments").ReplaceOnRead();
    FIELD(CompletionPaid).Saved("paid");
}

ChallengeValidationResult ChallengeBoardAssignment::Validate() const {
    ChallengeValidationResult result;
    result.Require(!IsBlank(SlotId), "Board assignment slot id is required.");
    result.Require(!IsBlank(InstanceId), "Board assignment instance id is required.");
    result.Require(!IsBlank(DefinitionId), "Board assignment definition id is required.");
    result.Require(DefinitionVersion >= 1, "Board assignment definition version must be greater than zero.");
    return result;
}

const ChallengeBoardAssignment* ChallengeBoardState::FindAssignment(const std::string& slotId) const {
    // Only SlotId is compared. The pointer returned leads into Assignments itself, so it holds
    // only while that element stays in place.
    const auto found = std::ranges::find(Assignments, slotId, &ChallengeBoardAssignment::SlotId);
    return found == Assignments.end() ? nullptr : &*found;
}

bool ChallengeBoardState::ReplaceAssignment(const ChallengeBoardAssignment& replacement) {
    const auto found = std::ranges::find(Assignments, replacement.SlotId, &ChallengeBoardAssignment::SlotId);
    // The whole element is overwritten where it stands, which keeps the order of the slots. With
    // an unknown slot id the list is left as it was and the result is false.
    if (found != Assignments.end()) *found = replacement;
    return found != Assignments.end();
}

std::set<std::string> ChallengeBoardState::InstanceIds() const {
    std::set<std::string> ids;
    for (const ChallengeBoardAssignment& assignment : Assignments) ids.insert(assignment.InstanceId);
    return ids;
}

std::string ChallengeBoardState::ProgressPeriodId() const {
    // Versions below 2 leave the version out: board "daily" in period "p:3" gives "daily:p:3",
    // while version 2 gives "daily:v2:p:3".
    return BoardVersion < 2 ? BoardId + ':' + PeriodId : Format("{0}:v{1}:{2}", BoardId, BoardVersion, PeriodId);
}

ChallengeValidationResult ChallengeBoardState::Validate() const {
    ChallengeValidationResult result;
    result.Require(!IsBlank(BoardId), "Board state id is required.");
    result.Require(BoardVersion >= 1, "Board state version must be greater than zero.");
    result.Require(!IsBlank(PeriodId), "Board state period id is required.");
    // An enum can hold a number outside its names, so both known values are tested and a different
    // one is reported.
    result.Require(Status == ChallengeBoardStateStatus::Active || IsExpired(),
                   Format("Unknown board state status '{0}'.", Status));
    result.Require(!Assignments.empty(), "Board state must contain at least one assignment.");
    std::set<std::string> slots, instances;
    for (const ChallengeBoardAssignment& one : Assignments) {
        result.Combine(one.Validate());
        // A blank id was already reported by the assignment's own check. Skipping it here keeps
        // two blank ids from also counting as duplicates. For a repeated id, insert gives false in
        // second, which becomes the error.
        result.Require(IsBlank(one.SlotId) || slots.insert(one.SlotId).second,
                       "Duplicate board assignment slot '" + one.SlotId + "'.");
        result.Require(IsBlank(one.InstanceId) || instances.insert(one.InstanceId).second,
                       "Duplicate board assignment instance '" + one.InstanceId + "'.");
    }
    return result;
}
