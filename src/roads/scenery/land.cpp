#include "roads/scenery/land.h"

#include <cfloat>

#include "engine/math/noise.h"

namespace {

constexpr float kBandRow = RoadCourse::kLegUnit;
constexpr float kBandColumns[] = {0, 1.5f, 5, 10, 17, 27, 40, 58, 82, 115, 160, Land::kBandWidth};  // m from the barrier
constexpr int kBandColumnCount = std::size(kBandColumns);
constexpr float kMergeFrom = 82, kMergedAt = 160;  // m out: here the band takes on the grid's heights
constexpr int kVergeBlendRows = 3;                 // to either side
constexpr float kGridCell = 64, kStationSpacing = 96;
constexpr float kGridDivesWithin = 125;  // m out: no cell with such a corner reaches beyond the band
constexpr float kGridDive = -45;         // m, the height of such corners
constexpr float kGridStaysBelow = 25;    // m, the others as they are drawn under the band, less towards its edge

float SignOf(RoadSide side) { return side == RoadSide::Left ? -1 : 1; }

// Height and steepness within a cell, on the one of its two triangles that is drawn there.
Land::Spot InCell(float across, float along, Vector2 size, const std::function<float(int across, int along)>& height) {
    const float first = height(0, 0), last = height(1, 1), between = along > across ? height(0, 1) : height(1, 0);
    const float slope = along > across ? last - between : between - first, climb = last - first - slope;
    return {Vector3::Up() * (first + slope * across + climb * along), std::hypot(slope / size.x, climb / size.y)};
}

}  // namespace

void Land::Mixture::Add(const Verge& verge, float roadHeight, float out, float share) {
    base += roadHeight * share;
    rise += verge.rise.At(out) * share;
    rough += verge.rough * share;
    mesas += verge.mesas * share;
    color = color + verge.color * share;
    patches = patches + verge.patches * share;
    weight += share;
}

Facets::Corner Land::Mixture::At(Vector3 place, float out) const {
    const float hills = Noise(place.x / 520, place.z / 520) * 0.65f + Noise(place.x / 190 + 7, place.z / 190) * 0.35f;
    const float crags = Noise(place.x / 23 + 3, place.z / 23) - 0.5f;
    const float rolling = 1 + rough / weight * ((hills - 0.5f) * 3.2f + crags * Remap(out, 30, 300, 1.1f, 0.25f));
    const float table = SmoothStep(0.03f, 1, InverseLerp(0.53f, 0.58f, hills));
    place.y = (base + rise * Lerp(std::max(rolling, 0.1f), table, mesas / weight)) / weight;

    const float patchy = InverseLerp(0.42f, 0.6f, Noise(place.x / 90 + 31, place.z / 90) + crags * 0.4f);
    return {place, (Lerp(color, patches, patchy) * (1 / weight)).WithAlpha(1)};
}

Land::Land(const Road& road)
    : road(road), extent(ExtentOf(road.Course())), rowCount(RoundToInt(road.Course().Length() / kBandRow)) {
    for (float at = 0; at < road.Course().Length(); at += kStationSpacing)
        stations.push_back({road.Course().At(at), &road.VergeAt(at, RoadSide::Left), &road.VergeAt(at, RoadSide::Right)});
    for (int row = 0; row < rowCount; ++row)
        for (const RoadSide side : kRoadSides)
            for (int column = 0; column < kBandColumnCount; ++column) band.push_back(MakeBandCorner(row, side, column));
}

Facets::Corner Land::MakeBandCorner(int row, RoadSide side, int column) const {
    const float distance = static_cast<float>(row) * kBandRow, out = kBandColumns[column];
    const RoadCourse::Place place = road.Course().At(distance);
    Mixture mixture;
    for (int near = -kVergeBlendRows; near < kVergeBlendRows; ++near)
        mixture.Add(road.VergeAt(distance + (static_cast<float>(near) + 0.5f) * kBandRow, side), 0, out, 1);
    Facets::Corner corner = mixture.At(place.Beside(SignOf(side) * (road.HalfWidth() + out)), out);
    corner.position.y = place.position.y + HeightAtRoad(distance, out, corner.position.y);
    if (out <= kMergeFrom) return corner;

    float unused = 0;
    const Facets::Corner far = FarCorner(corner.position, unused);
    const float merged = InverseLerp(kMergeFrom, kMergedAt, out), hem = out == kBandWidth ? 5 : 0;
    return {Lerp(corner.position, far.position, merged) - Vector3::Up() * hem, Lerp(corner.color, far.color, merged)};
}

// Whatever the verges say, the ground meets a road that lies on it, stays below a bridge and above a tunnel.
float Land::HeightAtRoad(float distance, float out, float natural) const {
    constexpr float kBelowAsphalt = -0.06f, kSteepestBank = 2.2f;
    const Vector3 place = road.Course().At(distance).position;
    const float ledges = 0.5f + Noise(place.x / 13 + out, place.z / 13);  // a cutting is no smooth wall
    const float room = std::max(out - kBandColumns[1], 0.f) * kSteepestBank * ledges;
    const float banked = kBelowAsphalt + Clamp(natural, -room, room);
    if (const float raised = ShareWithin(RoadLevel::Raised, distance); raised > 0)
        return Lerp(banked, std::min(natural, banked), raised);
    const bool buried =
        road.StructureAt(distance - 1).level == RoadLevel::Buried || road.StructureAt(distance + 1).level == RoadLevel::Buried;
    if (!buried || out == 0) return banked;
    const float cover = kTunnelRoof - std::max(out - 5, 0.f);
    return std::max(cover, Lerp(banked, natural, ShareWithin(RoadLevel::Buried, distance)));
}

// 0 outside of such sections and at their ends, 1 well within.
float Land::ShareWithin(RoadLevel level, float distance) const {
    constexpr int kRows = 3;
    for (int rows = 0; rows < kRows; ++rows) {
        const float reach = static_cast<float>(rows) * kBandRow + 1;
        if (road.StructureAt(distance - reach).level != level || road.StructureAt(distance + reach).level != level)
            return static_cast<float>(rows) / kRows;
    }
    return 1;
}

// All of the road has a say, its nearest parts the most.
Facets::Corner Land::FarCorner(Vector3 place, float& out) const {
    auto distanceSqr = [&](const Station& station) {
        const float x = place.x - station.place.position.x, z = place.z - station.place.position.z;
        return x * x + z * z + 1;
    };
    float nearestSqr = FLT_MAX;
    for (const Station& station : stations) nearestSqr = std::min(nearestSqr, distanceSqr(station));
    out = std::max(std::sqrt(nearestSqr) - road.HalfWidth(), 0.f);

    Mixture mixture;
    for (const Station& station : stations) {
        const float nearness = nearestSqr / distanceSqr(station) * 2 - 1;
        if (nearness <= 0) continue;
        const bool isRight = Dot(place - station.place.position, station.place.right) > 0;
        mixture.Add(*(isRight ? station.right : station.left), station.place.position.y, out, nearness * nearness * nearness);
    }
    return mixture.At(place, out);
}

const Facets::Corner& Land::BandCorner(int row, RoadSide side, int column) const {
    return band[((row % rowCount) * 2 + static_cast<int>(side)) * kBandColumnCount + column];
}

Land::Spot Land::OnGrid(Vector3 place) const {
    const float x = (place.x - extent.x) / kGridCell, z = (place.z - extent.y) / kGridCell;
    float out = 0;
    FarCorner(place, out);
    const bool drawn = out >= kBandWidth;  // or another part of the road has its band here
    bool nearRoad = false;
    const Spot spot = InCell(x - std::floor(x), z - std::floor(z), {kGridCell, kGridCell}, [&](int right, int onwards) {
        const float height = GridCorner(FloorToInt(x) + right, FloorToInt(z) + onwards, drawn).position.y;
        nearRoad |= height == kGridDive;
        return height;
    });
    return {{place.x, spot.position.y, place.z}, spot.steepness, nearRoad};
}

Land::Spot Land::At(float distance, RoadSide side, float out) const {
    const Vector3 beside = road.Course().At(distance).Beside(SignOf(side) * (road.HalfWidth() + out));
    if (out >= kBandWidth) return OnGrid(beside);

    const float rows = Repeat(distance, road.Course().Length()) / kBandRow, along = rows - std::floor(rows);
    const int row = FloorToInt(rows);
    const int column = std::max(static_cast<int>(std::ranges::upper_bound(kBandColumns, out) - kBandColumns) - 1, 0);
    const float across = InverseLerp(kBandColumns[column], kBandColumns[column + 1], out);
    const Vector2 size{kBandColumns[column + 1] - kBandColumns[column], kBandRow};
    const Spot spot = InCell(across, along, size, [&](int outwards, int onwards) {
        return BandCorner(row + onwards, side, column + outwards).position.y;
    });
    return {beside.Flat() + spot.position, spot.steepness};
}

void Land::AddBand(Facets& facets, float from, float to) const {
    const int first = RoundToInt(from / kBandRow), rows = RoundToInt((to - from) / kBandRow) + 1;
    const RoadLevel level = road.StructureAt((from + to) / 2).level;
    const int inner = level == RoadLevel::Buried ? 1 : 0;
    for (const RoadSide side : kRoadSides)
        facets.AddGrid(kBandColumnCount - inner, rows, side == RoadSide::Left,
                       [&](int column, int row) { return BandCorner(first + row, side, inner + column); });
    if (level != RoadLevel::OnGround)  // it goes on under or over the road
        facets.AddGrid(2, rows, false, [&](int column, int row) { return BandCorner(first + row, kRoadSides[column], inner); });
}

// A square of whole cells, also when it is cut into tiles.
Rect Land::ExtentOf(const RoadCourse& course) {
    Bounds all{course.At(0).position, {}};
    for (float at = 0; at < course.Length(); at += kStationSpacing) all.Include(course.At(at).position);
    const float unit = kGridCell * kTilesAcross / 2,
                half = std::ceil((std::max(all.extents.x, all.extents.z) + kReach) / unit) * unit;
    return {all.center.x - half, all.center.z - half, 2 * half, 2 * half};
}

Facets::Corner Land::GridCorner(int column, int row, bool drawn) const {
    float out = 0;
    Facets::Corner corner =
        FarCorner({extent.x + static_cast<float>(column) * kGridCell, 0, extent.y + static_cast<float>(row) * kGridCell}, out);
    if (out < kGridDivesWithin) corner.position.y = kGridDive;
    else if (drawn) corner.position.y -= Remap(out, kGridDivesWithin, kBandWidth, kGridStaysBelow, 0);
    return corner;
}

void Land::AddTile(Facets& facets, int tile) const {
    const int cells = RoundToInt(extent.width / kGridCell) / kTilesAcross;
    facets.AddGrid(cells + 1, cells + 1, false, [&](int column, int row) {
        return GridCorner(tile % kTilesAcross * cells + column, tile / kTilesAcross * cells + row, true);
    });
}
