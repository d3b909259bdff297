/*
 * Changes what a sign shows by moving the texture coordinates of its mesh, while the shape stays
 * as it is. Awake settles the source mesh and calls Apply; ShowStill and ShowMoving take the cells
 * to show, copy the source and let Write fill in the coordinates. Signs of one kind share their
 * markers, the vertices found by them and the finished still meshes through SignKind. The markers
 * are looked up in the source, so its own coordinates must stay untouched.
 */
#include "roads/signs/sign_face.h"

#include "engine/render/mesh_builder.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "roads/signs/electronic_arrow_sign.h"
#include "roads/signs/electronic_road_sign.h"

DESCRIBE(SignFaceMesh) {
    FIELD(arrow);
    FIELD(size);
}

DESCRIBE(ElectronicSign) {
    FIELD(pauseWhenOffscreen);
    FIELD(sourceMeshRef).MayBeEmpty();
    FIELD(baked);
}

namespace {

// The vertex of each corner of each cell; -1 where the mesh has none.
List<int> FindCellVertices(const Mesh& mesh, const List<CellCorners>& markers) {
    // Rounding to thousandths lets coordinates meet that differ only slightly: 0.12502 and 0.125
    // both give 125.
    auto keyOf = [](float u, float v) { return std::pair{RoundToInt(u * 1000), RoundToInt(v * 1000)}; };
    std::map<std::pair<int, int>, int> vertexAt;
    for (int i = 0; i < mesh.VertexCount(); ++i) vertexAt.emplace(keyOf(mesh.Uvs()[i].x, mesh.Uvs()[i].y), i);
    List<int> vertices;
    // The lookup itself adds -1 for a corner that no vertex has. So the list holds four entries
    // for each marker, and Write can tell cell and corner from the index.
    for (const CellCorners& cell : markers)
        for (const Vector2 corner : cell) vertices.push_back(vertexAt.emplace(keyOf(corner.x, corner.y), -1).first->second);
    return vertices;
}

}  // namespace

void SignKind::ResetSharedCaches() {
    cellVertices.clear();
    stillMeshes.clear();
}

void SignFaceMesh::OnLoaded() {
    const List<CellCorners>& markers = (arrow ? ElectronicArrowSignScript::Shared() : ElectronicRoadSignScript::Shared()).markers;
    const int columns = arrow ? 1 : ElectronicRoadSignScript::kColumns, rows = markers.Count() / columns;
    const Vector2 cell{size.x / static_cast<float>(columns), size.y / static_cast<float>(rows)};
    MeshBuilder face;
    for (int i = 0; i < markers.Count(); ++i) {
        auto corner = [&](int which) {
            const auto x = static_cast<float>(i % columns + which % 2), y = static_cast<float>(i / columns + which / 2);
            return face.Add({{x * cell.x - size.x / 2, size.y / 2 - y * cell.y, 0}, -Vector3::Forward(), markers[i][which]});
        };
        // Each cell gets four vertices of its own, since neighbours must be able to show different
        // parts of the picture.
        const uint32_t topLeft = corner(0), topRight = corner(1), bottomLeft = corner(2), bottomRight = corner(3);
        face.AddQuad(bottomLeft, topLeft, topRight, bottomRight);
    }
    face.Fill(*this);
}

void ElectronicSign::Awake() {
    isAwake = true;
    if (!baked && Initialize()) Apply();
    else SetEnabled(false);
}

bool ElectronicSign::Initialize() {
    const Ref<MeshFilter> filter = Get<MeshFilter>();
    const Ref<Mesh> mesh = sourceMeshRef || !filter ? sourceMeshRef : filter->SharedMesh();
    if (!mesh || !filter) {
        LogError(Format("{0}: no mesh assigned.", Kind().logName));
        return false;
    }
    if (mesh->Uvs().empty() || mesh->Uvs().size() != mesh->Positions().size()) return false;
    source = mesh;
    return true;
}

void ElectronicSign::Changed() {
    if (isAwake) baked = false;  // before that it is only being loaded or copied
    if (source) Apply();
}

// While the renderer is unseen the timer stands still. Once run out it stays so until the caller
// sets it again.
bool ElectronicSign::HasRunOut(float& timer) const {
    const Ref<Renderer> renderer = pauseWhenOffscreen ? Get<Renderer>() : nullptr;
    if (renderer && !renderer->WasSeen()) return false;
    timer -= Time::Delta();
    return timer <= 0;
}

// The content must settle the cells: a later sign with the same source and content gets the
// finished mesh, and its cells are not looked at.
void ElectronicSign::ShowStill(const std::string& content, const List<CellCorners>& cells) {
    Ref<Mesh>& shared = Kind().stillMeshes[{source.Id(), content}];
    if (!shared) {
        shared = source->Copy();
        shared->name += " (Sign Static)";
        Write(*shared, cells);
    }
    // Otherwise a later ShowMoving would write into the old copy without giving it back to the
    // filter.
    own = nullptr;
    Get<MeshFilter>()->SetSharedMesh(shared);
    SetEnabled(false);
}

void ElectronicSign::ShowMoving(const List<CellCorners>& cells) {
    if (!own) {
        own = source->Copy();
        own->name += " (Sign)";
        Get<MeshFilter>()->SetSharedMesh(own);
    }
    Write(*own, cells);
    SetEnabled(true);
}

void ElectronicSign::Write(Mesh& mesh, const List<CellCorners>& cells) const {
    List<int>& vertices = Kind().cellVertices[source.Id()];
    if (vertices.empty()) vertices = FindCellVertices(*source, Kind().markers);
    std::vector<Vector4> uvs = source->Uvs();
    // Entry 9 is corner 1 of cell 2; there must be at least as many cells as markers.
    for (int i = 0; i < vertices.Count(); ++i)
        if (vertices[i] >= 0) uvs.at(vertices[i]) = {cells[i / 4][i % 4].x, cells[i / 4][i % 4].y, 0, 0};
    mesh.SetUvs(0, std::move(uvs));
}
