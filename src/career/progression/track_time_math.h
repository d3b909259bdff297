// The shape of a route, as far as it limits a car's speed.
#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

class TrackTimeMath {
public:
    static constexpr double Gravity = 9.81;
    static constexpr double MinPointGap = 0.05;       // m
    static constexpr double MinCurvature = 0.000001;  // 1/m

    struct Samples {
        List<double> xs, zs;
        double length = 0;  // m
    };
    static Samples Resample(std::span<const Vector2> route, double step);
    static List<double> WindowAngles(const Samples& samples, int windowSteps);
    static List<double> CornerLimits(const List<double>& angles, double grip, double windowMeters);
    static List<double> BrakeEnvelope(List<double> limits, double braking, double step);
};

// A value for each step along the route.
struct TrackTimeGeometry {
    TrackTimeGeometry(std::span<const Vector2> route, double step, int windowSteps, double windowMeters, double grip,
                      double braking);

    int Steps = 0;
    double LengthMeters = 0;
    List<double> Angles;         // radians that the way turns within the window ahead
    List<double> CornerLimits;   // m/s
    List<double> BrakeEnvelope;  // m/s from which every bend ahead can still be made
};
