#include "engine/input/on_screen_control.h"

#include "engine/input/device.h"

DESCRIBE(OnScreenControl) { Field("controlPath", &OnScreenControl::controlPath); }

void OnScreenControl::SendValue(const InputValue& value) {
    if (!controlPath.empty()) InputDevices::Move(controlPath, value);
}
