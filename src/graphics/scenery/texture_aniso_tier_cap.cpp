/*
 * Sets the anisotropy of loaded textures in one of two ways: a cap over all of them, or one level
 * for those that the scene's renderers use. Both note the choice in shared state, where setting
 * one clears the other, and end in WriteLevels, which works out each target from the level first
 * seen on the texture, so repeated calls do not add up. Scene loads repeat the last choice, and
 * content that arrives late gets it for its own renderers. The end sets mip limits for two texture
 * groups.
 */
#include "graphics/scenery/texture_aniso_tier_cap.h"

#include "engine/app/loop.h"
#include "engine/objects/life.h"
#include "engine/render/light.h"
#include "engine/render/loaded_textures.h"
#include "engine/render/renderer.h"
#include "engine/time/clock.h"
#include "foundation/scenes/additive_scene_loader_controller.h"

using Aniso = TextureAnisoTierCap;

namespace {

// By identity, so that nothing here keeps a texture in memory.
using TextureIds = std::set<uint64_t>;

struct AnisoCounts {
    int changed = 0, lowered = 0, raised = 0;
};

struct AnisoState {
    std::unordered_map<uint64_t, int> imported;  // the level that each had when it was first met
    std::optional<TextureIds> cachedSceneTextures;
    int appliedCap = -1, appliedLevel = -1;
    AnisoCounts last;
};
[[clang::no_destroy]] AnisoState aniso;

struct TextureWalk {
    int slots = 0;
    std::set<const Material*> materials;
    TextureIds textures;

    void Add(const Ref<Material>& material) {
        // A material met before is skipped, though the caller has already counted its slot: slots
        // include repeats and empty ones, materials do not.
        if (!material || !materials.insert(material.Get()).second) return;
        for (const auto& [property, texture] : material->Textures())
            if (texture) textures.insert(texture->Id());
    }
    void Add(const List<Ref<Renderer>>& renderers) {
        for (const auto& renderer : renderers)
            for (const auto& material : renderer->SharedMaterials()) {
                ++slots;
                Add(material);
            }
    }
};

TextureIds CollectSceneRendererTextures(std::string_view reason) {
    const double began = Time::Real();
    const List<Ref<Renderer>> renderers = Scenes::FindAll<Renderer>(true);
    TextureWalk sky, scene;
    sky.Add(Environment::Current().sky);
    scene.Add(renderers);
    // What the sky's material uses is left out here, even if a renderer shares it. A cap works
    // without this set and does reach it.
    for (const uint64_t id : sky.textures) scene.textures.erase(id);
    if (Aniso::WalkSink)
        Aniso::WalkSink(reason, static_cast<float>((Time::Real() - began) * 1000), static_cast<int>(renderers.size()),
                        scene.slots, static_cast<int>(scene.materials.size()), static_cast<int>(scene.textures.size()));
    return scene.textures;
}

// Gives those textures, or all, what is applied.
AnisoCounts WriteLevels(const TextureIds* only) {
    AnisoCounts counts;
    for (Texture* texture : LoadedTextures()) {
        if (only && !only->contains(texture->Id())) continue;
        // try_emplace keeps the first entry, so a level written here earlier is not mistaken for
        // the texture's own. With 8 of its own, a cap of 4 gives 4, and a later cap of 16 gives 8
        // again.
        const int imported = aniso.imported.try_emplace(texture->Id(), texture->Anisotropy()).first->second;
        const int capped = aniso.appliedCap >= 1 ? std::min(imported, aniso.appliedCap) : imported;
        const int target = aniso.appliedLevel >= 1 ? aniso.appliedLevel : capped;
        // Counted before the early continue: a texture already at its target still counts as
        // lowered or raised, but not as changed.
        counts.lowered += target < imported;
        counts.raised += target > imported;
        if (texture->Anisotropy() == target) continue;
        texture->SetAnisotropy(target);
        ++counts.changed;
    }
    return counts;
}

int ApplyLevelToSceneTextures(int level, std::string_view reason) {
    // A walk made here is not kept; RebuildSceneTextureCacheAndApply is what fills the cache.
    const TextureIds textures = aniso.cachedSceneTextures ? *aniso.cachedSceneTextures : CollectSceneRendererTextures(reason);
    aniso.appliedCap = -1;
    aniso.appliedLevel = level;
    aniso.last = WriteLevels(&textures);
    return aniso.last.changed;
}

void ReapplyAfterLoad(const Ref<Scene>&, SceneMode) {
    // Must come first, or the level would go to the set collected before this load.
    Aniso::InvalidateSceneTextureCache();
    if (aniso.appliedCap > 0) Aniso::Apply(aniso.appliedCap);
    else if (aniso.appliedLevel > 0) ApplyLevelToSceneTextures(aniso.appliedLevel, Aniso::WalkSceneLoaded);
}

void ApplyToLateContent(SceneNames, Ref<SceneObject> root) {
    if (!root || (aniso.appliedCap <= 0 && aniso.appliedLevel <= 0)) return;
    TextureWalk late;
    late.Add(root->GetAllInChildren<Renderer>(true));
    WriteLevels(&late.textures);
    // Joins the cached set, so that the next level applied from it reaches these textures too.
    // Without a cache, the next walk has to find them.
    if (aniso.cachedSceneTextures) aniso.cachedSceneTextures->merge(late.textures);
}

void FollowScenes() {
    Scenes::OnLoaded += &ReapplyAfterLoad;
    AdditiveSceneLoaderController::OnLatePrefabSceneLoaded += &ApplyToLateContent;
}
const AtStart followScenes(StartMoment::BeforeFirstScene, FollowScenes);

}  // namespace

int Aniso::ApplyLevelFromSceneRenderers(int level) { return ApplyLevelToSceneTextures(level, WalkApply); }

int Aniso::RebuildSceneTextureCacheAndApply(int level, std::string_view reason) {
    aniso.cachedSceneTextures = CollectSceneRendererTextures(reason);
    return ApplyLevelToSceneTextures(level, reason);
}

void Aniso::InvalidateSceneTextureCache() { aniso.cachedSceneTextures.reset(); }

int Aniso::Apply(int cap) {
    aniso.appliedCap = cap;
    aniso.appliedLevel = -1;
    aniso.last = WriteLevels(nullptr);
    return aniso.last.lowered;
}

void Aniso::Restore() {
    // Clears cap and level alike, so every loaded texture goes back to its remembered level. The
    // counts of this pass are wiped below.
    Apply(-1);
    InvalidateSceneTextureCache();
    aniso.last = {};
}

int Aniso::AppliedCap() { return aniso.appliedCap; }
int Aniso::AppliedLevel() { return aniso.appliedLevel; }
int Aniso::TrackedCount() { return static_cast<int>(aniso.imported.size()); }
int Aniso::LastChangedCount() { return aniso.last.changed; }
int Aniso::LastLoweredCount() { return aniso.last.lowered; }
int Aniso::LastRaisedCount() { return aniso.last.raised; }

const AtStart groupTextures(StartMoment::BeforeFirstScene, [] {
    TextureDetail::PutInGroup("/cars/", TextureMipGroups::HeroCar);
    for (const char* verge : {"/surfaces/Grass", "/surfaces/Gravel"}) TextureDetail::PutInGroup(verge, TextureMipGroups::EnvHero);
});

void TextureMipGroups::Apply(int globalLimit, bool envHeroFullResolution) {
    TextureDetail::SetMipLimit(HeroCar, HeroCarLimit(globalLimit), true);
    TextureDetail::SetMipLimit(EnvHero, EnvHeroBias(envHeroFullResolution), false);
}
