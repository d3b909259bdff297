// How the scripted player works mouse, keys and pad.
#pragma once

#include "engine/math/vector.h"
#include "engine/routines/routine.h"

class Selectable;

class Hands {
public:
    enum class Way { Mouse, Keys, Pad };
    static inline Way way = Way::Mouse;  // in which controls are pressed

    static void Move(std::string_view control, Vector3 value);  // throws when no device has it
    static Routine Tap(std::string control, float seconds = 0);
    static Routine ClickAt(Vector2 pixels);

    // One move towards the control: a notch of the wheel, or a step of the focus; on it, the press. Sets `pressed` then.
    static Routine Approach(Ref<Selectable> control, bool& pressed);
};
