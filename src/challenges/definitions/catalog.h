// The types of challenges that there are, and all definitions. Both are filled once, sealed, and then only read.
#pragma once

#include "challenges/definitions/definition.h"

class ChallengeProgress;
class IChallengeEvaluator;

struct ChallengeTypeRegistration {
    std::string TypeId;
    std::shared_ptr<const IChallengeEvaluator> Evaluator;
    std::function<ChallengeValidationResult(const ChallengeDefinition&)> Validator;  // of the parameters; may be empty

    ChallengeValidationResult Validate(const ChallengeDefinition& definition) const;
};

class ChallengeTypeRegistry {
public:
    void Register(ChallengeTypeRegistration registration);
    const ChallengeTypeRegistration* TryGet(const std::string& typeId) const;
    void Seal() { sealed = true; }
    bool IsSealed() const { return sealed; }
    int Count() const { return static_cast<int>(registrations.size()); }

private:
    std::map<std::string, ChallengeTypeRegistration> registrations;
    bool sealed = false;
};

class ChallengeDefinitionCatalog {
public:
    explicit ChallengeDefinitionCatalog(const ChallengeTypeRegistry& typeRegistry) : typeRegistry(typeRegistry) {}

    void Add(ChallengeDefinition definition);  // throws what is wrong with it
    const ChallengeDefinition* TryGet(const ChallengeDefinitionKey& key) const;
    const ChallengeDefinition* TryResolve(const ChallengeProgress& progress) const;
    void Seal() { sealed = true; }
    bool IsSealed() const { return sealed; }
    int Count() const { return static_cast<int>(definitions.size()); }

private:
    const ChallengeTypeRegistry& typeRegistry;
    std::map<ChallengeDefinitionKey, ChallengeDefinition> definitions;
    bool sealed = false;
};
