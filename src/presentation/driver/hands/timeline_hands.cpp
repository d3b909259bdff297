/*
 * Plays a steering timeline on two hands. Update first counts the keys that the wheel has passed,
 * then derives each hand's target from them, queues a changed target behind its delay, and moves
 * the hands there. Snap takes the same targets but puts the hands there at once. A hand can also
 * be lent out for a while: TrySuspend takes it off the timeline, Rejoin gives it the target that
 * is due by then, and Resume lets it play again, in that order.
 */
#include "presentation/driver/hands/timeline_hands.h"

namespace {

using ActionType = DriverSteeringTimeline::ActionType;

// In a mirrored turn the left hand plays what the key says for the right one, and the other way
// round.
const DriverSteeringTimeline::HandAction& ActionOf(const DriverSteeringTimeline::Key& key, bool isLeft, bool mirrored = false) {
    return isLeft != mirrored ? key.left : key.right;
}

// Over and Under hold even where the hands do not meet. Auto goes over, and does so just when the
// way leads past the other hand.
CrossPath PathOf(DriverSteeringTimeline::ArmLayer layer, bool crossesTheOtherHand) {
    switch (layer) {
        case DriverSteeringTimeline::ArmLayer::Auto: return crossesTheOtherHand ? CrossPath::Over : CrossPath::None;
        case DriverSteeringTimeline::ArmLayer::Over: return CrossPath::Over;
        case DriverSteeringTimeline::ArmLayer::Under: return CrossPath::Under;
        case DriverSteeringTimeline::ArmLayer::None: break;
    }
    return CrossPath::None;
}

}  // namespace

// Keeps pointers to both hands, so these must outlive their use here. It moves nothing: Snap puts
// the hands where the new timeline wants them.
void SteeringTimelineHands::Setup(const Ref<DriverSteeringTimeline>& played, SteeringHand& leftHand, SteeringHand& rightHand,
                                  float topAngle, float radius) {
    timeline = played;
    left.Hand = &leftHand;
    right.Hand = &rightHand;
    top = topAngle;
    rimRadius = std::max(radius, 0.05f);
}

void SteeringTimelineHands::Update(float theta, float deltaTime) {
    if (!timeline) return;
    AdvanceKeys(theta, false);
    for (Track* track : {&left, &right})
        if (!track->Suspended) Schedule(*track);
    // The left hand goes first, and the right one sees its new state. When both are due to let go
    // in the same update, the left leaves and the right waits.
    Step(left, right, theta, deltaTime);
    Step(right, left, theta, deltaTime);
}

void SteeringTimelineHands::Snap(float theta) {
    left.Suspended = right.Suspended = false;
    if (!timeline) return;
    // Without slack the keys follow from the angle alone, not from how the wheel came there.
    AdvanceKeys(theta, true);
    for (Track* track : {&left, &right}) Arrive(*track, Assign(*track), theta);
}

// Narrows the caller's range to what the holding hands allow, and leaves it alone when none holds.
// With the default timeline and both hands at home, the left hand's key at -40 and a margin of 10
// raise the minimum to -50.
bool SteeringTimelineHands::NarrowToHolds(float& min, float& max) const {
    bool isHeld = false;
    for (const Track* track : {&left, &right}) {
        if (!track->Hand || !track->Hand->Holding()) continue;
        isHeld = true;
        if (!timeline) continue;
        min = std::max(min, track->Current.Min - timeline->holdMargin);
        max = std::min(max, track->Current.Max + timeline->holdMargin);
    }
    return isHeld;
}

// --- where the hands belong ---

void SteeringTimelineHands::AdvanceKeys(float theta, bool exact) {
    // The slack keeps a wheel that trembles around a key from playing it back and forth. With a
    // hysteresis of 4, a key at -40 applies at -40 and is undone above -36. The loops pass several
    // keys at once if the wheel has jumped, and rely on the sorted order.
    const float slack = exact ? 0 : timeline->hysteresis;
    const List<Key>& leftKeys = timeline->Keys(false);
    const List<Key>& rightKeys = timeline->Keys(true);
    leftApplied = std::min(leftApplied, leftKeys.Count());  // another timeline may have had more
    rightApplied = std::min(rightApplied, rightKeys.Count());
    while (leftApplied < leftKeys.Count() && theta <= leftKeys[leftApplied].angle) ++leftApplied;
    while (leftApplied > 0 && theta > leftKeys[leftApplied - 1].angle + slack) --leftApplied;
    while (rightApplied < rightKeys.Count() && theta >= RightAngle(rightKeys[rightApplied])) ++rightApplied;
    while (rightApplied > 0 && theta < RightAngle(rightKeys[rightApplied - 1]) - slack) --rightApplied;
}

SteeringTimelineHands::Target SteeringTimelineHands::Assign(const Track& track) const {
    // Starts at home and lets each applied key overwrite the target, so the last one with an
    // action for this hand wins.
    Target target{.Alpha = track.Hand->Home, .Phi = track.Hand->Home};
    for (int i = 0; i < leftApplied; ++i) Apply(track, timeline->leftTurn[i], false, kFirstLeftSource + i, target);
    for (int i = 0; i < rightApplied; ++i)
        Apply(track, timeline->Keys(true)[i], timeline->mirrorRightTurn, kFirstRightSource + i, target);
    // Needs the final Source, so it comes after all keys.
    Interval(track, target);
    return target;
}

void SteeringTimelineHands::Apply(const Track& track, const Key& key, bool mirrored, int source, Target& target) const {
    const HandAction& action = ActionOf(key, track.IsLeft, mirrored);
    const SteeringHand& hand = *track.Hand;
    const float side = mirrored ? -1 : 1;
    // Turns a clock into an angle, counted from home so that it lies between 120 below and 240
    // above. With the top at 90, a home of 180 and UpSign -1, a clock of 60 is the angle 30: 150
    // up from home.
    const auto phiAt = [&](float clock) { return hand.Home + hand.UpSign * hand.TravelUp(top - side * clock); };
    // A target index outside its list makes the key count as Keep, and the earlier target stays.
    const auto isAmong = [&](const auto& places) { return action.target >= 0 && action.target < places.Count(); };

    if (action.type == ActionType::Grab && isAmong(timeline->gripPoints)) {
        const DriverSteeringTimeline::GripPoint& point = timeline->gripPoints[action.target];
        const float phi = point.home ? hand.Home : phiAt(point.clock);
        // Alpha is the rim point that passes phi when the wheel stands exactly at the key. For a
        // key at -155 and phi 30 it is -125; should the wheel be at -165 by then, the hand grabs
        // it at 40.
        target = {.Source = source, .Alpha = side * key.angle + phi, .Phi = phi, .PoseSet = action.poseSet, .Action = action};
    } else if (action.type == ActionType::Wait && isAmong(timeline->waitPoses)) {
        const DriverSteeringTimeline::WaitPose& pose = timeline->waitPoses[action.target];
        target = {.Source = source,
                  .Grab = false,
                  .Phi = phiAt(pose.clock),
                  .Toward = pose.towardDriver,
                  .Outward = pose.outward,
                  .Action = action};
    }
}

// From where its key is undone to the next one that concerns the hand.
void SteeringTimelineHands::Interval(const Track& track, Target& target) const {
    const auto nextChange = [&](bool rightSide, int from) {
        const List<Key>& keys = timeline->Keys(rightSide);
        for (int i = from; i < keys.Count(); ++i)
            if (ActionOf(keys[i], track.IsLeft, rightSide && timeline->mirrorRightTurn).type != ActionType::Keep)
                return rightSide ? RightAngle(keys[i]) : keys[i].angle;
        // No further key for this hand leaves that side unbounded.
        return rightSide ? INFINITY : -INFINITY;
    };
    if (target.Source >= kFirstRightSource) {
        const int key = target.Source - kFirstRightSource;
        target.Min = RightAngle(timeline->Keys(true)[key]) - timeline->hysteresis;
        target.Max = nextChange(true, key + 1);
    } else {
        const int key = target.Source - kFirstLeftSource;
        target.Min = nextChange(false, key + 1);
        // At home key is -1, and the right turn's first key is the limit. After the default key at
        // -40, the left hand's range runs from -155 to -36.
        target.Max = key < 0 ? nextChange(true, 0) : timeline->leftTurn[key].angle + timeline->hysteresis;
    }
}

// --- how they get there ---

void SteeringTimelineHands::Schedule(Track& track) {
    const Target target = Assign(track);
    // A target that is already waiting keeps its running delay. Another one replaces it and starts
    // its own, and if the wheel has turned back to the current target, the wait is simply dropped.
    if (track.Pending && track.Pending->Source == target.Source) return;
    track.Pending.reset();
    if (target.Source == track.Current.Source) return;
    track.Pending = target;
    track.DelayLeft = target.Action.delay;
}

void SteeringTimelineHands::Step(Track& track, const Track& other, float theta, float deltaTime) {
    SteeringHand& hand = *track.Hand;
    if (track.Suspended) {
        // The point that it held goes on turning with the wheel, so Phi stays true for when the
        // hand comes back.
        if (track.Current.Grab) hand.Phi = hand.Alpha - theta;
        return;
    }
    if (track.Pending) {
        track.DelayLeft -= deltaTime;
        // A hand does not let go while the other is off the rim. Its delay runs on meanwhile, so
        // it leaves as soon as the other holds.
        const bool holdsAlone = hand.Holding() && !other.Hand->Holding();
        if (track.DelayLeft <= 0 && !holdsAlone) Begin(track, other, theta);
    }
    if (track.Moving) Move(track, theta, deltaTime);
    else if (track.Current.Grab) hand.Phi = hand.Alpha - theta;
    else hand.FingerOpen = MoveTowards(hand.FingerOpen, 1, deltaTime / std::max(timeline->releaseTime, 0.01f));
}

void SteeringTimelineHands::Begin(Track& track, const Track& other, float theta) {
    SteeringHand& hand = *track.Hand;
    // This may break off a travel under way; the new one starts from the position, offsets and
    // fingers of this moment.
    const Target& target = track.Current = *std::exchange(track.Pending, std::nullopt);
    const HandAction& action = target.Action;
    // A grab aims at where its rim point is now. Move makes up for what the wheel turns on the
    // way.
    Travel travel{.Phi0 = hand.Phi,
                  .Delta0 = RouteDelta(hand.Phi, target.Grab ? target.Alpha - theta : target.Phi, action.route),
                  .Theta0 = theta,
                  .Toward0 = hand.OffsetToward,
                  .Outward0 = hand.OffsetOutward,
                  .Finger0 = hand.FingerOpen,
                  .Arc = action.arc >= 0 ? action.arc : timeline->arc};
    travel.Layer = PathOf(action.layer, Crosses(travel.Phi0, travel.Phi0 + travel.Delta0, other.Hand->Phi));
    // An estimate of the path: up and down the arc, along the rim, and the change of offsets. At a
    // radius of 0.2 m, 90 degrees with an arc of 0.04 make 0.394 m, or about 0.25 s at 1.6 m/s.
    const float metres = 2 * travel.Arc + std::abs(travel.Delta0) * kToRadians * rimRadius +
                         std::abs(target.Toward - travel.Toward0) + std::abs(target.Outward - travel.Outward0);
    travel.Duration = std::max(timeline->minTravelTime, metres / std::max(timeline->travelSpeed * action.speed, 0.05f));
    track.Moving = travel;

    // From here on Holding is false, which keeps the other hand on the wheel.
    hand.State = SteeringHandState::Traveling;
    hand.SetOverSide(false);
    hand.Path = travel.Layer;
}

void SteeringTimelineHands::Move(Track& track, float theta, float deltaTime) {
    SteeringHand& hand = *track.Hand;
    const Target& target = track.Current;
    Travel& travel = *track.Moving;
    travel.Time += deltaTime;
    const float done = travel.Duration > 0 ? Clamp01(travel.Time / travel.Duration) : 1;
    const float bump = std::sin(done * kPi), eased = SmoothStep(0, 1, done);

    // A rim point moves on with the wheel, while a wait pose stands still in the car. If Delta0 is
    // -150 and the wheel has gone from -155 to -165, the hand ends 140 back from its start, right
    // on its point.
    const float turnedMeanwhile = target.Grab ? theta - travel.Theta0 : 0;
    hand.Phi = travel.Phi0 + eased * (travel.Delta0 - turnedMeanwhile);
    // The bump is 0 at both ends and 1 halfway, so the lift joins the offsets without a jump.
    hand.OffsetToward = Lerp(travel.Toward0, target.Toward, eased) + bump * travel.Arc;
    hand.OffsetOutward = Lerp(travel.Outward0, target.Outward, eased) + bump * travel.Arc / 2;
    hand.PathBump = travel.Layer == CrossPath::None ? 0 : bump;

    const float secondsLeft = (1 - done) * travel.Duration;
    hand.FingerOpen = Clamp01(travel.Finger0 + travel.Time / std::max(timeline->releaseTime, 0.01f));
    // Closing wins over opening near the end: with 0.04 s left of a landing time of 0.08, the
    // fingers are at most half open.
    if (target.Grab) hand.FingerOpen = std::min(hand.FingerOpen, secondsLeft / std::max(timeline->landTime, 0.01f));
    hand.State = target.Grab && secondsLeft <= timeline->landTime ? SteeringHandState::Landing : SteeringHandState::Traveling;
    if (done < 1) return;

    // Read before Arrive, which clears the travel that this refers to.
    const bool staysOnTop = target.Grab && travel.Layer == CrossPath::Over;
    Arrive(track, target, theta);
    if (staysOnTop) hand.SetOverSide(true);
}

void SteeringTimelineHands::Arrive(Track& track, const Target& target, float theta) {
    // The target may be track.Current itself, as when a travel ends.
    track.Current = target;
    track.Pending.reset();
    track.Moving.reset();

    SteeringHand& hand = *track.Hand;
    hand.Path = CrossPath::None;
    hand.PathBump = 0;
    hand.OffsetToward = target.Toward;
    hand.OffsetOutward = target.Outward;
    hand.State = target.Grab ? SteeringHandState::Holding : SteeringHandState::Hovering;
    hand.FingerOpen = target.Grab ? 0 : 1;
    hand.Phi = target.Grab ? target.Alpha - theta : target.Phi;
    // A grab leaves OverSide as it was; Move sets it afterwards for a hand that came over the
    // other.
    if (target.Grab) hand.Alpha = target.Alpha;
    else hand.SetOverSide(false);
}

// Takes the short way if that passes the top or bottom asked for, and else the long way round.
// From 180 to 30 via the bottom, with the top at 90, the short -150 misses 270, so the answer is
// 210. Below one degree the hand stays on the short way, or it would circle the whole rim.
float SteeringTimelineHands::RouteDelta(float from, float to, DriverSteeringTimeline::Route route) const {
    using enum DriverSteeringTimeline::Route;
    const float shortest = DeltaAngle(from, to);
    if (route == Shortest || std::abs(shortest) < 1) return shortest;
    if (Crosses(from, from + shortest, route == ViaTop ? top : top + 180)) return shortest;
    return shortest > 0 ? shortest - 360 : shortest + 360;
}

bool SteeringTimelineHands::Crosses(float from, float to, float point) {
    const float span = to - from;
    float away = DeltaAngle(from, point);
    // Measures the way to the point in the direction of travel, so that it compares with the span.
    // The end counts as crossed, the start does not.
    if (span * away < 0) away += away < 0 ? 360 : -360;
    return std::abs(away) <= std::abs(span) && span * away > 0;
}

// --- lending one ---

bool SteeringTimelineHands::TrySuspend(bool isLeft) {
    Track& track = TrackOf(isLeft);
    if (!timeline || track.Suspended || track.Moving || track.Pending) return false;
    // Both must hold, so that one stays on the wheel while the other is away.
    if (!left.Hand->Holding() || !right.Hand->Holding()) return false;
    track.Suspended = true;
    track.Hand->State = SteeringHandState::Shifting;
    return true;
}

void SteeringTimelineHands::Rejoin(bool isLeft, float theta) {
    Track& track = TrackOf(isLeft);
    if (!track.Suspended) return;
    // Keys went on being counted while the hand was away, so its target may be another than when
    // it left.
    Arrive(track, Assign(track), theta);
    // Arrive has marked it as holding or hovering; it stays on its trip until Resume.
    track.Hand->State = SteeringHandState::Shifting;
}

void SteeringTimelineHands::Resume(bool isLeft) {
    Track& track = TrackOf(isLeft);
    // A second call changes nothing.
    if (!std::exchange(track.Suspended, false)) return;
    track.Hand->State = track.Current.Grab ? SteeringHandState::Holding : SteeringHandState::Hovering;
}
