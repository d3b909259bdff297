// How a race's technical report learns of the device's state without knowing the graphics settings.
#pragma once

#include "engine/standard.h"

class AnalyticsDeviceSignals {
public:
    static void Install(std::function<int()> graphicsTier, std::function<int()> thermalLevel, std::function<int()> thermalSignal,
                        std::function<bool()> memoryBrakeEngaged);

    // Each throws std::logic_error before Install.
    static int GraphicsTier();
    static int ThermalLevel();
    static int ThermalSignal();
    static bool MemoryBrakeEngaged();
};
