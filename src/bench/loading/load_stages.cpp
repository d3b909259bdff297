#include "bench/loading/load_stages.h"

using enum LoadTimeline::Stage;

std::span<const LoadTimeline::Stage> LoadStages::ExpectedOf(std::string_view kind) {
    static constexpr LoadTimeline::Stage kBoot[] = {
        Engine,       Splash,    FirstLoaded, Singletons, Prefabs,    Init,        FirstActive, Begin, Shown,         Unloaded,
        UnloadUnused, LoadStart, SceneLoaded, Activated,  CloseStart, CloseUnused, PreReady,    Ready, ReadyCallbacks};
    static constexpr LoadTimeline::Stage kRace[] = {Begin,     Shown,    Unloaded, UnloadUnused,  LoadStart,   SceneLoaded,
                                                    Activated, Additive, Cars,     CloseStart,    CloseUnused, Warmup,
                                                    DrawWarm,  PreReady, Ready,    ReadyCallbacks};
    static constexpr LoadTimeline::Stage kMenu[] = {Begin,     Shown,      Unloaded,    UnloadUnused, LoadStart, SceneLoaded,
                                                    Activated, CloseStart, CloseUnused, PreReady,     Ready,     ReadyCallbacks};
    if (kind == "boot") return kBoot;
    if (kind == "race") return kRace;
    if (kind == "menu") return kMenu;
    return {};
}
