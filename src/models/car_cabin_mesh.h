#pragma once

#include "engine/render/mesh.h"

class CarBodyMesh;

// Dashboard, doors and floor as the driver sees them. They begin where the body's windows end, so that no road shows between.
// Its first part is matte; the other two are white strips around the cabin, to be lacquered and to glow.
class CarCabinMesh : public Mesh {
public:
    Ref<CarBodyMesh> body;
    Vector3 eye;  // in the car's space

    void OnLoaded() override;

private:
    void Build();
};
