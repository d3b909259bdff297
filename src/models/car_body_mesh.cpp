/*
 * Describes a car as a solid given by distances, below 0 inside and above 0 outside, and turns it
 * into a painted mesh. Each form is what its side, top and front outlines have in common; body,
 * cabin, arches and mirrors melt into one function of place. OnLoaded takes over the outlines of
 * like and tells the size. Build then makes the skin, cuts out the wheels, paints regions over one
 * another and fills the texture channels. SurfaceAt and SillsAlong put their questions to the same
 * function instead of the mesh.
 */
#include "models/car_body_mesh.h"

#include "engine/routines/jobs.h"
#include "models/outline.h"
#include "models/solid.h"

DESCRIBE_ENUM(CarPart, Paint, Glass, Trim, HeadLamps, TailLamps, Chrome, Grille, Plate, Lens, Accent, BrakeLamps, Signals);
DESCRIBE_ENUM(CarSide, Left, Front, Back, Top);
DESCRIBE(CarForm) {
    FIELD(side);
    FIELD(top);
    FIELD(front);
    FIELD(softness);
    FIELD(crown);
    FIELD(bow);
}
DESCRIBE(CarMark) {
    FIELD(part);
    FIELD(from);
    FIELD(outline);
    FIELD(smoothing);
    FIELD(reach);
    FIELD(border);
    FIELD(depth);
}
DESCRIBE(CarSeam) {
    FIELD(from);
    FIELD(points);
    FIELD(part);
    FIELD(width);
}
DESCRIBE(CarGlazing) {
    FIELD(pillar);
    FIELD(roofFront);
    FIELD(roofRear);
    FIELD(rearWindowEnd);
    FIELD(sideEnd);
    FIELD(posts);
}
DESCRIBE(CarBodyMesh) {
    // Empty for a body that brings its own outlines; OnLoaded then copies nothing.
    FIELD(like).MayBeEmpty();
    FIELD(body);
    FIELD(cabin);
    FIELD(frontAxle);
    FIELD(rearAxle);
    FIELD(axleHeight);
    FIELD(archRadius);
    FIELD(archReach);
    FIELD(mirror);
    FIELD(glazing);
    FIELD(marks);
    FIELD(seams);
    FIELD(sill);
    FIELD(cell);
    FIELD(tolerance);
    FIELD(hasFloor);
}

namespace {

// Both halves of a car are alike: x is always taken as positive here.
class Form {
public:
    // With tables it answers faster, but they take their time.
    Form(const CarForm& form, bool withTables)
        : form(form),
          side(form.side, 3),
          top(Outline::Mirrored(form.top, 3)),
          front(Outline::Mirrored(form.front, 3)),
          distanceTo(withTables ? &Outline::QuickDistanceTo : &Outline::DistanceTo) {
        // Each outline is a range of its own, so the tables can be made side by side. Without
        // tables the count is 0 and the slower DistanceTo answers.
        Outline* outlines[] = {&side, &top, &front};
        ForRanges(withTables ? std::size(outlines) : 0, 1, [&](size_t begin, size_t end) {
            for (size_t i = begin; i < end; ++i) outlines[i]->MakeTable();
        });
    }

    // Profile and plan are cut first, then the front view, and softness rounds the edges of both
    // cuts. Callers must pass an x that is not negative.
    float operator()(Vector3 p) const {
        const float ofTwo = Common(ToProfile(p), (top.*distanceTo)({p.x, p.z}), form.softness);
        return Common(ofTwo, (front.*distanceTo)({p.x, p.y}), form.softness);
    }
    // The z and y that a place would have in the middle of the car.
    Vector2 Unbent(Vector3 p) const {
        // out is 0 in the middle and 1 at the widest place. With a crown of 0.04, a place there at
        // y = 1.30 is looked up at 1.34, so the top ends 0.04 lower. The bow does the same along
        // z; its clamp turns the sign from tail to nose within half a metre of the middle, without
        // a jump.
        const float out = p.x / top.High().x, middle = (side.Low().x + side.High().x) / 2;
        return {p.z + form.bow * out * out * Clamp((p.z - middle) * 2, -1, 1), p.y + form.crown * out * out};
    }
    float ToProfile(Vector3 p) const { return (side.*distanceTo)(Unbent(p)); }
    float ToFlank(Vector3 p) const { return std::max((top.*distanceTo)({p.x, p.z}), (front.*distanceTo)({p.x, p.y})); }
    Bounds GetBounds() const {
        return Bounds::Between({-top.High().x, side.Low().y, side.Low().x}, {top.High().x, side.High().y, side.High().x});
    }

private:
    // Held by reference and read at each question, so the CarForm must outlive this object.
    const CarForm& form;
    Outline side, top, front;
    float (Outline::*distanceTo)(Vector2) const;
};

// Body and cabin, with the raised arches and the mirrors.
struct WholeCar {
    const CarBodyMesh& car;
    Form lower, upper;

    WholeCar(const CarBodyMesh& car, bool withTables) : car(car), lower(car.body, withTables), upper(car.cabin, withTables) {}

    // x does not count: this is the way, seen from the side, to the nearer axle.
    float ToAxle(Vector3 p) const {
        const float up = p.y - car.axleHeight;
        return std::min(std::hypot(p.z - car.frontAxle, up), std::hypot(p.z - car.rearAxle, up));
    }
    // Rings a little wider than the wheels' holes. At the outside they rise 0.045 above
    // archRadius. With the default sizes, at x = 0.5, within is 0.254 and rise 0.377, less than
    // the hole's 0.39, so the arch is gone there. The other terms keep it out of the middle 0.3 m,
    // above the sill and within archReach.
    float ToArches(Vector3 p) const {
        // They sink into the bonnet towards the middle.
        const float within = std::max(0.82f * car.archReach - p.x, 0.f), rise = car.archRadius + 0.045f - 0.9f * within * within;
        return Common(std::max({ToAxle(p) - rise, 0.3f - p.x, car.sill - p.y}), p.x - car.archReach, 0.05f);
    }
    float ToMirror(Vector3 p) const {
        const Vector3 away = p - car.mirror;
        // The smallest radius as the factor keeps this from being more than the true way to the
        // ellipsoid, so steps of that length do not jump through it.
        const float glass = (Vector3{away.x / 0.11f, away.y / 0.075f, away.z / 0.07f}.Length() - 1) * 0.07f;
        // The foot is a rod from the mirror's middle towards the car; x alone decides which point
        // of it counts as the nearest.
        const Vector3 foot = away - Vector3{-0.13f, -0.05f, 0.02f} * Clamp01(-away.x / 0.13f);
        return Melt(glass, foot.Length() - 0.022f, 0.03f);
    }
    float operator()(Vector3 p) const {
        // All shapes below count on a positive x. Arches and mirrors join after body and cabin,
        // each with its own width of melting.
        p.x = std::abs(p.x);
        float there = Melt(lower(p), upper(p), 0.05f);
        if (car.archReach > 0) there = Melt(there, ToArches(p), 0.09f);
        return car.mirror.x > 0 ? Melt(there, ToMirror(p), 0.02f) : there;
    }

    float ToWindows(Vector3 p) const {
        constexpr float kCorner = 0.06f, kAboveBody = 0.035f;
        const CarGlazing& glazing = car.glazing;
        p.x = std::abs(p.x);
        const float z = upper.Unbent(p).x, down = upper.GetBounds().High().y - p.y;
        // With sideEnd {-0.9, 0.5} the side windows reach back to z = -0.9 at the roof's height,
        // and to -1.1 at 0.4 m below it.
        const float end = glazing.sideEnd.x - glazing.sideEnd.y * down - p.z;
        const float sides = Common(upper.ToProfile(p) + glazing.pillar, end, kCorner);
        // Screens lie ahead of roofFront, or between rearWindowEnd and roofRear; the roof between
        // the two stays closed.
        const float ends = std::min(glazing.roofFront - z, std::max(z - glazing.roofRear, glazing.rearWindowEnd - z));
        const float screens = Common(upper.ToFlank(p) + glazing.pillar, ends, kCorner);
        // Glass begins 0.035 m off the body. The last term admits only places up to 0.025 m
        // outside the cabin: the side windows are cut by z and y alone and would otherwise reach
        // the mirrors too.
        return std::max(Common(std::min(sides, screens), kAboveBody - lower(p), kCorner), upper(p) - 0.025f);
    }
    float ToPosts(Vector3 p) const {
        constexpr float kHalfWidth = 0.035f;
        float nearest = 1;
        // Posts lean back as they rise: at y = 1.1 a bar stands at its own z, at y = 1.3 it stands
        // 0.03 further back.
        for (float z : car.glazing.posts) nearest = std::min(nearest, std::abs(p.z - z + (p.y - 1.1f) * 0.15f) - kHalfWidth);
        // Bars overlap the windows' edge by 5 mm, and stay 0.03 within the profile, so that they
        // keep off the windscreen and the roof.
        return std::max({nearest, ToWindows(p) - 0.005f, upper.ToProfile({std::abs(p.x), p.y, p.z}) + 0.03f});
    }
};

// Later paint covers earlier paint, so the order counts: a frame 0.016 wider than the glass, the
// glass, then the posts. The other way round the frame would hide the glass.
void Glaze(Skin& skin, const WholeCar& whole) {
    constexpr float kFrame = 0.016f;
    skin.Paint(static_cast<int>(CarPart::Trim), [&](Vector3 p) { return whole.ToWindows(p) - kFrame; });
    skin.Paint(static_cast<int>(CarPart::Glass), [&](Vector3 p) { return whole.ToWindows(p); });
    if (!whole.car.glazing.posts.empty())
        skin.Paint(static_cast<int>(CarPart::Trim), [&](Vector3 p) { return whole.ToPosts(p); });
}

// Turns a mark into a distance: its outline as seen from one side, cut off by how deep it may
// reach. Copies of the returned function share one outline.
Solid Region(const CarMark& mark, const Bounds& bounds) {
    const bool mirrored = !mark.outline.empty() && mark.outline[0].x == 0 && mark.from != CarSide::Left;
    auto outline = std::make_shared<Outline>(mirrored ? Outline::Mirrored(mark.outline, mark.smoothing)
                                                      : Outline(mark.outline, mark.smoothing));
    // With a reach of 0.6 and a nose at z = 2.2, a mark from the front covers only what lies ahead
    // of 1.6. Without this a front lamp would appear on the tail as well.
    const float front = bounds.High().z - mark.reach, back = bounds.Low().z + mark.reach;
    return [outline, front, back, lowest = mark.reach, from = mark.from](Vector3 p) {
        const float x = std::abs(p.x);
        Vector2 seen;
        float behind = 0;
        switch (from) {
            case CarSide::Left: seen = {p.z, p.y}, behind = 0.3f - x; break;
            case CarSide::Front: seen = {x, p.y}, behind = front - p.z; break;
            case CarSide::Back: seen = {x, p.y}, behind = p.z - back; break;
            case CarSide::Top: seen = {x, p.z}, behind = lowest - p.y; break;
        }
        // From afar the way to the box around the outline is enough.
        const Vector2 low = outline->Low(), high = outline->High();
        // Outside the box this is no more than the true way to the region, so a near place is not
        // taken for a far one.
        const float box = std::max({low.x - seen.x, seen.x - high.x, low.y - seen.y, seen.y - high.y, behind});
        return box > 0.15f ? box : std::max(outline->DistanceTo(seen), behind);
    };
}

// Left gives -x because the work is done on the right half, where x is positive; AddSeam mirrors
// it for the other side.
Vector3 Inwards(CarSide from) {
    switch (from) {
        case CarSide::Left: return {-1, 0, 0};
        case CarSide::Front: return {0, 0, -1};
        case CarSide::Back: return {0, 0, 1};
        case CarSide::Top: return {0, -1, 0};
    }
    return {};
}

// Each corner gives way to two that are flatter, a hand's breadth away from it at most.
List<Vector2> Rounded(List<Vector2> line) {
    // The second round cuts the flatter corners that the first one left. A line of 3 points grows
    // to 4 and then to 6, and its ends stay in place. At least one point is needed.
    for (const float reach : {0.1f, 0.035f}) {
        List<Vector2> next{line[0]};
        for (size_t i = 1; i + 1 < line.size(); ++i)
            for (const Vector2 towards : {line[i - 1], line[i + 1]}) {
                const Vector2 way = towards - line[i];
                // On an edge of 1 m the first cut lies 0.1 m from the corner. On one of 0.2 m that
                // would be half the edge, so the cap of 0.3 makes it 0.06, and cuts from both ends
                // cannot meet. The 1e-4 prevents a division by zero at doubled points.
                next.push_back(line[i] + way * std::min(0.3f, reach / std::max(way.Length(), 1e-4f)));
            }
        next.push_back(line.back());
        line = std::move(next);
    }
    return line;
}

constexpr float kOutside = 3.2f;  // m from the middle: beyond every body

// The reverse of the views in Region: the two seen coordinates go back to their axes, and the
// third is put beyond the car, from where Inwards leads to the skin.
Vector3 Outside(CarSide from, Vector2 seen) {
    switch (from) {
        case CarSide::Left: return {kOutside, seen.y, seen.x};
        case CarSide::Front: return {seen.x, seen.y, kOutside};
        case CarSide::Back: return {seen.x, seen.y, -kOutside};
        case CarSide::Top: return {seen.x, kOutside, seen.y};
    }
    return {};
}

// side is 1 or -1. Points and direction are mirrored together, so that a flank's line still runs
// towards the car on the left.
void AddSeam(Skin& skin, const CarSeam& seam, float side) {
    const Vector3 mirrored{side, 1, 1};
    List<Vector3> points;
    for (Vector2 p : Rounded(seam.points)) points.push_back(Outside(seam.from, p) * mirrored);
    skin.AddLine(static_cast<int>(seam.part), points, Inwards(seam.from) * mirrored, seam.width);
}

constexpr float kWellDepth = 0.6f;  // how near to the middle the wheels' wells reach

}  // namespace

// Measured on the box around the corners: a strip of 0.5 by 0.03 gives 0.03. With a cell of 0.1,
// Build leaves out whatever is below 0.04.
float CarMark::Size() const {
    Vector2 low = outline.at(0), high = low;
    for (Vector2 corner : outline) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return std::min(high.x - low.x, high.y - low.y);
}

// What one sees behind the wheels: from the skin's cut edge inwards, and a wall at the end.
void CarBodyMesh::AddWells(const Solid& solid) {
    // Appends to copies of what the skin has put into the mesh, so it must run after AddTo. The
    // wells become part of the grille.
    std::vector<Vector3> positions = Positions(), normals = Normals();
    std::vector<Vector4> uvs = Uvs();
    std::vector<uint32_t> triangles = Parts().at(static_cast<size_t>(CarPart::Grille)).indices;
    constexpr int kSteps = 24;
    for (float axle : {frontAxle, rearAxle})
        for (float side : {-1.f, 1.f}) {
            auto add = [&](Vector3 place, Vector3 normal) {
                positions.push_back(place), normals.push_back(normal), uvs.push_back({});
                return static_cast<uint32_t>(positions.size() - 1);
            };
            auto triangle = [&](uint32_t a, uint32_t b, uint32_t c) {
                // Mirroring a well turns its triangles round; swapping two corners on one side
                // makes up for it.
                if (side > 0) std::swap(b, c);
                triangles.insert(triangles.end(), {a, b, c});
            };
            const uint32_t middle = add({side * kWellDepth, axleHeight, axle}, {side, 0, 0});
            uint32_t before = 0;
            for (int i = 0; i <= kSteps; ++i) {
                // Half a turn over the wheel, and 0.5 rad more at each end, so that the arc goes
                // on below the axle.
                const float angle = Lerp(-0.5f, kPi + 0.5f, static_cast<float>(i) / kSteps);
                const Vector3 out{0, std::sin(angle), std::cos(angle)};
                // Starts 4 mm beyond the hole's radius, with a positive x for both sides, and
                // moves out by 2 mm at a time until it is just under the skin. A greater cell
                // stops it deeper: 0.0027 m for a cell of 0.045, 0.006 m for 0.1. It gives up at x
                // = 1.2.
                Vector3 edge = Vector3{kWellDepth, axleHeight, axle} + out * (archRadius + 0.004f);
                edge.y = std::max(edge.y, GetBounds().Low().y + 0.03f);
                while (edge.x < 1.2f && solid(edge) < -std::max(0.002f, cell * 0.06f)) edge.x += 0.002f;
                const Vector3 inner{side * kWellDepth, edge.y, edge.z};
                // Lamps throw no shadows: one on the car's other side must not reach it.
                const Vector3 towards = (Vector3::Right() * side - out * 0.35f).Normalized();
                // Three vertices a step: the edge, the inner place, and the inner place again with
                // the end wall's normal, which keeps that corner sharp. The offsets 1 and 2 in the
                // triangles rely on this order.
                const uint32_t at = add({side * edge.x, edge.y, edge.z}, towards);
                add(inner, towards), add(inner, {side, 0, 0});
                if (i > 0)
                    triangle(before, at, at + 1), triangle(before, at + 1, before + 1), triangle(middle, before + 2, at + 2);
                before = at;
            }
        }
    SetPositions(std::move(positions));
    SetNormals(std::move(normals));
    SetUvs(0, std::move(uvs));
    SetPart(static_cast<int>(CarPart::Grille), std::move(triangles));
}

void CarBodyMesh::OnLoaded() {
    if (like) {
        // Seams, tolerance and hasFloor are not taken over, nor is cell; they remain this body's
        // own.
        body = like->body, cabin = like->cabin, glazing = like->glazing, marks = like->marks, mirror = like->mirror;
        frontAxle = like->frontAxle, rearAxle = like->rearAxle, axleHeight = like->axleHeight;
        archRadius = like->archRadius, archReach = like->archReach, sill = like->sill;
    }
    MakeOnce(Size(), [this] { Build(); });
}

// As the outlines say it.
Bounds CarBodyMesh::Size() const {
    const Outline lower(body.side, 3), upper(cabin.side, 3);
    // 0.11 is the mirror's half width in ToMirror. By default 0.93 + 0.11 = 1.04 exceeds
    // archReach, so the mirrors set the width.
    const float side = std::max(archReach, mirror.x > 0 ? mirror.x + 0.11f : 0);
    return Bounds::Between({-side, lower.Low().y, lower.Low().x}, {side, upper.High().y, lower.High().x});
}

void CarBodyMesh::Build() {
    const WholeCar car(*this, true);
    const Form &lower = car.lower, &upper = car.upper;
    // A reference spares a copy of the outlines and their tables; car lives until Build ends.
    const Solid whole = std::cref(car);
    Bounds bounds = lower.GetBounds();
    bounds.Include(upper.GetBounds());
    bounds.Include(Vector3{std::max(archReach, mirror.x > 0 ? mirror.x + 0.12f : 0), 0.5f, 0});
    // Two cells of room on each side keep the surface away from the faces of the box.
    bounds.extents += Vector3::One() * cell * 2;

    Skin skin(whole, bounds, cell);
    // Cuts round both axles at once, but leaves what is nearer to the middle than kWellDepth.
    // AddWells lines the holes with the same radius and depth.
    skin.Remove([&](Vector3 p) { return std::max(car.ToAxle(p) - archRadius, kWellDepth - std::abs(p.x)); });
    if (!hasFloor) skin.Paint(Skin::kRemoved, [&](Vector3 p) { return p.y - lower.GetBounds().Low().y - 0.012f; });
    // Painted before marks and windows, so that these can cover it.
    skin.Paint(static_cast<int>(CarPart::Trim), [&](Vector3 p) { return p.y - sill; });
    const bool coarse = cell > 0.09f;  // what is smaller than a triangle is left out
    const auto paint = [&](const CarMark& mark) {
        if (coarse && mark.Size() < cell * 0.4f) return;
        const Solid region = Region(mark, lower.GetBounds());
        if (mark.border > 0 && !coarse)
            skin.Paint(static_cast<int>(CarPart::Trim), [&](Vector3 p) { return region(p) - mark.border; });
        // A coarse skin gets neither borders nor depths.
        skin.Paint(static_cast<int>(mark.part), region, coarse ? Vector3() : Inwards(mark.from) * mark.depth);
    };
    // The second colour is paint too: windows, lamps and openings are cut out of both.
    for (const CarMark& mark : marks)
        if (mark.part == CarPart::Accent) paint(mark);
    if (glazing.pillar > 0) Glaze(skin, car);
    for (const CarMark& mark : marks)
        if (mark.part != CarPart::Accent) paint(mark);
    if (tolerance > 0) skin.Thin(tolerance);
    skin.MoveLayers(static_cast<int>(CarPart::Grille));
    for (const CarSeam& seam : seams)
        for (float side : {-1.f, 1.f}) AddSeam(skin, seam, side);
    Clear();
    // Makes eight parts even if some stay empty, so that each keeps its material's place and
    // Grille and Plate can be looked up later.
    SetPartCount(static_cast<int>(CarPart::Plate) + 1);
    skin.AddTo(*this, axleHeight + 0.2f);
    // The wells add vertices, so they come before the steps that write a value for each vertex.
    // AddCabin changes only z and w of the first channel and SpreadPlate only x and y, so neither
    // undoes the other.
    AddWells(whole);
    AddCabin();
    AddLiveryChannel();
    SpreadPlate();
}

// The shader of the windows draws seats behind them: it learns where the side windows begin, and where the front seats stand.
void CarBodyMesh::AddCabin() {
    // A belt of 0 means that no corner was met yet. Side glass with its lowest corner at y = 0.95
    // and its foremost at z = 0.7 gives z = 0.95 and w = -0.45. Only marks count here, not the
    // glazing.
    float belt = 0, front = 0;
    for (const CarMark& mark : marks)
        if (mark.part == CarPart::Glass && mark.from == CarSide::Left)
            for (Vector2 corner : mark.outline)
                belt = belt == 0 ? corner.y : std::min(belt, corner.y), front = std::max(front, corner.x);
    std::vector<Vector4> uvs = Uvs();
    for (Vector4& uv : uvs) uv.z = belt, uv.w = front - 1.15f;
    SetUvs(0, std::move(uvs));
}

// The second texture channel lays the skin out flat like a hide, as it is seen from a line on the ground below the car.
// It follows from a place alone, so a livery fits every level of detail.
void CarBodyMesh::AddLiveryChannel() {
    constexpr float kEnds = 1.1f;  // m of nose and tail that are seen from the line's ends
    const float middle = GetBounds().center.z, half = GetBounds().extents.z - kEnds;
    std::vector<Vector4> uvs;
    for (Vector3 place : Positions()) {
        // Between the ends a place is seen from the point of the line level with it, so out has
        // only an x. Beyond them it is seen from the line's end, and out turns towards nose or
        // tail.
        const float along = Clamp(place.z - middle, -half, half);
        const Vector2 out{place.x, place.z - middle - along};
        // The angle from straight up, as a share of a right angle: x = 0.9 at y = 0.9 is 45
        // degrees, so 0.5, and the first coordinate becomes 0.75.
        const Vector2 spread = out.Normalized() * (std::atan2(out.Length(), place.y) / (kPi / 2));
        uvs.push_back({0.5f + spread.x / 2, 0.5f + (along + spread.y * kEnds) / (2 * (half + kEnds)), 0, 0});
    }
    SetUvs(1, std::move(uvs));
}

List<Vector3> CarBodyMesh::SurfaceAt(CarSide from, const List<Vector2>& seen) const {
    // Tables would cost more time than these few questions save.
    const WholeCar car(*this, false);
    List<Vector3> places;
    for (Vector2 point : seen) {
        Vector3 at = Outside(from, point);
        // Goes forward by the distance to the skin, which shrinks on the way: from x = 3.2 with
        // 2.3 m to go, the first step leads to 0.9. It stops within 2 mm of the skin, or when the
        // way grows so long that the car was missed.
        for (int step = 0; step < 40; ++step) {
            const float there = car(at);
            if (there < 0.002f || there > kOutside * 2) break;
            at += Inwards(from) * there;
        }
        // A miss adds its last place too, so the results match the questions in number and order.
        places.push_back(at);
    }
    return places;
}

List<Vector3> CarBodyMesh::SillsAlong(const List<Ray>& ways) const {
    constexpr float kAboveBody = 0.03f, kNearEnough = 0.002f;
    const WholeCar car(*this, false);
    // Starts above the whole body and sinks until the body is 0.03 m away; the height that came in
    // is overwritten.
    const auto aboveBody = [&](Vector3 at) {
        at.y = car.lower.GetBounds().High().y + kAboveBody;
        for (int step = 0; step < 4; ++step) at.y -= car.lower(at) - kAboveBody;
        return at;
    };
    List<Vector3> sills;
    for (const Ray& way : ways) {
        Vector3 at = aboveBody(way.origin);
        // Inside the cabin the distance is below 0, so subtracting it goes forward, by as much as
        // the cabin's skin is away. The body's height changes on the way, hence the new descent
        // after each step. A start outside the cabin is left where it is.
        for (int step = 0; step < 40 && car.upper(at) < -kNearEnough; ++step) at = aboveBody(at - way.direction * car.upper(at));
        sills.push_back(at);
    }
    return sills;
}

// A plate's picture fills it.
void CarBodyMesh::SpreadPlate() {
    const std::vector<uint32_t>& plate = Parts().at(static_cast<size_t>(CarPart::Plate)).indices;
    if (plate.empty()) return;
    // Begins as a box without size at the first corner, so that the origin is not counted in.
    Bounds all{Positions()[plate[0]], {}};
    for (uint32_t at : plate) all.Include(Positions()[at]);
    std::vector<Vector4> uvs = Uvs();
    for (uint32_t at : plate) {
        const Vector3 place = Positions()[at] - all.Low();
        // On a plate 0.5 m wide, a vertex 0.125 m from its low edge gets 0.25. The value follows
        // from the place alone, so vertices shared by triangles may be written repeatedly.
        uvs[at].x = place.x / all.Size().x, uvs[at].y = place.y / all.Size().y;
    }
    SetUvs(0, std::move(uvs));
}
