#include "engine/physics/detail/mesh_squares.h"

#include "engine/physics/detail/world.h"

void MeshSquares::Fill(Known& known, const ColliderShape& mesh) {
    struct Each : btTriangleCallback {
        explicit Each(Known& known) : known(known) {}
        void processTriangle(btVector3* at, int part, int index) override {
            if (known.count++ >= kMost) return;
            const auto [lowX, highX] = std::minmax({at[0].x(), at[1].x(), at[2].x()});
            const auto [lowZ, highZ] = std::minmax({at[0].z(), at[1].z(), at[2].z()});
            known.triangles[static_cast<size_t>(known.count - 1)] = {{at[0], at[1], at[2]}, part, index, lowX, highX, lowZ, highZ};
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
    if (known.form != mesh.form || known.square != square) {
        known.form = mesh.form;
        known.square = square;
        Fill(known, mesh);
    }
    if (known.count > kMost) return {};
    return std::span<const Triangle>(known.triangles).first(static_cast<size_t>(known.count));
}
