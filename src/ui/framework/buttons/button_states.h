// How buttons show that they cannot be used just now.
#pragma once

#include "engine/events/event.h"
#include "engine/ui/selectable.h"
#include "ui/framework/core/element_base.h"

class Button;
class CanvasGroup;
class Graphic;
class Label;

// Dims the button beside it, which keeps its own colours, and lets touches pass.
class ButtonInactiveAlpha : public Component {
public:
    float inactiveAlpha = 0.4f;
    bool IsInactive = false;

    void SetInteractable(bool value);

private:
    void Cache();

    Ref<Button> button;
    Ref<CanvasGroup> group;
    Selectable::Colors colors;  // as they were found
};

// Shows a lock until its condition is met.
class LockableButtonBehaviour : public ElementBase {
public:
    Ref<SceneObject> lockedSceneObject;
    Ref<SceneObject> unlockedSceneObject;  // may be empty

    void OnEnableInit() override;
    void UpdateButtonState() { SetUnlockedState(IsUnlocked()); }

    virtual bool IsUnlocked() const = 0;
    virtual void SetUnlockedState(bool value);
    virtual void OnButtonClicked() {}
};

// A member of whoever greys a button out.
struct ButtonIntearactibleExtention {
    Ref<Button> button;
    Ref<CanvasGroup> canvasGroup;
    Ref<Graphic> buttonImage;
    Ref<Label> text;
    bool anyExtraText = false;
    Ref<Label> extraText;
    Ref<Graphic> lensImage;  // may be empty
    bool disableLensIfNonInteractible = false;
    Color activeColor, inactiveColor;
    Color activeTextColor, inactiveTextColor;
    float inactiveCanvasAlpha = 0.8f;

    void SetInteractable(bool value) const;
    void AddListener(Handler<> action) const;
    void RemoveListener(const Handler<>& action) const;
    void ShowButton(bool value) const;
};
