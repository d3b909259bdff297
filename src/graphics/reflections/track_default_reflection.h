#pragma once

#include "engine/events/event.h"

// Whether a track has put a reflection of its own in place of the scene's.
class TrackDefaultReflection {
public:
    static bool Active() { return active; }
    [[clang::no_destroy]] static inline constinit Event<bool> ActiveChanged;

private:
    static inline bool active = false;
};
