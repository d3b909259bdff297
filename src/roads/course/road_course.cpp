/*
 * Lays a closed curve through a list of straights and bends. The legs are checked, the straights
 * stretched until the loop closes, and the lengths rounded to the grid; only then are headings and
 * heights sampled at each step, eased and summed into places. That order matters, as each stage
 * builds on the lengths the one before has settled. Lookups wrap the distance and blend between
 * neighbouring places.
 */
#include "roads/course/road_course.h"

namespace {

constexpr int kBendEasing = 4, kCrestEasing = 7;  // steps to either side over which a change is spread

float LengthOf(const RoadLeg& leg) { return leg.straight + std::abs(leg.bend) * kToRadians * leg.radius; }
Vector2 Heading(float degrees) { return {std::sin(degrees * kToRadians), std::cos(degrees * kToRadians)}; }

void CheckLegs(const List<RoadLeg>& legs) {
    float turned = 0;
    for (const RoadLeg& leg : legs) {
        // The equality refuses a leg that is both straight and bend, or neither. A bend without a
        // radius has no length and fails the second test.
        if ((leg.straight > 0) == (leg.bend != 0) || LengthOf(leg) < 2 * RoadCourse::kLegUnit)
            throw std::invalid_argument("each part of a road is a straight, or a bend with a radius, of 32 m or more");
        turned += leg.bend;
    }
    if (std::abs(std::abs(turned) - 360) > 0.01f)
        throw std::invalid_argument(Format("the bends add up to {0}, not to 360", turned));
}

// Changes the straights, each by as small a share as will do, until the road ends where it began.
void CloseLoop(List<RoadLeg>& legs) {
    Vector2 end, alongX, alongZ;  // the last two: how the end moves when the straights are pulled along an axis
    List<Vector2> directions;
    float heading = 0;
    for (const RoadLeg& leg : legs) {
        const Vector2 direction = Heading(heading + leg.bend / 2);
        // A bend moves the end by its chord, along the heading at its middle: 90 degrees at a
        // radius of 100 m give 141 m at 45 degrees.
        end += direction * (leg.straight + 2 * leg.radius * std::sin(std::abs(leg.bend) / 2 * kToRadians));
        alongX += direction * (leg.straight * direction.x);
        alongZ += direction * (leg.straight * direction.y);
        directions.push_back(direction);
        heading += leg.bend;
    }
    const float determinant = alongX.x * alongZ.y - alongZ.x * alongX.y;
    // Cramer's rule for the pull that moves the end by exactly -end. Bends have no straight, so
    // they add nothing to alongX and alongZ.
    const Vector2 pull = Vector2{alongZ.x * end.y - alongZ.y * end.x, alongX.y * end.x - alongX.x * end.y} / determinant;
    // Put as "not less" so that NaN is refused too, as when there are no straights to pull. The
    // bound also keeps each straight's change below 30 percent.
    if (!(pull.Length() < 0.3f))
        throw std::invalid_argument(
            Format("the road ends {0:0} m to the right of its beginning and {1:0} m ahead", end.x, end.y));
    for (size_t i = 0; i < legs.size(); ++i) legs[i].straight *= 1 + Dot(directions[i], pull);
}

// Each value as the mean of its neighbours. They go round, and grow by `eachRound` when they do.
List<float> Eased(const List<float>& values, int reach, float eachRound = 0) {
    const int count = values.Count();
    List<float> eased(count);
    for (int i = 0; i < count; ++i) {
        double sum = 0;
        // Headings grow by a full turn each round. Next to the first step, the last one's 359
        // degrees must count as -1, or the mean at the seam would be far off. The reach may not
        // exceed the count, or the index would turn negative.
        for (int at = i - reach; at <= i + reach; ++at)
            sum += values[(at + count) % count] + (at < 0 ? -eachRound : at >= count ? eachRound : 0);
        eased[i] = static_cast<float>(sum / (2 * reach + 1));
    }
    return eased;
}

}  // namespace

RoadCourse::RoadCourse(List<RoadLeg> legs) {
    CheckLegs(legs);
    CloseLoop(legs);
    MeasureLegs(legs);
    const List<float> headings = Headings(legs), heights = Heights(legs);

    const int count = StepCount();
    List<Vector2> points(count + 1);
    // The extra last point ought to fall on the first; where it lands instead is the gap to be
    // closed.
    for (int i = 0; i < count; ++i) points[i + 1] = points[i] + Heading(headings[i]) * kStep;
    places.resize(count);
    for (int i = 0; i < count; ++i) {
        // Rounding and easing have left a gap of a few metres: each step closes its share.
        const Vector2 point = points[i] - points[count] * (static_cast<float>(i) / static_cast<float>(count));
        places[i].position = {point.x, heights[i], point.y};
    }
    for (int i = 0; i < count; ++i) {
        // Taken from both neighbours across the seam, so the direction has the slope in it and
        // agrees with the eased positions.
        places[i].forward = (places[(i + 1) % count].position - places[(i + count - 1) % count].position).Normalized();
        places[i].right = Cross(Vector3::Up(), places[i].forward).Normalized();
    }
}

void RoadCourse::MeasureLegs(const List<RoadLeg>& legs) {
    float total = 0, passed = 0;
    for (const RoadLeg& leg : legs) total += LengthOf(leg);
    // A total of 1000 m becomes 21 beats, 1008 m, and each leg is scaled by 1.008.
    const float scale = std::round(total / kRhythm) * kRhythm / total;
    for (const RoadLeg& leg : legs) {
        passed += LengthOf(leg) * scale;
        // The running sum is rounded, not each length, so errors do not pile up: legs of 100 and
        // 100 m end at 96 and 208.
        legStarts.push_back(std::round(passed / kLegUnit) * kLegUnit);
    }
}

// Of each step, in degrees.
List<float> RoadCourse::Headings(const List<RoadLeg>& legs) const {
    List<float> headings;
    float heading = 0;
    for (int leg = 0; leg < legs.Count(); ++leg) {
        for (float at = LegStart(leg); at < LegEnd(leg); at += kStep)
            headings.push_back(heading + legs[leg].bend * InverseLerp(LegStart(leg), LegEnd(leg), at + kStep / 2));
        heading += legs[leg].bend;
    }
    return Eased(headings, kBendEasing, heading);
}

List<float> RoadCourse::Heights(const List<RoadLeg>& legs) const {
    float height = 0;
    // Leaves the last height that is given, or 0 if there is none.
    for (const RoadLeg& leg : legs) height = leg.height.value_or(height);  // it begins as high as it ends
    List<float> heights;
    for (int leg = 0; leg < legs.Count(); ++leg) {
        const float next = legs[leg].height.value_or(height);
        for (float at = LegStart(leg); at < LegEnd(leg); at += kStep)
            heights.push_back(Remap(at, LegStart(leg), LegEnd(leg), height, next));
        height = next;
    }
    // The first pass rounds off the corners between slopes, the second lets the change itself set
    // in gradually. Together they reach 112 m to either side.
    return Eased(Eased(heights, kCrestEasing), kCrestEasing);
}

RoadCourse::Place RoadCourse::At(float distance) const {
    const float steps = Repeat(distance, Length()) / kStep, share = steps - std::floor(steps);
    const Place &from = places[FloorToInt(steps) % places.Count()], &to = places[(FloorToInt(steps) + 1) % places.Count()];
    if (share == 0) return from;
    return {Lerp(from.position, to.position, share), Lerp(from.forward, to.forward, share).Normalized(),
            Lerp(from.right, to.right, share).Normalized()};
}

float RoadCourse::CurvatureAt(float distance) const {
    // The sine of the turn over 16 m, divided by those 16 m: a right bend of radius 100 m gives
    // about 0.01.
    return Dot(At(distance + kStep).forward, At(distance - kStep).right) / (2 * kStep);
}

int RoadCourse::LegAt(float distance) const {
    // The end of the last leg is left out of the search, so the result is always a leg. With
    // starts at 0 and 96, 95 gives leg 0 and 96 gives leg 1.
    const auto next = std::upper_bound(legStarts.begin(), legStarts.end() - 1, Repeat(distance, Length()));
    return static_cast<int>(next - legStarts.begin()) - 1;
}
