#pragma once

#include "engine/events/event.h"
#include "engine/math/vector.h"

class PointerOverUIHelper {
public:
    static bool IsOverUI(Vector2 screenPosition);              // pixels
    static void IsOverUIWithCallback(Handler<bool> callback);  // any pointer, as it is at the end of the frame
};
