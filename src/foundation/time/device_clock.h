#pragma once

#include "engine/text/date_time.h"

// The device's time in UTC. It goes on with real time, also while the device sleeps, and does not follow whoever sets the
// device's date meanwhile, not even while the game is closed.
class DeviceClock {
public:
    static DateTime Now();
};
