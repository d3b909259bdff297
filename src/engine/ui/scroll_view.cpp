#include "engine/ui/scroll_view.h"

#include "engine/time/clock.h"
#include "engine/ui/layout.h"

DESCRIBE_ENUM(ScrollView::Ends, Open, Elastic, Closed);
DESCRIBE(ScrollView) {
    FIELD(content);
    FIELD(viewport).MayBeEmpty();
    FIELD(horizontal);
    FIELD(vertical);
    FIELD(ends);
    FIELD(inertia);
    FIELD(deceleration);
    FIELD(elasticity);
    FIELD(wheelStep);
    FIELD(bar).MayBeEmpty();
    Field("onMoved", &ScrollView::OnMoved);
}

namespace {

constexpr float kStill = 1;         // units a second, below which a glide ends
constexpr Axis kAxes[] = {Axis::Horizontal, Axis::Vertical};

// What is left of a pull beyond the end: less and less, never more than the view is long.
float RubberBand(float beyond, float length) {
    return (1 - 1 / (std::abs(beyond) * 0.55f / std::max(length, 1.f) + 1)) * length * (beyond < 0 ? -1.f : 1.f);
}
float StartOf(const Rect& rect, Axis axis) { return axis == Axis::Horizontal ? rect.x : rect.y; }
float LengthOf(const Rect& rect, Axis axis) { return axis == Axis::Horizontal ? rect.width : rect.height; }

}  // namespace

// --- where it is ---

Rect ScrollView::ContentRect() const {
    const Vector3 scale = content->LocalScale();
    const Rect rect = content->GetRect();
    const Matrix place = Viewport().World().Inverse() * content->ParentRect()->World();
    const Vector3 pivot = place.Point(content->LocalPosition());
    return {pivot.x + rect.x * scale.x, pivot.y + rect.y * scale.y, rect.width * scale.x, rect.height * scale.y};
}

Vector2 ScrollView::Beyond(Vector2 moved) const {
    const Rect view = Viewport().GetRect(), inner = ContentRect();
    Vector2 beyond;
    for (Axis axis : kAxes) {
        if (!Scrolls(axis)) continue;
        const float start = StartOf(inner, axis) + Along(moved, axis) - StartOf(view, axis);
        const float room = LengthOf(inner, axis) - LengthOf(view, axis);
        // Content that is shorter than the view stays at its left, or at its top.
        const float least = room > 0 ? -room : axis == Axis::Horizontal ? 0 : -room, most = room > 0 ? 0 : least;
        SetAlong(beyond, axis, start > most ? start - most : start < least ? start - least : 0);
    }
    return beyond;
}

float ScrollView::Position(Axis axis) const {
    const Rect view = Viewport().GetRect(), inner = ContentRect();
    const float room = LengthOf(inner, axis) - LengthOf(view, axis);
    if (room <= 0.01f) return axis == Axis::Horizontal ? 0.f : 1.f;
    return (StartOf(view, axis) - StartOf(inner, axis)) / room;
}

void ScrollView::SetPosition(Axis axis, float position) {
    Layout::RebuildNow(*content);  // it may have been filled in this frame
    const Rect view = Viewport().GetRect(), inner = ContentRect();
    const float room = LengthOf(inner, axis) - LengthOf(view, axis);
    if (room <= 0) return MoveContent(-Beyond({}));
    Vector2 by;
    SetAlong(by, axis, StartOf(view, axis) - position * room - StartOf(inner, axis));
    MoveContent(by);
    SetAlong(velocity, axis, 0);
}

void ScrollView::MoveContent(Vector2 by) {
    if (!horizontal) by.x = 0;
    if (!vertical) by.y = 0;
    if (by != Vector2{}) content->SetAnchoredPosition(content->AnchoredPosition() + by);
}

void ScrollView::Reveal(const RectTransform& thing) {
    const Rect view = Viewport().GetRect(), rect = thing.GetRect();
    const Matrix place = Viewport().World().Inverse() * thing.World();
    const Vector3 low = place.Point({rect.x, rect.y, 0}), high = place.Point({rect.Right(), rect.Top(), 0});
    auto by = [](float from, float to, float low, float high) {
        return low < from ? from - low : high > to ? std::max(to - high, from - low) : 0;
    };
    MoveContent({by(view.x, view.Right(), low.x, high.x), by(view.y, view.Top(), low.y, high.y)});
    velocity = {};
}

// --- what moves it ---

void ScrollView::OnDisable() { dragged = false, velocity = {}; }

void ScrollView::OnPotentialDrag(PointerEvent&) { velocity = {}; }

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (!IsActiveAndEnabled() || !content || dragged) return;
    dragged = true;
    dragger = event.pointer;
    dragStart = Viewport().FromScreen(event.position);
    contentStart = content->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!dragged || event.pointer != dragger || !content) return;
    const Vector2 wanted = contentStart + Viewport().FromScreen(event.position) - dragStart;
    Vector2 by = wanted - content->AnchoredPosition();
    if (ends != Ends::Open) {
        const Vector2 beyond = Beyond(by);
        by -= beyond;
        if (ends == Ends::Elastic) by += {RubberBand(beyond.x, Viewport().Size().x), RubberBand(beyond.y, Viewport().Size().y)};
    }
    MoveContent(by);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (event.pointer == dragger) dragged = false;
}

void ScrollView::OnScroll(PointerEvent& event) {
    if (!content) return;
    Vector2 by = event.scroll * -wheelStep;
    if (!vertical && by.x == 0) by.x = -by.y;  // a wheel turns whatever can be turned
    if (!horizontal) by.x = 0;
    by -= Beyond(by);
    MoveContent(by);
    velocity = {};
}

// Runs at any time scale: menus move while the game stands still.
void ScrollView::LateUpdate() {
    if (!content) return;
    const float seconds = Time::UnscaledDelta();
    if (seconds > 0) {
        if (!dragged) Glide(seconds);
        else if (inertia) velocity = Lerp(velocity, (content->AnchoredPosition() - before) / seconds, Clamp01(seconds * 10));
    }
    before = content->AnchoredPosition();
    const Vector2 position = Position(), sizes{content->Size().Length(), Viewport().Size().Length()};
    const bool moved = std::exchange(toldPosition, position) != position;
    if (std::exchange(barSizes, sizes) != sizes || moved) ShowBar();
    if (moved) OnMoved(position);
}

void ScrollView::Glide(float seconds) {
    const Vector2 beyond = ends == Ends::Open ? Vector2{} : Beyond({});
    if (velocity == Vector2{} && beyond == Vector2{}) return;
    Vector2 by;
    for (Axis axis : kAxes) {
        float speed = Along(velocity, axis);
        const float back = Along(beyond, axis);
        if (back != 0 && ends == Ends::Elastic) {
            SetAlong(by, axis, std::abs(back) < 0.1f ? -back : -back * (1 - std::exp(-seconds / std::max(elasticity, 0.01f))));
            speed = 0;
        } else {
            speed = inertia ? speed * std::pow(deceleration, seconds) : 0;
            if (std::abs(speed) < kStill) speed = 0;
            SetAlong(by, axis, speed * seconds);
        }
        SetAlong(velocity, axis, speed);
    }
    if (ends == Ends::Closed) by -= Beyond(by);
    MoveContent(by);
}

void ScrollView::ShowBar() {
    if (!bar) return;
    const Axis axis = vertical ? Axis::Vertical : Axis::Horizontal;
    const float all = LengthOf(ContentRect(), axis), seen = LengthOf(Viewport().GetRect(), axis);
    bar->Parent()->object->SetActive(all > seen + 0.5f);
    const float share = Clamp01(seen / std::max(all, 1.f)), from = Clamp01(Position(axis)) * (1 - share);
    Vector2 min = bar->AnchorMin(), max = bar->AnchorMax();
    SetAlong(min, axis, from);
    SetAlong(max, axis, from + share);
    bar->SetAnchors(min, max);
}
