#include "vehicle/effects/skidmarks.h"

#include "engine/physics/physics_material.h"
#include "engine/render/mesh_filter.h"
#include "vehicle/core/ground_materials.h"

DESCRIBE(Torvex_Skidmarks) {
    FIELD(maxMarks);
    FIELD(groundOffset);
    FIELD(minDistance);
}
DESCRIBE(Torvex_SkidmarksManager) { Order(-50); }

namespace {
bool IsNothing(Vector3 vector) { return vector.LengthSquared() < 1e-10f; }
}  // namespace

void Torvex_Skidmarks::Awake() {
    transform->SetPosition({});
    skidmarks.resize(static_cast<size_t>(std::max(maxMarks, 2)));
    mesh = New<Mesh>();
    MakeQuads();
    object->GetOrAdd<MeshFilter>()->SetSharedMesh(mesh);
}

int Torvex_Skidmarks::AddSkidMark(Vector3 pos, Vector3 normal, float intensity, float width, int lastIndex) {
    if (intensity < 0 || IsNothing(pos) || IsNothing(normal)) return -1;
    if (lastIndex >= numMarks) lastIndex = -1;  // its chain was cleaned away
    if (lastIndex > 0 && (pos - Section(lastIndex).pos).LengthSquared() < minDistance) return lastIndex;
    MarkSection section{pos + normal * groundOffset, normal, {}, {}, {}, std::min(intensity, 1.f), lastIndex};
    if (lastIndex >= 0) {
        MarkSection& last = Section(lastIndex);
        const Vector3 across = Cross(section.pos - last.pos, normal).Normalized();
        section.tangent = {across.x, across.y, across.z, 1};
        section.posl = section.pos + across * (width / 2);
        section.posr = section.pos - across * (width / 2);
        if (last.lastIndex < 0)
            std::tie(last.tangent, last.posl, last.posr) = std::tie(section.tangent, section.posl, section.posr);
    }
    const int size = std::ssize(skidmarks);
    Section(numMarks) = section;
    DrawQuad(numMarks);
    // What led on from the oldest section has lost its beginning with the next one.
    if (const int oldest = numMarks + 1 - size; oldest >= 0 && Section(oldest).nextIndex > oldest) HideQuad(Section(oldest).nextIndex);
    return numMarks++;
}

void Torvex_Skidmarks::Clean() {
    numMarks = 0;
    mesh->Clear();
    MakeQuads();
}

// All that there will ever be, so that no mark in the midst of a race has to wait for memory. None is drawn yet.
void Torvex_Skidmarks::MakeQuads() {
    const size_t vertices = skidmarks.size() * 4;
    std::vector<Vector4> uvs;
    uvs.reserve(vertices);
    for (size_t first = 0; first < vertices; first += 4)
        for (const Vector4 uv : {Vector4{0, 0}, Vector4{1, 0}, Vector4{0, 1}, Vector4{1, 1}}) uvs.push_back(uv);
    mesh->SetPositions(std::vector<Vector3>(vertices));
    mesh->SetNormals(std::vector<Vector3>(vertices, Vector3::Up()));
    mesh->SetTangents(std::vector<Vector4>(vertices));
    mesh->SetColors(std::vector<Color>(vertices, Color::Clear()));
    mesh->SetUvs(0, std::move(uvs));
}

// Draws twice as many when the others are used up.
void Torvex_Skidmarks::ShowQuads(int needed) {
    const int shown = mesh->Parts().empty() ? 0 : static_cast<int>(mesh->Parts()[0].indices.size() / 6);
    if (needed <= shown) return;
    const int next = std::min(std::max(2 * shown, 64), static_cast<int>(skidmarks.size()));
    std::vector<uint32_t> triangles;
    triangles.reserve(static_cast<size_t>(next) * 6);
    for (uint32_t quad = 0; quad < static_cast<uint32_t>(next); ++quad)
        for (const uint32_t corner : {0u, 2u, 1u, 2u, 3u, 1u}) triangles.push_back(quad * 4 + corner);
    mesh->SetPart(0, std::move(triangles));
}

// From the section before it.
void Torvex_Skidmarks::DrawQuad(int index) {
    constexpr float kLongest = 10;  // m; a longer one belongs to a car that was put elsewhere
    const int slot = index % std::ssize(skidmarks);
    ShowQuads(slot + 1);
    const MarkSection& section = Section(index);
    if (section.lastIndex < 0 || section.lastIndex <= index + 1 - std::ssize(skidmarks)) return HideQuad(index);
    MarkSection& last = Section(section.lastIndex);
    last.nextIndex = index;
    if (IsNothing(last.pos) || IsNothing(last.normal) || Distance(section.pos, last.pos) >= kLongest) return HideQuad(index);
    const auto corner = [](const MarkSection& of, Vector3 end) {
        return Mesh::Corner{end, of.normal, of.tangent, Color::Black().WithAlpha(of.intensity)};
    };
    mesh->ChangeVertices(static_cast<size_t>(slot) * 4, std::array{corner(last, last.posl), corner(last, last.posr),
                                                                   corner(section, section.posl), corner(section, section.posr)});
    if (slot == 0) return mesh->FitBounds();  // in each round, so that they do not grow with the race
    Bounds all = mesh->GetBounds();
    for (Vector3 end : {last.posl, last.posr, section.posl, section.posr}) all.Include(end);
    mesh->SetBounds(all);
}

void Torvex_Skidmarks::HideQuad(int index) {
    std::array<Mesh::Corner, 4> corners;
    corners.fill({Section(index).pos, Section(index).normal, {}, Color::Clear()});
    mesh->ChangeVertices(static_cast<size_t>(index % std::ssize(skidmarks)) * 4, corners);
    if (index == 0) mesh->SetBounds({Section(0).pos, {}});  // the first mark of all, which begins a chain
}

void Torvex_SkidmarksManager::Awake() {
    if (!Torvex_GroundMaterials::Instance()) return;
    for (const Ref<GroundMaterialFrictions>& ground : Torvex_GroundMaterials::Instance()->frictions) {
        skidmarks.push_back({});
        if (!ground || !ground->skidmark) continue;
        const Ref<SceneObject> marks = Clone(ground->skidmark, {}, {}, transform);
        if (ground->groundMaterial) marks->name += "_" + ground->groundMaterial->name;
        skidmarks.back() = marks->Get<Torvex_Skidmarks>();
    }
}

Torvex_Skidmarks* Torvex_SkidmarksManager::Of(int groundIndex) const {
    return groundIndex >= 0 && groundIndex < skidmarks.Count() ? skidmarks[groundIndex].Get() : nullptr;
}

int Torvex_SkidmarksManager::AddSkidMark(Vector3 position, Vector3 normal, float intensity, float width, int lastIndex,
                                         int groundIndex) {
    if (!Of(groundIndex) || !IsEnabled()) return -1;
    const int grounds = skidmarks.Count();
    const int last = lastIndex >= 0 && lastIndex % grounds == groundIndex ? lastIndex / grounds : -1;
    const int added = Of(groundIndex)->AddSkidMark(position, normal, intensity, width, last);
    return added < 0 ? -1 : added * grounds + groundIndex;
}

void Torvex_SkidmarksManager::CleanSkidmarks() {
    for (int ground = 0; ground < skidmarks.Count(); ++ground) CleanSkidmarks(ground);
}

void Torvex_SkidmarksManager::CleanSkidmarks(int groundIndex) {
    if (Of(groundIndex)) Of(groundIndex)->Clean();
}
