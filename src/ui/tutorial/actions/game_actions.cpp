// What a step can do to the game: money, scenes, time, sound, reports. Only content names these classes.
#include "app/audio/general_sound_and_music_manager.h"
#include "app/boot/reference_manager_global.h"
#include "app/save/save_manager.h"
#include "career/catalogue/race_types.h"
#include "engine/core/log.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/time/time_manager.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/navigation/scene_state.h"
#include "ui/tutorial/references/tutorial_reference.h"
#include "ui/tutorial/tutorial_save_database.h"

namespace {
// Shared by the actions that change money, so that each amount is booked under the tutorial
// category with the graph's name as its source. The amount is passed on as it is, with its sign.
void Credit(LocalCurrencyType type, double amount, const TutorialStepGraph& graph) {
    LocalCurrencyManager_SO::Instance()->Add(type, amount, {AnalyticItemSourceCategory::tutorial, graph.name});
}
}  // namespace

struct ChangeCurrencyAction : TutorialStepAction {
    LocalCurrencyType localCurrencyType{};
    double amount = 0;  // may be negative

    // Runs on each entry: a step that is entered twice credits twice.
    void OnEnterStep(TutorialStepGraph& graph) override { Credit(localCurrencyType, amount, graph); }
};
DESCRIBE(ChangeCurrencyAction) {
    FIELD(localCurrencyType);
    FIELD(amount);
}

// Tops the player up to a minimum and never takes money away, so entering it again with enough
// money changes nothing.
struct SetMinCurrencyAction : TutorialStepAction {
    LocalCurrencyType localCurrencyType{};
    double minAmount = 0;

    void OnEnterStep(TutorialStepGraph& graph) override {
        // With a minimum of 500 and 350 owned, 150 is credited. With 600 owned the difference is
        // -100 and nothing happens.
        const double missing = minAmount - LocalCurrencyManager_SO::Instance()->GetCurrencyValue(localCurrencyType);
        if (missing > 0) Credit(localCurrencyType, missing, graph);
    }
};
DESCRIBE(SetMinCurrencyAction) {
    FIELD(localCurrencyType);
    FIELD(minAmount);
}

struct ChangeSceneAction : TutorialStepAction {
    SceneNames sceneName{};

    // The enum value is turned into the scene's name, which is what the event takes.
    void OnEnterStep(TutorialStepGraph&) override { Quenbrel::UI::EventManager::LoadScene(NameOfScene(sceneName), false, false); }
};
DESCRIBE(ChangeSceneAction) { FIELD(sceneName); }

struct GotoSceneStateAction : TutorialStepAction {
    std::string flowNode;  // its name: content cannot point into another file
    SceneNames sceneName{};
    bool clearStack = false;

    void OnEnterStep(TutorialStepGraph&) override {
        // The place carries a resolver that holds the node's name rather than the node itself, so
        // this action needs no reference to it. The name has to match that of a node, and nothing
        // here checks it.
        const SceneState place{NameOfScene(sceneName), New<FlowResolveNodeByName>(flowNode)};
        Quenbrel::UI::EventManager::GoToSceneState(place, false, false, clearStack, false);
    }
};
DESCRIBE(GotoSceneStateAction) {
    FIELD(flowNode);
    FIELD(sceneName);
    FIELD(clearStack);
}

// The scene that follows the first one of the program.
struct SetFirstLoadingSceneAction : TutorialStepAction {
    SceneNames sceneName{};

    // Only stores the name; no scene is loaded at this point.
    void OnEnterStep(TutorialStepGraph&) override {
        GlobalVariablesHolder_SO::Instance()->SecondSceneName = NameOfScene(sceneName);
    }
};
DESCRIBE(SetFirstLoadingSceneAction) { FIELD(sceneName); }

// The group goes on, and does not come again after a restart.
struct CompleteTutorialGroupFromStep : TutorialStepAction {
    void OnEnterStep(TutorialStepGraph& graph) override {
        // Marked before the save is asked for. The save itself waits for the end of the frame, so
        // changes made later in this frame can still be part of it.
        graph.IsCompleted = true;
        SaveManager::Instance()->TutorialSaveData()->SaveAtEndOfTheFrame();
    }
};
DESCRIBE(CompleteTutorialGroupFromStep) {}

// A pause wins over it, and does not disturb it.
struct TimeScaleAction : TutorialStepAction {
    // Without this, the target speed stays after the step, until something else sets another.
    bool revertOnReturn = false;
    float targetTimeScale = 0;
    // Filled on entry and not described as a field, so content cannot set it.
    float originalTimeScale = 1;

    void OnEnterStep(TutorialStepGraph&) override {
        // Has to be read before the new speed is set, or the target itself would be restored on
        // exit.
        originalTimeScale = TimeManager::PlaySpeed();
        TimeManager::SetPlaySpeed(targetTimeScale);
    }
    void OnExitStep() override {
        // Puts back the speed found on entry. If play ran at 1 and the target is 0.2, it returns
        // to 1, even if something else changed the speed during the step.
        if (revertOnReturn) TimeManager::SetPlaySpeed(originalTimeScale);
    }
};
DESCRIBE(TimeScaleAction) {
    FIELD(revertOnReturn);
    FIELD(targetTimeScale);
}

struct SetCarAudioAction : TutorialStepAction {
    static constexpr float kFadeSeconds = 0.4f;
    bool isOn = false;

    void OnEnterStep(TutorialStepGraph&) override {
        // The call takes whether to mute, the field whether the sound is on, hence the negation.
        // The change fades over kFadeSeconds and is not undone when the step ends.
        ReferenceManager_Global::Instance()->generalSoundAndMusicManager->MuteCarMaster(!isOn, kFadeSeconds);
    }
};
DESCRIBE(SetCarAudioAction) { FIELD(isOn); }

struct LogFirebaseEventAction : TutorialStepAction {
    std::string eventName;

    void OnEnterStep(TutorialStepGraph&) override {
        // Without an analytics manager the event is dropped and the step is otherwise unaffected.
        if (const auto analytics = AnalyticsManager::Instance()) analytics->LogEvent(eventName);
    }
};
DESCRIBE(LogFirebaseEventAction) { FIELD(eventName); }

// These belong to a map of races that the game does not have. A graph that still uses one is told so.
struct MapAction : TutorialStepAction {
    // The actions derived from this one do not override it, so entering one logs the error and
    // does nothing else.
    void OnEnterStep(TutorialStepGraph&) override { LogError("Check Here for 3D Map Scripts Remove!!!!!!!!!!!!!!"); }
};

// Its fields are described so that content can still name them; they do not alter what happens on
// entry.
struct SaveFirstEasyRaceAction : MapAction {
    std::string saveKey;
    List<RaceCategory> raceCategories;
};
DESCRIBE(SaveFirstEasyRaceAction) {
    FIELD(saveKey);
    FIELD(raceCategories);
}

// The reference is not looked up on entry, so a missing button makes no difference here.
struct SnapCameraToCategoryAction : MapAction {
    TutorialReference<Transform> categoryButton;
};
DESCRIBE(SnapCameraToCategoryAction) { FIELD(categoryButton); }
