/*
 * Collects coloured corners and triangles, and turns them into one mesh. Things are shaped once as
 * Facets, appended at many places with a tint, and filled into a Mesh at the end. Filling copies
 * the corners, so the collection can be used further.
 */
#include "models/facets.h"

#include "engine/render/mesh.h"

uint32_t Facets::Add(const Corner& corner) {
    corners.push_back(corner);
    return static_cast<uint32_t>(corners.size() - 1);
}

// Columns and rows count corners, not cells: 3 by 2 corners make two quads.
void Facets::AddGrid(int columns, int rows, bool mirrored, const std::function<Corner(int column, int row)>& at) {
    const auto first = static_cast<uint32_t>(corners.size()), width = static_cast<uint32_t>(columns);
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) Add(at(column, row));
    for (int row = 0; row + 1 < rows; ++row)
        for (int column = 0; column + 1 < columns; ++column) {
            const uint32_t low = first + static_cast<uint32_t>(row * columns + column), high = low + width;
            if (mirrored) AddQuad(low, low + 1, high + 1, high);
            else AddQuad(low, high, high + 1, low + 1);
        }
}

void Facets::Append(const Facets& thing, const Matrix& place, Color tint) {
    const auto first = static_cast<uint32_t>(corners.size());
    const float foot = place.Position().y;
    // Whole bays from 0 to 96, the same for the entire copy, so that its windows keep their shape:
    // x = 100 gives 3.
    const float otherWindows = std::floor(Repeat(place.Position().x, 97));  // are lit than in the next copy
    for (Corner corner : thing.corners) {
        corner.position = place.Point(corner.position);
        // Parts below the foot count as 0.
        corner.height = std::max(corner.position.y - foot, 0.f);
        // Glowing corners keep their own colour.
        if (corner.glow == 0) corner.color = corner.color * tint;
        if (corner.at.x > 0) corner.at.x += otherWindows;
        corners.push_back(corner);
    }
    // Indices count from the thing's own first corner, so they move up by those already here.
    for (const uint32_t index : thing.indices) indices.push_back(first + index);
}

void Facets::Fill(Mesh& mesh) const {
    std::vector<Vector3> positions(corners.size());
    std::vector<Color> colors(corners.size());
    std::vector<Vector4> uvs(corners.size());
    for (size_t i = 0; i < corners.size(); ++i) {
        const Corner& corner = corners[i];
        positions[i] = corner.position;
        colors[i] = corner.color;
        uvs[i] = {corner.at.x, corner.at.y, corner.height, corner.glow};
    }
    // Comes before the return, so that an empty collection also removes what the mesh showed
    // before.
    mesh.Clear();
    if (indices.empty()) return;
    mesh.SetPositions(std::move(positions));
    mesh.SetColors(std::move(colors));
    mesh.SetUvs(0, std::move(uvs));
    mesh.SetPart(0, indices);
}
