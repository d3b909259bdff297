#include "vehicle/effects/skidmarks.h"

#include "engine/physics/physics_material.h"
#include "engine/render/mesh_filter.h"
#include "engine/routines/jobs.h"
#include "vehicle/core/ground_materials.h"
#include "vehicle/core/scene_manager.h"

DESCRIBE(Torvex_Skidmarks) {
    FIELD(maxMarks);
    FIELD(groundOffset);
    FIELD(minDistance);
}
DESCRIBE(Torvex_SkidmarksManager) { Order(-50); }

namespace {

using MarkSection = Torvex_Skidmarks::MarkSection;

bool IsNothing(Vector3 vector) { return vector.LengthSquared() < 1e-10f; }

// A quad between each section and the one before it. Plain data, so that another core can make it.
struct SkidStrips {
    std::vector<Vector3> vertices, normals;
    std::vector<Vector4> tangents, uvs;
    std::vector<Color> colors;
    std::vector<uint32_t> triangles;

    SkidStrips(const std::vector<MarkSection>& ring, int numMarks) {
        constexpr float kLongestQuad = 10;  // m; a longer one belongs to a car that was put elsewhere
        const int size = static_cast<int>(ring.size());
        for (const MarkSection& section : std::span(ring).first(static_cast<size_t>(std::min(numMarks, size)))) {
            if (section.lastIndex < 0 || section.lastIndex <= numMarks - size) continue;
            const MarkSection& last = ring[static_cast<size_t>(section.lastIndex % size)];
            if (IsNothing(last.pos) || IsNothing(last.normal) || Distance(section.pos, last.pos) >= kLongestQuad) continue;
            for (uint32_t corner : {0u, 2u, 1u, 2u, 3u, 1u}) triangles.push_back(static_cast<uint32_t>(vertices.size()) + corner);
            AddEdge(last, 0);
            AddEdge(section, 1);
        }
    }

    void AddEdge(const MarkSection& section, float along) {
        for (float across : {0.f, 1.f}) {
            vertices.push_back(across == 0 ? section.posl : section.posr);
            normals.push_back(section.normal);
            tangents.push_back(section.tangent);
            colors.push_back(Color::Black().WithAlpha(section.intensity));
            uvs.push_back({across, along});
        }
    }

    void MoveInto(Mesh& mesh) {
        mesh.SetPositions(std::move(vertices));
        mesh.SetNormals(std::move(normals));
        mesh.SetTangents(std::move(tangents));
        mesh.SetColors(std::move(colors));
        mesh.SetUvs(0, std::move(uvs));
        mesh.SetPart(0, std::move(triangles));
    }
};

}  // namespace

void Torvex_Skidmarks::Awake() {
    transform->SetPosition({});
    skidmarks.resize(static_cast<size_t>(std::max(maxMarks, 2)));
    mesh = New<Mesh>();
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
    Section(numMarks) = section;
    updated = true;
    return numMarks++;
}

void Torvex_Skidmarks::Clean() {
    numMarks = 0;
    updated = true;
}

void Torvex_Skidmarks::LateUpdate() {
    if (asyncDrawing || !std::exchange(updated, false)) return;
    if (Torvex_SceneManager::multithreadingSupported) BuildInBackground();
    else SkidStrips(skidmarks, numMarks).MoveInto(*mesh);
}

Task<void> Torvex_Skidmarks::BuildInBackground() {
    const Ref<Torvex_Skidmarks> self = this;
    asyncDrawing = true;
    auto build = [ring = skidmarks, count = numMarks] { return SkidStrips(ring, count); };
    SkidStrips strips = co_await InBackground(std::move(build));
    if (!self) co_return;
    strips.MoveInto(*mesh);
    asyncDrawing = false;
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
