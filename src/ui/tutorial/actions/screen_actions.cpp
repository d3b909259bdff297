// What a step can do to the screens. Unless it says otherwise, the change outlasts the step. What is not in the scene is skipped.
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/views/pop_up.h"
#include "ui/framework/pop_ups/pop_up_reference.h"
#include "ui/tutorial/graphs/step_graph.h"
#include "ui/tutorial/pop_ups/pop_up_data.h"

// For as long as the step lasts.
struct ShowTutorialPopupAction : TutorialStepAction {
    Ref<TutorialPopupData> tutorialPopupData;
    Ref<PopUpReference> popUpReference;

    void OnEnterStep(TutorialStepGraph& graph) override {
        // The graph is put into the data before the pop-up is opened, so whatever reads the data
        // while it opens finds the graph already there.
        tutorialPopupData->Graph = &graph;
        popUpReference = Quenbrel::UI::EventManager::OpenPopUp(tutorialPopupData->PopUpId(), tutorialPopupData);
    }
    void OnExitStep() override {
        // The field is emptied before the pop-up is hidden, so a second exit finds nothing to
        // hide. A pop-up that is gone by then is left alone, and so is a reference that holds no
        // UiPopup.
        const Ref<PopUpReference> shown = std::exchange(popUpReference, nullptr);
        if (shown && !shown->IsDestroyed && shown->UiPopup) shown->UiPopup->Hide();
    }
};
DESCRIBE(ShowTutorialPopupAction) { FIELD(tutorialPopupData); }

// For as long as the step lasts.
struct DisableRaycastAction : TutorialStepAction {
    List<TutorialReference<Graphic>> graphics;
    List<std::pair<Ref<Graphic>, bool>> cache;  // as they were

    void OnEnterStep(TutorialStepGraph&) override {
        // Entries left from an earlier run would put back flags of that run, so each entry into
        // the step starts with none.
        cache.clear();
        // Each graphic found has its flag noted and turned off in one go. A graphic listed twice
        // is noted twice: first with its real flag, say true, then with the false that the first
        // pass has set.
        for (const auto& reference : graphics)
            if (const Ref<Graphic> graphic = reference.Find())
                cache.emplace_back(graphic, std::exchange(graphic->raycastTarget, false));
    }
    void OnExitStep() override {
        // Goes from the last entry to the first, so that for a graphic listed twice the real flag
        // is written last: false, then true. From the front it would end up as false. Graphics
        // that have ended since are passed over, and the list is empty afterwards.
        for (; !cache.empty(); cache.pop_back())
            if (const auto& [graphic, wasTarget] = cache.back(); graphic) graphic->raycastTarget = wasTarget;
    }
};
DESCRIBE(DisableRaycastAction) { FIELD(graphics); }

struct DeactivateSceneObjectAction : TutorialStepAction {
    bool activate = false;
    TutorialReference<Component> transformRef;

    void OnEnterStep(TutorialStepGraph&) override {
        // Acts on the whole object that carries the component, whereas DeactivateComponentAction
        // switches off a component alone.
        if (const Ref<Component> part = transformRef.GetObject()) part->object->SetActive(activate);
    }
};
DESCRIBE(DeactivateSceneObjectAction) {
    FIELD(activate);
    FIELD(transformRef);
}

template <class T>
struct DeactivateComponentAction : TutorialStepAction {
    TutorialReference<T> BehaviourReference;

    void OnEnterStep(TutorialStepGraph&) override {
        if (const Ref<T> component = BehaviourReference.Find()) component->SetEnabled(false);
    }
};
// The description takes a plain class name, so each kind of component gets a struct of its own.
// The names do not match the engine's types: ScrollRect works on a ScrollView and Image on a
// Picture.
struct DeactivateComponentAction_Button : DeactivateComponentAction<Button> {};
struct DeactivateComponentAction_ScrollRect : DeactivateComponentAction<ScrollView> {};
struct DeactivateComponentAction_Image : DeactivateComponentAction<Picture> {};
DESCRIBE(DeactivateComponentAction_Button) { FIELD(BehaviourReference); }
DESCRIBE(DeactivateComponentAction_ScrollRect) { FIELD(BehaviourReference); }
DESCRIBE(DeactivateComponentAction_Image) { FIELD(BehaviourReference); }

template <class T>
struct SetInteractableAction : TutorialStepAction {
    bool interactable = false;
    // Keeps this name for canvas groups too, since the field is shared by both instances and
    // described under it in each.
    TutorialReference<T> buttonRef;

    void OnEnterStep(TutorialStepGraph&) override {
        if (const Ref<T> control = buttonRef.Find()) control->SetInteractable(interactable);
    }
};
struct SetButtonInteractableAction : SetInteractableAction<Button> {};
struct SetCanvasGroupInteractableAction : SetInteractableAction<CanvasGroup> {};
DESCRIBE(SetButtonInteractableAction) {
    FIELD(interactable);
    FIELD(buttonRef);
}
DESCRIBE(SetCanvasGroupInteractableAction) {
    FIELD(interactable);
    FIELD(buttonRef);
}

struct SetTextTutorialAction : TutorialStepAction {
    std::string text;  // as it stands: no key
    TutorialReference<Label> TextReference;

    void OnEnterStep(TutorialStepGraph&) override {
        if (const Ref<Label> label = TextReference.Find()) label->SetText(text);
    }
};
DESCRIBE(SetTextTutorialAction) {
    FIELD(text);
    FIELD(TextReference);
}
