/*
 * Keeps a figure's hands and its steering wheel moving together. Binding stores the wheel's shape
 * and the home grips, and two passes of the rig then calibrate the arms before hands and wheel act
 * on each other. In a frame, Update takes back the stretch, the rig's pass works out the wheel's
 * angle and the goals of the hands, and LateUpdate turns the wheel, stretches the arms and sets
 * the fingers.
 */
#include "presentation/driver/rig/player_driver_ik.h"

#include "engine/animation/humanoid_rig.h"
#include "engine/time/clock.h"
#include "foundation/save/variables.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/driver/steering_wheel.h"

DESCRIBE(PlayerDriverIK) {
    FIELD(maxWheelAngle);
    FIELD(smoothSpeed);
    FIELD(rotationAxis);
    FIELD(elbowHintOutward);
    FIELD(elbowHintDown);
    FIELD(handPositionWeight);
    FIELD(handRotationWeight);
    FIELD(elbowHintWeight);
    FIELD(handOver);
    FIELD(fingerGrip);
    FIELD(fingerOpen);
    FIELD(openFingerAmount);
    FIELD(gripPoses).MayBeEmpty();
    FIELD(steeringTimeline).MayBeEmpty();
}

// --- setting up ---

void PlayerDriverIK::Awake() {
    animator = Get<HumanoidRig>();
    animator->OnPass += ::Bind<&PlayerDriverIK::OnRigPass>(this);
    if (!steeringTimeline) defaultTimeline = DriverSteeringTimeline::CreateDefault();
    SetupArm(left);
    SetupArm(right);
    for (int i = 0; i < DriverFingers::Count; ++i) fingerBones[i] = animator->Bone(DriverFingers::Bones[i]);
    // A list of the wrong length is replaced as a whole, its old entries included, so that it can
    // be indexed by finger.
    for (List<Quaternion>* fingers : {&fingerGrip, &fingerOpen})
        if (fingers->Count() != DriverFingers::Count) fingers->assign(DriverFingers::Count, DriverFingers::Unset);
}

void PlayerDriverIK::SetupArm(HandRig& rig) {
    rig.Clavicle = animator->Bone(OfArm(rig.IsLeft, HumanBone::LeftShoulder));
    rig.UpperArm = animator->Bone(OfArm(rig.IsLeft, HumanBone::LeftUpperArm));
    rig.LowerArm = animator->Bone(OfArm(rig.IsLeft, HumanBone::LeftLowerArm));
    rig.Bone = animator->Bone(OfArm(rig.IsLeft, HumanBone::LeftHand));
    if (rig.LowerArm) rig.LowerArmRestLocal = rig.LowerArm->LocalPosition();
    if (rig.Bone) rig.BoneRestLocal = rig.Bone->LocalPosition();
}

void PlayerDriverIK::Bind(const Ref<Transform>& wheel, const Pose& leftGrip, const Pose& rightGrip) {
    // This takes the wheel's present rotation for straight ahead, so the wheel must not be turned
    // when it is called.
    Bind(wheel, leftGrip, rightGrip, wheel ? wheel->LocalRotation() : Quaternion(), 0);
}

void PlayerDriverIK::Bind(const Ref<Transform>& wheel, const Pose& leftGrip, const Pose& rightGrip, Quaternion neutral,
                          float startAngle) {
    RefreshCarPoses();
    steeringWheel = wheel;
    calibration = CalibrationState::None;
    if (animator) animator->solvesFromAfar = IsBound();  // the odd poses of the calibration are over before anybody looks
    if (!wheel) return;
    wheelBaseLocalRotation = neutral;
    shown = {.target = startAngle, .angle = startAngle};
    shape = WheelShape::Of(*wheel, rotationAxis, leftGrip.position, rightGrip.position, handOver.tubeRadius);
    SetupGrip(left, leftGrip);
    SetupGrip(right, rightGrip);
    SetupGearShift();
}

void PlayerDriverIK::SetupGrip(HandRig& rig, const Pose& grip) {
    rig.Grip = grip;
    rig.HomeDir = ProjectOnPlane(grip.position, shape.axis).Normalized();
    rig.HomeTube = shape.rimCenter + rig.HomeDir * shape.rimTubeRadius;
    rig.HomeTangent = Cross(shape.axis, rig.HomeDir);
    // The 1 is provisional: Measure configures the hand again with the sign it finds during the
    // calibration.
    rig.Hand.Configure(shape.AngleOf(grip.position), 1);
    rig.Hand.AttachAtHome(0);
}

void PlayerDriverIK::RefreshCarPoses() {
    seat = GetInParents<DriverSeat>(true);
    carGripPoses = seat ? seat->gripPoses : nullptr;
    carMaxStretch = seat ? seat->maxStretch : -1;
    left.Keyed = right.Keyed = std::nullopt;
}

void PlayerDriverIK::SetSteerInput(const Ref<FloatVariable>& variable) { steerInput = variable; }

Ref<DriverSteeringTimeline> PlayerDriverIK::SteeringTimeline() const {
    const Ref<DriverSeat> own = IsBound() ? seat : GetInParents<DriverSeat>(true);
    if (own && own->steeringTimeline) return own->steeringTimeline;
    return steeringTimeline ? steeringTimeline : defaultTimeline;
}

int PlayerDriverIK::HandPoseSet(bool isLeft) const {
    const int set = timelineHands.PoseSet(isLeft);
    return gripPoses && set >= 1 && set < gripPoses->SetCount() ? set : 0;
}

void PlayerDriverIK::ClearAngleOverride() {
    AngleOverride.reset();
    // Without a steering variable UpdateAngle would not write the target again, and the wheel
    // would stay at the override.
    if (!steerInput) shown.target = 0;
}

void PlayerDriverIK::SetPoseEditing(bool on) {
    if (std::exchange(poseEditing, on) != on) animator->SetEnabled(!on);
}

Pose PlayerDriverIK::Neutral() const {
    const Pose turned = InFigure(*steeringWheel);
    // The wheel's local rotation is undone, which leaves that of its parent, and the neutral one
    // is put in its place. So the answer is the same at any angle of the wheel.
    return {turned.position, turned.rotation * steeringWheel->LocalRotation().Inverse() * wheelBaseLocalRotation};
}

float PlayerDriverIK::TopPhi() const { return shape.AngleOf(Neutral().rotation.Inverse() * Vector3::Up()); }

// --- a frame ---

void PlayerDriverIK::Update() {
    if (poseEditing) return;
    ResetStretch(left);
    ResetStretch(right);
}

void PlayerDriverIK::OnRigPass() {
    if (!IsBound() || !IsEnabled()) return;
    const float deltaTime = Time::Delta();
    const Pose neutral = Neutral();
    animatorFrame = Time::Frame();
    UpdateAngle(deltaTime);

    if (IsCalibrated()) {
        Steer(deltaTime);
        UpdateOverHand();
        ApplyHand(left, neutral, deltaTime);
        ApplyHand(right, neutral, deltaTime);
        SeparateCrossedArms(neutral);
        return;
    }
    UpdateWheel(deltaTime, false);
    if (calibration == CalibrationState::None) calibration = CalibrationState::Pending;
    for (HandRig* rig : {&left, &right}) {
        // Only the rotation counts in this pass: the hands take the goal's unturned rotation, and
        // Calibrate reads from the bones how far they differ from it.
        if (calibration == CalibrationState::Pending) animator->Goal(rig->IsLeft) = {.rotationWeight = 1};
        else SetGoal(*rig, neutral * LocalPose(*rig, rig->Hand.Home, 0), neutral);
    }
}

void PlayerDriverIK::Steer(float deltaTime) {
    if (TimelineInstant) shown = {.target = shown.target, .angle = shown.target};
    // The exchange stands first so that it runs in instant mode too; otherwise reattach would stay
    // set and LateUpdate would go on leaving out the stretch.
    if (std::exchange(reattach, false) || TimelineInstant) {
        CancelGearShift();
        timelineHands.Snap(shown.angle);
    }
    if (TimelineInstant) return;
    UpdateGearShift(deltaTime);
    // The wheel goes first, within what the hands held after the last frame, and the hands then
    // follow the new angle.
    UpdateWheel(deltaTime, true);
    timelineHands.Update(shown.angle, deltaTime);
}

void PlayerDriverIK::UpdateAngle(float deltaTime) {
    if (AngleOverride) shown.target = *AngleOverride;
    else if (steerInput) shown.target = FollowSteering(shown.target, steerInput->Value * maxWheelAngle, smoothSpeed, deltaTime);
}

void PlayerDriverIK::UpdateWheel(float deltaTime, bool constrained) {
    ShownWheel::Range allowed;
    // If the hands give no range, it shrinks to the present angle: a wheel at 90 gets 90 to 90 and
    // stands still. Unconstrained, the range stays infinite.
    if (constrained && !timelineHands.NarrowToHolds(allowed.low, allowed.high)) allowed = {shown.angle, shown.angle};
    shown.Turn(deltaTime, handOver, allowed);
}

void PlayerDriverIK::LateUpdate() {
    const bool wasSolved = animatorFrame == Time::Frame();
    if (IsBound()) {
        PollGearSource();
        // Without a pass the wheel still follows the steering, free of the hands; reattach makes
        // Steer snap them to its angle in the next pass.
        if (!wasSolved && !poseEditing) {
            UpdateAngle(Time::Delta());
            UpdateWheel(Time::Delta(), false);
            reattach = true;
        }
        steeringWheel->SetLocalRotation(wheelBaseLocalRotation * shape.Turned(-shown.angle));
    }
    // Without a pass nobody sees the fingers, and the bones have nothing to tell the calibration.
    if (poseEditing || (IsBound() && !wasSolved)) return;
    if (IsCalibrated() && !reattach) {
        Stretch(left);
        Stretch(right);
    }
    ApplyFingers();
    // Last, since it reads the bones as this pass has solved them. No stretch has touched them
    // then, as that waits for the calibration to be done.
    Calibrate();
}

// --- calibration: one pass with the hands unturned, one with them at home ---

void PlayerDriverIK::Calibrate() {
    // One stage for each call: the rotation found here has to go through another pass before the
    // arms can be measured at home.
    if (calibration == CalibrationState::Pending) {
        for (HandRig* rig : {&left, &right})
            if (rig->Bone) rig->GoalFromBone = InFigure(*rig->Bone).rotation.Inverse();
        calibration = CalibrationState::Rest;
    } else if (calibration == CalibrationState::Rest) {
        Measure(left);
        Measure(right);
        BeginDriving();
    }
}

void PlayerDriverIK::Measure(HandRig& rig) {
    const Pose neutral = Neutral();
    // The tangent points the way the angle grows. If that goes up in the figure, the sign is 1, if
    // down, -1.
    rig.Hand.Configure(rig.Hand.Home, Sign((neutral.rotation * rig.HomeTangent).y));
    if (!rig.IsWhole()) return;
    const Pose forearm = InFigure(*rig.LowerArm), hand = InFigure(*rig.Bone);
    const auto towardsHand = [&](Vector3 elbow) { return hand.rotation.Inverse() * (hand.position - elbow).Normalized(); };
    rig.UpperLength = Distance(InFigure(*rig.UpperArm).position, forearm.position);
    rig.ForeLength = Distance(forearm.position, hand.position);
    rig.ForearmInHand = towardsHand(ModelElbow(rig, hand.position, neutral));
    rig.MeasuredForearmInHand = towardsHand(forearm.position);
    rig.RestWrist = forearm.rotation.Inverse() * hand.rotation;
}

void PlayerDriverIK::BeginDriving() {
    const float top = TopPhi();
    left.Hand.AttachAtHome(shown.angle);
    right.Hand.AttachAtHome(shown.angle);
    // top + 180 is the bottom of the rim: with the top at 90 it lies at 270. Each hand also gets
    // the other's home.
    left.Hand.SetupOrder(top + 180, right.Hand.Home);
    right.Hand.SetupOrder(top + 180, left.Hand.Home);
    overRig = nullptr;
    timelineHands.Setup(SteeringTimeline(), left.Hand, right.Hand, top, shape.rimTubeRadius);
    timelineHands.Snap(shown.angle);
    calibration = CalibrationState::Done;
    animator->solvesFromAfar = false;
}
