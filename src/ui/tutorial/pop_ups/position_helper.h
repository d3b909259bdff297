// Puts circles, arrows and messages by a control, and keeps them there while it moves.
#pragma once

#include "engine/ui/rect_transform.h"

enum class TutorialPopupInfoDirection;

class TutorialPositionUpdater : public Component {
public:
    std::function<void()> UpdateAction;

    void LateUpdate() {
        if (UpdateAction) UpdateAction();
    }
};

class TutorialPositionHelper {
public:
    struct Bounds {
        float minY, maxY, minX, maxX;
    };
    static Bounds GetBoundMinMaxValues(const std::array<Vector3, 4>& corners);
    // A point in the world: (0, 0) is the lower left corner of what the rectangle covers, (1, 1) the upper right one.
    static Vector3 GetFinalPos(const RectTransform& rect, float x, float y);

    // Each lasts as long as the pop-up.
    static void SetPositionInside(Ref<RectTransform> moved, SceneObject& popUp, Ref<RectTransform> target, float x, float y);
    // The arrow points at the target from outside, and the message hangs on the arrow's other end.
    static void SetPositionOutside(SceneObject& popUp, Ref<RectTransform> target, TutorialPopupInfoDirection direction,
                                   Ref<RectTransform> arrow, Ref<RectTransform> message, float arrowOffset,
                                   float directionVerticalOffset);
};
