/*
 * Declares the language page and the toggle it spawns, which reports its language through a
 * callback and knows nothing of the page.
 */
#pragma once

#include "ui/framework/widgets/toggle_buttons.h"
#include "ui/settings/settings_page.h"

class LanguageToggleButton : public ToggleButton_Base {
public:
    using Chosen = std::function<void(const std::string&)>;

    void Init(const std::string& language, const Ref<ToggleGroup>& group, bool isCurrent, Chosen onSelected);
    void OnValueChanged(bool on) override;

private:
    // What the callback receives; Init also gives it to the object as its name.
    std::string languageName;
    Chosen onLanguageSelected;
};

// A toggle for each language in which there are texts.
class SettingsLanguageSubViewManager : public SettingsPage {
public:
    Ref<ToggleGroup> toggleGroup;  // the toggles go below it
    Ref<LanguageToggleButton> languageToggleButtonPrefab;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    // Static, so a toggle can hold it without a pointer to the page.
    static void OnLanguageSelected(const std::string& language);

    List<Ref<LanguageToggleButton>> spawnedToggles;
};
