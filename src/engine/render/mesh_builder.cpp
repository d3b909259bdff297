/*
 * Collects vertices and, for each part, triangles that name them by number, then Fill replaces a
 * mesh's whole content with them. Numbers returned by Add count from the builder's first vertex
 * across all parts. Fill leaves the builder as it was, so it can fill several meshes.
 */
#include "engine/render/mesh_builder.h"

uint32_t MeshBuilder::Add(const Vertex& vertex) {
    vertices.push_back(vertex);
    return static_cast<uint32_t>(vertices.size() - 1);
}

void MeshBuilder::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    if (current >= parts.size()) parts.resize(current + 1);
    parts[current].insert(parts[current].end(), {a, b, c});
}

void MeshBuilder::AddGrid(int columns, int rows, const std::function<Vertex(float u, float v)>& at) {
    // Starting from `first` lets a grid follow other vertices. With 2 columns and 1 row, width is
    // 3 and the quads are 0, 3, 4, 1 and 1, 4, 5, 2. Both counts must be at least 1, because they
    // divide.
    const auto first = static_cast<uint32_t>(vertices.size()), width = static_cast<uint32_t>(columns + 1);
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column)
            Add(at(static_cast<float>(column) / static_cast<float>(columns), static_cast<float>(row) / static_cast<float>(rows)));
    for (uint32_t row = 0; row < static_cast<uint32_t>(rows); ++row)
        for (uint32_t column = 0; column + 1 < width; ++column) {
            const uint32_t corner = first + row * width + column;
            AddQuad(corner, corner + width, corner + width + 1, corner + 1);
        }
}

void MeshBuilder::Fill(Mesh& mesh) const {
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> uvs;
    std::vector<Color> colors;
    for (const Vertex& vertex : vertices) {
        positions.push_back(vertex.position);
        normals.push_back(vertex.normal);
        uvs.push_back({vertex.uv.x, vertex.uv.y, 0, 0});
        colors.push_back(vertex.color);
    }
    mesh.Clear();
    mesh.SetPositions(std::move(positions));
    mesh.SetNormals(std::move(normals));
    mesh.SetUvs(0, std::move(uvs));
    // Clear has emptied the colors, so an all-white mesh goes without them and saves their memory.
    if (std::any_of(colors.begin(), colors.end(), [](Color color) { return color != Color::White(); }))
        mesh.SetColors(std::move(colors));
    for (size_t i = 0; i < parts.size(); ++i) mesh.SetPart(static_cast<int>(i), parts[i]);
}
