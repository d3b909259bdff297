/*
 * Pins down how values become text: the places in a format string, the number patterns, and the
 * marks and words of a culture. Format picks an argument for a place and may give it a width and a
 * pattern; ToText applies such a pattern to a single value. Without a culture the results have a
 * decimal point, grouping commas and English names. Malformed places and unknown patterns throw
 * std::invalid_argument.
 */
#include <gtest/gtest.h>

#include "engine/members/describe.h"
#include "engine/text/date_time.h"
#include "engine/text/format.h"

namespace {

// Drive follows Park and so is 2, the number that the pattern D shows in place of the name.
enum class Gear { Park = 1, Drive };
DESCRIBE_ENUM(Gear, Park, Drive);

TEST(Format, FillsPlaces) {
    // Doubled braces stand for one, so {{{2}}} is a brace, the third argument and a brace.
    EXPECT_EQ(Format("{0} of {1}: {{{2}}} {0}", 3, std::string("ten"), true), "3 of ten: {True} 3");
    // A positive width pads on the left, a negative one on the right, and text that is too long is
    // not cut. The width counts characters: ä takes two bytes in UTF-8 but still gets three blanks
    // to fill 4.
    EXPECT_EQ(Format("[{0,6:0.0}|{1,-4}|{2,2}]", 2.25f, "ä", "long"), "[   2.3|ä   |long]");
    EXPECT_EQ(Format("{0} {0:D} {1}", Gear::Drive, TimeSpan(1, 5, 9)), "Drive 2 01:05:09");
    // With one argument, {1} points past the end and is refused like a broken brace.
    for (const char* broken : {"{", "}", "{1}", "{x}", "{0", "{0;}"}) EXPECT_THROW(Format(broken, 1), std::invalid_argument) << broken;
}

TEST(Format, NumbersFollowTheirPattern) {
    // FormatValue keeps the type it was given, which matters for -1 with x4: a 32-bit int has
    // eight hex digits, and the 4 is merely a minimum.
    struct Case {
        FormatValue value;
        const char *pattern, *text;
    };
    // Halves round away from zero on the short decimal form: 1.005 gives 1.01 although the double
    // lies slightly below it. A negative number that rounds to zero loses its sign, so -0.04 with
    // F1 is 0.0. In custom patterns a 0 forces a digit and a # leaves it out; commas at the end
    // divide by a thousand each, so 12345678 with two of them is 12. Sections split by semicolons
    // serve positive, negative and zero.
    for (const Case& c : std::initializer_list<Case>{
             {1.0f, "", "1"}, {0.1f, "", "0.1"}, {1e15, "", "1E+15"}, {123456789012345.0, "", "123456789012345"}, {1e-5f, "", "1E-05"},
             {12345678.f, "", "12345678"}, {std::nan(""), "0.0", "NaN"}, {-7, "", "-7"}, {UINT64_MAX, "", "18446744073709551615"}, {INT64_MIN, "", "-9223372036854775808"},
             {2.5, "F0", "3"}, {1.005, "F2", "1.01"}, {0.145f, "F2", "0.15"}, {9.996, "F2", "10.00"}, {-0.04, "F1", "0.0"}, {0.5, "0", "1"}, {0.4, "0", "0"},
             {1234567, "N0", "1,234,567"}, {-1234.5, "N2", "-1,234.50"}, {7, "D3", "007"}, {-7, "D2", "-07"}, {255, "X", "FF"}, {-1, "x4", "ffffffff"},
             {0.125, "P1", "12.5 %"}, {1234.5, "E2", "1.23E+003"}, {1234.5, "G2", "1.2E+03"}, {1234.5, "G5", "1234.5"},
             {0.5, "0.##", "0.5"}, {1, "0.##", "1"}, {0.126, "0.##", "0.13"}, {0, "#.##", ""}, {0.5, "#.##", ".5"}, {12.5, ".00", "12.50"},
             {7, "000", "007"}, {1234, "00", "1234"}, {1234567.5, "#,##0.0", "1,234,567.5"}, {999, "#,##0", "999"}, {12345678, "0,,", "12"}, {0.257, "0%", "26%"},
             {1.5, "+0.00;-0.00", "+1.50"}, {-1.5, "+0.00;-0.00", "-1.50"}, {0, "+0.00;-0.00;none", "none"}, {-0.001, "+0.0;-0.0;0.0", "0.0"},
             {90, "0' km/h'", "90 km/h"}, {-5, "0 m", "-5 m"}, {1e20, "F0", "100000000000000000000"}})
        EXPECT_EQ(ToText(c.value, c.pattern), c.text) << c.pattern;
    EXPECT_THROW(ToText(1, "Q"), std::invalid_argument);
}

TEST(Format, FollowsTheCulture) {
    // A culture is found by a short code, an English name or a code with a region.
    const Culture &turkish = Culture::Named("tr"), &german = Culture::Named("German");
    // Turkish swaps the point and the comma and puts the percent sign in front.
    EXPECT_EQ(Format(turkish, "{0:N1} {1:P0} {2:0.0}", 1234.5, 0.5, 2.5f), "1.234,5 %50 2,5");
    DateTime date(2026, 3, 5, 14, 7, 9);
    // The culture decides the order of the parts as well as the words; German puts the weekday
    // first.
    EXPECT_EQ(ToText(date, "D", turkish), "5 Mart 2026 Perşembe");
    EXPECT_EQ(ToText(date, "D", german), "Donnerstag, 5. März 2026");
    EXPECT_EQ(ToText(date, "D", Culture::Named("ru-RU")), "5 марта 2026 г.");
    EXPECT_EQ(ToText(date, "yyyy-MM-dd_HH-mm-ss"), "2026-03-05_14-07-09");
    // One letter means no padding, and h runs on a twelve-hour clock, so 14 becomes 2 with PM.
    EXPECT_EQ(ToText(date, "ddd d MMM yy, h:mm tt .fff"), "Thu 5 Mar 26, 2:07 PM .000");
    // The backslash makes the colon plain text. Hours that the pattern doesn't name are dropped:
    // 1:02:03 shows as 02:03.
    EXPECT_EQ(ToText(TimeSpan(1, 2, 3), "mm\\:ss"), "02:03");
}

}  // namespace
