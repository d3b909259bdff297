// Tweens of what is on the screen. Each ends with its target, and KillTweens finds it by that.
#pragma once

#include "engine/tween/value_tween.h"

class CanvasGroup;
class Graphic;
class Picture;
class RectTransform;

Ref<ValueTween<float>> TweenFade(const Ref<CanvasGroup>& group, float alpha, float seconds);
Ref<ValueTween<float>> TweenFade(const Ref<Graphic>& graphic, float alpha, float seconds);
Ref<ValueTween<Color>> TweenColor(const Ref<Graphic>& graphic, Color color, float seconds);
Ref<ValueTween<float>> TweenFill(const Ref<Picture>& picture, float amount, float seconds);
Ref<ValueTween<Vector2>> TweenAnchoredPosition(const Ref<RectTransform>& rect, Vector2 position, float seconds);
Ref<ValueTween<float>> TweenAnchoredX(const Ref<RectTransform>& rect, float x, float seconds);
Ref<ValueTween<float>> TweenAnchoredY(const Ref<RectTransform>& rect, float y, float seconds);
