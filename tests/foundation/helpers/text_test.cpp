/*
 * Pins the exact texts that the localization and string helpers build: filled placeholders,
 * translations, numbers, durations, shortened names and cached counters. Most checks are pairs of
 * input and expected text, so a changed rounding or grouping rule shows at once. The chosen
 * language is state shared by the tests; the language test sets it back to English, which later
 * expectations such as "Sunday" need.
 */
#include "engine/storage/preferences.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/string_helper.h"
#include "support/engine_test.h"

namespace {

TEST(Localization, FillsInWhatIsNamed) {
    auto fill = [](std::string_view text, const List<StringParameter>& values) {
        return StringParameter::ReplaceByStringParameters(text, values);
    };
    // The text is gone through once: the "{[X]}" put in for Y is not filled again, and Z, which
    // has no value, stays as written.
    EXPECT_EQ(fill("{[X]} of {[Y]}, {[Z]}", {{"Y", "{[X]}"}, {"X", "2"}}), "2 of {[X]}, {[Z]}");
    EXPECT_EQ(fill("{[X", {{"X", "2"}}), "{[X");
    // A value that is itself a translation key is translated before it goes in.
    EXPECT_EQ(fill("Price: {[X]}", {{"X", "FREE"}}), "Price: Free");
    EXPECT_THROW(fill("{[X]}", {{"X", "1"}, {"X", "2"}}), std::invalid_argument);
    EXPECT_THROW(LocalizationHelper::GetTranslation("FREE", {{"X", "1"}, {"X", "2"}}), std::invalid_argument);
}

TEST(Localization, AnswersInTheChosenLanguage) {
    EXPECT_EQ(LocalizationHelper::GetTranslation("KMH"), "km/h");
    EXPECT_TRUE(LocalizationHelper::ExistKey("KMH"));
    EXPECT_FALSE(LocalizationHelper::ExistKey("km/h"));
    EXPECT_EQ(LocalizationHelper::GetTranslation("km/h"), "");

    ASSERT_EQ(LocalizationHelper::LanguagesCount(), 2);
    EXPECT_EQ(LocalizationHelper::GetLanguageAt(0), "English");
    EXPECT_EQ(LocalizationHelper::GetLanguageAt(1), "Turkish");
    LocalizationHelper::ChangeLanguage("Turkish");
    EXPECT_EQ(LocalizationHelper::GetTranslation("TEST/LAPS", {{"DONE", "2"}}), "2. tur");
    EXPECT_EQ(Preferences::GetText("language"), "Turkish");
    EXPECT_THROW(LocalizationHelper::ChangeLanguage("Klingon"), std::invalid_argument);
    LocalizationHelper::ChangeLanguage("English");
    EXPECT_EQ(LocalizationHelper::GetTranslation("TEST/LAPS", {{"DONE", "2"}}), "Lap 2");
}

TEST(Texts, OfNumbers) {
    EXPECT_EQ(StringHelper::NumberDoubleDigit(7), "07");
    EXPECT_EQ(StringHelper::NumberDoubleDigit(100), "100");
    EXPECT_EQ(StringHelper::NumberDoubleDigit(101), "00");
    EXPECT_EQ(StringHelper::NumberDoubleDigit(-1), "00");

    const std::pair<int64_t, const char*> wholes[] = {{0, "0"},          {999, "999"},           {1000, "1,000"},
                                                      {1005, "1,005"},   {1234567, "1,234,567"}, {999'999'999, "999,999,999"},
                                                      {-12345, "-12345"}};
    for (const auto& [number, text] : wholes) EXPECT_EQ(StringHelper::Score(number), text);
    // Positive fractions are cut to two decimals, so 1.999 gives 1.99, and dropped when the cut
    // leaves zeros, as with 12.004. A number a hair below a whole one still counts as whole:
    // 1999.99999999999 gives 2,000.
    const std::pair<double, const char*> fractions[] = {{12.5, "12.50"},  {12.05, "12.05"},       {12.004, "12"},
                                                        {12.29, "12.29"}, {1.999, "1.99"},        {1999.99999999999, "2,000"},
                                                        {-3.5, "-3"},     {3e9, "3,000,000,000"}, {std::nan(""), "0"}};
    for (const auto& [number, text] : fractions) EXPECT_EQ(StringHelper::Score(number), text) << number;

    EXPECT_EQ(StringHelper::Get2DecimalNumber(0.125), 0.12);
    EXPECT_EQ(StringHelper::GetDigitCount(-5), 1);
    EXPECT_EQ(StringHelper::GetDigitCount(10), 2);
    EXPECT_EQ(StringHelper::GetDigitCount(INT_MAX), 10);
}

TEST(Texts, OfTimes) {
    // At most two units are shown and zero ones are skipped, so 1h 0m 30s becomes "1h 30s". Whole
    // days are dropped: 26 hours are one day and 2 hours.
    const std::pair<TimeSpan, const char*> cases[] = {{TimeSpan(1, 5, 30), "1h 5m"},
                                                      {TimeSpan(0, 5, 30), "5m 30s"},
                                                      {TimeSpan(1, 0, 30), "1h 30s"},
                                                      {TimeSpan(26, 0, 0), "2h"},
                                                      {TimeSpan(), "0s"},
                                                      {TimeSpan(0, 0, -5), "0s"}};
    for (const auto& [span, text] : cases) EXPECT_EQ(StringHelper::ToLocalizedTimeText(span), text);
    EXPECT_EQ(StringHelper::GetDayNameLocalized(WeekDayHelper::GetWeekDay(0)), "Sunday");
    EXPECT_EQ(WeekDayHelper::GetWeekDay(1), 0);
}

TEST(Texts, OfNames) {
    EXPECT_EQ(StringHelper::ShortenUsername("elevenchars"), "elevenchars");
    // From twelve characters on, the first eight and the last two remain. Characters count, not
    // bytes: each "ş" below takes two bytes in UTF-8.
    EXPECT_EQ(StringHelper::ShortenUsername("twelve_chars"), "twelve_c...rs");
    EXPECT_EQ(StringHelper::ShortenUsername("şşşşşşşşşşşş"), "şşşşşşşş...şş");
}

TEST(Texts, OfCountersAreMadeOnce) {
    TabularDigitStrings speeds(0.6f, 1000), times(0.55f, 10, "00");
    std::string_view five = speeds.Get(5);
    EXPECT_EQ(five, "<mspace=0.6em>5");
    speeds.Get(1000);
    // The addresses are compared, so a view handed out earlier must stay valid while other numbers
    // are asked for.
    EXPECT_EQ(speeds.Get(5).data(), five.data());
    EXPECT_EQ(speeds.Get(1000), "<mspace=0.6em>1000");
    EXPECT_EQ(speeds.Get(-1), "<mspace=0.6em>-1");
    EXPECT_EQ(times.Get(7), "<mspace=0.55em>07");
}

}  // namespace
