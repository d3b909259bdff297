/*
 * Makes the numbers for the simulated car from a data sheet, the settings and the upgrade levels.
 * Resolve rejects a faulty profile first, then chooses a mode; both modes start from the same
 * stock spec and build their torque curve from the same few figures. The legacy mode adds fixed
 * constants and accepts no upgrades. The current mode takes its constants from the settings,
 * raises the torque curve and lengthens the gearing for a higher top speed.
 */
#include "cars/performance/physics_resolver.h"

#include "cars/performance/car_gearing.h"
#include "cars/performance/physics_settings.h"
#include "cars/performance/profile_validator.h"
#include "engine/text/format.h"
#include "engine/text/words.h"

DESCRIBE_ENUM(CarPhysicsMode, Legacy0928, Current);

namespace {

using Resolver = CarPhysicsResolver;
using DataSheet = CarPerformanceProfile_SO;

// A plateau that is said to last beyond the power peak is cut there, which keeps the points of the
// torque curve in order.
float PlateauEndRpm(const DataSheet& car) { return std::min(car.torqueRpmEnd, car.powerRpm); }

float WheelResistance(const DataSheet& car, float coefficient) {
    return coefficient * car.massKg * Resolver::Gravity / Resolver::TorvexWheelResistanceScale;
}

// What both modes take from the sheet as it is.
CarPhysicsSpec StockSpec(const DataSheet& car, CarPhysicsMode mode) {
    CarPhysicsSpec spec;
    spec.Mode = mode;
    spec.CarName = car.realCarName;
    spec.MassKg = car.massKg;
    spec.Drivetrain = car.drivetrain;
    spec.GearRatios = car.gearRatios;
    spec.RedlineRpm = car.redlineRpm;
    // The current mode replaces both in Gearing; the legacy mode keeps them.
    spec.TargetTopSpeedKmh = spec.MaximumSpeedKmh = car.topSpeedStockKmh;
    // Without the sheet's airResistanceScale, which the current mode alone applies, in Chassis.
    spec.AirResistance = Resolver::GetAirResistance(car);
    spec.FrontGripMultiplier = spec.RearGripMultiplier = car.stockGripMultiplier;
    spec.BrakeDecelG = car.stockBrakeDecelG;
    return spec;
}

CarPhysicsSpec ResolveLegacy(const DataSheet& car) {
    constexpr float kIdleRpmFraction = 0.13f, kIdleTorqueFraction = 0.5f, kRedlinePowerFraction = 0.9f;
    CarPhysicsSpec spec = StockSpec(car, CarPhysicsMode::Legacy0928);
    spec.AutoFinalDrive = spec.KeepPrefabWheelRadius = true;
    spec.IdleRpm = car.redlineRpm * kIdleRpmFraction;
    // With a redline of 7000 rpm the legacy car shifts up at 6440 and down at 3010.
    spec.ShiftUpRpm = car.redlineRpm * 0.92f;
    spec.ShiftDownRpm = car.redlineRpm * 0.43f;
    spec.ShiftingTime = Resolver::GetLegacyShiftTime(car.transmissionType);
    spec.ClutchInertia = 0.5f;
    spec.PressClutchWhileShifting = true;
    spec.DownForce = 10;
    spec.RearBrakeMultiplier = 0.65f;
    spec.TcsSlipThreshold = spec.AbsSlipThreshold = 0.35f;
    spec.DrivetrainEfficiency = 1;
    spec.WheelResistance = WheelResistance(car, 0.015f);
    const auto curve = Resolver::BuildTorqueCurve(car, kIdleRpmFraction, kIdleTorqueFraction, kRedlinePowerFraction, 1);
    spec.TorqueCurveRpm = curve.rpm;
    spec.TorqueCurveNm = curve.nm;
    return spec;
}

// Each step fills its share of a spec of the current mode.
struct CurrentResolution {
    // Resolver::Resolve fills the first three members by position, and the initializers below read
    // them, so these three must stay first and in this order. The two references are not owned;
    // profile and settings must outlive the object.
    const DataSheet& car;
    const CarPhysicsSettings_SO& settings;
    CarUpgradeLevels levels;
    CarPhysicsSpec spec = StockSpec(car, CarPhysicsMode::Current);
    // Shares of the full effect of each line
    float topSpeed = settings.GetUpgradeFraction(levels.TopSpeed);
    float acceleration = settings.GetUpgradeFraction(levels.Acceleration);
    float handling = settings.GetUpgradeFraction(levels.Handling);
    float brakes = settings.GetUpgradeFraction(levels.Brakes);

    // Some steps multiply stock values of the spec in place, so an object is good for one call; a
    // second would apply the upgrades twice.
    CarPhysicsSpec Resolve() {
        spec.Levels = levels;
        Engine();
        Gearing();
        Tyres();
        Chassis();
        return spec;
    }

    void Engine() {
        // The share of extra power that the higher top speed calls for. With an exponent of 3,
        // going from 250 to 275 km/h needs 1.1^3 - 1 = 0.331, about a third more.
        const float neededGain = std::pow(car.topSpeedMaxKmh / car.topSpeedStockKmh, settings.upgradePowerExponent) - 1;
        spec.TopSpeedPowerGain = car.topSpeedPowerGain > 0 ? car.topSpeedPowerGain : neededGain;
        spec.TopSpeedUpgradeFraction = topSpeed;
        spec.DrivetrainEfficiency = settings.GetDrivetrainEfficiency(car.drivetrain);
        spec.IdleRpm = car.redlineRpm * settings.idleRpmFraction;
        auto curve = Resolver::BuildTorqueCurve(car, settings.idleRpmFraction, settings.idleTorqueFraction,
                                                settings.redlinePowerFraction, spec.DrivetrainEfficiency);
        // The acceleration line always scales with the needed gain, while the top speed line uses
        // the sheet's own gain if it has one. The curve already contains the drivetrain losses, so
        // the multipliers act on torque at the wheels' side.
        Resolver::ApplyUpgradeMultipliers(car, 1 + acceleration * neededGain, 1 + topSpeed * spec.TopSpeedPowerGain,
                                          Resolver::GetTopSpeedRegionRpm(car, settings), settings.topSpeedRampFraction, curve);
        spec.TorqueCurveRpm = curve.rpm;
        spec.TorqueCurveNm = curve.nm;
    }

    void Gearing() {
        const float radius = CarGearing::TryGetDrivenTyreRadius(car).value_or(0);
        spec.TargetTopSpeedKmh = Lerp(car.topSpeedStockKmh, car.topSpeedMaxKmh, topSpeed);
        spec.FinalDrive = Resolver::GetFinalDrive(car, settings, spec.TargetTopSpeedKmh, topSpeed, radius);
        // What the gearing allows at the redline in the last gear, which can differ from the
        // target speed.
        spec.MaximumSpeedKmh = CarGearing::SpeedAtRpmKmh(car.redlineRpm, car.gearRatios.back(), spec.FinalDrive, radius);
        // The limit rises with the top speed upgrades; a car that is unlimited or unknown gets 0.
        spec.SpeedLimitKmh = car.speedLimit == CarSpeedLimit::Limited ? spec.TargetTopSpeedKmh : 0;
        spec.ShiftUpRpm = car.redlineRpm - settings.shiftUpRpmBelowRedline;
        spec.ShiftDownRpm = car.redlineRpm * settings.shiftDownRpmFraction;
        // 0.2 s with a reduction of 0.3 and half the effect of the line becomes 0.2 * 0.85 = 0.17
        // s.
        spec.ShiftingTime = settings.GetShiftTime(car.transmissionType) * (1 - acceleration * settings.shiftTimeReductionAtMax);
        spec.ClutchInertia = settings.clutchInertia;
        spec.PressClutchWhileShifting = settings.pressClutchWhileShiftingGears;
    }

    void Tyres() {
        spec.FrontWheelRadius = CarTyreSize::TryGetRadiusMeters(car.frontTyre).value_or(0);
        spec.RearWheelRadius = CarTyreSize::TryGetRadiusMeters(car.rearTyre).value_or(0);
        spec.WheelResistance = WheelResistance(car, settings.rollingResistanceCoefficient);
        // StockSpec has put the stock grip here, and BrakeDecelG below likewise; the upgrades
        // multiply it.
        spec.FrontGripMultiplier *= 1 + handling * settings.frontGripGainAtMax;
        spec.RearGripMultiplier *= 1 + handling * settings.rearGripGainAtMax;
        spec.AgilityMultiplier = 1 + handling * settings.agilityGainAtMax;
        spec.Steering = settings.steering;
        spec.BrakeDecelG *= 1 + brakes * settings.brakeGainAtMax;
        spec.RearBrakeMultiplier = settings.rearBrakeMultiplier;
        spec.TcsSlipThreshold = settings.tcsSlipThreshold;
        spec.AbsSlipThreshold = settings.absSlipThreshold;
    }

    void Chassis() {
        spec.AirResistance *= car.airResistanceScale;
        spec.DownForce = settings.downForce;
        spec.CenterOfMassFrontShare = car.frontWeightShare;
        spec.CenterOfMassHeightM = settings.centerOfMassHeightM;
        spec.SuspensionSpringMultiplier = spec.SuspensionDamperMultiplier = settings.GetSuspensionMultiplier(car.massKg);
        spec.FrontSuspensionMultiplier = settings.GetAxleSuspensionMultiplier(car.frontWeightShare);
        // The rear axle carries the rest of the weight: 0.4 when the front has 0.6.
        spec.RearSuspensionMultiplier = settings.GetAxleSuspensionMultiplier(1 - car.frontWeightShare);
        spec.AntiRollForce = settings.GetAntiRollForce(car.massKg);
    }
};

}  // namespace

CarPhysicsSpec Resolver::Resolve(const Ref<DataSheet>& profile, CarPhysicsMode mode, const Ref<CarPhysicsSettings_SO>& settings,
                                 CarUpgradeLevels levels) {
    // Comes before everything else because the steps below divide by values of the sheet and read
    // its last gear without checking them.
    ThrowIfInvalid(profile);
    if (mode == CarPhysicsMode::Current) {
        if (!settings) throw std::invalid_argument("Güncel mod Car Physics Settings ister.");
        return CurrentResolution{*profile, *settings, levels}.Resolve();
    }
    // Upgrades are refused here rather than ignored, so a caller cannot mistake a stock car for an
    // upgraded one.
    if (!levels.IsStock()) throw std::logic_error(Format("[{0}] Eski modda upgrade yok: {1}.", "CarPhysicsResolver", levels));
    return ResolveLegacy(*profile);
}

void Resolver::ThrowIfInvalid(const Ref<DataSheet>& profile) {
    List<std::string> errors;
    // Collects all the errors so that one message names them together; issues of other severities
    // do not stop the car.
    for (const CarPerformanceIssue& issue : CarPerformanceProfileValidator::Validate(profile))
        if (issue.Severity == CarPerformanceIssueSeverity::Error) errors.push_back(issue.Message);
    if (errors.empty()) return;
    const std::string carName = profile ? profile->realCarName : "null";
    throw std::logic_error("[CarPhysicsResolver] " + carName + " profili hatalı: " + Join(errors, " "));
}

Resolver::TorqueCurve Resolver::BuildTorqueCurve(const DataSheet& car, float idleRpmFraction, float idleTorqueFraction,
                                                 float redlinePowerFraction, float efficiency) {
    const float watts = car.PowerKw() * 1000;
    // Torque is power divided by angular speed: 200 kW at 6000 rpm (628.3 rad/s) give 318 Nm. It
    // is capped at the peak torque, and the value at the redline is capped at this one, so the
    // curve does not rise again after its plateau.
    const float atPeakPower = std::min(car.torqueNm, watts / (car.powerRpm * RpmToRadPerSecond));
    const float atRedline = std::min(atPeakPower, watts * redlinePowerFraction / (car.redlineRpm * RpmToRadPerSecond));
    const std::pair<float, float> points[] = {{car.redlineRpm * idleRpmFraction, car.torqueNm * idleTorqueFraction},
                                              {std::min(car.torqueRpmStart, PlateauEndRpm(car)), car.torqueNm},
                                              {PlateauEndRpm(car), car.torqueNm},
                                              {car.powerRpm, atPeakPower},
                                              {car.redlineRpm, atRedline}};
    TorqueCurve curve;
    for (const auto& [rpm, nm] : points) {
        // Drops a point that does not lie beyond the one before, so the earlier one wins and the
        // rpm values strictly increase, as Interpolate needs. A torque peak at a single rpm, where
        // start and end are equal, thus appears once.
        if (!curve.rpm.empty() && rpm <= curve.rpm.back()) continue;
        curve.rpm.push_back(rpm);
        curve.nm.push_back(nm * efficiency);
    }
    return curve;
}

// Blends two gains over the rev range and takes the larger at each point, so they do not add up.
// Take gains of 1.3 for acceleration and 1.2 for top speed, a plateau to 5000 rpm, peak power and
// top speed at 6000 and a ramp fraction of 0.1. At 5400 the first still has a weight of 0.6 and
// gives 1.18, while the second only begins; at 6000 the first is gone and the second gives 1.2.
void Resolver::ApplyUpgradeMultipliers(const DataSheet& car, float acceleration, float topSpeed, float topSpeedRpm,
                                       float rampFraction, TorqueCurve& curve) {
    if (acceleration == 1 && topSpeed == 1) return;
    const float rampRpm = (1 - rampFraction) * topSpeedRpm, plateauEnd = PlateauEndRpm(car);
    TorqueCurve upgraded{curve.rpm, {}};
    // The corners of the ramp become points of their own, or the straight lines between the old
    // points would pass over them. Those outside the curve or already in it are left out, so its
    // ends stay and no rpm occurs twice.
    for (float rpm : {rampRpm, topSpeedRpm})
        if (topSpeed != 1 && rpm > curve.rpm.front() && rpm < curve.rpm.back() && !upgraded.rpm.Contains(rpm))
            upgraded.rpm.push_back(rpm);
    std::sort(upgraded.rpm.begin(), upgraded.rpm.end());
    for (float rpm : upgraded.rpm) {
        // Full up to the end of the plateau, then falling to 0 at peak power. Where both are at
        // the same rpm it drops at once, which avoids a division by zero.
        const float low = rpm <= plateauEnd ? 1 : car.powerRpm > plateauEnd ? 1 - InverseLerp(plateauEnd, car.powerRpm, rpm) : 0;
        const float high = rpm >= topSpeedRpm ? 1 : topSpeedRpm > rampRpm ? InverseLerp(rampRpm, topSpeedRpm, rpm) : 0;
        upgraded.nm.push_back(Interpolate(curve.rpm, curve.nm, rpm) *
                              std::max(Lerp(1, acceleration, low), Lerp(1, topSpeed, high)));
    }
    // Replaced only now, because the loop still reads the old torque values.
    curve = std::move(upgraded);
}

float Resolver::GetTopSpeedRegionRpm(const DataSheet& car, const CarPhysicsSettings_SO& settings) {
    const auto rpmAt = [&](float finalDrive, float kmh) {
        const float shiftUpRpm = car.redlineRpm - settings.shiftUpRpmBelowRedline;
        return CarGearing::TryGetTopSpeedRpm(car, finalDrive, kmh, shiftUpRpm, settings.topSpeedGearSlipAllowance).value_or(0);
    };
    const float longest =
        GetFinalDrive(car, settings, car.topSpeedMaxKmh, 1, CarGearing::TryGetDrivenTyreRadius(car).value_or(0));
    // The car runs at its top speed at one engine speed when stock and at another with all
    // upgrades and the longest gearing. Taking the lower one puts both in the region where the top
    // speed gain is full.
    return std::min(rpmAt(car.finalDrive, car.topSpeedStockKmh), rpmAt(longest, car.topSpeedMaxKmh));
}

float Resolver::GetFinalDrive(const DataSheet& car, const CarPhysicsSettings_SO& settings, float targetKmh,
                              float topSpeedFraction, float wheelRadius) {
    if (topSpeedFraction <= 0) return car.finalDrive;
    const float rpm = car.redlineRpm - RevLimiterOffsetRpm - settings.topSpeedGearRpmMargin;
    const float kmh = (1 + settings.topSpeedGearSlipAllowance) * targetKmh;
    // A smaller final drive is a longer gearing, so the minimum can lengthen the sheet's value but
    // not shorten it. At 7000 rpm, with a last gear of 0.8, 300 km/h and a radius of 0.33 m, the
    // formula gives 3.63: a sheet value of 3.9 becomes 3.63, while 3.4 stays.
    return std::min(car.finalDrive, CarGearing::FinalDriveForSpeedKmh(rpm, car.gearRatios.back(), kmh, wheelRadius));
}

float Resolver::GetAirResistance(const DataSheet& car) {
    // The drag equation without the square of the speed, converted by the scale.
    return 0.5f * AirDensity * car.dragCoefficient * car.frontalAreaM2 / TorvexAirResistanceScale;
}

float Resolver::GetLegacyShiftTime(CarTransmissionType transmission) {
    constexpr std::array kSeconds{0.08f, 0.2f, 0.28f, 0.1f};
    // Guards the lookup against a value beyond the four times, which are in the order of the enum.
    if (static_cast<size_t>(transmission) >= kSeconds.size()) throw std::out_of_range("transmission");
    return kSeconds[static_cast<size_t>(transmission)];
}

// Holds the first and last value outside the range instead of extending the lines. Both lists must
// have the same length and at least one element, with xs increasing.
float Resolver::Interpolate(const List<float>& xs, const List<float>& ys, float x) {
    if (x <= xs[0]) return ys[0];
    for (size_t i = 0; i + 1 < xs.size(); ++i)
        if (x <= xs[i + 1]) return Remap(x, xs[i], xs[i + 1], ys[i], ys[i + 1]);
    return ys.back();
}
