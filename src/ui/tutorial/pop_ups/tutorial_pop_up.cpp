/*
 * Fills the tutorial's pop-ups from the data of the step and reports back through the tutorial's
 * events. Each FirstInit calls its parent's first, then reads the data as its own class and sets
 * its texts, so the shade and the shared texts are done before the additions. Closing is announced
 * on destruction, and a yes or no at the click.
 */
#include "ui/tutorial/pop_ups/tutorial_pop_up.h"

#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/sounds/audio_player_ui.h"
#include "ui/tutorial/pop_ups/pop_up_data.h"
#include "ui/tutorial/tutorial_events.h"

DESCRIBE(TutorialPopUp_Base) {
    FIELD(overlayBg).MayBeEmpty();
    Operation("OnClickHide", &Self::OnClickHide);
}
DESCRIBE(TutorialPopup_EmptyTutorial) {}
DESCRIBE(TutorialPopup_CustomTemplate) {}
DESCRIBE(TutorialPopup_CustomTemplate_PackStoreInfo) {}
DESCRIBE(TutorialPopup_JustNextFocusWithTutor) {
    FIELD(headerText);
    FIELD(messageText);
    FIELD(iconImage).MayBeEmpty();
}
DESCRIBE(TutorialPopup_YesNoWithTutor) {
    FIELD(yesText);
    FIELD(noText);
    Operation("OnClickYes", &Self::OnClickYes);
    Operation("OnClickNo", &Self::OnClickNo);
}

void TutorialPopUp_Base::FirstInit() {
    PopUpBase::FirstInit();
    SetBG();
}

void TutorialPopUp_Base::SetBG() {
    if (!overlayBg) return;
    const auto told = GetData<TutorialPopupData>();
    // Disabling wins when both flags are set. A hidden shade only becomes transparent and stays
    // enabled, so it goes on taking touches.
    if (told->disableBG) overlayBg->SetEnabled(false);
    else if (told->hideBG) overlayBg->SetColor({0, 0, 0, 0});
}

void TutorialPopUp_Base::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    // Sent from here rather than from OnClickHide, so it does not depend on the pop-up having been
    // closed by that button.
    Quenbrel::UI::Tutorial::EventManager::TutorialPopupClosed(GetData<TutorialPopupData>());
}

void TutorialPopUp_Base::OnClickHide() {
    AudioPlayerUI_SO::Instance()->Play(UiSound::ButtonClick01);
    uIPopup->Hide();
}

void TutorialPopup_JustNextFocusWithTutor::FirstInit() {
    TutorialPopUp_Base::FirstInit();
    const auto told = GetData<TutorialPopupData_JustNextFocusWithTutor>();
    headerText->SetText(told->HeaderKey());
    messageText->SetText(told->MessageKey());
    if (!iconImage) return;
    // A step without a sprite switches off the whole image object, so that no empty picture is
    // left.
    iconImage->object->SetActive(static_cast<bool>(told->iconSprite));
    iconImage->SetSprite(told->iconSprite);
}

void TutorialPopup_YesNoWithTutor::FirstInit() {
    TutorialPopup_JustNextFocusWithTutor::FirstInit();
    const auto told = GetData<TutorialPopupData_YesNoWithTutor>();
    yesText->SetText(told->YesKey());
    noText->SetText(told->NoKey());
}

// The answer goes out before hiding starts, so listeners have it ahead of the closing event that
// destruction sends.
void TutorialPopup_YesNoWithTutor::Answer(bool yes) {
    Quenbrel::UI::Tutorial::EventManager::TutorialYesNoClicked(yes);
    OnClickHide();
}
