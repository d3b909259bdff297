#pragma once

// The bones of a figure that move. The right arm's follow the left arm's in the same order, and each comes after its parent.
// clang-format off
enum class HumanBone {
    LeftShoulder, LeftUpperArm, LeftLowerArm, LeftHand,
    LeftThumbProximal, LeftThumbIntermediate, LeftIndexProximal, LeftIndexIntermediate, LeftMiddleProximal,
    LeftMiddleIntermediate, LeftRingProximal, LeftRingIntermediate, LeftLittleProximal, LeftLittleIntermediate,
    RightShoulder, RightUpperArm, RightLowerArm, RightHand,
    RightThumbProximal, RightThumbIntermediate, RightIndexProximal, RightIndexIntermediate, RightMiddleProximal,
    RightMiddleIntermediate, RightRingProximal, RightRingIntermediate, RightLittleProximal, RightLittleIntermediate,
};
// clang-format on

inline constexpr int kBonesOfAnArm = 14, kHumanBones = 2 * kBonesOfAnArm;

// A bone of the left arm, or its twin in the right one.
constexpr HumanBone OfArm(bool isLeft, HumanBone left) {
    return static_cast<HumanBone>(static_cast<int>(left) + (isLeft ? 0 : kBonesOfAnArm));
}
