#pragma once

#include "engine/text/date_time.h"

// When the player joined a segment, and in which session.
struct SegmentJoinInfo {
    ::DateTime DateTime;
    int Session = 0;
};
