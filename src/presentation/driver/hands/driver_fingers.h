#pragma once

#include "engine/animation/human_bone.h"
#include "engine/core/list.h"
#include "engine/math/vector.h"

// The finger bones that a driver's rig moves: of each finger from the thumb on the first two, the left hand before the right.
class DriverFingers {
public:
    static constexpr int PerHand = 10, Count = 2 * PerHand;
    static constexpr Quaternion Unset{0, 0, 0, 0};  // in a list of rotations: this bone has none
    static constexpr std::array<HumanBone, Count> Bones = [] {
        std::array<HumanBone, Count> bones{};
        for (int i = 0; i < Count; ++i)
            bones[i] = OfArm(i < PerHand, static_cast<HumanBone>(static_cast<int>(HumanBone::LeftThumbProximal) + i % PerHand));
        return bones;
    }();

    static constexpr int Slot(bool isLeft, int indexInHand) { return indexInHand + (isLeft ? 0 : PerHand); }
    static constexpr bool IsSet(Quaternion rotation) { return rotation != Unset; }
    static bool IsHandArray(const List<Quaternion>& fingers) { return fingers.Count() == PerHand; }
    static constexpr int ParentInHand(int index) { return index % 2 == 1 ? index - 1 : -1; }
    static constexpr bool IsRingOrLittle(int index) { return index > 5; }
};
