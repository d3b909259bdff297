/*
 * Turns texts into integers, numbers and truth values, or into nothing when a part does not
 * belong. Each function trims first and then needs the whole rest to be used up. Integers go
 * straight to std::from_chars, while numbers are first rewritten in the invariant form that it
 * reads.
 */
#include "engine/text/parse.h"

#include "engine/text/words.h"

std::optional<int64_t> ParseInteger(std::string_view text) {
    text = Trim(text);
    // std::from_chars knows no plus sign, so it is taken off here. "+-5" keeps its plus and is
    // refused for it, as is a lone "+".
    if (text.starts_with('+') && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // A number beyond 64 bits also gives nothing.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::optional<double> ParseNumber(std::string_view text, const Culture& culture, GroupMarks marks) {
    text = Trim(text);
    std::string plain;  // as the invariant culture writes it, without group marks
    bool whole = true, digits = false;
    for (size_t i = 0; i < text.size();) {
        std::string_view rest = text.substr(i);
        if (whole && rest.starts_with(culture.point)) {
            plain += '.';
            whole = false;
            i += culture.point.size();
        } else if (whole && digits && marks == GroupMarks::Allowed && rest.starts_with(culture.group)) {
            i += culture.group.size();
        } else {
            char letter = text[i++];
            bool exponent = digits && (letter == 'e' || letter == 'E');
            bool sign = (letter == '+' || letter == '-') && (plain.empty() || plain.back() == 'e');
            if (letter >= '0' && letter <= '9') digits = true;
            else if (exponent) letter = 'e', whole = false;
            else if (!sign) return std::nullopt;
            if (letter != '+') plain += letter;
        }
    }
    double number = 0;
    auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), number);
    // Catches what the loop let through, such as "1e" or "1e5e3", where reading stops early.
    if (end != plain.data() + plain.size() || error == std::errc::invalid_argument) return std::nullopt;
    if (error == std::errc::result_out_of_range) return std::strtod(plain.c_str(), nullptr);  // zero or infinite
    return number;
}

std::optional<bool> ParseBool(std::string_view text) {
    text = Trim(text);
    if (EqualIgnoringCase(text, "true")) return true;
    if (EqualIgnoringCase(text, "false")) return false;
    return std::nullopt;
}
