/*
 * Swaps the text of a key binding for a picture of the gamepad button when there is one for it.
 * OnEnable subscribes to the rows below it and has each raise its event at once; the handler picks
 * a set by device layout, looks the control path up in it and shows either the picture or the
 * text. The rows found then are kept, so that OnDisable unsubscribes from the same ones.
 */
#include "vehicle/driving/gamepad_icons.h"

#include "engine/input/device.h"
#include "engine/ui/picture.h"

DESCRIBE(GamepadIcons) {
    FIELD(buttonSouth);
    FIELD(buttonNorth);
    FIELD(buttonEast);
    FIELD(buttonWest);
    FIELD(startButton);
    FIELD(selectButton);
    FIELD(leftTrigger);
    FIELD(rightTrigger);
    FIELD(leftShoulder);
    FIELD(rightShoulder);
    FIELD(dpad);
    FIELD(dpadUp);
    FIELD(dpadDown);
    FIELD(dpadLeft);
    FIELD(dpadRight);
    FIELD(leftStick);
    FIELD(rightStick);
    FIELD(leftStickPress);
    FIELD(rightStickPress);
}
DESCRIBE(Torvex_GamepadIcons) {
    FIELD(xbox);
    FIELD(ps4);
}

Ref<Sprite> GamepadIcons::GetSprite(std::string_view controlPath) const {
    // Holds pointers to members, not sprites, so one table serves both sets and the object asked
    // decides which picture comes out. The keys view string literals, which last as long as the
    // program.
    static const std::unordered_map<std::string_view, Ref<Sprite> GamepadIcons::*> icons = {
        {"buttonSouth", &GamepadIcons::buttonSouth},
        {"buttonNorth", &GamepadIcons::buttonNorth},
        {"buttonEast", &GamepadIcons::buttonEast},
        {"buttonWest", &GamepadIcons::buttonWest},
        {"start", &GamepadIcons::startButton},
        {"select", &GamepadIcons::selectButton},
        {"leftTrigger", &GamepadIcons::leftTrigger},
        {"leftTriggerButton", &GamepadIcons::leftTrigger},
        {"rightTrigger", &GamepadIcons::rightTrigger},
        {"rightTriggerButton", &GamepadIcons::rightTrigger},
        {"leftShoulder", &GamepadIcons::leftShoulder},
        {"rightShoulder", &GamepadIcons::rightShoulder},
        {"dpad", &GamepadIcons::dpad},
        {"dpad/up", &GamepadIcons::dpadUp},
        {"dpad/down", &GamepadIcons::dpadDown},
        {"dpad/left", &GamepadIcons::dpadLeft},
        {"dpad/right", &GamepadIcons::dpadRight},
        {"leftStick", &GamepadIcons::leftStick},
        {"rightStick", &GamepadIcons::rightStick},
        {"leftStickPress", &GamepadIcons::leftStickPress},
        {"rightStickPress", &GamepadIcons::rightStickPress},
    };
    auto found = icons.find(controlPath);
    return found == icons.end() ? nullptr : this->*found->second;
}

void Torvex_GamepadIcons::OnEnable() {
    controls = GetAllInChildren<Torvex_RebindControl>();
    for (const Ref<Torvex_RebindControl>& control : controls) {
        // Subscribing comes first, because the update raises the event that fills in the picture.
        control->OnBindingDisplayUpdated += Bind<&Torvex_GamepadIcons::OnUpdateBindingDisplay>(this);
        control->UpdateBindingDisplay();
    }
}
void Torvex_GamepadIcons::OnDisable() {
    // Taking the list out leaves it empty, so a second call finds nothing to unsubscribe from.
    for (const Ref<Torvex_RebindControl>& control : std::exchange(controls, {}))
        if (control) control->OnBindingDisplayUpdated -= Bind<&Torvex_GamepadIcons::OnUpdateBindingDisplay>(this);
}

void Torvex_GamepadIcons::OnUpdateBindingDisplay(Torvex_RebindControl& control, const std::string&,
                                                 const std::string& deviceLayout, const std::string& controlPath) {
    if (deviceLayout.empty() || controlPath.empty() || !control.bindingText) return;
    Ref<Sprite> icon;
    // The narrower layout is tested first: one that also counts as a Gamepad would otherwise get
    // the xbox set.
    if (DeviceLayout::IsBasedOn(deviceLayout, "DualSenseGamepadHID")) icon = ps4.GetSprite(controlPath);
    else if (DeviceLayout::IsBasedOn(deviceLayout, "Gamepad")) icon = xbox.GetSprite(controlPath);

    const Transform* row = control.bindingText->transform->Parent();
    const Transform* place = row ? row->Find("ActionBindingIcon") : nullptr;
    const Ref<Picture> picture = place ? place->object->Get<Picture>() : nullptr;
    if (!picture) return;  // then the text stays
    if (icon) picture->SetSprite(icon);
    // Picture and text are switched as a pair, so a keyboard binding, which finds no icon, brings
    // the text back.
    picture->object->SetActive(static_cast<bool>(icon));
    control.bindingText->object->SetActive(!icon);
}
