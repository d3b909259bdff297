// Makes a figure drive: it turns the steering wheel by the car's steering, keeps the hands on its rim, and takes one of them to
// the gear lever. It stands beside a HumanoidRig.
//
//     player_driver_ik.cpp    binding, calibration, and the order of a frame
//     hand_placement.cpp      from a hand's angle on the rim to its goal, its elbow and its fingers
//     gear_shift.cpp          the trip to the lever
//
// Angles are degrees. Places are in the figure's own space, as the rig's goals are, unless something else is said.
#pragma once

#include "engine/objects/scene_object.h"
#include "presentation/driver/hands/driver_fingers.h"
#include "presentation/driver/hands/timeline_hands.h"
#include "presentation/driver/rig/hand_rig.h"
#include "presentation/driver/rig/shown_wheel.h"

class DravikProxyControllerBase;
class DriverSeat;
class FloatVariable;
class HumanoidRig;

enum class GearShiftPhase { Idle, Waiting, Going, Holding, Returning };

class PlayerDriverIK : public Component {
public:
    // Where a lever is taken to be when the seat does not say: m from the car's middle, and from the rim's.
    static constexpr float EstimateTowardDriver = 0.02f, EstimateBelowRim = 0.105f, EstimateBehindRim = 0.145f;
    static constexpr Vector3 PalmDirection{0, -1, 0.35f};  // on the lever, in the car's space
    static constexpr float PathOffsetSpeed = 2;            // m/s at which a hand gives way
    static constexpr float KeyFade = 30;                   // beyond the last grip pose

    float maxWheelAngle = 270;                              // at full steering
    float smoothSpeed = 12;                                 // a second; 0: the target is not smoothed
    Vector3 rotationAxis{0, 0, 1};                          // in the wheel's space
    float elbowHintOutward = 0.25f, elbowHintDown = 0.25f;  // m
    float handPositionWeight = 1, handRotationWeight = 1, elbowHintWeight = 1;
    SteeringHandSettings handOver;
    List<Quaternion> fingerGrip, fingerOpen;  // in the order of DriverFingers; one that is unset is left alone
    float openFingerAmount = 0.6f;            // how far a free hand opens
    Ref<DriverGripPoses> gripPoses;
    Ref<DriverSteeringTimeline> steeringTimeline;  // empty: the default one

    // The grips are in the wheel's space; `neutral` is its rotation within its parent while the car goes straight.
    void Bind(const Ref<Transform>& wheel, const Pose& leftGrip, const Pose& rightGrip, Quaternion neutral, float startAngle);
    void Bind(const Ref<Transform>& wheel, const Pose& leftGrip, const Pose& rightGrip);
    void SetSteerInput(const Ref<FloatVariable>& variable);
    void SetGearSource(const Ref<DravikProxyControllerBase>& bridge);
    void RefreshCarPoses();

    bool IsBound() const { return static_cast<bool>(steeringWheel); }
    bool IsCalibrated() const { return calibration == CalibrationState::Done; }
    float CurrentWheelAngle() const { return shown.angle; }
    float TargetWheelAngle() const { return shown.target; }
    float WheelSpeed() const { return shown.velocity; }
    Ref<DriverSteeringTimeline> SteeringTimeline() const;  // the seat's before the character's
    const Ref<DriverGripPoses>& CarGripPoses() const { return carGripPoses; }

    const HandRig& Arm(bool isLeft) const { return isLeft ? left : right; }
    SteeringHandState HandState(bool isLeft) const { return Arm(isLeft).Hand.State; }
    int HandPoseSet(bool isLeft) const;
    int HandsOnRim() const { return left.Hand.Holding() + right.Hand.Holding(); }
    float HandGap() const { return std::abs(DeltaAngle(left.Hand.Phi, right.Hand.Phi)); }
    bool HandsCrossed() const { return left.Hand.IsCrossed(left.Hand.Phi, right.Hand.Phi); }
    static float SegmentDistance(Vector3 p1, Vector3 q1, Vector3 p2, Vector3 q2);

    // The gear lever. Its poses are the wrist's, in the seat's space.
    int GearShiftCount = 0, GearShiftSkipped = 0;  // begun, and given up
    void OnGearChanged(bool reverseChanged, bool isManual);
    void RequestGearShift();
    void CancelGearShift();
    GearShiftPhase ShiftPhase() const { return shift.phase; }
    float ShiftWeight() const { return SmoothStep(0, 1, shift.progress); }
    bool ShiftsWithLeftHand() const { return shiftRig == &left; }
    const Ref<Transform>& SeatFrame() const { return seatFrame; }
    Pose CurrentGearShiftPose();
    Pose EstimatedGearShiftPose() const;
    Quaternion AutoGearShiftRotation(Vector3 knob) const;

    // For posing; the game sets none of these.
    std::optional<float> AngleOverride;  // in place of the steering
    bool TimelineInstant = false;        // wheel and hands jump to their targets
    bool GearShiftHold = false;          // the hand stays on the lever
    std::optional<Pose> GearShiftPoseOverride;
    void ClearAngleOverride();
    bool PoseEditing() const { return poseEditing; }
    void SetPoseEditing(bool on);  // meanwhile only the wheel is moved

    void Awake();
    void Update();
    void LateUpdate();

private:
    enum class CalibrationState { None, Pending, Rest, Done };
    using GearShiftTuning = DriverSteeringTimeline::GearShift;
    struct SeenGearbox {
        bool wasShifting = false;
        int gear = 0;  // as the next: when it last was not shifting
        bool reverse = false;
    };
    struct ShiftTrip {
        GearShiftPhase phase = GearShiftPhase::Idle;
        bool requested = false;
        float delayLeft = 0, deferLeft = 0, holdLeft = 0;  // s
        float progress = 0;                                // from the rim to the lever, 0 to 1
        std::optional<float> duration;                     // s; empty until the hand's next placing tells how far it is
    };

    void SetupArm(HandRig& rig);
    void SetupGrip(HandRig& rig, const Pose& grip);
    void OnRigPass();
    void Steer(float deltaTime);
    void UpdateAngle(float deltaTime);
    void UpdateWheel(float deltaTime, bool constrained);
    void Calibrate();
    void Measure(HandRig& rig);
    void BeginDriving();
    Pose InFigure(const Transform& part) const { return PoseIn(*transform, part); }
    Pose Neutral() const;  // of the wheel, while the car goes straight
    float TopPhi() const;  // the angle of 12 o'clock

    // Placing the hands; the first four answer in the wheel's space.
    float HandDelta(const HandRig& rig, float phi) const { return rig.Hand.UpSign * rig.Hand.TravelUp(phi); }
    Pose LocalPose(const HandRig& rig, float phi, float roll) const;
    Vector3 FreeOffset(HandRig& rig, float deltaTime) const;
    Pose KeyedPose(HandRig& rig, const Pose& automatic) const;
    void ApplyHand(HandRig& rig, const Pose& neutral, float deltaTime);
    float RollTarget(const HandRig& rig, const Pose& neutral, Vector3 free) const;
    Quaternion WithinWristLimit(const HandRig& rig, const Pose& hand, const Pose& neutral) const;
    void SetGoal(HandRig& rig, const Pose& hand, const Pose& neutral);
    Vector3 HintPosition(const HandRig& rig, Vector3 hand, const Pose& neutral) const;
    Vector3 ModelElbow(const HandRig& rig, Vector3 wrist, const Pose& neutral) const;
    void UpdateOverHand();
    void SeparateCrossedArms(const Pose& neutral);
    void Stretch(HandRig& rig);
    void ReachWithShoulder(HandRig& rig);
    static void ResetStretch(HandRig& rig);
    void ApplyFingers();
    static Quaternion KeyedFinger(const HandRig& rig, int finger, Quaternion automatic);

    // Shifting
    void SetupGearShift();
    void PollGearSource();
    const GearShiftTuning* GearShiftSettings() const;  // null before the calibration is done
    void UpdateGearShift(float deltaTime);
    void WaitToShift(const GearShiftTuning& settings, float deltaTime);
    void GoToLever(const GearShiftTuning& settings, float deltaTime);
    void HoldLever(const GearShiftTuning& settings, float deltaTime);
    void ReturnToRim(const GearShiftTuning& settings, float deltaTime);
    bool IsOffToLever() const { return shift.phase >= GearShiftPhase::Going; }
    bool WheelBlocked(const GearShiftTuning& settings) const;
    bool ReturnForSteering(const GearShiftTuning& settings);
    void StartReturn();
    Pose BlendGearShift(const HandRig& rig, const Pose& onRim);
    Quaternion AutoShiftRotation(const HandRig& rig, Vector3 knob, const Pose& neutral) const;
    static Vector3 PalmInHand(const HandRig& rig);
    Quaternion ShiftFinger(const HandRig& rig, int finger, Quaternion rotation) const;

    Ref<HumanoidRig> animator;
    HandRig left{.IsLeft = true}, right;
    std::array<Ref<Transform>, DriverFingers::Count> fingerBones;
    HandRig* overRig = nullptr;  // the arm on top while they cross
    SteeringTimelineHands timelineHands;
    Ref<DriverSteeringTimeline> defaultTimeline;
    CalibrationState calibration = CalibrationState::None;
    int animatorFrame = -1;  // of the rig's last pass
    bool reattach = false;   // it has left one out: the hands are not where the wheel is
    bool poseEditing = false;

    Ref<DriverSeat> seat;
    Ref<DriverGripPoses> carGripPoses;
    float carMaxStretch = -1;
    Ref<Transform> steeringWheel;
    Quaternion wheelBaseLocalRotation;
    WheelShape shape;
    ShownWheel shown;
    Ref<FloatVariable> steerInput;

    Ref<DravikProxyControllerBase> gearSource;
    SeenGearbox gearbox;
    HandRig* shiftRig = nullptr;  // the arm nearer to the car's middle
    Ref<Transform> seatFrame, carFrame;
    std::optional<Pose> estimatedPose;
    ShiftTrip shift;
};
