#include "engine/render/detail/draw_list.h"

#include "engine/render/camera.h"
#include "engine/render/detail/instances.h"
#include "engine/render/detail/merged_meshes.h"
#include "engine/render/drawing.h"
#include "engine/render/gl.h"
#include "engine/render/mesh.h"
#include "engine/render/reflection_probe.h"

namespace {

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

// Things that go out in one draw.
struct Batch {
    std::span<const DrawList::Item> items;
    size_t firstInstance;
    bool merges;  // their meshes become one
    ReflectionProbe::Reflection reflection;
};

bool GoTogether(const DrawList::Item& a, const DrawList::Item& b, bool merges) {
    return a.material == b.material && (merges || a.mesh == b.mesh) && a.part == b.part && a.mirrored == b.mirrored &&
           !a.renderer->HasValues() && !b.renderer->HasValues();
}

// Draws one pass, and remembers between batches what the graphics card is set to.
class BatchPainter {
public:
    explicit BatchPainter(std::string_view pass) : pass(pass) {}

    void Draw(const Batch& batch, const Material& material) {
        const int index = material.GetShader()->PassIndex(pass);
        if (index < 0 || !material.IsPassOn(pass)) return;
        const Shader::Pass& chosen = material.GetShader()->Passes()[static_cast<size_t>(index)];
        const DrawList::Item& first = batch.items[0];
        Use(material, chosen, first.renderer->HasValues() ? &first.renderer->ValuesFor(static_cast<int>(first.part)) : nullptr);
        if (pass == "Main") UseReflection(*program, batch.reflection);

        Mesh& mesh = batch.merges ? Merged(batch.items) : *first.mesh;
        const GpuMesh& gpu = mesh.Gpu();
        const Mesh::Part& part = mesh.Parts()[batch.merges ? 0 : first.part];
        const int count = static_cast<int>(batch.items.size()), copies = batch.merges ? 1 : count;
        static const PropertyId firstInstance("_FirstInstance");
        program->Set(firstInstance, static_cast<int>(batch.firstInstance));
        if (chosen.stencil != StencilRule::Off) SetStencil(chosen.stencil, 1);
        if (first.mirrored) Drawing::SetCullingInverted(!Drawing::IsCullingInverted());
        gpu.Draw(part.first, part.count, copies, part.topology);
        if (first.mirrored) Drawing::SetCullingInverted(!Drawing::IsCullingInverted());
        if (chosen.stencil != StencilRule::Off) SetStencil(StencilRule::Off);
        DrawCounts::draws += 1, DrawCounts::objects += count, DrawCounts::triangles += int64_t{copies} * part.count / 3;
        // The other cores fill these triangles while this one goes on to where the next have their corners.
        if (DrawsInSoftware() && DrawCounts::draws % kDrawsAtOnce == 0) gl.Flush();
    }

private:
    void Use(const Material& material, const Shader::Pass& chosen, const PropertyValues* values) {
        if (used == &material && !values && !usedValues) return;
        program = &material.Use(chosen, values);
        chosen.state.Use();
        used = &material, usedValues = values;
    }

    static Mesh& Merged(std::span<const DrawList::Item> items) {
        [[clang::no_destroy]] static MergedMeshes merged;
        merged.Begin();
        for (const DrawList::Item& item : items) merged.Add(*item.mesh, item.part);
        return merged.Finish();
    }

    std::string_view pass;
    const Material* used = nullptr;
    const PropertyValues* usedValues = nullptr;
    const ShaderProgram* program = nullptr;
};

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
        const uint64_t key = material->Queue() <= kLastOpaque || material->GetShader()->merges
                                 ? KeyOf(*material, *mesh, number)
                                 : KeyOf(*material, renderer, Dot(renderer.GetBounds().center - eye, forward));
        items.push_back({key, &renderer, mesh, material, number, fade, renderer.receivesShadows, mirrored});
    }
}

void DrawList::Sort() {
    std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
}

void DrawList::Draw(std::string_view pass, int fromQueue, int toQueue, const Material* inPlaceOfAll, uint32_t layers) const {
    const auto queueOf = [](const Item& item) { return static_cast<int>(item.key >> 50); };
    const std::span<const Item> chosen{std::ranges::lower_bound(items, fromQueue, {}, queueOf),
                                       std::ranges::upper_bound(items, toQueue, {}, queueOf)};
    if (chosen.empty()) return;

    static Instances instances;
    instances.Clear();
    for (const Item& item : chosen)
        instances.Add(item.renderer->transform->World(), item.renderer->userValue, item.fade, item.shaded,
                      item.renderer->renderingLayers);
    instances.Bind();

    const auto isOnLayers = [layers](const Item& item) { return layers >> (item.renderer->object->layer & 31) & 1; };
    const auto reflectionOf = [this](const Item& item) {
        return usesReflectionProbes ? ReflectionProbe::For(*item.renderer) : ReflectionProbe::Reflection();
    };
    BatchPainter painter(pass);
    for (size_t at = 0, next; at < chosen.size(); at = next) {
        next = at + 1;
        const Item& first = chosen[at];
        if (!isOnLayers(first)) continue;
        const bool merges = first.material->GetShader()->merges && !inPlaceOfAll;
        const ReflectionProbe::Reflection reflection = reflectionOf(first);
        while (next < chosen.size() && GoTogether(first, chosen[next], merges) && isOnLayers(chosen[next]) &&
               reflectionOf(chosen[next]) == reflection)
            ++next;
        painter.Draw({chosen.subspan(at, next - at), at, merges, reflection}, inPlaceOfAll ? *inPlaceOfAll : *first.material);
    }
}
