#include "models/prop_mesh.h"

#include "models/seeded_chance.h"

DESCRIBE_ENUM(PropShape, Box, Column, Ball);

DESCRIBE(PropPiece) {
    FIELD(shape);
    FIELD(prop);
    FIELD(at);
    FIELD(to);
    FIELD(size);
    FIELD(turn);
    FIELD(taper);
    FIELD(sides);
    FIELD(rough);
    FIELD(color);
    FIELD(glow);
    FIELD(windows);
    FIELD(copies);
    FIELD(step);
    FIELD(toStep);
    FIELD(spin);
    FIELD(mirrorX);
    FIELD(mirrorZ);
}

DESCRIBE(PropMesh) { FIELD(pieces); }

namespace {

// A piece is rings on top of each other.
struct PieceRing {
    float height = 0;  // share of the piece's
    Vector2 width;     // shares
};

List<PieceRing> RingsOf(const PropPiece& piece) {
    if (piece.shape == PropShape::Ball) return {{0, {0, 0}}, {0.22f, {0.95f, 0.95f}}, {0.7f, {0.85f, 0.85f}}, {1, {0, 0}}};
    return {{0, {1, 1}}, {1, piece.taper}};
}

class PieceShaper {
public:
    PieceShaper(const PropPiece& piece, int seed)
        : piece(piece), sides(piece.shape == PropShape::Box ? 4 : piece.sides), chance(seed) {}

    Facets Shape() {
        std::vector<uint32_t> below;
        for (const PieceRing& ring : RingsOf(piece)) {
            const std::vector<uint32_t> above = AddRing(ring);
            if (!below.empty()) Join(below, above);
            else if (piece.at.y > 0 || piece.to || piece.turn != Vector3()) Cap(above, false);
            below = above;
        }
        Cap(below, true);
        return facets;
    }

private:
    // Clockwise from above, with the first corner again at the end.
    std::vector<uint32_t> AddRing(const PieceRing& ring) {
        if (ring.width == Vector2()) return std::vector<uint32_t>(sides + 1, facets.Add(CornerOf(ring, 0)));
        std::vector<uint32_t> all;
        for (int side = 0; side < sides; ++side) all.push_back(facets.Add(CornerOf(ring, side)));
        all.push_back(piece.windows.x > 0 ? facets.Add(CornerOf(ring, sides)) : all[0]);
        return all;
    }

    Vector3 Outline(int side) const {
        const float angle = (static_cast<float>(side) + 0.5f) / static_cast<float>(sides) * 2 * kPi;
        const float radius = piece.shape == PropShape::Box ? std::sqrt(0.5f) : 0.5f;
        return Vector3{std::sin(angle), 0, std::cos(angle)} * piece.size * radius;
    }

    Facets::Corner CornerOf(const PieceRing& ring, int side) {
        constexpr float kFootShade = 0.84f;  // little of the sky reaches there
        const Vector3 stray{chance.Between(-1, 1), chance.Between(-0.5f, 0.5f) * ring.height, chance.Between(-1, 1)};
        Facets::Corner corner;
        corner.position = Outline(side) * Vector3{ring.width.x, 0, ring.width.y} + Vector3::Up() * (ring.height * piece.size.y) +
                          stray * piece.size * (piece.rough / 2);
        corner.color = (piece.color * (piece.glow > 0 ? 1 : Lerp(kFootShade, 1, ring.height))).WithAlpha(1);
        corner.glow = piece.glow;
        if (piece.windows.x > 0) corner.at = {1 + BaysBefore(side), ring.height * Whole(piece.size.y / piece.windows.y)};
        return corner;
    }

    float BaysBefore(int side) const {
        float bays = 0;
        for (int i = 0; i < side; ++i) bays += Whole(Distance(Outline(i), Outline(i + 1)) / piece.windows.x);
        return bays;
    }
    static float Whole(float count) { return std::max(std::round(count), 1.f); }

    void Join(const std::vector<uint32_t>& below, const std::vector<uint32_t>& above) {
        for (int i = 0; i < sides; ++i) {
            if (above[i] != above[i + 1]) facets.AddTriangle(below[i + 1], above[i + 1], above[i]);
            if (below[i] != below[i + 1]) facets.AddTriangle(below[i + 1], above[i], below[i]);
        }
    }

    void Cap(std::vector<uint32_t> ring, bool top) {
        if (ring[0] == ring[1]) return;
        if (piece.windows.x > 0)
            for (uint32_t& index : ring) index = facets.Add({facets.Corners()[index].position, piece.color, {}, 0, piece.glow});
        if (!top) std::ranges::reverse(ring);
        for (int i = 1; i + 1 < sides; ++i) facets.AddTriangle(ring[0], ring[i], ring[i + 1]);
    }

    const PropPiece& piece;
    int sides;
    SeededChance chance;
    Facets facets;
};

PropPiece Mirrored(PropPiece piece, Vector3 by) {
    piece.at = piece.at * by;
    if (piece.to) piece.to = *piece.to * by;
    piece.turn = piece.turn * by * (by.x * by.z);
    return piece;
}

void AddPiece(Facets& facets, PropPiece piece) {
    Quaternion turn = Quaternion::Euler(piece.turn);
    if (piece.to) {
        piece.size.y = Distance(piece.at, *piece.to);
        turn = Quaternion::FromTo(Vector3::Up(), (*piece.to - piece.at).Normalized());
    }
    if (piece.prop) return facets.Append(piece.prop->Shape(), Matrix::Place(piece.at, turn, piece.size), piece.color);
    const int seed = static_cast<int>(facets.Corners().size()) + RoundToInt(piece.size.x * 10);
    facets.Append(PieceShaper(piece, seed).Shape(), Matrix::Place(piece.at, turn, Vector3::One()));
}

}  // namespace

Facets ShapeOf(const List<PropPiece>& pieces) {
    Facets facets;
    for (PropPiece piece : pieces) {
        if (piece.sides < 3 || (piece.windows.x > 0 && piece.windows.y <= 0))
            throw std::invalid_argument("a piece needs three sides, and its windows a height");
        for (int copy = 0; copy < piece.copies; ++copy) {
            AddPiece(facets, piece);
            if (piece.mirrorX) AddPiece(facets, Mirrored(piece, {-1, 1, 1}));
            if (piece.mirrorZ) AddPiece(facets, Mirrored(piece, {1, 1, -1}));
            if (piece.mirrorX && piece.mirrorZ) AddPiece(facets, Mirrored(piece, {-1, 1, -1}));
            piece.at += piece.step;
            if (piece.to) *piece.to += piece.toStep.value_or(piece.step);
            piece.turn.z += piece.spin;
        }
    }
    return facets;
}

void PropMesh::OnLoaded() {
    facets.Append(ShapeOf(pieces), {});  // so that heights count from its own foot
    facets.Fill(*this);
}
