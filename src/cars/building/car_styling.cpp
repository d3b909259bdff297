/*
 * Derives a car's full geometry from a few sketched numbers. Shape is the entry: it turns the side
 * line, widths and roof into outlines for body and cabin, and adds arches, windows, marks for
 * lamps and openings and, on request, the seams of doors and bonnet. Patches are described on the
 * right half and become marks through their corners. The helpers index and take extremes without
 * checks, so the line, roof, doors and lamp lists have to be filled, and widths needs five
 * entries.
 */
#include "cars/building/car_styling.h"

DESCRIBE(CarPatch) {
    FIELD(box);
    FIELD(slant);
    FIELD(outline);
    FIELD(smoothing);
    FIELD(from);
    FIELD(reach);
    FIELD(part);
    FIELD(depth);
}
DESCRIBE(CarStyling) {
    FIELD(wheelbase);
    FIELD(floor);
    FIELD(line);
    FIELD(widths);
    FIELD(sweep);
    FIELD(roundness);
    FIELD(shoulder);
    FIELD(flare);
    FIELD(roof);
    FIELD(cabinWidths);
    FIELD(taper);
    FIELD(pillar);
    FIELD(sideWindowEnd);
    FIELD(rearWindowEnd);
    FIELD(doors);
    FIELD(headLamps);
    FIELD(tailLamps);
    FIELD(intakes);
    FIELD(details);
}

namespace {

// Outlines are smoothed by a share of their sides. Further corners on the long ones keep the bends within `reach`.
List<Vector2> WithBendsOf(float reach, const List<Vector2>& corners) {
    // With a reach of 0.25, a side of 1 m gets further corners at 0.25 and 0.75, while one of 0.5
    // m stays as it is, being under 2.5 times the reach. The path is taken as open: the side from
    // last to first gets none.
    List<Vector2> all;
    for (size_t i = 0; i + 1 < corners.size(); ++i) {
        const Vector2 way = corners[i + 1] - corners[i], step = way.Normalized() * reach;
        all.push_back(corners[i]);
        if (way.Length() > reach * 2.5f) all.insert(all.end(), {corners[i] + step, corners[i + 1] - step});
    }
    all.push_back(corners.back());
    return all;
}

CarForm BodyOf(const CarStyling& car) {
    const float nose = car.Nose(), tail = car.Tail(), axle = car.wheelbase / 2, wide = car.HalfWidth();
    const float high = std::ranges::max(car.line, {}, &Vector2::y).y, narrow = wide - car.shoulder;
    const List<float>& at = car.widths;
    // Runs from the nose's foot along the line to the tail and back under the floor. The list ends
    // at nose - 0.5, so the side that closes it is just 0.2 m long and needs no further corners.
    List<Vector2> side{{nose - 0.3f, car.floor}};
    side.insert(side.end(), car.line.begin(), car.line.end());
    side.insert(side.end(), {{tail + 0.45f, car.floor}, {tail + 0.7f, car.floor}, {nose - 0.5f, car.floor}});
    // The top outline pairs half widths with z from nose to tail. Around each axle the width holds
    // for 0.3 m both ways, and the doors' width lies between axle - 0.8 and 0.8 - axle, so a
    // wheelbase of 1.6 m or less would put these points out of order.
    return {.side = WithBendsOf(car.roundness, side),
            .top = {{0, nose + 0.02f},
                    {at[0] * 0.55f, nose},
                    {at[0] * 0.88f, nose - car.sweep.x * 0.4f},
                    {at[0], nose - car.sweep.x},
                    {at[1], axle + 0.3f},
                    {at[1], axle - 0.3f},
                    {at[2], axle - 0.8f},
                    {at[2], 0.8f - axle},
                    {at[3], 0.3f - axle},
                    {at[3], -axle - 0.3f},
                    {at[4], tail + car.sweep.y * 1.4f},
                    {at[4] * 0.92f, tail + car.sweep.y * 0.3f},
                    {at[4] * 0.6f, tail - 0.01f},
                    {0, tail - 0.02f}},
            .front = {{0, car.floor - 0.05f},
                      {wide - 0.15f, car.floor - 0.05f},
                      {wide - 0.05f, car.floor + 0.05f},
                      {wide, high * 0.45f},
                      {wide + 0.005f, high * 0.68f},
                      {Lerp(wide, narrow, 0.3f), high * 0.85f},
                      {narrow, high},
                      {narrow - 0.1f, high + 0.1f},
                      {0, high + 0.15f}},
            .softness = 0.08f,
            .crown = 0.04f};
}

CarForm CabinOf(const CarStyling& car) {
    constexpr float kSunk = 0.25f;  // into the body
    const Vector2 first = car.roof[0], last = car.roof.back();
    const float belt = std::min(first.y, last.y), wide = car.cabinWidths.x, roof = car.RoofHeight();
    // The roof's end points are replaced by ones further along the slope of the glass, and the
    // outline goes on down into the body. So the cabin meets the body without a gap, even where
    // the belt is curved.
    List<Vector2> side{{first.x - 0.2f, belt - kSunk}, first + (first - car.roof[1]).Normalized() * 0.15f};
    side.insert(side.end(), car.roof.begin() + 1, car.roof.end() - 1);
    side.insert(side.end(), {last + (last - car.roof[car.roof.size() - 2]).Normalized() * 0.1f, {last.x + 0.1f, belt - kSunk}});
    // Half widths of 0.78 and 0.6 give 0.492 here, reached 0.25 m above the roof.
    const float above = car.cabinWidths.y - (wide - car.cabinWidths.y) * 0.6f;  // the flanks lean on beyond the roof
    // The bow is smaller where the cabin ends within 0.15 m of the tail. Bends are capped at 0.3,
    // however round the body is.
    return {.side = WithBendsOf(std::min(car.roundness, 0.3f), side),
            .top = {{0, first.x + 0.6f},
                    {wide, first.x + 0.6f},
                    {wide, first.x},
                    {wide + 0.02f, Lerp(first.x, last.x, 0.45f)},
                    {wide * car.taper, last.x},
                    {wide * car.taper * 0.9f, last.x - 0.5f},
                    {0, last.x - 0.5f}},
            .front = {{0, 0.2f},
                      {wide, 0.2f},
                      {wide + 0.01f, belt - 0.1f},
                      {wide, belt + 0.03f},
                      {car.cabinWidths.y, roof},
                      {above, roof + 0.25f},
                      {above, roof + 0.5f},
                      {0, roof + 0.5f}},
            .softness = 0.08f,
            .crown = 0.06f,
            .bow = last.x - car.Tail() < 0.15f ? 0.06f : 0.16f};
}

CarMark MarkOf(const CarPatch& patch, CarPart part, CarSide usually, Vector2 scale = {1, 1}) {
    const CarSide from = patch.from.value_or(usually);
    // A patch without its own reach gets one by the view it is seen from, with the front's by far
    // the largest.
    const float reach = patch.reach.value_or(from == CarSide::Front ? 0.75f : from == CarSide::Back ? 0.36f : 0.4f);
    return {part, from, patch.Corners(scale), patch.smoothing, reach, 0, patch.depth};
}

CarPatch SignalBelow(const CarPatch& lamp) {
    const auto [inner, outer] = std::ranges::minmax(lamp.Corners(), {}, &Vector2::x);
    // From the top a patch's y is the car's z, so this strip lies 2 to 7 cm ahead of the lamp
    // instead of below it.
    if (lamp.from == CarSide::Top)
        return {.box = {inner.x, lamp.box.w + 0.02f, outer.x, lamp.box.w + 0.07f}, .from = lamp.from, .reach = lamp.reach};
    // A lamp rising outwards leaves room below its outer end, so the strip moves up by 0.7 of the
    // slant. A lamp from x = 0.4 to 0.8, lowest at 0.6 and with a slant of 0.05, gets a strip from
    // 0.63 to 0.78 whose top begins at 0.621.
    const float below = std::ranges::min(lamp.Corners(), {}, &Vector2::y).y + std::max(lamp.slant, 0.f) * 0.7f - 0.014f;
    const float end = std::min(outer.x - 0.02f, 0.84f);
    return {.box = {std::max(inner.x, end - 0.15f), below - 0.032f, end, below}, .slant = lamp.slant * 0.3f};
}

List<CarMark> MarksOf(const CarStyling& car) {
    List<CarMark> marks;
    for (const CarPatch& detail : car.details) marks.push_back(MarkOf(detail, detail.part, CarSide::Left));
    for (const CarPatch& intake : car.intakes) {
        marks.push_back(MarkOf(intake, CarPart::Grille, CarSide::Front));
        // Replaces the patch's own depth, so one set on an intake has no effect.
        marks.back().depth = 0.04f;
    }
    // Every lamp gives two marks: the full patch, and a smaller one within it. Round ones shrink
    // evenly to stay round, the others more in height than in width.
    for (const CarPatch& lamp : car.headLamps) {
        const bool isRound = lamp.smoothing >= 3;
        marks.push_back(MarkOf(lamp, CarPart::Lens, CarSide::Front));
        marks.push_back(
            MarkOf(lamp, CarPart::HeadLamps, CarSide::Front, isRound ? Vector2{0.78f, 0.78f} : Vector2{0.86f, 0.55f}));
    }
    for (const CarPatch& lamp : car.tailLamps) {
        const bool isRound = lamp.smoothing >= 3;
        marks.push_back(MarkOf(lamp, CarPart::TailLamps, CarSide::Back));
        marks.push_back(MarkOf(lamp, CarPart::BrakeLamps, CarSide::Back, isRound ? Vector2{0.6f, 0.6f} : Vector2{0.84f, 0.5f}));
    }
    marks.push_back(MarkOf(car.FrontSignal(), CarPart::Signals, CarSide::Front));
    marks.push_back(MarkOf(car.RearSignal(), CarPart::Signals, CarSide::Back));
    return marks;
}

List<CarSeam> SeamsOf(const CarStyling& car, float archRadius) {
    // The z just ahead of the rear arch. With an arch of 0.355 and a wheelbase of 2.6 it is
    // -0.865, so a door edge at -1 keeps its top there while its foot moves forward to -0.865.
    const float sill = car.floor + 0.15f, rearArch = archRadius + 0.08f - car.wheelbase / 2;
    const auto clearOfArch = [&](float z) { return std::max(z, rearArch); };
    List<CarSeam> seams{{.points = {{car.doors[0] - 0.04f, sill}, {clearOfArch(car.doors.back()), sill}}}};
    for (size_t i = 0; i < car.doors.size(); ++i) {
        const float z = car.doors[i], top = car.BeltAt(z) - 0.06f, foot = i == 0 ? z - 0.04f : clearOfArch(z);
        seams.push_back({.points = {{z, top}, {z + 0.01f, top - 0.12f}, {foot + 0.02f, sill + 0.25f}, {foot, sill}}});
        // Edges after the first are the rear ones of their doors, and the handle lies just ahead
        // of them.
        if (i > 0) seams.push_back({.points = {{z + 0.1f, top - 0.1f}, {z + 0.26f, top - 0.105f}}, .width = 0.022f});  // a handle
    }
    const float hinge = car.roof[0].x, edge = car.widths[1] * 0.7f, lip = car.Nose() - 0.3f;
    // Drawn on the right half and ended at x = 0, where the mirrored half meets it.
    seams.push_back({CarSide::Top, {{edge, hinge - 0.05f}, {edge, hinge + 0.2f}, {edge * 0.72f, lip - 0.05f}, {0, lip}}});
    return seams;
}

}  // namespace

List<Vector2> CarPatch::Corners(Vector2 scale) const {
    List<Vector2> corners = outline;
    if (corners.empty()) corners = {{box.x, box.y}, {box.z, box.y + slant}, {box.z, box.w + slant}, {box.x, box.w}};
    const Vector2 middle = Middle();
    const bool isAcross = corners[0].x == 0;
    const float lean = outline.empty() ? slant / (box.z - box.x) : 0;
    for (Vector2& corner : corners) {
        // A band that begins at x = 0 is scaled from there and by a fifth of the change, 0.86
        // becoming 0.972, so that its halves still meet. Others shrink towards their middle.
        const float x = isAcross ? corner.x * Lerp(scale.x, 1, 0.8f) : middle.x + (corner.x - middle.x) * scale.x;
        // Heights are scaled from the slanted middle line, not from a level one, so a smaller box
        // stays parallel to its lamp. A box needs some width, since the lean divides by it.
        corner = {x, middle.y + lean * (x - middle.x) + (corner.y - middle.y - lean * (corner.x - middle.x)) * scale.y};
    }
    // Long patches keep their ends when they are smoothed.
    if (smoothing != 1) return corners;
    // A band stays open, as its last side lies in the car's middle. Other patches are closed by
    // repeating the first corner, so that the last side gets its bends too; the repeat is then
    // dropped.
    if (isAcross) return WithBendsOf(0.06f, corners);
    corners.push_back(corners[0]);
    corners = WithBendsOf(0.06f, corners);
    corners.pop_back();
    return corners;
}

Vector2 CarPatch::Middle() const {
    if (outline.empty()) return Vector2{box.x + box.z, box.y + box.w + slant} / 2;
    // The mean of the corners, not of the area, so corners close together pull it their way.
    return std::accumulate(outline.begin(), outline.end(), Vector2()) / static_cast<float>(outline.size());
}

float CarStyling::Nose() const { return std::ranges::max(line, {}, &Vector2::x).x; }
float CarStyling::Tail() const { return std::ranges::min(line, {}, &Vector2::x).x; }
float CarStyling::RoofHeight() const { return std::ranges::max(roof, {}, &Vector2::y).y; }

float CarStyling::BeltAt(float z) const {
    // The line may pass a z more than once, as at a steep nose, and the highest pass counts.
    // Stretches that run forward are skipped, and beyond nose or tail the result is 0.
    float highest = 0;
    for (size_t i = 0; i + 1 < line.size(); ++i)
        if (z <= line[i].x && z >= line[i + 1].x)
            highest = std::max(highest, Remap(z, line[i].x, line[i + 1].x, line[i].y, line[i + 1].y));
    return highest;
}

Vector3 CarStyling::Mirror() const {
    // Whichever lies further back: 0.42 m behind the windscreen's foot, or 0.15 m behind the first
    // door edge.
    const float z = std::min(roof[0].x - 0.42f, doors[0] - 0.15f);
    return {cabinWidths.x + 0.15f, BeltAt(z) + 0.06f, z};
}

CarPatch CarStyling::FrontSignal() const { return SignalBelow(headLamps[0]); }
CarPatch CarStyling::RearSignal() const { return SignalBelow(tailLamps[0]); }

void CarStyling::Shape(CarBodyMesh& mesh, float wheelRadius, bool withSeams) const {
    mesh.body = BodyOf(*this);
    mesh.cabin = CabinOf(*this);
    mesh.frontAxle = wheelbase / 2;
    mesh.rearAxle = -wheelbase / 2;
    mesh.axleHeight = wheelRadius;
    mesh.archRadius = wheelRadius + 0.045f;
    mesh.archReach = HalfWidth() + flare;
    mesh.sill = floor + 0.08f;
    mesh.mirror = Mirror();
    // With side windows ending at -0.9, a door edge at -0.3 gets a post and one at -0.8 none, as
    // it is within 0.15 m of the end. The first edge is skipped.
    mesh.glazing = {pillar, roof[1].x + 0.04f, roof[roof.size() - 2].x - 0.05f, rearWindowEnd, sideWindowEnd};
    // Where the windows end at a door anyway, no post is needed.
    std::copy_if(doors.begin() + 1, doors.end(), std::back_inserter(mesh.glazing.posts),
                 [&](float z) { return z > sideWindowEnd.x + 0.15f; });
    mesh.marks = MarksOf(*this);
    // Reads the arch radius set above, so it cannot move before it.
    if (withSeams) mesh.seams = SeamsOf(*this, mesh.archRadius);
}
