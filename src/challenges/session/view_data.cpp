#include "challenges/session/view_data.h"

ChallengeViewData::ChallengeViewData(const ChallengeDefinition& definition, const ChallengeProgress& progress)
    : InstanceId(progress.InstanceId),
      DefinitionId(definition.Id),
      DefinitionVersion(definition.Version),
      TypeId(definition.TypeId),
      PeriodId(progress.PeriodId),
      CurrentValue(progress.CurrentValue),
      TargetValue(progress.ResolveTarget(definition)),
      NormalizedProgress(std::clamp(CurrentValue / TargetValue, 0.0, 1.0)),
      State(progress.State),
      Parameters(definition.Parameters) {
    if (!definition.Reward) return;
    RewardTypeId = definition.Reward->TypeId;
    RewardAssetId = definition.Reward->AssetId;
    RewardAmount = definition.Reward->Amount;
}

std::string ChallengeViewData::GetParameter(const std::string& key) const {
    const std::string* value = Parameters.Find(key);
    return value ? *value : std::string();
}
