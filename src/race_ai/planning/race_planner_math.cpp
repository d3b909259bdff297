/*
 * Answers where things will be, how fast, and from what speed a car can still stop, by closed
 * formulas instead of stepping through time. Only the acceleration estimate carries anything over
 * from call to call. Forecasts of sideways motion come as bands that cover a slow and a fast
 * version of it.
 */
#include "race_ai/planning/race_planner_math.h"

namespace RaceAI {

// Takes the shift as a magnitude and the speed towards it; a speed away from it counts as 0. From
// rest with 2 m to go, 2 m/s² both ways and a cruise of 10, the peak is 2 m/s and the move takes 1
// + 1 = 2 s. A cruise of 1 makes it 0.5 + 1.5 + 0.5 = 2.5 s.
LateralModel::Progress LateralModel::Profile(float time, float shift, float startSpeed) const {
    if (shift <= 0.001f) return {shift, 0, 0};
    const float start = std::max(0.f, startSpeed), up = std::max(1.f, acceleration);
    float down = std::max(1.f, stop), top = start;
    if (start * start >= 2 * down * shift) {
        down = start * start / (2 * shift);  // too fast already: it brakes as hard as it must
    } else {
        const float peak = std::sqrt(2 * down * up * (start * start / (2 * up) + shift) / (up + down));
        top = std::min(std::max({0.5f, cruise, start}), peak);
    }
    const float upTime = (top - start) / up, upDistance = upTime * (start + top) / 2;
    const float cruiseEnd = upTime + std::max(0.f, (shift - upDistance - top * top / (2 * down)) / top);
    const float total = cruiseEnd + top / down, left = total - time;

    if (time <= 0) return {0, start, total};
    if (time <= upTime) return {start * time + up * time * time / 2, start + up * time, total};
    if (time <= cruiseEnd) return {upDistance + top * (time - upTime), top, total};
    if (left > 0) return {shift - down * left * left / 2, down * left, total};
    return {shift, 0, total};
}

float LateralModel::MoveTime(float shift, float startSpeed) const {
    return profiled ? Profile(0, shift, startSpeed).total : shift / std::max(0.5f, cruise);
}

float ForwardMotion::PositionAt(float time) const {
    if (deceleration <= 0) return distance + speed * time;
    const float braking = std::min(time, (speed - floor) / deceleration);
    return distance + (speed - deceleration * braking / 2) * braking + (time - braking) * floor;
}

// While the other still brakes, only the difference between the two decelerations closes the gap;
// the second limit compares whole braking distances down to the floor. At 20 m/s, floor 0, both
// braking with 4 and 9 m of room, the first gives 23 and the second 21.7, which counts.
float ForwardMotion::StopCap(float speedThen, float brake, float room) const {
    room = std::max(0.f, room);
    if (deceleration <= 0 || speedThen <= floor) return speedThen + std::sqrt(2 * brake * room);
    const float drop = speedThen - floor;
    return std::min(speedThen + std::sqrt(2 * std::max(brake - deceleration, 0.5f) * room),
                    floor + std::sqrt(2 * brake * (drop * drop / (2 * deceleration) + room)));
}

float LateralMotion::LateralAt(float time, float scale) const {
    if (kind == Kind::Settles) return centre - (1 - std::exp(-std::abs(speed / parameter) * scale * time)) * parameter;
    if (kind != Kind::Slides) return centre;
    const float deceleration = parameter * scale, sliding = std::min(time, std::abs(speed) / deceleration);
    return centre + Sign(speed) * (std::abs(speed) - deceleration * sliding / 2) * sliding;
}

Band LateralMotion::Between(float from, float to, float growth) const {
    // The scale multiplies a slide's deceleration, so there 1.5 is the slow version; for settling
    // it multiplies the rate, and 1.5 is the fast one.
    const auto [slow, fast] = kind == Kind::Slides ? std::pair(1.5f, 0.67f) : std::pair(0.6f, 1.5f);
    const Band way = Band::Between(LateralAt(std::min(from, recoverTime), slow), LateralAt(std::min(to, recoverTime), fast));
    if (recoverTime > to) return way.Widened(half + to * growth);
    return way.With(LateralAt(recoverTime, slow)).With(laneLateral).Widened(std::max(half, recoverHalf) + to * growth);
}

float HorizonDiscount::Integral(float from, float to) const {
    if (from >= to) return 0;
    if (to <= start || start >= horizon) return to - from;
    const float late = to - start, early = std::max(from, start) - start;
    // With start 2, horizon 6 and end weight 0.5, the span from 0 to 6 gives 6 - 1 = 5: two full
    // seconds and four at 0.75 on average.
    return to - from + (endWeight - 1) / (horizon - start) * (late * late - early * early) / 2;
}

void AccelerationEstimate::Add(float sample) {
    constexpr float kWeight = 0.03f, kMost = 15;
    // The negated form turns NaN away as well, which would otherwise stay in the average for good.
    if (!(sample >= 0 && sample <= kMost)) return;
    value = Lerp(value, sample, kWeight);
    ++samples;
}

float AccelerationEstimate::ToPlanWith(float configured) const {
    return std::max(0.5f, samples >= kLeastSamples ? std::min(value, configured) : configured);
}

}  // namespace RaceAI
