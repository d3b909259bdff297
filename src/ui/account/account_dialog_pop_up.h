// A question about the account: a header, a message, up to two buttons, and perhaps a line to write.
#pragma once

#include "engine/routines/task.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class TextField;

class AccountDialogPopUp : public PopUpBase {
public:
    struct DialogData {
        std::string Header, Message;
        std::string FirstLabel;  // an empty one hides its button
        std::function<void()> OnFirst;
        std::string SecondLabel;
        std::function<void()> OnSecond;
        bool Closable = true;
        bool BeginsAtSecond = false;  // where keys and pads begin: the button that does no harm
        // With it there is a line to write, which the first button sends. It answers with a complaint, or empty when all is well.
        Task<std::string> (*OnSubmit)(std::string text) = nullptr;
        std::string InputPlaceholder;
        int InputCharacterLimit = 0;
    };
    static Ref<Object> Holding(DialogData dialog);  // as the data of a pop-up

    Ref<TextField> inputField;
    Ref<SceneObject> closeButton;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnEnableInitAfterShow() override;
    void OnDestroyInit() override;

private:
    const DialogData& Dialog() const;
    void OnFirst();
    void OnEnter(std::string) { OnFirst(); }
    void OnSecond() { CloseThen(Dialog().OnSecond); }
    void CloseThen(std::function<void()> action);
    Task<> Submit();

    bool busy = false, closing = false;
    std::function<void()> afterClose;  // runs when it is gone, so that the next dialog does not meet this one
};
