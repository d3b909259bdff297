// Chooses tier and frame rate from the device, when the game is started for the first time.
#pragma once

#include "foundation/init/mono_init.h"

class AutoGraphicSettingsManager : public SubManager {
public:
    static inline bool DebugForceSecondaryCameraGuard = false;

    void InitAwake() override;
    static void SetQualityBasedOnAPILevel();

    static int DeviceFirstLaunchTier();
    static int DeviceFirstLaunchFps(int tier);
    static int PanelMaxRefreshHz();            // 0 without a screen
    static bool SecondaryCameraGuardActive();  // the device is too weak for the mirror and the car's reflections

    // Tiers by the graphics card's name.
    static int DesktopFirstLaunchTier(std::string_view gpuName, int systemMemoryMB);
    static int AndroidFirstLaunchTier(std::string_view gpuName, int sdkLevel, int systemMemoryMB);
    static int AndroidTierByGpu(std::string_view gpuName, int sdkLevel);
    static int IosFirstLaunchTier(std::string_view gpuName);
    static bool IsApple7OrOlderGpu(std::string_view gpuName);
};
