/*
 * Fills the account page of the settings and sends its clicks on to the account dialogs, the
 * consent manager or the device. Enabling it subscribes to account and consent changes, draws what
 * is known and then asks for fresh data. Refresh redraws from SkarvoltAccount and from two flags,
 * revealed and showingCopied, which ShowFor sets for a limited time.
 */
#include "ui/account/settings_account_page.h"

#include "account/skarvolt_account.h"
#include "app/boot/reference_manager_global.h"
#include "app/consent/consent_manager.h"
#include "engine/services/device.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/rich_text.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/account/account_flow.h"
#include "ui/account/account_terms.h"
#include "ui/framework/core/ui_events.h"

using Quenbrel::Backend::SkarvoltAccount, Quenbrel::Managers::ConsentManager, Quenbrel::UI::AccountFlow;
using AccountPage = SettingsAccountSubViewManager;

DESCRIBE(SettingsAccountSubViewManager) {
    FIELD(usernameText);
    FIELD(supportIdText);
    FIELD(revealButton);
    FIELD(copyButton);
    FIELD(platformRow);
    FIELD(platformNameLocalize);
    FIELD(platformConnectLocalize);
    FIELD(platformConnectButton);
    FIELD(withdrawConsentButton);
    FIELD(giveConsentButton);
    FIELD(needBackend);
    FIELD(privacyButton);
    FIELD(termsButton);
    FIELD(supportButton);
    Operation("OnUsernameEditClick", &AccountPage::OnUsernameEditClick);
    Operation("OnSupportIdRevealClick", &AccountPage::OnSupportIdRevealClick);
    Operation("OnSupportIdCopyClick", &AccountPage::OnSupportIdCopyClick);
    Operation("OnPlatformConnectClick", &AccountPage::OnPlatformConnectClick);
    Operation("OnPrivacyPolicyClick", &AccountPage::OnPrivacyPolicyClick);
    Operation("OnTermsOfServiceClick", &AccountPage::OnTermsOfServiceClick);
    Operation("OnSupportClick", &AccountPage::OnSupportClick);
    Operation("OnDeleteMyDataClick", &AccountPage::OnDeleteMyDataClick);
    Operation("OnPrivacyOptionsClick", &AccountPage::OnPrivacyOptionsClick);
    Operation("OnWithdrawConsentClick", &AccountPage::OnWithdrawConsentClick);
    Operation("OnGiveConsentClick", &AccountPage::OnGiveConsentClick);
}

namespace {

ConsentManager& Consent() { return *ReferenceManager_Global::Instance()->consentManager; }

// If the consent manager can show its privacy options, they take the place of the named pop-up.
void OpenConsentChoice(const char* popUpName) {
    if (Consent().CanShowPrivacyOptions()) Consent().ShowPrivacyOptions();
    else Quenbrel::UI::EventManager::OpenPopUp(popUpName);
}

}  // namespace

std::string AccountPage::SupportIdText(std::string code, bool reveal) {
    if (code.empty()) return Missing;
    // Masks all but the last four characters and keeps the dashes: "ABCD-EFGH-1234" becomes
    // "****-****-1234". A code of four characters or fewer is shown as it is; the size check also
    // keeps end() - 4 inside the text.
    if (!reveal && code.size() > 4) std::replace_if(code.begin(), code.end() - 4, [](char one) { return one != '-'; }, '*');
    return code;
}

void AccountPage::OnEnableInit() {
    SettingsPage::OnEnableInit();
    for (const auto& part : needBackend) part->SetActive(SkarvoltAccount::HasBackend());
    privacyButton->SetActive(!ConsentManager::PrivacyPolicyURL().empty());
    termsButton->SetActive(!ConsentManager::TermsOfServiceURL().empty());
    supportButton->SetActive(!ConsentManager::GetSupportURL(ConsentManager::SupportCategory::Other).empty());
    subscriptions.Add(SkarvoltAccount::Changed, Bind<&AccountPage::Refresh>(this));
    subscriptions.Add(Quenbrel::Common::EventManager::OnConsentStateChanged, Bind<&AccountPage::OnConsentStateChanged>(this));
    Refresh();
    RefreshConsentButtons();
    // This comes last, so the page already shows what is known and the subscription to Changed is
    // in place for whatever the request brings.
    SkarvoltAccount::RefreshAsync();
}

void AccountPage::OnDisableInit() {
    SettingsPage::OnDisableInit();
    copiedRoutine.Stop();
    revealRoutine.Stop();
    // A stopped routine does not reach its own reset, so the flags are cleared by hand. Otherwise
    // the code would still be uncovered at the next opening.
    showingCopied = revealed = false;
}

void AccountPage::Refresh() {
    const std::string name = SkarvoltAccount::DisplayName(), provider = SkarvoltAccount::PlatformProvider();
    // Literally keeps characters of the name from being read as markup.
    usernameText->SetText(name.empty() ? Missing : RichText::Literally(name));
    const std::string supportId = SupportIdText(SkarvoltAccount::SupportCode(), revealed);
    // The note about copying takes the place of the code, even while that is revealed.
    supportIdText->SetText(showingCopied ? AccountTerms::Term("ACCOUNT/COPIED") : RichText::Literally(supportId));
    // Without a code there is nothing to reveal or copy; both click handlers check this again.
    for (const auto& button : {revealButton, copyButton}) button->SetInteractable(!SkarvoltAccount::SupportCode().empty());
    platformRow->SetActive(!provider.empty() && SkarvoltAccount::HasBackend());
    // Without a provider the row is hidden, so its contents need no update.
    if (provider.empty()) return;

    const bool linked = SkarvoltAccount::IsPlatformLinked == true;
    const std::string player = linked ? SkarvoltAccount::PlatformPlayerName() : "";
    // The platform's player name goes on a second line at 70 percent size. When there is no link
    // or no name, the empty suffix removes an earlier one.
    platformNameLocalize->SetSuffix(player.empty() ? "" : "\n<size=70%>" + RichText::Literally(player) + "</size>");
    // A provider other than Game Center is shown as Google Play Games.
    platformNameLocalize->SetTerm(provider == "apple_game_center" ? "SETTINGS/GAME CENTER" : "SETTINGS/GOOGLE PLAY GAMES");
    platformConnectButton->SetInteractable(!linked);
    platformConnectLocalize->SetTerm(linked ? "SETTINGS/CONNECTED" : "SETTINGS/CONNECT");
}

void AccountPage::RefreshConsentButtons() {
    // One of the two buttons is visible at a time; a state other than NotApproved offers
    // withdrawal.
    const bool refused = GlobalVariablesHolder_SO::Instance()->ConsentState == ConsentState::NotApproved;
    withdrawConsentButton->SetActive(!refused);
    giveConsentButton->SetActive(refused);
}

// The flag is a reference that is written again after the wait, so it must outlive the routine;
// both callers pass a field of the page. Each change of the flag needs its own Refresh to be seen.
Routine AccountPage::ShowFor(bool& shown, float seconds) {
    shown = true;
    Refresh();
    co_await RealSeconds(seconds);
    shown = false;
    Refresh();
}

void AccountPage::OnSupportIdRevealClick() {
    if (SkarvoltAccount::SupportCode().empty()) return;
    // The old timer has to go first, or it would cover a later reveal too early. A click while the
    // code is uncovered hides it at once instead of starting a new wait.
    revealRoutine.Stop();
    if (std::exchange(revealed, false)) Refresh();
    else revealRoutine = StartRoutine(ShowFor(revealed, RevealSeconds));
}

void AccountPage::OnSupportIdCopyClick() {
    if (SkarvoltAccount::SupportCode().empty()) return;
    Device::Get().SetClipboard(SkarvoltAccount::SupportCode());
    // Copying again restarts the time: if the note lasted 2 s and the second click came after 1.5
    // s, it would vanish at 3.5 s, not at 2 s.
    copiedRoutine.Stop();
    copiedRoutine = StartRoutine(ShowFor(showingCopied, CopiedSeconds));
}

void AccountPage::OnUsernameEditClick() { AccountFlow::OpenUsernameEditor(); }
void AccountPage::OnPlatformConnectClick() { AccountFlow::LinkPlatformAsync(); }
void AccountPage::OnDeleteMyDataClick() { AccountFlow::OpenDeleteAccount(); }
void AccountPage::OnPrivacyPolicyClick() { Device::Get().OpenAddress(ConsentManager::PrivacyPolicyURL()); }
void AccountPage::OnTermsOfServiceClick() { Device::Get().OpenAddress(ConsentManager::TermsOfServiceURL()); }
void AccountPage::OnSupportClick() {
    Device::Get().OpenAddress(ConsentManager::GetSupportURL(ConsentManager::SupportCategory::Other));
}
void AccountPage::OnPrivacyOptionsClick() { Consent().ShowPrivacyOptions(); }
void AccountPage::OnWithdrawConsentClick() { OpenConsentChoice(PopUpNameStrings::WithdrawConsentPopup); }
void AccountPage::OnGiveConsentClick() { OpenConsentChoice(PopUpNameStrings::GiveConsentPopup); }
