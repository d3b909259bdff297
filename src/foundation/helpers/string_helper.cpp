#include "foundation/helpers/string_helper.h"

#include "engine/math/numbers.h"
#include "engine/text/format.h"
#include "engine/text/utf8.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/types/app.h"

namespace {

// 0 to 100 with at least so many digits.
std::vector<std::string> Padded(std::string_view pattern) {
    std::vector<std::string> all;
    for (int i = 0; i <= 100; ++i) all.push_back(ToText(i, pattern));
    return all;
}

}  // namespace

const std::string& StringHelper::NumberDoubleDigit(int number) {
    static const std::vector<std::string> known = Padded("00");
    return known[number < 0 || number > 100 ? 0 : static_cast<size_t>(number)];
}

std::string StringHelper::GetCached3Digits(int number) {
    static const std::vector<std::string> known = Padded("000");
    return number < 0 || number > 100 ? ToText(number) : known[static_cast<size_t>(number)];
}

std::string StringHelper::ToLocalizedTimeText(TimeSpan span) {
    const std::pair<int, const char*> parts[] = {{span.Hours(), "ABBREVIATIONS/HOUR_SHORT"},
                                                 {span.Minutes(), "ABBREVIATIONS/MINUTE_SHORT"},
                                                 {span.Seconds(), "ABBREVIATIONS/SECOND_SHORT"}};
    std::string text;
    int shown = 0;
    for (const auto& [number, unit] : parts) {
        if (number <= 0 || shown == 2) continue;
        if (shown++) text += ' ';
        text += ToText(number) + LocalizationHelper::GetTranslation(unit);
    }
    return shown ? text : "0" + LocalizationHelper::GetTranslation("ABBREVIATIONS/SECOND_SHORT");
}

std::string StringHelper::Score(int64_t number) {
    std::string groups;
    for (; number > 999; number /= 1000) groups = "," + GetCached3Digits(static_cast<int>(number % 1000)) + groups;
    return ToText(number) + groups;
}

std::string StringHelper::Score(double number) {
    int64_t whole = ToInt64(number);
    // What is missing to a full hundredth only because the number is binary counts as there.
    int hundredths = ToInt((number - static_cast<double>(whole)) * 100 + 1e-6);
    if (hundredths == 100) ++whole, hundredths = 0;
    return hundredths < 1 ? Score(whole) : Score(whole) + "." + NumberDoubleDigit(hundredths);
}

double StringHelper::Get2DecimalNumber(double number) {
    return static_cast<double>(RoundHalfEven(static_cast<float>(number) * 100)) / 100;
}

int StringHelper::GetDigitCount(int number) {
    int digits = 1;
    for (; number > 9; number /= 10) ++digits;
    return digits;
}

std::string StringHelper::ShortenUsername(std::string_view name) {
    if (Utf16Length(name) < 12) return std::string(name);
    return std::string(Utf16Prefix(name, 8)) + "..." + std::string(Utf16Suffix(name, 2));
}

std::string StringHelper::GetDayNameLocalized(int day) {
    return LocalizationHelper::GetTranslation(ToText(static_cast<WeekDays>(day)));
}
std::string StringHelper::ToTitleCase(std::string_view text) { return ToTitle(text, Culture::Device()); }
std::string StringHelper::ToUpperCase(std::string_view text) { return ToUpper(text, Culture::Device()); }

TabularDigitStrings::TabularDigitStrings(float digitWidthEm, int cacheSize, std::string format)
    : prefix("<mspace=" + ToText(digitWidthEm) + "em>"),
      format(std::move(format)),
      cache(static_cast<size_t>(std::max(cacheSize, 0))) {
    for (int i = 0; i < cacheSize; ++i) cache[static_cast<size_t>(i)] = Make(i);
}

std::string_view TabularDigitStrings::Get(int value) {
    if (value < 0 || static_cast<size_t>(value) >= cache.size()) return last = Make(value);
    return cache[static_cast<size_t>(value)];
}

std::string TabularDigitStrings::Make(int value) const { return prefix + ToText(value, format); }
