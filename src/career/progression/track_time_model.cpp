/*
 * Estimates the time, and on request the average trap speed, of a computer driver on a track. The
 * AiSeconds overloads get a TrackTimeGeometry, either passed in or kept per track, and hand it to
 * Walk, which moves the car step by step with power and drag interpolated from the reference cars.
 * Walk knows nothing of traffic density; the callers apply that multiplier to its result. The
 * geometry must have been built with the same stepMeters that Walk uses, because both count in
 * steps.
 */
#include "career/progression/track_time_model.h"

#include <numeric>

#include "career/track.h"

DESCRIBE(ReferenceCar) {
    FIELD(VehiclePoint);
    FIELD(Power);
    FIELD(Drag);
    FIELD(Car);
}
DESCRIBE(DensityFactor) {
    FIELD(Density);
    FIELD(Multiplier);
    FIELD(Measured);
}
DESCRIBE(CalibrationSource) {
    FIELD(Folder);
    FIELD(RoutesFile);
    FIELD(ExcludedTracks);
}
DESCRIBE(TrackTimeModel_SO) {
    FIELD(calibration);
    FIELD(stepMeters);
    FIELD(windowSteps);
    FIELD(windowMeters);
    FIELD(maxAcceleration);
    FIELD(braking);
    FIELD(minSpeedSquared);
    FIELD(startSpeedKmh);
    FIELD(timingOffsetMeters);
    FIELD(grip);
    FIELD(trafficReferenceKmh);
    FIELD(trafficK);
    FIELD(trafficSpeed);
    FIELD(trafficExponent);
    FIELD(startLossSeconds);
    FIELD(startLossPerKiloPoint);
    FIELD(aiSigmaRatio);
    FIELD(referenceCars);
    FIELD(densityFactors);
    FIELD(calibrationSources);
}

float TrackTimeModel_SO::AiSeconds(const Ref<Track_SO>& track, float vehiclePoint, TrafficDensity density) {
    return AiSeconds(Geometry(track), track->name, vehiclePoint, density);
}

float TrackTimeModel_SO::AiSeconds(const TrackTimeGeometry& geometry, std::string_view routeName, float vehiclePoint,
                                   TrafficDensity density) const {
    // The multiplier stretches the whole result, the start loss included.
    return static_cast<float>(Walk(geometry, routeName, vehiclePoint).seconds * DensityMultiplier(density));
}

TrackTimeModel_SO::TrapRun TrackTimeModel_SO::AiSeconds(const Ref<Track_SO>& track, float vehiclePoint, TrafficDensity density,
                                                        int trapCount, float startMarginMeters) {
    return AiSeconds(Geometry(track), track->name, vehiclePoint, density, trapCount, startMarginMeters);
}

TrackTimeModel_SO::TrapRun TrackTimeModel_SO::AiSeconds(const TrackTimeGeometry& geometry, std::string_view routeName,
                                                        float vehiclePoint, TrafficDensity density, int trapCount,
                                                        float startMarginMeters) const {
    // The average below divides by trapCount.
    if (trapCount < 1) throw std::out_of_range("trapCount: [TrackTimeModel_SO] en az bir trap olmalı.");
    const WalkResult walk = Walk(geometry, routeName, vehiclePoint, TrapPoints(geometry, trapCount, startMarginMeters));
    const double average = std::accumulate(walk.trapSpeeds.begin(), walk.trapSpeeds.end(), 0.0) / trapCount;
    const float slowed = DensityMultiplier(density);
    // Density slows times and speeds alike: a multiplier of 1.17 makes the time 1.17 times as long
    // and divides the trap average by 1.17. The factor 3.6 turns m/s into km/h.
    return {static_cast<float>(walk.seconds * slowed), static_cast<float>(average * 3.6 / slowed)};
}

const TrackTimeGeometry& TrackTimeModel_SO::Geometry(const Ref<Track_SO>& track) {
    const auto kept = geometries.find(track);
    // The route is compared point by point with the copy kept beside the geometry, so an edited
    // route is noticed without anyone having to clear the map.
    if (kept != geometries.end() && kept->second.route == track->aiRoute) return kept->second.geometry;
    if (track->aiRoute.Count() < 2)
        throw std::logic_error(
            "[TrackTimeModel_SO] " + track->name +
            ": AI rotası yok. Quenbrel > Race > Pist Rota Verisini Yenile (Free Mode pistinde süre hedefi olmaz).");
    // A changed route overwrites the track's entry in place, so a reference handed out earlier
    // then shows the new geometry. Adding other tracks does not invalidate it, as an unordered_map
    // keeps its elements where they are.
    return geometries.insert_or_assign(track, Kept{track->aiRoute, Geometry(track->aiRoute, track->name)}).first->second.geometry;
}

TrackTimeGeometry TrackTimeModel_SO::Geometry(std::span<const Vector2> route, std::string_view routeName) const {
    if (route.size() < 2) throw std::logic_error(Format("[TrackTimeModel_SO] {0}: rotada en az iki nokta olmalı.", routeName));
    return {route, stepMeters, windowSteps, windowMeters, grip, braking};
}

// A density without a row throws instead of passing as a multiplier of 1. With duplicate rows the
// first one counts.
const DensityFactor& TrackTimeModel_SO::FactorOf(TrafficDensity density) const {
    const auto factor = std::ranges::find(densityFactors, density, &DensityFactor::Density);
    if (factor == densityFactors.end())
        throw std::logic_error(Format("[{0}] {1} yoğunluğunun çarpanı yok.", "TrackTimeModel_SO", density));
    return *factor;
}

// Spreads the traps evenly after the margin, the last one at the finish. With 2167 m of route, an
// offset of 167, a margin of 200 and 3 traps, they lie at 967, 1567 and 2167 m, which are steps
// 193, 313 and 433 at 5 m each.
List<int> TrackTimeModel_SO::TrapPoints(const TrackTimeGeometry& geometry, int trapCount, float startMarginMeters) const {
    const double timed = geometry.LengthMeters - timingOffsetMeters;
    // On a short track the margin would eat up most of the way, so it becomes a quarter of it: 75
    // m instead of 200 when 300 m are timed.
    const double margin = timed < 2 * startMarginMeters ? timed / 4 : startMarginMeters;
    List<int> points;
    for (int trap = 1; trap <= trapCount; ++trap) {
        const double along = (timed - margin) * trap / trapCount + margin + timingOffsetMeters;
        // Walk visits steps 1 to Steps - 1; a trap outside them would never be reached and would
        // keep a speed of 0.
        points.push_back(Clamp(RoundToInt(along / stepMeters), 1, geometry.Steps - 1));
    }
    return points;
}

// Needs at least one reference car, and the cars in order of rising VehiclePoint. Points beyond
// either end get the value of the end car, without extrapolation. In between the value is linear:
// 1191 lies halfway from 1000 to 1382, so a power between 91 and 194 becomes 142.5.
double TrackTimeModel_SO::Interpolate(float vehiclePoint, float ReferenceCar::*value) const {
    if (vehiclePoint <= referenceCars[0].VehiclePoint) return referenceCars[0].*value;
    if (vehiclePoint >= referenceCars.back().VehiclePoint) return referenceCars.back().*value;
    for (int i = 1; i < referenceCars.Count(); ++i) {
        const ReferenceCar &below = referenceCars[i - 1], &above = referenceCars[i];
        if (vehiclePoint <= above.VehiclePoint)
            return std::lerp(double{below.*value}, above.*value,
                             InverseLerp(below.VehiclePoint, above.VehiclePoint, vehiclePoint));
    }
    throw std::logic_error("[TrackTimeModel_SO] referans araba tablosu VP'ye göre sıralı değil.");
}

double TrackTimeModel_SO::TrafficFactor(double speed) const {
    // Without the lower bound of 0, a speed below trafficSpeed would raise a negative number to a
    // fractional power, which gives NaN. At 100 km/h above trafficSpeed the excess is 1 and the
    // factor 1 + trafficK.
    const double excess = std::max(0.0, (speed - trafficSpeed) / (trafficReferenceKmh / 3.6));
    return 1 + trafficK * std::pow(excess, trafficExponent);
}

TrackTimeModel_SO::WalkResult TrackTimeModel_SO::Walk(const TrackTimeGeometry& geometry, std::string_view routeName,
                                                      float vehiclePoint, const List<int>& trapPoints) const {
    const int firstTimed = RoundToInt(timingOffsetMeters / stepMeters);
    // Makes sure that at least one step is timed.
    if (firstTimed >= geometry.Steps - 1)
        throw std::logic_error(Format("[{0}] {1}: rota ({2:0} m) zamanlama başlangıcından ({3} m) kısa.", "TrackTimeModel_SO",
                                      routeName, geometry.LengthMeters, timingOffsetMeters));
    const double power = Interpolate(vehiclePoint, &ReferenceCar::Power), drag = Interpolate(vehiclePoint, &ReferenceCar::Drag);

    // The start loss is the initial time: at 1382 points it is 2.653 - 0.382 * 2.444, about 1.72
    // s.
    WalkResult result{startLossSeconds + (vehiclePoint - 1000.0) * startLossPerKiloPoint / 1000, List<double>(trapPoints.size())};
    // Bends limit the speed that the car carries on; braking for them only the one that counts.
    double carried = startSpeedKmh / 3.6;
    double counted = std::min(carried, geometry.BrakeEnvelope[0]);
    for (int step = 1; step < geometry.Steps; ++step) {
        // Constant power gives less acceleration the faster the car goes. With power 194 and drag
        // 0.0003162, 50 m/s leaves 3.88 - 0.79 = 3.09 m/s², while at 20 m/s the 9.57 is capped by
        // maxAcceleration.
        const double acceleration = std::min<double>(maxAcceleration, power / carried - drag * carried * carried);
        // Speed squared grows by twice the acceleration times the distance. The minimum keeps the
        // root real and the car moving when drag outweighs power.
        const double squared = std::max<double>(minSpeedSquared, carried * carried + 2 * acceleration * stepMeters);
        carried = std::min(geometry.CornerLimits[step], std::sqrt(squared));
        const double before = std::exchange(counted, std::min(carried, geometry.BrakeEnvelope[step]));
        const double mean = (before + counted) / 2;
        // The steps before the clock starts are driven but not timed, so the car arrives there at
        // a realistic speed. An offset of 167 m is step 33, so the first stretch timed is the one
        // from 33 to 34.
        if (step > firstTimed) result.seconds += stepMeters / mean * TrafficFactor(mean);
        // Goes through all traps, since rounding can put several on the same step.
        for (int trap = 0; trap < trapPoints.Count(); ++trap)
            if (trapPoints[trap] == step) result.trapSpeeds[trap] = counted / TrafficFactor(counted);
    }
    return result;
}
