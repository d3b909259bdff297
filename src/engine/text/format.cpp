/*
 * Fills the numbered places of a text with values. FormatAll copies the text into one growing
 * result; at a place, ReadPlace takes apart index, width and pattern, FormatValue::AddTo appends
 * the value, and FillUp pads what was just appended. AddTo switches on the kind of the value and
 * leaves numbers, dates and durations to their own writers. A broken place, or one without a
 * value, throws std::invalid_argument.
 */
#include "engine/text/format.h"

#include "engine/members/describe.h"
#include "engine/text/detail/date_text.h"
#include "engine/text/detail/number_text.h"
#include "engine/text/utf8.h"

namespace {

template <class Number>
void AddFloating(std::string& text, Number value, std::string_view pattern, const Culture& culture) {
    // NaN and infinity have no decimal digits, so they must not reach Decimal::Of.
    if (std::isnan(value)) text += "NaN";
    else if (std::isinf(value)) text += value < 0 ? "-Infinity" : "Infinity";
    else AddNumber(text, Decimal::Of(value), pattern, culture);
}

// "X4": at least four digits; a negative number is written as its bits.
void AddHexadecimal(std::string& text, uint64_t value, int bytes, std::string_view pattern) {
    // Removes the sign bits above the value's own size: -1 in two bytes is "FFFF". Eight bytes
    // skip this, as a shift by 64 bits is undefined.
    if (bytes < 8) value &= (uint64_t(1) << (bytes * 8)) - 1;
    char digits[24];
    int width = pattern.size() > 1 ? std::atoi(std::string(pattern.substr(1)).c_str()) : 1;
    // The width is capped at 16, all the digits 64 bits can have, so they fit the buffer.
    std::snprintf(digits, sizeof digits, pattern[0] == 'X' ? "%0*lX" : "%0*lx", std::min(width, 16), static_cast<unsigned long>(value));
    text += digits;
}

struct Place {
    size_t index = 0;
    int width = 0;
    std::string_view pattern;
};

[[noreturn]] void ThrowBroken(std::string_view text) { throw std::invalid_argument("the text \"" + std::string(text) + "\" has a broken place"); }

// What stands between two braces: index[,width][:pattern].
Place ReadPlace(std::string_view inside, std::string_view whole) {
    Place place;
    // The index takes neither a sign nor a blank, so "{}", "{-1}" and "{ 0}" are broken.
    auto [at, error] = std::from_chars(inside.data(), inside.data() + inside.size(), place.index);
    if (error != std::errc()) ThrowBroken(whole);
    inside.remove_prefix(static_cast<size_t>(at - inside.data()));
    if (inside.starts_with(',')) {
        inside.remove_prefix(std::min(inside.find_first_not_of(", "), inside.size()));
        auto [end, wrong] = std::from_chars(inside.data(), inside.data() + inside.size(), place.width);
        if (wrong != std::errc()) ThrowBroken(whole);
        inside.remove_prefix(static_cast<size_t>(end - inside.data()));
    }
    // Only the first colon separates; later ones belong to the pattern, as in "{0:HH:mm}".
    if (inside.starts_with(':')) place.pattern = inside.substr(1);
    else if (!inside.empty()) ThrowBroken(whole);
    return place;
}

void FillUp(std::string& text, size_t start, int width) {
    // Measures only what was added from `start` on; longer values are not cut. 42 at width 5 gets
    // three blanks in front, at -5 three behind.
    int missing = std::abs(width) - Utf16Length(std::string_view(text).substr(start));
    if (missing > 0) text.insert(width > 0 ? start : text.size(), static_cast<size_t>(missing), ' ');
}

}  // namespace

void FormatValue::AddTo(std::string& to, std::string_view pattern, const Culture& culture) const {
    const bool hexadecimal = !pattern.empty() && (pattern[0] == 'X' || pattern[0] == 'x');
    switch (kind) {
        case Kind::Bool: to += integer ? "True" : "False"; return;
        case Kind::Character: to += static_cast<char>(integer); return;
        case Kind::Integer:
        case Kind::Unsigned:
            if (hexadecimal) return AddHexadecimal(to, static_cast<uint64_t>(integer), bytes, pattern);
            return AddNumber(to, kind == Kind::Integer ? Decimal::Of(integer) : Decimal::Of(static_cast<uint64_t>(integer)), pattern, culture);
        // Back to float first, so that 0.1f gives "0.1" and not the longer digits of its double.
        case Kind::Float: return AddFloating(to, static_cast<float>(number), pattern, culture);
        case Kind::Double: return AddFloating(to, number, pattern, culture);
        case Kind::Text: to += text; return;
        case Kind::Enum:
            if (pattern == "D" || pattern == "d") to += std::to_string(integer);
            else to += EnumTable::Of(*type).NameOf(integer);
            return;
        // `other` must point to a living object of the type that `kind` names, as the cast checks
        // nothing.
        case Kind::Date: return AddDate(to, *static_cast<const DateTime*>(other), pattern, culture);
        case Kind::Span: return AddSpan(to, *static_cast<const TimeSpan*>(other), pattern);
        case Kind::Other: to += toText(other); return;
    }
}

std::string FormatAll(const Culture& culture, std::string_view text, std::initializer_list<FormatValue> values) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        char letter = text[i];
        if (letter != '{' && letter != '}') {
            result += letter;
        } else if (i + 1 < text.size() && text[i + 1] == letter) {
            // A doubled brace is written once, so "{{0}}" gives "{0}" and uses no value.
            result += letter;
            ++i;
        } else {
            // The first closing brace ends the place, so a pattern cannot contain one.
            size_t end = text.find('}', i);
            if (letter == '}' || end == text.npos) ThrowBroken(text);
            Place place = ReadPlace(text.substr(i + 1, end - i - 1), text);
            if (place.index >= values.size()) throw std::invalid_argument("the text \"" + std::string(text) + "\" has a place without a value");
            size_t start = result.size();
            // Places may repeat values or take them in another order, and a value that no place
            // names is ignored.
            values.begin()[place.index].AddTo(result, place.pattern, culture);
            if (place.width) FillUp(result, start, place.width);
            i = end;
        }
    }
    return result;
}

std::string ToText(const FormatValue& value, std::string_view pattern, const Culture& culture) {
    std::string text;
    value.AddTo(text, pattern, culture);
    return text;
}
