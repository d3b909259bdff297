#include "bench/scenes/flyover_looks.h"

#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/text/words.h"

namespace {

constexpr const char* kCutoff = "_Cutoff";

template <class T>
std::string ListedNumbers(const List<T>& values) {
    std::string text;
    for (const T value : values) text += (text.empty() ? "" : ",") + ToText(value, {}, Culture::Device());
    return text;
}

std::vector<Texture*> TexturesOf(const Material& material) {
    std::vector<Texture*> textures;
    for (const PropertyValues::Value& value : material.Values().All())
        if (value.texture) textures.push_back(value.texture.Get());
    return textures;
}

template <class Use>
void ForEachMaterial(const List<Ref<Renderer>>& renderers, Use use) {
    for (const Ref<Renderer>& renderer : renderers)
        for (const Ref<Material>& material : renderer->SharedMaterials())
            if (material) use(material);
}

std::string DownscaleName(int downscale) { return downscale <= 2 ? "Half" : "Quarter"; }

}  // namespace

std::string Listed(const List<float>& values) { return ListedNumbers(values); }
std::string Listed(const List<int>& values) { return ListedNumbers(values); }

// --- textures ---

void FlyoverTextures::CollectAnisoTextures(const Transform* parent, const std::string& scopeRoot) {
    const Ref<Material>& sky = Environment::Current().sky;
    const std::vector<Texture*> excluded = sky ? TexturesOf(*sky) : std::vector<Texture*>();
    std::set<Texture*> seen(excluded.begin(), excluded.end());
    ForEachMaterial(parent ? parent->object->GetAllInChildren<Renderer>(true) : Scenes::FindAll<Renderer>(true),
                    [&](const Ref<Material>& material) {
                        for (Texture* texture : TexturesOf(*material))
                            if (seen.insert(texture).second) all.push_back({texture, texture->Anisotropy()});
                    });
    if (!scopeRoot.empty() && parent) CollectScope(*parent, scopeRoot);

    int above1 = 0, noMip = 0;
    OrderedMap<int, int> countOfLevel;
    for (const Found& found : all) {
        above1 += found.original > 1;
        noMip += found.texture->MipCount() < 2;
        ++countOfLevel[found.original];
    }
    std::string levels;
    for (const auto& [level, count] : countOfLevel) levels += Format(" aniso{0}={1}", level, count);
    LogProbe("FLYOVER aniso textures={0} anisoAbove1={1} noMip={2} globalMode={3} skyboxExcluded={4}{5}{6}", all.size(), above1,
             noMip, TextureDetail::Mode(), excluded.size(), levels,
             above1 == 0 ? "  <<< NOTHING TO LOWER, THE ANISO STATES MEASURE NOTHING" : "");
}

void FlyoverTextures::CollectScope(const Transform& parent, const std::string& root) {
    const Transform* scope = parent.Find(root);
    if (!scope) return LogError("FLYOVER anisoScopeRoot '" + root + "' not found under " + parent.object->name);
    std::set<Texture*> inside;
    ForEachMaterial(scope->object->GetAllInChildren<Renderer>(true), [&](const Ref<Material>& material) {
        for (Texture* texture : TexturesOf(*material)) inside.insert(texture);
    });
    int count = 0;
    for (Found& found : all) count += found.inScope = inside.contains(found.texture.Get());
    LogProbe("FLYOVER anisoScope root='{0}' inScope={1} outOfScope={2}{3}", root, count, all.size() - static_cast<size_t>(count),
             count == 0 ? "  <<< SCOPE IS EMPTY, THE SCOPED STATES MEASURE NOTHING" : "");
}

std::string FlyoverTextures::ApplyAniso(int level, bool asCap, int scope) {
    int written = 0, below = 0;
    for (const Found& found : all) {
        const bool isMeant = scope == 0 || (scope == 1 && found.inScope) || (scope == 2 && !found.inScope);
        const int wanted = level < 0 || !isMeant ? found.original : asCap ? std::min(found.original, level) : level;
        if (wanted != found.texture->Anisotropy()) {
            found.texture->SetAnisotropy(wanted);
            ++written;
        }
        below += wanted < found.original;
    }
    const char* scopeName = scope == 0 ? "all" : scope == 1 ? "in" : "out";
    return Format("{0}={1} scope={2} mode={3} written={4}/{5} belowImported={6}", asCap ? "cap" : "level",
                  level < 0 ? "asImported" : ToText(level), scopeName, TextureDetail::Mode(), written, all.size(), below);
}

FlyoverTextures::~FlyoverTextures() { ApplyAniso(-1, false, 0); }

// --- bloom ---

void FlyoverBloom::ResolveBloom() {
    for (const Ref<PostVolume>& volume : Scenes::FindAll<PostVolume>(true)) {
        if (!volume->sharedProfile || !volume->sharedProfile->bloom.intensity) continue;
        profile = volume->sharedProfile;
        original = profile->bloom;
        return;
    }
    LogError("FLYOVER bloomStates: no Volume profile with an intensity override found  <<< THIS RUN MEASURES NOTHING");
}

// There are two filters: the plain one stands for all but the bell.
void FlyoverBloom::ApplyBloomToken(const std::string& token) {
    struct Kind {
        std::string_view token;
        BloomFilter filter;
        int downscale;
    };
    static constexpr Kind kKinds[] = {{"dualHalf", BloomFilter::Box, 2},
                                      {"gaussHalf", BloomFilter::Bell, 2},
                                      {"kawaseHalf", BloomFilter::Box, 2},
                                      {"dualQuarter", BloomFilter::Box, 4},
                                      {"gaussQuarter", BloomFilter::Bell, 4}};
    if (!profile) return;
    profile->bloom = original;
    const Kind* kind = std::ranges::find(kKinds, token, &Kind::token);
    if (token == "off") {
        profile->bloom.intensity = 0;
    } else if (kind != std::end(kKinds)) {
        profile->bloom.filter = kind->filter;
        profile->bloom.downscale = kind->downscale;
    } else if (token != "ship") {
        LogError("FLYOVER bloomStates: unknown token '" + token + "'");
    }
}

std::string FlyoverBloom::ToText() const {
    if (!profile) return {};
    const PostSettings usual;
    const PostOverrides::Bloom& bloom = profile->bloom;
    return Format("{0}/{1}/i{2:0}", bloom.filter.value_or(usual.bloomFilter),
                  DownscaleName(bloom.downscale.value_or(usual.bloomDownscale)), *bloom.intensity);
}

std::string FlyoverBloom::ResolvedText(const Camera& camera) {
    const PostSettings drawn = PostEffects::Drawn(camera.volumeMask);
    return Format("{0}/{1}/i{2:0}", drawn.bloomFilter, DownscaleName(drawn.bloomDownscale), drawn.bloom);
}

FlyoverBloom::~FlyoverBloom() {
    if (profile) profile->bloom = original;
}

// --- fog ---

void FlyoverFog::ApplyFogToken(const std::string& token) {
    if (!scene) scene = Environment::Holding();
    if (!scene) return;
    if (!original) original = scene->fog;
    if (token == "linear") scene->fog = FogKind::Linear;
    else if (token == "exp") scene->fog = FogKind::Exponential;
    else if (token == "exp2") scene->fog = FogKind::ExponentialSquared;
    else if (token == "ship") scene->fog = *original;
    else LogError("FLYOVER fogModeStates: unknown token '" + token + "'");
}

FlyoverFog::~FlyoverFog() {
    if (scene && original) scene->fog = *original;
}

// --- see-through edges ---

void FlyoverCutoff::ResolveCutoffMaterials(const List<std::string>& names) {
    if (names.empty()) return LogError("FLYOVER cutoffStates set but cutoffMaterials is empty - nothing would be measured");
    isAsked = true;
    std::set<Material*> seen;
    ForEachMaterial(Scenes::FindAll<Renderer>(), [&](const Ref<Material>& material) {
        if (names.Contains(material->name) && seen.insert(material.Get()).second)
            all.push_back({material, material->Has(kCutoff) ? material->GetFloat(kCutoff) : -1});
    });
    for (const std::string& name : names)
        if (std::ranges::none_of(all, [&](const Found& found) { return found.material->name == name; }))
            LogError("FLYOVER cutoffMaterials: '" + name + "' NOT FOUND on any scene renderer");
}

std::string FlyoverCutoff::CutoffMaterialSummary() const {
    std::vector<std::string> texts;
    for (const Found& found : all)
        texts.push_back(Format(Culture::Device(), "{0}({1:F2})", found.material->name, found.original));
    return texts.empty() ? "<NONE FOUND>" : Join(texts, "+");
}

void FlyoverCutoff::Apply(float cutoff) const {
    for (const Found& found : all) found.material->SetFloat(kCutoff, cutoff);
}
float FlyoverCutoff::ReadBack() const { return all.empty() ? -1 : all[0].material->GetFloat(kCutoff); }

FlyoverCutoff::~FlyoverCutoff() {
    for (const Found& found : all)
        if (found.original >= 0) found.material->SetFloat(kCutoff, found.original);
}
