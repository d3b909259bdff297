#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/pointer_event.h"

class Tween;

// The base of all controls: it answers to pointers and can have the focus, and shows its state.
class Selectable : public ScreenComponent,
                   public RectListener,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler {
public:
    enum class State { Normal, Highlighted, Pressed, Disabled };
    struct Colors {
        Color normal, highlighted, pressed{0.8f, 0.8f, 0.8f, 1}, disabled{1, 1, 1, 0.4f};
        float fadeSeconds = 0.08f;
    };

    Ref<Graphic> target;              // its tint shows the state
    Colors colors;
    Ref<Graphic> caption;             // what is written on it, which dims with the target while the control is dead
    bool tints = true;                // off: both keep their looks
    Ref<Graphic> mark;                // is seen while the control is highlighted or has the focus
    float pressedScale = 1;           // of the whole object
    bool focusFirst = false;          // keys and pads begin here, where several controls can be reached
    bool focusLast = false;           // and here only where there is nothing else, as on the way back
    bool takesFocus = true;           // off: only pointers press it, as where the keys are needed for something else
    bool keepsFocusWhenDead = false;  // as a tab that is chosen: keys and pads go on from it
    // Where the focus goes from here; empty ones are found by their place.
    Ref<Selectable> above, below, left, right;

    bool IsInteractable() const { return interactable && groupsAllow; }
    void SetInteractable(bool on);
    bool IsInteractableSelf() const { return interactable; }
    bool HasFocus() const;
    bool IsPressed() const { return !pressedBy.empty(); }
    State GetState() const;

    // Keys and pads, while it has the focus.
    virtual void OnFocus() {}
    virtual void OnBlur() {}
    virtual void OnSubmit() {}
    virtual bool OnMove(Vector2 direction) { return false; }  // true: it is not to leave the control
    virtual bool OnCancel() { return false; }                 // true: nobody else is to hear it

    void OnEnable();
    void OnDisable();
    void OnCanvasGroupChanged() override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

    void ShowState(bool atOnce = false);
    static const std::vector<Selectable*>& Enabled();  // all that are

protected:
    virtual bool IsBusy() const { return false; }  // with something that the player does in it: it stays marked
    // Fades a graphic's tint; the next fade ends the one before it.
    void Tint(Graphic& graphic, Color to, bool atOnce, Ref<Tween>& fade);

private:
    bool interactable = true;
    bool groupsAllow = true;
    std::vector<int> pointersOver, pressedBy;
    float ownScale = 1;               // before it was pressed
    bool scaled = false;
    Ref<Tween> targetFade, captionFade, markFade, scaling;
};
