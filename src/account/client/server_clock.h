// The server's time, carried on by our own clock, so that its dates are not compared with the device's. It never goes back.
#pragma once

#include "engine/text/date_time.h"

class ServerClock {
public:
    void Observe(int64_t serverUnixMs, TimeSpan roundTrip);
    std::optional<int64_t> TryGetNowUnixMs() const;  // nothing before the first observation

private:
    std::optional<int64_t> serverUnixMs;
    double seenAt = 0;  // s of real time
};
