// Something on the screen that acts as a control of a device: a driving pedal that is a key to everybody else.
#pragma once

#include "engine/input/control.h"
#include "engine/objects/component.h"

class OnScreenControl : public Component {
public:
    std::string controlPath;            // "<Keyboard>/upArrow"

    void OnDisable() { SendValue({}); }
    void SendValue(const InputValue& value);
};
