/*
 * For picks what a renderer mirrors: up to two sources and the share of the second. It searches
 * the active probes for the smallest that holds part of the renderer, then, if that one does not
 * hold all of it, for the next smallest or the sky to fill the rest.
 */
#include "engine/render/reflection_probe.h"

#include "engine/render/light.h"
#include "engine/render/renderer.h"

DESCRIBE(ReflectionProbe) {
    FIELD(texture).MayBeEmpty();
    FIELD(intensity);
    FIELD(size);
}

namespace {

auto& ActiveProbes() {
    static auto& active = *new std::vector<ReflectionProbe*>;
    return active;
}

// A probe that holds everywhere counts as infinitely large, so any with a finite box goes before
// it.
float VolumeOf(const ReflectionProbe& probe) {
    return probe.size == Vector3() ? INFINITY : probe.size.x * probe.size.y * probe.size.z;
}

// The share of the renderer's bounds that lies in the probe's box; all or nothing where only one place counts.
float ShareHeld(const ReflectionProbe& probe, const Renderer& renderer) {
    if (probe.size == Vector3()) return 1;
    const Bounds box = {probe.transform->Position(), probe.size / 2};
    if (renderer.probeAnchor) return box.Contains(renderer.probeAnchor->Position());
    const Bounds& own = renderer.GetBounds();
    if (renderer.reflectionProbeUsage == ReflectionProbeUsage::Simple) return box.Contains(own.center);
    float share = 1;
    for (int axis = 0; axis < 3; ++axis) {
        // The lower limit keeps a flat thing, such as a plane without height, from dividing by
        // zero.
        const float half = std::max(own.extents[axis], 1e-3f), apart = std::abs(own.center[axis] - box.center[axis]);
        // Overlap along one axis over the renderer's own length; the three multiply to a share of
        // volume. With half 1, box extent 5 and centres 5.5 apart: (1 + 5 - 5.5) / 2 = 0.25.
        share *= Clamp(half + box.extents[axis] - apart, 0.f, 2 * std::min(half, box.extents[axis])) / (2 * half);
    }
    return share;
}

struct HeldBy {
    const ReflectionProbe* probe = nullptr;
    float share = 0;

    ReflectionProbe::Source Source() const { return {probe->texture.Get(), probe->intensity}; }
};

HeldBy SmallestProbeAround(const Renderer& renderer, const ReflectionProbe* besides = nullptr) {
    HeldBy best;
    for (const ReflectionProbe* probe : ActiveProbes()) {
        // Of equal volumes the one enabled first stays. Size is compared before the share is
        // worked out, which spares the costlier test.
        if (probe == besides || !probe->texture || (best.probe && VolumeOf(*probe) >= VolumeOf(*best.probe))) continue;
        if (const float share = ShareHeld(*probe, renderer); share > 0) best = {probe, share};
    }
    return best;
}

}  // namespace

const std::vector<ReflectionProbe*>& ReflectionProbe::All() { return ActiveProbes(); }
void ReflectionProbe::OnEnable() { ActiveProbes().push_back(this); }
void ReflectionProbe::OnDisable() { std::erase(ActiveProbes(), this); }

ReflectionProbe::Reflection ReflectionProbe::For(const Renderer& renderer) {
    const Source sky = {Environment::Current().reflection.Get(), 1};
    const HeldBy first = renderer.reflectionProbeUsage == ReflectionProbeUsage::Off ? HeldBy() : SmallestProbeAround(renderer);
    if (!first.probe) return {sky};
    // Simple and anchored renderers get a share of 1 or no probe at all, so they never blend.
    if (first.share >= 1) return {first.Source()};
    if (const HeldBy second = SmallestProbeAround(renderer, first.probe); second.probe) {
        // Boxes may overlap, so the second gets at most what the first leaves. Shares 0.6 and 0.8
        // give rest 0.4 and a second share of 0.4; 0.25 and 0.25 give 0.5.
        const float rest = std::min(second.share, 1 - first.share);
        return {first.Source(), second.Source(), rest / (first.share + rest)};
    }
    // Without a second probe the first counts in full here, however little it holds; only the
    // skybox mode fills the gap with sky.
    if (renderer.reflectionProbeUsage == ReflectionProbeUsage::BlendProbes) return {first.Source()};
    return {first.Source(), sky, 1 - first.share};
}

void ReflectionProbe::FinishCubes() {
    for (const ReflectionProbe* probe : ActiveProbes())
        if (probe->texture) probe->texture->Finish();
    if (const Ref<CubeTexture>& own = Environment::Current().reflection) own->Finish();
}
