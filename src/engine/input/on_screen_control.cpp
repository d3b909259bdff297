#include "engine/input/on_screen_control.h"

#include "engine/input/device.h"

DESCRIBE(OnScreenControl) { FIELD(controlPath); }

void OnScreenControl::SendValue(const InputValue& value) {
    if (!controlPath.empty()) InputDevices::Move(controlPath, value);
}
