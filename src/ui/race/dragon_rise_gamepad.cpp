// A widespread cheap pad. Its device tells no more of itself than these names.
#include "engine/input/device.h"

static const bool registered = [] {
    DeviceLayout::Register({"DragonRiseGamepad", "Gamepad", {}, {"HID", "DragonRise Inc.  ", "Generic   USB  Joystick  "}});
    return true;
}();
