/*
 * Describes the two lane enums and the fields that set a lane's kind.
 */
#include "traffic/lanes/merged_lane_info.h"

DESCRIBE_ENUM(TrafficDirection, Forward, Reverse);
DESCRIBE_ENUM(TrafficLaneSlot, Left, Middle, Right, RightMost);

DESCRIBE(MergedLaneInfo) {
    FIELD(direction);
    FIELD(slot);
    FIELD(isReducedTrafficLane);
}
