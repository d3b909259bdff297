#pragma once

#include "engine/render/mesh.h"

// What lies of another mesh in some boxes, or outside them: a bumper, and the body without it.
class MeshCutout : public Mesh {
public:
    struct Box {
        Vector3 low, high;
    };
    Ref<Mesh> whole;
    List<Box> within;  // none: anywhere
    List<Box> without;
    int liningPart = -1;  // the part that also gets every triangle from behind, so that one cannot see through; -1: none

    void OnLoaded() override;

private:
    void Build();
    bool Holds(Vector3 point) const;
};
