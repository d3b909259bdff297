/*
 * Moves tutorial groups from waiting through active to completed. An update first ticks the group
 * that holds the player; if nobody holds him, it goes through the active groups and then the
 * waiting ones, and at the end it publishes whether he is held. Completing a group offers its
 * successors to the waiting list. Updates pause one frame after a scene starts loading and resume
 * when the new one is ready. Manual groups bypass both lists and take hold directly, if nobody
 * else does.
 */
#include "ui/tutorial/tutorial_manager.h"

#include "app/managers/tutorial_first_race_manager.h"
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/time_manager.h"
#include "services/analytics/analytics_manager.h"
#include "ui/tutorial/graphs/group_graph.h"
#include "ui/tutorial/tutorial_save_database.h"

using namespace Quenbrel::Common;

DESCRIBE(TutorialManager) {
    FIELD(tutorialSaveDatabase_SO);
    FIELD(tutorialGroupGraph);
    FIELD(selfTriggeredTutorialGroupGraph);
    FIELD(isTutorialActive);
}

namespace {

constexpr std::pair<SceneNames, TutorialScenes> kTutorialScenes[] = {{SceneNames::Main_Menu, TutorialScenes::MainMenu},
                                                                     {SceneNames::Racing_Base, TutorialScenes::Racing},
                                                                     {SceneNames::FirstScene, TutorialScenes::FirstScene}};

bool HasMainGroup(const List<TutorialManager::Group>& groups) {
    return std::ranges::any_of(groups, [](const auto& group) { return group->isMainGroup; });
}

}  // namespace

// --- its life ---

void TutorialManager::FirstInit() {
    MonoInit_Update_Base::FirstInit();
    isTutorialActive->Value = false;
    SetActiveTutorialGroup(nullptr);
    waitingGroups = tutorialGroupGraph->GetNextTutorials();
    // A tutorial skipped here logs neither a start nor an end: SkipAll empties the lists without
    // CompleteTutorialGroup, since nobody holds the player yet.
    if (TutorialFirstRaceManager::IsSkippedByDevice()) return SkipAll();
    if (const auto analytics = AnalyticsManager::Instance()) analytics->LogMainTutorialStepsStartEvent();
}

void TutorialManager::OnEnableInit() {
    MonoInit_Update_Base::OnEnableInit();
    subscriptions.Add(EventManager::OnSceneReadyToPlay, Bind<&TutorialManager::OnSceneReadyToPlayLate>(this), kTutorialWhenReady);
    subscriptions.Add(EventManager::OnWillStartLoadingScene, Bind<&TutorialManager::OnWillStartLoadingScene>(this));
    subscriptions.Add(EventManager::OnTriggerManualTutorial, Bind<&TutorialManager::TriggerTutorialStepGroup>(this));
    subscriptions.Add(EventManager::OnGetManualTutorialData, Bind<&TutorialManager::GetManualTutorialData>(this));
}

void TutorialManager::OnDisableInit() {
    MonoInit_Update_Base::OnDisableInit();
    for (const Group& group : activeGroups)
        if (group->ActiveNode) group->ActiveNode->DisableTransitions();
    // A manual group is not in activeGroups, so the loop above does not reach it.
    if (activeTutorialGroup && activeTutorialGroup->ActiveNode) activeTutorialGroup->ActiveNode->DisableTransitions();
    subscriptions.Clear();
}

void TutorialManager::OnWillStartLoadingScene(std::string) { StartRoutine(StopSoon()); }

Routine TutorialManager::StopSoon() {
    co_await NextFrame();  // for the steps that wait for this very load
    dontUpdate = true;
}

void TutorialManager::OnSceneReadyToPlayLate() {
    dontUpdate = false;
    // Stays None in a scene that the table does not list.
    activeScene = TutorialScenes::None;
    for (const auto& [scene, bit] : kTutorialScenes)
        if (GlobalVariablesHolder_SO::Instance()->IsCurrentScene(scene)) activeScene = bit;
    UpdateInit(0);
}

// --- each frame ---

void TutorialManager::UpdateInit(float) {
    if (dontUpdate || Loop::IsQuitting()) return;  // then its pop-ups close, but the player has read none of them
    // A condition may ask for an update from within one. That one looks at it anyway, now or in the next frame.
    if (std::exchange(isUpdating, true)) return;
    Guarded(*this, [this] {
        const bool letGo = UpdateHoldingGroup();
        if (!activeTutorialGroup) SetActiveTutorialGroup(UpdateActiveGroups());
        if (!activeTutorialGroup) SetActiveTutorialGroup(UpdateWaitingGroups());
        // Without a holder the flag keeps its value, unless this very update let the player go. If
        // one group ends and another takes hold in the same update, the flag stays true throughout
        // and no change is announced.
        Publish(activeTutorialGroup || (isTutorialActive->Value && !letGo));
    });
    isUpdating = false;
}

bool TutorialManager::UpdateHoldingGroup() {
    const Group group = activeTutorialGroup;
    if (!group) return false;
    // In a scene that does not suit its step the group is not ticked, but it keeps its hold.
    if (group->ActiveNode && !group->ActiveNode->IsSceneCompatible(activeScene)) return false;
    // The player is let go when the group is over or has reached a listening step. The order
    // matters: a completed group may have no step left to ask, while one that goes on must have
    // one.
    if (!TickAndComplete(group) && !group->ActiveNode->isListener) return false;
    SetActiveTutorialGroup(nullptr);
    return true;
}

TutorialManager::Group TutorialManager::UpdateActiveGroups() {
    // Runs over a copy, because completing a group changes activeGroups.
    for (const Group& group : List<Group>(activeGroups)) {
        if (!group->ActiveNode) continue;  // an earlier one has ended it
        if (group->ActiveNode->IsSceneCompatible(activeScene) && TickAndComplete(group)) continue;
        // A background group whose step does not listen takes hold of the player, and the groups
        // after it are not ticked in this update.
        if (!group->ActiveNode->isListener) return group;
    }
    return nullptr;
}

TutorialManager::Group TutorialManager::UpdateWaitingGroups() {
    for (int i = 0; i < waitingGroups.Count();) {
        const Group group = waitingGroups[i];
        const Ref<TutorialStepNode> entry = group->stepGraph->EntryNode();
        // Only a listening first step in an unsuitable scene keeps a group waiting. One that does
        // not listen begins anyway and holds the player until its scene comes.
        if (entry && entry->isListener && !entry->IsSceneCompatible(activeScene)) {
            ++i;
            continue;
        }
        // The index stays, as the next group moves into the gap: with A, B, C and A still waiting,
        // B begins at 1 and C is then at 1. Successors added by a group that completes at once are
        // reached in the same pass.
        waitingGroups.RemoveAt(i);
        Begin(group);
        // Listed before the tick, because completion looks for the group here to tell whether it
        // was running.
        activeGroups.push_back(group);
        if (!TickAndComplete(group) && !group->ActiveNode->isListener) return group;
    }
    return nullptr;
}

void TutorialManager::Begin(const Group& group) {
    for (const Ref<TutorialStepNode>& step : group->stepGraph->Nodes()) step->IsEntered = false;  // by a run that was broken off
    group->SetTutorialManager(this);
    group->OnEnterNode(*tutorialGroupGraph);
}

// A group that throws is completed like any other, so its successors are still offered and the
// rest of the tutorial goes on.
bool TutorialManager::TickAndComplete(Group group) {
    try {
        if (!group->Tick()) return false;
    } catch (const std::exception& error) {  // it would fail in every frame, and hold the player for good
        LogError(Format("[Tutorial] {0} is given up: {1}", group->id, error.what()));
        group->LeaveStep();
    }
    CompleteTutorialGroup(group);
    return true;
}

void TutorialManager::Publish(bool isHeld) {
    const bool isMainActive = HasMainGroup(activeGroups);
    // Refreshed on every call, even when the held state below has not changed.
    GlobalVariablesHolder_SO::Instance()->IsMainTutorialGroupActive = isMainActive;
    if (isHeld == isTutorialActive->Value) return;
    for (const Group& group : GetListeners()) {
        if (isHeld) group->ActiveNode->DisableTransitions();
        else group->ActiveNode->EnableTransitions(*group->stepGraph);
    }
    // Written before the event, so that its handlers read the new value.
    isTutorialActive->Value = isHeld;
    // Taking hold is announced each time the flag rises. Letting go is not announced while a main
    // group is still active, though the flag has already dropped.
    if (isHeld || !isMainActive) EventManager::TutorialActiveStateChanged(isHeld);
}

List<TutorialManager::Group> TutorialManager::GetListeners() const {
    List<Group> listeners = activeGroups;
    std::erase_if(listeners, [this](const Group& group) {
        const Ref<TutorialStepNode>& step = group->ActiveNode;
        return group == activeTutorialGroup || !step || !step->IsEntered || !step->isListener || step->alwaysListener;
    });
    return listeners;
}

void TutorialManager::SetActiveTutorialGroup(const Group& group) {
    activeTutorialGroup = group;
    GlobalVariablesHolder_SO::Instance()->ActiveTutorialGroup = group ? group->id : "";
}

// --- what others ask for ---

void TutorialManager::CompleteTutorialGroup(Group group) {
    group->OnExitNode(*tutorialGroupGraph);
    // Remove also takes the group off the list. A manual group is never on it and counts as
    // running only while it holds the player.
    const bool wasRunning = activeGroups.Remove(group) || group == activeTutorialGroup;
    for (const Group& next : TutorialGroupGraph::GetNextTutorials(group)) AddAgain(next);
    if (const auto analytics = AnalyticsManager::Instance())
        if (wasRunning && group->isMainGroup && !HasMainGroup(waitingGroups)) analytics->LogMainTutorialStepsDoneEvent();
    tutorialSaveDatabase_SO->SaveAtEndOfTheFrame();
}

void TutorialManager::AddAgain(const Group& group) {
    // A group can be offered by more than one predecessor; the later offer does nothing while it
    // is waiting or active.
    if (!activeGroups.Contains(group) && !waitingGroups.Contains(group)) waitingGroups.push_back(group);
}

void TutorialManager::SkipAll() {
    if (const Group holding = activeTutorialGroup) {
        holding->LeaveStep();
        TimeManager::SetPlaySpeed(1);
        CompleteTutorialGroup(holding);
        SetActiveTutorialGroup(nullptr);
    }
    // Both lists are emptied before the first OnExitNode runs, including successors that the
    // holding group has just added. A group can occur in more than one of these lists, so
    // OnExitNode has to bear repeated calls.
    for (const List<Group>& groups :
         {std::exchange(activeGroups, {}), std::exchange(waitingGroups, {}), tutorialGroupGraph->Nodes()})
        for (const Group& group : groups) {
            if (group->ActiveNode) group->ActiveNode->DisableTransitions();
            group->OnExitNode(*tutorialGroupGraph);
        }
    Publish(false);
    tutorialSaveDatabase_SO->SaveAtEndOfTheFrame();
}

TutorialManager::Group TutorialManager::FindManualGroup(const std::string& name) const {
    for (const Group& group : selfTriggeredTutorialGroupGraph->Nodes())
        if (group->id == name) return group;
    return nullptr;
}

bool TutorialManager::TriggerTutorialStepGroup(std::string nodeName, EventManager::TutorialData data) {
    const Group group = activeTutorialGroup ? nullptr : FindManualGroup(nodeName);
    if (!group) return false;
    SetActiveTutorialGroup(group);
    Begin(group);
    // No tick happens in this method, so the data is in place when an update first ticks the
    // group.
    for (const auto& [key, value] : data) group->stepGraph->SetTempData(key, TutorialValueFromJson(value));
    return true;
}

Json TutorialManager::GetManualTutorialData(std::string nodeName, std::string key) {
    const Group group = FindManualGroup(nodeName);
    return group ? TutorialValueToJson(group->stepGraph->GetData(key)) : Json();
}
