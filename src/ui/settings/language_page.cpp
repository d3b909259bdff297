/*
 * Fills the page with a toggle per language while it is enabled, and switches the language of the
 * texts when the player picks another one. OnEnableInit makes the toggles from the prefab and
 * hands each the same static callback; a toggle that is switched on passes its language back
 * through it. OnDisableInit destroys them, so each enabling builds the list anew.
 */
#include "ui/settings/language_page.h"

#include "engine/text/translations.h"
#include "engine/ui/label.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/core/element_instantiation.h"

using LanguagePage = SettingsLanguageSubViewManager;

DESCRIBE(LanguageToggleButton) {}
DESCRIBE(SettingsLanguageSubViewManager) {
    FIELD(toggleGroup);
    FIELD(languageToggleButtonPrefab);
}

// The first init has to come before the rest, because it would undo the mark of the current
// language. That mark is set silently, so that opening the page does not count as a choice.
void LanguageToggleButton::Init(const std::string& language, const Ref<ToggleGroup>& group, bool isCurrent, Chosen onSelected) {
    DealWithFirstInit();  // which switches the toggle off
    object->name = languageName = language;
    onLanguageSelected = std::move(onSelected);
    const std::string ownName = LocalizationHelper::GetTranslation("LANGUAGES/" + language);
    // A language without a translated name shows its key instead of an empty label.
    text->SetText(ownName.empty() ? language : ownName);
    Toggle()->SetGroup(group);
    Toggle()->SetOnSilently(isCurrent);
}

void LanguageToggleButton::OnValueChanged(bool on) {
    if (on && onLanguageSelected) onLanguageSelected(languageName);
}

void LanguagePage::OnEnableInit() {
    SettingsPage::OnEnableInit();
    for (const std::string& language : Translations::Languages()) {
        const auto fill = [&](LanguageToggleButton& made) {
            made.Init(language, toggleGroup, language == Translations::Language(), OnLanguageSelected);
        };
        spawnedToggles.push_back(ElementBaseInstantiationHelper::InstantiateElementBase(languageToggleButtonPrefab, fill,
                                                                                        toggleGroup->transform, true));
    }
}

void LanguagePage::OnDisableInit() {
    // The member is emptied by the exchange before the first toggle is destroyed, so it never
    // holds destroyed ones.
    for (const auto& toggle : std::exchange(spawnedToggles, {})) ElementBaseInstantiationHelper::DestroyElementBase(toggle, true);
    SettingsPage::OnDisableInit();
}

void LanguagePage::OnLanguageSelected(const std::string& language) {
    // Picking the current language again causes no save and no event.
    if (language == Translations::Language()) return;
    LocalizationHelper::ChangeLanguage(language);
    Save();
    // Sent after the change, so that listeners already read texts in the new language.
    Quenbrel::Common::EventManager::LanguageChanged();
}
