#include "bench/knobs/low_knobs.h"
#include "bench/triangles.h"
#include "engine/render/camera.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"

namespace {

constexpr float kSandbagCull = 0.02f;  // of the screen's height

struct SignPart {
    Ref<Renderer> renderer;
    Ref<SceneObject> sign;
    int64_t triangles = 0;
};
struct InView {
    int signs = 0;
    int64_t triangles = 0;
    int64_t groups = 0;  // that are on, in view or not
};
struct Samples {
    int count = 0;
    double signs = 0, triangles = 0;
};
struct Sandbags {
    std::vector<SignPart> parts;
    std::vector<Ref<LodGroup>> groups;
    int frame = 0;  // in which the mode was set
    std::array<Samples, 3> byMode;
};
[[clang::no_destroy]] Sandbags sandbags;

void DestroySandbagGroups() {
    for (const Ref<LodGroup>& group : std::exchange(sandbags.groups, {}))
        if (group) Destroy(group);
}

void FindSandbags() {
    DestroySandbagGroups();
    sandbags.parts.clear();
    for (const Ref<Transform>& sign : Scenes::FindAll<Transform>()) {
        if (!sign->object->name.starts_with("ElectronicArrowSign")) continue;
        for (const Ref<MeshFilter>& filter : sign->GetAllInChildren<MeshFilter>()) {
            const Ref<Renderer> renderer = filter->Get<Renderer>();
            if (filter->object == sign->object || !filter->SharedMesh() || !renderer) continue;
            sandbags.parts.push_back({renderer, sign->object, TrianglesOf({renderer})});
        }
    }
}

void BuildSandbagGroups() {
    std::vector<std::pair<Ref<SceneObject>, List<Ref<Renderer>>>> signs;
    for (const SignPart& part : sandbags.parts) {
        if (signs.empty() || signs.back().first != part.sign) signs.push_back({part.sign, {}});
        signs.back().second.push_back(part.renderer);
    }
    for (const auto& [sign, renderers] : signs) {
        const auto isGrouped = [](const Ref<Renderer>& renderer) { return bool(renderer->GetInParents<LodGroup>(true)); };
        if (std::ranges::any_of(renderers, isGrouped)) continue;
        const Ref<LodGroup> group = sign->Add<LodGroup>();
        group->SetLevels({{kSandbagCull, renderers}});
        group->FitSize();
        sandbags.groups.push_back(group);
    }
}

InView CountSandbags() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return {};
    const std::array<Plane, 6> frustum = camera->Frustum();
    InView seen;
    for (const SignPart& part : sandbags.parts) {
        if (!part.renderer || !part.renderer->WasSeen() || !Touches(frustum, part.renderer->GetBounds())) continue;
        ++seen.signs;
        seen.triangles += part.triangles;
    }
    seen.groups = std::ranges::count_if(sandbags.groups, [](const Ref<LodGroup>& group) { return group && group->IsEnabled(); });
    return seen;
}

}  // namespace

void LowKnobs::SetSandbags(int mode, bool keepGroups) {
    if (sandbags.parts.empty() || !sandbags.parts[0].renderer) FindSandbags();
    if (mode < 2 && !keepGroups) DestroySandbagGroups();
    if (mode == 2 && sandbags.groups.empty()) BuildSandbagGroups();
    for (const Ref<LodGroup>& group : sandbags.groups)
        if (group && group->IsEnabled() != (mode == 2)) group->SetEnabled(mode == 2);
    for (const SignPart& part : sandbags.parts)
        if (part.renderer) part.renderer->forcedOff = mode < 1;
    SandbagMode = Clamp(mode, 0, 2);
    sandbags.frame = Time::Frame();
}

void LowKnobs::ReleaseSandbags() {
    if (SandbagMode >= 0) SetSandbags(1, false);
}

void LowKnobs::SampleSandbags() {
    if (SandbagMode < 0) return;
    const InView seen = CountSandbags();
    Samples& samples = sandbags.byMode[SandbagMode];
    ++samples.count;
    samples.signs += seen.signs;
    samples.triangles += static_cast<double>(seen.triangles);
}

std::string LowKnobs::SandbagArmText() {
    const InView seen = CountSandbags();
    return Format("sbag={0} sbagGroups={1} sbagVisible={2} sbagTris={3}", SandbagMode, seen.groups, seen.signs, seen.triangles);
}

std::string LowKnobs::SandbagLine() {
    const InView seen = CountSandbags();
    std::string text = Format("SANDBAG mode={0} renderers={1} groups={2} visible={3} trisVisible={4} age={5}", SandbagMode,
                              sandbags.parts.size(), seen.groups, seen.signs, seen.triangles, Time::Frame() - sandbags.frame);
    const char* before = " blk=";
    for (int mode = 0; mode < 3; ++mode) {
        const Samples samples = std::exchange(sandbags.byMode[mode], {});
        if (samples.count == 0) continue;
        text += std::exchange(before, ",");
        text += Format("s{0}:{1}/{2:0.0}/{3:0}", mode, samples.count, samples.signs / samples.count,
                       samples.triangles / samples.count);
    }
    return text;
}
