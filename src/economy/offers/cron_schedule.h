#pragma once

#include <bitset>

#include "engine/text/date_time.h"

// Moments that come again, in five fields: minute, hour, day of the month, month, day of the week. "0 18 * * MON-FRI".
// A field is a list of numbers, names, ranges or "*", each with a step if it likes: "1,15", "*/10", "8-20/4".
class CronSchedule {
public:
    static std::optional<CronSchedule> Parse(std::string_view text);
    std::optional<DateTime> NextAfter(DateTime moment) const;  // none for a day that never comes

private:
    using Field = std::bitset<60>;
    bool HasDay(DateTime day) const;

    Field minutes, hours, days, months, weekDays;
    bool eitherDay = false;  // both kinds of day are restricted: one of them is enough
};
