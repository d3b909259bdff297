/*
 * Holds what the settings pages share: toggles joined to groups, access to the stored settings,
 * saving, and showing a choice.
 */
#include "ui/settings/settings_page.h"

#include "foundation/holders/global_variables_holder.h"

DESCRIBE(SettingsPage) { FIELD(tabTerm); }

void SettingsPage::FirstInit() {
    ViewManagerBase::FirstInit();
    // A toggle that already has a group keeps it.
    for (const auto& toggle : GetAllInChildren<Toggle>(true))
        if (!toggle->Group()) toggle->SetGroup(toggle->GetInParents<ToggleGroup>(true));
}

void SettingsPage::OnDisableInit() {
    subscriptions.Clear();
    ViewManagerBase::OnDisableInit();
}

SettingsVariablesHolder_SO& SettingsPage::Settings() { return *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO; }
void SettingsPage::Save() { GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame(); }

List<Ref<Toggle>> SettingsPage::TogglesOf(const ToggleGroup& group) { return group.GetAllInChildren<Toggle>(true); }

void SettingsPage::ShowChoice(const ToggleGroup& group, size_t index) {
    const List<Ref<Toggle>> toggles = TogglesOf(group);
    // Sets the others off as well as the chosen one on; an index beyond the last toggle leaves
    // them all off.
    for (size_t i = 0; i < toggles.size(); ++i) toggles[i]->SetOnSilently(i == index);
}
