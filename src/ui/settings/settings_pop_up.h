// The settings window. Each SettingsPage below it gets a tab, in their order; only the one that is seen is enabled.
#pragma once

#include "ui/framework/pop_ups/pop_up_base.h"

class SettingsPage;
class Toggle;
class ToggleGroup;

class SettingsPoPup : public PopUpBase {
public:
    Ref<ToggleGroup> tabs;
    Ref<Toggle> tabTemplate;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    Ref<Toggle> AddTab(const Ref<SettingsPage>& page);
    void ShowPage(const Ref<SettingsPage>& page, bool shown);
};
