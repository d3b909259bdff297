// One page of the settings. It writes each choice at once, asks for a save, and then tells the hub.
#pragma once

#include "engine/ui/toggle.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_manager_base.h"

class SettingsVariablesHolder_SO;

class SettingsPage : public ViewManagerBase {
public:
    std::string tabTerm;  // the key of the text on its tab

    void FirstInit() override;  // each toggle joins the nearest group above it
    void OnDisableInit() override;

protected:
    static SettingsVariablesHolder_SO& Settings();
    static void Save();  // at the end of the frame

    // A choice is a group, and a value for each of the toggles below it, in their order.
    static List<Ref<Toggle>> TogglesOf(const ToggleGroup& group);

    // Without a notice. A value that is not offered shows as the first.
    template <class Values>
    static void SetActiveToggle(const ToggleGroup& group, const Values& values, typename Values::value_type current) {
        const auto found = std::find(values.begin(), values.end(), current);
        ShowChoice(group, found == values.end() ? 0 : static_cast<size_t>(found - values.begin()));
    }

    // Until the page is disabled.
    template <class Values, class Page>
    void OnChoice(const ToggleGroup& group, const Values& values, void (Page::*choose)(typename Values::value_type)) {
        const List<Ref<Toggle>> toggles = TogglesOf(group);
        for (size_t i = 0; i < toggles.size(); ++i)
            subscriptions.Add(toggles[i]->OnChanged, [page = static_cast<Page*>(this), choose, value = values[i]](bool on) {
                if (on) (page->*choose)(value);
            });
    }

    Subscriptions subscriptions{this};  // end when the page is disabled

private:
    static void ShowChoice(const ToggleGroup& group, size_t index);
};
