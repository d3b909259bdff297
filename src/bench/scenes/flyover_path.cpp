/*
 * Lays a closed lap through waypoints and finds the place at a given distance along it, using a
 * table of running distances with one entry more than there are points.
 */
#include "bench/scenes/flyover_path.h"

bool FlyoverPath::BuildPath(const std::vector<Vector3>& waypoints) {
    constexpr float kSamePlace = 0.1f, kShortestLap = 1;  // m
    points.clear();
    distances = {0};
    for (const Vector3& next : waypoints)
        if (points.empty() || Distance(points.back(), next) > kSamePlace) points.push_back(next);
    for (size_t i = 1; i <= points.size(); ++i)
        distances.push_back(distances.back() + Distance(points[i - 1], points[i % points.size()]));
    return Length() > kShortestLap;
}

// BuildPath must have answered true first, as this divides by the lap's length. Distances wrap
// both ways: on a lap of 100 m, -5 and 195 both mean 95.
Vector3 FlyoverPath::PointAt(float metres) const {
    const float at = Clamp(metres - Length() * std::floor(metres / Length()), 0, Length());
    const auto next = std::upper_bound(distances.begin() + 1, distances.end() - 1, at);
    const size_t from = static_cast<size_t>(next - distances.begin()) - 1;
    const float piece = *next - distances[from];
    return Lerp(points[from], points[(from + 1) % points.size()], piece > 1e-4f ? (at - distances[from]) / piece : 0);
}
