/*
 * Turns the decimal digits of a number into text by a standard or a drawn pattern. Decimal::Of
 * makes the digits, for floating numbers from the shortest text that reads back as the same value;
 * rounding and scaling then work on these digits alone. AddNumber chooses the way: a letter with
 * an optional digit count leads to Fixed, Scientific or Plain, while a drawn pattern is split into
 * sections, measured by Look, applied to the number by Fit and walked by AddDrawn. Rounding has to
 * come before Whole and Fraction, since a carry can add a digit before the point.
 */
#include "engine/text/detail/number_text.h"

namespace {

std::string Strip(std::string digits) {
    while (!digits.empty() && digits.back() == '0') digits.pop_back();
    return digits;
}

template <class T>
Decimal Shortest(T value) {
    char text[32];  // d.ddde+xx
    auto end = std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr;
    *end = 0;
    char* exponent = std::find(text, end, 'e');
    Decimal number;
    for (const char* at = text; at < exponent; ++at)
        if (*at != '.') number.digits += *at;
    number.digits = Strip(std::move(number.digits));
    // 1234.5 arrives as "1.2345e+03" and becomes "12345" with point 4: one more than the exponent,
    // as the point stands before the first digit here.
    number.point = number.digits.empty() ? 0 : std::atoi(exponent + 1) + 1;
    number.negative = value < 0;
    return number;
}

// The digits before the point, without grouping.
std::string Whole(const Decimal& number) {
    if (number.point <= 0) return {};
    std::string whole = number.digits.substr(0, static_cast<size_t>(number.point));
    // Puts back the zeros that were stripped: "12" with point 4 is "1200".
    whole.resize(static_cast<size_t>(number.point), '0');
    return whole;
}

std::string Fraction(const Decimal& number) {
    if (number.digits.empty() || number.point >= static_cast<int>(number.digits.size())) return {};
    if (number.point >= 0) return number.digits.substr(static_cast<size_t>(number.point));
    // A point below zero means zeros right behind it: "5" with point -2 is 0.005.
    return std::string(static_cast<size_t>(-number.point), '0') + number.digits;
}

std::string Grouped(const std::string& whole, std::string_view mark) {
    std::string text;
    for (size_t i = 0; i < whole.size(); ++i) {
        if (i > 0 && (whole.size() - i) % 3 == 0) text += mark;
        text += whole[i];
    }
    return text;
}

std::string Fixed(Decimal number, int decimals, bool grouped, const Culture& culture) {
    // A carry can reach the whole part: 9.995 to two decimals is 10.00. Afterwards the fraction
    // has at most `decimals` digits, so the resize below only adds zeros.
    number.Round(decimals);
    std::string whole = Whole(number), fraction = Fraction(number), text = number.negative ? "-" : "";
    if (whole.empty()) whole = "0";
    text += grouped ? Grouped(whole, culture.group) : whole;
    fraction.resize(static_cast<size_t>(decimals), '0');
    if (decimals > 0) text.append(culture.point) += fraction;
    return text;
}

std::string Scientific(Decimal number, int decimals, int exponentDigits, const Culture& culture) {  // -1: as many decimals as it has
    // Keeps decimals + 1 digits in all, wherever the point is: 1234.5 with two decimals keeps
    // "123" for "1.23E+003". The exponent is read later because a carry can raise it.
    if (decimals >= 0) number.Round(decimals + 1 - number.point);
    std::string digits = number.digits.empty() ? "0" : number.digits;
    if (decimals >= 0) digits.resize(static_cast<size_t>(decimals) + 1, '0');
    std::string text = number.negative ? "-" : "";
    text += digits[0];
    if (digits.size() > 1) text.append(culture.point).append(digits, 1);
    int exponent = number.digits.empty() ? 0 : number.point - 1;
    char tail[16];
    std::snprintf(tail, sizeof tail, "E%c%0*d", exponent < 0 ? '-' : '+', exponentDigits, std::abs(exponent));
    return text + tail;
}

std::string Plain(Decimal number, int digits, const Culture& culture) {
    if (digits > 0) number.Round(digits - number.point);
    // Without a digit count a number stays plain up to `precision` or its own digits, whichever is
    // more: the double 1e14 is written out, 1e15 is "1E+15". At the small end 0.0001 stays plain
    // and 0.00001 is "1E-05".
    int most = digits > 0 ? digits : std::max(static_cast<int>(number.digits.size()), number.precision);
    if (number.point > most || number.point < -3) return Scientific(std::move(number), -1, 2, culture);
    return Fixed(number, static_cast<int>(Fraction(number).size()), false, culture);
}

// --- drawn patterns ---

struct Section {
    std::string_view text;
    int whole = 0, leastWhole = 0, fraction = 0, leastFraction = 0;  // digits before and after the point
    int thousands = 0;                                               // so often the number is divided by 1000
    int hundreds = 0;                                                // multiplied by ten to this power
    bool grouped = false;
};

// Calls use(letter, literal) for each letter of a pattern.
template <class Use>
void ForLetters(std::string_view pattern, Use use) {
    for (size_t i = 0; i < pattern.size(); ++i) {
        char letter = pattern[i];
        // Backslashes and quotes that mark literals are not passed on themselves. A backslash at
        // the very end is an ordinary letter, and an unclosed quote makes the rest literal.
        if (letter == '\\' && i + 1 < pattern.size()) {
            ++i, use(pattern[i], true, i);
        } else if (letter == '\'' || letter == '"') {
            for (++i; i < pattern.size() && pattern[i] != letter; ++i) use(pattern[i], true, i);
        } else {
            use(letter, false, i);
        }
    }
}

// Gives at least one part, even for an empty pattern. The parts are views that keep their quotes
// and backslashes, because Look and AddDrawn read them again.
std::vector<std::string_view> Split(std::string_view pattern) {
    std::vector<std::string_view> parts;
    size_t start = 0;
    ForLetters(pattern, [&](char letter, bool literal, size_t at) {
        if (letter != ';' || literal) return;
        parts.push_back(pattern.substr(start, at - start));
        start = at + 1;
    });
    parts.push_back(pattern.substr(start));
    return parts;
}

Section Look(std::string_view text) {
    Section section{text};
    bool afterPoint = false;
    int commas = 0;  // since the last digit
    ForLetters(text, [&](char letter, bool literal, size_t) {
        if (literal) return;
        if (letter == '0' || letter == '#') {
            // A comma groups only once another digit follows it; commas right before the point or
            // the end divide. "#,##0" groups, "0,," divides by a million.
            if (commas > 0) section.grouped = true;
            commas = 0;
            if (afterPoint) {
                ++section.fraction;
                if (letter == '0') section.leastFraction = section.fraction;
            } else {
                ++section.whole;
                // From the first 0 on, each digit up to the point is required: "#0##" asks for at
                // least three.
                if (letter == '0' || section.leastWhole > 0) ++section.leastWhole;
            }
        } else if (letter == ',' && section.whole > 0 && !afterPoint) {
            ++commas;
        } else if (letter == '.' && !afterPoint) {
            afterPoint = true;
            section.thousands = std::exchange(commas, 0);
        } else if (letter == '%') {
            section.hundreds += 2;
        }
    });
    if (!afterPoint) section.thousands = commas;
    return section;
}

Decimal Fit(Decimal number, const Section& section) {
    // Scaling only moves the point: 1234567 in "0,,.0" goes from point 7 to 1 and is rounded to
    // 1.2. Zero has no digits and must keep point 0.
    if (!number.digits.empty()) number.point += section.hundreds - 3 * section.thousands;
    number.Round(section.fraction);
    return number;
}

void AddDrawn(std::string& text, const Decimal& number, const Section& section, const Culture& culture) {
    std::string whole = Whole(number), fraction = Fraction(number);
    if (whole.size() < static_cast<size_t>(section.leastWhole)) whole.insert(0, static_cast<size_t>(section.leastWhole) - whole.size(), '0');
    if (fraction.size() < static_cast<size_t>(section.leastFraction)) fraction.resize(static_cast<size_t>(section.leastFraction), '0');
    size_t place = static_cast<size_t>(section.whole);  // of the next drawn digit, counted from the point
    size_t next = 0, left = whole.size();
    bool afterPoint = false;
    ForLetters(section.text, [&](char letter, bool literal, size_t) {
        if (literal) {
            text += letter;
        } else if ((letter == '0' || letter == '#') && !afterPoint) {
            // `left` counts the whole digits not yet written. 12 in "#,##0" writes nothing until
            // `place` has come down to 2. 1234 writes its 1 at place 4 and the mark behind it, as
            // three digits are still to come.
            for (; left >= place && left > 0; --left) {  // the first drawn digit takes all that are in front of it
                text += whole[whole.size() - left];
                if (section.grouped && left > 1 && left % 3 == 1) text += culture.group;
            }
            --place;
        } else if (letter == '0' || letter == '#') {
            if (next < fraction.size()) text += fraction[next++];
        } else if (letter == '.' && !afterPoint) {
            afterPoint = true;
            for (; left > 0; --left) text += whole[whole.size() - left];  // of a pattern that begins with its point
            // No point without digits behind it: 3 in "0.##" is "3".
            if (!fraction.empty()) text += culture.point;
        } else if (letter != ',' && letter != '.') {
            text += letter;
        }
    });
}

void AddDrawn(std::string& text, Decimal number, std::string_view pattern, const Culture& culture) {
    std::vector<std::string_view> parts = Split(pattern);
    // A negative section of its own brings its own sign or brackets, so no minus is added. Without
    // one the first section is used, behind a "-".
    bool ownNegative = parts.size() > 1 && !parts[1].empty();
    Section section = Look(number.negative && ownNegative ? parts[1] : parts[0]);
    Decimal fitted = Fit(number, section);
    if (fitted.digits.empty()) {  // also what only rounds to zero
        section = Look(parts.size() > 2 && !parts[2].empty() ? parts[2] : parts[0]);
        // Starts again from the unrounded number, as this section may have another scale and other
        // decimals.
        fitted = Fit(number, section);
    } else if (fitted.negative && !ownNegative) {
        text += '-';
    }
    AddDrawn(text, fitted, section, culture);
}

}  // namespace

Decimal Decimal::Of(uint64_t value) {
    Decimal number;
    std::string digits = std::to_string(value);
    number.point = value ? static_cast<int>(digits.size()) : 0;
    number.digits = Strip(std::move(digits));
    // The highest uint64_t has 20 digits, so an integer gets no exponent unless a digit count asks
    // for fewer.
    number.precision = 20;
    return number;
}

Decimal Decimal::Of(int64_t value) {
    // Negated as unsigned, since the lowest int64_t has no positive counterpart.
    Decimal number = Of(value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value));
    number.negative = value < 0;
    return number;
}

Decimal Decimal::Of(double value) { return Shortest(value); }
Decimal Decimal::Of(float value) {
    Decimal number = Shortest(value);
    number.precision = 7;
    return number;
}

void Decimal::Round(int decimals) {
    int keep = point + decimals;
    if (keep >= static_cast<int>(digits.size())) return;
    // With keep 0 the first digit still decides: 0.5 to no decimals becomes 1. With keep below 0
    // the number is less than a tenth of the last place and vanishes.
    bool up = keep >= 0 && digits[static_cast<size_t>(keep)] >= '5';
    digits.resize(static_cast<size_t>(std::max(keep, 0)));
    // Nines that carry would become trailing zeros, which are not stored: 1.299 to two decimals
    // goes from "129" to "12" to "13". If no digit is left, the carry becomes a new first digit,
    // one place higher.
    if (up) {
        while (!digits.empty() && digits.back() == '9') digits.pop_back();
        if (digits.empty()) digits = "1", ++point;
        else ++digits.back();
    }
    digits = Strip(std::move(digits));
    // Thus -0.001 to two decimals is "0.00", without a minus.
    if (digits.empty()) point = 0, negative = false;
}

void AddNumber(std::string& text, Decimal number, std::string_view pattern, const Culture& culture) {
    char kind = pattern.empty() ? 'G' : pattern[0];
    int digits = -1;
    // A standard pattern is one letter and at most two more characters, which must form a number;
    // otherwise the pattern is taken as drawn.
    bool standard = pattern.size() <= 3 && std::isalpha(static_cast<unsigned char>(kind));
    if (standard && pattern.size() > 1) {
        auto [end, error] = std::from_chars(pattern.data() + 1, pattern.data() + pattern.size(), digits);
        standard = error == std::errc() && end == pattern.data() + pattern.size();
    }
    if (!standard) return AddDrawn(text, std::move(number), pattern, culture);
    auto decimals = [&](int otherwise) { return digits < 0 ? otherwise : digits; };
    switch (kind) {
        case 'F': case 'f': text += Fixed(std::move(number), decimals(2), false, culture); return;
        case 'N': case 'n': text += Fixed(std::move(number), decimals(2), true, culture); return;
        case 'E': case 'e': text += Scientific(std::move(number), decimals(6), 3, culture); return;
        case 'G': case 'g': case 'R': case 'r': text += Plain(std::move(number), digits, culture); return;
        case 'P': case 'p': {
            if (!number.digits.empty()) number.point += 2;
            std::string percent(culture.percent);
            // The culture's text must contain "{0}", or replace throws std::out_of_range. 0.256
            // with "P1" puts 25.6 there.
            text += percent.replace(percent.find("{0}"), 3, Fixed(std::move(number), decimals(2), true, culture));
            return;
        }
        case 'D': case 'd': {
            std::string whole = Fixed(number, 0, false, culture);
            // The minus does not count as a digit, and zeros go behind it: -42 with "D5" is
            // "-00042".
            size_t sign = whole[0] == '-', length = whole.size() - sign, wanted = static_cast<size_t>(decimals(1));
            if (length < wanted) whole.insert(sign, wanted - length, '0');
            text += whole;
            return;
        }
        default: throw std::invalid_argument("a number has no pattern \"" + std::string(pattern) + "\"");
    }
}
