// Lifts a part of a screen above all other canvases, for as long as its own canvas is seen.
#pragma once

#include "engine/ui/rect_transform.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Canvas;
class CanvasGroup;

class SetTopMostWhenCanvasEnabled : public ScreenComponent, public RectListener {
public:
    Ref<CanvasGroup> parentCanvasGroup;  // the child goes on fading with it
    Ref<Canvas> parentCanvas;
    Ref<Transform> child;

    void OnCanvasChanged() override;
    void OnCanvasGroupChanged() override;

private:
    bool beforeState = false;
    Ref<CanvasGroup> canvasGroup;  // on the child, while it is away
};

// On the topmost layer: takes in what is lifted.
class SetTopMostListener : public ElementBase {
public:
    Ref<Transform> parentViewManager;  // in whose space the places are told

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnSetTopMostTransform(Ref<Transform> lifted, Vector3 position);

    Subscriptions subscriptions{this};
};
