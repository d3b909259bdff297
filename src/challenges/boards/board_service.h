// Fills a board for a period, and finds it again afterwards. The pick depends on no chance: all players have the same
// challenges on the same day.
#pragma once

#include "challenges/boards/board_definition.h"
#include "challenges/session/session.h"

struct ChallengeBoardSlotViewData {
    std::string SlotId;
    ChallengeViewData Challenge;
};

// A snapshot for display, with the slots in the order of the saved assignments.
struct ChallengeBoardViewData {
    std::string BoardId;
    int BoardVersion = 0;
    std::string PeriodId;
    ChallengeBoardStateStatus Status = ChallengeBoardStateStatus::Active;
    List<ChallengeBoardSlotViewData> Slots;
};

// Activated means that a new state was saved, Restored that the saved one was found intact.
// PeriodExpired is a saved state whose time is over; RestoreInvalid is one that no longer fits the
// board or its challenges.
enum class ChallengeBoardActivationStatus {
    Activated,
    Restored,
    InvalidBoard,
    PeriodExpired,
    NoEligibleDefinition,
    AssignmentFailed,
    RestoreInvalid
};

struct ChallengeBoardActivationResult {
    ChallengeBoardActivationStatus Status;
    // Set for Activated and Restored if the view could be built, and for PeriodExpired if its
    // challenges are still known. Empty for the other results.
    std::optional<ChallengeBoardViewData> Board;
    // Empty for PeriodExpired too, which is an answer rather than an error.
    List<std::string> Errors;

    // False for Restored: the board is usable, but nothing new was put on it.
    bool Changed() const { return Status == ChallengeBoardActivationStatus::Activated; }
};

// Where a candidate is about to be placed.
struct ChallengeAssignmentContext {
    std::string BoardId;
    int BoardVersion = 0;
    std::string PeriodId, SlotId;
};

// Decides whether a definition may go into a slot. To keep the picks the same for all players, the
// answer must depend only on the arguments or on what all players share.
class IChallengeEligibilityPolicy {
public:
    virtual ~IChallengeEligibilityPolicy() = default;
    // The reason is read only after a refusal; if it is left blank, a general text takes its
    // place.
    virtual bool IsEligible(const ChallengeDefinition& definition, const ChallengeAssignmentContext& context,
                            std::string& reason) const = 0;
};

class AllowAllChallengeEligibilityPolicy : public IChallengeEligibilityPolicy {
public:
    // Static, so the reference that the service keeps to it by default does not dangle.
    static const AllowAllChallengeEligibilityPolicy Instance;
    bool IsEligible(const ChallengeDefinition&, const ChallengeAssignmentContext&, std::string&) const override { return true; }
};

class ChallengeBoardService {
public:
    // Counted per board id across all its versions. Older ones are removed together with their
    // challenges' historical data.
    static constexpr int ExpiredPeriodsRetainedPerBoard = 32;

    // Keeps references to both arguments, so they must outlive the service.
    explicit ChallengeBoardService(ChallengeSession& session,
                                   const IChallengeEligibilityPolicy& policy = AllowAllChallengeEligibilityPolicy::Instance)
        : session(session), eligibilityPolicy(policy) {}

    // A new period or version expires the one before, with all that was not claimed on it.
    ChallengeBoardActivationResult Activate(const ChallengeBoardDefinition& board, const std::string& periodId);
    // In place of one whose saved data is damaged. Challenges that are still known keep their progress.
    ChallengeBoardActivationResult Renew(const ChallengeBoardDefinition& board, const std::string& periodId);
    // Gives expired boards as well, as long as their state and challenges are kept; the view's
    // status tells them apart.
    std::optional<ChallengeBoardViewData> TryGetBoard(const std::string& boardId, int boardVersion,
                                                      const std::string& periodId) const;

    // When they refuse, they say why and have changed nothing.
    bool TryReplaceAssignment(const ChallengeBoardDefinition& board, const std::string& periodId, const std::string& slotId,
                              const ChallengeDefinitionKey& replacement, std::string& error);
    bool DebugRerollAll(const ChallengeBoardDefinition& board, const std::string& periodId,
                        const std::function<int(int count)>& random, std::string& error);

    // The same key and count give the same index from 0 to count - 1. Throws for a count of 0.
    static size_t StableIndex(std::string_view stableKey, size_t count);

private:
    // The pointer leads into the saved list and must not be kept across calls that add or remove
    // states. It can be written through although the method is const.
    ChallengeBoardState* FindState(const std::string& boardId, int boardVersion, const std::string& periodId) const;
    ChallengeBoardState* FindActiveState(const ChallengeBoardDefinition& board, const std::string& periodId,
                                         std::string& error) const;
    std::optional<ChallengeBoardViewData> ViewOf(const ChallengeBoardState& state) const;
    ChallengeBoardActivationResult Restore(const ChallengeBoardDefinition& board, const ChallengeBoardState& state) const;
    std::string Objection(const ChallengeDefinitionKey& candidate,
                          const ChallengeAssignmentContext& context) const;  // empty: none
    // Fills the state slot by slot, since later slots look at what earlier ones took. After false
    // the state is half filled and has to be thrown away.
    bool TrySelectAssignments(const ChallengeBoardDefinition& board, ChallengeBoardState& state, List<std::string>& errors) const;
    // Withdraws what it has assigned if a later one fails, so the session does not keep half a
    // board.
    bool TryAssignAll(const ChallengeBoardState& state, List<std::string>& errors);
    List<ChallengeDefinitionKey> RerollPool(const ChallengeBoardState& state, const ChallengeBoardSlotDefinition& slot,
                                            const List<ChallengeBoardAssignment>& picks) const;
    bool IsStillThere(const ChallengeBoardState& state, const ChallengeBoardAssignment& assignment) const;
    void Withdraw(const std::string& instanceId);
    // Marks the states and invalidates their challenges, but leaves both in the save;
    // PruneExpiredHistory removes them later.
    void ExpirePreviousStates(const std::string& boardId);
    void PruneExpiredHistory(const std::string& boardId);

    ChallengeSession& session;
    const IChallengeEligibilityPolicy& eligibilityPolicy;
};
