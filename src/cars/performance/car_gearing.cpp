/*
 * Turns tyre sizes into wheel radii and converts between engine speed, gearing and road speed with
 * one formula, solved in turn for the road speed, the final drive and the engine speed. The
 * functions that take a profile get the radius of its driven wheels first, and return no value
 * when a tyre they need cannot be read.
 */
#include "cars/performance/car_gearing.h"

#include <regex>

#include "cars/performance/performance_profile.h"

std::optional<float> CarTyreSize::TryGetRadiusMeters(const std::string& tyre) {
    static const std::regex metric(R"(\s*(?:P|LT|ST|T)?\s*(\d{3})\s*/\s*(\d{2})\s*Z?R[A-Z]?\s*(\d{2})\s*)", std::regex::icase);
    std::smatch found;
    if (!std::regex_match(tyre, found, metric)) return std::nullopt;
    const float widthMm = std::stof(found[1]), wallPercent = std::stof(found[2]), rimInches = std::stof(found[3]);
    // The radius is one sidewall, a percentage of the width, plus half the rim: "225/45 R18" gives
    // 101.25 mm + 228.6 mm, about 0.33 m.
    return (widthMm * wallPercent / 100 + rimInches * 25.4f * 0.5f) / 1000;
}

float CarGearing::SpeedAtRpmKmh(float engineRpm, float gearRatio, float finalDrive, float wheelRadius) {
    return engineRpm / (gearRatio * finalDrive) * wheelRadius * RpmToKmhPerMeterRadius;
}

float CarGearing::FinalDriveForSpeedKmh(float engineRpm, float gearRatio, float speedKmh, float wheelRadius) {
    return engineRpm / (gearRatio * speedKmh) * wheelRadius * RpmToKmhPerMeterRadius;
}

std::optional<float> CarGearing::TryGetDrivenTyreRadius(const CarPerformanceProfile_SO& profile) {
    const auto front = CarTyreSize::TryGetRadiusMeters(profile.frontTyre),
               rear = CarTyreSize::TryGetRadiusMeters(profile.rearTyre);
    if (profile.drivetrain == CarDrivetrain::FWD) return front;
    if (profile.drivetrain == CarDrivetrain::RWD) return rear;
    // With all wheels driven both sizes must be readable; one alone gives no value.
    return front && rear ? std::optional((*front + *rear) / 2) : std::nullopt;
}

std::optional<float> CarGearing::TryGetTopGearRedlineSpeedKmh(const CarPerformanceProfile_SO& profile) {
    const auto radius = TryGetDrivenTyreRadius(profile);
    if (profile.gearRatios.empty() || profile.finalDrive <= 0 || profile.redlineRpm <= 0 || !radius) return std::nullopt;
    return SpeedAtRpmKmh(profile.redlineRpm, profile.gearRatios.back(), profile.finalDrive, *radius);
}

std::optional<float> CarGearing::TryGetTopSpeedRpm(const CarPerformanceProfile_SO& profile, float finalDrive, float speedKmh,
                                                   float shiftUpRpm, float slipAllowance) {
    const auto radius = TryGetDrivenTyreRadius(profile);
    const List<float>& gears = profile.gearRatios;
    if (gears.empty() || finalDrive <= 0 || !radius) return std::nullopt;
    // Needs ratios that fall from the first gear on, so that the first match is the lowest gear.
    // The search leaves out the last gear, which is the answer when no lower one is fast enough,
    // even if it then turns above shiftUpRpm.
    const float ratio = *std::find_if(gears.begin(), gears.end() - 1, [&](float gear) {
        return speedKmh <= (1 - slipAllowance) * SpeedAtRpmKmh(shiftUpRpm, gear, finalDrive, *radius);
    });
    return speedKmh * ratio * finalDrive / (*radius * RpmToKmhPerMeterRadius);
}
