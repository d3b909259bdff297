/*
 * Runs the pop-ups that leave one control in reach. FirstInit finds the target from the step's
 * data, moves the pop-up's container under it, lifts it and the other permitted controls above the
 * shade, and places the circles. The variant with a message builds on that with text, an arrow and
 * a delayed skip button. OnDestroyInit has to undo the reparenting and each lift, for which
 * `lifted` keeps the record.
 */
#include "ui/tutorial/pop_ups/focus_pop_ups.h"

#include "engine/ui/focus.h"
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"
#include "engine/ui/views/pop_up.h"
#include "ui/tutorial/pop_ups/lifted_object.h"
#include "ui/tutorial/pop_ups/pop_up_data.h"
#include "ui/tutorial/pop_ups/position_helper.h"

DESCRIBE(TutorialPopUp_JustButtonFocus) { FIELD(focusObject); }
DESCRIBE(TutorialPopUp_ButtonFocusWithMessage) {
    FIELD(skipButton);
    FIELD(arrowRect);
    FIELD(infoRect);
    FIELD(message);
}
DESCRIBE(TutorialPopup_ButtonFocusFocusWithTutor) {}

void TutorialPopUp_JustButtonFocus::FirstInit() {
    TutorialPopUp_Base::FirstInit();
    const auto told = GetData<TutorialPopupData_JustButtonFocus>();
    target = told->objectToFocusReference.Find();
    SetObjectToFocus();
    for (const auto& other : told->InteractableObjectListReferences) SetObject(other.Find());
    if (!told->hideFocusCircle) ShowCircle(focusObject, target, told->x, told->y);
    // Further circles are copies of the first beside it, each centred on its own control.
    for (const auto& other : told->OtherFocusCircles)
        ShowCircle(Clone(focusObject, focusObject->Parent()), other.Find(), 0.5f, 0.5f);
}

// Without a target the container stays where it is and only the other listed controls are lifted.
void TutorialPopUp_JustButtonFocus::SetObjectToFocus() {
    if (!target) return;
    uIPopup->container->SetParent(target.Get(), false);  // so that it is drawn with the target, above the shade
    SetObject(target);
}

void TutorialPopUp_JustButtonFocus::SetObject(const Ref<RectTransform>& control) {
    if (!control) return;
    OldObjectToFocusData::Lift(*control);
    // One entry for each Lift, so a control that is listed twice is also put back twice and its
    // count comes out even.
    lifted.push_back(control);
}

void TutorialPopUp_JustButtonFocus::ShowCircle(const Ref<RectTransform>& circle, const Ref<RectTransform>& on, float x, float y) {
    // A circle whose control was not found is switched off; the placing below then does nothing.
    circle->object->SetActive(static_cast<bool>(on));
    TutorialPositionHelper::SetPositionInside(circle, *object, on, x, y);
}

void TutorialPopUp_JustButtonFocus::OnEnableInitAfterShow() {
    TutorialPopUp_Base::OnEnableInitAfterShow();
    if (const Ref<Selectable> control = target ? target->Get<Selectable>() : nullptr)
        Focus::Set(control);  // Enter and A press it
}

void TutorialPopUp_JustButtonFocus::OnDestroyInit() {
    TutorialPopUp_Base::OnDestroyInit();
    if (uIPopup->container) uIPopup->container->SetParent(transform);  // it has ended with the target's scene otherwise
    // The exchange empties the list first, so a second call would put nothing back twice.
    for (const Ref<RectTransform>& control : std::exchange(lifted, {}))
        if (control) OldObjectToFocusData::PutBack(*control);
}

void TutorialPopUp_ButtonFocusWithMessage::FirstInit() {
    // Has to run first, since it finds the `target` that the arrow and the message are placed by.
    TutorialPopUp_JustButtonFocus::FirstInit();
    const auto told = GetData<TutorialPopupData_ButtonFocusWithMessage>();
    ShowSkipButton(false);
    if (told->showSkipButton) StartRoutine(WaitAndActive(told->skipButtonDelay));
    // Set before the check for a target, so the text is there even when nothing can be pointed at.
    message->SetText(told->MessageKey());
    if (!target) return;
    TutorialPositionHelper::SetPositionOutside(*object, target, told->tutorialPopupInfoDirection, arrowRect, infoRect,
                                               told->arrowOffset, told->directionVerticalOffset);
}

Routine TutorialPopUp_ButtonFocusWithMessage::WaitAndActive(float seconds) {
    co_await RealSeconds(seconds);
    ShowSkipButton(true);
}

void TutorialPopUp_ButtonFocusWithMessage::ShowSkipButton(bool on) {
    skipButton->SetActive(on);
    // Without a target the skip button still appears, but the arrow stays hidden.
    if (arrowRect) arrowRect->object->SetActive(on && target);
}
