#pragma once

#include "challenges/progress/progress.h"

// What a screen shows of one challenge, as it was at one moment.
struct ChallengeViewData {
    ChallengeViewData() = default;
    ChallengeViewData(const ChallengeDefinition& definition, const ChallengeProgress& progress);

    std::string InstanceId, DefinitionId;
    int DefinitionVersion = 0;
    std::string TypeId, PeriodId;
    double CurrentValue = 0, TargetValue = 0;
    double NormalizedProgress = 0;  // 0 to 1
    ChallengeProgressState State = ChallengeProgressState::InProgress;
    std::string RewardTypeId, RewardAssetId;
    double RewardAmount = 0;
    ChallengeParameters Parameters;

    bool HasReward() const { return !IsBlank(RewardTypeId); }
    std::string GetParameter(const std::string& key) const;  // empty when there is none
};
