#pragma once

#include "engine/events/stored_event.h"
#include "engine/ui/selectable.h"

class ToggleGroup;

// A control that is on or off.
class Toggle : public Selectable, public PointerClickHandler {
public:
    Ref<Graphic> check;               // is seen while it is on
    Ref<RectTransform> knob;          // slides from the left to the right side of its parent
    StoredEvent<bool> OnChanged;      // only when it has really changed

    bool IsOn() const { return on; }
    void SetOn(bool next) { Set(next, true); }
    void SetOnSilently(bool next) { Set(next, false); }
    const Ref<ToggleGroup>& Group() const { return group; }
    void SetGroup(const Ref<ToggleGroup>& next);

    void OnEnable();
    void OnDisable();
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

private:
    friend class ToggleGroup;
    void Set(bool next, bool tell);
    void Flip();
    void ShowOn(bool atOnce);

    bool on = false;
    Ref<ToggleGroup> group;
    Ref<Tween> checkFade, sliding;
};

// Of its toggles at most one is on.
class ToggleGroup : public Component {
public:
    bool allowNone = false;           // the one that is on can be switched off by hand

    Toggle* Active() const;           // the one that is on; or null

private:
    friend class Toggle;
    std::vector<Toggle*> toggles;     // those that are enabled
};
