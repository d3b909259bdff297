#pragma once

#include "engine/physics/detail/ground_square.h"

struct ColliderShape;

// The triangles of meshes, square by square as seen from above, in the order in which the mesh itself would tell of them.
class MeshSquares {
public:
    struct Triangle {
        // Seen from above: on its inner side x and z times these make at least so much.
        struct Side {
            float x, z, least;
        };
        btVector3 corners[3];
        int part, index;
        std::array<Side, 3> sides;

        Triangle() = default;
        Triangle(const btVector3* at, int part, int index);
        bool MayMeet(const btVector3& from, const btVector3& to) const {
            return std::ranges::all_of(sides, [&](const Side& side) {
                return std::max(side.x * from.x() + side.z * from.z(), side.x * to.x() + side.z * to.z()) >= side.least;
            });
        }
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
