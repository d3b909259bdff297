// A widespread cheap pad. It tells no more of itself than these names, and numbers its controls in the order of its report.
#include "engine/input/device.h"

static const bool registered = [] {
    DeviceLayout::Register({
        .name = "DragonRiseGamepad",
        .base = "Gamepad",
        .match = {"HID", "DragonRise Inc.  ", "Generic   USB  Joystick  "},
        .axes = {"leftStick/x", "leftStick/y", "", "rightStick/x", "rightStick/y"},
        .buttons = {"buttonNorth", "buttonEast", "buttonSouth", "buttonWest", "leftShoulder", "rightShoulder", "leftTrigger",
                    "rightTrigger", "select", "start", "leftStickPress", "rightStickPress"},
        .hat = "dpad",
    });
    return true;
}();
