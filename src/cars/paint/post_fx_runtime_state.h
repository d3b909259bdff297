#pragma once

#include "engine/events/event.h"

// Whether the scene's post effects let bright things glow. Lamps look different where they do not.
class PostFXRuntimeState {
public:
    [[clang::no_destroy]] static inline constinit Event<> Changed;

    static bool HasValue() { return bloom.has_value(); }
    static bool BloomActive() { return bloom.value_or(false); }
    static void Publish(bool bloomActive) { Set(bloomActive); }
    static void Clear() { Set(std::nullopt); }
    static void ResetStatics();

private:
    static void Set(std::optional<bool> next);
    static inline std::optional<bool> bloom;
};
