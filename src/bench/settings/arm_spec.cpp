#include "bench/settings/arm_spec.h"

#include "bench/settings/detail/items.h"
#include "engine/text/words.h"

bool BenchArmSpec::TryParse(std::string_view text, BenchArmSpec& spec) {
    static constexpr std::pair<std::string_view, bool BenchArmSpec::*> kSwitches[] = {
        {"post", &BenchArmSpec::Post},   {"fxaa", &BenchArmSpec::Fxaa},      {"flare", &BenchArmSpec::Flare},
        {"bloom", &BenchArmSpec::Bloom}, {"smaa", &BenchArmSpec::Smaa},      {"shOff", &BenchArmSpec::ShOff},
        {"mbOff", &BenchArmSpec::MbOff}, {"reflOff", &BenchArmSpec::ReflOff}};
    spec = {};
    spec.Name = text;
    for (const std::string& piece : Split(text, "+")) {
        const std::string_view item = Trim(piece);
        if (item == "base" || SetSwitch(spec, kSwitches, item)) continue;
        if (const auto level = DigitAfter("mbL", item, 1, 5)) spec.MbLevel = *level;
        else if (const auto mode = DigitAfter("sbag", item, 0, 2)) spec.Sbag = *mode;
        else return false;
    }
    return spec.Post ? !(spec.Fxaa && spec.Smaa) : !(spec.Fxaa || spec.Flare || spec.Bloom || spec.Smaa);
}

bool BenchArmSpec::SamePost(const BenchArmSpec* other) const {
    const auto post = [](const BenchArmSpec& spec) { return std::tie(spec.Post, spec.Fxaa, spec.Flare, spec.Bloom, spec.Smaa); };
    return other && post(*this) == post(*other);
}
