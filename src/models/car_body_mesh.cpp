#include "models/car_body_mesh.h"

#include "engine/routines/jobs.h"
#include "models/solid.h"

DESCRIBE_ENUM(CarPart, Paint, Glass, Trim, HeadLamps, TailLamps, Chrome, Grille, Plate);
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
DESCRIBE(CarBodyMesh) {
    FIELD(like).MayBeEmpty();
    FIELD(body);
    FIELD(cabin);
    FIELD(frontAxle);
    FIELD(rearAxle);
    FIELD(axleHeight);
    FIELD(archRadius);
    FIELD(archReach);
    FIELD(mirror);
    FIELD(marks);
    FIELD(seams);
    FIELD(sill);
    FIELD(cell);
}

namespace {

// Both halves of a car are alike: x is always taken as positive here.
class Form {
public:
    explicit Form(const CarForm& form)
        : form(form), side(form.side, 3), top(Outline::Mirrored(form.top, 3)), front(Outline::Mirrored(form.front, 3)) {
        Outline* outlines[] = {&side, &top, &front};
        ForRanges(std::size(outlines), 1, [&](size_t begin, size_t end) {
            for (size_t i = begin; i < end; ++i) outlines[i]->MakeTable();
        });
    }

    float operator()(Vector3 p) const {
        const float out = p.x / top.High().x, middle = (side.Low().x + side.High().x) / 2;
        const float y = p.y + form.crown * out * out, z = p.z + form.bow * out * out * Clamp((p.z - middle) * 2, -1, 1);
        const float a = side.QuickDistanceTo({z, y}), b = top.QuickDistanceTo({p.x, p.z}), c = front.QuickDistanceTo({p.x, p.y});
        return Common(Common(a, b, form.softness), c, form.softness);
    }
    Bounds GetBounds() const {
        return Bounds::Between({-top.High().x, side.Low().y, side.Low().x}, {top.High().x, side.High().y, side.High().x});
    }

private:
    const CarForm& form;
    Outline side, top, front;
};

Solid Region(const CarMark& mark, const Bounds& bounds) {
    const bool mirrored = !mark.outline.empty() && mark.outline[0].x == 0 && mark.from != CarSide::Left;
    auto outline = std::make_shared<Outline>(mirrored ? Outline::Mirrored(mark.outline, mark.smoothing)
                                                      : Outline(mark.outline, mark.smoothing));
    const float front = bounds.High().z - mark.reach, back = bounds.Low().z + mark.reach;
    return [outline, front, back, from = mark.from](Vector3 p) {
        const float x = std::abs(p.x);
        Vector2 seen;
        float behind = 0;
        switch (from) {
            case CarSide::Left: seen = {p.z, p.y}, behind = 0.3f - x; break;
            case CarSide::Front: seen = {x, p.y}, behind = front - p.z; break;
            case CarSide::Back: seen = {x, p.y}, behind = p.z - back; break;
            case CarSide::Top: seen = {x, p.z}, behind = 0.6f - p.y; break;
        }
        // From afar the way to the box around the outline is enough.
        const Vector2 low = outline->Low(), high = outline->High();
        const float box = std::max({low.x - seen.x, seen.x - high.x, low.y - seen.y, seen.y - high.y, behind});
        return box > 0.15f ? box : std::max(outline->DistanceTo(seen), behind);
    };
}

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
    for (const float reach : {0.1f, 0.035f}) {
        List<Vector2> next{line[0]};
        for (size_t i = 1; i + 1 < line.size(); ++i)
            for (const Vector2 towards : {line[i - 1], line[i + 1]}) {
                const Vector2 way = towards - line[i];
                next.push_back(line[i] + way * std::min(0.3f, reach / std::max(way.Length(), 1e-4f)));
            }
        next.push_back(line.back());
        line = std::move(next);
    }
    return line;
}

void AddSeam(Skin& skin, const CarSeam& seam, float side) {
    constexpr float kOutside = 3;
    List<Vector3> points;
    Vector3 direction;
    for (Vector2 p : Rounded(seam.points)) switch (seam.from) {
            case CarSide::Left: points.push_back({side * kOutside, p.y, p.x}), direction = {-side, 0, 0}; break;
            case CarSide::Front: points.push_back({side * p.x, p.y, kOutside}), direction = {0, 0, -1}; break;
            case CarSide::Back: points.push_back({side * p.x, p.y, -kOutside}), direction = {0, 0, 1}; break;
            case CarSide::Top: points.push_back({side * p.x, kOutside, p.y}), direction = {0, -1, 0}; break;
        }
    skin.AddLine(static_cast<int>(seam.part), points, direction, seam.width);
}

constexpr float kWellDepth = 0.6f;  // how near to the middle the wheels' wells reach

}  // namespace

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
                if (side > 0) std::swap(b, c);
                triangles.insert(triangles.end(), {a, b, c});
            };
            const uint32_t middle = add({side * kWellDepth, axleHeight, axle}, {side, 0, 0});
            uint32_t before = 0;
            for (int i = 0; i <= kSteps; ++i) {
                const float angle = Lerp(-0.5f, kPi + 0.5f, static_cast<float>(i) / kSteps);
                const Vector3 out{0, std::sin(angle), std::cos(angle)};
                Vector3 edge = Vector3{kWellDepth, axleHeight, axle} + out * (archRadius + 0.004f);
                edge.y = std::max(edge.y, GetBounds().Low().y + 0.03f);
                while (edge.x < 1.2f && solid(edge) < -std::max(0.002f, cell * 0.06f)) edge.x += 0.002f;
                const Vector3 inner{side * kWellDepth, edge.y, edge.z};
                const uint32_t at = add({side * edge.x, edge.y, edge.z}, -out);
                add(inner, -out), add(inner, {side, 0, 0});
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
        body = like->body, cabin = like->cabin, marks = like->marks, mirror = like->mirror;
        frontAxle = like->frontAxle, rearAxle = like->rearAxle, axleHeight = like->axleHeight;
        archRadius = like->archRadius, archReach = like->archReach, sill = like->sill;
    }
    MakeOnce(Size(), [this] { Build(); });
}

// As the outlines say it.
Bounds CarBodyMesh::Size() const {
    const Outline lower(body.side, 3), upper(cabin.side, 3);
    const float side = std::max(archReach, mirror.x > 0 ? mirror.x + 0.11f : 0);
    return Bounds::Between({-side, lower.Low().y, lower.Low().x}, {side, upper.High().y, lower.High().x});
}

void CarBodyMesh::Build() {
    const Form lower(body), upper(cabin);
    auto toAxle = [this](Vector3 p) {
        return std::min(std::hypot(p.z - frontAxle, p.y - axleHeight), std::hypot(p.z - rearAxle, p.y - axleHeight));
    };
    const Solid whole = [&](Vector3 given) {
        const Vector3 p{std::abs(given.x), given.y, given.z};
        float there = Melt(lower(p), upper(p), 0.05f);
        const float around = toAxle(p);
        if (archReach > 0) {
            // They sink into the bonnet towards the middle.
            const float within = std::max(0.82f * archReach - p.x, 0.f), rise = archRadius + 0.045f - 0.9f * within * within;
            there = Melt(there, Common(std::max({around - rise, 0.3f - p.x, sill - p.y}), p.x - archReach, 0.05f), 0.09f);
        }
        if (mirror.x > 0) {
            const Vector3 away = p - mirror;
            const float glass = (Vector3{away.x / 0.11f, away.y / 0.075f, away.z / 0.07f}.Length() - 1) * 0.07f;
            const Vector3 foot = away - Vector3{-0.13f, -0.05f, 0.02f} * Clamp01(-away.x / 0.13f);
            there = Melt(there, Melt(glass, foot.Length() - 0.022f, 0.03f), 0.02f);
        }
        return there;
    };
    Bounds bounds = lower.GetBounds();
    bounds.Include(upper.GetBounds());
    bounds.Include(Vector3{std::max(archReach, mirror.x > 0 ? mirror.x + 0.12f : 0), 0.5f, 0});
    bounds.extents += Vector3::One() * cell * 2;

    Skin skin(whole, bounds, cell);
    skin.Remove([&](Vector3 p) { return std::max(toAxle(p) - archRadius, kWellDepth - std::abs(p.x)); });
    skin.Paint(static_cast<int>(CarPart::Trim), [&](Vector3 p) { return p.y - sill; });
    const bool coarse = cell > 0.08f;  // what is smaller than a triangle is left out
    for (const CarMark& mark : marks) {
        if (coarse && mark.Size() < cell * 0.4f) continue;
        const Solid region = Region(mark, lower.GetBounds());
        if (mark.border > 0 && !coarse)
            skin.Paint(static_cast<int>(CarPart::Trim), [&](Vector3 p) { return region(p) - mark.border; });
        skin.Paint(static_cast<int>(mark.part), region, coarse ? Vector3() : Inwards(mark.from) * mark.depth);
    }
    skin.MoveLayers(static_cast<int>(CarPart::Grille));
    for (const CarSeam& seam : seams)
        for (float side : {-1.f, 1.f}) AddSeam(skin, seam, side);
    Clear();
    skin.AddTo(*this, axleHeight + 0.2f);
    AddWells(whole);
    AddCabin();
    SpreadPlate();
}

// The shader of the windows draws seats behind them: it learns where the side windows begin, and where the front seats stand.
void CarBodyMesh::AddCabin() {
    float belt = 0, front = 0;
    for (const CarMark& mark : marks)
        if (mark.part == CarPart::Glass && mark.from == CarSide::Left)
            for (Vector2 corner : mark.outline)
                belt = belt == 0 ? corner.y : std::min(belt, corner.y), front = std::max(front, corner.x);
    std::vector<Vector4> uvs = Uvs();
    for (Vector4& uv : uvs) uv.z = belt, uv.w = front - 1.15f;
    SetUvs(0, std::move(uvs));
}

// A plate's picture fills it.
void CarBodyMesh::SpreadPlate() {
    const std::vector<uint32_t>& plate = Parts().at(static_cast<size_t>(CarPart::Plate)).indices;
    if (plate.empty()) return;
    Bounds all{Positions()[plate[0]], {}};
    for (uint32_t at : plate) all.Include(Positions()[at]);
    std::vector<Vector4> uvs = Uvs();
    for (uint32_t at : plate) {
        const Vector3 place = Positions()[at] - all.Low();
        uvs[at].x = place.x / all.Size().x, uvs[at].y = place.y / all.Size().y;
    }
    SetUvs(0, std::move(uvs));
}
