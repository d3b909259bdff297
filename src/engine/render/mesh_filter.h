#pragma once

#include "engine/objects/scene_object.h"
#include "engine/render/mesh.h"

// The shape that the MeshRenderer beside it draws.
class MeshFilter : public Component {
public:
    const Ref<Mesh>& SharedMesh() const { return mesh; }
    void SetSharedMesh(const Ref<Mesh>& next);
    // A copy of this object's own, made when it is first asked for.
    const Ref<Mesh>& OwnMesh();

private:
    Ref<Mesh> mesh;
    bool own = false;
};
