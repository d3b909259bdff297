#include "ui/account/account_dialog_pop_up.h"

#include "engine/routines/raised_flag.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/text_field.h"
#include "engine/ui/views/pop_up.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/pop_ups/pop_up_reference.h"

DESCRIBE(AccountDialogPopUp) {
    FIELD(inputField);
    FIELD(closeButton);
}

namespace {

struct HeldDialog : Object {
    explicit HeldDialog(AccountDialogPopUp::DialogData dialog) : dialog(std::move(dialog)) {}
    AccountDialogPopUp::DialogData dialog;
};

void SetCaption(Button& button, const std::string& caption) {
    button.object->SetActive(!caption.empty());
    button.GetInChildren<Label>(true)->SetText(caption);
}

}  // namespace

Ref<Object> AccountDialogPopUp::Holding(DialogData dialog) { return New<HeldDialog>(std::move(dialog)); }

const AccountDialogPopUp::DialogData& AccountDialogPopUp::Dialog() const { return GetData<HeldDialog>()->dialog; }

void AccountDialogPopUp::FirstInit() {
    PopUpBase::FirstInit();
    uIPopup->buttons[0]->OnClick += Bind<&AccountDialogPopUp::OnFirst>(this);
    uIPopup->buttons[1]->OnClick += Bind<&AccountDialogPopUp::OnSecond>(this);
    inputField->OnSubmitted += Bind<&AccountDialogPopUp::OnEnter>(this);
}

void AccountDialogPopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    const DialogData& dialog = Dialog();
    afterClose = nullptr;
    busy = closing = false;
    uIPopup->hideOnBackButton = uIPopup->hideOnOverlayClick = dialog.Closable;
    uIPopup->hideOnContainerClick = uIPopup->hideOnClickAnywhere = false;
    if (closeButton) closeButton->SetActive(dialog.Closable);
    uIPopup->labels[0]->SetText(dialog.Header);
    uIPopup->labels[1]->SetText(dialog.Message);
    SetCaption(*uIPopup->buttons[0], dialog.FirstLabel);
    SetCaption(*uIPopup->buttons[1], dialog.SecondLabel);
    uIPopup->buttons[0]->focusFirst = !dialog.BeginsAtSecond;
    uIPopup->buttons[1]->focusFirst = dialog.BeginsAtSecond;
    uIPopup->buttons[0]->takesFocus = !dialog.BeginsAtSecond;  // not yet: the focus is chosen before the other is in its place

    inputField->object->SetActive(dialog.OnSubmit);
    inputField->SetText("");
    inputField->characterLimit = dialog.InputCharacterLimit;
    if (const auto hint = inputField->placeholder.As<Label>()) hint->SetText(dialog.InputPlaceholder);
}

void AccountDialogPopUp::OnEnableInitAfterShow() {
    PopUpBase::OnEnableInitAfterShow();
    uIPopup->buttons[0]->takesFocus = true;
    if (Dialog().OnSubmit) inputField->Edit();
}

void AccountDialogPopUp::OnDestroyInit() {
    PopUpBase::OnDestroyInit();
    const auto action = std::exchange(afterClose, nullptr);
    if (action && popUpReference->IsDestroyed) action();  // not when it only ends with the game
}

void AccountDialogPopUp::OnFirst() {
    if (!Dialog().OnSubmit) CloseThen(Dialog().OnFirst);
    else if (!busy && !closing) Submit();
}

void AccountDialogPopUp::CloseThen(std::function<void()> action) {
    if (busy || std::exchange(closing, true)) return;
    afterClose = std::move(action);
    HideWithEvent();
}

Task<> AccountDialogPopUp::Submit() {
    const Ref<AccountDialogPopUp> self = this;
    std::string complaint;
    {
        const RaisedFlag sending(busy);
        uIPopup->labels[1]->SetText(LocalizationHelper::GetTranslation("POP_UP/WAIT"));
        complaint = co_await Dialog().OnSubmit(inputField->Text());
    }
    if (!self) co_return;
    if (complaint.empty()) co_return CloseThen({});
    uIPopup->labels[1]->SetText(complaint);
    if (inputField->HasFocus()) inputField->Edit();  // whoever has sent it from there corrects it there
}
