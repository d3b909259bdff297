// Moments and durations, to 100 ns. Calculations stop at the earliest and the latest date instead of running over.
#pragma once

#include "engine/text/culture.h"

class TimeSpan {
public:
    static constexpr int64_t kSecond = 10'000'000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;

    constexpr TimeSpan() = default;
    explicit constexpr TimeSpan(int64_t ticks) : ticks(ticks) {}
    constexpr TimeSpan(int hours, int minutes, int seconds) : ticks(hours * kHour + minutes * kMinute + seconds * kSecond) {}
    static TimeSpan FromDays(double days) { return Of(days, kDay); }
    static TimeSpan FromHours(double hours) { return Of(hours, kHour); }
    static TimeSpan FromMinutes(double minutes) { return Of(minutes, kMinute); }
    static TimeSpan FromSeconds(double seconds) { return Of(seconds, kSecond); }
    static TimeSpan FromMilliseconds(double milliseconds) { return Of(milliseconds, kSecond / 1000); }

    constexpr int64_t Ticks() const { return ticks; }
    // The whole, in one unit.
    constexpr double TotalDays() const { return static_cast<double>(ticks) / kDay; }
    constexpr double TotalHours() const { return static_cast<double>(ticks) / kHour; }
    constexpr double TotalMinutes() const { return static_cast<double>(ticks) / kMinute; }
    constexpr double TotalSeconds() const { return static_cast<double>(ticks) / kSecond; }
    constexpr double TotalMilliseconds() const { return static_cast<double>(ticks) / (kSecond / 1000); }
    // Its parts: hours 0 to 23, minutes and seconds 0 to 59; negative in a negative span.
    constexpr int Days() const { return static_cast<int>(ticks / kDay); }
    constexpr int Hours() const { return static_cast<int>(ticks / kHour % 24); }
    constexpr int Minutes() const { return static_cast<int>(ticks / kMinute % 60); }
    constexpr int Seconds() const { return static_cast<int>(ticks / kSecond % 60); }
    constexpr int Milliseconds() const { return static_cast<int>(ticks / (kSecond / 1000) % 1000); }

    TimeSpan operator+(TimeSpan other) const;
    TimeSpan operator-(TimeSpan other) const;
    TimeSpan operator-() const { return TimeSpan() - *this; }
    constexpr auto operator<=>(const TimeSpan&) const = default;

    std::string ToText() const;                                    // "1.02:03:04.5000000": days and fraction only when there are any
    static std::optional<TimeSpan> FromText(std::string_view text);

private:
    static TimeSpan Of(double count, int64_t unit);
    int64_t ticks = 0;
};

class DateTime {
public:
    enum class Kind : uint8_t { Unspecified, Utc, Local };

    constexpr DateTime() = default;  // the earliest: 0001-01-01
    explicit DateTime(int64_t ticks, Kind kind = Kind::Unspecified);
    // Throws std::out_of_range when there is no such date.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);
    static DateTime Earliest() { return DateTime(); }
    static DateTime Latest();        // the last 100 ns of the year 9999
    static DateTime UtcNow();
    static DateTime Now();           // in the device's time zone
    static DateTime Today() { return Now().Date(); }
    static DateTime FromUnixSeconds(int64_t seconds);            // since 1970, UTC
    static DateTime FromUnixMilliseconds(int64_t milliseconds);

    constexpr int64_t Ticks() const { return ticks; }
    constexpr Kind GetKind() const { return kind; }
    DateTime As(Kind other) const;   // the same digits, of another kind
    DateTime ToUtc() const;          // unspecified ones are taken as local
    DateTime ToLocal() const;        // unspecified ones are taken as UTC
    int64_t UnixSeconds() const;
    int64_t UnixMilliseconds() const;

    int Year() const;
    int Month() const;               // 1 to 12
    int Day() const;                 // 1 to 31
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return TimeOfDay().Milliseconds(); }
    int DayOfWeek() const;           // 0: Sunday
    int DayOfYear() const;           // 1 to 366
    DateTime Date() const { return DateTime(ticks - ticks % TimeSpan::kDay, kind); }
    constexpr TimeSpan TimeOfDay() const { return TimeSpan(ticks % TimeSpan::kDay); }

    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const;
    TimeSpan operator-(const DateTime& other) const { return TimeSpan(ticks - other.ticks); }
    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    DateTime AddMonths(int months) const;  // the last day of the month where it has fewer days

    // Only the digits count, not the kind.
    constexpr bool operator==(const DateTime& other) const { return ticks == other.ticks; }
    constexpr auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }

    std::string ToText() const;      // ISO 8601 with all seven digits: "2025-03-01T12:00:00.0000000Z"
    // Such a text, also with fewer digits, or only a date. One with an offset becomes local time.
    static std::optional<DateTime> FromText(std::string_view text);

private:
    int64_t ticks = 0;
    Kind kind = Kind::Unspecified;
};
