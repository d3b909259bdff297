#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/thermal_auto_bench.h"
#include "bench/settings/detail/items.h"
#include "cars/paint/car_paint_presets.h"
#include "engine/text/parse.h"
#include "engine/text/words.h"

namespace {

using Bench = CameraMotionBlurBench;

template <size_t N>
bool IsOneOf(const std::string_view (&words)[N], std::string_view word) {
    return std::ranges::find(words, word) != std::end(words);
}

// A word with a number behind it, such as "upl16".
struct NumberedWord {
    std::string_view word;
    float least, most;
    bool whole = true;
    bool Fits(std::string_view item) const {
        if (!item.starts_with(word)) return false;
        item.remove_prefix(word.size());
        const auto number = whole && !Bench::TryInt(item) ? std::nullopt : Bench::TryFloat(item);
        return number && *number >= least && *number <= most;
    }
};
constexpr float kAboveZero = std::numeric_limits<float>::denorm_min();

constexpr std::string_view kKnobs[] = {"mip",  "skin",  "maxLOD",  "modelQ", "shRes", "shDist", "shCasc", "shSoft", "lodBias",
                                       "far",  "rs",    "fpsShip", "fps",    "msaa",  "smaa",   "aniso",  "rfpf",   "rEvery",
                                       "rres", "rfar",  "rskip",   "rbon",   "rsky",  "rveh",   "rshare", "mirInt", "mirScale",
                                       "mbS",  "mbDS",  "post",    "flare",  "mb",    "refl",   "up",     "cv",     "bri",
                                       "fsr",  "vista", "dd",      "vfar",   "fogd",  "near",   "sbag",   "lst",    "mdtHz",
                                       "tsb",  "tsr",   "msf",     "msb",    "msp",   "ifx",    "prb",    "coat",   "trs",
                                       "trf",  "trkz",  "trkw",    "trkr",   "trkl",  "trka",   "trk"};

}  // namespace

List<std::string> Bench::SplitList(std::string_view text) {
    List<std::string> items;
    for (const std::string& piece : Split(text, ",")) {
        if (const std::string_view item = Trim(piece); !item.empty()) items.push_back(std::string(item));
    }
    return items;
}

std::optional<bool> Bench::TryBool(std::string_view text) { return text == "1" ? true : text == "0" ? false : ParseBool(text); }
std::optional<int> Bench::TryInt(std::string_view text) { return ParseInteger<int>(text); }
std::optional<float> Bench::TryFloat(std::string_view text) {
    const auto number = ParseNumber(text, Culture::Invariant(), GroupMarks::Refused);
    return number && std::isfinite(float(*number)) ? std::optional(float(*number)) : std::nullopt;
}

std::optional<CustomSpec> Bench::TryParseCustom(std::string_view text) {
    static constexpr std::pair<std::string_view, bool CustomSpec::*> kSwitches[] = {
        {"post", &CustomSpec::Post}, {"flare", &CustomSpec::Flare}, {"aa", &CustomSpec::Aa},        {"bloom", &CustomSpec::Bloom},
        {"mb", &CustomSpec::Mb},     {"refl", &CustomSpec::Refl},   {"mirror", &CustomSpec::Mirror}};
    static constexpr std::pair<std::string_view, int CustomSpec::*> kLevels[] = {
        {"res", &CustomSpec::Res}, {"tex", &CustomSpec::Tex}, {"dist", &CustomSpec::Dist}, {"sh", &CustomSpec::Sh}};
    CustomSpec spec;
    for (const std::string& piece : Split(text, "+")) {
        const std::string_view item = Trim(piece);
        if (item == "low" || SetSwitch(spec, kSwitches, item)) continue;
        const auto level =
            std::ranges::find_if(kLevels, [&](const auto& known) { return DigitAfter(known.first, item, 0, 4).has_value(); });
        if (level == std::end(kLevels)) return {};
        spec.*level->second = item.back() - '0';
    }
    return spec;
}

bool Bench::IsValidState(std::string_view state) {
    static constexpr std::string_view kStates[] = {"", "ldr", "hdr", "fsr", "lin", "smaa"};
    return IsOneOf(kStates, state) || NumberedWord{"refl", 1, 5}.Fits(state) || NumberedWord{"s", 640, 3840}.Fits(state);
}

bool Bench::IsLoadPolicy(std::string_view policy) {
    static constexpr std::string_view kWords[] = {"base",    "close",   "addr",     "skipu",   "ps7a0",  "gc",    "pre",
                                                  "tpa",     "tps",     "tpx",      "pf10",    "rcskip", "tjoin", "rtp0",
                                                  "rtp1",    "pf80",    "mskip0",   "mskip1",  "dw0",    "dw1",   "dwforce",
                                                  "dwproc0", "dwproc1", "elpwarm0", "elpwarm1"};
    static constexpr NumberedWord kNumbered[] = {{"upl", 1, 64},
                                                 {"buf", 1, 64},
                                                 {"bootfps", 10, 120},
                                                 {"tpa", kAboveZero, 500, false},
                                                 {"tps", kAboveZero, 500, false},
                                                 {"poolms", kAboveZero, 50, false},
                                                 {"pool", 0, 64},
                                                 {"fade", 1, 2000}};
    return std::ranges::all_of(Split(policy, "+"), [](const std::string& item) {
        return IsOneOf(kWords, item) || std::ranges::any_of(kNumbered, [&](const NumberedWord& word) { return word.Fits(item); });
    });
}

bool Bench::IsGameOverArm(std::string_view arm) {
    static constexpr std::string_view kFirst[] = {"c0", "c2", "c4"}, kFurther[] = {"u0", "u1"};
    const List<std::string> parts = Split(arm, "+");
    return IsOneOf(kFirst, parts[0]) &&
           std::all_of(parts.begin() + 1, parts.end(), [](const std::string& part) { return IsOneOf(kFurther, part); });
}

bool Bench::ValidConeArm(std::string_view arm) {
    const List<std::string> parts = Split(arm, "+");
    if (parts[0] != "on" && parts[0] != "off") return false;
    for (int i = 1; i < parts.Count(); ++i) {
        if (!IsOneOf(ConeArmMods, parts[i]) || (parts[i] == "shots" && i + 1 < parts.Count())) return false;
    }
    return true;
}

std::string LowKnobs::SplitCarPaint(const std::string& spec, std::optional<std::string>& carPaint) {
    static constexpr std::string_view kKey = "carPaint=", kTwoWords = "new+features";
    carPaint.reset();
    size_t at = spec.starts_with(kKey) ? 0 : spec.find("+" + std::string(kKey));
    if (at == std::string::npos) return spec;
    const size_t arm = spec.find('=', at) + 1;
    const size_t end =
        spec.compare(arm, kTwoWords.size(), kTwoWords) == 0 ? arm + kTwoWords.size() : std::min(spec.find('+', arm), spec.size());
    carPaint = spec.substr(arm, end - arm);

    const auto withoutPlus = [](std::string_view text) {
        while (text.starts_with('+')) text.remove_prefix(1);
        while (text.ends_with('+')) text.remove_suffix(1);
        return std::string(text);
    };
    const std::string before = withoutPlus(std::string_view(spec).substr(0, at)),
                      after = withoutPlus(std::string_view(spec).substr(end));
    return before + (before.empty() || after.empty() ? "" : "+") + after;
}

std::optional<List<std::pair<std::string, float>>> LowKnobs::TryParse(std::string_view spec) {
    List<std::pair<std::string, float>> knobs;
    std::optional<std::string> carPaint;
    const std::string rest = SplitCarPaint(std::string(spec), carPaint);
    if (carPaint && !CarPaintKnob::IsValidArm(*carPaint)) return {};
    if (rest.empty() || rest == "base") return knobs;
    for (const std::string& piece : Split(rest, "+")) {
        const std::string_view item = Trim(piece);
        const size_t digits = std::min(item.find_first_of("0123456789."), item.size());
        const std::string_view name = item.substr(0, digits), value = item.substr(digits);
        if (!IsOneOf(kKnobs, name) || value.find_first_not_of("0123456789.") != std::string_view::npos) return {};
        const auto number = Bench::TryFloat(value);
        if (!number || (name == "sbag" && *number != 0 && *number != 1 && *number != 2)) return {};
        knobs.push_back({std::string(name), *number});
    }
    return knobs;
}

std::optional<List<std::pair<float, int>>> ThermalAutoBench::TryParseSchedule(std::string_view text) {
    List<std::pair<float, int>> schedule;
    for (const std::string& item : Split(text, ",")) {
        const size_t at = item.find('@');
        if (at == std::string::npos) return {};
        const auto level = Bench::TryInt(std::string_view(item).substr(0, at));
        const auto seconds = Bench::TryFloat(std::string_view(item).substr(at + 1));
        if (!level || *level < -1 || *level > 3 || !seconds || *seconds < 0) return {};
        if (!schedule.empty() && *seconds <= schedule.back().first) return {};
        schedule.push_back({*seconds, *level});
    }
    return schedule;
}

bool CarPaintKnob::IsValidArm(std::string_view arm) {
    static constexpr std::string_view kArms[] = {"old", "new", "new+features", "complexlit"}, kTokens = "new:";
    if (arm.find_first_of(" |") != std::string_view::npos) return false;
    if (arm.starts_with(kTokens)) {
        List<std::string> tokens = Split(arm.substr(kTokens.size()), ".");
        std::erase(tokens, "");
        return !tokens.empty() && std::ranges::all_of(tokens, CarPaintPresets::IsKnownToken);
    }
    const size_t slash = arm.find('/');
    return IsOneOf(kArms, arm) || (slash != std::string_view::npos && slash > 0);
}
