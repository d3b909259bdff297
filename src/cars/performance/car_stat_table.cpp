/*
 * Turns measured times, speeds, grip and braking distances into scores relative to the stock
 * reference car, and those into vehicle points. Sampling a car's points with all four lines at the
 * same level gives its uniform curve; the medians of these make the curve of a class, which can be
 * read in both directions. Curves and score ranges are made on first request and kept in mutable
 * maps, so they must be cleared whenever the entries, the reference car, the scale or the weights
 * change.
 */
#include "cars/performance/car_stat_table.h"

#include "cars/performance/performance_profile.h"
#include "engine/text/format.h"
#include "foundation/save/saveable.h"

using StatTable = CarStatTable_SO;
using StatEntry = CarStatTable_SO::Entry;

DESCRIBE(CarStatTable_SO::Entry) {
    FIELD(profile);
    FIELD(topSpeedKmh);
    FIELD(zeroTo100ByAcceleration);
    FIELD(hundredTo200ByAcceleration);
    FIELD(zeroTo100ByTopSpeed);
    FIELD(hundredTo200ByTopSpeed);
    FIELD(zeroTo100AtMaxHandling);
    FIELD(handlingG);
    FIELD(brakeMeters);
}
// The three caches are left out because they can be made again from these fields.
DESCRIBE(CarStatTable_SO) {
    FIELD(referenceProfile);
    FIELD(vpScale);
    FIELD(accelerationWeight);
    FIELD(handlingWeight);
    FIELD(topSpeedWeight);
    FIELD(brakesWeight);
    FIELD(hundredTo200Share);
    FIELD(entries);
    FIELD(sprintRuns);
    FIELD(handlingRuns);
    FIELD(brakeRuns);
}

namespace {

constexpr float kSamplesPerLevel = StatTable::UniformCurveSamplesPerLevel;
// An index, not a count: levels 0 to 5 in steps of 0.1 are samples 0 to 50, so a curve holds 51
// values.
constexpr size_t kLastSample = (StatTable::LevelCount - 1) * StatTable::UniformCurveSamplesPerLevel;
static_assert(StatTable::ClassCurveSamplesPerLevel == StatTable::UniformCurveSamplesPerLevel, "one is made of the other");

// Takes a copy because it sorts. With an odd count both indices meet in the middle (5 values: 2
// and 2); with an even one they are the middle pair (4 values: 1 and 2). The list must not be
// empty.
float MedianOf(List<float> values) {
    std::sort(values.begin(), values.end());
    return (values[(values.size() - 1) / 2] + values[values.size() / 2]) / 2;
}

// In points per sample, not per level; the callers below count in samples too.
float MeanSlope(const StatTable::PointCurve& curve) { return (curve.back() - curve.front()) / kLastSample; }

}  // namespace

// Levels between two measurements are interpolated: 2.5 lies halfway between values[2] and
// values[3]. The lower index stops at the last but one, so level 5 reads values[4] and values[5]
// with a weight of 1 instead of running past the end.
float StatEntry::Sample(const ByLevel& values, float level) {
    level = Clamp(level, 0, CarUpgradeLevels::MaxLevel);
    const size_t below = std::min(static_cast<size_t>(FloorToInt(level)), values.size() - 2);
    return Lerp(values[below], values[below + 1], level - static_cast<float>(below));
}

// The lines were measured one at a time; each is a factor on the stock time.
float StatEntry::ZeroTo100Seconds(CarUpgradeLevels levels) const {
    // Two sampled times are multiplied, so one stock time has to be divided out again. With 5 s
    // stock, 4 s by acceleration, 4.5 s by top speed and 4.8 s at full handling, the result is
    // 0.96 * 4 * 4.5 / 5 = 3.456 s.
    const float stock = zeroTo100ByAcceleration[0];
    const float byHandling = Lerp(1, zeroTo100AtMaxHandling / stock, levels.Handling / CarUpgradeLevels::MaxLevel);
    return byHandling * Sample(zeroTo100ByAcceleration, levels.Acceleration) * Sample(zeroTo100ByTopSpeed, levels.TopSpeed) /
           stock;
}

float StatEntry::HundredTo200Seconds(CarUpgradeLevels levels) const {
    if (!HasHundredTo200())
        throw std::logic_error("[CarStatTable_SO] " + profile->realCarName + " 200 km/h'ye ulaşmıyor; 100–200 yok.");
    const float stock = hundredTo200ByAcceleration[0];
    return Sample(hundredTo200ByAcceleration, levels.Acceleration) * Sample(hundredTo200ByTopSpeed, levels.TopSpeed) / stock;
}

const Ref<StatTable>& StatTable::Instance() {
    const Ref<StatTable>& table = OnlyAsset<StatTable>(ResourcesName);
    if (!table) throw std::logic_error("[CarStatTable_SO] Resources/Car Stat Table bulunamadı.");
    return table;
}

// The reference points into entries, so it does not outlive a call of SetEntries. A null profile
// matches nothing, not even an entry without a profile.
const StatEntry& StatTable::GetEntry(const Profile& profile) const {
    for (const Entry& entry : entries)
        if (profile && entry.profile == profile) return entry;
    throw std::out_of_range("[CarStatTable_SO] " + (profile ? profile->realCarName : "null") + " için ölçülmüş stat yok.");
}

float StatTable::GetStatScore(const Profile& profile, CarUpgradeLevels levels, CarStatType stat) const {
    constexpr CarUpgradeLevels kStock;
    const Entry& car = GetEntry(profile);
    const Entry& reference = GetEntry(referenceProfile);
    switch (stat) {
        case CarStatType::TopSpeed: return vpScale * car.TopSpeedKmh(levels) / reference.TopSpeedKmh(kStock);
        case CarStatType::Handling: return vpScale * car.HandlingG(levels) / reference.HandlingG(kStock);
        // Less is better for distances and times, so here and for acceleration the reference car
        // is the numerator.
        case CarStatType::Brakes: return vpScale * reference.BrakeMeters(kStock) / car.BrakeMeters(levels);
        case CarStatType::Acceleration: {
            const float to100 = reference.ZeroTo100Seconds(kStock) / car.ZeroTo100Seconds(levels);
            // A car that does not reach 200 km/h is judged by its sprint to 100 alone. Otherwise
            // the two ratios are mixed: 1.2 to 100 and 1.5 from 100 to 200, with a share of two
            // thirds, make 1.4, or 1400 points at a scale of 1000.
            if (!car.HasHundredTo200()) return vpScale * to100;
            return vpScale *
                   Lerp(to100, reference.HundredTo200Seconds(kStock) / car.HundredTo200Seconds(levels), hundredTo200Share);
        }
    }
    throw std::out_of_range("stat");
}

StatTable::Range StatTable::GetScoreRange(CarStatType stat) const {
    if (auto known = scoreRanges.find(stat); known != scoreRanges.end()) return known->second;
    Range range{std::numeric_limits<float>::max(), std::numeric_limits<float>::lowest()};
    for (const Entry& entry : entries) {
        range.min = std::min(range.min, GetStatScore(entry.profile, CarUpgradeLevels::Stock(), stat));
        range.max = std::max(range.max, GetStatScore(entry.profile, CarUpgradeLevels::Max(), stat));
    }
    return scoreRanges[stat] = range;
}

float StatTable::GetVehiclePoint(const Profile& profile, CarUpgradeLevels levels) const {
    // The default weights add up to 1, which gives the stock reference car vpScale vehicle points.
    const auto score = [&](CarStatType stat) { return GetStatScore(profile, levels, stat); };
    return accelerationWeight * score(CarStatType::Acceleration) + handlingWeight * score(CarStatType::Handling) +
           topSpeedWeight * score(CarStatType::TopSpeed) + brakesWeight * score(CarStatType::Brakes);
}

float StatTable::GetVehiclePointPerAverageLevel(const Profile& profile) const {
    const float gain = GetVehiclePoint(profile, CarUpgradeLevels::Max()) - GetVehiclePoint(profile, CarUpgradeLevels::Stock());
    return gain / CarUpgradeLevels::MaxLevel;
}

const StatTable::PointCurve& StatTable::GetUniformCurve(const Profile& profile) const {
    if (!profile) throw std::invalid_argument("profile");
    if (auto known = uniformCurves.find(profile); known != uniformCurves.end()) return known->second;
    PointCurve curve;
    for (size_t i = 0; i <= kLastSample; ++i)
        curve.push_back(GetVehiclePoint(profile, CarUpgradeLevels::Uniform(static_cast<float>(i) / kSamplesPerLevel)));
    // Stored only when complete, so a car without measurements throws above and leaves no partial
    // curve behind. Later insertions into the map do not move the curve, and the returned
    // reference holds until ClearCaches.
    return uniformCurves[profile] = std::move(curve);
}

StatTable::Range StatTable::GetVehiclePointRange(const Profile& profile) const {
    const auto [lowest, highest] = std::ranges::minmax(GetUniformCurve(profile));
    return {lowest, highest};
}

float StatTable::SolveUniformLevel(const Profile& profile, float target) const {
    const PointCurve& curve = GetUniformCurve(profile);
    // The first segment that encloses the target wins, whether it rises or falls. With 1200 points
    // at sample 12 and 1210 at 13, a target of 1205 gives 12.5 samples, which is level 1.25.
    for (size_t i = 0; i < kLastSample; ++i)
        if (std::min(curve[i], curve[i + 1]) <= target && target <= std::max(curve[i], curve[i + 1]))
            return (static_cast<float>(i) + InverseLerp(curve[i], curve[i + 1], target)) / kSamplesPerLevel;
    const auto nearest = std::ranges::min_element(curve, {}, [&](float points) { return std::abs(points - target); });
    return static_cast<float>(nearest - curve.begin()) / kSamplesPerLevel;
}

const StatTable::PointCurve& StatTable::GetClassCurve(CarClass carClass) const {
    if (auto known = classCurves.find(carClass); known != classCurves.end()) return known->second;
    List<List<float>> samples(kLastSample + 1);
    for (const Entry& entry : entries) {
        if (!entry.profile || entry.profile->carClass != carClass) continue;
        for (size_t i = 0; i <= kLastSample; ++i) samples[i].push_back(GetUniformCurve(entry.profile)[i]);
    }
    if (samples[0].empty())
        throw std::logic_error(Format("[{0}] {1} sınıfında ölçülmüş profil yok.", "CarStatTable_SO", carClass));
    // The cache entry is created after the check above, so a class without cars throws again next
    // time instead of returning an empty curve. The median is taken at each sample separately, so
    // the curve need not be that of a single car.
    PointCurve& curve = classCurves[carClass];
    for (const List<float>& points : samples) curve.push_back(MedianOf(points));
    return curve;
}

float StatTable::GetClassVehiclePoint(CarClass carClass, float averageStageLevel) const {
    const PointCurve& curve = GetClassCurve(carClass);
    // Stage 1 is level 0 and therefore sample 0; stage 3.25 is sample 22.5, halfway between
    // samples 22 and 23.
    const float at = (averageStageLevel - 1) * kSamplesPerLevel;
    if (at <= 0) return curve.front() + at * MeanSlope(curve);
    if (at >= kLastSample) return curve.back() + (at - kLastSample) * MeanSlope(curve);
    const auto below = static_cast<size_t>(FloorToInt(at));
    return Lerp(curve[below], curve[below + 1], at - static_cast<float>(below));
}

float StatTable::GetClassAverageStageLevel(CarClass carClass, float points) const {
    const PointCurve& curve = GetClassCurve(carClass);
    const auto stageAt = [](float sample) { return sample / kSamplesPerLevel + 1; };
    if (points <= curve.front()) return stageAt((points - curve.front()) / MeanSlope(curve));
    // The condition does not change in the loop: below the last value some sample must reach the
    // points, so the return ends it in time. With 1300 at sample 22 and 1310 at 23, 1305 points
    // give sample 22.5, which is stage 3.25.
    for (size_t i = 1; points < curve.back(); ++i)
        if (points <= curve[i]) return stageAt(static_cast<float>(i - 1) + InverseLerp(curve[i - 1], curve[i], points));
    return stageAt((points - curve.back()) / MeanSlope(curve) + kLastSample);
}

float StatTable::GetClassVehiclePointPerStep(CarClass carClass) const {
    // Four lines with MaxLevel upgrades in each; the whole gain of the curve is spread evenly over
    // them.
    constexpr float kUpgradesOfACar = 4 * CarUpgradeLevels::MaxLevel;
    const PointCurve& curve = GetClassCurve(carClass);
    return (curve.back() - curve.front()) / kUpgradesOfACar;
}

void StatTable::SetEntries(List<Entry> newEntries, const Profile& reference, List<std::string> newSprintRuns,
                           List<std::string> newHandlingRuns, List<std::string> newBrakeRuns) {
    entries = std::move(newEntries);
    referenceProfile = reference;
    sprintRuns = std::move(newSprintRuns);
    handlingRuns = std::move(newHandlingRuns);
    brakeRuns = std::move(newBrakeRuns);
    // Scores, curves and medians all depend on the entries and the reference car, so this has to
    // follow the assignments. It also ends the life of curve references handed out earlier.
    ClearCaches();
}

void StatTable::ClearCaches() {
    classCurves.clear();
    scoreRanges.clear();
    uniformCurves.clear();
}
