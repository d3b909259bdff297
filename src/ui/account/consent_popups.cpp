/*
 * Passes the player's decision on consent to ConsentManager and then closes the window.
 * ConsentPopup approves at once, while the windows for giving and withdrawing share
 * ConfirmedConsentPopup, whose toggle unlocks the button that the derived class returns from
 * Confirmed.
 */
#include "ui/account/consent_popups.h"

#include "app/boot/reference_manager_global.h"
#include "app/consent/consent_manager.h"
#include "engine/services/device.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "engine/ui/views/pop_up.h"

using Quenbrel::Managers::ConsentManager;

DESCRIBE(ConsentPopup) {
    Operation("OnTermsOfServiceClick", &ConsentPopup::OnTermsOfServiceClick);
    Operation("OnPrivacyPolicyClick", &ConsentPopup::OnPrivacyPolicyClick);
    Operation("OnConfirmClick", &ConsentPopup::OnConfirmClick);
}
DESCRIBE(ConfirmedConsentPopup) {
    FIELD(confirmToggle);
    Operation("OnCloseClick", &ConfirmedConsentPopup::OnCloseClick);
}
DESCRIBE(GiveConsentPopup) {
    FIELD(giveButton);
    Operation("OnGiveConsentClick", &GiveConsentPopup::OnGiveConsentClick);
}
DESCRIBE(WithdrawConsentPopup) {
    FIELD(withdrawButton);
    Operation("OnWithdrawConsentClick", &WithdrawConsentPopup::OnWithdrawConsentClick);
}

namespace {
ConsentManager& Manager() { return *ReferenceManager_Global::Instance()->consentManager; }
void Close(const Component& popUp) { popUp.Get<PopUp>()->Hide(); }
}  // namespace

void ConsentPopup::OnTermsOfServiceClick() { Device::Get().OpenAddress(ConsentManager::TermsOfServiceURL()); }
void ConsentPopup::OnPrivacyPolicyClick() { Device::Get().OpenAddress(ConsentManager::PrivacyPolicyURL()); }
void ConsentPopup::OnConfirmClick() {
    Manager().SetConsentApproved();
    Close(*this);
}

void ConfirmedConsentPopup::FirstInit() {
    MonoInit_Base::FirstInit();
    confirmToggle->OnChanged += Bind<&ConfirmedConsentPopup::OnConfirmToggleChanged>(this);
}
void ConfirmedConsentPopup::OnEnableInit() {
    MonoInit_Base::OnEnableInit();
    // The silent reset raises no change event, so the handler is called by hand. Without that the
    // button could stay active from the last showing while the toggle is off.
    confirmToggle->SetOnSilently(false);
    OnConfirmToggleChanged(false);
}
// Confirmed is virtual, so this one handler serves both giveButton and withdrawButton.
void ConfirmedConsentPopup::OnConfirmToggleChanged(bool isOn) { Confirmed().SetInteractable(isOn); }
bool ConfirmedConsentPopup::IsConfirmed() const { return confirmToggle->IsOn(); }
void ConfirmedConsentPopup::OnCloseClick() { Close(*this); }

void GiveConsentPopup::OnGiveConsentClick() {
    // The toggle is asked again here, so the operation does nothing without it, whatever state the
    // button is in.
    if (!IsConfirmed()) return;
    Manager().SetConsentApproved();
    Close(*this);
}
void WithdrawConsentPopup::OnWithdrawConsentClick() {
    if (!IsConfirmed()) return;
    Manager().WithdrawConsent();
    Close(*this);
}
