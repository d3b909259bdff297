/*
 * Lets the most recently enabled prefab lighting rule, and gives the scene its own render settings
 * back when none is left. Each PrefabLightmapData reports its enabling and disabling to the
 * manager, which keeps them on a stack with the ruling one at the end. A change of ruler raises an
 * event, by which each subscriber switches its flares on or off.
 */
#include "cars/lighting/prefab_lightmap_data.h"

#include "engine/objects/scene.h"

using LightingStack = PrefabLightmapDataManager;

DESCRIBE(MapRenderSettings) {
    FIELD(skyBoxMaterial).MayBeEmpty();
    FIELD(useFog);
    FIELD(fogColor);
    FIELD(fogMode);
    FIELD(fogStart);
    FIELD(fogEnd);
    FIELD(fogDensity);
}
DESCRIBE(PrefabLightmapData) {
    FIELD(mapRenderSettings);
    FIELD(lensFlares);
}
DESCRIBE(PrefabLightmapDataManager) { Order(-1); }

void MapRenderSettings::ApplySettings() const {
    for (const auto& around : Scenes::FindAll<Environment>()) {
        // Other loaded scenes may have an environment too; only the current one is changed.
        if (static_cast<const Surroundings*>(around.Get()) != &Environment::Current()) continue;
        around->sky = skyBoxMaterial;
        around->fog = useFog ? fogMode : FogKind::Off;
        around->fogColor = fogColor;
        around->fogStart = fogStart;
        around->fogEnd = fogEnd;
        around->fogDensity = fogDensity;
    }
}

MapRenderSettings PrefabLightmapData::GenerateRenderSettingsInfo() {
    const Surroundings& now = Environment::Current();
    // Positional, so the values must follow the order of MapRenderSettings' members. Fog that is
    // off is stored with useFog false and is applied as off again.
    return {now.sky, now.fog != FogKind::Off, now.fogColor, now.fog, now.fogStart, now.fogEnd, now.fogDensity};
}

void PrefabLightmapData::Awake() { LightingStack::OnPrefabLightmapDataActivated += Bind<&PrefabLightmapData::OnActivated>(this); }

void PrefabLightmapData::OnEnable() {
    if (const auto stack = LightingStack::Instance()) stack->OnPrefabLightmapDataLoaded(this, true);
}

void PrefabLightmapData::OnDisable() {
    if (const auto stack = LightingStack::Instance()) stack->OnPrefabLightmapDataLoaded(this, false);
}

void PrefabLightmapData::OnActivated(Ref<PrefabLightmapData> ruling) {
    for (const auto& flare : lensFlares) flare->SetEnabled(ruling == this);
}

Ref<LightingStack> LightingStack::Instance() { return Scenes::FindFirst<LightingStack>(); }

void LightingStack::OnEnable() {
    subscriptions.Add(Scenes::OnActiveChanged, Bind<&LightingStack::OnActiveSceneChanged>(this));
    subscriptions.Add(Scenes::OnUnloaded, Bind<&LightingStack::OnSceneUnloaded>(this));
}

void LightingStack::OnDisable() { subscriptions.Clear(); }

// Keeps the look the scene has when it becomes active, to be restored once the stack is empty.
void LightingStack::OnActiveSceneChanged(const Ref<Scene>&, const Ref<Scene>& now) {
    sceneRenderSettings[now] = PrefabLightmapData::GenerateRenderSettingsInfo();
}

void LightingStack::OnPrefabLightmapDataLoaded(const Ref<PrefabLightmapData>& data, bool loaded) {
    // A scene may have been active before anybody listened, or have woken its sky only since.
    if (loaded && prefabLightmapDataStack.empty()) OnActiveSceneChanged({}, Scenes::Active());
    // Must be asked before the removal, after which data is no longer at the end of the stack.
    const bool wasRuling = !prefabLightmapDataStack.empty() && prefabLightmapDataStack.back() == data;
    if (loaded) prefabLightmapDataStack.push_back(data);
    else prefabLightmapDataStack.Remove(data);
    // Removing data from below the top changes nothing visible: with A and then B enabled,
    // disabling A leaves B ruling, while disabling B hands over to A.
    if (loaded || wasRuling) UpdateSceneLightmapData();
}

// With an empty stack and no stored settings for the active scene, everything stays as it is.
void LightingStack::UpdateSceneLightmapData() {
    if (!prefabLightmapDataStack.empty()) {
        prefabLightmapDataStack.back()->Init();
        OnPrefabLightmapDataActivated(prefabLightmapDataStack.back());
    } else if (const auto own = sceneRenderSettings.find(Scenes::Active()); own != sceneRenderSettings.end()) {
        own->second.ApplySettings();
    }
}
