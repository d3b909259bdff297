// How finely the player's car mirrors what is around it.
#pragma once

#include "engine/events/event.h"
#include "foundation/graphics/watched_setting.h"

class CarRealtimeReflection;
struct ReflectionLevelSettings;

class CarRealtimeReflectionSettings {
    static void Tell() { Changed(); }

public:
    enum class DebugViewMode { Normal, RealtimeOnly, CoverageMask, StaticOnly };
    static constexpr int LevelCount = 6;

    [[clang::no_destroy]] static inline constinit Event<> Changed;

    static inline int Level = 0;  // 0: off; else a row of the profile
    static inline constinit WatchedSetting<bool> LowMemoryOff{false, Tell};
    [[clang::no_destroy]] static inline Ref<CarRealtimeReflection> Active;  // that became so last

    // Of the graphics tier; each above 0 stands in place of the row's.
    static inline int tierFacesPerFrame = 0, tierFramesPerFace = 0, tierResolution = 0;
    static inline float tierFarClip = 0;

    static bool Enabled() { return Level >= 1 && !DebugForceOff && !LowMemoryOff; }
    static void Set(int level) {
        requestedLevel = level;
        Apply();
    }
    static void Apply() {
        const int effective = std::clamp(DebugLevelOverride >= 0 ? DebugLevelOverride.Value() : requestedLevel, 0, LevelCount - 1);
        if (std::exchange(Level, effective) != effective) Changed();
    }
    static void SetTierOverrides(int facesPerFrame, int framesPerFace, int resolution, float farClip) {
        const std::tuple next(facesPerFrame, framesPerFace, resolution, farClip);
        auto stored = std::tie(tierFacesPerFrame, tierFramesPerFace, tierResolution, tierFarClip);
        if (stored == next) return;
        stored = next;
        Changed();
    }

    static void NotifyChanged() { Changed(); }
    static ReflectionLevelSettings WithOverrides(ReflectionLevelSettings row);  // a knob wins over the tier
    static ReflectionLevelSettings ForBonnet(ReflectionLevelSettings row, int scale, int maxResolution);

    // For the benchmark. As they begin, they change nothing.
    static inline constinit WatchedSetting<int> DebugLevelOverride{-1, Apply};
    static inline constinit WatchedSetting<DebugViewMode> DebugView{DebugViewMode::Normal, Tell};
    static inline constinit WatchedSetting<bool> DebugForceOff{false, Tell}, DebugCaptureOff{false, Tell},
        DebugGlassOff{false, Tell}, DebugBonnetOff{false, Tell};
    static inline constinit WatchedSetting<int> DebugTrafficOverride{-1, Tell}, DebugPropsOverride{-1, Tell},
        DebugVehiclesOverride{-1, Tell};  // 0: not mirrored, 1: mirrored
    static inline constinit WatchedSetting<int> DebugFacesPerFrame{0, Tell}, DebugFramesPerFace{0, Tell}, DebugResolution{0, Tell};
    static inline constinit WatchedSetting<int> DebugSkipFaces{0, Tell};                            // a bit for each
    static inline constinit WatchedSetting<float> DebugFarClip{0, Tell}, DebugShareRadius{0, Tell};  // m
    static inline constinit WatchedSetting<float> DebugBonnetSky{0, Tell};  // of the sky's exposure

private:
    static inline int requestedLevel = 0;
};
