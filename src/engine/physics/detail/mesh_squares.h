#pragma once

#include "engine/physics/detail/ground_square.h"

struct ColliderShape;

// The triangles of meshes, square by square as seen from above, in the order in which the mesh itself would tell of them.
class MeshSquares {
public:
    struct Triangle {
        btVector3 corners[3];
        int part, index;
        float lowX, highX, lowZ, highZ;
    };
    // Those that a ray from here to there may meet, in the mesh's own space. None when it must ask the mesh.
    std::optional<std::span<const Triangle>> Along(const ColliderShape& mesh, const btVector3& from, const btVector3& to);

private:
    static constexpr int kMost = 16;
    struct Known {
        GroundSquare square;
        uint64_t form = 0;  // of the collider
        int count = 0;      // more than the most: they are not all here
        std::array<Triangle, kMost> triangles;
    };
    static void Fill(Known& known, const ColliderShape& mesh);

    std::vector<Known> squares{512};
};
