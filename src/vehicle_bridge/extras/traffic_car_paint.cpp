/*
 * Draws one material by weight and puts it into the body's renderers. ApplyRandomMaterial draws
 * once for all renderers, so they match, and remembers the result in applied; TryGetImpactPaint
 * reads its colour from there and has none before that.
 */
#include "vehicle_bridge/extras/traffic_car_paint.h"

#include "engine/math/random.h"
#include "engine/render/renderer.h"

DESCRIBE(TrafficCarPaint::Entry) {
    FIELD(material);
    FIELD(weight);
}

DESCRIBE(TrafficCarPaint) {
    FIELD(bodyRenderers);
    FIELD(materialPool);
}

Ref<Material> TrafficCarPaint::PickMaterial() const {
    if (materialPool.empty()) return {};
    // Both loops use this same test, so the total matches what is later subtracted.
    const auto counts = [](const Entry& entry) { return entry.material && entry.weight > 0; };
    float total = 0;
    for (const Entry& entry : materialPool) total += counts(entry) ? entry.weight : 0;
    // Without a usable weight the entries are drawn evenly, even those without a material, so the
    // result may be null.
    if (total <= 0) return materialPool[Random::Range(0, materialPool.Count())].material;

    // With weights 1 and 3, a random value of 0.2 starts at 0.8 and picks the first; 0.5 starts at
    // 2 and picks the second.
    float left = Random::Value() * total;
    Ref<Material> picked;
    for (const Entry& entry : materialPool) {
        if (!counts(entry)) continue;
        // Set before the test, so that a draw at the very top still yields the last usable entry.
        picked = entry.material;
        left -= entry.weight;
        if (left < 0) break;
    }
    return picked;
}

void TrafficCarPaint::ApplyRandomMaterial() {
    const Ref<Material> paint = bodyRenderers.empty() ? nullptr : PickMaterial();
    if (!paint) return;
    applied = paint;
    const auto isPaint = [&](const Ref<Material>& material) { return material && material->GetShader() == paint->GetShader(); };
    for (const Ref<Renderer>& renderer : bodyRenderers) {
        if (!renderer) continue;
        List<Ref<Material>> materials = renderer->SharedMaterials();
        std::replace_if(materials.begin(), materials.end(), isPaint, paint);
        if (materials != renderer->SharedMaterials()) renderer->SetSharedMaterials(materials);
    }
}

std::optional<Color> TrafficCarPaint::TryGetImpactPaint() const {
    static const PropertyId BodyColorId("_BodyColor");
    if (!applied || !applied->Has(BodyColorId)) return std::nullopt;
    return applied->GetColor(BodyColorId).WithAlpha(1);
}
