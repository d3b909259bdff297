#include "engine/ui/toggle.h"

#include "engine/ui/button.h"

DESCRIBE(Toggle) {
    Property("group", &Toggle::Group, &Toggle::SetGroup).MayBeEmpty();
    Property("on", &Toggle::IsOn, &Toggle::SetOnSilently);
    Field("check", &Toggle::check).MayBeEmpty();
    Field("onChanged", &Toggle::OnChanged);
}
DESCRIBE(ToggleGroup) {
    Field("allowNone", &ToggleGroup::allowNone);
}

void Toggle::OnEnable() {
    Selectable::OnEnable();
    if (group) group->toggles.push_back(this);
    ShowCheck(true);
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
    ShowCheck(!IsActiveAndEnabled());
    if (tell) OnChanged(on);
}

void Toggle::Flip() {
    if (!IsActiveAndEnabled() || !IsInteractable()) return;
    if (on && group && !group->allowNone) return;
    SetOn(!on);
}
void Toggle::OnPointerClick(PointerEvent&) { Flip(); }
void Toggle::OnSubmit() { Flip(); }

void Toggle::ShowCheck(bool atOnce) {
    if (check) Tint(*check, Color::White().WithAlpha(on ? 1.f : 0.f), atOnce);
}

Toggle* ToggleGroup::Active() const {
    for (Toggle* toggle : toggles)
        if (toggle->IsOn()) return toggle;
    return nullptr;
}
void ToggleGroup::SetAllOff() {
    for (Toggle* toggle : std::vector<Toggle*>(toggles)) toggle->SetOn(false);
}
