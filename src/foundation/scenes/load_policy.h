// How scenes are loaded. Set once; what measures loading may change them before a load.
#pragma once

#include "foundation/scenes/additive_scene_loader_controller.h"

class LoadPolicy {
public:
    static inline int BootFrameRate = 60;  // 0: as it is
    static inline int LoadUploadSliceMs = 8, LoadUploadBufferMB = 32;
    static inline bool SkipCloseUnused = true;      // unused assets stay when a race was loaded ...
    static inline bool SkipMenuCloseUnused = true;  // ... and when one was left
    static inline bool FirstRaceDrawWarmup = true;
    static inline bool FirstRaceWarmPerProcess = false;
    static inline int TrafficPoolFirst = 2;      // made at once; the others over the next frames
    static inline float TrafficPoolSliceMs = 2;  // a frame
    static inline int LoadShowFadeMs = 250;      // the loading screen comes, the music goes
    static inline bool CollectBeforeUnload = false;
    static inline bool BootTimeWaitJoinsFetch = true;
    static inline bool LatePolicePrewarm = true;  // police for the emergency lane are made behind the loading screen

    // The benchmark sets and tells them, and nothing follows: a loading screen closes once, and nothing waits for the other two.
    static inline bool SingleClose = true, AssetSystemInitAtBoot = true, SkipRemoteConfigWaitWithoutFetch = true;

    // Switches of others, so that all of them are found here.
    static constexpr auto& PrefabSceneSpawn = AdditiveSceneLoaderController::PrefabSceneSpawn;
    static constexpr auto& PrefabSceneSliceMs = AdditiveSceneLoaderController::PrefabSceneSliceMs;
    static constexpr auto& RuntimeTrackPrefab = AdditiveSceneLoaderController::UseRuntimePrefabScenes;
};
