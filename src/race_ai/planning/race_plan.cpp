/*
 * Reads a plan back at a given time: the lateral from the motion segment then under way, the speed
 * by interpolation between steps. Both need a plan that the search has filled.
 */
#include "race_ai/planning/race_plan.h"

namespace RaceAI {

const RacePlan::Segment& RacePlan::SegmentAt(float time) const {
    // Walks back from the end, so segments must be in order of start and not empty, or the index
    // wraps round. A time before the first start gets the first segment.
    size_t index = segments.size() - 1;
    while (index > 0 && segments[index].start > time) --index;
    return segments[index];
}

RacePlan::Sample RacePlan::LateralAt(float time) const {
    const Segment& segment = SegmentAt(time);
    const float since = std::max(0.f, time - segment.start), shift = segment.to - segment.from;
    if (segment.kind == Segment::Kind::Stop) {
        // Carries the sign of the speed, so the quotient below is a positive time: -2 / -4 gives
        // 0.5 s.
        const float braking = Sign(segment.startSpeed) * std::max(1.f, model.stop);
        if (since >= segment.startSpeed / braking) return {segment.to, 0};
        return {segment.from + (segment.startSpeed - braking * since / 2) * since, segment.startSpeed - braking * since};
    }
    if (segment.kind == Segment::Kind::Drift) {
        const float duration = std::max(stepTime, segment.duration);
        return {Lerp(segment.from, segment.to, since / duration), since < duration ? shift / duration : 0};
    }
    const LateralModel::Progress progress = model.Profile(since, std::abs(shift), segment.startSpeed);
    return {segment.from + Sign(shift) * progress.distance, Sign(shift) * progress.speed};
}

float RacePlan::SpeedAt(float time) const {
    const float steps = time / stepTime;
    // Past the horizon both neighbours are the last step, whose speed then holds.
    const int step = Clamp(FloorToInt(steps), 0, Steps());
    return Lerp(speeds[step], speeds[std::min(step + 1, Steps())], steps - static_cast<float>(step));
}

void RacePlan::Shift(float by) {
    target += by;
    RaceAI::Shift(escapeLateral, by);
    for (float& lateral : path) lateral += by;
    for (Segment& segment : segments) {
        segment.from += by;
        segment.to += by;
    }
}

}  // namespace RaceAI
