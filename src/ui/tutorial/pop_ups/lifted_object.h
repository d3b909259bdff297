#pragma once

#include "engine/ui/rect_transform.h"

class Raycaster;

// Stands on a control while it lies above the tutorial's shade, and knows what has to be undone. The next step's pop-up may lift
// it before the last one has put it back: so lifts are counted.
class OldObjectToFocusData : public Component {
public:
    static constexpr int kSortingOrder = 13;  // the tutorial's pop-ups lie below it, the screens below those

    static void Lift(RectTransform& target);
    static void PutBack(RectTransform& target);

private:
    int lifts = 0;
    Ref<Canvas> newCanvas;  // what was added; empty where the control had its own
    Ref<Raycaster> newGraphicRaycaster;
    bool oldCanvas_overrideSorting = false;
    int oldCanvas_sortingOrder = 0;
};
