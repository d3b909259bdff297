// What whoever writes a timeline, or poses hands for it, asks of it.
#include "engine/text/format.h"
#include "presentation/driver/hands/timeline_hands.h"

namespace {

using TimelineKey = DriverSteeringTimeline::Key;

DriverSteeringTimeline::ActionType TypeFor(const TimelineKey& key, bool isLeft) { return (isLeft ? key.left : key.right).type; }

// Keep hands on the state from the keys before, so the keys have to be walked in order. A type
// that is neither Keep nor Grab counts as not holding.
bool HoldsAfter(const TimelineKey& key, bool isLeft, bool before) {
    using enum DriverSteeringTimeline::ActionType;
    return TypeFor(key, isLeft) == Keep ? before : TypeFor(key, isLeft) == Grab;
}

bool GrabsSoonAfter(const List<TimelineKey>& keys, int key, bool isLeft, float margin) {
    // Stops at the first key beyond the margin, so it counts on keys sorted by growing distance
    // from zero. With a margin of 10, a key at 90 looks at one at 98 but no longer at one at 105.
    for (int later = key + 1; later < keys.Count() && std::abs(keys[later].angle - keys[key].angle) <= margin; ++later)
        if (TypeFor(keys[later], isLeft) == DriverSteeringTimeline::ActionType::Grab) return true;
    return false;
}

std::string WheelStops(float angle, bool leftLetsGo, float margin) {
    return Format(
        "At {0:F0}° the {1} hand should let go, but the {2} hand does not grab within {3:F0}°: the wheel will stop "
        "there. Move the {2} hand's Grab closer or the {1} key later.",
        angle, leftLetsGo ? "left" : "right", leftLetsGo ? "right" : "left", margin);
}

std::optional<SteeringTimelineProblem> ProblemIn(const List<TimelineKey>& keys, float largestAngle, float margin) {
    std::array<bool, 2> held{true, true};  // right, left
    for (int i = 0; i < keys.Count() && std::abs(keys[i].angle) <= largestAngle; ++i) {
        const TimelineKey& key = keys[i];
        const std::array<bool, 2> holds{HoldsAfter(key, false, held[false]), HoldsAfter(key, true, held[true])};
        if (!holds[false] && !holds[true])
            return {{key.angle, Format("From {0:F0}° no hand is assigned to hold the wheel.", key.angle)}};
        for (const bool isLeft : {true, false}) {
            // A new Grab by a hand that already holds counts too, because the hand leaves its old
            // place for it. The other hand must then hold after this same key, or grab within the
            // margin.
            const bool letsGo = held[isLeft] && TypeFor(key, isLeft) != DriverSteeringTimeline::ActionType::Keep;
            if (letsGo && !holds[!isLeft] && !GrabsSoonAfter(keys, i, !isLeft, margin))
                return {{key.angle, WheelStops(key.angle, isLeft, margin)}};
        }
        held = holds;
    }
    return std::nullopt;
}

}  // namespace

std::optional<SteeringTimelineProblem> SteeringTimelineHands::Validate(const DriverSteeringTimeline* timeline,
                                                                       float largestAngle) {
    if (!timeline) return std::nullopt;
    const auto problem = ProblemIn(timeline->leftTurn, largestAngle, timeline->holdMargin);
    // Mirrored right turns use the left keys, so one check covers both. Otherwise a problem in the
    // left turn is reported first.
    return problem || timeline->mirrorRightTurn ? problem : ProblemIn(timeline->rightTurn, largestAngle, timeline->holdMargin);
}

float SteeringTimelineHands::FindAngleFor(bool isLeft, int poseSet, float offset, float largestAngle) {
    constexpr float kNearEnough = 0.75f;  // degrees
    if (!timeline) return NAN;
    const Track& track = TrackOf(isLeft);
    SteeringTimelineHands trial = *this;  // the keys in force stay as they are
    const auto targetAt = [&](float theta) {
        // Counting from zero keeps keys of the angle tried before from staying in force, as the
        // search jumps from side to side.
        trial.leftApplied = trial.rightApplied = 0;
        trial.AdvanceKeys(theta, true);
        return trial.Assign(track);
    };

    // A whole degree that misses the offset by 10 or more is not even taken as a fallback, so the
    // answer can stay NAN.
    float leastError = 10, nearest = NAN;
    for (int step = 0; step <= 2 * CeilToInt(largestAngle); ++step) {
        const auto theta = static_cast<float>(step % 2 == 0 ? step / 2 : -(step + 1) / 2);  // 0, -1, 1, -2, ...
        const Target target = targetAt(theta);
        if (!target.Grab || target.PoseSet != poseSet) continue;
        const float beyond = track.Hand->TravelUp(target.Alpha - theta) - offset;
        if (std::abs(beyond) < leastError) {
            leastError = std::abs(beyond);
            nearest = theta;
        }
        // Takes up what the whole degree leaves over: at theta 39 with UpSign 1 and beyond 0.6 it
        // gives 39.6. The key in force is looked up again there, since another may take over
        // between the two angles.
        const float exact = theta + track.Hand->UpSign * beyond;
        if (std::abs(beyond) <= kNearEnough && std::abs(exact) <= largestAngle && targetAt(exact).Source == target.Source)
            return exact;
    }
    return nearest;
}
