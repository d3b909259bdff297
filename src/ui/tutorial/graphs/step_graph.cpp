/*
 * Carries a step through its life and keeps the values its tutorial remembers. Entering runs the
 * actions and then enables the transitions; each tick looks for the first transition whose
 * conditions all hold; leaving disables the transitions before the actions run their exit.
 * Conditions that hear of an event can have the manager update at once, so entering and leaving
 * may happen in the middle of a call from here. Values are kept in two stores, one temporary and
 * one saved, and the temporary one is asked first.
 */
#include "ui/tutorial/graphs/step_graph.h"

#include "engine/core/log.h"
#include "engine/time/clock.h"
#include "services/analytics/analytics_manager.h"
#include "ui/tutorial/tutorial_manager.h"

DESCRIBE_ENUM(TutorialScenes, None, MainMenu, Racing, CarUnlockScene, FirstScene);
DESCRIBE(TutorialStepAction) {}
DESCRIBE(TutorialStepCondition) {}
DESCRIBE(StepTransition) {
    FIELD(priority);
    FIELD(conditions);
}
DESCRIBE(TutorialStepNode) {
    FIELD(activeScenes);
    FIELD(isListener);
    FIELD(alwaysListener);
    FIELD(tutorialStepActions);
    FIELD(updateInits);
    Property("nextNodes", &Self::Next<StepTransition>, &Self::SetNext<StepTransition>);
}
DESCRIBE(TutorialStepGraph) {
    Base<TutorialGraph_Base>();
    FIELD(IsCompleted).Saved("c");
    Field("IsDynamic", &Self::saveData).Saved("d");  // where other items tell that they were made at run time
    std::string (Self::*identity)() const = &Self::ID;
    MatchedBy("id", identity, "");  // so an entry of an unknown id is dropped
}

namespace {

// One that fails is logged, and the step goes on without it.
void RunActions(const TutorialStepNode& step, const std::function<void(TutorialStepAction&)>& hook) {
    for (const Ref<TutorialStepAction>& action : step.tutorialStepActions) {
        // Inside the loop, so that a failing action does not keep those after it from running.
        try {
            if (action) hook(*action);
        } catch (const std::exception& error) {
            LogError(Format("[Tutorial] {0} of the step {1}: {2}", action->DisplayName(), step.id, error.what()));
        }
    }
}

}  // namespace

void TutorialStepCondition::UpdateTutorialManager() {
    // The manager is set by EnableTransitions. Without one nothing happens here, and a condition
    // that has latched is noticed at the next regular tick.
    if (tutorialManager) tutorialManager->UpdateInit(Time::Delta());
}

// --- transitions ---

void StepTransition::OnEnableInit(TutorialStepGraph& graph) {
    // Drops the subscriptions of a run that is still going, so that no event is heard twice.
    OnDisableInit();
    // Set before the conditions are enabled, so that a disabling that comes in the meantime still
    // reaches them.
    IsEnabled = true;
    for (const auto& condition : conditions) condition->OnEnableInit(graph);
}

void StepTransition::OnDisableInit() {
    if (!std::exchange(IsEnabled, false)) return;
    for (const auto& condition : conditions) condition->OnDisableInit();
}

bool StepTransition::AllConditionsMet() {
    // Stops at the first condition that does not hold. A transition without conditions holds as
    // soon as it is enabled.
    return IsEnabled && std::ranges::all_of(conditions, [](const auto& condition) { return condition->IsConditionMet(); });
}

// --- steps ---

bool TutorialStepNode::IsSceneCompatible(TutorialScenes scene) const {
    // One shared bit is enough: Racing against Racing gives 8, MainMenu against Racing gives 0. An
    // empty list fits no scene, and neither does None.
    return std::ranges::any_of(activeScenes,
                               [&](TutorialScenes each) { return static_cast<int>(each) & static_cast<int>(scene); });
}

void TutorialStepNode::EnableTransitions(TutorialStepGraph& graph) {
    for (const Ref<StepTransition>& transition : Next<StepTransition>()) {
        for (const auto& condition : transition->conditions) condition->SetTutorialManager(tutorialManager);
        transition->OnEnableInit(graph);
    }
}

void TutorialStepNode::DisableTransitions() {
    for (const Ref<StepTransition>& transition : Next<StepTransition>()) transition->OnDisableInit();
}

void TutorialStepNode::OnEnterNode(TutorialGraph_Base& graph) {
    auto& steps = dynamic_cast<TutorialStepGraph&>(graph);
    // Clears what an earlier run has left, so a step that is entered again does not lead where it
    // went last time.
    NextNode = nullptr;
    // Set before the actions run. If one of them ends the group, LeaveStep then sees an entered
    // step and undoes what was done so far.
    IsEntered = true;
    RunActions(*this, [&](TutorialStepAction& action) { action.OnEnterStep(steps); });
    EnableTransitions(steps);
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogTutorialStart(graph.id, id);
}

bool TutorialStepNode::Tick() {
    // Comes before the transitions are checked, so polled conditions already see what these calls
    // have changed.
    for (const Ref<IUpdateInit>& each : updateInits) each->UpdateInit(Time::Delta());
    for (const Ref<StepTransition>& transition : Next<StepTransition>()) {
        if (!transition->AllConditionsMet()) continue;
        // The first in the list wins, and the conditions of those behind it are not asked in this
        // tick.
        NextNode = transition->to.As<TutorialStepNode>();
        return true;
    }
    // A step without transitions is done with its first tick. NextNode is still empty then, which
    // ends the group.
    return nextNodes.empty();
}

void TutorialStepNode::OnExitNode(TutorialGraph_Base& graph) {
    // Cleared first: if an exit action ends the group, LeaveStep finds the step no longer entered
    // and does not leave it a second time.
    IsEntered = false;
    DisableTransitions();
    RunActions(*this, [](TutorialStepAction& action) { action.OnExitStep(); });
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogTutorialComplete(graph.id, id);
}

// --- what a graph remembers ---

void TutorialStepGraph::SetSaveData(const std::string& key, const TutorialValue& value) {
    // Set needs an object to write to. Anything else that was held here is replaced, not merged.
    if (!saveData || !saveData->IsObject()) saveData = Json::Object();
    saveData->Set(key, TutorialValueToJson(value));
}

TutorialValue TutorialStepGraph::Saved(const std::string& key, const TutorialValue& like) const {
    return saveData ? TutorialValueLike(like, (*saveData)[key]) : TutorialValue();
}

TutorialValue TutorialStepGraph::GetData(const std::string& key, const TutorialValue& like) const {
    // The given example only shapes a saved value. A temporary one is returned as it is, and hides
    // the saved one even if it is empty.
    return tempData.contains(key) ? tempData.at(key) : Saved(key, like);
}
