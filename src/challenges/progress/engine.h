// Applies the game's events to the challenges that are in progress. It knows nothing of saves, rewards or boards.
#pragma once

#include <typeindex>

#include "challenges/definitions/catalog.h"
#include "challenges/progress/game_events.h"
#include "challenges/progress/progress.h"
#include "engine/events/event.h"

enum class ChallengeActivationStatus {
    Activated, AlreadyActive, InvalidDefinition, UnknownType, ProgressMismatch, InactiveProgress, InstanceConflict,
    UnsupportedProgressSchema, InvalidProgress,
    DefinitionNotFound, AssignmentAlreadyExists, DefinitionAlreadyAssignedForPeriod  // only a session says these
};

struct ChallengeActivation {
    ChallengeActivationStatus Status = ChallengeActivationStatus::Activated;
    ChallengeValidationResult Validation;
};

struct ChallengeTransition {
    const ChallengeDefinition* Definition;
    Ref<ChallengeProgress> Progress;
    ChallengeMutationResult Mutation;
};

class ChallengeEngine {
public:
    explicit ChallengeEngine(const ChallengeTypeRegistry& registry) : registry(registry) {}

    // The definition must outlive its time here. The progress is changed in place.
    ChallengeActivation Activate(const ChallengeDefinition& definition, const Ref<ChallengeProgress>& progress);
    bool Deactivate(const std::string& instanceId);
    bool IsActive(const std::string& instanceId) const { return activeByInstanceId.contains(instanceId); }
    int ActiveCount() const { return static_cast<int>(activeByInstanceId.size()); }

    List<ChallengeTransition> Process(const IChallengeGameEvent& gameEvent);  // the latest activated one first
    bool DebugForceReady(const std::string& instanceId);

    Event<const ChallengeTransition&> ProgressChanged;

private:
    struct Active {
        const ChallengeDefinition* Definition;
        Ref<ChallengeProgress> Progress;
        const ChallengeTypeRegistration* Registration;
    };
    ChallengeActivationStatus Refusal(const ChallengeDefinition& definition, const Ref<ChallengeProgress>& progress) const;
    void Report(const ChallengeTransition& transition);

    const ChallengeTypeRegistry& registry;
    std::map<std::string, Active> activeByInstanceId;
    std::map<std::type_index, std::vector<Active>> activeByEventType;  // in the order of activation
};
