// Runs the tutorials. A group waits until it may begin; once begun it either holds the player, which only one can do at a time,
// or listens in the background. Only its completion is saved: after a restart an unfinished one begins at its first step.
#pragma once

#include "foundation/events/common.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"

class BoolVariable;
class TutorialGroupGraph;
class TutorialGroupNode;
class TutorialSaveDatabase_SO;
enum class TutorialScenes;

class TutorialManager : public MonoInit_Update_Base {
public:
    using Group = Ref<TutorialGroupNode>;

    Ref<TutorialSaveDatabase_SO> tutorialSaveDatabase_SO;
    Ref<TutorialGroupGraph> tutorialGroupGraph;               // its groups begin by themselves
    Ref<TutorialGroupGraph> selfTriggeredTutorialGroupGraph;  // its groups are asked for by name
    Ref<BoolVariable> isTutorialActive;                       // one holds the player

    TutorialScenes ActiveScene() const { return activeScene; }
    const Group& ActiveTutorialGroup() const { return activeTutorialGroup; }
    void SetActiveTutorialGroup(const Group& group);

    // False while another holds the player, and for an unknown name.
    bool TriggerTutorialStepGroup(std::string nodeName, Quenbrel::Common::EventManager::TutorialData data);
    Json GetManualTutorialData(std::string nodeName, std::string key);
    void CompleteTutorialGroup(Group group);
    void SkipAll();
    void AddAgain(const Group& group);

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnSceneReadyToPlayLate();
    void OnWillStartLoadingScene(std::string scene);
    Routine StopSoon();

    bool UpdateHoldingGroup();    // whether it has let the player go
    Group UpdateActiveGroups();   // each answers with the group that takes hold of him
    Group UpdateWaitingGroups();
    bool TickAndComplete(Group group);  // whether it is over
    void Begin(const Group& group);
    void Publish(bool isHeld);
    List<Group> GetListeners() const;  // that pause while a group holds the player
    Group FindManualGroup(const std::string& name) const;

    List<Group> waitingGroups;  // in the order in which they were offered
    List<Group> activeGroups;   // in the order in which they began; manual ones are not among them
    Group activeTutorialGroup;  // holds the player
    TutorialScenes activeScene{};
    bool dontUpdate = false;  // a scene is on its way
    bool isUpdating = false;
    Subscriptions subscriptions{this};
};
