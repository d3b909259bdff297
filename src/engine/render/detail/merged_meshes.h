#pragma once

#include "engine/render/mesh.h"

// Several small meshes as one, for shaders that say @merges. A vertex tells in its tangent which of them it came from.
// What was made lately is kept: the cameras of a frame see different ones, and each sees mostly the same in the next frame.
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
    struct Whole {
        std::vector<Piece> pieces;
        Ref<Mesh> mesh = New<Mesh>();
    };
    static void Merge(const std::vector<Piece>& pieces, Mesh& into);

    std::vector<Piece> pieces;
    std::vector<Whole> kept;  // the last one used comes first
};
