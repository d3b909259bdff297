#include "engine/render/decal_projector.h"

#include "engine/render/mesh.h"

DESCRIBE(DecalProjector) {}

void DecalProjector::SetMaterial(const Ref<Material>& material) {
    SetSharedMaterials(material ? List<Ref<Material>>{material} : List<Ref<Material>>());
}

Mesh* DecalProjector::DrawnMesh() const {
    static const auto& box = *new Ref<Mesh>(Assets::Load<Mesh>("BoxMesh"));
    return GetMaterial() ? box.Get() : nullptr;
}
