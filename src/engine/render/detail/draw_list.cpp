#include "engine/render/detail/draw_list.h"

#include "engine/render/camera.h"
#include "engine/render/detail/instances.h"
#include "engine/render/detail/merged_meshes.h"
#include "engine/render/drawing.h"
#include "engine/render/gl.h"
#include "engine/render/mesh.h"
#include "engine/render/reflection_probe.h"

namespace {

constexpr int kFirstSeeThrough = 2501;
constexpr int64_t kDrawsAtOnce = 60;  // without a graphics card

// Opaque things: by queue, material and mesh, so that little changes between two draws.
uint64_t KeyOf(const Material& material, const Mesh& mesh, uint32_t part) {
    return static_cast<uint64_t>(Clamp(material.Queue(), 0, 0x3fff)) << 50 | (material.SortNumber() & 0x3fffffull) << 28 |
           (mesh.SortNumber() & 0xfffffull) << 8 | (part & 0xff);
}
// See-through things: by queue and order, then from far to near.
uint64_t KeyOf(const Material& material, const Renderer& renderer, float distance) {
    const auto near = std::bit_cast<uint32_t>(std::max(0.f, distance));  // positive floats sort as whole numbers do
    return static_cast<uint64_t>(Clamp(material.Queue(), 0, 0x3fff)) << 50 |
           static_cast<uint64_t>(Clamp(renderer.sortingOrder + 512, 0, 1023)) << 40 | (~near & 0xffffffffull) << 8;
}

bool Mirrors(const Matrix& world) {
    const float* m = world.m;
    return Dot(Cross({m[0], m[1], m[2]}, {m[4], m[5], m[6]}), Vector3{m[8], m[9], m[10]}) < 0;
}

// Answers the levels that go with it in Lighting.glsl.
Vector4 BindCube(const ReflectionProbe::Source& source, unsigned ownUnit, float share) {
    if (!source.cube) return {0, 0, 0, share};
    const unsigned texture = source.cube->Handle();
    gl.ActiveTexture(GL_TEXTURE0 + ShaderProgram::kFirstOwnUnit + ownUnit);
    gl.BindTexture(GL_TEXTURE_CUBE_MAP, texture);
    const Vector4 decode = source.cube->DecodeValues();
    return {decode.x * source.intensity, decode.y, static_cast<float>(source.cube->MipCount() - 1), share};
}

void UseReflection(const ShaderProgram& program, const ReflectionProbe::Reflection& reflection) {
    static const PropertyId levels("_ReflectionLevels"), secondLevels("_SecondReflectionLevels");
    if (program.PlaceOf(levels) < 0) return;
    program.Set(levels, BindCube(reflection.first, 3, 1 - reflection.secondShare));
    // Last, for its unit is also the one on which textures are made.
    program.Set(secondLevels, BindCube(reflection.second, 4, reflection.secondShare));
}

}  // namespace

int64_t DrawCounts::draws = 0, DrawCounts::objects = 0, DrawCounts::triangles = 0, DrawCounts::depthCopies = 0;

void DrawList::Add(Renderer& renderer, Vector3 eye, Vector3 forward, float fade) {
    Mesh* mesh = renderer.DrawnMesh();
    if (!mesh) return;
    const List<Ref<Material>>& materials = renderer.SharedMaterials();
    const size_t parts = std::min(mesh->Parts().size(), materials.size());
    const bool mirrored = Mirrors(renderer.transform->World());
    for (size_t part = 0; part < parts; ++part) {
        const Material* material = materials[part].Get();
        if (!material || !material->GetShader()) continue;
        if (material->GetShader()->readsDepth && !hasDepthTexture) continue;
        readsDepth |= material->GetShader()->readsDepth;
        const auto number = static_cast<uint32_t>(part);
        const uint64_t key = material->Queue() < kFirstSeeThrough || material->GetShader()->merges
                                 ? KeyOf(*material, *mesh, number)
                                 : KeyOf(*material, renderer, Dot(renderer.GetBounds().center - eye, forward));
        items.push_back({key, &renderer, mesh, material, number, fade, renderer.receivesShadows, mirrored});
    }
}

void DrawList::Sort() {
    std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
}

void DrawList::Draw(std::string_view pass, int fromQueue, int toQueue, const Material* inPlaceOfAll, uint32_t layers) const {
    auto queueOf = [](const Item& item) { return static_cast<int>(item.key >> 50); };
    auto first = std::lower_bound(items.begin(), items.end(), fromQueue,
                                  [&](const Item& item, int queue) { return queueOf(item) < queue; });
    auto end = std::upper_bound(first, items.end(), toQueue, [&](int queue, const Item& item) { return queue < queueOf(item); });
    if (first == end) return;

    static Instances instances;
    instances.Clear();
    for (auto item = first; item != end; ++item)
        instances.Add(item->renderer->transform->World(), item->renderer->userValue, item->fade, item->shaded,
                      item->renderer->renderingLayers);
    instances.Bind();

    const Material* used = nullptr;
    const ShaderProgram* program = nullptr;
    const PropertyValues* usedValues = nullptr;
    static const PropertyId firstInstance("_FirstInstance");
    const auto reflectionOf = [this](const Item& item) {
        return usesReflectionProbes ? ReflectionProbe::For(*item.renderer) : ReflectionProbe::Reflection();
    };
    for (auto item = first; item != end;) {
        if (!(layers >> (item->renderer->object->layer & 31) & 1)) {
            ++item;
            continue;
        }
        const bool ownValues = item->renderer->HasValues();
        const bool merges = item->material->GetShader()->merges && !inPlaceOfAll;
        const ReflectionProbe::Reflection reflection = reflectionOf(*item);
        auto next = item + 1;
        while (!ownValues && next != end && next->material == item->material && (merges || next->mesh == item->mesh) &&
               next->part == item->part && next->mirrored == item->mirrored && !next->renderer->HasValues() &&
               layers >> (next->renderer->object->layer & 31) & 1 && reflectionOf(*next) == reflection)
            ++next;
        const Material& material = inPlaceOfAll ? *inPlaceOfAll : *item->material;
        const int index = material.GetShader()->PassIndex(pass);
        if (index >= 0 && material.IsPassOn(pass)) {
            const Shader::Pass& chosen = material.GetShader()->Passes()[static_cast<size_t>(index)];
            const PropertyValues* values = ownValues ? &item->renderer->ValuesFor(static_cast<int>(item->part)) : nullptr;
            if (used != &material || values || usedValues) {
                program = &material.Use(chosen, values);
                chosen.state.Use();
                used = &material, usedValues = values;
            }
            if (pass == "Main") UseReflection(*program, reflection);
            [[clang::no_destroy]] static MergedMeshes merged;
            if (merges) merged.Begin();
            for (auto one = item; merges && one != next; ++one) merged.Add(*one->mesh, one->part);
            Mesh& mesh = merges ? merged.Finish() : *item->mesh;
            const GpuMesh& gpu = mesh.Gpu();
            const Mesh::Part& part = mesh.Parts()[merges ? 0 : item->part];
            const int count = static_cast<int>(next - item), copies = merges ? 1 : count;
            program->Set(firstInstance, static_cast<int>(item - first));
            if (chosen.stencil != StencilRule::Off) SetStencil(chosen.stencil, 1);
            if (item->mirrored) Drawing::SetCullingInverted(!Drawing::IsCullingInverted());
            gpu.Draw(part.first, part.count, copies, part.topology);
            if (item->mirrored) Drawing::SetCullingInverted(!Drawing::IsCullingInverted());
            if (chosen.stencil != StencilRule::Off) SetStencil(StencilRule::Off);
            DrawCounts::draws += 1, DrawCounts::objects += count, DrawCounts::triangles += int64_t{copies} * part.count / 3;
            // The other cores fill these triangles while this one goes on to where the next have their corners.
            if (DrawsInSoftware() && DrawCounts::draws % kDrawsAtOnce == 0) gl.Flush();
        }
        item = next;
    }
}
