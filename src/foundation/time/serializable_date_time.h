#pragma once

#include "engine/text/date_time.h"

// A date as saves hold it in some places: its 100 ns since the beginning of year 1, without a time zone.
struct SerializableDateTime {
    int64_t t = 0;
    SerializableDateTime() = default;
    explicit SerializableDateTime(int64_t ticks) : t(ticks) {}
    SerializableDateTime(const DateTime& date) : t(date.Ticks()) {}
    operator DateTime() const { return DateTime(t); }
};
