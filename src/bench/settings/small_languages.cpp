/*
 * Reads and checks the short texts that describe a run: comma lists, single values, and words
 * joined with "+". TryParseCustom turns such a text into a CustomSpec, while the checks after it
 * only answer whether a text belongs to their vocabulary. Numbers behind words pass through
 * NumberedWord, which leans on the same TryInt and TryFloat as single values. The word tables are
 * constants, so no call depends on an earlier one.
 */
#include "bench/camera_motion_blur_bench.h"
#include "bench/settings/detail/items.h"
#include "engine/text/parse.h"
#include "engine/text/words.h"

namespace {

using Bench = CameraMotionBlurBench;

// N is deduced from the table, so words can be added without changing a count. The match is exact,
// including case.
template <size_t N>
bool IsOneOf(const std::string_view (&words)[N], std::string_view word) {
    return std::ranges::find(words, word) != std::end(words);
}

// A word with a number behind it, such as "upl16".
struct NumberedWord {
    std::string_view word;
    // Both ends are included.
    float least, most;
    // When set, the number must also parse as an integer, so "upl1.5" is refused although 1.5 lies
    // between 1 and 64.
    bool whole = true;
    // For "upl16" the prefix is cut off, "16" passes TryInt, and TryFloat yields 16 for the
    // comparison with the bounds.
    bool Fits(std::string_view item) const {
        if (!item.starts_with(word)) return false;
        item.remove_prefix(word.size());
        const auto number = whole && !Bench::TryInt(item) ? std::nullopt : Bench::TryFloat(item);
        return number && *number >= least && *number <= most;
    }
};
// The smallest positive float turns the inclusive lower bound into "more than zero": "tpa0" is
// refused, "tpa0.5" fits.
constexpr float kAboveZero = std::numeric_limits<float>::denorm_min();

}  // namespace

// Blank pieces are dropped, while order and duplicates stay: "a, ,b,a" gives a, b, a.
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
    // The test comes after narrowing to float, so a number too large for a float is refused
    // instead of passing as infinity.
    return number && std::isfinite(float(*number)) ? std::optional(float(*number)) : std::nullopt;
}

// Starts from a default CustomSpec, so whatever the text does not name keeps its default, and
// "low" adds nothing. A single unknown piece rejects the whole text. Of two levels for the same
// word the later one wins: "res1+res3" ends with Res 3.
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
        // DigitAfter has accepted the item by now, so its last character is the digit: "res2"
        // gives '2' - '0' = 2.
        spec.*level->second = item.back() - '0';
    }
    return spec;
}

// One state only, without "+". "smaa" also starts with "s", but it is found in the table; as a
// numbered word it would fail, since "maa" is no number.
bool Bench::IsValidState(std::string_view state) {
    static constexpr std::string_view kStates[] = {"", "ldr", "hdr", "fsr", "lin", "smaa"};
    return IsOneOf(kStates, state) || NumberedWord{"refl", 1, 5}.Fits(state) || NumberedWord{"s", 640, 3840}.Fits(state);
}

bool Bench::IsLoadPolicy(std::string_view policy) {
    static constexpr std::string_view kWords[] = {"base",    "close",   "addr",     "skipu",   "ps7a0",  "gc",    "pre",
                                                  "tpa",     "tps",     "tpx",      "pf10",    "rcskip", "tjoin", "rtp0",
                                                  "rtp1",    "pf80",    "mskip0",   "mskip1",  "dw0",    "dw1",   "dwforce",
                                                  "dwproc0", "dwproc1", "elpwarm0", "elpwarm1"};
    // "tpa" and "tps" are in both tables, so they may stand bare or carry a number. "poolms5" also
    // begins with "pool", but "ms5" is no integer, so only the "poolms" entry accepts it.
    static constexpr NumberedWord kNumbered[] = {{"upl", 1, 64},
                                                 {"buf", 1, 64},
                                                 {"bootfps", 10, 120},
                                                 {"tpa", kAboveZero, 500, false},
                                                 {"tps", kAboveZero, 500, false},
                                                 {"poolms", kAboveZero, 50, false},
                                                 {"pool", 0, 64},
                                                 {"fade", 1, 2000}};
    // Pieces are compared untrimmed: "gc+upl16" passes, "gc + upl16" does not.
    return std::ranges::all_of(Split(policy, "+"), [](const std::string& item) {
        return IsOneOf(kWords, item) || std::ranges::any_of(kNumbered, [&](const NumberedWord& word) { return word.Fits(item); });
    });
}

// The order counts: "c2+u1" passes and "u1+c2" does not.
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
        // "shots" may only come last: as the second of two parts it passes, as the second of three
        // it fails because 1 + 1 < 3.
        if (!IsOneOf(ConeArmMods, parts[i]) || (parts[i] == "shots" && i + 1 < parts.Count())) return false;
    }
    return true;
}
