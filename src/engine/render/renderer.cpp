/*
 * Renderers enter a list of active ones and the grid when enabled, and the grid is told again when
 * they move or their mesh is swapped. Materials and meshes stay shared until somebody asks for an
 * own copy, and flags remember which are copies. World bounds are worked out when asked for and
 * kept until the transform or the local bounds change.
 */
#include "engine/render/renderer.h"

#include "engine/render/detail/renderer_grid.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh_filter.h"
#include "engine/time/clock.h"

DESCRIBE_ENUM(ShadowCasting, Off, On, ShadowOnly);
DESCRIBE_ENUM(ReflectionProbeUsage, Off, BlendProbes, BlendProbesAndSkybox, Simple);
DESCRIBE(MeshFilter) { Property("mesh", &MeshFilter::SharedMesh, &MeshFilter::SetSharedMesh); }
DESCRIBE(Renderer) {
    Property("materials", &Renderer::SharedMaterials, &Renderer::SetSharedMaterials);
    Property("color", &Renderer::OwnColor, &Renderer::SetOwnColor);
    FIELD(shadowCasting);
    FIELD(receivesShadows);
    FIELD(reflectionProbeUsage);
    FIELD(probeAnchor).MayBeEmpty();
    FIELD(drawDistance);
    FIELD(forcedOff);
    FIELD(renderingLayers);
    FIELD(userValue);
    FIELD(sortingOrder);
}
DESCRIBE(MeshRenderer) {}

namespace {

auto& ActiveRenderers() {
    static auto& active = *new std::vector<Renderer*>;
    return active;
}

Ref<Material> OwnCopy(const Material& shared) {
    Ref<Material> copy = shared.Copy();
    copy->name += " (Instance)";
    return copy;
}

}  // namespace

void MeshFilter::SetSharedMesh(const Ref<Mesh>& next) {
    own = false;
    const bool isFirst = !mesh;
    // The exchange stands first because it must store the mesh even when the rest is skipped. A
    // first mesh, or the same one again, does not reach the grid.
    if (std::exchange(mesh, next) == next || isFirst) return;
    for (const Ref<MeshRenderer>& renderer : GetAll<MeshRenderer>()) RendererGrid::Stir(*renderer);
}

const Ref<Mesh>& MeshFilter::OwnMesh() {
    if (mesh && !own) {
        SetSharedMesh(mesh->Copy());
        // Set only after SetSharedMesh, which clears it.
        own = true;
        mesh->name += " Instance";
    }
    return mesh;
}

Renderer::~Renderer() { OnDisable(); }

const std::vector<Renderer*>& Renderer::All() { return ActiveRenderers(); }

void Renderer::OnEnable() {
    // The index doubles as the mark of being listed, so enabling twice adds nothing.
    if (place != SIZE_MAX) return;
    place = ActiveRenderers().size();
    ActiveRenderers().push_back(this);
    RendererGrid::Add(*this);
}

void Renderer::OnDisable() {
    if (place == SIZE_MAX) return;
    // The last renderer moves into the gap, so removal needs no search but changes the order: A,
    // B, C without A is C, B. The own index is cleared last, since for the last renderer the line
    // below writes it once more.
    ActiveRenderers()[place] = ActiveRenderers().back();
    ActiveRenderers()[place]->place = place;
    ActiveRenderers().pop_back();
    place = SIZE_MAX;
    RendererGrid::Remove(*this);
}

void Renderer::OnMoved() { RendererGrid::Stir(*this); }

float Renderer::LodFade() const {
    // The group chooses first, so that the fade read afterwards is up to date.
    if (LodGroup* chooser = group.Get()) chooser->Choose();
    return lodFade;
}

void Renderer::SetSharedMaterials(const List<Ref<Material>>& next) {
    // A material of its own that comes back, perhaps in another place, stays its own.
    std::vector<bool> nextOwn;
    // This needs the old list, so it runs before the assignment. With A its own and B shared,
    // going from A, B to B, A turns the flags from true, false to false, true.
    for (const Ref<Material>& material : next) {
        const int before = materials.IndexOf(material);
        nextOwn.push_back(before >= 0 && own[static_cast<size_t>(before)]);
    }
    materials = next;
    own = std::move(nextOwn);
}

Ref<Material> Renderer::SharedMaterial(int part) const {
    return part >= 0 && part < materials.Count() ? materials[static_cast<size_t>(part)] : nullptr;
}

const List<Ref<Material>>& Renderer::OwnMaterials() {
    for (int part = 0; part < materials.Count(); ++part) OwnMaterial(part);
    return materials;
}

Ref<Material> Renderer::OwnMaterial(int part) {
    if (part < 0 || part >= materials.Count()) return {};
    const auto at = static_cast<size_t>(part);
    // An empty slot stays empty, and a copy already made is returned again.
    if (materials[at] && !own[at]) {
        materials[at] = OwnCopy(*materials[at]);
        own[at] = true;
    }
    return materials[at];
}

const PropertyValues& Renderer::Values(int part) const {
    static const auto& none = *new PropertyValues;
    // Slot 0 holds the values for all parts (part -1), slot 1 those of part 0. A part without a
    // slot reads as empty.
    const auto at = static_cast<size_t>(part + 1);
    return at < values.size() ? values[at] : none;
}

void Renderer::SetValues(PropertyValues next, int part) {
    // The part must be -1 or more. Empty slots at the end are dropped afterwards, so HasValues
    // turns false once nothing is set.
    const auto at = static_cast<size_t>(part + 1);
    if (at >= values.size()) values.resize(at + 1);
    values[at] = std::move(next);
    while (!values.empty() && values.back().Empty()) values.pop_back();
}

void Renderer::SetValue(PropertyId id, float value) {
    if (values.empty()) values.resize(1);
    values.front().SetFloat(id, value);
}

static const PropertyId kBaseColor("_BaseColor");

std::optional<Color> Renderer::OwnColor() const {
    const PropertyValues::Value* value = Values(0).Find(kBaseColor);
    if (!value) return std::nullopt;
    return Color{value->number.x, value->number.y, value->number.z, value->number.w};
}

void Renderer::SetOwnColor(std::optional<Color> color) {
    // It works on a copy of the first part's values, so others set there survive the new colour.
    PropertyValues next = Values(0);
    if (color) next.SetColor(kBaseColor, *color);
    else next.Remove(kBaseColor);
    SetValues(std::move(next), 0);
}

const Bounds& Renderer::GetBounds() const {
    const Bounds local = LocalBounds();
    // Comparing the local bounds too catches a mesh that is swapped or reshaped while the
    // transform rests.
    if (boundsFrom != transform->Changes() || local != boundsOf) {
        bounds = Moved(local, transform->World());
        boundsFrom = transform->Changes();
        boundsOf = local;
    }
    return bounds;
}

// The current frame may not be drawn yet, so in frame 10 both 9 and 10 count. The first test
// matters in frame 0, where the initial -1 would otherwise pass.
bool Renderer::WasSeen() const { return seenInFrame >= 0 && seenInFrame >= Time::Frame() - 1; }

Mesh* MeshRenderer::DrawnMesh() const {
    // Looked up until a filter is found, then kept.
    if (!filter) filter = Get<MeshFilter>();
    return filter ? filter->SharedMesh().Get() : nullptr;
}
Bounds MeshRenderer::LocalBounds() const {
    const Mesh* mesh = DrawnMesh();
    return mesh ? mesh->GetBounds() : Bounds();
}
