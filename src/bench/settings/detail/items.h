// Reading the single words of the small languages.
#pragma once

#include "engine/core.h"

// "mbL3" after "mbL" is 3; nothing for another word or another figure.
inline std::optional<int> DigitAfter(std::string_view word, std::string_view item, int least, int most) {
    if (!item.starts_with(word) || item.size() != word.size() + 1) return {};
    const int digit = item.back() - '0';
    return digit >= least && digit <= most ? std::optional(digit) : std::nullopt;
}

// Turns on the switch of that name.
template <class Spec, size_t N>
bool SetSwitch(Spec& spec, const std::pair<std::string_view, bool Spec::*> (&switches)[N], std::string_view name) {
    for (const auto& [known, field] : switches) {
        if (known == name) return spec.*field = true;
    }
    return false;
}
