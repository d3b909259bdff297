#include "engine/text/date_time.h"

#include <ctime>

#include "engine/math/numbers.h"
#include "engine/time/clock.h"

namespace {

constexpr int64_t kUnixEpoch = 621'355'968'000'000'000;  // 1970 in ticks
constexpr int64_t kLatest = 3'155'378'975'999'999'999;

int64_t Add(int64_t a, int64_t b) {
    int64_t sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return b > 0 ? INT64_MAX : INT64_MIN;
}

std::chrono::year_month_day DateOf(int64_t ticks) {
    return std::chrono::sys_days(std::chrono::days((ticks - kUnixEpoch) / TimeSpan::kDay - (ticks < kUnixEpoch && ticks % TimeSpan::kDay)));
}

int64_t TicksOf(int year, int month, int day) {
    std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                     std::chrono::day(static_cast<unsigned>(day))};
    if (!date.ok() || year < 1 || year > 9999) throw std::out_of_range("there is no such date");
    return kUnixEpoch + std::chrono::sys_days(date).time_since_epoch().count() * TimeSpan::kDay;
}

// How far local time is ahead at that moment, summer time included.
int64_t OffsetAt(int64_t utcTicks) {
    std::time_t seconds = static_cast<std::time_t>((utcTicks - kUnixEpoch) / TimeSpan::kSecond);
    std::tm local{};
    localtime_r(&seconds, &local);
    return local.tm_gmtoff / 60 * TimeSpan::kMinute;  // whole minutes, which a text can hold: long ago zones had seconds
}

// Reads a text from left to right.
struct Scanner {
    std::string_view rest;

    bool Take(char letter) {
        if (rest.empty() || rest[0] != letter) return false;
        rest.remove_prefix(1);
        return true;
    }
    // A number of `least` to `most` digits; -1 when there is none.
    int64_t Number(size_t least, size_t most) {
        int64_t number = 0;
        size_t count = 0;
        while (count < rest.size() && count < most && rest[count] >= '0' && rest[count] <= '9') number = number * 10 + (rest[count++] - '0');
        if (count < least) return -1;
        rest.remove_prefix(count);
        return number;
    }
    // What follows a point, in ticks; finer digits are cut off.
    int64_t Fraction() {
        int64_t ticks = 0;
        int64_t unit = TimeSpan::kSecond;
        for (int64_t digit; (digit = Number(1, 1)) >= 0;) ticks += digit * (unit /= 10);
        return ticks;
    }
};

std::string Fraction(int64_t ticks) {
    char text[16];
    std::snprintf(text, sizeof text, ".%07d", static_cast<int>(ticks % TimeSpan::kSecond));
    return text;
}

}  // namespace

TimeSpan TimeSpan::Of(double count, int64_t unit) { return TimeSpan(ToInt64(RoundHalfEven(count * static_cast<double>(unit)))); }

TimeSpan TimeSpan::operator+(TimeSpan other) const { return TimeSpan(Add(ticks, other.ticks)); }
TimeSpan TimeSpan::operator-(TimeSpan other) const {
    return TimeSpan(other.ticks == INT64_MIN ? Add(Add(ticks, INT64_MAX), 1) : Add(ticks, -other.ticks));
}

std::string TimeSpan::ToText() const {
    uint64_t size = ticks < 0 ? 0 - static_cast<uint64_t>(ticks) : static_cast<uint64_t>(ticks);
    auto part = [&](int64_t unit, uint64_t limit) { return static_cast<int>(size / static_cast<uint64_t>(unit) % limit); };
    char text[48];
    int length = std::snprintf(text, sizeof text, "%s", ticks < 0 ? "-" : "");
    if (int days = part(kDay, UINT64_MAX)) length += std::snprintf(text + length, sizeof text - 20, "%d.", days);
    std::snprintf(text + length, 16, "%02d:%02d:%02d", part(kHour, 24), part(kMinute, 60), part(kSecond, 60));
    uint64_t fraction = size % static_cast<uint64_t>(kSecond);
    return fraction ? text + Fraction(static_cast<int64_t>(fraction)) : text;
}

std::optional<TimeSpan> TimeSpan::FromText(std::string_view text) {
    Scanner scan{text};
    bool negative = scan.Take('-');
    int64_t days = 0, hours = scan.Number(1, 8);
    if (scan.Take('.')) days = std::exchange(hours, scan.Number(1, 2));
    else if (scan.rest.empty() && hours >= 0) days = std::exchange(hours, 0);
    int64_t minutes = 0, seconds = 0, fraction = 0;
    if (!scan.rest.empty()) {
        if (!scan.Take(':')) return std::nullopt;
        minutes = scan.Number(1, 2);
        if (scan.Take(':')) {
            seconds = scan.Number(1, 2);
            if (scan.Take('.')) fraction = scan.Fraction();
        }
    }
    if (!scan.rest.empty() || days < 0 || hours < 0 || hours > 23 || minutes < 0 || minutes > 59 || seconds < 0 || seconds > 59) return std::nullopt;
    if (days > INT64_MAX / kDay) return std::nullopt;
    TimeSpan span = TimeSpan(days * kDay) + TimeSpan(hours * kHour + minutes * kMinute + seconds * kSecond + fraction);
    return negative ? -span : span;
}

DateTime::DateTime(int64_t ticks, Kind kind) : ticks(Clamp(ticks, 0, kLatest)), kind(kind) {}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind)
    : ticks(TicksOf(year, month, day) + TimeSpan(hour, minute, second).Ticks()), kind(kind) {
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) throw std::out_of_range("there is no such time of day");
}

DateTime DateTime::Latest() { return DateTime(kLatest); }
DateTime DateTime::UtcNow() { return DateTime(Time::UtcTicks(), Kind::Utc); }
DateTime DateTime::Now() { return UtcNow().ToLocal(); }
DateTime DateTime::FromUnixSeconds(int64_t seconds) {
    return DateTime(kUnixEpoch, Kind::Utc) + TimeSpan(Clamp(seconds, -kLatest / TimeSpan::kSecond, kLatest / TimeSpan::kSecond) * TimeSpan::kSecond);
}
DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds) {
    constexpr int64_t unit = TimeSpan::kSecond / 1000;
    return DateTime(kUnixEpoch, Kind::Utc) + TimeSpan(Clamp(milliseconds, -kLatest / unit, kLatest / unit) * unit);
}

DateTime DateTime::As(Kind other) const { return DateTime(ticks, other); }
DateTime DateTime::ToUtc() const {
    if (kind == Kind::Utc) return *this;
    // The offset belongs to the moment itself, which is only known with it: a second look settles it around a change of time.
    int64_t offset = OffsetAt(ticks - OffsetAt(ticks));
    return DateTime(ticks - offset, Kind::Utc);
}
DateTime DateTime::ToLocal() const { return kind == Kind::Local ? *this : DateTime(ticks + OffsetAt(ticks), Kind::Local); }

int64_t DateTime::UnixSeconds() const { return UnixMilliseconds() / 1000 - (UnixMilliseconds() % 1000 < 0); }
int64_t DateTime::UnixMilliseconds() const {
    constexpr int64_t unit = TimeSpan::kSecond / 1000;
    return ToUtc().ticks / unit - kUnixEpoch / unit;
}

int DateTime::Year() const { return static_cast<int>(DateOf(ticks).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(DateOf(ticks).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(DateOf(ticks).day())); }
int DateTime::DayOfWeek() const { return static_cast<int>((ticks / TimeSpan::kDay + 1) % 7); }
int DateTime::DayOfYear() const { return static_cast<int>((ticks - TicksOf(Year(), 1, 1)) / TimeSpan::kDay) + 1; }

DateTime DateTime::operator+(TimeSpan span) const { return DateTime(Add(ticks, span.Ticks()), kind); }
DateTime DateTime::operator-(TimeSpan span) const { return *this + -span; }

DateTime DateTime::AddMonths(int months) const {
    int64_t month = static_cast<int64_t>(Year()) * 12 + Month() - 1 + months;
    if (month < 12) return DateTime(0, kind);
    if (month >= 120'000) return DateTime(kLatest, kind);
    int year = static_cast<int>(month / 12), inYear = static_cast<int>(month % 12) + 1;
    auto last = std::chrono::year_month_day_last(std::chrono::year(year), std::chrono::month_day_last(std::chrono::month(static_cast<unsigned>(inYear)))).day();
    int day = std::min(Day(), static_cast<int>(static_cast<unsigned>(last)));
    return DateTime(TicksOf(year, inYear, day) + TimeOfDay().Ticks(), kind);
}

std::string DateTime::ToText() const {
    char text[48];
    std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d", Year(), Month(), Day(), Hour(), Minute(), Second());
    std::string all = text + Fraction(ticks);
    if (kind == Kind::Utc) return all + 'Z';
    if (kind == Kind::Unspecified) return all;
    int64_t minutes = (ticks - ToUtc().ticks) / TimeSpan::kMinute;
    std::snprintf(text, sizeof text, "%c%02d:%02d", minutes < 0 ? '-' : '+', static_cast<int>(std::abs(minutes) / 60 % 100), static_cast<int>(std::abs(minutes) % 60));
    return all + text;
}

std::optional<DateTime> DateTime::FromText(std::string_view text) {
    Scanner scan{text};
    int64_t year = scan.Number(4, 4), month = scan.Take('-') ? scan.Number(1, 2) : -1, day = scan.Take('-') ? scan.Number(1, 2) : -1;
    int64_t hour = 0, minute = 0, second = 0, fraction = 0;
    if (scan.Take('T') || scan.Take(' ')) {
        hour = scan.Number(1, 2);
        minute = scan.Take(':') ? scan.Number(1, 2) : -1;
        if (scan.Take(':')) second = scan.Number(1, 2);
        if (scan.Take('.')) fraction = scan.Fraction();
    }
    if (month < 1 || day < 1 || hour < 0 || minute < 0 || second < 0) return std::nullopt;
    Kind kind = Kind::Unspecified;
    int64_t offset = 0;
    if (scan.Take('Z')) {
        kind = Kind::Utc;
    } else if (!scan.rest.empty()) {
        int64_t sign = scan.Take('-') ? -1 : scan.Take('+') ? 1 : 0;
        int64_t hours = scan.Number(2, 2), minutes = scan.Take(':') || !scan.rest.empty() ? scan.Number(2, 2) : 0;
        if (!sign || hours < 0 || hours > 14 || minutes < 0 || minutes > 59) return std::nullopt;
        offset = sign * (hours * TimeSpan::kHour + minutes * TimeSpan::kMinute);
        kind = Kind::Local;
    }
    if (!scan.rest.empty()) return std::nullopt;
    try {
        DateTime date(static_cast<int>(year), static_cast<int>(month), static_cast<int>(day), static_cast<int>(hour), static_cast<int>(minute),
                      static_cast<int>(second), kind);
        date.ticks += fraction;
        return kind == Kind::Local ? DateTime(date.ticks - offset, Kind::Utc).ToLocal() : date;
    } catch (const std::out_of_range&) {
        return std::nullopt;
    }
}
