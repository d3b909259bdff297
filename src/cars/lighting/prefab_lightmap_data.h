// Templates that bring their own sky and fog into a scene. The one that was enabled last rules; when none is left, the
// scene has its own again.
#pragma once

#include "engine/events/event.h"
#include "engine/render/light.h"
#include "foundation/events/subscriptions.h"

class Scene;

struct MapRenderSettings {
    Ref<Material> skyBoxMaterial;
    bool useFog = false;
    Color fogColor;
    FogKind fogMode = FogKind::ExponentialSquared;
    float fogStart = 0, fogEnd = 300;  // m
    float fogDensity = 0;

    void ApplySettings() const;  // to the scene's Environment
};

class PrefabLightmapData : public Component {
public:
    MapRenderSettings mapRenderSettings;
    List<Ref<Component>> lensFlares;  // enabled only while it rules

    static MapRenderSettings GenerateRenderSettingsInfo();  // as they are now
    void Init() const { mapRenderSettings.ApplySettings(); }

    void Awake();
    void OnEnable();
    void OnDisable();

private:
    void OnActivated(Ref<PrefabLightmapData> ruling);
};

class PrefabLightmapDataManager : public Component {
public:
    [[clang::no_destroy]] static inline constinit Event<Ref<PrefabLightmapData>> OnPrefabLightmapDataActivated;
    static Ref<PrefabLightmapDataManager> Instance();  // or none

    void OnPrefabLightmapDataLoaded(const Ref<PrefabLightmapData>& data, bool loaded);
    void UpdateSceneLightmapData();

    void OnEnable();
    void OnDisable();

private:
    void OnActiveSceneChanged(const Ref<Scene>& before, const Ref<Scene>& now);
    void OnSceneUnloaded(const Ref<Scene>& scene) { sceneRenderSettings.erase(scene); }

    List<Ref<PrefabLightmapData>> prefabLightmapDataStack;
    std::map<Ref<Scene>, MapRenderSettings> sceneRenderSettings;
    Subscriptions subscriptions{this};
};
