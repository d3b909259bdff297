// Throws its material along its forward axis onto whatever stands in a box: the object's scale is the size of that box.
// The material's shader is "Projected". Without a material it shows nothing.
#pragma once

#include "engine/render/renderer.h"

class DecalProjector : public Renderer {
public:
    DecalProjector();

    Ref<Material> GetMaterial() const { return SharedMaterials().empty() ? nullptr : SharedMaterial(); }
    void SetMaterial(const Ref<Material>& material);
    Vector3 Pivot() const { return pivot; }  // the middle of the box in the object's own space: z 0.5 lets it begin at the object
    void SetPivot(Vector3 next);

    Bounds LocalBounds() const override { return {pivot, Vector3::One() / 2}; }
    Mesh* DrawnMesh() const override;

private:
    Vector3 pivot;
};
