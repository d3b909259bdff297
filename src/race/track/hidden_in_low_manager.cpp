/*
 * Shows or hides a scene's detail objects according to the graphics quality, once at the start and
 * again when that setting changes.
 */
#include "race/track/hidden_in_low_manager.h"

#include "foundation/events/hubs.h"
#include "foundation/holders/settings_variables_holder.h"
#include "race/core/reference_manager_racing_system.h"

DESCRIBE(HiddenInLowManager) {}

// The quality must be read before the objects are switched, and the scene's reference manager must
// already exist.
void HiddenInLowManager::InitAwake() {
    const ReferenceManager_RacingSystem& scene = *ReferenceManager_RacingSystem::Instance();
    list = scene.hideOnLowComponents;
    settingsVariablesHolder_SO = scene.settingsVariablesHolderSO;
    activeQuality = settingsVariablesHolder_SO->qualitySettings;
    SetRenderers();
}

void HiddenInLowManager::OnEnableInit() {
    subscriptions.Add(CommonHub::OnSettingsChanged, Bind<&HiddenInLowManager::OnSettingsChanged>(this));
}
void HiddenInLowManager::OnDisableInit() { subscriptions.Clear(); }

void HiddenInLowManager::OnSettingsChanged(int) {
    // The event covers other settings too, so the remembered quality filters out changes that
    // don't matter here.
    if (!settingsVariablesHolder_SO || settingsVariablesHolder_SO->qualitySettings == activeQuality) return;
    activeQuality = settingsVariablesHolder_SO->qualitySettings;
    SetRenderers();
}

void HiddenInLowManager::SetRenderers() {
    for (const Ref<SceneObject>& detail : list)
        if (detail) detail->SetActive(activeQuality > QualitySettings::LOW);
}
