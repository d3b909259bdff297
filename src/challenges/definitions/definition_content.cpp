/*
 * Turns definitions as written in content into the ones used at run time. The catalog asset
 * converts its entries one by one, and each entry maps its type and reward from enum values to
 * text ids and its parameter list to a map. A bad enum value or a repeated parameter throws, so
 * one broken entry stops the whole build.
 */
#include "challenges/definitions/definition_content.h"

#include "challenges/definitions/vocabulary.h"
#include "challenges/progress/runtime.h"
#include "engine/text/format.h"

DESCRIBE_ENUM(ChallengeContentType, RaceFinish, RaceWin, CurrencyEarn, CarUpgrade, RaceWinStreak, RaceStatTotal, RaceStatBest,
              RaceCondition);
DESCRIBE_ENUM(ChallengeRewardCurrency, Cash, Gold, SeasonXp);
DESCRIBE(ChallengeParameterContent) {
    FIELD(key);
    FIELD(value);
}
DESCRIBE(ChallengeRewardContent) {
    FIELD(currency);
    FIELD(amount);
}
DESCRIBE(ChallengeDefinitionContent) {
    FIELD(id);
    FIELD(version);
    FIELD(type);
    FIELD(targetValue);
    FIELD(parameters);
    FIELD(reward);
}
DESCRIBE(ChallengeDefinitionCatalogAsset) { FIELD(definitions); }

ChallengeRewardDefinition ChallengeRewardContent::ToDefinition() const {
    switch (currency) {
        // Cash and gold share a reward type and differ only in asset id, while season XP has a
        // type of its own.
        case ChallengeRewardCurrency::Cash: return {ChallengeRewardTypes::LocalCurrency, "CASH", amount};
        case ChallengeRewardCurrency::Gold: return {ChallengeRewardTypes::LocalCurrency, "GOLD", amount};
        case ChallengeRewardCurrency::SeasonXp: return {ChallengeRewardTypes::SeasonXp, "SXP", amount};
    }
    // Reached when the stored number matches no named currency.
    throw std::out_of_range("Unsupported challenge reward currency.");
}

std::string ChallengeDefinitionContent::ResolveTypeId(ChallengeContentType contentType) {
    using namespace ChallengeTypes;
    // Indexed by the enum's value, so the order must be that of ChallengeContentType: CarUpgrade
    // is 3 and picks the fourth entry, "car.upgrade". Swapped entries would still compile and give
    // wrong types.
    static constexpr const char* kIds[] = {RaceFinish,    RaceWin,       CurrencyEarn, ChallengeTypes::CarUpgrade,
                                           RaceWinStreak, RaceStatTotal, RaceStatBest, RaceCondition};
    // The cast to an unsigned type turns a negative value into a huge one, so the single test
    // below catches both ends.
    const auto index = static_cast<size_t>(contentType);
    if (index >= std::size(kIds)) throw std::out_of_range("Unsupported challenge content type.");
    return kIds[index];
}

ChallengeDefinition ChallengeDefinitionContent::ToDefinition() const {
    ChallengeParameters map;
    for (const ChallengeParameterContent& parameter : parameters) {
        // Tested before writing, since the assignment below would otherwise silently replace the
        // earlier value.
        if (map.Contains(parameter.key))
            throw std::logic_error(Format("Challenge definition '{0}' contains duplicate parameter '{1}'.", id, parameter.key));
        map[parameter.key] = parameter.value;
    }
    return {id,          version,        ResolveTypeId(type),
            targetValue, std::move(map), reward ? std::optional(reward->ToDefinition()) : std::nullopt};
}

List<ChallengeDefinition> ChallengeDefinitionCatalogAsset::BuildDefinitions() const {
    List<ChallengeDefinition> built;
    for (const ChallengeDefinitionContent& content : definitions) built.push_back(content.ToDefinition());
    // The result is dropped: the call is made for its checks, which throw before a bad list is
    // returned.
    ChallengeCompositionRoot::Create(built);
    return built;
}
