/*
 * Checks calendar dates and time spans: the trip to text and back, calendar arithmetic, Unix time,
 * and what happens at the ends of the range. Text that can't be read gives an empty result, while
 * sums that leave the range stop at its first or last value. The cases need no shared state; one
 * of them compares with the running clock and allows for a few seconds.
 */
#include <gtest/gtest.h>

#include "engine/text/date_time.h"
#include "engine/time/clock.h"

namespace {

TEST(DateTimes, ReadBackFromTheirText) {
    // The span counts ticks of 100 ns, so 1234567 of them are 0.1234567 s and fill the seven
    // decimals of the text.
    DateTime moment = DateTime(2025, 3, 1, 12, 30, 59, DateTime::Kind::Utc) + TimeSpan(1234567);
    EXPECT_EQ(moment.ToText(), "2025-03-01T12:30:59.1234567Z");
    for (DateTime date : {moment, moment.ToLocal(), DateTime(), DateTime::Latest(), DateTime(1850, 5, 2).As(DateTime::Kind::Local)}) {
        auto read = DateTime::FromText(date.ToText());
        ASSERT_TRUE(read) << date.ToText();
        EXPECT_EQ(*read, date) << date.ToText();
        // The kind is compared on its own, because the text must also carry whether a date is UTC,
        // local or neither.
        EXPECT_EQ(read->GetKind(), date.GetKind());
    }
    // 15:30 at three hours ahead of UTC is 12:30 in UTC.
    EXPECT_EQ(DateTime::FromText("2025-03-01T15:30:00+03:00")->ToUtc(), DateTime(2025, 3, 1, 12, 30));
    EXPECT_EQ(DateTime::FromText("2025-03-01")->Ticks(), DateTime(2025, 3, 1).Ticks());
    EXPECT_EQ(DateTime::FromText("2025-03-01T10:00:00.5")->Millisecond(), 500);
    // Refused are missing parts, a day or month the calendar lacks, the year 0, an hour without
    // minutes, and leftovers such as a sign with no offset behind it.
    for (const char* broken : {"", "2025", "2025-02-30", "2025-13-01", "0000-01-01", "2025-03-01T25:00:00", "2025-03-01T10", "2025-03-01T10:00:00x", "2025-03-01T10:00:00+"})
        EXPECT_FALSE(DateTime::FromText(broken)) << broken;
}

TEST(DateTimes, CountDaysAndMonths) {
    DateTime date(2024, 1, 31, 8);
    // A day the new month lacks becomes its last one: 31 January gives 29 February in the leap
    // year 2024, and two months back gives 30 November.
    EXPECT_EQ(date.AddMonths(1), DateTime(2024, 2, 29, 8));
    EXPECT_EQ(date.AddMonths(-2), DateTime(2023, 11, 30, 8));
    // 30 days after 31 January is 1 March, and 31 + 29 + 1 = 61.
    EXPECT_EQ(date.AddDays(30).DayOfYear(), 61);
    // 31 January 2024 was a Wednesday, so Monday counts as 1.
    EXPECT_EQ(date.DayOfWeek(), 3);
    EXPECT_EQ(DateTime(1, 1, 1).DayOfWeek(), 1);
    EXPECT_EQ(DateTime(1600, 2, 29, 5).Day(), 29);
    // Times before 1970 must round down: -1 ms belongs to the last second of 1969, with 999 ms in
    // it.
    EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).ToText(), "1969-12-31T23:59:59.9990000Z");
    EXPECT_EQ(DateTime(1969, 12, 31, 23, 59, 58, DateTime::Kind::Utc).UnixSeconds(), -2);
    EXPECT_EQ(DateTime::FromUnixSeconds(1'700'000'000).ToText(), "2023-11-14T22:13:20.0000000Z");
    EXPECT_LT(std::abs((DateTime::UtcNow() - DateTime(Time::UtcTicks())).TotalSeconds()), 5);
}

TEST(DateTimes, SurviveTheEarliestAndTheLatest) {
    EXPECT_LT((DateTime::Earliest() - DateTime::UtcNow()).TotalDays(), -700'000);
    // Sums past either end stay at that end instead of wrapping round.
    EXPECT_EQ(DateTime::Earliest() - TimeSpan::FromDays(1), DateTime::Earliest());
    EXPECT_EQ(DateTime::Latest() + TimeSpan::FromDays(1e30), DateTime::Latest());
    EXPECT_EQ(DateTime::Latest().AddMonths(1), DateTime::Latest());
    EXPECT_EQ(DateTime::FromUnixSeconds(INT64_MAX), DateTime::Latest());
    EXPECT_EQ(DateTime::Earliest().ToUtc().Year(), 1);
    TimeSpan longest(INT64_MAX), shortest(INT64_MIN);
    EXPECT_EQ(longest + longest, longest);
    // The negative of INT64_MIN does not fit in 64 bits, so it becomes the longest span, one tick
    // short.
    EXPECT_EQ(-shortest, longest);
}

TEST(TimeSpans, ReadBackFromTheirText) {
    EXPECT_EQ((TimeSpan::FromDays(1) + TimeSpan(2, 3, 4) + TimeSpan(5'000'000)).ToText(), "1.02:03:04.5000000");
    for (TimeSpan span : {TimeSpan(), TimeSpan(0, 0, 1), TimeSpan::FromDays(-3.25), TimeSpan(INT64_MAX), TimeSpan(-1)})
        EXPECT_EQ(TimeSpan::FromText(span.ToText()), span) << span.ToText();
    // A number alone counts days, while two parts are hours and minutes.
    EXPECT_EQ(TimeSpan::FromText("3"), TimeSpan::FromDays(3));
    EXPECT_EQ(TimeSpan::FromText("1:30"), TimeSpan(1, 30, 0));
    // Minutes stop at 59, and hours at 23 because days have a place of their own. The last text is
    // well formed, but so many days overflow the 64-bit ticks.
    for (const char* broken : {"", "x", "1:99", "1:", "25:00:00", "99999999999.00:00:00"}) EXPECT_FALSE(TimeSpan::FromText(broken)) << broken;
}

}  // namespace
