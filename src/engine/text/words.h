// Cutting texts up and putting them together.
#pragma once

#include "engine/core/list.h"

std::string_view Trim(std::string_view text);       // white space of every script, at both ends
std::string_view TrimStart(std::string_view text);
std::string_view TrimEnd(std::string_view text);
List<std::string> Split(std::string_view text, std::string_view separator);  // empty pieces stay; one piece without a separator
std::string Replace(std::string_view text, std::string_view part, std::string_view by);
bool EqualIgnoringCase(std::string_view a, std::string_view b);
bool Contains(std::string_view text, std::string_view part);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);

template <class Texts>
std::string Join(const Texts& texts, std::string_view separator) {
    std::string all;
    bool first = true;
    for (const auto& text : texts) {
        if (!std::exchange(first, false)) all += separator;
        all += text;
    }
    return all;
}
