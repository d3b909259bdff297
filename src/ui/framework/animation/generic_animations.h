// Ways to come in that fit any part of a screen. Each ends where the content has put the part.
#pragma once

#include "engine/tween/ease.h"
#include "ui/framework/animation/tween_animation_base.h"

class CanvasGroup;
class RectTransform;
class Sequence;

class AGenericAlphaAnimation : public TweenAnimationBase {
public:
    Ref<RectTransform> rectTransform;
    Ref<CanvasGroup> canvasGroup;  // empty: that of its own object
    float speed = 0.5f;            // s
    float fromAlpha = 0, toAlpha = 1;
    Ease ease = Ease::OutBounce;

    void CreateTween(Sequence& sequence) override;
};

class AGenericMoveAnimation : public TweenAnimationBase {
public:
    Ref<RectTransform> rectTransform;  // empty: its own
    Vector2 direction{0, 1};           // in which its start lies
    float speed = 0.5f;                // s
    float fromOffset = 0;              // units
    Ease ease = Ease::OutCubic;

    void CreateTween(Sequence& sequence) override;
};

class AGenericScaleAnimation : public TweenAnimationBase {
public:
    Ref<RectTransform> rectTransform;  // empty: its own
    float speed = 0.5f;                // s
    float fromScale = 0, toScale = 1;
    Ease ease = Ease::OutBounce;

    void CreateTween(Sequence& sequence) override;
};

// Turns without end, also while the game stands still.
class SimpleRotateAnimation : public Component {
public:
    float time = 1;  // s a turn
    bool clockwise = true;

    void Start();
};
