// What a step says of the pop-up that it opens. The class decides which one that is.
#pragma once

#include "ui/tutorial/references/localized_message.h"

class RectTransform;
class Sprite;
class TutorialStepGraph;

enum class TutorialPopupType {
    JustButtonFocus,
    ButtonFocusWithMessage,
    ButtonFocusWithTutor,
    JustNextWithTutor,
    YesNoWithTutor,
    EmptyTutorial,
    CustomTemplate,
};
enum class TutorialPopupInfoDirection { LeftToRight, RightToLeft, TopToBottom, BottomToTop };  // in which the arrow points

class TutorialPopupData : public Object {
public:
    bool hideBG = false;     // the shade is clear, and takes all touches all the same
    bool disableBG = false;  // there is none
    Ref<TutorialStepGraph> Graph;  // of the step that has opened it last

    virtual TutorialPopupType GetTutorialPopupType() const = 0;
    virtual std::string PopUpId() const;
};

class TutorialPopupData_JustButtonFocus : public TutorialPopupData {
public:
    TutorialReference<RectTransform> objectToFocusReference;
    List<TutorialReference<RectTransform>> InteractableObjectListReferences;  // can be touched too
    List<TutorialReference<RectTransform>> OtherFocusCircles;
    bool hideFocusCircle = false;
    float x = 0, y = 0;  // of the circle, in shares of the target from its lower left corner

    TutorialPopupType GetTutorialPopupType() const override { return TutorialPopupType::JustButtonFocus; }
};

class TutorialPopupData_ButtonFocusWithMessage : public TutorialPopupData_JustButtonFocus {
public:
    bool showTriangles = false;          // kept for the author
    bool showSkipButton = false;         // and the arrow
    float skipButtonDelay = 0;           // real seconds
    float arrowOffset = 0;               // from the target, in shares of its size
    float directionVerticalOffset = 0;   // aside from its middle, in the same
    TutorialPopupInfoDirection tutorialPopupInfoDirection = TutorialPopupInfoDirection::LeftToRight;
    TutorialLocalizedMessage mainMessage;

    std::string MessageKey() const { return mainMessage.Localized(); }
    TutorialPopupType GetTutorialPopupType() const override { return TutorialPopupType::ButtonFocusWithMessage; }
};

class TutorialPopupData_ButtonFocusFocusWithTutor : public TutorialPopupData_ButtonFocusWithMessage {
public:
    TutorialPopupType GetTutorialPopupType() const override { return TutorialPopupType::ButtonFocusWithTutor; }
};

class TutorialPopupData_JustNextFocusWithTutor : public TutorialPopupData {
public:
    TutorialLocalizedMessage headerMessage, mainMessage;
    Ref<Sprite> iconSprite;  // may be empty

    std::string HeaderKey() const { return headerMessage.Localized(); }
    std::string MessageKey() const { return mainMessage.Localized(); }
    TutorialPopupType GetTutorialPopupType() const override { return TutorialPopupType::JustNextWithTutor; }
};

class TutorialPopupData_YesNoWithTutor : public TutorialPopupData_JustNextFocusWithTutor {
public:
    TutorialLocalizedMessage yesMessage, noMessage;

    std::string YesKey() const { return yesMessage.Localized(); }
    std::string NoKey() const { return noMessage.Localized(); }
    TutorialPopupType GetTutorialPopupType() const override { return TutorialPopupType::YesNoWithTutor; }
};

class TutorialPopupData_EmptyTutorial : public TutorialPopupData {
public:
    TutorialPopupType GetTutorialPopupType() const override { return TutorialPopupType::EmptyTutorial; }
};

class TutorialPopupData_CustomTemplate : public TutorialPopupData {
public:
    std::string customTemplateNameString;

    TutorialPopupType GetTutorialPopupType() const override { return TutorialPopupType::CustomTemplate; }
    std::string PopUpId() const override { return customTemplateNameString; }
};
