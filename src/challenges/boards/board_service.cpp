/*
 * Picks a candidate for each slot of a board from a hash of board id, version, period and slot,
 * assigns the picks to the session as challenges, and saves the result as a board state. Activate
 * first looks for a saved state and restores it rather than picking anew; otherwise the order is
 * select, assign, expire the older states, save, prune. The states are kept in
 * session.SaveData->Boards, the challenges in the session, and the instance ids tie them together.
 * A view is put together from both, and there is none when they disagree.
 */
#include "challenges/boards/board_service.h"

#include "engine/storage/encoding.h"
#include "engine/text/format.h"
#include "foundation/helpers/stable_hash.h"

// Has no data, so one object serves all services that are given no policy of their own.
const AllowAllChallengeEligibilityPolicy AllowAllChallengeEligibilityPolicy::Instance;

namespace {

// Keeps the parts of a key apart: without it, "ab" and "c" would give the same key as "a" and
// "bc".
constexpr const char* kSeparator = "\x1f";

// Feeds both the first index tried for a slot and the instance id, so a change to its parts or
// their order changes the picks as well as the ids.
std::string StableKey(const ChallengeBoardState& state, const std::string& slot) {
    return Join(std::array{state.BoardId, std::to_string(state.BoardVersion), state.PeriodId, slot}, kSeparator);
}

// `variant` tells a replacement or a reroll from the slot's first challenge.
ChallengeBoardAssignment AssignmentOf(const ChallengeBoardState& state, const std::string& slotId,
                                      const ChallengeDefinitionKey& definition, const std::string& variant = {}) {
    // The definition is not part of the key unless the variant names it. A slot's first challenge
    // therefore has the same id whichever candidate was picked, and whoever looks it up must
    // compare the definition too.
    const std::string digest = Sha256(StableKey(state, variant.empty() ? slotId : slotId + kSeparator + variant));
    // 16 bytes of the digest give 32 hex digits after the prefix.
    return {slotId, "challenge:" + ToHex(digest.substr(0, 16)), definition.Id, definition.Version};
}

ChallengeAssignmentContext ContextOf(const ChallengeBoardState& state, const std::string& slotId) {
    return {state.BoardId, state.BoardVersion, state.PeriodId, slotId};
}

bool Holds(const List<ChallengeBoardAssignment>& assignments, const ChallengeDefinitionKey& definition) {
    return std::ranges::count(assignments, definition, &ChallengeBoardAssignment::DefinitionKey) > 0;
}

// Equal counts rule out an assignment for a slot that the board no longer has: two saved
// assignments do not fit a board with one slot, even if that slot matches.
bool Fits(const ChallengeBoardState& state, const ChallengeBoardDefinition& board) {
    return state.Assignments.size() == board.Slots.size() &&
           std::ranges::all_of(board.Slots, [&](const ChallengeBoardSlotDefinition& slot) {
               const ChallengeBoardAssignment* assignment = state.FindAssignment(slot.SlotId);
               return assignment && slot.Candidates.Contains(assignment->DefinitionKey());
           });
}

std::string NothingFor(const std::string& slotId) {
    return Format("Board slot '{0}' has no eligible unique definition.", slotId);
}

}  // namespace

// The hash's lowest bit is only the parity of the key: slots with two candidates all change on the same days.
size_t ChallengeBoardService::StableIndex(std::string_view stableKey, size_t count) {
    if (count < 1) throw std::out_of_range("count");
    // A hash of 17 with 5 candidates gives index 2. Adding or removing a candidate changes the
    // divisor, and with it the picks of most periods.
    return StableHash(stableKey) % count;
}

// --- finding ---

ChallengeBoardState* ChallengeBoardService::FindState(const std::string& boardId, int boardVersion,
                                                      const std::string& periodId) const {
    for (ChallengeBoardState& state : session.SaveData->Boards)
        if (state.BoardId == boardId && state.BoardVersion == boardVersion && state.PeriodId == periodId) return &state;
    return nullptr;
}

// An expired state gives the same error as a missing one, since neither may be changed any more.
ChallengeBoardState* ChallengeBoardService::FindActiveState(const ChallengeBoardDefinition& board, const std::string& periodId,
                                                            std::string& error) const {
    ChallengeBoardState* state = FindState(board.Id, board.Version, periodId);
    if (state && !state->IsExpired()) return state;
    error = Format("Active board '{0}' for period '{1}' was not found.", board.Id, periodId);
    return nullptr;
}

// All or nothing: a single challenge that is gone or does not match leaves no view, so a caller
// never sees a board with a slot missing.
std::optional<ChallengeBoardViewData> ChallengeBoardService::ViewOf(const ChallengeBoardState& state) const {
    if (!state.Validate().IsValid()) return std::nullopt;
    ChallengeBoardViewData view{state.BoardId, state.BoardVersion, state.PeriodId, state.Status};
    for (const ChallengeBoardAssignment& assignment : state.Assignments) {
        const std::optional<ChallengeViewData> challenge = session.TryGetChallenge(assignment.InstanceId);
        // The period is compared with ProgressPeriodId because that is what the challenge was
        // assigned with.
        if (!challenge || challenge->DefinitionId != assignment.DefinitionId ||
            challenge->DefinitionVersion != assignment.DefinitionVersion || challenge->PeriodId != state.ProgressPeriodId())
            return std::nullopt;
        view.Slots.push_back({assignment.SlotId, *challenge});
    }
    return view;
}

std::optional<ChallengeBoardViewData> ChallengeBoardService::TryGetBoard(const std::string& boardId, int boardVersion,
                                                                         const std::string& periodId) const {
    const ChallengeBoardState* state = FindState(boardId, boardVersion, periodId);
    return state ? ViewOf(*state) : std::nullopt;
}

// --- a new period ---

ChallengeBoardActivationResult ChallengeBoardService::Activate(const ChallengeBoardDefinition& board,
                                                               const std::string& periodId) {
    using enum ChallengeBoardActivationStatus;
    ChallengeValidationResult check = board.Validate();
    check.Require(!IsBlank(periodId), "Board period id is required.");
    if (!check.IsValid()) return {InvalidBoard, {}, check.Errors};
    // A saved state is never picked anew, even if another candidate would be eligible by now. This
    // makes it possible to call Activate again within a period without losing progress.
    if (const ChallengeBoardState* saved = FindState(board.Id, board.Version, periodId)) return Restore(board, *saved);

    ChallengeBoardState state{board.Id, board.Version, periodId};
    // Nothing in the session or the save has been touched up to here; only the local state is
    // filled.
    if (List<std::string> errors; !TrySelectAssignments(board, state, errors)) return {NoEligibleDefinition, {}, errors};
    if (List<std::string> errors; !TryAssignAll(state, errors)) return {AssignmentFailed, {}, errors};
    // Must come before the new state is added, as it expires every active state with this board
    // id. It also waits until all assignments have succeeded, so a failed activation leaves the
    // previous board running.
    ExpirePreviousStates(board.Id);
    session.SaveData->Boards.push_back(state);
    PruneExpiredHistory(board.Id);
    return {Activated, ViewOf(state)};
}

// Selects as Activate does, but ignores the saved state. With the same board, period and eligible
// candidates it arrives at the same instance ids, and this is how it finds the challenges that can
// be kept.
ChallengeBoardActivationResult ChallengeBoardService::Renew(const ChallengeBoardDefinition& board, const std::string& periodId) {
    using enum ChallengeBoardActivationStatus;
    ChallengeBoardState state{board.Id, board.Version, periodId};
    if (List<std::string> errors; !TrySelectAssignments(board, state, errors)) return {NoEligibleDefinition, {}, errors};
    for (const ChallengeBoardAssignment& next : state.Assignments) {
        if (IsStillThere(state, next)) continue;
        // What is left under this id must go before Assign, because the new challenge takes the
        // very same id.
        Withdraw(next.InstanceId);
        session.RemoveUnknown(next.InstanceId);
        const ChallengeActivation activation = session.Assign(next.DefinitionKey(), next.InstanceId, state.ProgressPeriodId());
        if (activation.Status != ChallengeActivationStatus::Activated)
            return {AssignmentFailed, {}, activation.Validation.Errors};
    }
    List<ChallengeBoardState>& states = session.SaveData->Boards;
    // Removed instead of expired, whatever the version: ExpirePreviousStates would invalidate the
    // challenges of these states, and the new state may have kept them under the same ids.
    std::erase_if(states, [&](const auto& old) { return old.BoardId == board.Id && old.PeriodId == periodId; });
    ExpirePreviousStates(board.Id);
    states.push_back(state);
    PruneExpiredHistory(board.Id);
    return {Activated, ViewOf(state)};
}

// Stricter than a look at the id, which can belong to another definition in the same slot. An
// invalidated challenge counts as gone and is assigned afresh.
bool ChallengeBoardService::IsStillThere(const ChallengeBoardState& state, const ChallengeBoardAssignment& assignment) const {
    const std::optional<ChallengeViewData> known = session.TryGetChallenge(assignment.InstanceId);
    return known && known->DefinitionId == assignment.DefinitionId && known->DefinitionVersion == assignment.DefinitionVersion &&
           known->PeriodId == state.ProgressPeriodId() && known->State != ChallengeProgressState::Invalidated;
}

// Only reads. Expiry is checked first, so a period that is over is reported as such even if the
// board's content has changed since.
ChallengeBoardActivationResult ChallengeBoardService::Restore(const ChallengeBoardDefinition& board,
                                                              const ChallengeBoardState& state) const {
    using enum ChallengeBoardActivationStatus;
    if (state.IsExpired()) return {PeriodExpired, ViewOf(state)};
    if (!Fits(state, board))
        return {RestoreInvalid, {}, {Format("Board '{0}' v{1} changed without a version increment.", board.Id, board.Version)}};
    // The state fits the board, but its challenges in the session may still be missing or
    // different; then there is no view.
    if (const auto view = ViewOf(state)) return {Restored, view};
    return {RestoreInvalid, {}, {Format("Board '{0}' period '{1}' could not be restored.", board.Id, state.PeriodId)}};
}

std::string ChallengeBoardService::Objection(const ChallengeDefinitionKey& candidate,
                                             const ChallengeAssignmentContext& context) const {
    const ChallengeDefinition* definition = session.Runtime->DefinitionCatalog.TryGet(candidate);
    if (!definition)
        return Format("Board slot '{0}' references missing definition '{1}' v{2}.", context.SlotId, candidate.Id,
                      candidate.Version);
    std::string reason;
    // The policy's reason is used only for a refusal. An empty result means that the candidate may
    // be placed.
    if (eligibilityPolicy.IsEligible(*definition, context, reason)) return {};
    return Format("Definition '{0}' v{1} is ineligible for slot '{2}': {3}", candidate.Id, candidate.Version, context.SlotId,
                  IsBlank(reason) ? "no reason provided" : reason);
}

// Slots choose in the board's order, and an earlier choice is not taken back for a later slot: if
// the first slot takes the only candidate of the second, the whole selection fails. Each slot
// needs at least one candidate, or StableIndex throws.
bool ChallengeBoardService::TrySelectAssignments(const ChallengeBoardDefinition& board, ChallengeBoardState& state,
                                                 List<std::string>& errors) const {
    for (const ChallengeBoardSlotDefinition& slot : board.Slots) {
        // Candidates are tried from the hashed start and around the end: with 3 of them and a
        // start of 2, the order is 2, 0, 1. The loop ends with the first one that is placed.
        const size_t count = slot.Candidates.size(), start = StableIndex(StableKey(state, slot.SlotId), count);
        for (size_t i = 0; i < count && !state.FindAssignment(slot.SlotId); ++i) {
            const ChallengeDefinitionKey& candidate = slot.Candidates[(start + i) % count];
            // Already taken by an earlier slot. This adds no error, unlike a missing or ineligible
            // definition.
            if (Holds(state.Assignments, candidate)) continue;
            const std::string objection = Objection(candidate, ContextOf(state, slot.SlotId));
            if (objection.empty()) state.Assignments.push_back(AssignmentOf(state, slot.SlotId, candidate));
            else errors.push_back(objection);
        }
        if (state.FindAssignment(slot.SlotId)) continue;
        // The objections collected on the way come before this line, so the caller can see why
        // each was refused. After a success they are of no use, and the callers drop them.
        errors.push_back(NothingFor(slot.SlotId));
        return false;
    }
    return true;
}

bool ChallengeBoardService::TryAssignAll(const ChallengeBoardState& state, List<std::string>& errors) {
    for (size_t i = 0; i < state.Assignments.size(); ++i) {
        const ChallengeBoardAssignment& next = state.Assignments[i];
        const ChallengeActivation activation = session.Assign(next.DefinitionKey(), next.InstanceId, state.ProgressPeriodId());
        if (activation.Status == ChallengeActivationStatus::Activated) continue;
        // Takes back the ones already assigned: if the third fails, i is 2 and the first two are
        // withdrawn. The list is reset below to the session's own errors, with the slot named
        // last.
        for (size_t made = 0; made < i; ++made) Withdraw(state.Assignments[made].InstanceId);
        errors = activation.Validation.Errors;
        errors.push_back(Format("Board slot '{0}' assignment failed with status '{1}'.", next.SlotId, activation.Status));
        return false;
    }
    return true;
}

// Invalidated first, then removed. The ids are derived from the board and not drawn by chance, so
// the same one can be needed again.
void ChallengeBoardService::Withdraw(const std::string& instanceId) {
    session.TryInvalidate(instanceId);
    session.RemoveInvalidated(instanceId);
}

void ChallengeBoardService::ExpirePreviousStates(const std::string& boardId) {
    List<std::string> instanceIds;  // first all states: whoever hears of the rest may refresh another board
    for (ChallengeBoardState& state : session.SaveData->Boards) {
        // Other versions of the board are included, which is how a new version ends the old one
        // within the same period.
        if (state.BoardId != boardId || state.Status != ChallengeBoardStateStatus::Active) continue;
        state.Expire();
        for (const ChallengeBoardAssignment& assignment : state.Assignments) instanceIds.push_back(assignment.InstanceId);
    }
    for (const std::string& instanceId : instanceIds) session.TryInvalidate(instanceId);
}

// New states are added at the back, so going backwards meets the newest expired ones first. Of 34
// expired states the two oldest are removed.
void ChallengeBoardService::PruneExpiredHistory(const std::string& boardId) {
    List<ChallengeBoardState>& states = session.SaveData->Boards;
    int newer = 0;
    for (size_t i = states.size(); i-- > 0;) {
        // The counter rises only for expired states of this board, because the conditions before
        // it stop the evaluation. Removing at i moves only entries that were already visited.
        if (states[i].BoardId != boardId || !states[i].IsExpired() || ++newer <= ExpiredPeriodsRetainedPerBoard) continue;
        session.RemoveHistoricalData(states[i].InstanceIds(), boardId, states[i].PeriodId);
        states.RemoveAt(i);
    }
}

// --- changing a running board ---

bool ChallengeBoardService::TryReplaceAssignment(const ChallengeBoardDefinition& board, const std::string& periodId,
                                                 const std::string& slotId, const ChallengeDefinitionKey& replacement,
                                                 std::string& error) {
    auto refuse = [&](std::string why) {
        error = std::move(why);
        return false;
    };
    const ChallengeBoardState* state = FindActiveState(board, periodId, error);
    if (!state) return false;
    // The replacement has to come from the slot's own candidates, or Restore would later refuse
    // the saved board as changed.
    if (const ChallengeBoardSlotDefinition* slot = board.FindSlot(slotId); !slot || !slot->Candidates.Contains(replacement))
        return refuse(Format("'{0}' v{1} is not a candidate of slot '{2}'.", replacement.Id, replacement.Version, slotId));
    // Covers the slot itself as well: a challenge cannot be replaced by its own definition.
    if (Holds(state->Assignments, replacement)) return refuse(Format("'{0}' is already on the board.", replacement.Id));
    const ChallengeBoardAssignment* assignment = state->FindAssignment(slotId);
    const std::optional<ChallengeViewData> old = assignment ? session.TryGetChallenge(assignment->InstanceId) : std::nullopt;
    // A challenge that is finished or claimed stays where it is; only one still in progress can be
    // exchanged.
    if (!old || old->State != ChallengeProgressState::InProgress)
        return refuse(Format("Slot '{0}' is not an in-progress challenge.", slotId));

    // The new one first: when it is refused, the old one is still there.
    const ChallengeBoardAssignment next =
        AssignmentOf(*state, slotId, replacement, replacement.Id + kSeparator + std::to_string(replacement.Version));
    const ChallengeActivation activation = session.Assign(replacement, next.InstanceId, state->ProgressPeriodId());
    if (activation.Status != ChallengeActivationStatus::Activated)
        return refuse(Format("Assignment failed with status '{0}': {1}", activation.Status, activation.Validation.Text()));
    // Looked up again because the pointer above is const, and because it would dangle if Boards
    // had grown during Assign.
    FindState(board.Id, board.Version, periodId)->ReplaceAssignment(next);
    Withdraw(old->InstanceId);
    return true;
}

// Only what the session will accept: the old challenges are gone by the time it is asked.
List<ChallengeDefinitionKey> ChallengeBoardService::RerollPool(const ChallengeBoardState& state,
                                                               const ChallengeBoardSlotDefinition& slot,
                                                               const List<ChallengeBoardAssignment>& picks) const {
    List<ChallengeDefinitionKey> pool = slot.Candidates;
    std::erase_if(pool,
                  [&](const auto& one) { return Holds(picks, one) || !Objection(one, ContextOf(state, slot.SlotId)).empty(); });
    const std::set<std::string> leaving = state.InstanceIds();
    for (const ChallengeViewData& other : session.GetChallenges()) {
        // The board's own challenges are about to leave and block nothing. Others in the same
        // progress period do, for instance those of another board.
        const bool stays = other.State != ChallengeProgressState::Invalidated && !leaving.contains(other.InstanceId);
        if (stays && other.PeriodId == state.ProgressPeriodId())
            pool.Remove(ChallengeDefinitionKey{other.DefinitionId, other.DefinitionVersion});
    }
    const ChallengeBoardAssignment* now = state.FindAssignment(slot.SlotId);
    // A reroll should show something new where it can: from a and b with a on the board only b is
    // left, while a lone a stays.
    if (now && pool.size() > 1) pool.Remove(now->DefinitionKey());
    return pool;
}

bool ChallengeBoardService::DebugRerollAll(const ChallengeBoardDefinition& board, const std::string& periodId,
                                           const std::function<int(int count)>& random, std::string& error) {
    const ChallengeBoardState* found = FindActiveState(board, periodId, error);
    if (!found) return false;
    // A copy, since the saved state is changed pick by pick below while the old ids and the period
    // are still needed.
    const ChallengeBoardState state = *found;
    // The random part gives each reroll fresh instance ids, even when a slot gets a definition it
    // has had before.
    const std::string variant = std::string("reroll") + kSeparator + RandomId();
    List<ChallengeBoardAssignment> picks;
    // All slots are picked before any challenge is removed, so an empty pool leaves the board as
    // it was.
    for (const ChallengeBoardSlotDefinition& slot : board.Slots) {
        const List<ChallengeDefinitionKey> pool = RerollPool(state, slot, picks);
        if (pool.empty()) {
            error = NothingFor(slot.SlotId);
            return false;
        }
        // `random` is given the pool's size and must return an index from 0 to one below it.
        picks.push_back(AssignmentOf(state, slot.SlotId, pool[static_cast<size_t>(random(pool.Count()))], variant));
    }

    // All the old ones go before the first new one is assigned, because a definition may move from
    // one slot to another.
    for (const std::string& instanceId : state.InstanceIds()) session.Runtime->Engine.Deactivate(instanceId);
    session.RemoveHistoricalData(state.InstanceIds(), board.Id, periodId);
    for (const ChallengeBoardAssignment& pick : picks) {
        const ChallengeActivation activation = session.Assign(pick.DefinitionKey(), pick.InstanceId, state.ProgressPeriodId());
        if (activation.Status != ChallengeActivationStatus::Activated) {
            error = Format("Slot '{0}' assignment failed with status '{1}': {2}", pick.SlotId, activation.Status,
                           activation.Validation.Text());
            return false;
        }
        // Saved right after its own assignment, so that the slot points to the new challenge and
        // no longer to the removed one.
        FindState(board.Id, board.Version, periodId)->ReplaceAssignment(pick);
    }
    return true;
}
