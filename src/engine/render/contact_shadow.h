// The darkness under a car, also where no light throws a shadow. Its object's scale is the size of the box in which things
// darken, with the ground in its middle. It is no MeshRenderer, so it does not count as a part of the car's shape.
#pragma once

#include "engine/render/renderer.h"

class ContactShadow : public Renderer {
public:
    ContactShadow() { shadowCasting = ShadowCasting::Off; }
    Bounds LocalBounds() const override { return {{}, Vector3::One() / 2}; }
    Mesh* DrawnMesh() const override;
};
