// What the interface hears from the devices. The engine's input fills it each frame in Phase::Input (order 0);
// the interface reads it at the end of that phase (order 100). Tests fill it by hand.
#pragma once

#include "engine/core/list.h"
#include "engine/math/vector.h"

struct UiPointer {
    static constexpr int kMouse = -1;

    int id = kMouse;          // the mouse, or a finger: 0 and up, the same from its touch to its lifting
    Vector2 position;         // pixels of the picture, from its lower left corner
    bool pressed = false;     // a finger stays in the list, not pressed, for the frame in which it is lifted
    bool cancelled = false;   // lifted by the system, so it clicks nothing
    Vector2 scroll;           // notches of the wheel in this frame; y > 0: away from the hand
};

// Editing of texts. A key that is held repeats.
enum class UiKey { Left, Right, Home, End, Backspace, Delete, Enter, SelectAll };

struct UiInput {
    // In this frame.
    List<UiPointer> pointers;
    Vector2 navigate;         // held direction of keys, pad or stick, -1 to 1 each; y > 0: up
    bool submit = false;      // went down in this frame
    bool cancel = false;
    std::string typed;        // characters in UTF-8; what was pasted too
    List<UiKey> keys;

    // For the devices: a text field is being edited. Keys then write, and navigate and submit come from pads alone.
    bool wantsText = false;

    static UiInput& Now();
};
