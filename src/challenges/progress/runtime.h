// Types, definitions and engine together; the one way in for the game's events.
#pragma once

#include "challenges/progress/engine.h"

struct ChallengeEventProcessingResult {
    bool IsDuplicate = false;
    List<ChallengeTransition> Transitions;
};

class ChallengeRuntime {
public:
    static constexpr size_t DefaultEventHistoryCapacity = 512;

    explicit ChallengeRuntime(size_t eventHistoryCapacity = DefaultEventHistoryCapacity);
    ChallengeRuntime(const ChallengeRuntime&) = delete;

    ChallengeTypeRegistry TypeRegistry;
    ChallengeDefinitionCatalog DefinitionCatalog{TypeRegistry};
    ChallengeEngine Engine{TypeRegistry};

    // An event whose id is among those that it remembers counts no second time.
    ChallengeEventProcessingResult Process(const IChallengeGameEvent& gameEvent);

private:
    size_t eventHistoryCapacity;
    std::unordered_set<std::string> processedEventIds;
    std::deque<std::string> processedEventOrder;
};

class ChallengeCompositionRoot {
public:
    static std::unique_ptr<ChallengeRuntime> Create(const List<ChallengeDefinition>& definitions);  // throws for a wrong one
    static void RegisterBuiltInTypes(ChallengeTypeRegistry& registry);
};
