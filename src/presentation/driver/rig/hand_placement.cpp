/*
 * Works out where hands, elbows and fingers belong, gives the animator its goals, and corrects the
 * bones after it has solved them. ApplyHand joins the place on the rim, the keyed grips and the
 * trip to the lever into one pose; SeparateCrossedArms then needs the targets of both hands. After
 * solving, Stretch closes what gap is left to Target, and ApplyFingers blends the fingers. The
 * steps pass Keyed, Roll, ElbowCross and Target on through each HandRig, and `overRig` tells them
 * which arm lies on top, so their order matters.
 */
#include "engine/animation/humanoid_rig.h"
#include "engine/animation/two_bones.h"
#include "presentation/driver/rig/player_driver_ik.h"

namespace {

// Covers a share of the way that does not depend on the frame rate: for a fixed target, two steps
// of 0.05 s end where one of 0.1 s does. At a rate of 10, 0.1 s covers about 63 %.
float Approach(float value, float target, float rate, float deltaTime) {
    return Lerp(value, target, 1 - std::exp(-rate * deltaTime));
}

Quaternion KeyFinger(const DriverGripPoses::Key& key, int finger, Quaternion automatic) {
    return DriverFingers::IsHandArray(key.fingers) && DriverFingers::IsSet(key.fingers[finger]) ? key.fingers[finger] : automatic;
}

}  // namespace

// --- on the rim ---

// The wrist goes along the rim all the way, but a hand that pulls down does not turn with it as far.
Pose PlayerDriverIK::LocalPose(const HandRig& rig, float phi, float roll) const {
    const float travel = HandDelta(rig, phi);
    const Quaternion along = shape.Turned(travel);
    // With UpSign 1 and a pullDownSpin of 0.5, a travel of -60 turns the hand by only -30, though
    // its place on the rim moves the full -60.
    const float spin = travel * rig.Hand.UpSign < 0 ? travel * handOver.pullDownSpin : travel;
    const Pose tube{along * rig.HomeTube, Quaternion::AngleAxis(roll, along * rig.HomeTangent) * shape.Turned(spin)};
    // The grip is laid on from the tube, so roll and spin swing the wrist about the point held and
    // not about the wheel's centre.
    return tube * Pose{rig.Grip.position - rig.HomeTube, rig.Grip.rotation};
}

Vector3 PlayerDriverIK::FreeOffset(HandRig& rig, float deltaTime) const {
    const SteeringHand& hand = rig.Hand;
    const Vector3 outward = shape.Turned(hand.Phi - hand.Home) * rig.HomeDir, back = shape.towardDriver;
    Vector3 bump;
    if (hand.Path == CrossPath::Under) bump = back * handOver.crossUnderTowardDriver - outward * handOver.crossUnderInward;
    if (hand.Path == CrossPath::Over) bump = back * handOver.crossOverTowardDriver + outward * handOver.crossOverLift;
    // A change of path moves the hand over at limited speed instead of making it jump. A hand that
    // holds loses the bump at once, since it has to be on the rim.
    rig.PathOffset = hand.Holding() ? Vector3() : MoveTowards(rig.PathOffset, bump * hand.PathBump, PathOffsetSpeed * deltaTime);
    return outward * hand.OffsetOutward + back * hand.OffsetToward + rig.PathOffset;
}

Pose PlayerDriverIK::KeyedPose(HandRig& rig, const Pose& automatic) const {
    // Stored anew on every call, because ApplyHand and KeyedFinger go by it afterwards.
    rig.Keyed = DriverGripPoses::TryBracketLayered(carGripPoses.Get(), gripPoses.Get(), rig.IsLeft, HandPoseSet(rig.IsLeft),
                                                   rig.Hand.TravelUp(rig.Hand.Phi), KeyFade);
    if (!rig.Keyed) return automatic;
    // t blends between the two keys, weight between the automatic pose and the keyed one. Key
    // positions count from HomeTube and turn with the full travel, without pullDownSpin.
    const auto& [a, b, t, weight] = *rig.Keyed;
    const Quaternion along = shape.Turned(HandDelta(rig, rig.Hand.Phi));
    const Vector3 position = along * (rig.HomeTube + Lerp(a->wristPosition, b->wristPosition, t));
    const Quaternion rotation = along * Slerp(a->wristRotation, b->wristRotation, t);
    return {Lerp(automatic.position, position, weight), Slerp(automatic.rotation, rotation, weight)};
}

// --- the goals ---

void PlayerDriverIK::ApplyHand(HandRig& rig, const Pose& neutral, float deltaTime) {
    constexpr float kElbowSmoothing = 10, kUnderElbowShare = -0.3f;
    const Vector3 free = FreeOffset(rig, deltaTime);
    // The roll and the wrist limit below still model the elbow with the ElbowCross left from
    // before; it moves on only after them.
    rig.Hand.Roll = Approach(rig.Hand.Roll, RollTarget(rig, neutral, free), handOver.rollSmoothing, deltaTime);

    Pose hand = neutral * Pose{free} * KeyedPose(rig, LocalPose(rig, rig.Hand.Phi, rig.Hand.Roll));
    // A keyed wrist is left as it was posed. The lever is blended in afterwards, so its pose is
    // not limited either.
    if (!rig.Keyed) hand.rotation = WithinWristLimit(rig, hand, neutral);
    hand = BlendGearShift(rig, hand);

    // With a crossElbowUp of 0.1 m the elbow on top heads for +0.1 and the other for -0.03;
    // without an upper hand both go back to 0.
    const float lift = !overRig ? 0 : overRig == &rig ? 1 : kUnderElbowShare;
    rig.ElbowCross = Approach(rig.ElbowCross, lift * handOver.crossElbowUp, kElbowSmoothing, deltaTime);
    SetGoal(rig, hand, neutral);
}

// About the rim, until the hand lies to its forearm as it does at home.
float PlayerDriverIK::RollTarget(const HandRig& rig, const Pose& neutral, Vector3 free) const {
    // Measured at roll 0 and not at the present roll, so that the target does not chase its own
    // result.
    const Pose unrolled = neutral * Pose{free} * LocalPose(rig, rig.Hand.Phi, 0);
    const Vector3 tangent = neutral.rotation * shape.Turned(HandDelta(rig, rig.Hand.Phi)) * rig.HomeTangent;
    // Rolling about the tangent changes only what lies across it, so both directions are flattened
    // onto that plane before they are compared.
    const Vector3 forearm = ProjectOnPlane(unrolled.rotation * rig.ForearmInHand, tangent);
    const Vector3 reach = ProjectOnPlane(unrolled.position - ModelElbow(rig, unrolled.position, neutral), tangent);
    return Clamp(SignedAngle(forearm, reach, tangent), -handOver.rollLimit, handOver.rollLimit);
}

Quaternion PlayerDriverIK::WithinWristLimit(const HandRig& rig, const Pose& hand, const Pose& neutral) const {
    const Vector3 forearm = hand.rotation * rig.ForearmInHand, reach = hand.position - ModelElbow(rig, hand.position, neutral);
    // At 70° with a limit of 50° the hand is turned back by 20° towards the forearm's real
    // direction, which leaves it exactly at the limit.
    const float tooMuch = Angle(forearm, reach) - handOver.wristLimit;
    return tooMuch > 0 ? Quaternion::AngleAxis(tooMuch, Cross(forearm, reach)) * hand.rotation : hand.rotation;
}

void PlayerDriverIK::SetGoal(HandRig& rig, const Pose& hand, const Pose& neutral) {
    // Kept as the bone's own pose for SeparateCrossedArms and Stretch, whereas the goal below gets
    // its rotation converted by GoalFromBone.
    rig.Target = hand;
    animator->Goal(rig.IsLeft) = {.hand = {hand.position, hand.rotation * rig.GoalFromBone},
                                  .positionWeight = handPositionWeight,
                                  .rotationWeight = handRotationWeight,
                                  .elbowHint = HintPosition(rig, hand.position, neutral),
                                  .hintWeight = elbowHintWeight};
}

// --- the elbows ---

// Out to its own side and down; a hand that is high on the rim lifts it, and takes it further out.
Vector3 PlayerDriverIK::HintPosition(const HandRig& rig, Vector3 hand, const Pose& neutral) const {
    if (!rig.UpperArm) return hand;
    // 0 up to the height of the rim's centre, 1 from one rimTubeRadius above it. At 0.5 the hint
    // goes out by 1.25 times elbowHintOutward and down by half of elbowHintDown.
    const float high = Clamp01((hand - neutral * shape.rimCenter).y / std::max(shape.rimTubeRadius, 0.01f));
    const Vector3 push{rig.Side() * elbowHintOutward * (1 + high / 2), rig.ElbowCross - elbowHintDown * (1 - high), 0};
    return (hand + InFigure(*rig.UpperArm).position) / 2 + push;
}

// Predicts the elbow before the animator has solved the arm, from the same hint that the goal
// gets.
Vector3 PlayerDriverIK::ModelElbow(const HandRig& rig, Vector3 wrist, const Pose& neutral) const {
    if (!rig.UpperArm) return wrist;
    return MiddleJoint(InFigure(*rig.UpperArm).position, wrist, HintPosition(rig, wrist, neutral), rig.UpperLength,
                       rig.ForeLength);
}

// A hand on its way over comes first, the left one before the right. For hands that are crossed
// without such a move, OverSide decides, and neither is on top if both deny it.
void PlayerDriverIK::UpdateOverHand() {
    if (left.Hand.Path == CrossPath::Over) overRig = &left;
    else if (right.Hand.Path == CrossPath::Over) overRig = &right;
    else if (!HandsCrossed()) overRig = nullptr;
    else overRig = left.Hand.OverSide() ? &left : right.Hand.OverSide() ? &right : nullptr;
}

void PlayerDriverIK::SeparateCrossedArms(const Pose& neutral) {
    constexpr int kSteps = 6;
    if (!overRig) return;
    HandRig &over = *overRig, &under = overRig == &left ? right : left;
    const Vector3 overWrist = over.Target.position, underWrist = under.Target.position;
    const float overFrom = over.ElbowCross, underFrom = under.ElbowCross;
    // Spreads the elbows in sixths and stops as soon as the forearms are clear; step 0 tests them
    // as they are. From 0.02 with a crossElbowMax of 0.14 the upper one tries 0.02, 0.04 and so on
    // to 0.14, and stays there if that is still too close.
    for (int step = 0; step <= kSteps; ++step) {
        const float share = static_cast<float>(step) / kSteps;
        over.ElbowCross = Lerp(overFrom, std::max(overFrom, handOver.crossElbowMax), share);
        under.ElbowCross = Lerp(underFrom, std::min(underFrom, -handOver.crossElbowMax), share);
        const float gap =
            SegmentDistance(ModelElbow(over, overWrist, neutral), overWrist, ModelElbow(under, underWrist, neutral), underWrist);
        if (gap >= handOver.armClearance) break;
    }
    // Only the hints are written again, as the wrists have not moved.
    for (HandRig* rig : {&over, &under})
        animator->Goal(rig->IsLeft).elbowHint = HintPosition(*rig, rig->Target.position, neutral);
}

float PlayerDriverIK::SegmentDistance(Vector3 p1, Vector3 q1, Vector3 p2, Vector3 q2) {
    constexpr float kTiny = 1e-8f;
    const Vector3 first = q1 - p1, second = q2 - p2, apart = p1 - p2;
    const float a = Dot(first, first), e = Dot(second, second), b = Dot(first, second);
    const float c = Dot(first, apart), f = Dot(second, apart), skew = a * e - b * b;
    // Nearest point of the first line to the second, kept within the segment. Parallel lines have
    // no single one, so its start is taken.
    const float guess = skew > kTiny ? Clamp01((b * f - c * e) / skew) : 0;
    const float onSecond = Clamp01((b * guess + f) / std::max(e, kTiny));
    // Worked out again, because clamping on the second segment may have moved the nearest point.
    // For (0,0)-(1,0) and (2,1)-(2,3) it gives 1 on the first and 0 on the second, a distance of
    // about 1.41.
    const float onFirst = Clamp01((b * onSecond - c) / std::max(a, kTiny));
    return Distance(p1 + first * onFirst, p2 + second * onSecond);
}

// --- after the rig has solved: what is still out of reach, and the fingers ---

void PlayerDriverIK::ResetStretch(HandRig& rig) {
    if (!rig.LowerArm || !rig.Bone) return;
    rig.LowerArm->SetLocalPosition(rig.LowerArmRestLocal);
    rig.Bone->SetLocalPosition(rig.BoneRestLocal);
}

void PlayerDriverIK::Stretch(HandRig& rig) {
    if (!rig.IsWhole()) return;
    // Without going back to rest first, the shifts of each update would add up.
    ResetStretch(rig);
    ReachWithShoulder(rig);
    // A negative carMaxStretch means that the car sets no limit of its own; 0 forbids stretching.
    const float limit = carMaxStretch >= 0 ? carMaxStretch : handOver.maxStretch;
    const Vector3 gap = ClampLength(rig.Target.position - InFigure(*rig.Bone).position, limit);
    if (gap.LengthSquared() < 1e-8f) return;
    // The lower arm carries the hand along, so a gap of 3 cm moves the elbow by 1.5 cm and the
    // hand by all 3.
    TranslateIn(*transform, *rig.LowerArm, gap / 2);
    TranslateIn(*transform, *rig.Bone, gap / 2);
}

void PlayerDriverIK::ReachWithShoulder(HandRig& rig) {
    if (!rig.Clavicle) return;
    const Pose shoulder = InFigure(*rig.Clavicle);
    const Vector3 wrist = InFigure(*rig.Bone).position, gap = rig.Target.position - wrist, arm = wrist - shoulder.position;
    if (gap.LengthSquared() < 1e-6f) return;
    // Turning the shoulder moves the wrist only across the arm, so the part of the gap along it is
    // left to Stretch. If nothing lies across, there is no axis to turn about.
    const Vector3 aside = ProjectOnPlane(ClampLength(gap, handOver.shoulderReach), arm), about = Cross(arm, aside);
    if (about.LengthSquared() < 1e-10f) return;
    // Takes the arc for a straight line: 0.06 m aside on a 0.6 m arm is 0.1 rad, about 5.7°.
    const float angle = std::min(aside.Length() / arm.Length() * kToDegrees, handOver.maxShoulderAngle);
    SetRotationIn(*transform, *rig.Clavicle, Quaternion::AngleAxis(angle, about) * shoulder.rotation);
    // Turning the clavicle has turned the hand with it, so the hand gets its wanted rotation back.
    SetRotationIn(*transform, *rig.Bone, rig.Target.rotation);
}

void PlayerDriverIK::ApplyFingers() {
    constexpr float kClearOfRim = 0.02f;  // m; nearer than that, opening fingers would go through it
    for (const HandRig* rig : {&left, &right}) {
        // Grows with the distance from the rim: at 1 cm the fingers open half as far as they would
        // from 2 cm on.
        const float open = rig->Hand.FingerOpen * openFingerAmount * Clamp01(rig->Hand.OffsetToward / kClearOfRim);
        for (int finger = 0; finger < DriverFingers::PerHand; ++finger) {
            const int slot = DriverFingers::Slot(rig->IsLeft, finger);
            Transform* bone = fingerBones[slot].Get();
            if (!bone) continue;
            const Quaternion grip = DriverFingers::IsSet(fingerGrip[slot]) ? fingerGrip[slot] : bone->LocalRotation();
            // Each layer starts from the one before: the grip, the keys, the lever, and last the
            // opening.
            const Quaternion closed = ShiftFinger(*rig, finger, KeyedFinger(*rig, finger, grip));
            bone->SetLocalRotation(open > 0 && DriverFingers::IsSet(fingerOpen[slot]) ? Slerp(closed, fingerOpen[slot], open)
                                                                                      : closed);
        }
    }
}

Quaternion PlayerDriverIK::KeyedFinger(const HandRig& rig, int finger, Quaternion automatic) {
    if (!rig.Keyed) return automatic;
    const auto& [a, b, t, weight] = *rig.Keyed;
    // A finger that one key leaves unset counts there as automatic. If only the first key sets it,
    // t = 0.5 at full weight puts it halfway between that key and the automatic grip.
    return Slerp(automatic, Slerp(KeyFinger(*a, finger, automatic), KeyFinger(*b, finger, automatic), t), weight);
}
