// The game's one challenge system. Whatever changes through it is saved.
#pragma once

#include "challenges/boards/schedule_service.h"

class ChallengeDefinitionCatalogAsset;

class ChallengeClock {
public:
    static DateTime UtcNow();
    static DateTime AsUtc(DateTime time) { return time.As(DateTime::Kind::Utc); }
};

// All but the first three throw while it is not initialised.
class ChallengeSystemService {
public:
    static void Initialize(const ChallengeDefinitionCatalogAsset& catalog);
    static void Shutdown();
    static bool IsInitialized();

    static ChallengeSession& Session();
    static Event<const ChallengeSessionChange&> Changed;

    static ChallengeActivation Assign(const ChallengeDefinitionKey& definition, const std::string& instanceId,
                                      const std::string& periodId);
    static std::optional<ChallengeMutationResult> TryComplete(const std::string& instanceId);
    static std::optional<ChallengeMutationResult> TryInvalidate(const std::string& instanceId);
    static bool RemoveInvalidated(const std::string& instanceId);
    static List<ChallengeViewData> GetChallenges(ChallengeViewFilter filter) { return Session().GetChallenges(filter); }
    static std::optional<ChallengeViewData> TryGetChallenge(const std::string& instanceId) {
        return Session().TryGetChallenge(instanceId);
    }

    static ChallengeClaimResult Claim(const std::string& instanceId);
    // Pays all that was earned and not paid, expired or not, in the periods whose ids begin so.
    static void ClaimEarned(const std::string& periodPrefix);
    static ChallengeClaimResult ClaimRewardOnce(const std::string& transactionId, const std::string& sourceId,
                                                const ChallengeRewardDefinition& reward);
    static bool HasRewardReceipt(const std::string& transactionId) { return Session().HasRewardReceipt(transactionId); }

    static ChallengeBoardActivationResult ActivateBoard(const ChallengeBoardDefinition& board, const std::string& periodId);
    static ChallengeBoardRefreshResult RefreshBoard(const ChallengeBoardDefinition& board, const IChallengePeriodPolicy& policy,
                                                    DateTime utcNow);
    static bool TryReplaceBoardAssignment(const ChallengeBoardDefinition& board, const std::string& periodId,
                                          const std::string& slotId, const ChallengeDefinitionKey& replacement,
                                          std::string& error);
    static bool DebugRerollBoard(const ChallengeBoardDefinition& board, const std::string& periodId, std::string& error);
};

// For a goal like "reach 85 % of your fastest car's top speed".
class BestCarTopSpeedTargetResolver : public IChallengeTargetResolver {
public:
    std::optional<double> TryResolveTarget(const ChallengeDefinition& definition, const std::string& targetSource) const override;
};
