/*
 * Works out which period holds a given moment, either by calendar day or by counting equal lengths
 * from a start. Moments are brought to UTC before they are compared or cut, so the results don't
 * hang on the caller's kind of time. Periods include their start and exclude their end, so a
 * moment on the border of two belongs to the later one.
 */
#include "challenges/boards/periods.h"

#include "challenges/definitions/validation_result.h"
#include "engine/text/format.h"

namespace {

DateTime Utc(DateTime time) { return ChallengePeriodTime::NormalizeUtc(time); }

std::string CheckedPrefix(std::string idPrefix) {
    if (IsBlank(idPrefix)) throw std::invalid_argument("Period id prefix is required.");
    return idPrefix;
}

}  // namespace

ChallengePeriod::ChallengePeriod(std::string id, DateTime startsAtUtc, DateTime endsAtUtc)
    : Id(std::move(id)), StartsAtUtc(Utc(startsAtUtc)), EndsAtUtc(Utc(endsAtUtc)) {
    // Checks the member, not the parameter, because the parameter has been moved from by now.
    if (IsBlank(Id)) throw std::invalid_argument("Challenge period id is required.");
    if (EndsAtUtc <= StartsAtUtc) throw std::invalid_argument("Challenge period end must be after its start.");
}

bool ChallengePeriod::Contains(DateTime now) const { return Utc(now) >= StartsAtUtc && Utc(now) < EndsAtUtc; }

DailyChallengePeriodPolicy::DailyChallengePeriodPolicy(std::string idPrefix) : idPrefix(CheckedPrefix(std::move(idPrefix))) {}

std::optional<ChallengePeriod> DailyChallengePeriodPolicy::TryResolve(DateTime now) const {
    const DateTime day = Utc(now).Date();
    // For 15:30 on 9 March 2026 the period runs from 00:00 on the 9th to 00:00 on the 10th, and
    // its id ends in "2026-03-09".
    return ChallengePeriod(Format("{0}:{1:yyyy-MM-dd}", idPrefix, day), day, day.AddDays(1));
}

AnchoredChallengePeriodPolicy::AnchoredChallengePeriodPolicy(std::string idPrefix, DateTime start, TimeSpan duration,
                                                             std::optional<DateTime> end)
    : idPrefix(CheckedPrefix(std::move(idPrefix))),
      startsAtUtc(Utc(start)),
      endsAtUtc(Utc(end.value_or(DateTime::Latest()))),
      duration(duration) {
    // TryResolve divides by this length, so zero must be refused here.
    if (duration <= TimeSpan()) throw std::out_of_range("Period duration must be positive.");
    if (endsAtUtc <= startsAtUtc) throw std::invalid_argument("Schedule end must be after its start.");
}

std::optional<ChallengePeriod> AnchoredChallengePeriodPolicy::TryResolve(DateTime now) const {
    now = Utc(now);
    if (now < startsAtUtc || now >= endsAtUtc) return std::nullopt;
    // Whole periods gone by, rounded down. With periods of 7 days and 16 days passed this is 2, so
    // the period starts on day 14 after the start and its id ends in "3", as ids count from 1.
    const int64_t passed = (now - startsAtUtc).Ticks() / duration.Ticks();
    const DateTime start = startsAtUtc + TimeSpan(passed * duration.Ticks());
    return ChallengePeriod(Format("{0}:{1}", idPrefix, passed + 1), start, std::min(start + duration, endsAtUtc));
}
