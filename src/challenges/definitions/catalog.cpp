/*
 * Keeps the known challenge types and the definitions that use them, and refuses wrong entries by
 * throwing. A type must be registered before a definition of it is added, because Add looks the
 * type up to check the definition. Sealing either store makes later additions to it throw, while
 * lookups go on working.
 */
#include "challenges/definitions/catalog.h"

#include "challenges/progress/progress.h"
#include "engine/text/format.h"

ChallengeValidationResult ChallengeTypeRegistration::Validate(const ChallengeDefinition& definition) const {
    const ChallengeValidationResult own = definition.Validate();
    // The type's validator runs only after the general checks pass, so it can count on a usable
    // id, version and target. With no validator the general result stands.
    return own.IsValid() && Validator ? Validator(definition) : own;
}

void ChallengeTypeRegistry::Register(ChallengeTypeRegistration registration) {
    if (IsBlank(registration.TypeId)) throw std::invalid_argument("Challenge type id is required.");
    if (!registration.Evaluator) throw std::invalid_argument("evaluator");
    if (sealed) throw std::logic_error("Challenge type registry is sealed.");
    // Copied first because the registration is moved from below, while the id is still needed as
    // the key and in the error text.
    const std::string typeId = registration.TypeId;
    if (!registrations.emplace(typeId, std::move(registration)).second)
        throw std::logic_error(Format("Challenge type '{0}' is already registered.", typeId));
}

const ChallengeTypeRegistration* ChallengeTypeRegistry::TryGet(const std::string& typeId) const {
    const auto found = registrations.find(typeId);
    return found == registrations.end() ? nullptr : &found->second;
}

void ChallengeDefinitionCatalog::Add(ChallengeDefinition definition) {
    if (sealed) throw std::logic_error("Challenge definition catalog is sealed.");
    const ChallengeTypeRegistration* type = typeRegistry.TryGet(definition.TypeId);
    if (!type) throw std::logic_error(Format("Unknown challenge type '{0}'.", definition.TypeId));
    if (const ChallengeValidationResult check = type->Validate(definition); !check.IsValid())
        throw std::invalid_argument(check.Text());
    const ChallengeDefinitionKey key = definition.Key();
    // The key includes the version, so version 1 and version 2 of one id can stand side by side.
    // Only the same pair is refused.
    if (!definitions.emplace(key, std::move(definition)).second)
        throw std::logic_error(Format("Challenge definition '{0}' version {1} is already registered.", key.Id, key.Version));
}

const ChallengeDefinition* ChallengeDefinitionCatalog::TryGet(const ChallengeDefinitionKey& key) const {
    // Inserting into a std::map doesn't move its elements, so a pointer handed out earlier
    // survives later additions.
    const auto found = definitions.find(key);
    return found == definitions.end() ? nullptr : &found->second;
}

const ChallengeDefinition* ChallengeDefinitionCatalog::TryResolve(const ChallengeProgress& progress) const {
    return TryGet(progress.DefinitionKey());
}
