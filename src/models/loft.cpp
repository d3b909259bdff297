#include "models/loft.h"

DESCRIBE(LoftRing) {
    FIELD(at);
    FIELD(radii);
    FIELD(color);
    FIELD(turn);
}
DESCRIBE(LoftMesh) {
    FIELD(rings);
    FIELD(sides);
    FIELD(squareness);
}

void AddSheet(MeshBuilder& builder, const std::vector<SheetRow>& rows, bool closed) {
    const int height = static_cast<int>(rows.size()), width = static_cast<int>(rows.at(0).size());
    const auto place = [&](int row, int column) {
        return rows[Clamp(row, 0, height - 1)][closed ? (column + width) % width : Clamp(column, 0, width - 1)].position;
    };
    const auto across = [&](int row, int column) { return place(row, column + 1) - place(row, column - 1); };
    const int first = builder.VertexCount();
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column) {
            const Vector3 here = place(row, column);
            const Vector3 up = (place(row + 1, column) - here).Normalized() + (here - place(row - 1, column)).Normalized();
            Vector3 right = across(row, column);
            if (right.Normalized() == Vector3()) right = across(row - 1, column) + across(row + 1, column);  // at a tip
            builder.Add({here, Cross(up, right.Normalized()).Normalized(), {}, rows[row][column].color});
        }

    const auto number = [&](int row, int column) { return static_cast<uint32_t>(first + row * width + column % width); };
    for (int row = 0; row + 1 < height; ++row)
        for (int column = 0; column < (closed ? width : width - 1); ++column)
            if (place(row, column) != place(row + 1, column) || place(row, column + 1) != place(row + 1, column + 1))
                builder.AddQuad(number(row, column), number(row + 1, column), number(row + 1, column + 1),
                                number(row, column + 1));
}

void AddLoft(MeshBuilder& builder, const std::vector<LoftRing>& rings, int sides, float squareness) {
    const auto squared = [&](float part) {
        return std::abs(part) < 1e-4f ? 0 : Sign(part) * std::pow(std::abs(part), 1 - squareness);
    };
    std::vector<SheetRow> rows;
    for (const LoftRing& ring : rings) {
        SheetRow& row = rows.emplace_back();
        for (int side = 0; side < sides; ++side) {
            const float angle = 2 * kPi * static_cast<float>(side) / static_cast<float>(sides);
            const Vector3 out{squared(std::sin(angle)) * ring.radii.x, squared(std::cos(angle)) * ring.radii.y, 0};
            row.push_back({ring.at + ring.turn * out, ring.color});
        }
    }
    AddSheet(builder, rows, true);
}

void LoftMesh::OnLoaded() {
    if (rings.Count() < 2 || sides < 3) throw std::invalid_argument("a loft needs two rings and three sides");
    MeshBuilder builder;
    AddLoft(builder, rings, sides, squareness);
    builder.Fill(*this);
}
