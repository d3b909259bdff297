#pragma once

#include "engine/render/mesh.h"

// Several small meshes as one, for shaders that say @merges. A vertex tells in its tangent which of them it came from.
// The result is made anew only when other meshes are asked for than the last time.
class MergedMeshes {
public:
    void Begin() { pieces.clear(); }
    void Add(const Mesh& mesh, uint32_t part) { pieces.push_back({&mesh, mesh.SortNumber(), part}); }
    Mesh& Finish();

private:
    struct Piece {
        const Mesh* mesh;
        uint32_t number, part;  // the number tells it from an earlier mesh at the same address
        bool operator==(const Piece&) const = default;
    };
    void Merge();

    std::vector<Piece> pieces, merged;
    const Ref<Mesh>& whole = *new Ref<Mesh>(New<Mesh>());
};
