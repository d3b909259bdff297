#pragma once

#include "engine/animation/pose.h"
#include "engine/objects/transform.h"
#include "presentation/driver/hands/grip_poses.h"
#include "presentation/driver/hands/steering_hand.h"

// One arm of a driver.
struct HandRig {
    bool IsLeft = false;
    SteeringHand Hand;

    Ref<Transform> Clavicle, UpperArm, LowerArm, Bone;  // the last is the hand's
    Vector3 LowerArmRestLocal, BoneRestLocal;           // their positions, unstretched

    // Its home on the wheel, in the wheel's space
    Pose Grip;  // of the wrist
    Vector3 HomeDir, HomeTube, HomeTangent;

    // What the calibration has measured
    Quaternion GoalFromBone;                       // from the rotation that the hand shall have to the goal that gives it
    float UpperLength = 0, ForeLength = 0;         // m
    Vector3 ForearmInHand, MeasuredForearmInHand;  // in the hand's space: the way from the modelled elbow, and from the bone's
    Quaternion RestWrist;                          // the hand within the forearm

    // Of this frame
    Pose Target;                                    // in the figure's space
    std::optional<DriverGripPoses::Bracket> Keyed;  // the grip poses in force
    float ElbowCross = 0;                           // m that the elbow lifts while the arms cross
    Vector3 PathOffset;                             // by which the hand gives way to the other, in the wheel's space

    float Side() const { return IsLeft ? -1.f : 1.f; }
    bool IsWhole() const { return UpperArm && LowerArm && Bone; }
};
