// The steps of one tutorial. A step runs its actions when it is entered and left, and waits until all conditions of one of its
// transitions hold. A step without a way onward ends the tutorial.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"
#include "ui/tutorial/graphs/tutorial_graph.h"
#include "ui/tutorial/graphs/tutorial_value.h"

class TutorialStepGraph;

enum class TutorialScenes { None = 0, MainMenu = 1, Racing = 8, CarUnlockScene = 16, FirstScene = 32 };  // bits

class TutorialStepAction : public Object {
public:
    virtual void OnEnterStep(TutorialStepGraph& graph) = 0;  // before the step's transitions are enabled
    virtual void OnExitStep() {}                             // after they are disabled
};

// It either latches, from an event until it is enabled again, or is polled. It is enabled and disabled in turns.
class TutorialStepCondition : public Object {
public:
    Ref<TutorialManager> tutorialManager;

    virtual void OnEnableInit(TutorialStepGraph& graph) {}
    virtual void OnDisableInit() { subscriptions.Clear(); }
    virtual bool IsConditionMet() = 0;  // only asked when those before it are met

    void SetTutorialManager(Ref<TutorialManager> manager) { tutorialManager = std::move(manager); }
    void UpdateTutorialManager();  // so that the step moves on in the frame of an event

protected:
    Subscriptions subscriptions{this};  // until it is disabled
};

class StepTransition : public Transition_Base {
public:
    bool IsEnabled = false;
    int priority = 0;  // for the author: the order in the list decides
    List<Ref<TutorialStepCondition>> conditions;

    void OnEnableInit(TutorialStepGraph& graph);  // when it is enabled already, its conditions begin anew
    void OnDisableInit();
    bool AllConditionsMet();
};

class TutorialStepNode : public Node_Base {
public:
    List<TutorialScenes> activeScenes;  // where it may be entered
    bool isListener = false;            // it waits in the background, and does not hold the player
    bool alwaysListener = false;        // also while another tutorial holds him
    List<Ref<TutorialStepAction>> tutorialStepActions;
    List<Ref<IUpdateInit>> updateInits;  // are called with each tick

    Ref<TutorialStepNode> NextNode;  // where the transition that has fired leads
    bool IsEntered = false;

    bool IsSceneCompatible(TutorialScenes scene) const;
    void EnableTransitions(TutorialStepGraph& graph);
    void DisableTransitions();

    bool Tick() override;
    void OnEnterNode(TutorialGraph_Base& graph) override;
    void OnExitNode(TutorialGraph_Base& graph) override;
};

class TutorialStepGraph : public TutorialGraphOf<TutorialStepNode> {
public:
    bool IsCompleted = false;
    std::optional<Json> saveData;                   // lasts as long as the save; written with the database
    std::map<std::string, TutorialValue> tempData;  // lasts as long as the program

    // A value that is not there reads as T's default. Temporary ones come as they were stored; saved numbers convert.
    void SetTempData(const std::string& key, TutorialValue value) { tempData[key] = std::move(value); }
    template <class T>
    T GetTempData(const std::string& key) const {
        return tempData.contains(key) ? TutorialValueAs<T>(tempData.at(key)) : T{};
    }
    void SetSaveData(const std::string& key, const TutorialValue& value);
    template <class T>
    T GetSaveData(const std::string& key) const {
        return TutorialValueAs<T>(Saved(key, T{}));
    }
    // The temporary value, else the saved one.
    TutorialValue GetData(const std::string& key, const TutorialValue& like = {}) const;
    template <class T>
    T GetData(const std::string& key) const {
        return TutorialValueAs<T>(GetData(key, T{}));
    }

    bool IsDefault() const override { return !IsCompleted && !saveData; }
    void SetToDefaultValues() override { IsCompleted = false; }

private:
    TutorialValue Saved(const std::string& key, const TutorialValue& like) const;
};
