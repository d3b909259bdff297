#include "presentation/player_reflections/material_twins.h"

#include "engine/render/renderer.h"
#include "presentation/player_reflections/reflection_profile.h"

void MaterialTwins::Swap(const List<Ref<Renderer>>& renderers, const CarRealtimeReflectionProfile_SO& profile, bool toTwin) {
    if (!profile.reflectiveLitShader) return;
    for (const Ref<Renderer>& renderer : renderers) {
        if (!renderer) continue;
        List<Ref<Material>> materials = renderer->SharedMaterials();
        for (Ref<Material>& material : materials)
            if (material) material = toTwin ? GetTwin(material, profile) : PlainOf(material, profile);
        if (materials != renderer->SharedMaterials()) renderer->SetSharedMaterials(materials);
    }
}

void MaterialTwins::Pair(const Ref<Material>& plain, const Ref<Material>& twin) {
    twinBySource[plain] = twin;
    sourceByTwin[twin] = plain;
}

// The material itself where it is neither glass nor chrome.
Ref<Material> MaterialTwins::GetTwin(const Ref<Material>& source, const CarRealtimeReflectionProfile_SO& profile) {
    if (!profile.IsGlassOrChromeCandidate(source)) return source;
    if (const auto known = twinBySource.find(source); known != twinBySource.end()) return known->second;
    const Ref<Material> twin = source->Copy();
    twin->name = source->name + " (RT Reflection)";
    twin->SetShader(profile.reflectiveLitShader);
    if (!source->IsKeywordOn("_SURFACE_TYPE_TRANSPARENT"))
        twin->SetColor("_BaseColor", source->GetColor("_BaseColor").WithAlpha(1));
    Pair(source, twin);
    return twin;
}

// A renderer may have made a twin its own meanwhile, to paint it. What was changed on that copy is kept.
Ref<Material> MaterialTwins::PlainOf(const Ref<Material>& material, const CarRealtimeReflectionProfile_SO& profile) {
    if (const auto known = sourceByTwin.find(material); known != sourceByTwin.end()) return known->second;
    if (material->GetShader() != profile.reflectiveLitShader) return material;
    const auto origin =
        std::ranges::find_if(sourceByTwin, [&](const auto& pair) { return pair.first->name + " (Instance)" == material->name; });
    if (origin == sourceByTwin.end()) return material;

    const Material& source = *origin->second;
    const Ref<Material> plain = material->Copy();
    plain->name = source.name;
    plain->SetShader(source.GetShader());
    plain->SetKeywords(source.Keywords());
    plain->SetQueue(source.OwnQueue());
    plain->SetPassOn("Shadow", source.IsPassOn("Shadow"));
    Pair(plain, material);
    return plain;
}
