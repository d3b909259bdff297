#include "challenges/progress/engine.h"

#include "challenges/progress/evaluators.h"
#include "engine/members/describe.h"

DESCRIBE_ENUM(ChallengeActivationStatus, Activated, AlreadyActive, InvalidDefinition, UnknownType, ProgressMismatch,
              InactiveProgress, InstanceConflict, UnsupportedProgressSchema, InvalidProgress, DefinitionNotFound,
              AssignmentAlreadyExists, DefinitionAlreadyAssignedForPeriod);

namespace {

ChallengeMutationResult Apply(const ChallengeEvaluation& evaluation, ChallengeProgress& progress, double target) {
    using enum ChallengeProgressUpdateMode;
    if (evaluation.Mode == Add) return progress.Add(evaluation.Value, target);
    if (evaluation.Mode == Set || (evaluation.Mode == Max && evaluation.Value > progress.CurrentValue))
        return progress.Set(evaluation.Value, target);
    return progress.Unchanged(ChallengeMutationStatus::NoChange);
}

}  // namespace

ChallengeActivation ChallengeEngine::Activate(const ChallengeDefinition& definition, const Ref<ChallengeProgress>& progress) {
    const ChallengeTypeRegistration* type = registry.TryGet(definition.TypeId);
    const ChallengeValidationResult check = type ? type->Validate(definition) : definition.Validate();
    if (!check.IsValid()) return {ChallengeActivationStatus::InvalidDefinition, check};
    const ChallengeActivationStatus status = type ? Refusal(definition, progress) : ChallengeActivationStatus::UnknownType;
    if (status != ChallengeActivationStatus::Activated) return {status};
    const Active active{&definition, progress, type};
    activeByInstanceId.emplace(progress->InstanceId, active);
    activeByEventType[type->Evaluator->EventType()].push_back(active);
    return {};
}

ChallengeActivationStatus ChallengeEngine::Refusal(const ChallengeDefinition& definition,
                                                   const Ref<ChallengeProgress>& progress) const {
    using enum ChallengeActivationStatus;
    if (!progress) return InvalidProgress;
    if (progress->SchemaVersion != ChallengeProgress::CurrentSchemaVersion) return UnsupportedProgressSchema;
    if (!progress->Validate().IsValid()) return InvalidProgress;
    if (!progress->Matches(definition)) return ProgressMismatch;
    if (progress->State != ChallengeProgressState::InProgress) return InactiveProgress;
    const auto same = activeByInstanceId.find(progress->InstanceId);
    if (same == activeByInstanceId.end()) return Activated;
    const ChallengeProgress& other = *same->second.Progress;
    return other.Matches(definition) && other.PeriodId == progress->PeriodId ? AlreadyActive : InstanceConflict;
}

bool ChallengeEngine::Deactivate(const std::string& instanceId) {
    const auto taken = activeByInstanceId.extract(instanceId);
    if (!taken) return false;
    const std::type_index kind = taken.mapped().Registration->Evaluator->EventType();
    std::erase_if(activeByEventType[kind], [&](const Active& active) { return active.Progress == taken.mapped().Progress; });
    if (activeByEventType[kind].empty()) activeByEventType.erase(kind);
    return true;
}

List<ChallengeTransition> ChallengeEngine::Process(const IChallengeGameEvent& gameEvent) {
    List<ChallengeTransition> transitions;
    const auto ofKind = activeByEventType.find(typeid(gameEvent));
    if (ofKind == activeByEventType.end()) return transitions;
    const std::vector<Active> walked = ofKind->second;  // listeners activate and deactivate
    for (auto active = walked.rbegin(); active != walked.rend(); ++active) {
        const ChallengeEvaluation evaluation = active->Registration->Evaluator->Evaluate(*active->Definition, gameEvent);
        const ChallengeMutationResult mutation =
            Apply(evaluation, *active->Progress, active->Progress->ResolveTarget(*active->Definition));
        if (!mutation.Changed()) continue;
        transitions.push_back({active->Definition, active->Progress, mutation});
        Report(transitions.back());
    }
    return transitions;
}

bool ChallengeEngine::DebugForceReady(const std::string& instanceId) {
    const auto found = activeByInstanceId.find(instanceId);
    if (found == activeByInstanceId.end()) return false;
    const Active active = found->second;
    const double target = active.Progress->ResolveTarget(*active.Definition);
    const ChallengeMutationResult mutation = active.Progress->Set(target, target);
    if (mutation.Changed()) Report({active.Definition, active.Progress, mutation});
    return active.Progress->State == ChallengeProgressState::ReadyToComplete;
}

void ChallengeEngine::Report(const ChallengeTransition& transition) {
    ProgressChanged(transition);
    if (transition.Progress->State != ChallengeProgressState::InProgress) Deactivate(transition.Progress->InstanceId);
}
