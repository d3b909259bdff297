// Where a lane lies on its road. The numbers stand in content and in recordings.
#pragma once

enum class TrafficDirection { Forward, Reverse };
enum class TrafficLaneSlot { Left, Middle, Right, RightMost };  // from the middle of the road outwards

inline constexpr int kLaneSlotCount = 4;

// The place of a slot in a table. Whatever is no slot counts as the outermost one.
constexpr int SlotIndex(TrafficLaneSlot slot) {
    const int index = static_cast<int>(slot);
    return index >= 0 && index < kLaneSlotCount ? index : kLaneSlotCount - 1;
}
