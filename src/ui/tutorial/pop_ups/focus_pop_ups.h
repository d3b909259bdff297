// The pop-ups that shade the whole screen but for one control, so that only this can be pressed.
#pragma once

#include "ui/tutorial/pop_ups/tutorial_pop_up.h"

class RectTransform;

class TutorialPopUp_JustButtonFocus : public TutorialPopUp_Base {
public:
    Ref<RectTransform> focusObject;  // the circle

    void FirstInit() override;
    void OnEnableInitAfterShow() override;
    void OnDestroyInit() override;

protected:
    Ref<RectTransform> target;  // empty when it is not in the scene

private:
    void SetObjectToFocus();
    void SetObject(const Ref<RectTransform>& control);
    void ShowCircle(const Ref<RectTransform>& circle, const Ref<RectTransform>& on, float x, float y);

    List<Ref<RectTransform>> lifted;
};

// With an arrow, a message, and a button that skips it.
class TutorialPopUp_ButtonFocusWithMessage : public TutorialPopUp_JustButtonFocus {
public:
    Ref<SceneObject> skipButton;
    Ref<RectTransform> arrowRect, infoRect;
    Ref<Label> message;

    void ShowSkipButton(bool on);  // and the arrow

    void FirstInit() override;

private:
    Routine WaitAndActive(float seconds);
};

class TutorialPopup_ButtonFocusFocusWithTutor : public TutorialPopUp_ButtonFocusWithMessage {};
