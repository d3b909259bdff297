#pragma once

#include "engine/core/object.h"
#include "engine/events/event.h"
#include "engine/math/vector.h"

class RectTransform;
class Selectable;

// The control that keyboard and gamepad act on.
class Focus {
public:
    static Ref<Selectable> Current();      // a reference: it may end at any time
    static void Set(const Ref<Selectable>& next);
    // Whether it is marked on the screen: from the first use of keys or pad until a finger or the mouse is used again.
    static bool IsShown();

    // For sounds: keys or pad are about to press a control; they are pressing or moving this one at this moment.
    static Event<Selectable&> OnSubmit;
    static bool IsBeingWorked(const Selectable& control);

    // Something was shown or hidden: where keys or pad are in use, they begin anew when their control cannot be reached any more.
    static void Renew();

    // Whether it answers, and a pointer could touch it, were it over its middle. What a scroll view hides can be scrolled there.
    static bool IsUncovered(const Selectable& control);
    static Vector2 MiddleOf(const RectTransform& place);  // pixels

    static Selectable* Next(const Selectable& of, Vector2 direction);  // the one that it names for that direction, else its neighbour
    // The nearest control in that direction that can be reached: nothing lies over it.
    static Selectable* Neighbour(const Selectable& of, Vector2 direction);
    static Selectable* First();            // the reachable one that asks for it, is topmost, then leftmost
};
