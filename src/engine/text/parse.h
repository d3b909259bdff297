// Reading values from texts. White space around them is allowed; whatever else does not belong gives nothing.
#pragma once

#include "engine/text/culture.h"

std::optional<int64_t> ParseInteger(std::string_view text);   // a sign and digits
template <std::integral T>
std::optional<T> ParseInteger(std::string_view text) {        // nothing either when it does not fit
    auto number = ParseInteger(text);
    return number && std::in_range<T>(*number) ? std::optional(static_cast<T>(*number)) : std::nullopt;
}

enum class GroupMarks { Allowed, Refused };
// "-1,234.5e3"; the point and the group marks are those of the culture.
std::optional<double> ParseNumber(std::string_view text, const Culture& culture = Culture::Invariant(), GroupMarks marks = GroupMarks::Allowed);
std::optional<bool> ParseBool(std::string_view text);         // True and False, in any case
