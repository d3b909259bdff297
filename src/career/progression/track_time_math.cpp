/*
 * Turns a route into speed limits along it. The stages feed each other in the order in which the
 * TrackTimeGeometry constructor runs them: evenly spaced samples, the turn within a window ahead
 * of each, the speed that grip allows for that turn, and that speed lowered where a later bend has
 * to be braked for. An index means the same place in each list: that many steps from the start.
 */
#include "career/progression/track_time_math.h"

#include <numbers>

TrackTimeMath::Samples TrackTimeMath::Resample(std::span<const Vector2> route, double step) {
    struct Point {
        double x, z, along;
    };
    List<Point> points;
    for (const Vector2& at : route) {
        // Measured from the last point that was kept. Dropping near-duplicates leaves no segment
        // of length zero, which share would divide by.
        const double gap = points.empty() ? 0 : std::hypot(at.x - points.back().x, at.y - points.back().z);
        if (points.empty()) points.push_back({at.x, at.y, 0});
        else if (gap > MinPointGap) points.push_back({at.x, at.y, points.back().along + gap});
    }
    if (points.Count() < 2) throw std::invalid_argument("route: Rotada birbirinden ayrı en az iki nokta olmalı.");

    Samples samples;
    samples.length = points.back().along;
    // A length of 23 with a step of 5 gives 5 samples, at 0 to 20; the last 3 m get none, though
    // length includes them.
    const int count = FloorToInt(samples.length / step) + 1;
    for (int i = 0, segment = 0; i < count; ++i) {
        const double along = i * step;
        while (segment < points.Count() - 2 && points[segment + 1].along < along) ++segment;
        const Point &from = points[segment], &to = points[segment + 1];
        const double share = (along - from.along) / (to.along - from.along);
        samples.xs.push_back(std::lerp(from.x, to.x, share));
        samples.zs.push_back(std::lerp(from.z, to.z, share));
    }
    return samples;
}

List<double> TrackTimeMath::WindowAngles(const Samples& samples, int windowSteps) {
    const int count = samples.xs.Count();
    if (count < 2) throw std::invalid_argument("xs: En az iki adım noktası gerekli.");
    List<double> headings;  // they go on turning past a full circle
    for (int i = 0; i < count; ++i) {
        const int from = std::min(i, count - 2);
        const double heading = std::atan2(samples.xs[from + 1] - samples.xs[from], samples.zs[from + 1] - samples.zs[from]);
        // The remainder takes the shorter way round: from 3.1 to -3.1 is a turn of 0.08, not of
        // -6.2, so the heading goes on to 3.18.
        headings.push_back(i == 0 ? heading : headings.back() + std::remainder(heading - headings.back(), 2 * std::numbers::pi));
    }
    List<double> angles;
    // This is the net turn, so a left and an equal right within one window cancel out. Near the
    // end the window is cut off at the last sample.
    for (int i = 0; i < count; ++i) angles.push_back(std::abs(headings[std::min(i + windowSteps, count - 1)] - headings[i]));
    return angles;
}

List<double> TrackTimeMath::CornerLimits(const List<double>& angles, double grip, double windowMeters) {
    List<double> limits;
    // Speed is the root of grip acceleration over curvature: 0.33 rad within 33 m is 0.01 per
    // metre, which at 1.968 g allows 43.9 m/s. MinCurvature keeps a straight from dividing by
    // zero.
    for (double angle : angles) limits.push_back(std::sqrt(grip * Gravity / std::max(angle / windowMeters, MinCurvature)));
    return limits;
}

// Runs backwards because each limit builds on the next one, already lowered. Ahead of a 20 m/s
// bend, braking at 22 m/s² over 5 m allows the root of 220 + 400, so 24.9 m/s.
List<double> TrackTimeMath::BrakeEnvelope(List<double> limits, double braking, double step) {
    for (int i = limits.Count() - 2; i >= 0; --i)
        limits[i] = std::min(limits[i], std::sqrt(2 * braking * step + limits[i + 1] * limits[i + 1]));
    return limits;
}

TrackTimeGeometry::TrackTimeGeometry(std::span<const Vector2> route, double step, int windowSteps, double windowMeters,
                                     double grip, double braking) {
    const TrackTimeMath::Samples samples = TrackTimeMath::Resample(route, step);
    Steps = samples.xs.Count();
    LengthMeters = samples.length;
    Angles = TrackTimeMath::WindowAngles(samples, windowSteps);
    CornerLimits = TrackTimeMath::CornerLimits(Angles, grip, windowMeters);
    BrakeEnvelope = TrackTimeMath::BrakeEnvelope(CornerLimits, braking, step);
}
