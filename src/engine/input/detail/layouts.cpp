// The kinds of devices that the engine knows by itself.
#include "engine/input/detail/control_path.h"
#include "engine/input/device.h"

namespace {

std::vector<ControlSpec> Keys() {
    std::vector<ControlSpec> keys;
    for (char c = 'a'; c <= 'z'; ++c) keys.push_back({std::string(1, c)});
    for (char c = '0'; c <= '9'; ++c) keys.push_back({std::string(1, c)}), keys.push_back({std::string("numpad") + c});
    for (int i = 1; i <= 12; ++i) keys.push_back({"f" + std::to_string(i)});
    for (const char* name :
         {"space", "tab", "backquote", "quote", "semicolon", "comma", "period", "slash", "backslash", "leftBracket", "rightBracket",
          "minus", "equals", "leftArrow", "rightArrow", "upArrow", "downArrow", "backspace", "pageDown", "pageUp", "home", "end",
          "insert", "delete", "capsLock", "numLock", "printScreen", "scrollLock", "pause", "contextMenu", "leftShift", "rightShift",
          "leftAlt", "rightAlt", "leftCtrl", "rightCtrl", "leftMeta", "rightMeta", "numpadEnter", "numpadDivide", "numpadMultiply",
          "numpadPlus", "numpadMinus", "numpadPeriod"})
        keys.push_back({name});
    keys.push_back({"enter", ControlKind::Button, {"Submit"}});
    keys.push_back({"escape", ControlKind::Button, {"Back", "Cancel"}});
    keys.push_back({"shift", ControlKind::Button, {}, {}, {"leftShift", "rightShift"}});
    keys.push_back({"ctrl", ControlKind::Button, {}, {}, {"leftCtrl", "rightCtrl"}});
    keys.push_back({"alt", ControlKind::Button, {}, {}, {"leftAlt", "rightAlt"}});
    return keys;
}

std::vector<ControlSpec> TouchControls() {
    std::vector<ControlSpec> touches = {{"primaryTouch", ControlKind::Touch}};
    for (int i = 0; i < 10; ++i) touches.push_back({"touch" + std::to_string(i), ControlKind::Touch});
    return touches;
}

DeviceLayout Joystick() {
    DeviceLayout joystick{.name = "Joystick", .axes = {"stick/x", "stick/y"}, .buttons = {"trigger"}, .hat = "hat"};
    joystick.controls = {{"stick", ControlKind::Stick},
                         {"hat", ControlKind::Dpad},
                         {"trigger", ControlKind::Button, {"PrimaryAction", "Submit"}, {"button1"}}};
    for (int i = 2; i <= 16; ++i) {
        joystick.controls.push_back({"button" + std::to_string(i)});
        joystick.buttons.push_back("button" + std::to_string(i));
    }
    return joystick;
}

std::vector<std::unique_ptr<DeviceLayout>> BuiltIn() {
    using enum ControlKind;
    std::vector<std::unique_ptr<DeviceLayout>> all;
    auto add = [&](DeviceLayout layout) { all.push_back(std::make_unique<DeviceLayout>(std::move(layout))); };
    add({"Keyboard", "", Keys()});
    add({"Mouse", "",
         {{"position", Vector2}, {"delta", Vector2}, {"scroll", Vector2},
          {"leftButton", Button, {"PrimaryAction"}}, {"rightButton", Button, {"SecondaryAction"}}, {"middleButton"},
          {"backButton", Button, {"Back"}}, {"forwardButton", Button, {"Forward"}}}});
    add({"Touchscreen", "", TouchControls()});
    add({"Gamepad", "",
         {{"leftStick", Stick}, {"rightStick", Stick}, {"dpad", Dpad},
          {"buttonSouth", Button, {"PrimaryAction", "Submit"}, {"a", "cross"}}, {"buttonEast", Button, {"Back", "Cancel"}, {"b", "circle"}},
          {"buttonWest", Button, {"SecondaryAction"}, {"x", "square"}}, {"buttonNorth", Button, {}, {"y", "triangle"}},
          {"leftShoulder"}, {"rightShoulder"}, {"leftTrigger", Button, {}, {"leftTriggerButton"}},
          {"rightTrigger", Button, {}, {"rightTriggerButton"}}, {"start", Button, {"Menu"}}, {"select"}, {"leftStickPress"},
          {"rightStickPress"}}});
    add({"XInputController", "Gamepad", {}});
    add({"AndroidGamepad", "Gamepad", {}});
    add({"DualShock4GamepadHID", "Gamepad", {}});
    add({"DualSenseGamepadHID", "Gamepad", {}});
    add(Joystick());
    add({"Accelerometer", "", {{"acceleration", Vector3}}});  // in units of gravity, which it shows too: flat on a table z is -1
    return all;
}

std::vector<std::unique_ptr<DeviceLayout>>& Layouts() {
    static auto& layouts = *new std::vector<std::unique_ptr<DeviceLayout>>(BuiltIn());
    return layouts;
}

// Some systems tell maker and product as one name, and tidy its blanks.
std::string WholeName(const DeviceDescription& description) {
    std::string name = description.manufacturer + description.product;
    std::erase(name, ' ');
    return name;
}

}  // namespace

void DeviceLayout::Register(DeviceLayout layout) { Layouts().push_back(std::make_unique<DeviceLayout>(std::move(layout))); }

const DeviceLayout* DeviceLayout::Find(std::string_view name) {
    for (auto& layout : Layouts())
        if (SameText(layout->name, name)) return layout.get();
    return nullptr;
}

const DeviceLayout* DeviceLayout::For(const DeviceDescription& description) {
    for (auto& layout : Layouts()) {
        const DeviceDescription& match = layout->match;
        if (!match.product.empty() && match.interface == description.interface && WholeName(match) == WholeName(description))
            return layout.get();
    }
    return nullptr;
}

bool DeviceLayout::IsBasedOn(std::string_view name, std::string_view base) {
    while (!SameText(name, base)) {
        const DeviceLayout* layout = Find(name);
        if (!layout || layout->base.empty()) return false;
        name = layout->base;
    }
    return true;
}
