#pragma once

#include "engine/events/event.h"
#include "vehicle/core/generic_component.h"

class Graphic;
class Sprite;

// A row of the screen on which the player chooses his keys, as far as the icons need it.
class Torvex_RebindControl : public Component {
public:
    Ref<Graphic> bindingText;  // an object beside it, "ActionBindingIcon", can show a picture instead
    // The text that is shown, the layout of the device, and the path of the control on it.
    Event<Torvex_RebindControl&, const std::string&, const std::string&, const std::string&> OnBindingDisplayUpdated;
    virtual void UpdateBindingDisplay() = 0;  // raises the event
};

struct GamepadIcons {
    Ref<Sprite> buttonSouth, buttonNorth, buttonEast, buttonWest, startButton, selectButton;
    Ref<Sprite> leftTrigger, rightTrigger, leftShoulder, rightShoulder;
    Ref<Sprite> dpad, dpadUp, dpadDown, dpadLeft, dpadRight;
    Ref<Sprite> leftStick, rightStick, leftStickPress, rightStickPress;

    Ref<Sprite> GetSprite(std::string_view controlPath) const;  // empty when there is none for it
};

// Shows the buttons of a gamepad as pictures on the rows below it.
class Torvex_GamepadIcons : public Torvex_GenericComponent {
public:
    GamepadIcons xbox;
    GamepadIcons ps4;

    void OnEnable();
    void OnDisable();
    void OnUpdateBindingDisplay(Torvex_RebindControl& control, const std::string& text, const std::string& deviceLayout,
                                const std::string& controlPath);

private:
    List<Ref<Torvex_RebindControl>> controls;
};
