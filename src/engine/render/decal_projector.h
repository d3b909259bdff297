// Throws its material along its forward axis onto whatever stands in a box: the object's scale is the size of that box.
// The material's shader is "Projected". Without a material it shows nothing.
#pragma once

#include "engine/render/renderer.h"

class DecalProjector : public Renderer {
public:
    DecalProjector() { shadowCasting = ShadowCasting::Off; }

    Ref<Material> GetMaterial() const { return SharedMaterials().empty() ? nullptr : SharedMaterial(); }
    void SetMaterial(const Ref<Material>& material);

    Bounds LocalBounds() const override { return {{}, Vector3::One() / 2}; }
    Mesh* DrawnMesh() const override;
};
