// How much motion blur there is. The graphics settings and the benchmark write here; the effect reads it in each frame.
#pragma once

#include "engine/standard.h"
#include "foundation/graphics/watched_setting.h"

class CameraMotionBlurRuntime {
    static void OnChanged();

public:
    enum class CostMode { Full, SetupOnly, MaskOnly };  // how much of its work is done
    static constexpr int LevelCount = 5;

    // Each change of these counts in StateVersion, and is logged.
    static inline constinit WatchedSetting<bool> Enabled{true, OnChanged};
    static inline constinit WatchedSetting<int> Level{3, OnChanged, [](int level) { return std::clamp(level, 1, LevelCount); }};
    // 1: full size, 2: half; 0: as the effect likes.
    static inline constinit WatchedSetting<int> TierBlurDownsample{0, OnChanged, [](int by) { return std::clamp(by, 0, 2); }};
    static inline constinit WatchedSetting<bool> VehicleMask{true, OnChanged};  // cars stay sharp
    static inline constinit WatchedSetting<CostMode> Mode{CostMode::Full, OnChanged};
    // Below 1: none.
    static inline constinit WatchedSetting<int> SamplesOverride{-1, OnChanged}, BlurDownsampleOverride{-1, OnChanged},
        MaskDownsampleOverride{-1, OnChanged};
    // Below 0: none.
    static inline constinit WatchedSetting<float> IntensityOverride{-1, OnChanged}, ExposureOverride{-1, OnChanged},
        MaxBlurOverride{-1, OnChanged};

    static inline int StateVersion = 0;
    static inline int LastBlurDownsample = 0;      // that the effect used
    static inline bool ProbeSuppressed = false;    // it is left out although it is enabled
    static inline bool BackbufferProbe = false;    // it is to tell whether the scene is drawn straight onto the screen:
    static inline int LastSceneOnBackbuffer = -1;  // 0 or 1; -1 before it has

    static int SamplesPerSide();                                // 2 to 6
    static int MaskDownsample();                                // 1, 2 or 4
    static int ResolveBlurDownsample(bool assetHalfResolution);  // 1 or 2

    static void ClearOverrides();  // but for intensity, exposure and most blur
    static std::string Describe();
    static void LogState();
};
