// The ten goals of the day, new at midnight UTC, and the reward for all of them.
#pragma once

#include "challenges/game/challenge_system_service.h"

class DailyChallengeService {
public:
    static constexpr const char* BoardResourceName = "DailyChallengeBoard";
    static constexpr int RequiredChallengeCount = 10;

    static ChallengeBoardRefreshResult Initialize();
    static void Shutdown();
    static bool IsInitialized();
    static ChallengeBoardRefreshResult Refresh();  // throws while it is not initialised
    static Event<const ChallengeBoardRefreshResult&> Refreshed;

    // As of the last refresh; ChallengeSystemService::TryGetChallenge tells how a challenge stands now.
    static const std::optional<ChallengeBoardRefreshResult>& Current();
    static const ChallengeBoardViewData* CurrentBoard() { return Current() ? Current()->Board() : nullptr; }

    static ChallengeClaimResult TryClaimCompletionReward(const ChallengeRewardDefinition& reward);  // once all ten are claimed
    static bool IsCompletionRewardClaimed();

    // For developers; each answers a report.
    static std::string DebugPlaceOnCurrentBoard(const List<std::string>& definitionIds);
    static std::string DebugCompleteAllOnCurrentBoard();
    static std::string DebugRerollCurrentBoard();
};
