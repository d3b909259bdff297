#pragma once

#include "engine/standard.h"

// The sounds that views, pop-ups and buttons name: "Open Popup".
class InterfaceSounds {
public:
    // Is asked first, with the list in which the name stands; true when it has dealt with the sound.
    using Interceptor = bool (*)(std::string_view list, std::string_view name);
    static inline Interceptor intercept = nullptr;

    static void Play(const std::string& name);  // nobody intercepts it: the clip of that name, if there is one
};
