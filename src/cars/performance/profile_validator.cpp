/*
 * Checks a performance profile for missing, contradictory or unlikely values and returns the
 * findings as errors and warnings. Validate hands one Findings through the checks in a fixed
 * order, and no finding stops the later checks, so a single call reports them together; an empty
 * list means nothing was found. ValidateDatabase looks just at whether the cars lead to a profile,
 * not at what the profile holds.
 */
#include "cars/performance/profile_validator.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/performance/car_gearing.h"
#include "cars/performance/performance_profile.h"
#include "engine/text/format.h"
#include "engine/text/words.h"

DESCRIBE_ENUM(CarPerformanceIssueSeverity, Error, Warning);

namespace {

using Validator = CarPerformanceProfileValidator;

struct Findings {
    List<CarPerformanceIssue> issues;

    void Error(std::string_view text, const auto&... values) {
        issues.push_back({CarPerformanceIssueSeverity::Error, Format(text, values...)});
    }
    void Warning(std::string_view text, const auto&... values) {
        issues.push_back({CarPerformanceIssueSeverity::Warning, Format(text, values...)});
    }
};

void RequirePositive(const CarPerformanceProfile_SO& car, Findings& found) {
    const std::pair<float, const char*> values[] = {{car.powerPS, "Güç (PS)"},
                                                    {car.powerRpm, "Güç devri"},
                                                    {car.torqueNm, "Tork"},
                                                    {car.redlineRpm, "Redline"},
                                                    {car.finalDrive, "Final drive"},
                                                    {car.massKg, "Kütle"},
                                                    {car.dragCoefficient, "Cd"},
                                                    {car.frontalAreaM2, "Ön alan"},
                                                    {car.topSpeedStockKmh, "Stok son hız"},
                                                    {car.stockGripMultiplier, "Stok tutuş"},
                                                    {car.stockBrakeDecelG, "Stok fren ivmesi"},
                                                    {car.airResistanceScale, "Hava direnci katsayısı"}};
    // Zero is refused as well as negative numbers. The upgraded top speed isn't in the list;
    // ValidateOrderOfSpeeds covers it by comparing it with the stock one.
    for (const auto& [value, label] : values)
        if (value <= 0) found.Error("{0} sıfır ya da negatif: {1}.", label, value);
}

void ValidateWeightShare(float share, Findings& found) {
    constexpr float kLow = Validator::MinTypicalFrontShare, kHigh = Validator::MaxTypicalFrontShare;
    // Both ends are errors, as each would leave one axle without load. Between them, 0.3 and 0.7
    // still pass, while 0.72 gets a warning.
    if (share <= 0 || share >= 1) found.Error("Ön aks payı yok ya da (0, 1) dışında: {0}.", share);
    else if (share < kLow || share > kHigh)
        found.Warning("Ön aks payı olağan aralığın ({0}–{1}) dışında: {2}.", kLow, kHigh, share);
}

void ValidateOrderOfSpeeds(const CarPerformanceProfile_SO& car, Findings& found) {
    if (car.torqueRpmStart > car.torqueRpmEnd)
        found.Error("Tork bandı ters: {0} > {1} rpm.", car.torqueRpmStart, car.torqueRpmEnd);
    // A redline of zero or less has been reported by RequirePositive, so this check and the next
    // leave it out. Speeds equal to the redline are accepted.
    if (car.redlineRpm > 0 && car.redlineRpm < car.powerRpm)
        found.Error("Güç devri ({0}) redline'ın ({1}) üstünde.", car.powerRpm, car.redlineRpm);
    if (car.redlineRpm > 0 && car.redlineRpm < car.torqueRpmEnd)
        found.Error("Tork bandı sonu ({0}) redline'ın ({1}) üstünde.", car.torqueRpmEnd, car.redlineRpm);
    // Also catches an upgraded top speed left at zero, as a stock speed of 250 is greater than 0.
    // Equal speeds pass.
    if (car.topSpeedStockKmh > car.topSpeedMaxKmh)
        found.Error("L6 son hız ({0}) stok son hızdan ({1}) düşük.", car.topSpeedMaxKmh, car.topSpeedStockKmh);
}

void ValidateGears(const List<float>& gears, Findings& found) {
    if (gears.empty()) found.Error("Vites oranı yok.");
    for (size_t i = 0; i < gears.size(); ++i) {
        if (gears[i] <= 0) found.Error("{0}. vites oranı pozitif değil: {1}.", i + 1, gears[i]);
        // Equal neighbours are errors too. The message counts gears from 1, so i is the number of
        // the previous one: 3.5, 2.1, 2.1 fails at i = 2 and names gears 2 and 3.
        if (i > 0 && gears[i - 1] <= gears[i])
            found.Error("Vites oranları azalmıyor: {0}. {1}, {2}. {3}.", i, gears[i - 1], i + 1, gears[i]);
    }
}

void ValidatePowerTorque(const CarPerformanceProfile_SO& car, Findings& found) {
    // Guards the division by powerRpm; RequirePositive has already reported such values.
    if (car.powerRpm <= 0 || car.torqueNm <= 0) return;
    // Power and torque are tied by engine speed, so each peak limits the other, with 5% to spare.
    // 200 kW at 6000 rpm needs 200 * 9549 / 6000 = 318 Nm: a peak torque of 300 Nm allows 315 and
    // gets a warning, one of 310 allows 325.5 and passes.
    const float torqueAtPeakPower = car.PowerKw() * Validator::TorqueToPowerConstant / car.powerRpm;
    // The same in reverse: 400 Nm held up to 5100 rpm makes 214 kW, above the 210 that a peak of
    // 200 kW allows.
    const float powerAtPlateauEnd = car.torqueNm * car.torqueRpmEnd / Validator::TorqueToPowerConstant;
    if (torqueAtPeakPower > car.torqueNm * Validator::PowerTorqueTolerance)
        found.Warning("Güç devrindeki tork ({0:0} Nm) tepe torkun ({1:0} Nm) üstünde.", torqueAtPeakPower, car.torqueNm);
    if (powerAtPlateauEnd > car.PowerKw() * Validator::PowerTorqueTolerance)
        found.Warning("Tork bandı sonundaki güç ({0:0} kW) tepe gücün ({1:0} kW) üstünde.", powerAtPlateauEnd, car.PowerKw());
}

void ValidateTyre(const std::string& tyre, const char* label, Findings& found) {
    if (!CarTyreSize::TryGetRadiusMeters(tyre))
        found.Error("{0} ölçüsü okunamadı: '{1}'. Metrik ölçü girilmeli (ör. 225/45 R18).", label, tyre);
}

void ValidateTopGearReach(const CarPerformanceProfile_SO& car, Findings& found) {
    constexpr float kMargin = Validator::GearingMarginForLimiterAndSlip;
    const auto reach = CarGearing::TryGetTopGearRedlineSpeedKmh(car);
    if (!reach) return;
    // The most serious case comes first, and at most one is reported. With 250 km/h stock and 280
    // upgraded, a reach of 255 is below 250 * 1.04 = 260 and gets the first warning, 270 gets the
    // second, and 285 the third, being below 291.2; 295 passes.
    if (*reach < car.topSpeedStockKmh * kMargin)
        found.Warning(
            "Tepe vitesin redline hızı ({0:0} km/h) stok son hıza ({1:0}) yetmiyor ya da çok yakın; "
            "stok araç son hıza varamaz.",
            *reach, car.topSpeedStockKmh);
    else if (*reach < car.topSpeedMaxKmh)
        found.Warning("Tepe vitesin redline hızı ({0:0} km/h) L6 son hızın ({1:0}) altında; TopSpeed upgrade'i FD uzatmalı.",
                      *reach, car.topSpeedMaxKmh);
    else if (*reach < car.topSpeedMaxKmh * kMargin)
        found.Warning(
            "Tepe vitesin redline hızı ({0:0} km/h) L6 son hıza ({1:0}) çok yakın; "
            "limiter ve kayma payıyla yetmeyebilir.",
            *reach, car.topSpeedMaxKmh);
}

}  // namespace

std::string CarPerformanceIssue::ToText() const { return Format("[{0}] {1}", Severity, Message); }

List<CarPerformanceIssue> Validator::Validate(const Ref<CarPerformanceProfile_SO>& profile) {
    if (!profile) return {{CarPerformanceIssueSeverity::Error, "Profil null."}};
    const CarPerformanceProfile_SO& car = *profile;
    Findings found;
    if (Trim(car.realCarName).empty()) found.Error("Gerçek araç adı boş.");
    RequirePositive(car, found);
    ValidateWeightShare(car.frontWeightShare, found);
    if (car.topSpeedPowerGain < 0) found.Error("TopSpeed güç kazancı negatif: {0}.", car.topSpeedPowerGain);
    ValidateOrderOfSpeeds(car, found);
    ValidateGears(car.gearRatios, found);
    ValidatePowerTorque(car, found);
    ValidateTyre(car.frontTyre, "Ön lastik", found);
    ValidateTyre(car.rearTyre, "Arka lastik", found);
    if (car.speedLimit == CarSpeedLimit::Unknown) found.Warning("Hız sınırlı mı bilinmiyor.");
    ValidateTopGearReach(car, found);
    return found.issues;
}

List<CarPerformanceIssue> Validator::ValidateDatabase(const Ref<AllCarsDatabase_SO>& cars) {
    if (!cars) return {{CarPerformanceIssueSeverity::Error, "All Cars Database bulunamadı."}};
    Findings found;
    for (const auto& car : cars->items) {
        // Each test guards the access made in the next, so an entry yields at most one error. Cars
        // that share a model without a profile are reported one by one.
        if (!car) found.Error("All Cars Database'de boş kayıt var.");
        else if (!car->carModelSO) found.Error("{0}: CarModel_SO yok.", car->name);
        else if (!car->carModelSO->performanceProfile)
            found.Error("{0}: {1} modelinin performans profili yok.", car->name, car->carModelSO->name);
    }
    return found.issues;
}
