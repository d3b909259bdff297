// Numbers, times and names as the player sees them.
#pragma once

#include "engine/text/date_time.h"

class StringHelper {
public:
    static const std::string& NumberDoubleDigit(int number);  // "07"; "00" for what is below 0 or above 100
    static std::string GetCached3Digits(int number);          // "007"
    static std::string ToLocalizedTimeText(TimeSpan span);    // "1h 5m": its two largest units that are not 0, days left out

    static std::string Score(int64_t number);  // "1,234,567"
    template <std::integral T>
    static std::string Score(T number) {
        return Score(static_cast<int64_t>(number));
    }
    static std::string Score(double number);  // with two decimals, unless both are 0
    static double Get2DecimalNumber(double number);
    static int GetDigitCount(int number);  // 1 for 0 and below
    static bool IsOdd(int number) { return number & 1; }

    static std::string ShortenUsername(std::string_view name);  // from 12 characters on: the first 8, "..." and the last 2
    static std::string GetDayNameLocalized(int day);            // 0: Monday
    static std::string ToTitleCase(std::string_view text);
    static std::string ToUpperCase(std::string_view text);

    static constexpr std::string_view PlatformStoreName = "Google Play", PlatformSocialName = "Google Play Games";
};

// Counters whose digits all take the same width. Texts that were made once are not made again.
class TabularDigitStrings {
public:
    TabularDigitStrings(float digitWidthEm, int cacheSize, std::string format = {});
    std::string_view Get(int value);  // it holds until the next call

private:
    std::string Make(int value) const;
    std::string prefix, format, last;
    std::vector<std::string> cache;  // of 0 and up
};

class WeekDayHelper {
public:
    // Of calendars that begin with Sunday, as one that begins with Monday.
    static constexpr int GetWeekDay(int dayOfWeek) { return (dayOfWeek + 6) % 7; }
};
