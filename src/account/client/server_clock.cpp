/*
 * Estimates the server's present time from its last accepted stamp and the real time passed since
 * then.
 */
#include "account/client/server_clock.h"

#include "engine/time/clock.h"

void ServerClock::Observe(int64_t observedUnixMs, TimeSpan roundTrip) {
    // Half the round trip stands for the way back: a stamp of 1000 after 200 ms gives 1100.
    const int64_t estimate = observedUnixMs + static_cast<int64_t>(roundTrip.TotalMilliseconds() / 2);
    if (const auto now = TryGetNowUnixMs(); now && estimate <= *now) return;
    serverUnixMs = estimate;
    seenAt = Time::Real();
}

std::optional<int64_t> ServerClock::TryGetNowUnixMs() const {
    if (!serverUnixMs) return std::nullopt;
    return *serverUnixMs + static_cast<int64_t>((Time::Real() - seenAt) * 1000);
}
