// Which period a moment belongs to. All of it is in UTC.
#pragma once

#include "engine/text/date_time.h"

class ChallengePeriodTime {
public:
    // One of no kind is taken as it stands.
    static DateTime NormalizeUtc(DateTime time) {
        return time.GetKind() == DateTime::Kind::Local ? time.ToUtc() : time.As(DateTime::Kind::Utc);
    }
};

struct ChallengePeriod {
    ChallengePeriod(std::string id, DateTime startsAtUtc, DateTime endsAtUtc);

    std::string Id;
    DateTime StartsAtUtc;
    DateTime EndsAtUtc;  // the first moment after it

    bool Contains(DateTime now) const;
};

class IChallengePeriodPolicy {
public:
    virtual ~IChallengePeriodPolicy() = default;
    virtual std::optional<ChallengePeriod> TryResolve(DateTime now) const = 0;
};

// Days of the calendar: "prefix:2026-03-09".
class DailyChallengePeriodPolicy : public IChallengePeriodPolicy {
public:
    explicit DailyChallengePeriodPolicy(std::string idPrefix);
    std::optional<ChallengePeriod> TryResolve(DateTime now) const override;

private:
    std::string idPrefix;
};

// Periods of one length, counted from a start: "prefix:1". The last one is cut at the end.
class AnchoredChallengePeriodPolicy : public IChallengePeriodPolicy {
public:
    AnchoredChallengePeriodPolicy(std::string idPrefix, DateTime startsAtUtc, TimeSpan duration,
                                  std::optional<DateTime> endsAtUtc = {});
    std::optional<ChallengePeriod> TryResolve(DateTime now) const override;

private:
    std::string idPrefix;
    DateTime startsAtUtc, endsAtUtc;
    TimeSpan duration;
};
