#include "engine/ui/toggle.h"

#include "engine/tween/shorthands.h"

DESCRIBE(Toggle) {
    Property("group", &Toggle::Group, &Toggle::SetGroup).MayBeEmpty();
    Property("on", &Toggle::IsOn, &Toggle::SetOnSilently);
    FIELD(check).MayBeEmpty();
    FIELD(knob).MayBeEmpty();
    Field("onChanged", &Toggle::OnChanged);
}
DESCRIBE(ToggleGroup) {
    FIELD(allowNone);
}

namespace {
constexpr float kSlideSeconds = 0.14f;
}

void Toggle::OnEnable() {
    Selectable::OnEnable();
    if (group) group->toggles.push_back(this);
    ShowOn(true);
}
void Toggle::OnDisable() {
    if (group) std::erase(group->toggles, this);
    Selectable::OnDisable();
}

void Toggle::SetGroup(const Ref<ToggleGroup>& next) {
    if (group == next) return;
    if (group) std::erase(group->toggles, this);
    group = next;
    if (!group || !IsActiveAndEnabled()) return;
    group->toggles.push_back(this);
    if (on) Set(true, false);
}

void Toggle::Set(bool next, bool tell) {
    const bool changed = std::exchange(on, next) != next;
    if (on && group && IsActiveAndEnabled())
        for (Toggle* other : std::vector<Toggle*>(group->toggles))
            if (other != this && other->on) other->Set(false, tell);
    if (!changed) return;
    ShowOn(!IsActiveAndEnabled());
    if (tell) OnChanged(on);
}

void Toggle::Flip() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    if (on && group && !group->allowNone) return;
    SetOn(!on);
}
void Toggle::OnPointerClick(PointerEvent&) { Flip(); }
void Toggle::OnSubmit() { Flip(); }

void Toggle::ShowOn(bool atOnce) {
    const float part = on ? 1 : 0;
    if (check) Tint(*check, Color::White().WithAlpha(part), atOnce, checkFade);
    if (!knob) return;
    auto slide = [knob = knob.Get()](float to) {
        const Vector2 at{to, 0.5f};
        knob->SetAnchors(at, at);
        knob->SetPivot(at);
    };
    if (sliding) sliding->Kill();
    if (atOnce) return slide(part);
    sliding = TweenValue<float>(knob->Pivot().x, part, kSlideSeconds, slide)->SetUnscaled()->SetTarget(knob);
}

Toggle* ToggleGroup::Active() const {
    for (Toggle* toggle : toggles)
        if (toggle->IsOn()) return toggle;
    return nullptr;
}
