/*
 * Reads a schedule of five fields into one set of allowed values per field, then finds the next
 * moment by walking forward from a given one. Parsing is all or nothing: a bad field, a missing
 * one or a word too many gives no schedule. The search tests whole days first and looks at minutes
 * only on a day that fits.
 */
#include "economy/offers/cron_schedule.h"

#include <charconv>
#include <sstream>

#include "engine/text/utf8.h"

namespace {

struct CronRange {
    int low, high;
    std::string_view names = {};  // of three letters each, from `low` on

    std::optional<int> ValueOf(std::string_view word) const {
        // The position must be a multiple of three, or letters across two names would match: "ANF"
        // lies at 1 in "JANFEB" and is refused. "FEB" lies at 3, which gives 1 + 3 / 3 = 2.
        if (const size_t at = names.find(word); word.size() == 3 && at != names.npos && at % 3 == 0)
            return low + static_cast<int>(at / 3);
        int value = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        if (error != std::errc() || end != word.data() + word.size() || value < low || value > high) return {};
        return value;
    }

    bool AddItem(std::string_view item, std::bitset<60>& field) const {
        const size_t slash = item.find('/');
        const std::string_view span = item.substr(0, slash);
        const size_t dash = span.find('-');
        // The step is read with a lowest value of 1, because a step of 0 would keep the loop below
        // from ending.
        const auto step = slash == item.npos ? 1 : CronRange{1, high}.ValueOf(item.substr(slash + 1));
        const auto from = span == "*" ? low : ValueOf(span.substr(0, dash));
        // A start with a step but no end runs to the top of the field: for minutes "5/20" gives 5,
        // 25 and 45, while a plain "5" gives only 5. A range cannot wrap, so "FRI-MON" (5 to 1) is
        // refused.
        const auto to = dash != span.npos ? ValueOf(span.substr(dash + 1)) : span == "*" || slash != item.npos ? high : from;
        if (!step || !from || !to || *from > *to) return false;
        for (int value = *from; value <= *to; value += *step) field.set(static_cast<size_t>(value));
        return true;
    }

    bool Read(std::istream& words, std::bitset<60>& field) const {
        std::string word;
        if (!(words >> word)) return false;
        std::istringstream items(word);
        for (std::string item; std::getline(items, item, ',');)
            if (!AddItem(item, field)) return false;
        return true;
    }
};

}  // namespace

std::optional<CronSchedule> CronSchedule::Parse(std::string_view text) {
    std::istringstream words(ToUpper(text));
    CronSchedule schedule;
    // All fields are read from the same stream, so these calls must stay in the order of the text.
    const bool read = CronRange{0, 59}.Read(words, schedule.minutes) && CronRange{0, 23}.Read(words, schedule.hours) &&
                      CronRange{1, 31}.Read(words, schedule.days) &&
                      CronRange{1, 12, "JANFEBMARAPRMAYJUNJULAUGSEPOCTNOVDEC"}.Read(words, schedule.months) &&
                      CronRange{0, 7, "SUNMONTUEWEDTHUFRISAT"}.Read(words, schedule.weekDays);
    if (std::string more; !read || words >> more) return {};
    if (schedule.weekDays[7]) schedule.weekDays.reset(7).set(0);  // Sunday has two numbers
    // Counted after Sunday's two numbers became one, so a full week is 7. A field that allows
    // everything counts as unrestricted, whether written "*" or "1-31".
    schedule.eitherDay = schedule.days.count() < 31 && schedule.weekDays.count() < 7;
    return schedule;
}

bool CronSchedule::HasDay(DateTime day) const {
    const bool ofMonth = days[static_cast<size_t>(day.Day())], ofWeek = weekDays[static_cast<size_t>(day.DayOfWeek())];
    return months[static_cast<size_t>(day.Month())] && (eitherDay ? ofMonth || ofWeek : ofMonth && ofWeek);
}

std::optional<DateTime> CronSchedule::NextAfter(DateTime moment) const {
    // Eight years and not four, since a century year such as 2100 has no 29th of February.
    constexpr int kLongestWait = 8 * 366;  // days, from one 29th of February to the next
    for (int ahead = 0; ahead <= kLongestWait; ++ahead) {
        const DateTime day = moment.Date().AddDays(ahead);
        if (!HasDay(day)) continue;
        for (size_t minute = 0; minute < 24 * 60; ++minute) {
            if (!hours[minute / 60] || !minutes[minute % 60]) continue;
            // Strictly later: asked at exactly 18:00, "0 18 * * *" answers with 18:00 of the next
            // day.
            if (const DateTime next = day.AddMinutes(static_cast<double>(minute)); next > moment) return next;
        }
    }
    return {};
}
