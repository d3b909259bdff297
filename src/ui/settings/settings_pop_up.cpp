/*
 * Builds the tabs of the settings window and switches between its pages. FirstInit makes a tab for
 * each page found below the window and shows the first; from then on the tabs' OnChanged events
 * drive ShowPage. Opening and closing the window also begins and ends an analytics edit, and
 * closing asks for a save.
 */
#include "ui/settings/settings_pop_up.h"

#include "engine/ui/localized_text.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_manager.h"
#include "ui/settings/settings_page.h"

DESCRIBE(SettingsPoPup) {
    FIELD(tabs);
    FIELD(tabTemplate);
}

void SettingsPoPup::FirstInit() {
    PopUpBase::FirstInit();
    for (const auto& page : GetAllInChildren<SettingsPage>(true)) {
        page->parentPopUp = this;
        uiViews.push_back(page);
        const bool isFirst = uiViews.size() == 1;
        const Ref<Toggle> tab = AddTab(page);
        tab->focusFirst = isFirst;
        // Silent, since ShowPage is called directly on the next line for the starting state.
        tab->SetOnSilently(isFirst);
        ShowPage(page, isFirst);
    }
}

Ref<Toggle> SettingsPoPup::AddTab(const Ref<SettingsPage>& page) {
    const Ref<Toggle> tab = Clone(tabTemplate, tabs->transform);
    tab->object->name = page->object->name;
    tab->GetInChildren<LocalizedText>(true)->SetTerm(page->tabTerm);
    tab->SetGroup(tabs);
    // Runs for the tab that goes off as well as for the one that comes on, so the old page is
    // hidden by its own tab.
    tab->OnChanged += [this, page](bool on) { ShowPage(page, on); };
    return tab;
}

// A page is disabled before its object goes inactive, and only if it was enabled. While the window
// itself is not enabled, the page is left to EnableWithPopUp; later a shown page is enabled here
// at once.
void SettingsPoPup::ShowPage(const Ref<SettingsPage>& page, bool shown) {
    if (!shown && page->Enabled) page->OnDisableInit();
    page->object->SetActive(shown);
    if (!Enabled) EnableWithPopUp(page, shown);
    else if (shown) page->OnEnableInit();
}

void SettingsPoPup::OnEnableInit() {
    PopUpBase::OnEnableInit();
    if (const auto analytics = AnalyticsManager::Instance()) analytics->BeginSettingsEdit();
}

void SettingsPoPup::OnDisableInit() {
    PopUpBase::OnDisableInit();
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
    if (const auto analytics = AnalyticsManager::Instance()) analytics->EndSettingsEdit();
}
