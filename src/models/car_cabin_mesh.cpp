/*
 * Builds the inside of a car around the driver: floor, doors and dashboard as one sheet, with two
 * thin strips on it. StationsAround asks the body where its windows begin and places stations from
 * the left door over the dashboard to the right door. Rows of points, one for each station, are
 * then stacked from the floor up to the windows and joined by AddSheet. Only the height and z of
 * the eye count, so the cabin is the same on both sides.
 */
#include "models/car_cabin_mesh.h"

#include "models/car_body_mesh.h"
#include "models/loft.h"

DESCRIBE(CarCabinMesh) {
    FIELD(body);
    FIELD(eye);
}

namespace {

constexpr float kDashAhead = 0.77f, kDashBelow = 0.235f, kFloorBelow = 0.85f;  // m from the eye
constexpr float kDoorsBehind = 0.5f;                                           // the same
constexpr Color kCabinBlack{0.1f, 0.1f, 0.11f, 1}, kCabinLeather{0.28f, 0.285f, 0.3f, 1}, kCabinPanel{0.5f, 0.51f, 0.54f, 1};

// A place along the wall that runs around the driver: left door, dashboard, right door.
struct WallStation {
    Vector3 sill;     // where the window begins
    Vector3 edge;     // where the wall's top turns down
    Vector3 inwards;  // level
};

// A line along that wall, counted from its edge.
struct WallLine {
    float inwards = 0, down = 0;  // m
    Color color;
};

std::vector<WallStation> StationsAround(const CarBodyMesh& body, Vector3 eye) {
    constexpr int kAlongDoor = 7, kAlongDash = 16;
    constexpr float kLedge = 0.07f, kCorner = 0.16f, kUnderGlass = 0.012f;  // m
    const float front = eye.z + kDashAhead;
    List<Ray> ways;
    for (int i = 0; i < kAlongDoor; ++i)
        ways.push_back({{0, 0, Remap(i, 0, kAlongDoor - 1, eye.z - kDoorsBehind, front - kCorner)}, Vector3::Right()});
    // The foremost door ray tells how wide the wall is; corner and dashboard are laid out from
    // that.
    const float half = body.SillsAlong({ways.back()})[0].x - kLedge;
    // Five rays fan out from one point and turn from the door's direction to the dashboard's,
    // which rounds the corner with a radius of 0.16.
    for (const float yaw : {75.f, 60.f, 45.f, 30.f, 15.f})
        ways.push_back({{half - kCorner, 0, front - kCorner}, Quaternion::Euler(0, yaw, 0) * Vector3::Forward()});
    for (int i = 0; i <= kAlongDash / 2; ++i)
        ways.push_back({{Remap(i, 0, kAlongDash / 2, half - kCorner, 0), 0, front - kCorner}, Vector3::Forward()});

    const List<Vector3> sills = body.SillsAlong(ways);
    std::vector<WallStation> right;
    for (int i = 0; i < ways.Count(); ++i) {
        const Vector3 out = ways[i].direction;
        Vector3 edge = i < kAlongDoor ? sills[i] - out * kLedge : ways[i].At(kCorner);
        // On the doors out.z is 0 and the edge stays 0.015 below the window. On the dashboard it
        // falls or rises to the eye's height less 0.235 towards the middle: at x = half - 0.16 the
        // share is 0.23 / 0.39 = 0.59, at half - 0.32 it is 1.
        edge.y = Lerp(sills[i].y - 0.015f, eye.y - kDashBelow, InverseLerp(half + kLedge, half - 2 * kCorner, edge.x) * out.z);
        right.push_back({sills[i] + out * kUnderGlass, edge, -out});
    }
    std::vector<WallStation> all;
    const Vector3 mirror{-1, 1, 1};
    for (const WallStation& at : right) all.push_back({at.sill * mirror, at.edge * mirror, at.inwards * mirror});
    // The last station on the right lies at x = 0 and is its own mirror image, so it is skipped
    // here: 21 stations become 41, not 42.
    all.insert(all.end(), right.rbegin() + 1, right.rend());
    return all;
}

// Rows made from the same stations have equally many points, so points with the same index lie
// above one another.
SheetRow RowAlong(const std::vector<WallStation>& stations, const std::function<SheetPoint(const WallStation&)>& at) {
    SheetRow row;
    std::ranges::transform(stations, std::back_inserter(row), at);
    return row;
}

// From below upwards.
std::vector<SheetRow> RowsAlong(const std::vector<WallStation>& stations, std::initializer_list<WallLine> lines) {
    // A line with negative inwards lies outside the edge, and down counts from the edge's own
    // height, which differs along the wall.
    std::vector<SheetRow> rows;
    for (const WallLine& line : lines)
        rows.push_back(RowAlong(stations, [&](const WallStation& at) {
            return SheetPoint{at.edge + at.inwards * line.inwards - Vector3::Up() * line.down, line.color};
        }));
    return rows;
}

}  // namespace

void CarCabinMesh::OnLoaded() {
    MakeWhenNeeded(body->GetBounds(), [this] { Build(); });
}

void CarCabinMesh::Build() {
    const std::vector<WallStation> stations = StationsAround(*body, eye);
    const auto onFloor = [&](Vector3 place) { return SheetPoint{{place.x, eye.y - kFloorBelow, place.z}, kCabinBlack}; };
    const auto towardsSill = [&](float share, float bulge, Color color) {
        return RowAlong(stations, [&](const WallStation& at) {
            // The factor is 1 on the dashboard and 0 at the doors, so only the dashboard's top
            // bulges.
            return SheetPoint{Lerp(at.edge, at.sill, share) + Vector3::Up() * bulge * -at.inwards.z, color};
        });
    };

    // Two lines at the same place with different colours make a sharp change of colour; between
    // other lines it blends.
    std::vector<SheetRow> wall = RowsAlong(stations, {{-0.03f, 0.29f, kCabinBlack},
                                                      {0.02f, 0.24f, kCabinLeather},
                                                      {0.04f, 0.17f, kCabinLeather},
                                                      {0.035f, 0.145f, kCabinLeather},
                                                      {0.015f, 0.135f, kCabinBlack},
                                                      {0.015f, 0.135f, kCabinPanel},
                                                      {0.012f, 0.08f, kCabinPanel},
                                                      {0.006f, 0.035f, kCabinLeather},
                                                      {0.006f, 0.035f, kCabinBlack},
                                                      {0.026f, 0.028f, kCabinLeather},
                                                      {0.022f, 0.01f, kCabinLeather},
                                                      {0, 0, kCabinLeather}});
    // All points of the first row fall on one place behind the eye, so the floor is a fan from
    // there to the foot of the wall.
    wall.insert(wall.begin(), {RowAlong(stations,
                                        [&](const WallStation&) {
                                            return onFloor({0, 0, eye.z - kDoorsBehind});
                                        }),
                               RowAlong(stations, [&](const WallStation& at) { return onFloor(at.edge); })});
    wall.insert(wall.end(), {towardsSill(0.3f, 0.012f, kCabinLeather), towardsSill(0.7f, 0.006f, kCabinLeather),
                             towardsSill(0.7f, 0.006f, kCabinBlack), towardsSill(1, 0, kCabinBlack)});

    MeshBuilder builder;
    AddSheet(builder, wall);
    builder.BeginPart(1);
    // The outer lines lie slightly behind the panel and the middle one about 1 cm before it, so
    // the strip rises out of the wall without a gap.
    AddSheet(builder, RowsAlong(stations, {{0.014f, 0.128f}, {0.024f, 0.12f}, {0.012f, 0.11f}}));
    builder.BeginPart(2);
    // A strip 4 mm high, roughly 3 mm before the wall, so that the two surfaces do not coincide.
    AddSheet(builder, RowsAlong(stations, {{0.01f, 0.046f}, {0.01f, 0.042f}}));
    builder.Fill(*this);
}
