// What a step can wait for the player to do. A control that is not in the scene leaves its condition unmet.
#include "engine/input/action_asset.h"
#include "engine/ui/button.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/toggle.h"
#include "ui/tutorial/conditions/latched_condition.h"
#include "ui/tutorial/references/tutorial_reference.h"

// The buttons may end before the step does.
struct ButtonsClickCondition : OnQuenbrelEventCondition {
    bool disableDefaultClick = false;  // for good, of what code has added
    List<Ref<Button>> buttons;

    void ListenTo(const Ref<Button>& button) {
        // Has to come before the handler is added, or the clearing would remove that handler too.
        if (disableDefaultClick) button->OnClick.Clear();
        button->OnClick += Bind<&ButtonsClickCondition::OnEventAndUpdate>(this);
        // Noted so that OnDisableInit can take the handler off the very buttons that got it,
        // without looking up the reference again.
        buttons.push_back(button);
    }
    void OnDisableInit() override {
        // The list is emptied as it is taken, so a second disabling finds nothing and the next
        // enabling starts afresh. Buttons that have ended meanwhile are skipped.
        for (const Ref<Button>& button : std::exchange(buttons, {}))
            if (button) button->OnClick -= Bind<&ButtonsClickCondition::OnEventAndUpdate>(this);
    }
};

struct OnButtonClickCondition : ButtonsClickCondition {
    TutorialReference<Button> ButtonReference;

    void Listen() override {
        if (const Ref<Button> button = ButtonReference.Find()) ListenTo(button);
    }
};
DESCRIBE(OnButtonClickCondition) {
    FIELD(ButtonReference);
    FIELD(disableDefaultClick);
}

struct OnAnyChildrenButtonClickCondition : ButtonsClickCondition {
    TutorialReference<RectTransform> ParentRefrence;

    void Listen() override {
        // The children are gathered once, at enabling. A button added under the parent later is
        // not heard until the condition is enabled again.
        if (const Ref<RectTransform> parent = ParentRefrence.Find())
            for (const Ref<Button>& button : parent->GetAllInChildren<Button>()) ListenTo(button);
    }
};
DESCRIBE(OnAnyChildrenButtonClickCondition) {
    FIELD(ParentRefrence);
    FIELD(disableDefaultClick);
}

// A click on anything, which does not reach it.
struct OnClickCondition : OnQuenbrelEventCondition {
    TutorialReference<RectTransform> target;
    Ref<SceneObject> blocker;

    // Lays an invisible button over the target and listens to that instead. Without a target no
    // button is made, and the condition stays unmet.
    void Listen() override {
        const Ref<RectTransform> covered = target.Find();
        if (!covered) return;
        const Ref<RectTransform> place = RectTransform::Make("Click blocker for " + covered->object->name, covered->Parent());
        blocker = place->object;
        // Keeps a layout group on the shared parent from giving the blocker a place of its own,
        // which would push the other children aside.
        blocker->Add<LayoutElement>()->ignoreLayout = true;
        // Right behind the target among its siblings, so the blocker lies over the target but not
        // over siblings that come later.
        place->SetSiblingIndex(covered->SiblingIndex() + 1);
        // Anchors, pivot, position and size are copied once, so that both cover the same area. If
        // the target moves or grows by itself afterwards, the blocker does not follow.
        place->SetAnchors(covered->AnchorMin(), covered->AnchorMax());
        place->SetPivot(covered->Pivot());
        place->SetAnchoredPosition(covered->AnchoredPosition());
        place->SetSizeDelta(covered->SizeDelta());
        blocker->Add<NonDrawing>();
        blocker->Add<Button>()->OnClick += Bind<&OnClickCondition::OnEventAndUpdate>(this);
    }
    void OnDisableInit() override {
        // The handler goes with the button, so nothing is unsubscribed. Left in place, the blocker
        // would go on catching clicks after the step.
        if (blocker) DestroyNow(blocker);
    }
};
DESCRIBE(OnClickCondition) { Field("RectTransform", &Self::target); }

struct OnToggleCondition : OnQuenbrelEventCondition {
    TutorialReference<Toggle> ToggleReference;
    bool disableDefaultClick = false;
    bool skipIsOn = false;  // one that is on already meets it
    Ref<Toggle> toggle;

    void Listen() override {
        toggle = ToggleReference.Find();
        if (!toggle) return;
        // Without skipIsOn, a toggle that is on already does not count: the player has to turn it
        // off and on again.
        isEventInvoked = skipIsOn && toggle->IsOn();
        // Before the handler is added, for the same reason as in ListenTo.
        if (disableDefaultClick) toggle->OnChanged.Clear();
        toggle->OnChanged += Bind<&OnToggleCondition::OnChanged>(this);
    }
    // Only turning on counts, and turning off again does not undo it.
    void OnChanged(bool on) { isEventInvoked |= on; }
    void OnDisableInit() override {
        if (toggle) toggle->OnChanged -= Bind<&OnToggleCondition::OnChanged>(this);
    }
};
DESCRIBE(OnToggleCondition) {
    FIELD(ToggleReference);
    FIELD(disableDefaultClick);
    FIELD(skipIsOn);
}

struct OnButtonInteractableCondition : TutorialStepCondition {
    TutorialReference<Button> ButtonReference;
    bool targetValue = false;
    Ref<Button> _button;

    void OnEnableInit(TutorialStepGraph&) override { _button = ButtonReference.Find(); }
    // The button is looked up once, at enabling. Without it the condition is unmet whatever
    // targetValue is, so a missing button does not pass for one that is not interactable.
    bool IsConditionMet() override { return _button && _button->IsInteractableSelf() == targetValue; }
};
DESCRIBE(OnButtonInteractableCondition) {
    FIELD(ButtonReference);
    FIELD(targetValue);
}

// The action is enabled, and stays so.
struct InputActionCondition : TutorialStepCondition {
    InputActionReference _inputAction;
    bool performed = false;

    // heldAtFirst is the state assumed until the first notice, since the control itself is not
    // asked. If the action is missing, that state stays: false for OnInputCondition and true for
    // OnNotInputCondition, which leaves both unmet.
    void Follow(bool heldAtFirst, bool hearsRelease) {
        performed = heldAtFirst;
        const Ref<InputAction> action = _inputAction.Get();
        if (!action) return TutorialReferenceSource::ReportMissing(typeid(InputAction));
        if (!action->IsEnabled()) action->Enable();
        subscriptions.Add(action->OnPerformed, [this](const InputContext&) { performed = true; });
        // If releases are not heard, one press is enough and performed stays true until the next
        // enabling.
        if (hearsRelease) subscriptions.Add(action->OnCancelled, [this](const InputContext&) { performed = false; });
    }
};

struct OnInputCondition : InputActionCondition {
    bool cancelOnCanceledAction = false;  // it is only met while the control is held

    void OnEnableInit(TutorialStepGraph&) override { Follow(false, cancelOnCanceledAction); }
    bool IsConditionMet() override { return performed; }
};
DESCRIBE(OnInputCondition) {
    FIELD(cancelOnCanceledAction);
    FIELD(_inputAction);
}

// The control has been let go.
struct OnNotInputCondition : InputActionCondition {
    // Assumes that the control is held, so it takes a release to meet the condition. A control
    // that nobody touches does not meet it.
    void OnEnableInit(TutorialStepGraph&) override { Follow(true, true); }
    bool IsConditionMet() override { return !performed; }
};
DESCRIBE(OnNotInputCondition) { FIELD(_inputAction); }
