#include "engine/ui/slider.h"

DESCRIBE(Slider) {
    Property("least", &Slider::Least, [](Slider& slider, float least) { slider.SetRange(least, slider.Most()); });
    Property("most", &Slider::Most, [](Slider& slider, float most) { slider.SetRange(slider.Least(), most); });
    Property("wholeNumbers", &Slider::WholeNumbers, &Slider::SetWholeNumbers);
    Property("value", &Slider::Value, [](Slider& slider, float value) { slider.Set(value, false); });
    FIELD(axis);
    FIELD(reversed);
    FIELD(fill).MayBeEmpty();
    FIELD(handle).MayBeEmpty();
    Field("onChanged", &Slider::OnChanged);
}

namespace {
constexpr float kKeyStep = 0.05f;  // of the whole way, for each press of a key
}

float Slider::Part() const { return most == least ? 0 : Clamp01((value - least) / (most - least)); }

void Slider::Set(float next, bool tell) {
    next = Clamp(next, std::min(least, most), std::max(least, most));
    if (wholeNumbers) next = std::nearbyint(next);
    if (std::exchange(value, next) == next) return;
    ShowValue();
    if (tell) OnChanged(value);
}

void Slider::SetRange(float nextLeast, float nextMost) {
    least = nextLeast, most = nextMost;
    Set(value, false);
    ShowValue();
}
void Slider::SetWholeNumbers(bool on) {
    wholeNumbers = on;
    Set(value, false);
}

void Slider::OnEnable() {
    Selectable::OnEnable();
    ShowValue();
}

void Slider::ShowValue() {
    const float part = reversed ? 1 - Part() : Part();
    auto anchor = [&](RectTransform& rect, float from, float to) {
        Vector2 min = rect.AnchorMin(), max = rect.AnchorMax();
        SetAlong(min, axis, from);
        SetAlong(max, axis, to);
        rect.SetAnchors(min, max);
    };
    if (fill) anchor(*fill, reversed ? part : 0, reversed ? 1 : part);
    if (handle) anchor(*handle, part, part);
}

// The handle's parent is the way that it takes; without a handle it is the slider itself.
void Slider::Follow(const PointerEvent& event) {
    const RectTransform* way = handle && handle->ParentRect() ? handle->ParentRect() : &Place();
    const Rect rect = way->GetRect();
    const Vector2 point = way->FromScreen(event.position);
    const float part = axis == Axis::Horizontal ? (point.x - rect.x) / std::max(rect.width, 1.f)
                                                : (point.y - rect.y) / std::max(rect.height, 1.f);
    SetPart(Clamp01(reversed ? 1 - part : part));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (IsInteractable()) Follow(event);
}
void Slider::OnDrag(PointerEvent& event) {
    if (IsInteractable()) Follow(event);
}

bool Slider::OnMove(Vector2 direction) {
    const float along = Along(direction, axis);
    if (along == 0) return false;
    const float step = wholeNumbers ? 1 : (most - least) * kKeyStep;
    Set(value + (reversed ? -along : along) * step);
    return true;
}
