// What a challenge is: a goal of a type, with filters, a target and perhaps a reward.
#pragma once

#include "challenges/definitions/validation_result.h"
#include "engine/core/ordered_map.h"

struct ChallengeDefinitionKey {
    std::string Id;
    int Version = 1;

    auto operator<=>(const ChallengeDefinitionKey&) const = default;
};

struct ChallengeRewardDefinition {
    std::string TypeId;   // of ChallengeRewardTypes
    std::string AssetId;  // "CASH", "GOLD" or "SXP"
    double Amount = 0;

    ChallengeValidationResult Validate() const;
};

using ChallengeParameters = OrderedMap<std::string, std::string>;  // by ChallengeParameterKeys

struct ChallengeDefinition {
    std::string Id;
    int Version = 1;
    std::string TypeId;  // of ChallengeTypes
    double TargetValue = 1;
    ChallengeParameters Parameters;
    std::optional<ChallengeRewardDefinition> Reward;

    ChallengeDefinitionKey Key() const { return {Id, Version}; }
    const std::string* TryGetParameter(const std::string& key) const { return Parameters.Find(key); }
    ChallengeValidationResult Validate() const;
};
