#include "engine/ui/selectable.h"

#include "engine/tween/shorthands.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/focus.h"

DESCRIBE(Selectable::Colors) {
    FIELD(normal);
    FIELD(highlighted);
    FIELD(pressed);
    FIELD(disabled);
    FIELD(fadeSeconds);
}
DESCRIBE(Selectable) {
    Property("interactable", &Selectable::IsInteractableSelf, &Selectable::SetInteractable);
    FIELD(target).MayBeEmpty();
    FIELD(caption).MayBeEmpty();
    FIELD(colors);
    FIELD(tints);
    FIELD(mark).MayBeEmpty();
    FIELD(pressedScale);
    FIELD(focusFirst);
    FIELD(focusLast);
    FIELD(takesFocus);
    FIELD(keepsFocusWhenDead);
    FIELD(above).MayBeEmpty();
    FIELD(below).MayBeEmpty();
    FIELD(left).MayBeEmpty();
    FIELD(right).MayBeEmpty();
}

void Selectable::SetInteractable(bool on) {
    if (std::exchange(interactable, on) == on) return;
    ShowState();
}

bool Selectable::HasFocus() const { return Focus::Current() == this; }

Selectable::State Selectable::GetState() const {
    if (!IsInteractable()) return State::Disabled;
    if (IsPressed()) return State::Pressed;
    // One mark at a time: where keys or pad are, or where the pointer is.
    const bool chosen = Focus::IsShown() ? HasFocus() : !pointersOver.empty();
    return chosen || IsBusy() ? State::Highlighted : State::Normal;
}

namespace {
[[clang::no_destroy]] std::vector<Selectable*> enabledOnes;
}
const std::vector<Selectable*>& Selectable::Enabled() { return enabledOnes; }

void Selectable::OnEnable() {
    enabledOnes.push_back(this);
    groupsAllow = CanvasGroup::AllowsInteraction(Place());
    ShowState(true);
}
void Selectable::OnDisable() {
    std::erase(enabledOnes, this);
    pointersOver.clear();
    pressedBy.clear();
    if (HasFocus()) Focus::Set(nullptr);
    ShowState(true);
}
void Selectable::OnCanvasGroupChanged() {
    const bool allow = CanvasGroup::AllowsInteraction(Place());
    if (std::exchange(groupsAllow, allow) != allow) ShowState();
}

void Selectable::OnPointerEnter(PointerEvent& event) {
    pointersOver.push_back(event.pointer);
    ShowState();
}
void Selectable::OnPointerExit(PointerEvent& event) {
    std::erase(pointersOver, event.pointer);
    ShowState();
}
void Selectable::OnPointerDown(PointerEvent& event) {
    if (!IsInteractable()) return;
    pressedBy.push_back(event.pointer);
    if (takesFocus) Focus::Set(this);
    ShowState();
}
void Selectable::OnPointerUp(PointerEvent& event) {
    std::erase(pressedBy, event.pointer);
    ShowState();
}

// --- how it looks ---

void Selectable::ShowState(bool atOnce) {
    const State state = GetState();
    atOnce |= !IsActiveAndEnabled();
    const Color tint = state == State::Disabled ? colors.disabled : state == State::Pressed ? colors.pressed
                       : state == State::Highlighted ? colors.highlighted : colors.normal;
    if (tints && target) Tint(*target, tint, atOnce, targetFade);
    if (tints && caption) Tint(*caption, state == State::Disabled ? colors.disabled : Color::White(), atOnce, captionFade);
    const bool marked = state == State::Highlighted || state == State::Pressed;
    if (mark) Tint(*mark, Color::White().WithAlpha(marked ? 1.f : 0.f), atOnce, markFade);

    if (pressedScale == 1 || (state == State::Pressed) == scaled) return;
    scaled = state == State::Pressed;
    if (scaling) scaling->Kill(true);
    if (scaled) ownScale = transform->LocalScale().x;
    const float scale = scaled ? ownScale * pressedScale : ownScale;
    if (atOnce) transform->SetLocalScale(Vector3::One() * scale);
    else scaling = TweenScale(transform, scale, colors.fadeSeconds)->SetUnscaled();
}

void Selectable::Tint(Graphic& graphic, Color to, bool atOnce, Ref<Tween>& fade) {
    if (fade) fade->Kill();
    if (atOnce || colors.fadeSeconds <= 0) return graphic.SetTint(to);
    if (graphic.Tint() == to) return;
    auto get = [&graphic] { return graphic.Tint(); };
    auto set = [&graphic](const Color& now) { graphic.SetTint(now); };
    fade = TweenTo<Color>(get, set, to, colors.fadeSeconds)->SetUnscaled()->SetTarget(&graphic);
}
