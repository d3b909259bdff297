/*
 * Describes the pop-up data that content can fill in and maps each kind of data to the pop-up it
 * opens. The built-in kinds share one table, indexed by the type that the class reports; a custom
 * template gives its own name instead.
 */
#include "ui/tutorial/pop_ups/pop_up_data.h"

#include "engine/ui/rect_transform.h"
#include "engine/ui/sprite.h"
#include "foundation/helpers/ui_names.h"

DESCRIBE_ENUM(TutorialPopupInfoDirection, LeftToRight, RightToLeft, TopToBottom, BottomToTop);
// `Graph` is not listed, because it belongs to the run and not to content.
DESCRIBE(TutorialPopupData) {
    FIELD(hideBG);
    FIELD(disableBG);
}
DESCRIBE(TutorialPopupData_JustButtonFocus) {
    FIELD(objectToFocusReference);
    FIELD(InteractableObjectListReferences);
    FIELD(OtherFocusCircles);
    FIELD(hideFocusCircle);
    FIELD(x);
    FIELD(y);
}
DESCRIBE(TutorialPopupData_ButtonFocusWithMessage) {
    FIELD(showTriangles);
    FIELD(showSkipButton);
    FIELD(skipButtonDelay);
    FIELD(arrowOffset);
    FIELD(directionVerticalOffset);
    FIELD(tutorialPopupInfoDirection);
    FIELD(mainMessage);
}
DESCRIBE(TutorialPopupData_ButtonFocusFocusWithTutor) {}
DESCRIBE(TutorialPopupData_JustNextFocusWithTutor) {
    FIELD(headerMessage);
    FIELD(mainMessage);
    FIELD(iconSprite).MayBeEmpty();
}
DESCRIBE(TutorialPopupData_YesNoWithTutor) {
    FIELD(yesMessage);
    FIELD(noMessage);
}
DESCRIBE(TutorialPopupData_EmptyTutorial) {}
DESCRIBE(TutorialPopupData_CustomTemplate) { FIELD(customTemplateNameString); }

std::string TutorialPopupData::PopUpId() const {
    // The order must follow TutorialPopupType: JustNextWithTutor is 3 and so takes the fourth
    // name. A new type put in the middle of the enumeration needs its name at the same place here.
    constexpr std::array kByType{
        PopUpNameStrings::TutorialPopUp_JustButtonFocus,      PopUpNameStrings::TutorialPopUp_ButtonFocusWithMessage,
        PopUpNameStrings::TutorialPopUp_ButtonFocusWithTutor, PopUpNameStrings::TutorialPopUp_JustNextWithTutor,
        PopUpNameStrings::TutorialPopupData_YesNoWithTutor,   PopUpNameStrings::TutorialPopupData_EmptyTutorial};
    // CustomTemplate is 6, one past the last index, and `at` would throw for it; its class
    // overrides this method and never gets here.
    return kByType.at(static_cast<size_t>(GetTutorialPopupType()));
}
