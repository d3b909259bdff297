// Windows in which the player gives or withdraws his consent. They only ask; ConsentManager does the rest.
#pragma once

#include "foundation/init/mono_init.h"

class Button;
class Toggle;

class ConsentPopup : public MonoInit_Base {
public:
    void OnTermsOfServiceClick();
    void OnPrivacyPolicyClick();
    void OnConfirmClick();
};

// The button answers only while the toggle is on, which is off whenever the window opens.
class ConfirmedConsentPopup : public MonoInit_Base {
public:
    Ref<Toggle> confirmToggle;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnCloseClick();

    void OnEnable() { OnEnableInit(); }
    void OnDisable() { OnDisableInit(); }

protected:
    virtual Button& Confirmed() const = 0;
    bool IsConfirmed() const;

private:
    void OnConfirmToggleChanged(bool isOn);
};

class GiveConsentPopup : public ConfirmedConsentPopup {
public:
    Ref<Button> giveButton;
    void OnGiveConsentClick();

protected:
    Button& Confirmed() const override { return *giveButton; }
};

class WithdrawConsentPopup : public ConfirmedConsentPopup {
public:
    Ref<Button> withdrawButton;
    void OnWithdrawConsentClick();

protected:
    Button& Confirmed() const override { return *withdrawButton; }
};
