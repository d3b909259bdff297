#pragma once

#include "bench/scenes/flyover_looks.h"
#include "bench/scenes/flyover_settings.h"

class Light;
class LodGroup;
class MeshRenderer;
enum class ClearMode;
enum class LightShadows;

// The states of a flight. What the settings list decides how many there are and what they are called; each puts in force every
// list that reaches so far.
class FlyoverStates {
public:
    FlyoverStates(const FlyoverSettings& settings, Ref<Camera> camera);
    ~FlyoverStates();  // surfaces, objects, textures and the sky are as before
    FlyoverStates(const FlyoverStates&) = delete;

    int SetUpStates();  // answers their number
    void ApplyState(int state);
    std::string StateLabel(int state) const;
    void LogResolvedBloom();  // in the frame after a state has changed it

    Ref<SceneObject> FindRoot(const std::string& name) const;
    const Light* MainLight() const { return mainLight.Get(); }  // the brightest that throws shadows

private:
    bool SetUpCategories();
    void AddCategory(const std::string& label, const std::string& children, int layer);
    int SetUpCullDistances();
    int SetUpForcedLods();
    int SetUpMaterials();
    int SetUpToggles();
    int SetUpUpscaling() const;
    int SetUpFarClip() const;
    int SetUpSampler();
    int SetUpPost();
    int SetUpQuality();

    void ApplyPicture(int state);
    void ApplyShadows(int state);
    void ApplyLooks(int state);
    void ApplyObjects(int state);
    std::string SamplerLabel(int state) const;
    std::string PostLabel(int state) const;
    bool IsFirst(std::string_view line, int state) { return told.emplace(line, state).second; }

    const FlyoverSettings& settings;
    const Ref<Camera> camera;
    Ref<Light> mainLight;
    LightShadows lightShadows{};  // of it, before

    std::vector<std::string> categoryLabels;
    std::vector<int> categoryLayers;
    uint32_t baseCullingMask = ~0u;
    int cullLayer = -1;
    std::optional<List<Ref<LodGroup>>> lodForceGroups;
    std::vector<std::pair<Ref<MeshRenderer>, List<Ref<Material>>>> swapRenderers;  // with what they had
    bool swapsMaterials = false;
    int offStateIndex = -1;
    std::optional<ClearMode> savedClear;

    FlyoverTextures textures;
    FlyoverBloom bloom;
    FlyoverFog fog;
    FlyoverCutoff cutoff;
    int bloomResolvedPending = -1;
    std::set<std::pair<std::string_view, int>> told;
};
