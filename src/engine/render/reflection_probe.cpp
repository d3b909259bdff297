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

float VolumeOf(const ReflectionProbe& probe) {
    return probe.size == Vector3() ? INFINITY : probe.size.x * probe.size.y * probe.size.z;
}

bool Holds(const ReflectionProbe& probe, const Renderer& renderer) {
    if (probe.size == Vector3()) return true;
    const Vector3 place = renderer.probeAnchor ? renderer.probeAnchor->Position() : renderer.GetBounds().center;
    return Bounds{probe.transform->Position(), probe.size / 2}.Contains(place);
}

}  // namespace

const std::vector<ReflectionProbe*>& ReflectionProbe::All() { return ActiveProbes(); }
void ReflectionProbe::OnEnable() { ActiveProbes().push_back(this); }
void ReflectionProbe::OnDisable() { std::erase(ActiveProbes(), this); }

ReflectionProbe::Reflection ReflectionProbe::For(const Renderer& renderer) {
    const ReflectionProbe* best = nullptr;
    for (const ReflectionProbe* probe : ActiveProbes()) {
        if (!renderer.usesReflectionProbes || !probe->texture || !Holds(*probe, renderer)) continue;
        if (!best || VolumeOf(*probe) < VolumeOf(*best)) best = probe;
    }
    if (best) return {best->texture.Get(), best->intensity};
    return {Environment::Current().reflection.Get(), 1};
}

void ReflectionProbe::FinishCubes() {
    for (const ReflectionProbe* probe : ActiveProbes())
        if (probe->texture) probe->texture->Finish();
    if (const Ref<CubeTexture>& own = Environment::Current().reflection) own->Finish();
}
