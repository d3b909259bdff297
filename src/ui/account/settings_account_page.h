// The settings' page of the account: name, support id, platform, the maker's pages, consent, deletion.
#pragma once

#include "engine/routines/routine.h"
#include "ui/settings/settings_page.h"

class Button;
class Label;
class LocalizedText;

class SettingsAccountSubViewManager : public SettingsPage {
public:
    static constexpr const char* Missing = "-";
    static constexpr float RevealSeconds = 10, CopiedSeconds = 1.5f;

    Ref<Label> usernameText, supportIdText;
    Ref<SceneObject> platformRow;
    Ref<LocalizedText> platformNameLocalize, platformConnectLocalize;
    Ref<Button> revealButton, copyButton, platformConnectButton;
    Ref<SceneObject> withdrawConsentButton, giveConsentButton;
    List<Ref<SceneObject>> needBackend;
    Ref<SceneObject> privacyButton, termsButton, supportButton;  // each for a page that there may be

    static std::string SupportIdText(std::string code, bool reveal);

    // For its buttons, which make their sound themselves.
    void OnUsernameEditClick();
    void OnSupportIdRevealClick();
    void OnSupportIdCopyClick();
    void OnPlatformConnectClick();
    void OnPrivacyPolicyClick();
    void OnTermsOfServiceClick();
    void OnSupportClick();
    void OnDeleteMyDataClick();
    void OnPrivacyOptionsClick();
    void OnWithdrawConsentClick();
    void OnGiveConsentClick();

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Refresh();
    void RefreshConsentButtons();
    void OnConsentStateChanged(bool, bool, std::string) { RefreshConsentButtons(); }
    Routine ShowFor(bool& shown, float seconds);

    bool showingCopied = false, revealed = false;
    RunningRoutine copiedRoutine, revealRoutine;
};
