#pragma once

#include "career/catalogue/race_types.h"
#include "career/progression/track_time_math.h"
#include "engine/assets/asset.h"

class Track_SO;

struct ReferenceCar {
    float VehiclePoint = 0;
    float Power = 0;  // acceleration times speed, W/kg
    float Drag = 0;   // deceleration over the square of the speed, 1/m
    std::string Car;
};
struct DensityFactor {
    TrafficDensity Density = TrafficDensity::Low;
    float Multiplier = 1;
    bool Measured = false;
};
struct CalibrationSource {
    std::string Folder, RoutesFile;
    List<std::string> ExcludedTracks;
};

// How long a computer driver needs for a track: a point of mass with power, drag and grip is walked along the route.
class TrackTimeModel_SO : public DataAsset {
public:
    std::string calibration;  // a note on what the numbers were fitted to
    float stepMeters = 5;
    int windowSteps = 7;
    float windowMeters = 33;
    float maxAcceleration = 8;    // m/s²
    float braking = 22;           // m/s²
    float minSpeedSquared = 100;  // m²/s²
    float startSpeedKmh = 120;
    float timingOffsetMeters = 167;  // from the route's beginning to where the clock starts
    float grip = 1.968f;             // g
    // Above trafficSpeed (m/s), other cars cost time.
    float trafficReferenceKmh = 100, trafficK = 0.1876f, trafficSpeed = 68.64f, trafficExponent = 0.5624f;
    float startLossSeconds = 2.653f;
    float startLossPerKiloPoint = -2.444f;  // s for each 1000 vehicle points above 1000
    float aiSigmaRatio = 0.05f;
    List<ReferenceCar> referenceCars{{1000, 91, 0.0002981f, "Pessi L0"},         {1382, 194, 0.0003162f, "Marauder L0"},
                                     {1606, 201.7f, 0.0002588f, "Vortex Z L0"},  {2196, 349, 0.0001325f, "Ardente L0"},
                                     {2384, 365.4f, 0.0001107f, "Ardente L2.5"}, {2503, 386, 0.0000976f, "Ardente L5"}};
    List<DensityFactor> densityFactors{{TrafficDensity::Low, 1, true},
                                       {TrafficDensity::LowMedium, 1.08f, false},
                                       {TrafficDensity::Medium, 1.17f, true},
                                       {TrafficDensity::MediumHigh, 1.19f, false},
                                       {TrafficDensity::High, 1.24f, true}};
    List<CalibrationSource> calibrationSources;

    struct TrapRun {
        float seconds = 0;
        float trapAverageKmh = 0;
    };
    float AiSeconds(const Ref<Track_SO>& track, float vehiclePoint, TrafficDensity density);
    float AiSeconds(const TrackTimeGeometry& geometry, std::string_view routeName, float vehiclePoint,
                    TrafficDensity density) const;
    TrapRun AiSeconds(const Ref<Track_SO>& track, float vehiclePoint, TrafficDensity density, int trapCount,
                      float startMarginMeters);
    TrapRun AiSeconds(const TrackTimeGeometry& geometry, std::string_view routeName, float vehiclePoint, TrafficDensity density,
                      int trapCount, float startMarginMeters) const;

    const TrackTimeGeometry& Geometry(const Ref<Track_SO>& track);  // kept until the track has another route
    TrackTimeGeometry Geometry(std::span<const Vector2> route, std::string_view routeName) const;
    float DensityMultiplier(TrafficDensity density) const { return FactorOf(density).Multiplier; }
    bool IsDensityMeasured(TrafficDensity density) const { return FactorOf(density).Measured; }
    List<int> TrapPoints(const TrackTimeGeometry& geometry, int trapCount, float startMarginMeters) const;  // steps
    double Interpolate(float vehiclePoint, float ReferenceCar::*value) const;

    struct WalkResult {
        double seconds = 0;
        List<double> trapSpeeds;  // m/s
    };
    WalkResult Walk(const TrackTimeGeometry& geometry, std::string_view routeName, float vehiclePoint,
                    const List<int>& trapPoints = {}) const;

private:
    const DensityFactor& FactorOf(TrafficDensity density) const;
    double TrafficFactor(double speed) const;

    struct Kept {
        std::vector<Vector2> route;
        TrackTimeGeometry geometry;
    };
    std::unordered_map<Ref<Track_SO>, Kept> geometries;
};
