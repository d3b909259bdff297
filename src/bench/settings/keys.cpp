#include "bench/knobs/low_knobs.h"
#include "bench/knobs/thermal_auto_bench.h"
#include "bench/settings/arm_spec.h"
#include "bench/settings/detail/draft.h"
#include "engine/text/words.h"
#include "foundation/types/races.h"
#include "graphics/warmup/pso_warmup.h"

DESCRIBE_ENUM(ResMode, Keep, A, B, C, D);

namespace {

using Bench = CameraMotionBlurBench;
using Draft = SwitchFileDraft;
using Reader = std::function<bool(Draft&, std::string_view)>;  // false: a bad value
using Accepts = std::function<bool(std::string_view)>;

struct Range {
    double least = -std::numeric_limits<double>::infinity(), most = std::numeric_limits<double>::infinity();
    bool Holds(double number) const { return number >= least && number <= most; }
};
Range AtLeast(double least) { return {.least = least}; }
Range Above(double limit) { return {.least = std::nextafter(limit, limit + 1)}; }

// --- One value ---
Reader Flag(bool Draft::*field) {
    return [=](Draft& draft, std::string_view value) {
        const auto flag = Bench::TryBool(value);
        draft.*field = flag.value_or(false);
        return flag.has_value();
    };
}
Reader Whole(int Draft::*field, Range range = {}) {
    return [=](Draft& draft, std::string_view value) {
        const auto number = Bench::TryInt(value);
        draft.*field = number.value_or(0);
        return number && range.Holds(*number);
    };
}
Reader Decimal(float Draft::*field, Range range = {}) {
    return [=](Draft& draft, std::string_view value) {
        const auto number = Bench::TryFloat(value);
        draft.*field = number.value_or(0);
        return number && range.Holds(*number);
    };
}
Reader Text(std::string Draft::*field, Accepts accepts) {
    return [=](Draft& draft, std::string_view value) {
        draft.*field = value;
        return accepts(value);
    };
}
// The name of an enumeration's value, or its number.
template <class E>
std::optional<E> ValueOf(std::string_view text, bool anyCase) {
    for (const E value : EnumValues<E>()) {
        const std::string name = EnumName(value);
        if (text == name || (anyCase && EqualIgnoringCase(text, name)) || Bench::TryInt(text) == int(value)) return value;
    }
    return {};
}
// Numbers are kept as names.
template <class E>
Reader NameOf(std::string Draft::*field, bool anyCase, std::optional<E> refused = {}) {
    return [=](Draft& draft, std::string_view value) {
        const auto known = ValueOf<E>(value, anyCase);
        draft.*field = known && Bench::TryInt(value) ? EnumName(*known) : std::string(value);
        return known && known != refused;
    };
}

// --- Several values ---
Reader ListOf(List<std::string> Draft::*field, Accepts accepts, int least = 1) {
    return [=](Draft& draft, std::string_view value) {
        draft.*field = Bench::SplitList(value);
        return (draft.*field).Count() >= least && std::ranges::all_of(draft.*field, accepts);
    };
}
// Items are taken as they are, with blanks.
Reader PlainListOf(List<std::string> Draft::*field, Accepts accepts) {
    return [=](Draft& draft, std::string_view value) {
        draft.*field = Split(value, ",");
        return std::ranges::all_of(draft.*field, accepts);
    };
}
Accepts Each(std::string_view separator, Accepts accepts) {
    return [=](std::string_view value) { return std::ranges::all_of(Split(value, separator), accepts); };
}
std::optional<List<float>> Decimals(const List<std::string>& texts, int count) {
    List<float> numbers;
    for (const std::string& text : texts) {
        if (const auto number = Bench::TryFloat(text)) numbers.push_back(*number);
        else return {};
    }
    return numbers.Count() == count ? std::optional(numbers) : std::nullopt;
}
enum class Order { Any, Rising };
Reader TwoDecimals(float Draft::*first, float Draft::*second, Order order, char separator = ',') {
    return [=](Draft& draft, std::string_view value) {
        const auto numbers =
            Decimals(separator == ',' ? Bench::SplitList(value) : Split(value, std::string_view(&separator, 1)), 2);
        if (!numbers) return false;
        draft.*first = (*numbers)[0];
        draft.*second = (*numbers)[1];
        return order == Order::Any || draft.*second > draft.*first;
    };
}
bool ReadModes(Draft& draft, std::string_view value) {
    draft.modes.clear();
    for (const std::string& item : Bench::SplitList(value)) {
        const auto mode = ValueOf<ResMode>(item, true);
        if (!mode) return false;
        draft.modes.push_back(*mode);
    }
    return true;
}

// --- What a text may be ---
Accepts OneOf(std::initializer_list<std::string_view> words) {
    return [words = std::vector(words)](std::string_view value) { return std::ranges::find(words, value) != words.end(); };
}
bool Anything(std::string_view) { return true; }
bool NotEmpty(std::string_view value) { return !value.empty(); }
bool IsTier(std::string_view value) { return std::ranges::find(Bench::TierNames, value) != std::end(Bench::TierNames); }
bool IsArmSpec(std::string_view value) {
    BenchArmSpec spec;
    return BenchArmSpec::TryParse(value, spec);
}
bool IsKnobSpec(std::string_view value) { return LowKnobs::TryParse(value).has_value(); }

std::map<std::string_view, Reader> Keys() {
    return {
        // The flight
        {"tiers", ListOf(&Draft::tiers, IsTier, 0)},
        {"modes", ReadModes},
        {"arms", ListOf(&Draft::arms, OneOf({"rpd0", "rpd1"}))},
        {"states", ListOf(&Draft::states, Bench::IsValidState)},
        {"blocks", ListOf(&Draft::blocks, IsArmSpec)},
        {"rounds", Whole(&Draft::rounds)},
        {"laps", Decimal(&Draft::laps)},
        {"seconds", Decimal(&Draft::seconds)},
        {"warmupSeconds", Decimal(&Draft::warmupSeconds)},
        {"mbLevel", Whole(&Draft::mbLevel, {1, 5})},
        {"traffic", Flag(&Draft::traffic)},
        {"poses", ListOf(&Draft::poses, Anything, 0)},
        {"poseTiers", ListOf(&Draft::poseTiers, IsTier, 0)},
        {"drive", Text(&Draft::drive, OneOf({"bench", "manual", "auto"}))},
        {"speed", Decimal(&Draft::speed, Above(0))},
        {"tierSettle", Decimal(&Draft::tierSettle)},
        {"targetFps", Whole(&Draft::targetFps, AtLeast(1))},
        {"maxTempRise", Decimal(&Draft::maxTempRise)},
        {"maxCooldown", Decimal(&Draft::maxCooldown)},
        {"thermalGate", Whole(&Draft::thermalGate, {0, 3})},

        // What is measured on it
        {"mb", Flag(&Draft::MotionBlur)},
        {"blockFrames", Whole(&Draft::BlockFrames)},
        {"settleFrames", Whole(&Draft::SettleFrames)},
        {"gpuLag", Whole(&Draft::GpuLag, {0, 8})},
        {"windowSeconds", Decimal(&Draft::WindowSeconds)},
        {"customProof", Flag(&Draft::CustomProof)},
        {"quit", Flag(&Draft::QuitWhenDone)},
        {"tag", Text(&Draft::Tag, Anything)},
        {"poseCycles", Whole(&Draft::PoseCycles, AtLeast(2))},
        {"poseFrames", Whole(&Draft::PoseFrames)},
        {"poseSettle", Whole(&Draft::PoseSettle)},
        {"poseYaw", Decimal(&Draft::PoseYaw)},
        {"posePitch", Decimal(&Draft::PosePitch)},
        {"poseTraffic", Flag(&Draft::PoseTraffic)},
        {"poseKnobs", Text(&Draft::PoseKnobs, Each("|", IsKnobSpec))},
        {"poseBurst", Whole(&Draft::PoseBurst, AtLeast(0))},
        {"poseDolly", Decimal(&Draft::PoseDolly)},
        {"shotEvery", Decimal(&Draft::ShotEvery, Above(0))},
        {"trafficSpeed", Decimal(&Draft::TrafficSpeed, Above(0))},

        // Single values of the picture
        {"lowKnobs", Text(&Draft::LowKnobs, IsKnobSpec)},
        {"abKnobs", Text(&Draft::AbKnobs, Each("|", IsKnobSpec))},
        {"abBlockSec", Decimal(&Draft::AbBlockSeconds, AtLeast(4))},
        {"abSettleSec", Decimal(&Draft::AbSettleSeconds, AtLeast(0))},
        {"abSettleFrames", Whole(&Draft::AbSettleFrames, AtLeast(0))},
        {"mtlProbe", Flag(&Draft::MtlProbe)},

        // The player's settings
        {"gameTier", Text(&Draft::GameTier, [](std::string_view value) { return value == "First" || IsTier(value); })},
        {"gameCustom", Text(&Draft::GameCustom, [](std::string_view value) { return Bench::TryParseCustom(value).has_value(); })},
        {"applyAtMenu", Flag(&Draft::ApplyAtMenu)},
        {"camMode", NameOf<RaceCameraMode>(&Draft::CamMode, false, RaceCameraMode::Unset)},
        {"fpsBench0", Flag(&Draft::FpsBench0)},
        {"levels", Text(&Draft::Levels, OneOf({"android", "ios"}))},
        {"switchTierAtSec", Decimal(&Draft::SwitchTierAtSec, Above(0))},
        {"switchTierTo", Text(&Draft::SwitchTierTo, IsTier)},

        // The race
        {"scene", Text(&Draft::Scene, OneOf({"race", "garage"}))},
        {"race", Text(&Draft::Race, OneOf({"freeride", "speedtrap", "h2h", "escape"}))},
        {"track", Text(&Draft::Track, NotEmpty)},
        {"car", Text(&Draft::Car, NotEmpty)},
        {"rivalCopies", Whole(&Draft::RivalCopies, {0, 4})},
        {"postEnd", Decimal(&Draft::PostEndSeconds, AtLeast(0))},
        {"hold", Flag(&Draft::Hold)},
        {"finishTour", Flag(&Draft::FinishTour)},
        {"autoKmh", Decimal(&Draft::AutoKmh, Above(10))},
        {"autoMeters", Decimal(&Draft::AutoMeters, Above(100))},
        {"autoPasses", Whole(&Draft::AutoPasses, AtLeast(1))},
        {"autoLane", Text(&Draft::AutoLane, NotEmpty)},
        {"autoStart", Decimal(&Draft::AutoStart)},
        {"autoOffset", Decimal(&Draft::AutoOffset, {-10, 10})},
        {"autoOffsetAt", TwoDecimals(&Draft::AutoOffsetFrom, &Draft::AutoOffsetTo, Order::Rising)},
        {"autoFollow", Flag(&Draft::AutoFollow)},

        // Pictures
        {"captureAt",
         Text(&Draft::CaptureAt, Each(",", [](std::string_view item) { return Bench::TryFloat(item).has_value(); }))},
        {"captureFrames", Whole(&Draft::CaptureFrames, AtLeast(1))},
        {"captureSettle", Whole(&Draft::CaptureSettle, AtLeast(1))},
        {"captureArms", Text(&Draft::CaptureArms, Each("|", IsKnobSpec))},

        // Warming up
        {"warmup", Text(&Draft::Warmup, NotEmpty)},
        {"psoWarm", NameOf<PsoWarmup::Mode>(&Draft::PsoWarm, true)},
        {"psoWarmSlice", Whole(&Draft::PsoWarmSlice, AtLeast(1))},
        {"psoWarmBudget", Decimal(&Draft::PsoWarmBudget, AtLeast(0))},
        {"psoNew", Flag(&Draft::PsoNew)},
        {"vup", Flag(&Draft::Vup)},
        {"visNew", TwoDecimals(&Draft::VisNewFrom, &Draft::VisNewTo, Order::Rising, '-')},
        {"drawWarm", Text(&Draft::DrawWarm, OneOf({"off", "on", "all"}))},
        {"drawWarmFilter", Text(&Draft::DrawWarmFilter, NotEmpty)},
        {"drawWarmLive", Flag(&Draft::DrawWarmLive)},
        {"shaderChunks", Whole(&Draft::ShaderChunks, AtLeast(0))},

        // Probes
        {"trace", Flag(&Draft::Trace)},
        {"traceSplit", Flag(&Draft::TraceSplit)},
        {"hitch", Flag(&Draft::Hitch)},
        {"hitchMs", Decimal(&Draft::HitchMs, Above(0))},
        {"secEq", Flag(&Draft::SecEq)},
        {"mipTrace", Decimal(&Draft::MipTraceSeconds, AtLeast(0))},
        {"assetCensus", Flag(&Draft::AssetCensus)},
        {"battery", Flag(&Draft::Battery)},
        {"elp", Decimal(&Draft::Elp, AtLeast(0))},
        {"phys", Flag(&Draft::Phys)},
        {"physHitch", Decimal(&Draft::PhysHitchMs, {0, 1000})},
        {"physHitchEvery", Decimal(&Draft::PhysHitchEvery, AtLeast(1))},
        {"physZones", Flag(&Draft::PhysZones)},
        {"impact", Flag(&Draft::Impact)},
        {"impactEvery", Decimal(&Draft::ImpactEvery, AtLeast(4))},
        {"impactStart", Decimal(&Draft::ImpactStart, AtLeast(0))},

        // Memory
        {"ballastMB", Whole(&Draft::BallastMB, AtLeast(0))},
        {"lowMemAtSec", Decimal(&Draft::LowMemAtSec, Above(0))},
        {"memSnap", PlainListOf(&Draft::MemSnap, OneOf({"menu", "raceStart"}))},
        {"guardAvailMB", Whole(&Draft::GuardAvailMB, AtLeast(0))},
        {"asyncUploadMB", Whole(&Draft::AsyncUploadMB, {1, 2047})},

        // Loading
        {"loadCycles", Whole(&Draft::LoadCycles, AtLeast(0))},
        {"loadFix", Text(&Draft::LoadFix, Bench::IsLoadPolicy)},
        {"loadArms", ListOf(&Draft::LoadArms, Bench::IsLoadPolicy)},
        {"loadProf", Flag(&Draft::LoadProf)},
        {"loadProfMs", Decimal(&Draft::LoadProfMs, AtLeast(20))},
        {"loadInv", Flag(&Draft::LoadInv)},
        {"loadInvMenu", Flag(&Draft::LoadInvMenu)},
        {"bundleMicro", Text(&Draft::BundleMicro, NotEmpty)},
        {"microReps", Whole(&Draft::MicroReps, AtLeast(1))},
        {"microSets", ListOf(&Draft::MicroSets, Anything)},

        // The end of a race
        {"gameOverCycles", Whole(&Draft::GameOverCycles, AtLeast(0))},
        {"goArms", PlainListOf(&Draft::GoArms, Bench::IsGameOverArm)},
        {"goDriveSec", Decimal(&Draft::GoDriveSec, AtLeast(1))},

        // Heat
        {"thermAuto", Text(&Draft::ThermAuto, OneOf({"off", "lock", "auto"}))},
        {"fakeTherm",
         Text(&Draft::FakeTherm, [](std::string_view value) { return ThermalAutoBench::TryParseSchedule(value).has_value(); })},
        {"thermBat",
         Text(&Draft::ThermBat, [](std::string_view value) { return Decimals(Bench::SplitList(value), 3).has_value(); })},
        {"thermBudgetFps", Whole(&Draft::ThermBudgetFps, AtLeast(1))},

        // Cones
        {"cone", Flag(&Draft::Cone)},
        {"coneArms", Text(&Draft::ConeArms, Each("|", Bench::ValidConeArm))},
        {"coneShots", Whole(&Draft::ConeShots, {0, 120})},
        {"coneWindow", TwoDecimals(&Draft::ConeBefore, &Draft::ConeAfter, Order::Any)},
        {"coneRadius", Decimal(&Draft::ConeRadius, Above(0))},
        {"coneLaneHalf", Decimal(&Draft::ConeLaneHalf, Above(0))},
        {"coneMinProps", Whole(&Draft::ConeMinProps, AtLeast(1))},
        {"coneTrace", Flag(&Draft::ConeTrace)},
    };
}

// What follows the dot of "pose.bridge".
std::optional<std::string> After(std::string_view start, const std::string& key) {
    return key.starts_with(start) ? std::optional(key.substr(start.size())) : std::nullopt;
}

}  // namespace

std::string SwitchFileDraft::ReadLines(std::string_view text) {
    const auto keys = Keys();
    for (const std::string& whole : Split(text, "\n")) {
        const std::string_view line = Trim(std::string_view(whole).substr(0, whole.find('#')));
        const size_t equals = line.find('=');
        if (equals == std::string_view::npos || equals == 0) continue;
        const std::string key(Trim(line.substr(0, equals))), value(Trim(line.substr(equals + 1)));
        const auto known = keys.find(key);
        if (!(known != keys.end() ? known->second(*this, value) : ReadNamed(key, value))) return "bad value " + key + "=" + value;
    }
    return TurnPoses();
}

bool SwitchFileDraft::ReadNamed(const std::string& key, std::string_view value) {
    if (const auto state = After("blocks.", key)) {
        List<std::string>& items = blocksOfState[*state] = Bench::SplitList(value);
        return !items.empty() && std::ranges::all_of(items, IsArmSpec);
    }
    if (const auto pose = After("pose.", key)) {
        const auto place = Decimals(Bench::SplitList(value), 3);
        if (place) Poses[*pose] = {.Name = *pose, .Position = {(*place)[0], (*place)[1], (*place)[2]}};
        return place.has_value();
    }
    if (const auto pose = After("poseDir.", key)) {
        const auto angles = Decimals(Bench::SplitList(value), 2);
        if (angles) poseDirections.push_back({*pose, {(*angles)[0], (*angles)[1]}});
        return angles.has_value();
    }
    unknownKeys += " " + key;
    return true;
}

std::string SwitchFileDraft::TurnPoses() {
    for (const auto& [name, angles] : poseDirections) {
        const auto pose = Poses.find(name);
        if (pose == Poses.end()) return Format("poseDir.{0} has no pose.{0}", name);
        pose->second.HasDir = true;
        pose->second.Yaw = angles.x;
        pose->second.Pitch = angles.y;
    }
    return {};
}
