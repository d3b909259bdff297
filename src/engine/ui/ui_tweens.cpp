#include "engine/ui/ui_tweens.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/picture.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text_field.h"

namespace {

template <class V, class T, class Get, class Set>
Ref<ValueTween<V>> TweenMember(const Ref<T>& target, Get get, Set set, V to, float seconds) {
    auto read = [=] { return std::invoke(get, *target); };
    auto write = [=](const V& value) {
        if (target) std::invoke(set, *target, value);
    };
    Ref<ValueTween<V>> tween = TweenTo<V>(read, write, to, seconds);
    tween->SetTarget(target);
    return tween;
}

Ref<ValueTween<float>> TweenAnchored(const Ref<RectTransform>& rect, Axis axis, float to, float seconds) {
    auto get = [axis](RectTransform& place) { return Along(place.AnchoredPosition(), axis); };
    auto set = [axis](RectTransform& place, float value) {
        Vector2 position = place.AnchoredPosition();
        SetAlong(position, axis, value);
        place.SetAnchoredPosition(position);
    };
    return TweenMember(rect, get, set, to, seconds);
}

}  // namespace

Ref<ValueTween<float>> TweenFade(const Ref<CanvasGroup>& group, float alpha, float seconds) {
    return TweenMember(group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, alpha, seconds);
}

Ref<ValueTween<float>> TweenFade(const Ref<Graphic>& graphic, float alpha, float seconds) {
    return TweenMember(graphic, [](Graphic& it) { return it.GetColor().a; }, &Graphic::SetAlpha, alpha, seconds);
}

Ref<ValueTween<Color>> TweenColor(const Ref<Graphic>& graphic, Color color, float seconds) {
    return TweenMember(graphic, &Graphic::GetColor, &Graphic::SetColor, color, seconds);
}

Ref<ValueTween<float>> TweenFill(const Ref<Picture>& picture, float amount, float seconds) {
    return TweenMember(picture, &Picture::FillAmount, &Picture::SetFillAmount, amount, seconds);
}

Ref<ValueTween<Vector2>> TweenAnchoredPosition(const Ref<RectTransform>& rect, Vector2 position, float seconds) {
    return TweenMember(rect, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, position, seconds);
}

Ref<ValueTween<float>> TweenAnchoredX(const Ref<RectTransform>& rect, float x, float seconds) {
    return TweenAnchored(rect, Axis::Horizontal, x, seconds);
}

Ref<ValueTween<float>> TweenAnchoredY(const Ref<RectTransform>& rect, float y, float seconds) {
    return TweenAnchored(rect, Axis::Vertical, y, seconds);
}
