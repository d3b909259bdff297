// Whether the cockpit has a rear-view mirror, and how fine it is.
#pragma once

#include "engine/events/event.h"
#include "foundation/graphics/watched_setting.h"

class Camera;

class CockpitMirrorSettings {
    static void Tell() { Changed(); }

public:
    [[clang::no_destroy]] static inline constinit Event<> Changed;

    static inline int Quality = 0;  // 0 to 2
    static inline constinit WatchedSetting<bool> LowMemoryOff{false, Tell};
    [[clang::no_destroy]] static inline Ref<Camera> ActiveCamera;  // while a mirror is drawn

    // Distant scenery, in m; 0: none.
    static inline float DetailDistance = 0;
    static inline std::array<float, 32> LayerCullDistances{};
    static inline int VistaVersion = 0;

    // For the benchmark; 0 leaves the mirror's own.
    static inline constinit WatchedSetting<bool> DebugForceOff{false, Tell};
    static inline constinit WatchedSetting<int> DebugFrameInterval{0, Tell};
    static inline constinit WatchedSetting<float> DebugResolutionScale{0, Tell};

    static bool Enabled() { return enabled && !DebugForceOff && !LowMemoryOff; }
    static void Set(bool on, int quality) {
        if (enabled == on && Quality == quality) return;
        enabled = on;
        Quality = quality;
        Changed();
    }
    static void SetVista(float detailDistance, const std::array<float, 32>& layerCullDistances) {
        DetailDistance = detailDistance;
        LayerCullDistances = layerCullDistances;
        ++VistaVersion;
    }

private:
    static inline bool enabled = false;
};
