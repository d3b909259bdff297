/*
 * Builds the meshes of a vehicle from a few measures. A row of stations from nose to tail gives
 * cross-sections; Hull spans skin between neighbours and closes both ends, and the other functions
 * add lamps, bumpers, axles and mirrors as simple boxes and discs. Every part of a body goes
 * through Fit, which marks its finish, into one Facets, and MeshOf turns that into a mesh. Which
 * parts are made depends on the level of detail. Forward is +z, and the road lies at y = 0.
 */
#include "traffic/looks/vehicle_shape.h"

DESCRIBE(VehicleShape) {
    FIELD(stations);
    FIELD(width);
    FIELD(floor);
    FIELD(lean);
    FIELD(roofDepth);
    FIELD(windowsTo);
    FIELD(pane);
    FIELD(headLamps);
    FIELD(tailLamps);
    FIELD(axles);
    FIELD(wheelRadius);
    FIELD(load);
    FIELD(painted);
}

namespace {

// As the shader knows them. Paint and glass are smooth, the others angular.
enum class Finish { Matt, FlatPaint, HeadLamp, TailLamp, Paint, Glass };

constexpr Color kRubber = {0.1f, 0.1f, 0.11f, 1}, kTrim = {0.16f, 0.16f, 0.18f, 1}, kArch = {0.03f, 0.03f, 0.03f, 1};
constexpr Color kRim = {0.5f, 0.52f, 0.55f, 1}, kRimFromAfar = {0.27f, 0.28f, 0.3f, 1}, kPlate = {0.88f, 0.88f, 0.82f, 1};

// The finish is written as a number into each corner, Glass as 5, so the order of the enum counts.
// The part is taken by value, and the caller's corners stay as they were.
void Fit(Facets& onto, Facets part, Finish finish) {
    for (Facets::Corner& corner : part.Corners()) corner.at = {0, static_cast<float>(finish)};
    onto.Append(part, {});
}

// A piece is placed by the middle of its underside: a box 0.2 m high about y = 0.6 goes to 0.5.
// Off the middle of the car it is mirrored, so one call gives the pair.
PropPiece BoxAt(Vector3 middle, Vector3 size, Color color) {
    return {.at = middle - Vector3::Up() * (size.y / 2), .size = size, .color = color, .mirrorX = middle.x != 0};
}

PropPiece DiscAt(Vector3 middle, float radius, float thickness, int sides, Color color) {
    const Vector3 half = Vector3::Right() * (thickness / 2);
    return {.shape = PropShape::Column,
            .at = middle - half,
            .to = middle + half,
            .size = Vector3::One() * (2 * radius),
            .sides = sides,
            .color = color,
            .mirrorX = middle.x != 0};
}

// The skin between the stations.
class Hull {
public:
    Hull(const VehicleShape& shape, bool tiny) : shape(shape), tiny(tiny) {}

    void AddTo(Facets& vehicle) {
        const List<Vector4>& stations = shape.stations;
        for (int i = 0; i + 1 < stations.Count(); ++i) AddSpan(stations[i], stations[i + 1]);
        AddEnd(stations.front(), false);
        AddEnd(stations.back(), true);
        for (auto& [finish, part] : parts) Fit(vehicle, part.facets, finish);
    }

private:
    enum Point { Sill, Hip, Shoulder, Waist, Gutter, RoofEdge, Crown, PointCount };
    using Section = std::array<Vector3, PointCount>;  // of the right half
    struct Part {
        Facets facets;
        std::map<std::array<float, 3>, uint32_t> known;  // corners are shared within a finish, so that it is smooth
    };

    // Tiny, its sides and its roof have no bends.
    int PointAfter(int point) const { return !tiny ? point + 1 : point == Sill ? Waist : point == Waist ? RoofEdge : Crown; }
    // A station holds its place along the car in x, the heights of waist and roof in y and z, and
    // its share of the full width in w. A roof no higher than the waist means no cabin, as over a
    // bonnet.
    static bool HasCabin(Vector4 station) { return station.z > station.y; }

    Section SectionAt(Vector4 station) const {
        const float z = station.x, waist = station.y, half = shape.width / 2 * station.w;
        const bool cabin = HasCabin(station);
        // Without a cabin the upper points lie just above the waist, so every section has the same
        // seven points and any two can be joined. At half = 0.9 and a lean of 0.1, top is 0.75
        // with a cabin and 0.83 without.
        const float roof = cabin ? station.z : waist + 0.03f, top = half - 0.05f - (cabin ? shape.lean : 0.02f);
        return {{{half - 0.04f, shape.floor, z},
                 {half, Lerp(shape.floor, waist, 0.3f), z},
                 {half, waist - 0.11f, z},
                 {half - 0.05f, waist, z},
                 {top, cabin ? roof - shape.roofDepth : waist + 0.01f, z},
                 {top - 0.08f, roof, z},
                 {0, roof + 0.03f, z}}};
    }

    // Long windows are parted by pillars.
    void AddSpan(Vector4 front, Vector4 back) {
        constexpr float kPillar = 0.09f;
        const bool glazed = front.x > shape.windowsTo, screen = HasCabin(front) != HasCabin(back);
        const Section from = SectionAt(front), to = SectionAt(back);
        // Only a glazed span with the cabin at both ends gets panes. On a glazed one where the
        // cabin begins or ends, the sloping roof strip becomes the screen; the sides become glass
        // too if it begins there, not if it ends.
        if (!glazed || !HasCabin(front) || !HasCabin(back))
            return AddSkin(from, to, glazed && screen && HasCabin(back), glazed && screen);

        auto between = [&](float share) {
            Section section;
            for (int point = 0; point < PointCount; ++point) section[point] = Lerp(from[point], to[point], share);
            // The exact end, as corners are shared only when their numbers are equal; rounding in
            // Lerp could leave a seam to the next span.
            return share >= 1 ? to : section;
        };
        if (tiny) return AddSkin(from, to, true, false);
        // Panes are equal and no longer than shape.pane: 2.5 m at 1 m makes three of 0.83 m, each
        // ending in 0.09 m of pillar.
        const float length = front.x - back.x, panes = std::ceil(length / shape.pane);
        for (float pane = 0; pane < panes; ++pane) {
            const float end = (pane + 1) / panes, pillar = end - kPillar / length;
            AddSkin(between(pane / panes), between(pillar), true, false);
            AddSkin(between(pillar), between(end), false, false);
        }
    }

    void AddSkin(const Section& front, const Section& back, bool sideWindow, bool screen) {
        for (int point = 0, next; point < Crown; point = next) {
            next = PointAfter(point);
            // The strip above the waist is the side window, the one up to Crown the screen.
            const bool glass = (point == Waist && sideWindow) || (next == Crown && screen);
            AddBothSides(glass ? Finish::Glass : Finish::Paint, {back[point], back[next], front[next], front[point]});
        }
    }

    void AddEnd(Vector4 station, bool tail) {
        const Section section = SectionAt(station);
        for (int point = 0, next; point < Crown; point = next) {
            next = PointAfter(point);
            const Vector3 low = section[point], high = section[next];
            std::array<Vector3, 4> corners = {low, high, Vector3{0, high.y, high.z}, Vector3{0, low.y, low.z}};
            // The order of corners decides which way a face looks, so the tail needs the opposite
            // one to the nose.
            if (tail) std::ranges::reverse(corners);
            AddBothSides(Finish::FlatPaint, corners);
        }
    }

    void AddBothSides(Finish finish, const std::array<Vector3, 4>& corners) {
        Part& part = parts[finish];
        auto corner = [&](int i, float side) {
            const Vector3 at = corners[i] * Vector3{side, 1, 1};
            // A corner on the middle line gives -0 on the left, which compares equal to 0, so both
            // halves share it and the skin is smooth across the car.
            const auto [known, isNew] = part.known.try_emplace({at.x, at.y, at.z});
            if (isNew) known->second = part.facets.Add({at});
            return known->second;
        };
        part.facets.AddQuad(corner(0, 1), corner(1, 1), corner(2, 1), corner(3, 1));
        // Mirroring turns a face inside out; taking the corners backwards turns it out again.
        part.facets.AddQuad(corner(3, -1), corner(2, -1), corner(1, -1), corner(0, -1));
    }

    const VehicleShape& shape;
    const bool tiny;
    std::map<Finish, Part> parts;
};

void AddLampsAndBumpers(Facets& vehicle, const VehicleShape& shape, bool lampsOnly) {
    // The tail comes from Size, so that rear lamps and bumper sit at the end of a load that juts
    // out behind.
    const float nose = shape.stations.front().x, tail = shape.Size().Low().z;
    const float front = shape.width * shape.stations.front().w, back = shape.width * shape.stations.back().w;
    const float bumper = shape.floor + 0.1f;
    Fit(vehicle, ShapeOf({BoxAt({front / 2 - 0.22f, shape.headLamps, nose - 0.02f}, {0.38f, 0.13f, 0.08f}, Color::White())}),
        Finish::HeadLamp);
    Fit(vehicle, ShapeOf({BoxAt({back / 2 - 0.21f, shape.tailLamps, tail + 0.02f}, {0.4f, 0.16f, 0.08f}, Color::White())}),
        Finish::TailLamp);
    if (lampsOnly) return;
    Fit(vehicle,
        ShapeOf({BoxAt({0, shape.headLamps - 0.02f, nose - 0.02f}, {front - 0.95f, 0.15f, 0.06f}, kRubber),
                 BoxAt({0, bumper, nose - 0.05f}, {front + 0.02f, 0.22f, 0.16f}, kTrim),
                 BoxAt({0, bumper, tail + 0.05f}, {back + 0.02f, 0.22f, 0.16f}, kTrim),
                 BoxAt({0, shape.tailLamps - 0.17f, tail}, {0.48f, 0.11f, 0.03f}, kPlate)}),
        Finish::Matt);
}

void AddMirrors(Facets& vehicle, const VehicleShape& shape) {
    const auto roof = std::ranges::find_if(shape.stations, [](Vector4 station) { return station.z > station.y; });
    // Needs a bonnet before the cabin: if the first station already has a cabin, or none has,
    // there are no mirrors.
    if (roof == shape.stations.begin() || roof == shape.stations.end()) return;
    const float z = Lerp((roof - 1)->x, roof->x, 0.35f), height = (roof->z - roof->y) * 0.25f;
    Fit(vehicle, ShapeOf({BoxAt({shape.width / 2 + 0.02f, roof->y + height / 2, z}, {0.22f, height, 0.08f}, kTrim)}),
        Finish::Matt);
}

List<PropPiece> WheelPieces(const VehicleShape& shape, Vector3 middle, bool near) {
    const float radius = shape.wheelRadius, width = shape.WheelWidth();
    if (!near) return {DiscAt(middle, radius, width, 9, kRubber), DiscAt(middle, radius * 0.62f, width + 0.02f, 7, kRimFromAfar)};

    // From the tyre inwards each piece stands out a little more: a lip, the dark behind the spokes, the spokes, their hub.
    constexpr int kSpokes = 5;
    List<PropPiece> pieces = {DiscAt(middle, radius, width, 18, kRubber), DiscAt(middle, radius * 0.68f, width + 0.01f, 18, kRim),
                              DiscAt(middle, radius * 0.6f, width + 0.02f, 12, kArch)};
    // Set without BoxAt, a spoke starts at the hub and not half its length below. At 0.64 of the
    // radius it ends in the lip, between the dark at 0.6 and the lip's edge at 0.68.
    for (int spoke = 0; spoke < kSpokes; ++spoke)
        pieces.push_back({.at = middle,
                          .size = {width + 0.03f, radius * 0.64f, radius * 0.24f},
                          .turn = {360.f / kSpokes * static_cast<float>(spoke), 0, 0},
                          .taper = {1, 0.7f},
                          .color = kRim,
                          .mirrorX = middle.x != 0});
    pieces.push_back(DiscAt(middle, radius * 0.2f, width + 0.04f, 7, kTrim));
    return pieces;
}

void AddAxles(Facets& vehicle, const VehicleShape& shape, bool near) {
    for (const float z : shape.axles) {
        const Vector3 hub{shape.WheelOffset(), shape.wheelRadius, z};
        // Near, the first and last axle are left out, as their wheels are objects of their own;
        // further off the mesh holds all of them.
        if (!near || (z != shape.axles.front() && z != shape.axles.back()))
            Fit(vehicle, ShapeOf(WheelPieces(shape, hub, near)), Finish::Matt);
        // An axle behind the last station lies under no body and gets no arch.
        if (!near || z < shape.stations.back().x) continue;
        // The arch is only painted on, and ends with the body.
        Facets arch = ShapeOf({DiscAt({0, hub.y, z}, shape.wheelRadius * 1.2f, shape.width + 0.012f, 12, kArch)});
        for (Facets::Corner& corner : arch.Corners()) corner.position.y = std::max(corner.position.y, shape.floor);
        Fit(vehicle, arch, Finish::Matt);
    }
}

// The wheels of an axle and the dark between them.
void AddDarkAxles(Facets& vehicle, const VehicleShape& shape) {
    const float radius = shape.wheelRadius;
    // One box for each axle, standing on the road and 1 cm out of either side.
    for (const float z : shape.axles)
        Fit(vehicle, ShapeOf({BoxAt({0, radius, z}, {shape.width + 0.02f, 2 * radius, 1.6f * radius}, kRubber)}), Finish::Matt);
}

Ref<Mesh> MeshOf(const Facets& facets) {
    const Ref<Mesh> mesh = New<Mesh>();
    facets.Fill(*mesh);
    mesh->MakeNormals();
    return mesh;
}

}  // namespace

Bounds VehicleShape::Size() const {
    // Starts at the road and not at the floor, and takes the full width whatever the stations'
    // shares. Load and painted pieces can widen it; wheels, lamps and mirrors are not counted.
    Bounds all = Bounds::Between({-width / 2, 0, stations.back().x}, {width / 2, 0, stations.front().x});
    for (const Vector4 station : stations) all.Include(Vector3{0, std::max(station.y, station.z), station.x});
    for (const Facets& fitted : {ShapeOf(load), ShapeOf(painted)})
        for (const Facets::Corner& corner : fitted.Corners()) all.Include(corner.position);
    return all;
}

Ref<Mesh> VehicleShape::MakeBody(VehicleDetail detail) const {
    const bool near = detail == VehicleDetail::Near, tiny = detail == VehicleDetail::Tiny;
    Facets vehicle;
    Hull(*this, tiny).AddTo(vehicle);
    Fit(vehicle, ShapeOf(load), Finish::Matt);
    Fit(vehicle, ShapeOf(painted), Finish::FlatPaint);
    AddLampsAndBumpers(vehicle, *this, tiny);
    tiny ? AddDarkAxles(vehicle, *this) : AddAxles(vehicle, *this, near);
    if (near) AddMirrors(vehicle, *this);
    return MeshOf(vehicle);
}

Ref<Mesh> VehicleShape::MakeWheel() const {
    // Made about the origin, so that it turns on its own hub and, with x = 0, is not mirrored.
    return MeshOf(ShapeOf(WheelPieces(*this, {}, true)));
}
