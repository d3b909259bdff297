// The player's challenges: restored from the save, given out, claimed once, and cleared away. It changes the save data in
// place, and never saves by itself.
#pragma once

#include "challenges/progress/runtime.h"
#include "challenges/session/save_data.h"
#include "challenges/session/view_data.h"

enum class ChallengeSessionChangeType { Assigned, Progressed, ReadyToComplete, Completed, Claimed, Invalidated, Removed };
enum class ChallengeViewFilter { All, InProgress, ReadyToComplete, Completed, Invalidated };
enum class ChallengeClaimStatus {
    Claimed,
    AlreadyClaimed,
    InstanceNotFound,
    DefinitionNotFound,
    NotReady,
    RewardMissing,
    GrantFailed
};

struct ChallengeSessionChange {
    ChallengeSessionChangeType Type;
    ChallengeViewData Challenge;
};

struct ChallengeClaimResult {
    ChallengeClaimStatus Status;
    std::optional<ChallengeRewardReceipt> Receipt;
    std::string Error;

    bool Changed() const { return Status == ChallengeClaimStatus::Claimed; }
};

struct ChallengeRestoreIssue {
    std::string InstanceId;
    ChallengeActivationStatus Status;

    bool operator==(const ChallengeRestoreIssue&) const = default;
};

struct ChallengeRewardGrant {
    std::string TransactionId;
    std::string ChallengeInstanceId;  // or the source of a reward that belongs to no challenge
    ChallengeRewardDefinition Reward;
    std::string DefinitionId;  // empty for such a reward
};

class IChallengeRewardGranter {
public:
    virtual ~IChallengeRewardGranter() = default;
    virtual void Grant(const ChallengeRewardGrant& grant) = 0;  // throws when it has not
};

class IChallengeTargetResolver {
public:
    virtual ~IChallengeTargetResolver() = default;
    virtual std::optional<double> TryResolveTarget(const ChallengeDefinition& definition,
                                                   const std::string& targetSource) const = 0;
};

class ChallengeSession {
public:
    ChallengeSession(const List<ChallengeDefinition>& definitions, Ref<ChallengeSaveData> saveData);  // none: a new record
    ChallengeSession(const ChallengeSession&) = delete;

    const Ref<ChallengeSaveData> SaveData;
    const std::unique_ptr<ChallengeRuntime> Runtime;
    std::unique_ptr<IChallengeTargetResolver> TargetResolver;
    Event<const ChallengeSessionChange&> Changed;

    const List<ChallengeRestoreIssue>& RestoreIssues() const { return restoreIssues; }
    std::optional<ChallengeViewData> TryGetChallenge(const std::string& instanceId) const;
    List<ChallengeViewData> GetChallenges(ChallengeViewFilter filter = ChallengeViewFilter::All) const;

    // A definition is given out once in a period.
    ChallengeActivation Assign(const ChallengeDefinitionKey& definition, const std::string& instanceId,
                               const std::string& periodId);
    // Nothing for an unknown instance. One with a reward is completed only by its claim.
    std::optional<ChallengeMutationResult> TryComplete(const std::string& instanceId);
    std::optional<ChallengeMutationResult> TryInvalidate(const std::string& instanceId);
    bool RemoveInvalidated(const std::string& instanceId);
    void RemoveUnknown(const std::string& instanceId);  // whose definition is gone; what was paid for it stays noted
    void RemoveHistoricalData(const std::set<std::string>& instanceIds, const std::string& boardId, const std::string& periodId);

    ChallengeClaimResult Claim(const std::string& instanceId, IChallengeRewardGranter& rewardGranter);
    // Also of one that had reached its target when its period expired.
    ChallengeClaimResult ClaimEarned(const std::string& instanceId, IChallengeRewardGranter& rewardGranter);
    ChallengeClaimResult ClaimRewardOnce(const std::string& transactionId, const std::string& sourceId,
                                         const ChallengeRewardDefinition& reward, IChallengeRewardGranter& rewardGranter);
    bool HasRewardReceipt(const std::string& transactionId) const { return FindReceipt(transactionId).has_value(); }

    static std::string TransactionIdOf(const std::string& sourceId) { return "challenge:" + sourceId + ":reward"; }
    static std::string CompletionSourceId(const std::string& boardId, const std::string& periodId) {
        return boardId + ':' + periodId + ":completion";
    }

private:
    using AssignmentKey = std::pair<ChallengeDefinitionKey, std::string>;  // and the period
    static AssignmentKey KeyOf(const ChallengeProgress& progress) { return {progress.DefinitionKey(), progress.PeriodId}; }

    std::optional<ChallengeActivationStatus> Restore(const Ref<ChallengeProgress>& progress);  // what was wrong with it
    Ref<ChallengeProgress> Find(const std::string& instanceId) const;
    const ChallengeDefinition* DefinitionOf(const ChallengeProgress& progress) const;
    double TargetOverrideOf(const ChallengeDefinition& definition) const;
    void Forget(const Ref<ChallengeProgress>& progress);
    std::optional<ChallengeRewardReceipt> FindReceipt(const std::string& transactionId) const;
    ChallengeClaimResult GrantOnce(const ChallengeRewardGrant& grant, IChallengeRewardGranter& rewardGranter,
                                   const Ref<ChallengeProgress>& completed);
    void Publish(ChallengeSessionChangeType type, const ChallengeProgress& progress);

    List<ChallengeRestoreIssue> restoreIssues;
    std::map<std::string, Ref<ChallengeProgress>> progressByInstanceId;  // what is saved and not in here is set aside
    std::set<AssignmentKey> assignmentKeys;                              // of those in it that are not invalidated
};
