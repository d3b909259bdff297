/*
 * Writes dates and durations by patterns, appending to a text the caller owns. AddDate turns an
 * empty or one-letter pattern into a full one through Standard, then walks it, copying quoted and
 * escaped letters and handing each run of equal letters to AddField, where the length of the run
 * picks the form. AddSpan walks its pattern in a similar way with letters of its own.
 */
#include "engine/text/detail/date_text.h"

#include "engine/text/utf8.h"

namespace {

// The width is a minimum: 7 at width 2 is "07", 2025 at width 3 stays "2025". Values must not be
// negative, as the zeros would land in front of the minus sign.
void AddPadded(std::string& text, int64_t value, size_t width) {
    std::string digits = std::to_string(value);
    if (digits.size() < width) text.append(width - digits.size(), '0');
    text += digits;
}

// The view returned may point into `made`, so the caller keeps that string alive while it reads
// the pattern.
std::string_view Standard(char pattern, const Culture& culture, std::string& made) {
    switch (pattern) {
        case 'd': return culture.shortDate;
        case 'D': return culture.longDate;
        case 't': return culture.shortTime;
        case 'T': return made = std::string(culture.shortTime) + ":ss";
        case 'f': return made = std::string(culture.longDate) + ' ' + std::string(culture.shortTime);
        case 'F': return made = std::string(culture.longDate) + ' ' + std::string(culture.shortTime) + ":ss";
        case 'g': return made = std::string(culture.shortDate) + ' ' + std::string(culture.shortTime);
        case 'G': return made = std::string(culture.shortDate) + ' ' + std::string(culture.shortTime) + ":ss";
        case 's': return "yyyy-MM-ddTHH:mm:ss";
        default: throw std::invalid_argument(std::string("a date has no pattern \"") + pattern + '"');
    }
}

std::string_view Shortened(std::string_view name, const Culture& culture) { return Utf16Prefix(name, culture.shortLetters); }

void AddFraction(std::string& text, int64_t ticks, size_t digits, bool trimmed) {
    char all[16];
    // Leading zeros keep each digit at its place value: 500,000 ticks are "0500000", and two
    // digits of that are "05". Further digits are cut off, not rounded.
    std::snprintf(all, sizeof all, "%07d", static_cast<int>(ticks % TimeSpan::kSecond));
    std::string_view part(all, std::min<size_t>(digits, 7));
    while (trimmed && !part.empty() && part.back() == '0') part.remove_suffix(1);
    // When nothing is left of the fraction, the point written just before goes too: "ss.FFF" at
    // exactly five seconds is "05".
    if (trimmed && part.empty() && !text.empty() && text.back() == '.') text.pop_back();
    text += part;
}

void AddOffset(std::string& text, const DateTime& date, size_t digits) {
    int64_t minutes = (date.ToLocal().Ticks() - date.ToUtc().Ticks()) / TimeSpan::kMinute;
    text += minutes < 0 ? '-' : '+';
    // The sign is already written, so both parts use the absolute value: 330 minutes are "+5",
    // "+05" or "+05:30" for one, two or three letters.
    AddPadded(text, std::abs(minutes) / 60, digits == 1 ? 1 : 2);
    if (digits < 3) return;
    text += ':';
    AddPadded(text, std::abs(minutes) % 60, 2);
}

// One run of equal letters.
void AddField(std::string& text, const DateTime& date, char letter, size_t count, bool besideDay, const Culture& culture) {
    auto month = [&] { return (besideDay ? culture.monthsInDate : culture.months)[static_cast<size_t>(date.Month() - 1)]; };
    auto day = [&] { return culture.days[static_cast<size_t>(date.DayOfWeek())]; };
    switch (letter) {
        case 'y': return AddPadded(text, count <= 2 ? date.Year() % 100 : date.Year(), count);
        case 'M': text += count >= 4 ? month() : count == 3 ? Shortened(month(), culture) : ""; if (count < 3) AddPadded(text, date.Month(), count); return;
        case 'd': text += count >= 4 ? day() : count == 3 ? Shortened(day(), culture) : ""; if (count < 3) AddPadded(text, date.Day(), count); return;
        case 'H': return AddPadded(text, date.Hour(), std::min<size_t>(count, 2));
        // Hours 0 and 12 both become 12, and 13 becomes 1: (13 + 11) % 12 + 1.
        case 'h': return AddPadded(text, (date.Hour() + 11) % 12 + 1, std::min<size_t>(count, 2));
        case 'm': return AddPadded(text, date.Minute(), std::min<size_t>(count, 2));
        case 's': return AddPadded(text, date.Second(), std::min<size_t>(count, 2));
        case 'f': case 'F': return AddFraction(text, date.Ticks(), count, letter == 'F');
        case 't': text += std::string_view(date.Hour() < 12 ? "AM" : "PM").substr(0, count); return;
        case 'z': return AddOffset(text, date, count);
        // Letters without a meaning stand for themselves, which also carries separators and the
        // bytes of longer UTF-8 letters through unchanged.
        default: text.append(count, letter);
    }
}

}  // namespace

void AddDate(std::string& text, const DateTime& date, std::string_view pattern, const Culture& culture) {
    if (pattern == "o" || pattern == "O") return void(text += date.ToText());
    std::string made;
    if (pattern.empty()) pattern = "G";
    if (pattern.size() == 1) pattern = Standard(pattern[0], culture, made);
    // Settled before the loop, as the month may come before the day: "MMMM d" takes its name from
    // monthsInDate.
    const bool besideDay = pattern.find('d') != pattern.npos;
    for (size_t i = 0; i < pattern.size();) {
        char letter = pattern[i];
        if (letter == '\'' || letter == '"') {
            // A quote that is never closed runs to the end of the pattern; i then lands past the
            // end and the loop stops.
            size_t end = std::min(pattern.find(letter, i + 1), pattern.size());
            text += pattern.substr(i + 1, end - i - 1);
            i = end + 1;
        } else if (letter == '\\' && i + 1 < pattern.size()) {
            text += pattern[i + 1];
            i += 2;
        } else {
            size_t end = std::min(pattern.find_first_not_of(letter, i), pattern.size());
            AddField(text, date, letter, end - i, besideDay, culture);
            i = end;
        }
    }
}

// The parts are written without a sign, and hours are what whole days leave over: 26 hours in "h"
// give "2".
void AddSpan(std::string& text, TimeSpan span, std::string_view pattern) {
    if (pattern.empty() || pattern == "c") return void(text += span.ToText());
    for (size_t i = 0; i < pattern.size();) {
        char letter = pattern[i];
        if (letter == '\\' && i + 1 < pattern.size()) {
            text += pattern[i + 1];
            i += 2;
            continue;
        }
        size_t end = std::min(pattern.find_first_not_of(letter, i), pattern.size()), count = end - i;
        switch (letter) {
            case 'd': AddPadded(text, std::abs(span.Days()), count); break;
            case 'h': AddPadded(text, std::abs(span.Hours()), count); break;
            case 'm': AddPadded(text, std::abs(span.Minutes()), count); break;
            case 's': AddPadded(text, std::abs(span.Seconds()), count); break;
            // The remainder is taken before std::abs, as the lowest tick count has no positive
            // counterpart.
            case 'f': AddFraction(text, std::abs(span.Ticks() % TimeSpan::kSecond), count, false); break;
            default: text.append(count, letter);
        }
        i = end;
    }
}
