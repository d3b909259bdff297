// While a race runs and memory is short, settings that need more of it wait for the next scene.
#pragma once

#include "engine/services/device.h"
#include "foundation/graphics/graphics_log.h"

struct ResolvedGraphicsSettings;

class InRaceUpgradeGuard {
public:
    static constexpr int MinAvailableMB = 450;

    static inline bool Pending = false;    // an application waits
    static inline bool Suspended = false;  // nothing is made to wait
    static inline std::function<int()> AvailableMB = DeviceMemory::AvailableMB;
    static inline GraphicsLogSink Log = WriteGraphicsLog;

    struct Suspension {
        Suspension() { Suspended = true; }
        ~Suspension() { Suspended = false; }
    };

    static bool ShouldDefer(const ResolvedGraphicsSettings& next, std::string_view source);
    static bool TakePending();
    static bool AddsMemory(const ResolvedGraphicsSettings& current, const ResolvedGraphicsSettings& next);
    static bool IsRaceRunning();
    static void ResetStatics();
};
