/*
 * Copies chosen parts of a finished car body into a mesh of their own, on request only one side of
 * them or the cabin's inside. Build goes through the triangles of each share, drops those on the
 * wrong side or outside the cabin, and renumbers the vertices that remain.
 */
#include "models/car_body_mesh.h"

DESCRIBE(CarBodyPiece::Share) {
    FIELD(part);
    FIELD(side);
}
DESCRIBE(CarBodyPiece) {
    FIELD(whole);
    FIELD(shares);
    FIELD(isInward);
}

namespace {

// Where the roof, the pillars and the tops of the doors are.
Bounds CabinRegion(const CarBodyMesh& car) {
    constexpr float kBelowMirrors = 0.2f;
    const auto [rear, front] = std::ranges::minmax(car.cabin.side, {}, &Vector2::x);
    // The mirrors set the width and the lower end: by default x stays within 0.87 and y above
    // 0.78. The 9 is simply above any roof.
    return Bounds::Between({0.06f - car.mirror.x, car.mirror.y - kBelowMirrors, rear.x}, {car.mirror.x - 0.06f, 9, front.x});
}

}  // namespace

void CarBodyPiece::OnLoaded() {
    MakeWhenNeeded(whole->GetBounds(), [this] { Build(); });
}

void CarBodyPiece::Build() {
    constexpr float kLining = 0.008f;  // m that the inside lies behind the skin
    const Bounds cabin = CabinRegion(*whole);
    const auto isInCabin = [&](uint32_t vertex) { return cabin.Contains(whole->Positions()[vertex]); };
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> uvs, liveryUvs;
    // New number of each old vertex; UINT32_MAX marks one not taken yet, so shared vertices are
    // copied once.
    std::vector<uint32_t> numbers(whole->Positions().size(), UINT32_MAX);
    const auto take = [&](uint32_t vertex) {
        if (numbers[vertex] != UINT32_MAX) return numbers[vertex];
        const Vector3 normal = whole->Normals()[vertex];
        positions.push_back(whole->Positions()[vertex] - normal * (isInward ? kLining : 0));
        normals.push_back(isInward ? -normal : normal);
        uvs.push_back(whole->Uvs(0)[vertex]);
        liveryUvs.push_back(whole->Uvs(1)[vertex]);
        return numbers[vertex] = static_cast<uint32_t>(positions.size() - 1);
    };
    std::vector<std::vector<uint32_t>> taken(shares.size());
    for (size_t i = 0; i < shares.size(); ++i) {
        const auto part = static_cast<size_t>(shares[i].part);
        if (part >= whole->Parts().size()) continue;
        const std::vector<uint32_t>& corners = whole->Parts()[part].indices;
        for (size_t at = 0; at < corners.size(); at += 3) {
            const Vector3 place = whole->Positions()[corners[at]];
            // The first corner decides for the whole triangle. A side of 0 makes the product 0, so
            // nothing is dropped.
            if (place.x * static_cast<float>(shares[i].side) < 0) continue;
            if (isInward && std::none_of(&corners[at], &corners[at] + 3, isInCabin)) continue;
            // From within, the last two corners change places, so that the triangle faces the
            // other way like its normals.
            for (size_t corner : {0, isInward ? 2 : 1, isInward ? 1 : 2}) taken[i].push_back(take(corners[at + corner]));
        }
    }
    SetPositions(std::move(positions));
    SetNormals(std::move(normals));
    SetUvs(0, std::move(uvs));
    SetUvs(1, std::move(liveryUvs));
    // Shares without triangles are set too, which keeps part numbers equal to share numbers.
    for (size_t i = 0; i < taken.size(); ++i) SetPart(static_cast<int>(i), std::move(taken[i]));
}
