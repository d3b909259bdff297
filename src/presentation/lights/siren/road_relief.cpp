/*
 * Turns scattered road measurements into a height for any place around the car. Resolve drops
 * samples that are too steep to be road, working outwards from the centre, and fills their places
 * from a plane through the rest; HeightAt then blends between the stored heights. The radius must
 * be set before either is called, as both scale by it.
 */
#include "presentation/lights/siren/road_relief.h"

namespace {

using PlaneColumn = std::array<double, 3>;

double Determinant(const PlaneColumn& a, const PlaneColumn& b, const PlaneColumn& c) {
    return a[0] * (b[1] * c[2] - b[2] * c[1]) - a[1] * (b[0] * c[2] - b[2] * c[0]) + a[2] * (b[0] * c[1] - b[1] * c[0]);
}

}  // namespace

// Sample 5 and 6 both give direction 2, which is 90 degrees or straight right; the odd one lies at
// half the radius, the even one at the whole.
Vector3 RoadRelief::Offset(int sample) const {
    if (sample == 0) return {};
    const float angle = static_cast<float>((sample - 1) / 2) * 2 * kPi / Directions;
    return Vector3{std::sin(angle), 0, std::cos(angle)} * (sample % 2 == 1 ? radius / 2 : radius);
}

void RoadRelief::Resolve(const std::array<std::optional<float>, Samples>& found, float restY) {
    constexpr float kMostBelowCar = 1.5f;  // m
    Flags valid;
    valid[0] = found[0] && std::abs(*found[0] - restY) < kMostBelowCar;
    heights[0] = valid[0] ? *found[0] : restY;
    for (int sample = 1; sample < Samples; ++sample) {
        // An odd sample is judged against the centre, an even one against the sample before it, so
        // the inner height is always settled first. With a radius of 20 m the two may differ by
        // 2.5 m.
        const float inwards = heights[sample % 2 == 1 ? 0 : sample - 1];
        valid[sample] = found[sample] && std::abs(*found[sample] - inwards) <= MaxSlope * radius / 2;
        // A dropped sample borrows the inner height, so that the next one outwards has something
        // to be judged by. It keeps this height if no plane is found.
        heights[sample] = valid[sample] ? *found[sample] : inwards;
    }
    const std::optional<Vector3> plane = FitPlane(valid);
    for (int sample = 0; plane && sample < Samples; ++sample)
        if (!valid[sample]) heights[sample] = plane->x + plane->y * Offset(sample).x + plane->z * Offset(sample).z;
}

// Least squares. The ridge keeps it level across samples that lie in one line.
std::optional<Vector3> RoadRelief::FitPlane(const Flags& valid) const {
    if (std::ranges::count(valid, true) < 3) return {};
    // The normal equations of height = a + b * x + c * z, solved below by Cramer's rule.
    std::array<PlaneColumn, 3> sums{};
    PlaneColumn known{};
    for (int sample = 0; sample < Samples; ++sample) {
        if (!valid[sample]) continue;
        const PlaneColumn terms{1, Offset(sample).x, Offset(sample).z};
        for (size_t row = 0; row < 3; ++row) {
            known[row] += terms[row] * heights[sample];
            for (size_t column = 0; column < 3; ++column) sums[column][row] += terms[row] * terms[column];
        }
    }
    // Only the slopes are damped; damping the first term too would pull the height towards 0.
    for (const size_t slope : {1, 2}) sums[slope][slope] += radius * radius * 0.001;
    const double whole = Determinant(sums[0], sums[1], sums[2]);
    if (std::abs(whole) < 1e-9) return {};
    const auto share = [&](double part) { return static_cast<float>(part / whole); };
    return Vector3{share(Determinant(known, sums[1], sums[2])),
                   Clamp(share(Determinant(sums[0], known, sums[2])), -MaxSlope, MaxSlope),
                   Clamp(share(Determinant(sums[0], sums[1], known)), -MaxSlope, MaxSlope)};
}

float RoadRelief::HeightAt(Vector3 offset) const {
    const float round = Repeat(std::atan2(offset.x, offset.z) / (2 * kPi) * Directions, Directions);
    // The remainder catches a round that comes out as exactly 8. Straight right gives 2, hence
    // heights[5] and heights[6], as in Offset.
    const int from = FloorToInt(round) % Directions, to = (from + 1) % Directions;
    const auto onRing = [&](int ring) {
        return Lerp(heights[2 * from + ring], heights[2 * to + ring], round - std::floor(round));
    };
    const float radial = offset.Flat().Length() / radius * 2;
    if (radial <= 1) return Lerp(heights[0], onRing(1), radial);
    // Counted in half radii, the outer ring is at 2. The slope between the rings goes on to 3, one
    // and a half radii out, and the height stays level from there.
    return LerpUnclamped(onRing(1), onRing(2), std::min(radial - 1, MaxExtrapolation));
}
