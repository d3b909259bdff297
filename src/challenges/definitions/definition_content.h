// Definitions as they are written in the content.
#pragma once

#include "challenges/definitions/definition.h"
#include "engine/assets/asset.h"

// ResolveTypeId uses these values as indices into its table, so a new type must be added at the
// same position there.
enum class ChallengeContentType {
    RaceFinish,
    RaceWin,
    CurrencyEarn,
    CarUpgrade,
    RaceWinStreak,
    RaceStatTotal,
    RaceStatBest,
    RaceCondition
};
enum class ChallengeRewardCurrency { Cash, Gold, SeasonXp };

struct ChallengeParameterContent {
    std::string key, value;
};

struct ChallengeRewardContent {
    ChallengeRewardCurrency currency = ChallengeRewardCurrency::Cash;
    // Not checked on conversion. The resulting reward definition's Validate is what refuses zero
    // or a number that isn't finite.
    double amount = 1;

    ChallengeRewardDefinition ToDefinition() const;
};

struct ChallengeDefinitionContent {
    std::string id;
    int version = 1;
    ChallengeContentType type = ChallengeContentType::RaceFinish;
    double targetValue = 1;
    // A list can hold the same key twice, which ToDefinition refuses when it builds the map.
    List<ChallengeParameterContent> parameters;
    std::optional<ChallengeRewardContent> reward;

    ChallengeDefinition ToDefinition() const;
    // Throws std::out_of_range for a value beyond the last named type.
    static std::string ResolveTypeId(ChallengeContentType contentType);
};

class ChallengeDefinitionCatalogAsset : public DataAsset {
public:
    static constexpr const char* ResourceName = "ChallengeDefinitionCatalog";

    List<ChallengeDefinitionContent> definitions;

    List<ChallengeDefinition> BuildDefinitions() const;  // throws what a runtime would refuse
};
