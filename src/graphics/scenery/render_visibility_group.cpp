/*
 * Counts, and on request corrects, the layer, probe anchor and probe usage of everything below an
 * object. Audit only reads; Apply takes its count from Audit first and then writes. Both have to
 * heed the same switches, or the count would not match the changes.
 */
#include "graphics/scenery/render_visibility_group.h"

DESCRIBE(RenderVisibilityGroup) {
    FIELD(role);
    FIELD(targetLayer);
    FIELD(applyLayerToChildren);
    FIELD(reflectionProbeAnchor).MayBeEmpty();
    FIELD(applyAnchorToChildren);
    FIELD(probeUsage);
    FIELD(applyProbeUsageToChildren);
}

namespace {
// Goes depth first and begins with the root itself, whether or not an object has a renderer.
void ForEachObjectFrom(const Transform& root, const std::function<void(SceneObject&)>& use) {
    use(*root.object);
    for (const Transform* child : root.Children()) ForEachObjectFrom(*child, use);
}
}  // namespace

RenderVisibilityGroup::Findings RenderVisibilityGroup::Audit() const {
    Findings found;
    if (applyLayerToChildren)
        ForEachObjectFrom(*transform, [&](SceneObject& one) { found.layerMismatches += one.layer != targetLayer; });
    for (const auto& renderer : GetAllInChildren<Renderer>(true)) {
        ++found.rendererCount;
        found.anchorMismatches += applyAnchorToChildren && renderer->probeAnchor != reflectionProbeAnchor;
        // A renderer with both a wrong anchor and a wrong usage counts twice.
        found.anchorMismatches += applyProbeUsageToChildren && renderer->reflectionProbeUsage != probeUsage;
    }
    return found;
}

int RenderVisibilityGroup::Apply() {
    // Has to come before the writing, after which nothing would differ. Three wrong layers and two
    // wrong anchors give 5; a second call right after gives 0.
    const Findings before = Audit();
    if (applyLayerToChildren) ForEachObjectFrom(*transform, [&](SceneObject& one) { one.layer = targetLayer; });
    for (const auto& renderer : GetAllInChildren<Renderer>(true)) {
        // An empty anchor is written as well and clears the one a renderer had.
        if (applyAnchorToChildren) renderer->probeAnchor = reflectionProbeAnchor;
        if (applyProbeUsageToChildren) renderer->reflectionProbeUsage = probeUsage;
    }
    return before.layerMismatches + before.anchorMismatches;
}
