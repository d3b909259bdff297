/*
 * Remembers the triangles of a mesh over small squares of ground, so that short steep rays need
 * not search the mesh each time. Along picks a slot by square and form, lets Fill replace its
 * content when either differs, and returns a view of the slot. That view holds only until a later
 * call fills the same slot.
 */
#include "engine/physics/detail/mesh_squares.h"

#include "engine/physics/detail/world.h"

MeshSquares::Triangle::Triangle(const btVector3* at, int part, int index)
    : corners{at[0], at[1], at[2]}, part(part), index(index) {
    constexpr float kSlack = 0.01f, kSlackPerWidth = 0.0003f;  // m; the library takes a little more than the triangle too
    for (size_t i = 0; i < 3; ++i) {
        const btVector3 from = at[i], along = at[(i + 1) % 3] - from, across = at[(i + 2) % 3] - from;
        const float length = std::hypot(along.x(), along.z());
        if (length == 0) {
            sides[i] = {0, 0, 0};
            continue;
        }
        // Square to the edge and turned towards the third corner. An edge from (0, 0) to (4, 0)
        // with the third corner at z = 3 gives x = 0, z = 1 and least = -0.0109.
        float x = -along.z() / length, z = along.x() / length, width = x * across.x() + z * across.z();
        if (width < 0) x = -x, z = -z, width = -width;
        sides[i] = {x, z, x * from.x() + z * from.z() - kSlack - kSlackPerWidth * width};
    }
}

void MeshSquares::Fill(Known& known, const ColliderShape& mesh) {
    struct Each : btTriangleCallback {
        explicit Each(Known& known) : known(known) {}
        void processTriangle(btVector3* at, int part, int index) override {
            // Counting goes on past the room, which marks the square as too crowded.
            if (known.count++ >= kMost) return;
            known.triangles[static_cast<size_t>(known.count - 1)] = Triangle(at, part, index);
        }
        Known& known;
    } each(known);
    known.count = 0;
    static_cast<const btConcaveShape&>(*mesh.shape).processAllTriangles(&each, known.square.Low(), known.square.High());
}

std::optional<std::span<const MeshSquares::Triangle>> MeshSquares::Along(const ColliderShape& mesh, const btVector3& from,
                                                                         const btVector3& to) {
    if (!GroundSquare::IsWithinReach(from)) return {};
    const GroundSquare square = GroundSquare::Below(from);
    if (!square.Holds(to)) return {};
    Known& known = squares[(square.Number() + mesh.form * 101) % squares.size()];
    // Nothing else empties a slot, so changed triangles need a new form.
    if (known.form != mesh.form || known.square != square) {
        known.form = mesh.form;
        known.square = square;
        Fill(known, mesh);
    }
    if (known.count > kMost) return {};
    return std::span<const Triangle>(known.triangles).first(static_cast<size_t>(known.count));
}
