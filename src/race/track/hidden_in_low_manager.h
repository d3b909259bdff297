#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/init/mono_init.h"
#include "foundation/types/settings.h"

class SettingsVariablesHolder_SO;

// Hides the road's small things at the two lowest qualities.
class HiddenInLowManager : public SubManager {
public:
    void InitAwake() override;  // once the track is there, and so after OnEnableInit
    void OnEnableInit() override;
    void OnDisableInit() override;
    void SetRenderers();

private:
    void OnSettingsChanged(int);

    List<Ref<SceneObject>> list;
    Ref<SettingsVariablesHolder_SO> settingsVariablesHolder_SO;
    QualitySettings activeQuality = QualitySettings::MEDIUM;
    Subscriptions subscriptions{this};
};
