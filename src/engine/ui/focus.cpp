#include "engine/ui/focus.h"

#include "engine/app/loop.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"

namespace {

constexpr float kRepeatAfter = 0.4f, kRepeatEach = 0.12f;  // seconds that a direction is held
constexpr float kLeastPush = 0.5f;                         // of a stick

Ref<Selectable>& Held() {
    static auto& held = *new Ref<Selectable>;
    return held;
}
// Had the focus for want of anything else, as the way back while the next screen comes. It gives way to what comes.
Ref<Selectable>& StandIn() {
    static auto& standIn = *new Ref<Selectable>;
    return standIn;
}
bool shown = false;

// While keys or pad act on a control.
struct Working {
    static inline const Selectable* on = nullptr;
    explicit Working(const Selectable& control) { on = &control; }
    ~Working() { on = nullptr; }
};

Vector2 HalfSizeOf(const RectTransform& place) {
    const Rect rect = place.GetRect();
    const Vector3 corner = place.World().Point({rect.Right(), rect.Top(), 0});
    const Vector2 middle = Focus::MiddleOf(place);
    return {std::abs(corner.x - middle.x), std::abs(corner.y - middle.y)};
}

bool LiesOnTop(const Selectable& control) {
    if (!control.IsActiveAndEnabled()) return false;
    Vector2 middle = Focus::MiddleOf(control.Place());
    Ref<ScrollView> view = control.GetInParents<ScrollView>();
    const bool hidden = view && !view->Viewport().ContainsScreen(middle);
    if (hidden) middle = Focus::MiddleOf(view->Viewport());
    const std::vector<Canvas::Hit> hits = Canvas::HitsAt(middle);
    if (hits.empty()) return false;
    if (hidden) return hits[0].object->GetInParents<ScrollView>() == view;
    return Pointers::HandlerAbove<Selectable>(hits[0].object.Get()) == control.object;
}

// Seen from another list, or from none. Within its own it is the next one, and comes into view.
bool IsScrolledAway(const Selectable& control, const Selectable& from) {
    const Ref<ScrollView> view = control.GetInParents<ScrollView>();
    return view && view != from.GetInParents<ScrollView>() && !view->Viewport().ContainsScreen(Focus::MiddleOf(control.Place()));
}

bool IsReachable(const Selectable& control) { return control.takesFocus && Focus::IsUncovered(control); }
bool CanKeepFocus(const Selectable& control) { return control.keepsFocusWhenDead ? LiesOnTop(control) : IsReachable(control); }

void ShowInView(const Selectable& control) {
    for (Ref<ScrollView> view = control.GetInParents<ScrollView>(); view;
         view = view->transform->Parent() ? view->transform->Parent()->object->GetInParents<ScrollView>() : nullptr)
        view->Reveal(control.Place());
}

template <class Rate>
Selectable* Best(Rate rate, bool (*fits)(const Selectable&) = IsReachable) {
    // In a race the keys drive, and nothing is worth the search.
    auto canTakeFocus = [](const Selectable* control) {
        const Canvas* canvas = control->Place().NearestCanvas();
        return control->takesFocus && control->IsInteractable() && canvas && canvas->IsEnabled();
    };
    if (std::ranges::none_of(Selectable::Enabled(), canTakeFocus)) return nullptr;
    std::vector<std::pair<float, Selectable*>> rated;
    for (const Ref<Selectable>& control : Scenes::FindAll<Selectable>()) {
        const float value = rate(*control);
        if (value > 0) rated.emplace_back(value, control.Get());
    }
    std::stable_sort(rated.begin(), rated.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    for (const auto& [value, control] : rated)
        if (fits(*control)) return control;
    return nullptr;
}

// The mark goes from the pointer to the focus, or back.
void SetShown(bool on) {
    if (std::exchange(shown, on) == on) return;
    for (const Ref<Selectable>& control : Scenes::FindAll<Selectable>()) control->ShowState();
}

void Move(Vector2 direction) {
    SetShown(true);
    Selectable* now = Held().Get();
    if (!now || !CanKeepFocus(*now)) return Focus::Set(Focus::First());
    now->ShowState();
    if (const Working working(*now); now->OnMove(direction)) return;
    Selectable* next = Focus::Next(*now, direction);
    if (!next) return;
    Focus::Set(next);
    ShowInView(*next);
}

void Navigate() {
    static Vector2 held, mouse;
    static double nextRepeat = 0;
    const UiInput input = UiInput::Now();
    for (const UiPointer& pointer : input.pointers) {
        constexpr float kMoved = 3;  // pixels: less is a table that shakes
        const bool moves =
            pointer.id == UiPointer::kMouse && Distance(std::exchange(mouse, pointer.position), pointer.position) > kMoved;
        if (pointer.pressed || moves) SetShown(false);
    }

    Vector2 direction;
    if (std::abs(input.navigate.x) >= std::max(std::abs(input.navigate.y), kLeastPush))
        direction.x = input.navigate.x > 0 ? 1.f : -1.f;
    else if (std::abs(input.navigate.y) >= kLeastPush) direction.y = input.navigate.y > 0 ? 1.f : -1.f;
    const bool isNew = std::exchange(held, direction) != direction;
    if (direction != Vector2{} && (isNew || Time::UnscaledNow() >= nextRepeat)) {
        Move(direction);
        // What was pressed with nothing to focus, as the gas in a race, does not run through the screen that comes next.
        const bool repeats = Held() && CanKeepFocus(*Held());
        nextRepeat = repeats ? Time::UnscaledNow() + (isNew ? kRepeatAfter : kRepeatEach) : INFINITY;
    }
    if (input.submit) {
        SetShown(true);
        // Without a focus, as after the mouse, it begins where the arrows would; only a screen's main control is pressed at once.
        const Ref<Selectable> marked = Held() && IsReachable(*Held()) ? Held() : nullptr;
        if (!marked || marked == StandIn()) Focus::Renew();
        if (Held() && IsReachable(*Held()) && (marked ? Held() == marked : Held()->focusFirst)) {
            const Working working(*Held());
            Focus::OnSubmit(*Held());
            Held()->OnSubmit();
        }
    }
    if (input.cancel && Held() && Held()->OnCancel()) UiInput::Now().cancel = false;
}
const Loop::Part part(Phase::Input, Navigate, 101);

}  // namespace

Event<Selectable&> Focus::OnSubmit;

bool Focus::IsBeingWorked(const Selectable& control) { return Working::on == &control; }
Ref<Selectable> Focus::Current() { return Held(); }
bool Focus::IsShown() { return shown; }

void Focus::Set(const Ref<Selectable>& next) {
    StandIn() = nullptr;  // it is meant
    if (Held() == next) return;
    const Ref<Selectable> before = std::exchange(Held(), next);
    if (before) before->OnBlur(), before->ShowState();
    if (next && Held() == next) next->OnFocus(), next->ShowState();
}

void Focus::Renew() {
    if (!shown) return;
    Layout::Update();  // on slow frames there has been none yet, and new controls still lie on one another
    if (Held() && Held() != StandIn() && CanKeepFocus(*Held())) return;
    Set(First());
    StandIn() = Held() && Held()->focusLast ? Held() : nullptr;
}

Vector2 Focus::MiddleOf(const RectTransform& place) {
    const Vector2 middle = place.GetRect().Center();
    const Vector3 at = place.World().Point({middle.x, middle.y, 0});
    return {at.x, at.y};
}

bool Focus::IsUncovered(const Selectable& control) { return control.IsInteractable() && LiesOnTop(control); }

Selectable* Focus::Next(const Selectable& of, Vector2 direction) {
    const Ref<Selectable>& set = direction.x > 0 ? of.right : direction.x < 0 ? of.left : direction.y > 0 ? of.above : of.below;
    return set && set->IsActiveAndEnabled() ? set.Get() : Neighbour(of, direction);
}

// From edge to edge, so that a wide control is as near as it looks. What stands aside counts as farther away, and what has scrolled
// away only when there is nothing else.
Selectable* Focus::Neighbour(const Selectable& of, Vector2 direction) {
    const Vector2 across{std::abs(direction.y), std::abs(direction.x)}, ahead{across.y, across.x};
    const Vector2 from = MiddleOf(of.Place()), half = HalfSizeOf(of.Place());
    return Best([&](const Selectable& other) {
        const Vector2 way = MiddleOf(other.Place()) - from, otherHalf = HalfSizeOf(other.Place());
        const float gap = Dot(way, direction) - Dot(half + otherHalf, ahead);
        if (&other == &of || gap < -std::min(Dot(half, ahead), Dot(otherHalf, ahead))) return 0.f;
        const float off = std::abs(Dot(way, across)), aside = off - Dot(half + otherHalf, across);
        const float nearness = 1 / (1 + std::max(gap, 0.f) + std::max(aside, 0.f) * 3 + off * 0.05f);
        return IsScrolledAway(other, of) ? nearness * 1e-4f : nearness;
    });
}

Selectable* Focus::First() {
    const auto rate = [](const Selectable& control) {
        const bool isChosen = control.keepsFocusWhenDead && !control.IsInteractable();  // not the tab beside it
        const Vector2 at = MiddleOf(control.Place());
        return (control.focusFirst ? (isChosen ? 2e7f : 1e7f) : control.focusLast ? 1e5f : 1e6f) + at.y * 4 - at.x;
    };
    return Best(rate, [](const Selectable& control) { return control.focusFirst ? CanKeepFocus(control) : IsReachable(control); });
}
