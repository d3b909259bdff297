#pragma once

#include "engine/events/event.h"
#include "engine/objects/component.h"

class CubeTexture;
class Environment;

// While it is enabled, a track's cube is what everything mirrors that takes no probe; traffic then takes none.
class TrackDefaultReflection : public Component {
public:
    Ref<CubeTexture> cube;  // without one it does nothing
    float intensity = 1;    // 0 to 2

    static bool Active() { return active; }
    [[clang::no_destroy]] static inline constinit Event<bool> ActiveChanged;

    void OnEnable();
    void OnDisable();

private:
    static inline bool active = false;

    bool applied = false;
    Ref<Environment> environment;  // that it has changed
    Ref<CubeTexture> previousCube;
    float previousIntensity = 1;
};
