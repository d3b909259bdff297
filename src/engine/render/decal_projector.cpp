#include "engine/render/decal_projector.h"

#include "engine/render/detail/renderer_grid.h"
#include "engine/render/mesh.h"

DESCRIBE(DecalProjector) { Property("pivot", &DecalProjector::Pivot, &DecalProjector::SetPivot); }

DecalProjector::DecalProjector() {
    shadowCasting = ShadowCasting::Off;
    drawDistance = 1000;
}

void DecalProjector::SetPivot(Vector3 next) {
    if (std::exchange(pivot, next) == next) return;
    PropertyValues shown = Values();
    shown.SetVector("_Pivot", {pivot.x, pivot.y, pivot.z, 0});
    SetValues(std::move(shown));
    RendererGrid::Stir(*this);
}

void DecalProjector::SetMaterial(const Ref<Material>& material) {
    SetSharedMaterials(material ? List<Ref<Material>>{material} : List<Ref<Material>>());
}

Mesh* DecalProjector::DrawnMesh() const {
    static const auto& box = *new Ref<Mesh>(Assets::Load<Mesh>("BoxMesh"));
    return GetMaterial() ? box.Get() : nullptr;
}
