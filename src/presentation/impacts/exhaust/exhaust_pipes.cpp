#include "presentation/impacts/exhaust/exhaust_pipes.h"

#include "engine/render/mesh.h"
#include "engine/render/mesh_filter.h"
#include "engine/text/words.h"
#include "presentation/impacts/impact_fx_settings.h"

namespace {

void AddPipe(List<Vector4>& pipes, Vector3 at, float diameter) {
    if (pipes.Count() < ExhaustPipes::MaxPipes)
        pipes.push_back({at.x, at.y, at.z, std::max(diameter, ExhaustPipes::MinDiameter)});
}

List<Vector4> AuthoredPipes(const ExhaustAnchorSet& set, const Matrix& meshToCar) {
    List<Vector4> pipes;
    for (Vector4 pipe : set.pipes) AddPipe(pipes, meshToCar.Point({pipe.x, pipe.y, pipe.z}), pipe.w);
    if (set.pipes.empty())
        for (const ExhaustZone& zone : set.zones)
            ExhaustPipes::AddZone(pipes, meshToCar.Point(zone.center), zone.width, zone.height, set.pipesPerZone);
    return pipes;
}

}  // namespace

List<Vector4> ExhaustPipes::Resolve(const Transform& root, const ImpactFxSettings_SO& settings) {
    for (const Ref<MeshFilter>& filter : root.GetAllInChildren<MeshFilter>(true)) {
        if (!filter->SharedMesh() || !IsExhaust(filter->object->name)) continue;
        const Mesh& mesh = *filter->SharedMesh();
        const Matrix meshToCar = root.World().Inverse() * filter->transform->World();
        const ExhaustAnchorSet* set = settings.TryGetExhaustAnchors(mesh.name, mesh.VertexCount());
        return set ? AuthoredPipes(*set, meshToCar) : FromBounds(meshToCar, mesh.GetBounds());
    }
    return {};
}

bool ExhaustPipes::IsExhaust(std::string_view objectName) {
    return objectName.ends_with("LOD0") && ContainsIgnoringCase(objectName, "exhaust");
}

void ExhaustPipes::AddZone(List<Vector4>& pipes, Vector3 center, float width, float height, int perZone) {
    height = std::max(height, MinDiameter);
    const int count = Clamp(perZone < 1 ? RoundToInt(width / height) : perZone, 1, MaxPerZone);
    const float spacing = width / static_cast<float>(count);
    for (int i = 0; i < count; ++i)
        AddPipe(pipes, center + Vector3::Right() * ((static_cast<float>(i) + 0.5f) * spacing - width / 2),
                std::min(height, spacing));
}

List<Vector4> ExhaustPipes::FromBounds(const Matrix& meshToCar, const Bounds& bounds) {
    constexpr float kLargestPipe = 0.12f, kWidestZone = 0.3f, kOneOnEachSideFrom = 0.6f;
    const Bounds box = Moved(bounds, meshToCar);
    const float height = Clamp(box.Size().y, MinDiameter, kLargestPipe);
    const Vector3 end{box.center.x, box.center.y, box.Low().z};
    List<Vector4> pipes;
    if (box.Size().x > kOneOnEachSideFrom)
        for (float side : {-1.f, 1.f}) AddPipe(pipes, end + Vector3::Right() * (side * (box.extents.x - height / 2)), height);
    else
        AddZone(pipes, end, std::min(box.Size().x, kWidestZone), height, 0);
    return pipes;
}
