/*
 * Sends one hand from the rim to the gear lever and back when the gearbox has changed gear.
 * PollGearSource notices the change, RequestGearShift notes it, and UpdateGearShift leads it
 * through Waiting, Going, Holding and Returning. BlendGearShift and ShiftFinger turn the shared
 * `shift` state into poses, with progress 0 on the rim and 1 at the lever. The hand is borrowed
 * from timelineHands, so a successful TrySuspend has to be followed by Rejoin and then Resume.
 * BlendGearShift also sets the duration, so progress stands still until the hand has been posed
 * once.
 */
#include "presentation/car_references.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/driver/rig/player_driver_ik.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

void PlayerDriverIK::SetupGearShift() {
    seatFrame = seat ? seat->transform : transform->Parent() ? transform->Parent() : transform;
    const Ref<CarReferenceHolderOnCarPrefab> car = GetInParents<CarReferenceHolderOnCarPrefab>(true);
    carFrame = car ? car->transform : seatFrame.Get();
    // The side of the car that the wheel is on picks the hand: at x = -0.4 it is the right one, at
    // 0.4 or exactly 0 the left.
    shiftRig = PoseIn(*carFrame, *steeringWheel).position.x < 0 ? &right : &left;
    shift = {};
    // The stored estimate depends on the frames and the hand chosen above, so it has to be worked
    // out anew.
    estimatedPose.reset();
}

// --- noticing a change ---

void PlayerDriverIK::SetGearSource(const Ref<DravikProxyControllerBase>& bridge) {
    gearSource = bridge;
    // Starts from the gear that is in now, so that connecting a gearbox does not itself look like
    // a change.
    gearbox = bridge ? SeenGearbox{false, bridge->Dravik_GearboxGear(), bridge->Dravik_IsGearboxInReverse()} : SeenGearbox{};
}

// Only what ends a time of shifting counts: a gear that is simply set, as at a rolling start, moves no hand.
void PlayerDriverIK::PollGearSource() {
    if (!gearSource) return;
    // The gear is not read during the shift, so `gearbox` still has the one from before it. Going
    // from 2 to 3, the first poll after the shift compares 3 with 2 and reports a change; falling
    // back into 2 reports none.
    if (gearSource->Dravik_IsShiftingGear()) {
        gearbox.wasShifting = true;
        return;
    }
    const SeenGearbox before =
        std::exchange(gearbox, {false, gearSource->Dravik_GearboxGear(), gearSource->Dravik_IsGearboxInReverse()});
    const bool reverseChanged = gearbox.reverse != before.reverse;
    if (before.wasShifting && (gearbox.gear != before.gear || reverseChanged))
        OnGearChanged(reverseChanged, gearSource->Dravik_IsManualTransmission());
}

const PlayerDriverIK::GearShiftTuning* PlayerDriverIK::GearShiftSettings() const {
    return timelineHands.Timeline() ? &timelineHands.Timeline()->gearShift : nullptr;
}

void PlayerDriverIK::OnGearChanged(bool reverseChanged, bool isManual) {
    using enum DriverSteeringTimeline::GearShiftTrigger;
    const GearShiftTuning* settings = GearShiftSettings();
    if (!settings || settings->trigger == Never) return;
    // With a trigger other than Never and AllShifts, an automatic moves the hand only into or out
    // of reverse.
    if (settings->trigger == AllShifts || reverseChanged || isManual) RequestGearShift();
}

// Sets a flag and the timers, whatever the phase. Waiting thereby starts over, Going drops the
// request, Holding stays longer, and Returning turns round unless the wheel is blocked.
void PlayerDriverIK::RequestGearShift() {
    if (!shiftRig) return;
    const GearShiftTuning* settings = GearShiftSettings();
    shift.requested = true;
    shift.delayLeft = settings ? settings->delay : 0;
    shift.deferLeft = settings ? settings->maxDefer : 0;
}

// --- the trip ---

void PlayerDriverIK::UpdateGearShift(float deltaTime) {
    const GearShiftTuning* settings = GearShiftSettings();
    if (!shiftRig || !settings) return;
    if (shift.phase == GearShiftPhase::Idle && shift.requested) shift.phase = GearShiftPhase::Waiting;
    switch (shift.phase) {
        case GearShiftPhase::Idle: return;
        case GearShiftPhase::Waiting: return WaitToShift(*settings, deltaTime);
        case GearShiftPhase::Going: return GoToLever(*settings, deltaTime);
        case GearShiftPhase::Holding: return HoldLever(*settings, deltaTime);
        case GearShiftPhase::Returning: return ReturnToRim(*settings, deltaTime);
    }
}

// The delay runs out first, and only then does deferLeft count down. With a delay of 0.1 s and a
// maxDefer of 0.5 s, the hand tries to leave from 0.1 s until about 0.6 s; after that the shift is
// given up and counted as skipped.
void PlayerDriverIK::WaitToShift(const GearShiftTuning& settings, float deltaTime) {
    shift.delayLeft -= deltaTime;
    if (shift.delayLeft > 0) return;
    const bool isCalm = std::abs(shown.velocity) <= settings.maxWheelSpeed && !WheelBlocked(settings);
    // TrySuspend comes last because its success lends the hand at once, which must go together
    // with the change to Going.
    if (isCalm && timelineHands.TrySuspend(shiftRig->IsLeft)) {
        shift = {.phase = GearShiftPhase::Going};
        ++GearShiftCount;
        return;
    }
    shift.deferLeft -= deltaTime;
    if (shift.deferLeft > 0) return;
    shift = {};
    ++GearShiftSkipped;
}

void PlayerDriverIK::GoToLever(const GearShiftTuning& settings, float deltaTime) {
    shift.requested = false;
    // Until BlendGearShift has measured the way there is no duration to divide by. With 0.4 s and
    // a step of 0.1 s, progress then grows by 0.25.
    if (ReturnForSteering(settings) || !shift.duration) return;
    shift.progress = MoveTowards(shift.progress, 1, deltaTime / *shift.duration);
    if (shift.progress < 1) return;
    shift.phase = GearShiftPhase::Holding;
    shift.holdLeft = settings.holdTime;
}

void PlayerDriverIK::HoldLever(const GearShiftTuning& settings, float deltaTime) {
    // Another change while the hand is at the lever restarts the hold time instead of causing a
    // second trip.
    if (std::exchange(shift.requested, false)) shift.holdLeft = settings.holdTime;
    if (ReturnForSteering(settings) || GearShiftHold) return;
    shift.holdLeft -= deltaTime;
    if (shift.holdLeft <= 0) StartReturn();
}

void PlayerDriverIK::ReturnToRim(const GearShiftTuning& settings, float deltaTime) {
    // The hand is still lent, as Resume has not been called, so it turns round without another
    // TrySuspend and goes on from its present progress.
    if (shift.requested && !WheelBlocked(settings)) {
        shift.requested = false;
        shift.phase = GearShiftPhase::Going;
        ++GearShiftCount;
        return;
    }
    if (!shift.duration) return;
    shift.progress = MoveTowards(shift.progress, 0, deltaTime / *shift.duration);
    if (shift.progress > 0) return;
    timelineHands.Resume(shiftRig->IsLeft);
    shift.phase = GearShiftPhase::Idle;
}

// The steering wants more than one hand can give.
bool PlayerDriverIK::WheelBlocked(const GearShiftTuning& settings) const {
    // Being at the limit is not enough: with an abortLag of 20, a wheel held at 90 is blocked for
    // a target of 120 but not for one of 105.
    return shown.atHoldLimit && std::abs(shown.target - shown.angle) > settings.abortLag;
}

// True tells the caller that its phase is over. The request is cleared, or ReturnToRim would send
// the hand back to the lever as soon as the wheel is free.
bool PlayerDriverIK::ReturnForSteering(const GearShiftTuning& settings) {
    if (GearShiftHold || !WheelBlocked(settings)) return false;
    shift.requested = false;
    StartReturn();
    return true;
}

// Rejoin comes first, so that the hand heads for where it belongs at the present wheel angle. The
// duration is cleared because that way may differ from the way out.
void PlayerDriverIK::StartReturn() {
    timelineHands.Rejoin(shiftRig->IsLeft, shown.angle);
    shift.phase = GearShiftPhase::Returning;
    shift.duration.reset();
}

void PlayerDriverIK::CancelGearShift() {
    if (!shiftRig) return;
    // A lent hand has to be given back even without a return trip, so both calls follow each other
    // at once.
    if (IsOffToLever()) {
        timelineHands.Rejoin(shiftRig->IsLeft, shown.angle);
        timelineHands.Resume(shiftRig->IsLeft);
    }
    shift = {};
}

// --- the hand meanwhile ---

Pose PlayerDriverIK::BlendGearShift(const HandRig& rig, const Pose& onRim) {
    const GearShiftTuning* settings = GearShiftSettings();
    if (&rig != shiftRig || !IsOffToLever() || !settings) return onRim;
    const Pose seatPose = InFigure(*seatFrame), knob = seatPose * CurrentGearShiftPose();
    // Measured once for each way: 0.4 m plus twice an arc of 0.05 m makes 0.5 m, which takes 0.5 s
    // at 1 m/s unless minTravelTime is longer. The lower bounds keep both divisions away from
    // zero.
    if (!shift.duration) {
        const float metres = Distance(onRim.position, knob.position) + 2 * settings->arc;
        shift.duration = std::max({settings->minTravelTime, metres / std::max(settings->travelSpeed, 0.1f), 1e-4f});
    }
    // The sine is 0 at both ends and 1 halfway, so the hand rises in an arc and comes down onto
    // the knob or the rim.
    const float weight = ShiftWeight(), lift = shift.phase == GearShiftPhase::Holding ? 0 : std::sin(weight * kPi);
    return {Lerp(onRim.position, knob.position, weight) + seatPose.rotation * Vector3::Up() * (lift * settings->arc),
            Slerp(onRim.rotation, knob.rotation, weight)};
}

Quaternion PlayerDriverIK::ShiftFinger(const HandRig& rig, int finger, Quaternion rotation) const {
    if (&rig != shiftRig || shift.progress <= 0) return rotation;
    const List<Quaternion>* onLever = DriverGripPoses::ShiftFingersLayered(carGripPoses.Get(), gripPoses.Get(), rig.IsLeft);
    return onLever && DriverFingers::IsSet((*onLever)[finger]) ? Slerp(rotation, (*onLever)[finger], ShiftWeight()) : rotation;
}

// --- where the lever is ---

Pose PlayerDriverIK::CurrentGearShiftPose() {
    if (GearShiftPoseOverride) return *GearShiftPoseOverride;
    if (seat && seat->HasGearShift()) return seat->gearShift;
    // Before calibration the estimate is made at every call and not stored, or it would keep
    // values that may still change.
    if (!IsCalibrated()) return EstimatedGearShiftPose();
    if (!estimatedPose) estimatedPose = EstimatedGearShiftPose();
    return *estimatedPose;
}

Pose PlayerDriverIK::EstimatedGearShiftPose() const {
    if (!IsBound() || !shiftRig) return {};
    const Vector3 rim = InFigure(*carFrame).Inverse() * (Neutral() * shape.rimCenter);
    // Sideways only the rim's side of the car counts, not its distance: rim.x of -0.4 and of -0.3
    // both give -EstimateTowardDriver.
    const Vector3 inCar{Sign(rim.x) * EstimateTowardDriver, rim.y - EstimateBelowRim, rim.z - EstimateBehindRim};
    const Vector3 knob = PoseIn(*seatFrame, *carFrame) * inCar;
    return {knob, AutoGearShiftRotation(knob)};
}

// Takes the knob in the seat's frame and returns a rotation in that frame; the work between is
// done in the figure's frame.
Quaternion PlayerDriverIK::AutoGearShiftRotation(Vector3 knob) const {
    if (!IsBound() || !shiftRig) return {};
    const Pose seatPose = InFigure(*seatFrame);
    return seatPose.rotation.Inverse() * AutoShiftRotation(*shiftRig, seatPose * knob, Neutral());
}

// The wrist stays as it is at home, and the forearm twists until the palm looks down.
Quaternion PlayerDriverIK::AutoShiftRotation(const HandRig& rig, Vector3 knob, const Pose& neutral) const {
    const Quaternion grip = neutral.rotation * rig.Grip.rotation;
    const Vector3 forearm = knob - ModelElbow(rig, knob, neutral);
    // First the shortest turn that lines the forearm up with the way from elbow to knob. The twist
    // below goes about that same line, so it brings the palm down without spoiling this.
    const Quaternion aimed = Quaternion::FromTo(grip * rig.ForearmInHand, forearm) * grip;
    const Vector3 palm = ProjectOnPlane(aimed * PalmInHand(rig), forearm);
    const Vector3 down = ProjectOnPlane(InFigure(*carFrame).rotation * PalmDirection, forearm);
    return Quaternion::AngleAxis(SignedAngle(palm, down, forearm), forearm) * aimed;
}

// Where the rim lies, seen from the hand.
Vector3 PlayerDriverIK::PalmInHand(const HandRig& rig) {
    return rig.Grip.rotation.Inverse() * (rig.HomeTube - rig.Grip.position).Normalized();
}
