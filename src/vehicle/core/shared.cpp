/*
 * Passes requests for shared objects on: settings and tables come from Torvex_RuntimeSettings,
 * while the scene manager comes from its singleton, which finds it in the scene or makes one.
 */
#include "vehicle/core/shared.h"

#include "vehicle/core/runtime_settings.h"
#include "vehicle/core/scene_manager.h"

const Ref<Torvex_Settings>& Torvex_Shared::TorvexSettings() { return Torvex_RuntimeSettings::TorvexSettingsInstance(); }
const Ref<Torvex_GroundMaterials>& Torvex_Shared::TorvexGroundMaterials() {
    return Torvex_RuntimeSettings::TorvexGroundMaterialsInstance();
}
const Ref<Torvex_ChangableWheels>& Torvex_Shared::TorvexChangableWheels() {
    return Torvex_RuntimeSettings::TorvexChangableWheelsInstance();
}
const Ref<Torvex_SceneManager>& Torvex_Shared::TorvexSceneManager() { return Torvex_SceneManager::Instance(); }
