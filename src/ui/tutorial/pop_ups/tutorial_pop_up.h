// The pop-ups in which the tutorial only speaks. Those that point at a control: focus_pop_ups.h.
#pragma once

#include "ui/framework/pop_ups/pop_up_base.h"

class Graphic;
class Label;
class Picture;

class TutorialPopUp_Base : public PopUpBase {
public:
    Ref<Graphic> overlayBg;  // the shade; may be empty

    void OnClickHide();

    void FirstInit() override;
    void OnDestroyInit() override;  // tells the steps

private:
    void SetBG();
};

class TutorialPopup_EmptyTutorial : public TutorialPopUp_Base {};
class TutorialPopup_CustomTemplate : public TutorialPopUp_Base {};
class TutorialPopup_CustomTemplate_PackStoreInfo : public TutorialPopup_CustomTemplate {};

class TutorialPopup_JustNextFocusWithTutor : public TutorialPopUp_Base {
public:
    Ref<Label> headerText, messageText;
    Ref<Picture> iconImage;  // may be empty

    void FirstInit() override;
};

class TutorialPopup_YesNoWithTutor : public TutorialPopup_JustNextFocusWithTutor {
public:
    Ref<Label> yesText, noText;

    void OnClickYes() { Answer(true); }
    void OnClickNo() { Answer(false); }

    void FirstInit() override;

private:
    void Answer(bool yes);
};
